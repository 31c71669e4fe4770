#pragma once
#include "math/VInt.h"

namespace brelm {

class ActorAttributeComponent;
class MonsterData;
class SceneActor;

/// A gauge that a buff gives an actor: it refills, and while it is full the actor has a further buff. Its numbers lie
/// in the creature data.
class ActorFeatureRes {
 public:
  void Init(const ActorAttributeComponent& attributes);
  void Dispose();

  /// Starts with a full gauge, of which the next rise takes notice. An unknown type is none.
  void SetFeatureType(int type, int buffID);
  /// Refills, and gives or takes the buff.
  void OnUpdate(VInt deltaTime);
  void OnValueChange(VInt change);
  /// Change the gauge only if its type is one that these change; the others fill with time.
  void OnAttack(VInt change);
  void OnAttacked(VInt change);
  void OnSkillCast(VInt change);

  int CurrentType = 0;
  bool IsValid = false;

 private:
  enum class BuffAction { None, Add, Remove };

  int m_resUpdatePolicy = 0, m_buffAddPolicy = 0;
  int m_featureBuffID = 0;
  bool m_isResFull = false, m_isResEmpty = false;
  BuffAction m_buffAddState = BuffAction::None;
  SceneActor* m_actor = nullptr;
  Ptr<MonsterData> m_monsterData;
};

}  // namespace brelm

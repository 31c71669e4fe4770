#pragma once
#include <string>

#include "combat/buffs/BuffKinds.h"
#include "combat/buffs/CBuffFx.h"
#include "engine/math/Vector3.h"
#include "math/VInt.h"
#include "records/Record.h"

namespace engine {
class Transform;
}  // namespace engine

namespace brelm_resource {
struct ResBuff;
}  // namespace brelm_resource

namespace brelm {

class ActorEffectController;
class BaseBuff;
class InstanceObject;
class SceneActor;
struct BuffFxCacheData;
struct CBuffFx;

/// All that one effect of a buff shows: effects and lines on the actors, a look of the model, effects and a tint on the
/// screen, and its sound. Nothing here changes the battle.
///
/// A model has room for few looks at a time, and the screen for one of each kind (`BuffScreen`): other effects may want
/// the same. What remains is seen again when a newer one ends.
class BuffDisplay : public Object {
 public:
  BuffDisplay(BaseBuff& effect, const ResBuff& buff);

  bool HasFx() const { return !m_fx->m_buffFxList.empty(); }
  const List<Ptr<ActorEffectController>>& EffectList() const { return m_effectList; }

  /// For a new carrier.
  void Reset();
  /// Again with every execution.
  void ShowLooks();
  void EndLooks();
  void ShowOnModel();
  /// Effects and sound, unless this run has had them.
  void UpdateBuffEffectState();
  void ResumeEffect();
  /// Of the actor clock.
  void SetStartTime(VInt time) const;
  /// Gives up the effects that would stay for ever.
  void HandelEndEffect();

  /// The screen takes the colour of the row for a while.
  void UpdateTint();
  void EndTint();

 private:
  enum class Tint { Waiting, On, Over };
  struct Anchor {
    LifePtr<Transform> node;
    Vector3 offset;
  };
  using Arrival = Delegate<void(const Ptr<InstanceObject>&)>;

  void ShowOnScreen() const;
  void SwitchModelLook(bool isOn);
  /// A client that catches up with a battle shows only what stays.
  bool IsSkipped() const;
  void ShowFX();
  void ShowFxItem(const CBuffFx& fx);
  void ShowConnectFxItem(const CBuffFx& fx);
  Anchor GetFxDisplayParam(BuffDisplayPos position, const std::string& boneName, const SceneActor* actor) const;
  bool CheckHasAddFx(const Transform& parent, const CBuffFx& fx);
  bool CheckHasAddConnectFx(const Anchor& from, const Anchor& to, VInt time) const;
  void CreateFx(const CBuffFx& fx, const Arrival& arrive);
  Ptr<ActorEffectController> Control(const Ptr<InstanceObject>& instance, VInt time, bool eraseAfterDie);
  void AddActorEffect(const Ptr<ActorEffectController>& effect);
  void RemoveActorEffect(ActorEffectController* effect);

  BaseBuff& m_effect;
  const Ptr<BuffFxCacheData> m_fx;
  const std::string m_soundEffect;
  /// How far ahead of the actor the effects stand.
  const float m_areaCenterType;
  List<Ptr<ActorEffectController>> m_effectList;
  bool m_isInitBuffFx = false;
  Tint m_tint = Tint::Waiting;
  /// How often it has asked for one: the actor counts.
  int m_trailCount = 0;
};

}  // namespace brelm

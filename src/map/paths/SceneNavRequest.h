#pragma once
#include "map/paths/SceneNavType.h"
#include "math/VInt3.h"

namespace brelm {

class SceneActor;
enum class EMoveType;

/// The wish that an actor walk somewhere; travels with the event NavGotoPos.
class SceneNavRequest : public Object {
 public:
  using Callback = Delegate<void(bool success)>;

  /// No actor means the hero.
  SceneNavRequest(const VInt3& position, SceneActor* actor, Callback callback, float stopDistance, SceneNavType type,
                  EMoveType moveType);
  static Ptr<SceneNavRequest> CreateSceneNavRequest(float x, float y, float z, SceneActor* actor, Callback callback,
                                                    float stopDistance, SceneNavType type, EMoveType moveType);

  /// Who is to walk; nullptr when he is gone.
  SceneActor* Walker() const;

  VInt3 desPos;
  LifePtr<SceneActor> navActor;
  VInt stopDis;
  Callback navCallback;
  SceneNavType type;
  EMoveType moveType;

 private:
  bool m_isForHero;
};

}  // namespace brelm

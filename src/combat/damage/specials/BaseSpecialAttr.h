#pragma once
#include "math/VInt.h"

namespace engine {
class Transform;
}  // namespace engine

namespace brelm {

class MonsterData;
class SceneActor;
struct HitEvent;

/// The one behaviour of a monster that is a thing rather than a fighter. It lives while its actor is in sight, and then
/// serves another.
class BaseSpecialAttr : public Object {
 public:
  void Init(SceneActor* actor);
  /// The actor has its model.
  virtual void OnInst() {}
  virtual void Update(VInt) {}
  virtual void HandleAttacked(const HitEvent&) {}
  virtual void OnRelease() {}

 protected:
  virtual void AttrInit() {}
  /// None while there is no model.
  Ptr<Transform> ModelRoot() const;
  void PlayOnce(std::string_view state, const Delegate<void()>& onEnd) const;

  LifePtr<SceneActor> m_actor;
  Ptr<MonsterData> m_md;
};

}  // namespace brelm

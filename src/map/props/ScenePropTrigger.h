#pragma once
#include "engine/scene/Component.h"
#include "math/VInt3.h"

namespace brelm {

class ColliderData2D;
class GamePassState;
class SceneProp;

/// Sits beside a trigger collider of a prop and tells the prop who touches it. A logic collider ignores the physics and
/// looks for itself at every logic tick, in fixed point: enter once, stay for each further tick, exit once.
class ScenePropTrigger : public Component {
 public:
  /// For an object that stands in its place. With `updatePos` the shape follows it, except on lockstep maps. Without a
  /// prop the trigger reports nothing.
  void InitSceneProp(const Ptr<SceneProp>& prop, bool updatePos = false);
  void InitCollider();
  void UpdatePos();
  void UpdateLogic(VInt deltaTime);

  /// It is bound, and wants `UpdateLogic`.
  bool IsLogicCollider() const { return m_scenProp && m_isLogicCollider; }

  void onTriggerEnter(const Ptr<Collider>& other) override;
  void onTriggerStay(const Ptr<Collider>& other) override;
  void onTriggerExit(const Ptr<Collider>& other) override;
  void onDestroy() override { InitSceneProp(nullptr); }

  Ptr<Collider> m_colliderMono;
  /// That of its object: props tell their triggers apart by it.
  std::string m_name;
  Ptr<GamePassState> m_activeState;

 private:
  Ptr<SceneProp> PropOfPhysics() const { return m_isLogicCollider ? Ptr<SceneProp>() : m_scenProp; }

  Ptr<SceneProp> m_scenProp;
  Ptr<ColliderData2D> m_collider;
  VInt3 m_pos;
  VInt m_eulerY;
  bool m_isLogicCollider = false, m_updatePos = false;
  /// Serial ids of those who are about to be told.
  List<int64_t> m_due;
};

/// A mark that objects of scenes may carry.
class ScenePropController : public Component {};

}  // namespace brelm

#pragma once
#include <optional>

#include "map/props/SceneProp.h"

namespace engine {
class Transform;
}

namespace brelm {

/// Lets actors ride on something that moves. The node hangs itself on the monster or the scene object that its point
/// names; who steps into it hangs there too, and the hero takes the camera along.
class SceneParentNode : public SceneProp {
 public:
  struct State {
    /// Serial ids of the actors that carry a node; they cannot ride on one.
    OrderedSet<int64_t> m_parentList;
  };
  static State& Shared() { return processState<State>(); }

  explicit SceneParentNode(Ptr<ReqMapItem> item);

  /// 0 when the point names a scene object.
  int m_monsterID() const;
  /// Only an actor of the point's monster will do.
  void SetParentNode(SceneActor* actor);
  void SetParentNode(const Ptr<SceneObject>& parent);
  /// Gives all riders back, and lets go of the parent.
  void RevertNodeParent();

  std::string resPath() const override { return MapElement("SceneTriggerCollider"); }
  bool isUpdate() const override { return false; }
  bool CheckIsLogicCollider(const ScenePropTrigger&) const override { return true; }
  bool CanUpdateLogic(const ScenePropTrigger&) const override { return m_parentTrans != nullptr; }
  void UpdateLogic() override;
  void HandleInTriggerLogic(SceneActor* actor, ScenePropTrigger&) override;
  void HandleTriggerExitLogic(SceneActor* actor, ScenePropTrigger&) override;
  void BeforeUnLoadScene() override;

 private:
  void OnEnable() override;
  void OnDisable() override;
  void OnUnLoadRes() override;

  void HangOnParent();
  void SetActorTransParent(SceneActor& actor);
  void RevertActorParent(SceneActor& actor);
  void SetCameraParent(bool pendant);
  void HandleActorInSight(const Ptr<Object>& actor, const Ptr<Object>&);
  void HandleActorOutSight(const Ptr<Object>& actor, const Ptr<Object>&);

  std::string m_nodeStr;
  Ptr<Transform> m_parentTrans, m_cameraParent;
  std::optional<int64_t> m_parentID;
  List<LifePtr<SceneActor>> m_pendantList;
  bool m_heroPendant = false;
};

}  // namespace brelm

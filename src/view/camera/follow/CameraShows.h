#pragma once
#include "Ground.h"
#include "engine/math/Vector3.h"

namespace engine {
class Collider;
class SceneObject;
class Transform;
}  // namespace engine

namespace brelm {

class AnimationContext;
class FollowCamera;
class SceneActor;
class WaterRenderer;

/// The follow camera lends the main camera out: to talks, to a building that is raised, to the animations of skills and
/// to the side maps.
class CameraShows : public Object {
 public:
  /// Who talks about what.
  struct Talk {
    LifePtr<SceneActor> m_actor;
    /// Until the camera has arrived.
    Ptr<Transform> m_destinationTrans;
    int m_curNpcId = 0, m_nTaskID = 0, m_NpcTalkType = 3;
    bool m_isStoryTask = false;
  };

  /// The root of the follow camera, and the main camera's place under it, which may be none.
  CameraShows(const Ptr<Transform>& root, const Ptr<Transform>& cameraTrans);
  ~CameraShows() override;
  /// The next map begins, perhaps in the same scene.
  void End();
  /// The follow camera goes, and the main camera with it.
  void EndWithScene();

  // ---- Talks. One may pass to another NPC.
  void BeginTalk(const Talk& talk);
  /// One frame of the way to the point.
  void CameraPosDelay(float deltaTime);
  /// Takes the camera back and shows everybody again, if there was a talk.
  void EndTalk();
  void IsHideOtherNode(bool hide);

  // ---- Buildings
  void OnShowBuildingUpCamera(bool isStart, const Ptr<Object>& buildingType, const Ptr<Object>& passedOn);
  /// Tells whether a building has the camera.
  bool UpdateBuildingCamera(float deltaTime);

  // ---- Animations of the main camera against its root
  void HandleSkillCameraAnim(const std::string& name, float progress);
  void UpdateAnimation(float deltaTime);

  void OnEnterSLGMap(bool enters, const std::string& enterType);

  // ---- The water of the main city is drawn only near it
  void InitWaterPlane();
  void UpdateWaterPlane() const;

 private:
  void ShowOthersAgain();
  void LeavePartner();
  bool IsCameraHome() const;
  void HangCameraOn(const Ptr<Transform>& parent) const;
  void PlayOnce(const std::string& state, float progress, const Delegate<void()>& then);
  void OnBackFromBuilding();

  const Ptr<Transform> m_root, m_cameraTrans;
  const Ptr<AnimationContext> m_animationText;
  Talk m_talk;
  bool m_isTalking = false;
  /// Where the root was before the talk.
  Vector3 m_CameraPos, m_CameraAng;
  /// While it carries the camera.
  Ptr<Transform> m_buildCameraRootTrans;
  Ptr<WaterRenderer> water_renderer;
  List<Ptr<Collider>> triggerBoxColliders;
};

}  // namespace brelm

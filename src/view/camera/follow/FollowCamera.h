#pragma once
#include <memory>

#include "Ground.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"
#include "schema/enums/EEventType.h"

namespace engine {
class Camera;
}  // namespace engine

namespace brelm {

class ActorDisplayComponent;
class FightCameraPara;
class SceneActor;

enum class CameraFollowMode {
  /// Is dragged along behind.
  CFM_NormalKessun = 1,
  CFM_FaceTargetForwardKessun = 2,
  CFM_LockDir = 4,
  CFM_AroundTarget = 8,
  /// Keeps the locked enemy in view.
  CFM_LockAttackTarget = 16,
  /// Shows the hero and its target from the side.
  CFM_QTE = 32,
  /// Turns to the locked enemy only while the hero moves.
  CFM_LockAttackTargetLazy = 64,
  CFM_HighAngleView = 128,
};

/// The camera of battles and of the main city, on the object "MainCameraGB". It follows the hero, or whom it is told
/// to, keeps out of walls, and plays the offsets, shakes and shots that events ask for. It changes nothing in a battle.
///
/// This class is the door and the order of a frame; the work is done by the parts beside it.
class FollowCamera : public Component {
 public:
  struct State {
    /// The main camera and that of names in the scene; none before `Init`.
    Ptr<Camera> m_Camera, m_Camera3D;
    /// The root that is moved, and the place of the second camera.
    Ptr<Transform> m_currentTrans, m_3DUICamera;
    LifePtr<SceneActor> m_followActor;
    bool m_isInit = false;
    /// While false the camera stands still.
    bool m_isFollowActor = true;
    /// The hero talks to an NPC. Clearing it hands the camera back.
    bool m_isNpcShow = false;
    /// A test of the game at low and changing frame rates.
    bool bLimitFrame = false;
    float m_curFieldOfView = 40;
  };
  static State& Shared() { return processState<State>(); }

  /// 0 without a camera.
  static float MainCameraFieldView();
  static void SetMainCameraFieldView(float degrees);
  /// The player's distance, 0 to 1. The main city has its own.
  static void SetDistanceSetting(float value);
  static float GetDistanceSetting();
  /// The view with which the main city opens.
  static void SetFirstDefaultCameraInMainCity();

  FollowCamera();
  ~FollowCamera() override;
  /// For every scene; drops what the last map has asked for.
  void Init();

  /// Goes to the point from which the hero talks to the NPC: gliding for a task of the story, else at once.
  void SetCameraPos(const Ptr<Transform>& trans, int npcid, SceneActor* npc, bool isTask, int nTaskID, int NpcTalkType);
  /// One framing is kept for the moving camera and one for the fixed.
  void SetFightCameraParamData(const Ptr<FightCameraPara>& para);
  void SetFixCamera(bool isFixPos);
  /// The same in the middle of a battle: snaps to the map's point, or back to the hero.
  void SetCameraTargetOrPos(bool isFixPos);
  /// The lens flare follows the quality.
  void UpdateCameraEffect();

  /// Whom it follows, or none.
  ActorDisplayComponent* target() const;
  Vector3 m_focusPoint() const;
  Vector3 m_targetForward() const;
  Vector3 m_lockTargetPosition() const;
  CameraFollowMode m_currentFollowMode() const;

  void onStart() override;
  void onFrame() override;
  void onLateFrame() override;
  void onDestroy() override;

  // ---- What a scene may set
  CameraFollowMode m_defaultFollowMode = CameraFollowMode::CFM_NormalKessun;
  CameraFollowMode m_defaultBlockFollowMode = CameraFollowMode::CFM_FaceTargetForwardKessun;
  /// How far a raised camera also goes back.
  float m_dragCameraDisCoef = 0.5f;
  /// Seconds of standing after which the lazy lock rests.
  float m_lockTargetStopTime = 0.35f;
  bool m_enableAvoidWall = false, m_moveAvoidAfterDrag = false;
  float m_avoidWallBulgeJudegeDis = 2, m_stopAvoidWallDelay = 0.5f;

 private:
  struct Parts;
  using Parameter = const Ptr<Object>&;

  void FindCameras();
  template <class Handler>
  void On(EEventType event, Handler handler);
  template <class Handler>
  void OnUnlessFixed(EEventType event, Handler handler);
  void AddFollowHandlers();
  void AddOffsetHandlers();
  void AddShowHandlers();
  void UpdateCameraEvent();
  std::unique_ptr<Parts> m_parts;
};

}  // namespace brelm

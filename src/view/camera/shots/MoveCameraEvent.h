#pragma once
#include "Ground.h"
#include "engine/math/Rotation.h"
#include "engine/scene/Component.h"

namespace engine {
class Animator;
class Camera;
}  // namespace engine

namespace brelm {

class CameraPositionFixer;
class PeerlessMoveCameraTrigger;

using MoveCameraEndCallBack = Delegate<void()>;

/// Cut shots. A rig hangs on the hero; for a shot the main camera leaves the follow camera, rides on the rig through
/// one of its animations, and goes back with a cut or a glide. Everything is asked for through events, and timed on the
/// actor clock.
class MoveCameraEvent : public Component {
 public:
  enum class MoveCameraProcess { P_None = 0, P_PreStart = 1, P_Playing = 2, p_HitStay = 3, P_SmoothToMain = 4 };

  /// What the event `MoveCamera` carries behind the name of the animation.
  class CameraMoveParams : public Object {
   public:
    /// Field of view and speed in thousandths; a field of view of 0 keeps the present one.
    CameraMoveParams(bool needSmooth, bool resetOnEnd, bool setMain, bool enableTrigger, int fieldOfView = 0,
                     int smoothSpeed = 1000, bool smoothEnd = false);

    /// Only a part of the animation is shown.
    bool needSmooth;
    /// The camera goes back at the end: to where the follow camera is with `setMainPosition`, else that comes to it.
    bool resetOnEnd, setMainPosition;
    /// A wall between camera and hero holds the shot.
    bool enableTrigger;
    bool smoothFieldView;
    float fieldOfView, smoothSpeed;
    /// It glides back.
    bool needSmoothEnd;
    /// Above 0: seconds, in place of the animation's.
    float m_animLenth = 0;
    /// The client has chosen the shot. Where content has none, the camera stays.
    bool isOptional = false;
  };

  static constexpr char RigName[] = "yunjingtou";

  struct State {
    /// The rig, and its node that carries the camera.
    Ptr<SceneObject> m_yunjingtouPrefab;
    Ptr<Transform> m_cameraRootNode;
    Ptr<MoveCameraEvent> m_moveCamera;
    MoveCameraEndCallBack _m_callBack;
    /// The camera that shows only a part of the world, and what it saw before.
    Ptr<Camera> m_cullingCamera;
    uint32_t m_wholeMask = 0;
  };
  static State& Shared() { return processState<State>(); }

  // ---- The rig. It outlives scenes.
  static void LoadYunJingTouPrefab();
  /// Ends the shot and destroys the rig.
  static void UnLoadYunJingTouPrefab();
  /// Loads it if need be; none when it cannot be loaded.
  static Ptr<Transform> GetCurrentTransform();
  /// The next shots are around this in place of the hero.
  static void SetMoveCameraParent(const Ptr<Transform>& parent);
  static void DestoryPlayerCamera();
  static Ptr<MoveCameraEvent> GetCurrentMoveCameraEvent() { return Shared().m_moveCamera; }
  /// Called once when the shot that plays is over; one that is replaced is called at once.
  static void SetCallBack(const MoveCameraEndCallBack& callBack);

  // ---- Shots that show only a part of the world before a flat colour
  /// The place and the heroes.
  static void HandleCullingCameraStart(const Ptr<Camera>& camera);
  /// Those who fight, and their effects.
  static void HandleCullingSceneCameraStart(const Ptr<Camera>& camera);
  static void HandleCullingCameraEnd(const Ptr<Camera>& camera, int mask);

  /// The parameter is a CameraMoveParams, or a bool for its `needSmooth`. Maps of duels have no shots.
  void MoveCamera(const std::string& name, const Ptr<Object>& parameters);
  /// Glides into a pose near the hero, a position and Euler angles, and then goes back.
  void MoveCameraToPosition(const List<Vector3>& pose, float duration);
  /// Hands the camera back at once.
  void Reset();
  /// Where a camera that is held belongs from now on. Tells whether a shot or a glide is still on its way with it.
  bool SetHome(const Ptr<Transform>& home);
  /// The strategy map sees less than the follow camera, and may end during a shot.
  void SetHomeFieldOfView(float degrees) { m_mainFieldOfView = degrees; }
  MoveCameraProcess m_process() const { return _m_process; }

  void onWake() override;
  void onFrame() override;
  void onDestroy() override;

 private:
  void AddHandlers();
  bool InitData();
  void SetProcess(MoveCameraProcess process);
  void PlayAni(const std::string& name);
  void ApplyParameters(const Ptr<Object>& parameters);
  void OnLockStepMoveCamera();
  void CancelLockStepTimer();
  void UpdateShot();
  void AnnounceEnd();
  void UpdateMoveCameraToPosition();
  Ptr<Transform> GetSmoothParentTrans();
  void HangOnSmoothNode();
  bool SmoothCameraToMain();
  void HandleCameraReset(const Ptr<Object>& smoothly);
  void MoveCameraHitWall(bool isBlocked);
  void HandleBossComing(const Ptr<Object>& isComing);
  void WhenSwitchCard();
  void ResetYunJingPrefab();

  Ptr<Animator> m_animator;
  /// The main camera while it is held, where it belongs, what carries it back, and the hero.
  Ptr<Transform> m_cameraTrans, m_mainCameraParent, m_smoothTrans, m_targetTrans;
  Ptr<PeerlessMoveCameraTrigger> m_hitTrigger;
  Ptr<CameraPositionFixer> m_cameraPosFixer;
  bool m_isReady = false;
  /// Without any shot.
  int m_mainCameraCullMask = 0;
  float m_mainFieldOfView = 40, m_cameraAnimCutRatio = 0.6f;

  // ---- The shot
  MoveCameraProcess _m_process = MoveCameraProcess::P_None;
  std::string m_currentAnimName;
  double m_currentAnimStartTime = 0;
  float m_currentAniLength = 0;
  bool m_useSpecifiedAnimLength = false, m_needSmooth = false, m_needSmoothEnd = false, m_resetOnEnd = true,
       m_smoothFieldView = false, m_endSetMainCamera = false;
  float m_smoothSpeed = 1, m_smoothLerpValue = 0;
  Vector3 m_smoothPos;
  int m_lockStepTimer = 0;

  // ---- The glide into a pose
  bool m_isMoveingToPos = false;
  double m_moveToPosStartTime = 0;
  float m_moveToPosNeedTime = 0;
  Vector3 m_moveToPosStartPos;
  Rotation m_moveToPosStartRota;
};

}  // namespace brelm

/*
 * Registers the camera components under their names and binds names to some of their members. Each
 * chain starts with the component's type and adds one binding per member. The strings are separate
 * from the C++ names, so renaming a member means changing the pointer here while the string can
 * stay.
 */
#include "view/camera/Cameras.h"

#include "engine/render/Camera.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/Transform.h"
#include "engine/ui/touch/UiCamera.h"
#include "view/camera/AccelerometerComponent.h"
#include "view/camera/Scene3DUICamera.h"
#include "view/camera/ScreenShotForCamera.h"
#include "view/camera/UICameraRayHitReDirect.h"
#include "view/camera/effects/CameraEffect.h"
#include "view/camera/effects/CameraEffectScaleFit.h"
#include "view/camera/follow/FollowCamera.h"
#include "view/camera/maps/ScenarioCamera.h"
#include "view/camera/maps/SixStateCamera.h"
#include "view/camera/shots/MoveCameraEvent.h"
#include "view/camera/shots/ShotGuards.h"

namespace brelm {

void registerCameras() {
  registerComponent<FollowCamera>("FollowCamera")
      .field("m_defaultFollowMode", &FollowCamera::m_defaultFollowMode)
      .field("m_defaultBlockFollowMode", &FollowCamera::m_defaultBlockFollowMode)
      .field("m_dragCameraDisCoef", &FollowCamera::m_dragCameraDisCoef)
      .field("m_lockTargetStopTime", &FollowCamera::m_lockTargetStopTime)
      .field("m_enableAvoidWall", &FollowCamera::m_enableAvoidWall)
      .field("m_moveAvoidAfterDrag", &FollowCamera::m_moveAvoidAfterDrag)
      .field("m_avoidWallBulgeJudegeDis", &FollowCamera::m_avoidWallBulgeJudegeDis)
      .field("m_stopAvoidWallDelay", &FollowCamera::m_stopAvoidWallDelay);
  // Here and in the other registrations without a chain, only the component's name is made known
  // and no member is bound.
  registerComponent<MoveCameraEvent>("MoveCameraEvent");
  registerComponent<PeerlessMoveCameraTrigger>("PeerlessMoveCameraTrigger");
  registerComponent<CameraPositionFixer>("CameraPositionFixer");
  registerComponent<CameraEffect>("CameraEffect");
  // The one member bound here is the transform to be scaled.
  registerComponent<CameraEffectScaleFit>("CameraEffectScaleFit")
      .field("scaleTargetTrans", &CameraEffectScaleFit::scaleTargetTrans);
  registerComponent<ScenarioCamera>("ScenarioCamera");
  registerComponent<SixStateCamera>("SixStateCamera");
  registerComponent<Scene3DUICamera>("Scene3DUICamera");
  registerComponent<UICameraRayHitReDirect>("UICameraRayHitReDirect")
      .field("m_targetCam", &UICameraRayHitReDirect::m_targetCam)
      .field("m_renderTargetSize", &UICameraRayHitReDirect::m_renderTargetSize);
  registerComponent<ScreenShotForCamera>("ScreenShotForCamera")
      .field("mainCamera", &ScreenShotForCamera::mainCamera)
      .field("uiCamera", &ScreenShotForCamera::uiCamera);

  using Tilt = AccelerometerComponent;
  // Two strings differ from their members: m_gyroTnputType stands for GyroInputType and
  // m_gyroFactor for GyroFactor. The constructor has already filled the speed, the limits and the
  // point from constants, so a value written through these bindings replaces the constant. The
  // point is bound through its getter and setter because the member is private and because the
  // setter also moves a pivot that exists. The motion type has to be set before onStart, which
  // creates the pivot only for RotatePoint.
  registerComponent<Tilt>("AccelerometerComponent")
      .field("m_motionType", &Tilt::m_motionType)
      .field("m_gyroTnputType", &Tilt::GyroInputType)
      .field("m_ignoreZ", &Tilt::m_ignoreZ)
      .field("m_speed", &Tilt::m_speed)
      .field("m_lerpFactor", &Tilt::m_lerpFactor)
      .field("m_gyro_max_x", &Tilt::m_gyro_max_x)
      .field("m_gyro_min_x", &Tilt::m_gyro_min_x)
      .field("m_gyro_max_y", &Tilt::m_gyro_max_y)
      .field("m_gyro_min_y", &Tilt::m_gyro_min_y)
      .field("m_gyro_max_z", &Tilt::m_gyro_max_z)
      .field("m_gyro_min_z", &Tilt::m_gyro_min_z)
      .property("m_rotatePoint", &Tilt::RotatePoint, &Tilt::SetRotatePoint)
      .field("m_upateRate", &Tilt::m_upateRate)
      .field("m_gyroFactor", &Tilt::GyroFactor);
}

}  // namespace brelm

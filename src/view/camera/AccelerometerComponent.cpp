/*
 * Moves or turns an object by the device's sensors. Each frame ReadSensor fills GyroInput, which
 * is then added to the local position or given to Turn, which moves a limited target and eases the
 * transform towards it. For a swing about a point, the pivot is what turns, and the object copies
 * the pose of the pivot's child. onStart has to come first, since it creates the pivot and records
 * the angles that the limits are measured from.
 */
#include "view/camera/AccelerometerComponent.h"

#include "core/settings/ConstantsData.h"
#include "engine/device/DeviceFacts.h"
#include "engine/device/Input.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace brelm {

namespace {

Ptr<AccelerometerComponent>& lastAccelerometer() { return processState<Ptr<AccelerometerComponent>>(); }

}  // namespace

Ptr<AccelerometerComponent> AccelerometerComponent::Instance() { return lastAccelerometer(); }

AccelerometerComponent::AccelerometerComponent() {
  // These constants stand in a row.
  int id = 2013000;
  // The order of this list decides which constant goes where: m_speed gets 2013000 and
  // m_rotatePoint.z gets 2013009. An entry put in between would shift all that follow.
  for (float* value : {&m_speed, &m_gyro_max_x, &m_gyro_min_x, &m_gyro_max_y, &m_gyro_min_y, &m_gyro_max_z,
                       &m_gyro_min_z, &m_rotatePoint.x, &m_rotatePoint.y, &m_rotatePoint.z})
    *value = ConstantsData::GetValue(id++);
}

void AccelerometerComponent::SetRotatePoint(const Vector3& point) {
  m_rotatePoint = point;
  SetRotatePointPos();
}

void AccelerometerComponent::SetRotatePointPos() {
  // Before onStart there is no pivot; the point is only stored then, and applied when the pivot is
  // made.
  if (!m_rotatePointTrans) return;
  m_rotatePointTrans->setPosition(m_rotatePoint);
  // Set after the pivot, whose move carries the child along.
  m_rotatePointTransChild->setPosition(transform()->position());
}

// The offsets are relative to the start: with initial 10 and offsets 20 and -20, a value of 45
// becomes 30. The lower limit is applied last and wins if the two cross.
float AccelerometerComponent::ClampFloat(float value, float initial, float offsetMax, float offsetMin) {
  return std::max(std::min(value, initial + offsetMax), initial + offsetMin);
}

// The sign of the offset does not matter: -15 and 15 both allow 15 each way.
float AccelerometerComponent::ClampFloat(float value, float initial, float offset) {
  return ClampFloat(value, initial, std::abs(offset), -std::abs(offset));
}

Rect AccelerometerComponent::GetRect(float x, float y, float width, float height) {
  const DeviceFacts& device = DeviceFacts::current();
  const Vector2 screen(static_cast<float>(device.screenWidth), static_cast<float>(device.screenHeight));
  return {Vector2::scale({x, y}, screen), Vector2::scale({width, height}, screen)};
}

void AccelerometerComponent::onStart() {
  lastAccelerometer() = this;
  Input::sensors().gyroscopeEnabled = true;
  if (m_motionType == EMotionType::RotatePoint) {
    m_rotatePointTrans = SceneObject::create("rotatePoint")->transform();
    m_rotatePointTransChild = SceneObject::create("rotatePointChild", m_rotatePointTrans)->transform();
    SetRotatePointPos();
    // The child takes on the object's rotation as well, so that copying its pose back does not
    // make the object jump at the first frame.
    m_rotatePointTransChild->setRotation(transform()->rotation());
    m_rotatePointTransChild->setLocalScale(transform()->localScale());
  }
  // The angles must come from the same transform that Turn will be given, the pivot if there is
  // one.
  if (m_motionType != EMotionType::Translation)
    CurEuler = m_cameraInitEuler = (m_rotatePointTrans ? m_rotatePointTrans : transform())->localEulerAngles();
}

void AccelerometerComponent::onFrame() {
  ReadSensor();
  if (m_motionType == EMotionType::Translation) {
    const Vector3 way(GyroInput.x, GyroInput.y, m_ignoreZ ? 0 : GyroInput.z);
    transform()->setLocalPosition(transform()->localPosition() + way);
  } else if (m_motionType == EMotionType::Rotate) {
    Turn(*transform());
  } else if (m_rotatePointTrans) {
    // The mode is public and may be changed after the start; without a pivot nothing moves then.
    Turn(*m_rotatePointTrans);
    transform()->setRotation(m_rotatePointTransChild->rotation());
    transform()->setPosition(m_rotatePointTransChild->position());
  }
}

void AccelerometerComponent::onDestroy() {
  // If another one has started since, it stays registered.
  if (lastAccelerometer().raw() == this) lastAccelerometer() = nullptr;
}

void AccelerometerComponent::ReadSensor() {
  Sensors& sensors = Input::sensors();
  // The rate becomes a span of time: 30 readings give an interval of 1/30 second.
  sensors.gyroscopeInterval = 1 / static_cast<float>(m_upateRate);
  switch (GyroInputType) {
    case EGyroInputType::RotateRate:
      GyroInput = sensors.rotationRate;
      break;
    case EGyroInputType::RotateRateUniased:
      GyroInput = sensors.rotationRateUnbiased;
      break;
    case EGyroInputType::UserAcceleration:
      GyroInput = sensors.userAcceleration;
      break;
    default:
      Log::plain(concat("GyroInputTypeNot defined: ", GyroInputType));
  }
  GyroInput *= GyroFactor;
}

void AccelerometerComponent::Turn(Transform& turned) {
  const Vector3 wanted = CurEuler - GyroInput * m_speed;
  // The limited value is what is stored, so a tilt beyond the limit does not pile up, and tilting
  // back takes effect at once. From 10, a reading of 0.5 at speed 2 gives a target of 9.
  CurEuler = {ClampFloat(wanted.x, m_cameraInitEuler.x, m_gyro_max_x, m_gyro_min_x),
              ClampFloat(wanted.y, m_cameraInitEuler.y, m_gyro_max_y, m_gyro_min_y),
              ClampFloat(wanted.z, m_cameraInitEuler.z, m_gyro_max_z, m_gyro_min_z)};
  const Vector3 now = turned.localEulerAngles();
  // With a factor of 0.5, an angle of 10 with target 9 goes to 9.5 in this frame.
  turned.setLocalEulerAngles({lerpAngle(now.x, CurEuler.x, m_lerpFactor), lerpAngle(now.y, CurEuler.y, m_lerpFactor),
                              m_ignoreZ ? now.z : lerpAngle(now.z, CurEuler.z, m_lerpFactor)});
}

}  // namespace brelm

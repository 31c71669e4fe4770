#pragma once
#include "Ground.h"
#include "engine/math/Rect.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace brelm {

enum class EMotionType { Translation = 0, Rotate = 1, RotatePoint = 2 };
enum class EGyroInputType { RotateRate = 0, RotateRateUniased = 1, UserAcceleration = 2 };

/// Moves or turns its object, mostly the camera of a menu, as the player tilts the device. A turn stays within limits
/// around where it began, and the object eases after it.
class AccelerometerComponent : public Component {
 public:
  /// The one that has started last, or none.
  static Ptr<AccelerometerComponent> Instance();

  AccelerometerComponent();
  /// The point in the world about which the object swings.
  Vector3 RotatePoint() const { return m_rotatePoint; }
  void SetRotatePoint(const Vector3& point);
  /// Puts the pivot there, and leaves the object where it is.
  void SetRotatePointPos();

  static float ClampFloat(float value, float initial, float offsetMax, float offsetMin);
  static float ClampFloat(float value, float initial, float offset);
  /// In pixels, from parts of the screen.
  static Rect GetRect(float x, float y, float width, float height);

  void onStart() override;
  void onFrame() override;
  void onDestroy() override;

  EMotionType m_motionType = EMotionType::RotatePoint;
  EGyroInputType GyroInputType = EGyroInputType::RotateRateUniased;
  bool m_ignoreZ = true;
  /// Degrees for each unit that is read in a frame, and the part of the way that the object goes in one.
  float m_speed, m_lerpFactor = 0.5f;
  float m_gyro_max_x, m_gyro_min_x, m_gyro_max_y, m_gyro_min_y, m_gyro_max_z, m_gyro_min_z;
  /// Readings per second.
  int m_upateRate = 30;
  float GyroFactor = 1;
  /// What was read in this frame, and the angles that the object eases to.
  Vector3 GyroInput, CurEuler;

 private:
  void ReadSensor();
  void Turn(Transform& turned);

  Vector3 m_rotatePoint, m_cameraInitEuler;
  Ptr<Transform> m_rotatePointTrans, m_rotatePointTransChild;
};

}  // namespace brelm

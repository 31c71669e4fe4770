#pragma once
#include "Ground.h"
#include "engine/math/Rotation.h"

namespace brelm {

class ShakeCamera;

/// Adds up the shakes that run. Each of them swings in up to three ways, and each way keeps its own phase. Times are
/// seconds of the actor clock: while that stands, so do the shakes.
class CameraShakeUtil {
 public:
  /// One that runs already goes on in its phase, with its time and strength renewed.
  void StartShake(const Ptr<ShakeCamera>& shake, double timeNow);
  void StopShake() { m_shakeDataList.clear(); }
  bool IsEmpty() const { return m_shakeDataList.empty(); }
  /// Lets them run on where nobody looks at the result.
  void UpdateShake(double timeNow);
  /// Adds to the two offsets; tells whether anything shakes. A shake still counts in the frame in which it ends.
  bool UpdateAndGetShakeResult(const Vector3& cameraForward, double timeNow, Vector3& positionOffset,
                               Rotation& rotationOffset);

 private:
  enum class Motion { Translate, Zoom, Roll };

  struct CameraShakeData {
    void Update(double timeNow);
    float Value() const;

    Ptr<ShakeCamera> m_shakeCfg;
    Motion m_motion;
    float m_duration;
    double m_lastUpdateTime;
    /// The present swing leads from the start to the end.
    float m_curEndValue, m_curStartValue = 0, m_curLerpValue = 0;
    float m_passTime = 0;
  };

  void StartShake(const Ptr<ShakeCamera>& shake, Motion motion, float strength, double timeNow);

  List<CameraShakeData> m_shakeDataList;
};

}  // namespace brelm

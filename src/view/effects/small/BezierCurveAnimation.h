#pragma once
#include <optional>

#include "Ground.h"
#include "engine/base/Containers.h"
#include "engine/base/Delegate.h"
#include "engine/base/ProcessState.h"
#include "engine/math/Curve.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace brelm {

/// Lets the model of a drop jump to a free spot nearby: on a parabola, after which the curves move it over and over, or
/// (`_gravityOption`) once along the curves.
class BezierCurveAnimation : public Component {
 public:
  /// The ground under a point, for the object that is to land there.
  using GetHeight = Delegate<float(const Vector3&, const Ptr<SceneObject>&)>;
  /// Whether the straight way between two points is free.
  using CheckMoveTo = Delegate<bool(const Vector3& from, const Vector3& to)>;

  /// Directions are tried in so many sectors.
  static constexpr int TIME_LIMIT = 12;
  static constexpr float PerAngle() { return 360 / TIME_LIMIT; }

  /// Chooses where the root, or else this object, is to land, and gives the three control points.
  List<Vector3> ExposureParms(const Ptr<SceneObject>& root, int layerMask, const GetHeight& getHeight,
                              const CheckMoveTo& checkMoveTo);
  /// Its siblings are effects: copies of them wait where it will land.
  void PlayBezierAnimation(const List<Vector3>& points, int layerMask, const CheckMoveTo& checkMoveTo);
  /// Destroys those copies.
  void ClearEffects();
  void StopPlay();
  void TestPlay();
  static Vector3 GetBezierPoint(const Vector3& p0, const Vector3& p1, const Vector3& p2, float t);

  void onFrame() override;
  void onDisable() override { _playState = _animationState = false; }

  bool _gravityOption = false;
  /// How high the middle control point is, and how far away the landing.
  float _H_Pivot = 5, _Offset_r = 3;
  /// Of the parabola in frames, of the curves in seconds.
  float _animationTime = 100, _endAnimationTime = 1;
  Curve XCurve, YCurve, ZCurve;

 private:
  struct State {
    /// The sector that the next search begins with.
    int StartIndex = 0;
  };
  static State& Shared() { return processState<State>(); }

  Transform& Moved() const;
  List<Vector3> PointsTowards(float degrees) const;
  void CopyEffects(const Vector3& landing);
  void AddLandingKey();
  void Fly();
  void Drive();

  bool _playState = false, _animationState = false;
  float _runTime = 0, _intvalTime = 100, _endTime = 0;
  List<Vector3> _points;
  Vector3 startPosition, m_lastPosition;
  /// `YCurve` without the key for one landing.
  std::optional<Curve> m_authoredYCurve;
  Ptr<SceneObject> m_root;
  List<Ptr<SceneObject>> effects;
  CheckMoveTo m_CheckMoveToCallBack;
  GetHeight m_GetMapPositionHeight;
  int LayerMask = 0;
};

}  // namespace brelm

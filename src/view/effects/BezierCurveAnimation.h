#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace brelm {

/// Lets the model of a drop jump to a free spot nearby.
class BezierCurveAnimation : public Component {
 public:
  /// The ground under a point, for the object that is to land there.
  using GetHeight = Delegate<float(const Vector3&, const Ptr<SceneObject>&)>;
  /// Whether the straight way between two points is free.
  using CheckMoveTo = Delegate<bool(const Vector3& from, const Vector3& to)>;

  /// Chooses where to land, and gives the three control points.
  List<Vector3> ExposureParms(const Ptr<SceneObject>& root, int layerMask, const GetHeight& getHeight,
                              const CheckMoveTo& checkMoveTo);
  void PlayBezierAnimation(const List<Vector3>& points, int layerMask, const CheckMoveTo& checkMoveTo);
  /// Destroys the effects that it has made.
  void ClearEffects();
};

}  // namespace brelm

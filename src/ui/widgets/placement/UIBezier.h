#pragma once
#include "Ground.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"
#include "engine/scene/EndsEvenUnwoken.h"

namespace brelm {

/// Lets an object fly along a curve, slowly at first, in a number of frames. It stops one frame short of the end point.
class UIBezier : public Component, public EndsEvenUnwoken {
 public:
  /// Start, control point and end, as local positions.
  List<Vector3> _points = List<Vector3>(3);
  /// In frames.
  float _animationTime = 100;
  /// Again and again, without being asked.
  bool alwaysPlay = false;
  /// What flies; its own object unless set. Its animator takes over at the end.
  Ptr<SceneObject> m_root;
  /// Destroyed when this is switched off.
  List<Ptr<SceneObject>> effects;

  /// A flight that is under way goes on from its share of the time. The mask has no effect. Fewer than three points
  /// throw InvalidArgument.
  void PlayBezierAnimationWithPos(const List<Vector3>& points, int animationTime, int mask,
                                  const Delegate<void()>& callback);
  void PlayBezierAnimationNoPos(int mask, const Delegate<void()>& callback);
  void ResetBezierPos() const;
  /// Calls back, as the end of every flight does.
  void StopPlay();
  void TestPlay() {}
  static Vector3 GetBezierPoint(const Vector3& p0, const Vector3& p1, const Vector3& p2, float t);

  void onFrame() override;
  void onDisable() override;
  void onDestroy() override { m_CheckMoveToCallBack = nullptr; }

 private:
  const Ptr<Transform>& Moved() const;

  Delegate<void()> m_CheckMoveToCallBack;
  bool _playState = false;
  /// From 0 to 1.
  float _runTime = 0;
};

}  // namespace brelm

#include "ui/widgets/placement/UIBezier.h"

#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace brelm {

const Ptr<Transform>& UIBezier::Moved() const { return m_root ? m_root->transform() : transform(); }

Vector3 UIBezier::GetBezierPoint(const Vector3& p0, const Vector3& p1, const Vector3& p2, float t) {
  return (1 - t) * (1 - t) * p0 + 2 * (1 - t) * t * p1 + t * t * p2;
}

void UIBezier::PlayBezierAnimationWithPos(const List<Vector3>& points, int animationTime, int mask,
                                          const Delegate<void()>& callback) {
  if (points.count() < 3) throw InvalidArgument("a curve needs a start, a control point and an end");
  _points = points;
  _animationTime = static_cast<float>(animationTime);
  PlayBezierAnimationNoPos(mask, callback);
}

void UIBezier::PlayBezierAnimationNoPos(int, const Delegate<void()>& callback) {
  m_CheckMoveToCallBack = callback;
  _playState = true;
  ResetBezierPos();
}

void UIBezier::ResetBezierPos() const { Moved()->setLocalPosition(_points[0]); }

void UIBezier::onFrame() {
  if (!alwaysPlay && !_playState) return;
  _runTime += _animationTime > 0 ? 1 / _animationTime : 1;
  if (_runTime < 1)
    return Moved()->setLocalPosition(GetBezierPoint(_points[0], _points[1], _points[2], _runTime * _runTime));
  _runTime = 0;
  StopPlay();
}

void UIBezier::StopPlay() {
  _playState = false;
  if (m_CheckMoveToCallBack) m_CheckMoveToCallBack();
  if (const auto animator = m_root ? m_root->component<Animator>() : nullptr) animator->setEnabled(true);
}

void UIBezier::onDisable() {
  for (const auto& effect : walk(effects)) {
    if (effect) destroyNow(effect);
  }
}

}  // namespace brelm

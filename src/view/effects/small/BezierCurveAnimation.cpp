/*
 * Throws an object along an arc to a landing place and then moves it by curves. ExposureParms
 * finds the three control points and stores the root and the height callback, so it has to run
 * before PlayBezierAnimation, which starts the timing and reads both. From then on onFrame calls
 * Fly or Drive until the flags are cleared. Without gravity, Fly runs first, counted in frames,
 * and Drive follows, counted in seconds; with gravity, Drive runs alone. Both move whatever Moved
 * returns.
 */
#include "view/effects/small/BezierCurveAnimation.h"

#include "core/tools/BrelmTools/Scene.h"
#include "engine/animation/Animator.h"
#include "engine/base/Error.h"
#include "engine/base/Random.h"
#include "engine/base/SharedLogic.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsQuery.h"
#include "engine/scene/Clock.h"
#include "engine/scene/Transform.h"

namespace brelm {

namespace {

/// The map forbids the way, and something really stands in it.
bool isFlightBlocked(const Vector3& from, const Vector3& to, int layerMask,
                     const BezierCurveAnimation::CheckMoveTo& checkMoveTo) {
  // Without a callback the way counts as free. The physics line is cast only after the map has
  // said no, and both must agree to block.
  if (!checkMoveTo || checkMoveTo(from, to)) return false;
  return bool(PhysicsQuery::line(from, to, {.layers = static_cast<uint32_t>(layerMask)}).collider);
}

float lastValueOf(const Curve& curve) { return curve.keys().empty() ? 0 : curve.keys().back().value; }

}  // namespace

// The curve starts at p0 and ends at p2 but only leans towards p1. With level ends and p1 5 above
// their middle, t = 0.5 gives a height of 0.5 * 5 = 2.5.
Vector3 BezierCurveAnimation::GetBezierPoint(const Vector3& p0, const Vector3& p1, const Vector3& p2, float t) {
  return (1 - t) * (1 - t) * p0 + 2 * (1 - t) * t * p1 + t * t * p2;
}

Transform& BezierCurveAnimation::Moved() const { return m_root ? *m_root->transform() : *transform(); }

List<Vector3> BezierCurveAnimation::ExposureParms(const Ptr<SceneObject>& root, int layerMask,
                                                  const GetHeight& getHeight, const CheckMoveTo& checkMoveTo) {
  const SharedLogic::ForTheView onlySeen;
  m_root = root;
  m_GetMapPositionHeight = getHeight;
  int& firstSector = Shared().StartIndex;
  List<Vector3> points = PointsTowards(static_cast<float>(Random::range(0, 360)));
  // A blocked first guess is followed by one random direction in each sector, 30 degrees wide.
  // With firstSector 3 these are 90 to 120, then 120 to 150, and so on round the circle; angles
  // beyond 360 simply wrap. If all twelve are blocked, the last one tried is kept.
  for (int times = 0; times < TIME_LIMIT && isFlightBlocked(points[0], points[2], layerMask, checkMoveTo); ++times) {
    const float from = static_cast<float>(firstSector + times) * PerAngle();
    points = PointsTowards(Random::range(from, from + PerAngle()));
  }
  // The counter is shared by all instances and moves on even if the first guess was free, so
  // successive searches begin in different sectors.
  firstSector = (firstSector + 1) % TIME_LIMIT;
  // The ground height is applied after the search, so the blocking tests run level with the start.
  if (getHeight) points[2].y = getHeight(points[2], root);
  return points;
}

List<Vector3> BezierCurveAnimation::PointsTowards(float degrees) const {
  const float angle = degrees * kDegreesToRadians;
  const Vector3 start = Moved().position(), way = Vector3(std::cos(angle), 0, std::sin(angle)) * _Offset_r;
  return {start, start + way / 2 + Vector3::up * _H_Pivot, start + way};
}

void BezierCurveAnimation::PlayBezierAnimation(const List<Vector3>& points, int layerMask,
                                               const CheckMoveTo& checkMoveTo) {
  // Checked before any field changes, so a bad list leaves a running flight untouched.
  if (points.count() < 3) throw InvalidArgument("A drop's flight needs three points");
  m_CheckMoveToCallBack = checkMoveTo;
  _points = points;
  LayerMask = layerMask;
  _playState = true;
  // Progress per frame: an _animationTime of 100 gives steps of 0.01, so the flight's length in
  // seconds depends on the frame rate.
  _intvalTime = 1 / _animationTime;
  // A drop that was picked up in the air has left its progress here.
  _runTime = _endTime = 0;
  CopyEffects(points[2]);
  if (!_gravityOption) return;
  // With gravity the curves start at once and need their origin now; otherwise Fly sets it on
  // landing.
  startPosition = m_lastPosition = Moved().position();
  AddLandingKey();
}

void BezierCurveAnimation::AddLandingKey() {
  constexpr float kLandingTime = 1.4f;
  // The authored curve is saved on the first landing and restored before each later one. Otherwise
  // the landing keys of earlier flights would pile up in YCurve.
  if (!m_authoredYCurve) m_authoredYCurve = YCurve;
  YCurve = *m_authoredYCurve;
  if (!m_GetMapPositionHeight) return;
  const Vector3 end = startPosition + Vector3(lastValueOf(XCurve), lastValueOf(YCurve), lastValueOf(ZCurve));
  YCurve.add(kLandingTime, m_GetMapPositionHeight(end, m_root) - end.y);
}

void BezierCurveAnimation::CopyEffects(const Vector3& landing) {
  ClearEffects();
  if (!transform()->parent()) return;
  const List<Ptr<Transform>> siblings = transform()->parent()->children();
  for (auto sibling = siblings.rbegin(); sibling != siblings.rend(); ++sibling) {
    const Ptr<SceneObject> original = (*sibling)->object();
    // An earlier flight may have left the original hidden, so it is switched on before it is
    // cloned, and hidden again afterwards. This object is switched on too, but neither cloned nor
    // hidden.
    original->setActive(true);
    if (original == object()) continue;
    const Ptr<SceneObject> copy = original->clone();
    BrelmTools::SetLayer(copy, object()->layer(), true);
    original->setActive(false);
    copy->transform()->setPosition({landing.x, (*sibling)->position().y, landing.z});
    effects.add(copy);
    // The copies hang beside the root, not below it, so the root's flight does not carry them
    // along.
    if (m_root && m_root->transform()->parent()) copy->transform()->setParent(m_root->transform()->parent());
  }
}

void BezierCurveAnimation::ClearEffects() {
  // The list is emptied before the first copy is destroyed, so effects never holds a destroyed one
  // from here.
  for (const Ptr<SceneObject>& copy : std::exchange(effects, {})) destroyNow(copy);
}

void BezierCurveAnimation::StopPlay() {
  _endTime = 0;
  // _animationState stays set. Without gravity the next frame therefore calls Drive again with
  // _endTime at 0, which is what repeats the curves.
  _playState = false;
  if (const Ptr<Animator> animator = m_root ? m_root->component<Animator>() : nullptr) animator->setEnabled(true);
}

void BezierCurveAnimation::TestPlay() { PlayBezierAnimation(ExposureParms(nullptr, 0, nullptr, nullptr), 0, nullptr); }

void BezierCurveAnimation::onFrame() {
  if (_playState && !_gravityOption) {
    Fly();
  } else if (_gravityOption ? _playState : _animationState) {
    Drive();
  }
}

void BezierCurveAnimation::Fly() {
  _runTime += _intvalTime;
  // The step that reaches 1 no longer moves the object; the curves take over from where the step
  // before left it.
  if (_runTime < 1) return Moved().setPosition(GetBezierPoint(_points[0], _points[1], _points[2], _runTime));
  _runTime = _endTime = 0;
  _playState = false;
  _animationState = true;
  startPosition = m_lastPosition = Moved().position();
}

void BezierCurveAnimation::Drive() {
  _endTime += Clock::delta();
  if (_endTime >= _endAnimationTime) return StopPlay();

  Vector3 target(XCurve.evaluate(_endTime), YCurve.evaluate(_endTime), ZCurve.evaluate(_endTime));
  // With gravity the X and Z curves hold fractions of the way to the landing: from x = 10 to 13, a
  // value of 0.5 adds 1.5. Y, and all three without gravity, are plain offsets from the start.
  if (_gravityOption) {
    target.x *= _points[2].x - startPosition.x;
    target.z *= _points[2].z - startPosition.z;
  }
  target += startPosition;

  // A blocked target leaves x and z at the last free place, and only the height follows the
  // ground. Without a height callback the object stays where it was.
  if (!isFlightBlocked(startPosition, target, LayerMask, m_CheckMoveToCallBack)) {
    m_lastPosition = target;
  } else if (m_GetMapPositionHeight) {
    m_lastPosition.y = m_GetMapPositionHeight(target, m_root);
  }
  Moved().setPosition(m_lastPosition);
  for (const Ptr<SceneObject>& copy : effects) {
    if (copy) copy->transform()->setPosition(m_lastPosition);
  }
}

}  // namespace brelm

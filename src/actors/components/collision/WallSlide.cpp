#include "actors/components/collision/WallSlide.h"

#include "actors/components/collision/OneWayWall.h"
#include "core/settings/LayerConstants.h"
#include "engine/physics/Convex.h"
#include "engine/physics/PhysicsQuery.h"

namespace brelm {
namespace {

/// So little of his breadth may be in a wall without touching it: else rounding would wedge him in a gap that fits him.
constexpr VInt kPlay = VInt::Raw(20);

/// Above his feet.
constexpr float kStep = 0.4f, kWaist = 1;

/// The shortest way out for somebody who touches the wall; zero for whose middle is in it: he may leave as he likes.
Vector3 wayOutOf(const Collider& wall, const Vector3& middle, const Vector3& way, float radius, Vector3& face) {
  if (const auto* solid = dynamic_cast<const ConvexCollider*>(&wall)) {
    const Gap gap = gapBetween(Convex::sphere(middle, 0), solid->solid());
    face = gap.to;
    return -gap.direction;
  }
  // A mesh has no inside. It is the one before him that counts.
  FirstTouch ahead;
  if (!wall.raycast(Ray(middle - way * radius, way), 2 * radius, ahead)) return Vector3::zero;
  face = ahead.point;
  return ahead.normal;
}

}  // namespace

std::optional<VInt3> WallSlide::Along(const VInt3& step) const {
  // Where it is narrow, only a short step gets round a corner.
  for (const int parts : {1, 2, 4}) {
    if (const std::optional<VInt3> left = Slide(step / parts)) return left;
  }
  return AlongGap(step);
}

/// Nothing when each push out of one wall leads into another.
std::optional<VInt3> WallSlide::Slide(VInt3 step) const {
  // Out of a wall into the next, and along both into a third.
  constexpr int kPushes = 3;
  VInt3 formerNormal;
  for (int pushes = 0; step.magnitude2D() > VInt::zero; ++pushes) {
    const List<Touch> touches = TouchesOn(step);
    const auto first = std::ranges::min_element(touches, std::less(), &Touch::distance);
    if (first == touches.end()) return step;
    if (pushes == kPushes) return std::nullopt;
    // Who stands in both would be thrown far along the first, out of a second that is oblique to it.
    const VInt3 way = first->isInside ? first->normal : WayOut(first->normal, formerNormal);
    step += way * (DepthIn(*first, step) + VInt::Num0_0001);
    formerNormal = first->normal;
  }
  return step;
}

/// Out of a second wall along the first: straight out of each he would be thrown to and fro between them. As long as it
/// must be for each unit of depth.
VInt3 WallSlide::WayOut(const VInt3& normal, const VInt3& formerNormal) {
  constexpr VInt kAlmostParallel(0.2f);
  const VInt3 along(formerNormal.z, VInt::zero, -formerNormal.x);
  const VInt share = VInt3::Dot2D(along, normal);
  return VInt::Abs(share) > kAlmostParallel ? along / share : normal;
}

/// The part of the step that leads into none of the walls that he stands in, unless it meets a further one.
std::optional<VInt3> WallSlide::AlongGap(VInt3 step) const {
  constexpr VInt kAcross(0.1f);
  const auto into = [&](const Touch& wall) { return -VInt3::Dot2D(wall.normal, step); };
  for (const Touch& wall : TouchesOn(step)) {
    if (wall.isInside && into(wall) > VInt::zero) step += wall.normal * into(wall);
  }
  const VInt most = step.magnitude2D() * kAcross;
  const bool isFree = std::ranges::all_of(TouchesOn(step),
                                          [&](const Touch& wall) { return wall.isInside && into(wall) <= most; });
  return isFree ? std::optional(step) : std::nullopt;
}

/// Walls that the step leads out of do not count.
List<WallSlide::Touch> WallSlide::TouchesOn(const VInt3& step) const {
  List<Touch> touches;
  const Vector3 way(step.x.scalar(), 0, step.z.scalar());
  const int layers = LayerConstants::BuildingNoneIngoreAndDoorLayerMask() | 1 << (LayerConstants::SceneTrigger() & 31);
  const PhysicsFilter solids{.layers = static_cast<uint32_t>(layers), .ignoreTriggers = true};
  const float reach = m_radius.scalar() + way.length() / 2;
  const Vector3 middle = m_from.vec3() + way / 2 + Vector3::up * ((kStep + kWaist) / 2);
  const Vector3 extents(reach, (kWaist - kStep) / 2, reach);
  for (const Ptr<Collider>& wall : PhysicsQuery::overlapBox(middle, extents, {}, solids)) {
    const auto& place = wall->transform();
    if (m_model && (place == m_model->transform() || place->parent() == m_model->transform())) continue;
    const std::optional<Touch> touch = TouchOf(*wall, way);
    if (touch && DepthIn(*touch, step) > VInt::zero) touches.add(*touch);
  }
  return touches;
}

std::optional<WallSlide::Touch> WallSlide::TouchOf(const Collider& wall, const Vector3& way) const {
  // A low wall is met at its top: from higher up it would seem farther away than it is.
  Vector3 middle = m_from.vec3();
  middle.y = std::min(middle.y + kWaist, wall.bounds().max().y);
  const Vector3 direction = way.normalized();
  const float radius = VInt::Max(m_radius - kPlay, VInt::zero).scalar();
  FirstTouch touch;
  if (!wall.sweptBy(Convex::sphere(middle, radius), direction, way.length(), touch)) return std::nullopt;
  if (touch.isInside) touch.normal = wayOutOf(wall, middle, direction, radius, touch.point);
  if (isBackOfOneWayWall(wall, touch.normal)) return std::nullopt;
  // What is only above or below him bars nobody.
  const VInt3 normal = VInt3(Vector3(touch.normal.x, 0, touch.normal.z)).normalized();
  if (normal == VInt3::zero) return std::nullopt;
  return Touch{VInt3(touch.point), normal, touch.distance, touch.isInside};
}

}  // namespace brelm

#include "engine/physics/Convex.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

/// Distances between large and thin boxes need more digits than a float has.
struct Precise {
  double x = 0, y = 0, z = 0;
  Precise() = default;
  Precise(double x, double y, double z) : x(x), y(y), z(z) {}
  explicit Precise(const Vector3& v) : x(v.x), y(v.y), z(v.z) {}
  Vector3 rounded() const { return {static_cast<float>(x), static_cast<float>(y), static_cast<float>(z)}; }
};
Precise operator+(const Precise& a, const Precise& b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
Precise operator-(const Precise& a, const Precise& b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
Precise operator*(const Precise& a, double factor) { return {a.x * factor, a.y * factor, a.z * factor}; }
double dot(const Precise& a, const Precise& b) { return a.x * b.x + a.y * b.y + a.z * b.z; }

Precise farthest(const Convex& solid, const Precise& direction) {
  Precise best(solid.points[0]);
  double most = dot(best, direction);
  for (int i = 1; i < solid.count; ++i) {
    const Precise point(solid.points[i]);
    const double reach = dot(point, direction);
    if (reach <= most) continue;
    most = reach;
    best = point;
  }
  return best;
}

/// A point of the difference of two solids, with the points that it came from.
struct Corner {
  Precise difference, onA, onB;
};

/// Up to four corners and how much each counts towards the point of their hull that is nearest to the origin.
struct Simplex {
  std::array<Corner, 4> corners;
  std::array<double, 4> shares{};
  int count = 0;

  bool has(const Corner& corner) const {
    return std::any_of(corners.begin(), corners.begin() + count, [&](const Corner& one) {
      const Precise way = one.difference - corner.difference;
      return dot(way, way) == 0;
    });
  }
  Precise sum(Precise Corner::* part) const {
    Precise result;
    for (int i = 0; i < count; ++i) {
      result = result + corners[i].*part * shares[i];
    }
    return result;
  }
};

/// The shares of the point nearest to the origin in the plane, line or space through the corners. Gives false when they
/// do not span it, or when that point lies outside their hull.
bool findShares(Simplex& simplex) {
  const Precise& first = simplex.corners[0].difference;
  const int edges = simplex.count - 1;
  double matrix[3][4] = {}, sizes[3] = {};
  for (int row = 0; row < edges; ++row) {
    const Precise edge = simplex.corners[row + 1].difference - first;
    for (int column = 0; column < edges; ++column)
      matrix[row][column] = dot(edge, simplex.corners[column + 1].difference - first);
    matrix[row][3] = -dot(edge, first);
    sizes[row] = matrix[row][row];
  }
  for (int pivot = 0; pivot < edges; ++pivot) {
    if (matrix[pivot][pivot] <= 1e-12 * sizes[pivot]) return false;
    for (int row = 0; row < edges; ++row) {
      if (row == pivot) continue;
      const double factor = matrix[row][pivot] / matrix[pivot][pivot];
      for (int column = pivot; column < 4; ++column) matrix[row][column] -= factor * matrix[pivot][column];
    }
  }
  double rest = 1;
  for (int row = 0; row < edges; ++row) {
    const double share = matrix[row][3] / matrix[row][row];
    if (share < 0) return false;
    simplex.shares[row + 1] = share;
    rest -= share;
  }
  simplex.shares[0] = rest;
  return rest >= 0;
}

/// Leaves only the corners that the nearest point lies between. There are at most fifteen choices: trying all of them
/// is simpler than any case analysis, and never takes the wrong turn.
void reduce(Simplex& simplex) {
  Simplex best;
  double nearest = INFINITY;
  for (int choice = 1; choice < 1 << simplex.count; ++choice) {
    Simplex candidate;
    for (int i = 0; i < simplex.count; ++i) {
      if (choice >> i & 1) candidate.corners[candidate.count++] = simplex.corners[i];
    }
    if (!findShares(candidate)) continue;
    const Precise point = candidate.sum(&Corner::difference);
    const double distance = dot(point, point);
    // Four corners hold the origin itself, or they are too flat to tell.
    const Precise& first = candidate.corners[0].difference;
    if (distance >= nearest || (candidate.count == 4 && distance > 1e-16 * dot(first, first))) continue;
    nearest = distance;
    best = candidate;
  }
  simplex = best;
}

/// Hulls that are nearer than this meet.
constexpr double kTouching = 1e-7;

/// The distance of two hulls is that of the origin from their difference. The simplex walks towards the nearest point
/// of that difference, one farthest corner at a time.
class Approach {
 public:
  Approach(const Convex& a, const Convex& b) : a_(a), b_(b), way_(Precise(b.points[0]) - Precise(a.points[0])) {
    if (dot(way_, way_) == 0) way_ = {1, 0, 0};
  }

  /// Gives false when it has arrived.
  bool step() {
    if (++steps_ > 64) return false;
    const Precise onA = farthest(a_, way_), onB = farthest(b_, way_ * -1);
    const Corner corner{onB - onA, onA, onB};
    const double size = dot(way_, way_), ahead = dot(way_, corner.difference);
    if (simplex_.count > 0) {
      hullsMeet_ = size < kTouching * kTouching;
      // No corner lies nearer than the point that is already known.
      if (hullsMeet_ || size - ahead <= 1e-10 * size || simplex_.has(corner)) return false;
    }
    atLeast_ = ahead / std::sqrt(size);
    simplex_.corners[simplex_.count++] = corner;
    reduce(simplex_);
    way_ = simplex_.sum(&Corner::difference);
    hullsMeet_ = simplex_.count == 4;
    return !hullsMeet_;
  }

  /// What the steps so far tell of the hulls' distance.
  double atLeast() const { return atLeast_; }
  double atMost() const { return std::sqrt(dot(way_, way_)); }

  /// Once it has arrived.
  Gap gap() const {
    const double distance = atMost(), size = distance - a_.radius - b_.radius;
    if (hullsMeet_ || size <= 0) return {};
    const Precise unit = way_ * (1 / distance);
    return {static_cast<float>(size), (simplex_.sum(&Corner::onA) + unit * a_.radius).rounded(),
            (simplex_.sum(&Corner::onB) - unit * b_.radius).rounded(), unit.rounded()};
  }

 private:
  const Convex &a_, &b_;
  Precise way_;
  Simplex simplex_;
  double atLeast_ = 0;
  int steps_ = 0;
  bool hullsMeet_ = false;
};

/// Whether the solid is a box with the point inside: how nearly everybody stands in a zone, and what takes the simplex
/// the most steps.
bool boxHolds(const Convex& solid, const Vector3& point) {
  if (solid.count != 8) return false;
  const Precise corner(solid.points[0]), way = Precise(point) - corner;
  return std::ranges::all_of(std::array{1, 2, 4}, [&](int neighbour) {
    const Precise edge = Precise(solid.points[neighbour]) - corner;
    const double along = dot(way, edge);
    return along > 0 && along < dot(edge, edge);
  });
}

}  // namespace

Convex Convex::sphere(const Vector3& center, float radius) { return {{center}, 1, radius}; }
Convex Convex::capsule(const Vector3& end, const Vector3& otherEnd, float radius) {
  return {{end, otherEnd}, 2, radius};
}
Convex Convex::triangle(const Vector3& a, const Vector3& b, const Vector3& c) { return {{a, b, c}, 3, 0}; }
Convex Convex::box(const Vector3& center, const Vector3& extents, const Rotation& rotation) {
  const Vector3 x = rotation * Vector3(extents.x, 0, 0), y = rotation * Vector3(0, extents.y, 0),
                z = rotation * Vector3(0, 0, extents.z);
  return {{center - x - y - z, center + x - y - z, center - x + y - z, center + x + y - z, center - x - y + z,
           center + x - y + z, center - x + y + z, center + x + y + z},
          8,
          0};
}

Bounds Convex::bounds() const {
  Bounds result(points[0], Vector3::zero);
  for (int i = 1; i < count; ++i) result.encapsulate(points[i]);
  result.expand(Vector3::one * (2 * radius));
  return result;
}

Convex Convex::movedBy(const Vector3& way) const {
  Convex result = *this;
  for (int i = 0; i < count; ++i) result.points[i] += way;
  return result;
}

Gap gapBetween(const Convex& a, const Convex& b) {
  Approach approach(a, b);
  while (approach.step()) continue;
  return approach.gap();
}

/// Whether they meet is known long before their distance is.
bool overlap(const Convex& a, const Convex& b) {
  if (boxHolds(a, b.points[0]) || boxHolds(b, a.points[0])) return true;
  const double reach = static_cast<double>(a.radius) + b.radius;
  Approach approach(a, b);
  while (approach.step()) {
    if (approach.atMost() <= reach) return true;
    if (approach.atLeast() > reach + kTouching) return false;
  }
  return approach.gap().size == 0;
}

namespace {

constexpr float kNear = 1e-4f;

/// Solids that meet face to face share many points. The one straight ahead of the moving solid's middle is what a
/// caller expects, if it is among them.
Vector3 middleOfTouch(const Convex& moving, const Convex& still, const Vector3& point) {
  Vector3 middle;
  for (int i = 0; i < moving.count; ++i) middle += moving.points[i] / static_cast<float>(moving.count);
  const Gap ahead = gapBetween(Convex::sphere(middle, 0), still);
  return ahead.size > 0 && gapBetween(Convex::sphere(ahead.to, 0), moving).size <= 2 * kNear ? ahead.to : point;
}

}  // namespace

/// Moves on by what the gap allows until nothing is left of it.
bool sweep(const Convex& moving, const Vector3& direction, float length, const Convex& still, FirstTouch& touch) {
  touch = {};
  for (int step = 0; step < 64; ++step) {
    const Convex present = moving.movedBy(direction * touch.distance);
    const Gap gap = gapBetween(present, still);
    if (gap.size == 0 && touch.distance == 0) {
      touch.isInside = true;
      touch.normal = -direction;
      return true;
    }
    if (gap.size > 0) {
      const float speed = Vector3::dot(direction, gap.direction);
      if (speed <= 0) return false;
      // Where the nearest point arrives: this step may be the last, and a slanted one ends beside `gap.to`.
      touch.point = gap.from + direction * (gap.size / speed);
      touch.normal = -gap.direction;
      touch.distance += gap.size / speed;
      if (touch.distance > length) return false;
    }
    if (gap.size < kNear) {
      touch.point = middleOfTouch(present, still, touch.point);
      return true;
    }
  }
  return true;
}

}  // namespace engine

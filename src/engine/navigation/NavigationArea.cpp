/*
 * Turns meshes and holes into ground that can be searched, and finds points and shortest ways on
 * it. The constructor keeps a fixed order: copy the polygons, cut out the holes, link neighbours
 * by passages, then collect corners from the border that remains. Passages and corners hold
 * indices into polygons_, so that list must not change after the cutting. Questions walk the
 * passages with reaches, on which sees builds, and shortest runs over corners that see each other.
 * The const methods write to visited_, visit_ and seen_, so one area must not serve two threads at
 * once.
 */
#include "engine/navigation/NavigationArea.h"

#include <algorithm>
#include <limits>

#include "engine/navigation/Plan.h"

namespace engine {
namespace {

using Corners = NavigationMesh::Polygon;

/// Under what hangs higher than this characters walk through.
constexpr float kHeadroom = 2;

const Vector3& after(const Corners& corners, int index) { return corners[(index + 1) % corners.count()]; }

/// The part of the polygon on one side of the line: 1 for the right, -1 for the left.
Corners cut(const Corners& polygon, const Vector3& a, const Vector3& b, int side) {
  Corners result;
  for (int i = 0; i < polygon.count(); ++i) {
    const Vector3 &corner = polygon[i], &next = after(polygon, i);
    // Distances of both ends from the line, positive on the side that is kept. With 3 and -1 the
    // edge is cut at 3 / (3 + 1) = 0.75 of its way.
    const double here = sideOf(a, b, corner) * side, there = sideOf(a, b, next) * side;
    // A corner on the line stays in both parts and may come out twice, so later steps must bear
    // edges without length.
    if (here >= 0) result.add(corner);
    if ((here < 0) != (there < 0)) result.add(between(corner, next, here / (here - there)));
  }
  return result;
}

bool isInHeight(const Corners& polygon, const NavigationArea::Hole& hole) {
  const auto isLower = [](const Vector3& a, const Vector3& b) { return a.y < b.y; };
  const auto [lowest, highest] = std::minmax_element(polygon.begin(), polygon.end(), isLower);
  // Compares the heights of the whole polygon. Over level ground at 0 a box with its bottom at 1.5
  // counts, one at 2 does not, nor does one whose top lies below 0.
  return hole.top >= lowest->y && hole.bottom < highest->y + kHeadroom;
}

/// The point of the way from a to b that is nearest on the plan.
Vector3 nearestOnWay(const Vector3& a, const Vector3& b, const Vector3& point) {
  const double length = lengthOnPlan(a, b);
  return length > 0 ? between(a, b, std::clamp(alongOf(a, b, point) / length, 0.0, 1.0)) : a;
}

bool waysTouch(const Vector3& a, const Vector3& b, const Vector3& c, const Vector3& d) {
  // Each cross is a distance from the line times the length from a to b. For a length of 10, with
  // c and d both 0.5 to the right, the squares are 25 against about 0.0001, and the answer is no.
  const double sideC = crossOnPlan(a, b, c), sideD = crossOnPlan(a, b, d);
  // Most ways lie wholly on one side.
  const double near = kNear * kNear * (squareOnPlan(a, b) + kNear * kNear);
  if ((sideC < 0) == (sideD < 0) && sideC * sideC > near && sideD * sideD > near) return false;
  const bool isCrossed = (sideC < 0) != (sideD < 0) && (crossOnPlan(c, d, a) < 0) != (crossOnPlan(c, d, b) < 0);
  // A line that only grazes an end also touches. Shortest ways need this, as they turn at corners
  // that can be ends of passages.
  return isCrossed || lengthOnPlan(a, nearestOnWay(c, d, a)) < kNear ||
         lengthOnPlan(b, nearestOnWay(c, d, b)) < kNear || lengthOnPlan(c, nearestOnWay(a, b, c)) < kNear ||
         lengthOnPlan(d, nearestOnWay(a, b, d)) < kNear;
}

/// The point of the polygon that is nearest on the plan, at the height of the ground there.
Vector3 nearestOnPolygon(const Corners& polygon, const Vector3& point) {
  Vector3 nearest;
  double least = std::numeric_limits<double>::infinity();
  bool isInside = true;
  for (int i = 0; i < polygon.count(); ++i) {
    isInside = isInside && sideOf(polygon[i], after(polygon, i), point) >= 0;
    const Vector3 candidate = nearestOnWay(polygon[i], after(polygon, i), point);
    const double distance = lengthOnPlan(candidate, point);
    if (distance >= least) continue;
    least = distance;
    nearest = candidate;
  }
  if (!isInside) return nearest;
  // The height comes from the triangle of the fan in which the point lies.
  for (int i = 2; i < polygon.count(); ++i) {
    const Vector3 &a = polygon[0], &b = polygon[i - 1], &c = polygon[i];
    // The tolerance of 1e-9 below keeps a point on the line between two triangles from falling
    // through both by rounding.
    const double whole = crossOnPlan(a, b, c), shareB = crossOnPlan(c, a, point) / whole,
                 shareC = crossOnPlan(a, b, point) / whole;
    // Where a cut has left three corners in a line there is no triangle.
    if (whole <= 0 || shareB < -1e-9 || shareC < -1e-9 || shareB + shareC > 1 + 1e-9) continue;
    // The shares weigh b and c against a: heights 0, 1 and 2 with shares 0.5 and 0.25 give 0.5 +
    // 0.5 = 1.
    const double height = a.y + (double{b.y} - a.y) * shareB + (double{c.y} - a.y) * shareC;
    return {point.x, static_cast<float>(height), point.z};
  }
  return nearest;
}

}  // namespace

NavigationArea::NavigationArea(const List<Ptr<NavigationMesh>>& meshes, const std::vector<Hole>& holes) {
  for (const Ptr<NavigationMesh>& mesh : meshes) {
    for (const Corners& polygon : mesh->polygons()) polygons_.push_back({polygon, {}, {}});
  }
  for (const Hole& hole : holes) cutOut(hole);
  for (Polygon& polygon : polygons_) {
    polygon.surroundings = Bounds(polygon.corners[0], Vector3::zero);
    for (const Vector3& corner : polygon.corners) polygon.surroundings.encapsulate(corner);
    // Neighbours may differ in height by a step. Without the margin their boxes could miss each
    // other, and connect would not be asked.
    polygon.surroundings.expand(Vector3::one * kStep);
  }
  const int count = static_cast<int>(polygons_.size());
  for (int a = 0; a < count; ++a) {
    for (int b = 0; b < count; ++b) {
      // Both orders are run, since connect stores passages for its first polygon only.
      if (a != b && polygons_[a].surroundings.intersects(polygons_[b].surroundings)) connect(a, b);
    }
  }
  // findCorners needs this size already: addCorner asks sees, which marks visited_.
  visited_.resize(polygons_.size());
  findCorners();
  seen_.resize(corners_.size());
}

/// Takes off, side by side, what lies outside the hole. What is left at the end is the hole.
void NavigationArea::cutOut(const Hole& hole) {
  std::vector<Polygon> result;
  for (Polygon& polygon : polygons_) {
    std::vector<Polygon> pieces;
    Corners rest = isInHeight(polygon.corners, hole) ? polygon.corners : Corners();
    for (size_t i = 0; i < hole.corners.size() && !rest.empty(); ++i) {
      const Vector3 &a = hole.corners[i], &b = hole.corners[(i + 1) % hole.corners.size()];
      // For a 10 by 10 square with a 2 by 2 hole in its middle the four sides take off 40, 24, 24
      // and 8, and 4 is left for the hole. Cuts along a line keep the pieces convex, and as rest
      // shrinks they do not overlap.
      Corners outside = cut(rest, a, b, -1);
      if (areaSeenFromAbove(outside) > kTinyArea) pieces.push_back({std::move(outside), {}, {}});
      rest = cut(rest, a, b, 1);
    }
    if (areaSeenFromAbove(rest) > kTinyArea) {
      std::move(pieces.begin(), pieces.end(), std::back_inserter(result));
    } else {
      // The hole missed the polygon, in height or on the plan, so the pieces are dropped and it
      // stays whole.
      result.push_back(std::move(polygon));
    }
  }
  polygons_ = std::move(result);
}

void NavigationArea::connect(int a, int b) {
  const Corners &corners = polygons_[a].corners, &others = polygons_[b].corners;
  for (int i = 0; i < corners.count(); ++i) {
    const Vector3 &from = corners[i], &to = after(corners, i);
    const double length = lengthOnPlan(from, to);
    if (length < kNear) continue;
    for (int j = 0; j < others.count(); ++j) {
      const Vector3 &otherFrom = others[j], &otherTo = after(others, j);
      if (std::abs(sideOf(from, to, otherFrom)) > kNear || std::abs(sideOf(from, to, otherTo)) > kNear) continue;
      // Neighbours turn the same way, so their common edge runs against this one.
      const double begin = std::max(0.0, alongOf(from, to, otherTo));
      // On an edge 8 long, a neighbour's edge that runs from 6 back to 2 gives a passage from 2 to
      // 6. One that runs the same way ends before it begins and drops out below.
      const double end = std::min(length, alongOf(from, to, otherFrom));
      if (end - begin < kNear) continue;
      const Vector3 first = between(from, to, begin / length), last = between(from, to, end / length);
      const Vector3 middle = (first + last) / 2;
      if (std::abs(nearestOnWay(otherFrom, otherTo, middle).y - middle.y) > kStep) continue;
      polygons_[a].passages.push_back({b, i, first, last});
    }
  }
}

/// The parts of all edges that lead nowhere, with the ground to their right.
std::vector<NavigationArea::Border> NavigationArea::borders() const {
  std::vector<Border> result;
  for (int at = 0; at < static_cast<int>(polygons_.size()); ++at) {
    const Corners& corners = polygons_[at].corners;
    for (int edge = 0; edge < corners.count(); ++edge) {
      const Vector3 &from = corners[edge], &to = after(corners, edge);
      List<Passage> open;
      for (const Passage& passage : polygons_[at].passages) {
        if (passage.edge == edge) open.add(passage);
      }
      open.sort(
          [&](const Passage& a, const Passage& b) { return alongOf(from, to, a.from) < alongOf(from, to, b.from); });
      // Marks how far the edge is accounted for. A passage from 2 to 6 on an edge of 8 leaves the
      // borders 0 to 2 and 6 to 8.
      Vector3 begin = from;
      for (const Passage& passage : open) {
        if (alongOf(from, to, passage.from) - alongOf(from, to, begin) > kNear)
          result.push_back({begin, passage.from, at});
        if (alongOf(from, to, passage.to) > alongOf(from, to, begin)) begin = passage.to;
      }
      if (lengthOnPlan(begin, to) > kNear) result.push_back({begin, to, at});
    }
  }
  return result;
}

/// The way can turn where the border, followed with the ground to the right, bends to the left, or turns back as at
/// the end of a ledge.
void NavigationArea::findCorners() {
  const std::vector<Border> all = borders();
  for (const Border& border : all) {
    for (const Border& next : all) {
      if (squareOnPlan(border.to, next.from) >= kNear * kNear) continue;
      const double side = sideOf(border.from, border.to, next.to);
      const bool turnsBack =
          side < kNear && alongOf(border.from, border.to, next.to) < lengthOnPlan(border.from, border.to);
      // A box cut from open ground adds its four corners, while the outer corners of a rectangular
      // field bend right and add none.
      if (side < -kNear || turnsBack) addCorner({border.to, border.polygon});
    }
  }
}

void NavigationArea::addCorner(const Spot& corner) {
  // Points in one place count as one only when they see each other, so corners on floors above
  // each other both stay.
  const auto isSame = [&](const Spot& other) {
    return lengthOnPlan(other.point, corner.point) < kNear && sees(other, corner);
  };
  if (std::none_of(corners_.begin(), corners_.end(), isSame)) corners_.push_back(corner);
}

NavigationArea::Spot NavigationArea::nearest(const Vector3& position, float radius) const {
  Spot nearest;
  float least = radius;
  for (int at = 0; at < static_cast<int>(polygons_.size()); ++at) {
    const Vector3 point = nearestOnPolygon(polygons_[at].corners, position);
    // The point is the nearest on the plan, but the distance includes the height, so of several
    // floors the closest wins.
    const float distance = Vector3::distance(point, position);
    if (distance > least || (distance == least && nearest.polygon >= 0)) continue;
    least = distance;
    nearest = {point, at};
  }
  return nearest;
}

/// Walks through all passages that `enters` accepts, marking the polygons on the way.
template <class Enters>
bool NavigationArea::reaches(int from, int to, Enters enters) const {
  std::vector<int> waiting{from};
  // A new number for each search makes the old marks stale without clearing them. So no search may
  // start while another one still runs.
  visited_[from] = ++visit_;
  while (!waiting.empty()) {
    const int at = waiting.back();
    waiting.pop_back();
    if (at == to) return true;
    for (const Passage& passage : polygons_[at].passages) {
      if (visited_[passage.polygon] == visit_ || !enters(passage)) continue;
      visited_[passage.polygon] = visit_;
      waiting.push_back(passage.polygon);
    }
  }
  return false;
}

/// Polygons are convex: a line that passes from one into the next through their common edge stays inside.
bool NavigationArea::sees(const Spot& from, const Spot& to) const {
  return reaches(from.polygon, to.polygon,
                 [&](const Passage& passage) { return waysTouch(from.point, to.point, passage.from, passage.to); });
}

const std::vector<int>& NavigationArea::seenFrom(int corner) const {
  if (!seen_[corner]) {
    seen_[corner].emplace();
    for (int other = 0; other < static_cast<int>(corners_.size()); ++other) {
      if (other != corner && sees(corners_[corner], corners_[other])) seen_[corner]->push_back(other);
    }
  }
  return *seen_[corner];
}

NavigationArea::Spot NavigationArea::nearestReachable(const Spot& from, const Vector3& position) const {
  // No polygon has the number -1, so this goes on until everything within reach is marked. The
  // loop below reads these marks, and no other search may come between.
  reaches(from.polygon, -1, [](const Passage&) { return true; });
  Spot nearest = from;
  for (int at = 0; at < static_cast<int>(polygons_.size()); ++at) {
    if (visited_[at] != visit_) continue;
    const Vector3 point = nearestOnPolygon(polygons_[at].corners, position);
    if (Vector3::distance(point, position) < Vector3::distance(nearest.point, position)) nearest = {point, at};
  }
  return nearest;
}

NavigationPath NavigationArea::path(const Spot& from, const Spot& to) const {
  if (reaches(from.polygon, to.polygon, [](const Passage&) { return true; }))
    return {NavigationPath::Status::Complete, shortest(from, to)};
  return {NavigationPath::Status::Partial, shortest(from, nearestReachable(from, to.point))};
}

/// A* over the corners. Of equally good ones the first is taken, so that the answer never depends on the machine.
List<Vector3> NavigationArea::shortest(const Spot& from, const Spot& to) const {
  if (sees(from, to)) return {from.point, to.point};
  const int count = static_cast<int>(corners_.size()), goal = count;
  struct Step {
    float cost = std::numeric_limits<float>::infinity();
    int before = -1;
    bool isDone = false;
  };
  std::vector<Step> steps(count + 1);
  const auto point = [&](int at) -> const Vector3& { return at == goal ? to.point : corners_[at].point; };
  const auto offer = [&](int at, int before, float cost) {
    if (cost < steps[at].cost) steps[at] = {cost, before, false};
  };
  for (int i = 0; i < count; ++i) {
    if (sees(from, corners_[i])) offer(i, -1, Vector3::distance(from.point, point(i)));
  }
  for (;;) {
    int best = -1;
    float least = std::numeric_limits<float>::infinity();
    for (int i = 0; i <= count; ++i) {
      // Cost so far plus the straight line to the end, which no real way can undercut. Corners not
      // reached yet stay infinite and are passed over by the >= below, which also leaves ties to
      // the lower number.
      const float whole = steps[i].cost + Vector3::distance(point(i), to.point);
      if (steps[i].isDone || whole >= least) continue;
      least = whole;
      best = i;
    }
    // The search ends when the goal is chosen, not when it is first offered: offered at 12, it
    // still waits for a corner with 5 + 6 = 11.
    if (best < 0 || best == goal) break;
    steps[best].isDone = true;
    if (sees(corners_[best], to)) offer(goal, best, steps[best].cost + Vector3::distance(point(best), to.point));
    for (const int next : seenFrom(best))
      offer(next, best, steps[best].cost + Vector3::distance(point(best), point(next)));
  }
  List<Vector3> result{to.point};
  // Follows the steps back from the end; -1 marks a corner reached straight from the start.
  for (int at = steps[goal].before; at >= 0; at = steps[at].before) result.insertAt(0, corners_[at].point);
  result.insertAt(0, from.point);
  return result;
}

}  // namespace engine

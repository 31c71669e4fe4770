/*
 * Answers three separate geometric questions without keeping any state. The test of two boxes
 * respects their rotations and looks for an axis that separates them. The two sphere functions
 * ignore the box's rotation and the sphere's radius and work with its centre alone.
 */
#include "view/effects/small/IntersectBox.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace brelm {

bool IntersectBox::IntersectBoxBox(const SBox& box0, const SBox& box1) {
  // Keeps edges that are nearly parallel, whose cross product is noise, from separating anything.
  constexpr float kEpsilon = 0.000001f;
  const auto axesOf = [](const SBox& box) {
    return std::array{box.rotation * Vector3::right, box.rotation * Vector3::up, box.rotation * Vector3::forward};
  };
  const auto a = axesOf(box0), b = axesOf(box1);
  const float e0[] = {box0.extents.x, box0.extents.y, box0.extents.z};
  const float e1[] = {box1.extents.x, box1.extents.y, box1.extents.z};

  // The second box as the first one sees it.
  float t[3], r[3][3], absR[3][3];
  for (int i = 0; i < 3; ++i) {
    t[i] = Vector3::dot(box1.center - box0.center, a[i]);
    for (int j = 0; j < 3; ++j) {
      // Component of the second box's axis j along the first box's axis i.
      r[i][j] = Vector3::dot(a[i], b[j]);
      absR[i][j] = std::abs(r[i][j]) + kEpsilon;
    }
  }

  // Axes of the first box. For unturned boxes with half lengths of 1, centres 3 apart exceed 1 + 1
  // and separate them; 2 apart do not.
  for (int i = 0; i < 3; ++i) {
    if (std::abs(t[i]) > e0[i] + e1[0] * absR[i][0] + e1[1] * absR[i][1] + e1[2] * absR[i][2]) return false;
  }
  for (int j = 0; j < 3; ++j) {
    const float apart = std::abs(t[0] * r[0][j] + t[1] * r[1][j] + t[2] * r[2][j]);
    if (apart > e0[0] * absR[0][j] + e0[1] * absR[1][j] + e0[2] * absR[2][j] + e1[j]) return false;
  }
  // The remaining nine axes are the cross products of one edge from each box. They catch turned
  // boxes that pass edge to edge, which no face axis separates.
  for (int i = 0; i < 3; ++i) {
    for (int j = 0; j < 3; ++j) {
      const int i1 = (i + 1) % 3, i2 = (i + 2) % 3, j1 = (j + 1) % 3, j2 = (j + 2) % 3;
      const float reach = e0[i1] * absR[i2][j] + e0[i2] * absR[i1][j] + e1[j1] * absR[i][j2] + e1[j2] * absR[i][j1];
      if (std::abs(t[i2] * r[i1][j] - t[i1] * r[i2][j]) > reach) return false;
    }
  }
  return true;
}

Vector3 IntersectBox::IntersectBoxSphere(const SBox& box, const SSphere& sphere) {
  // Extents are whole lengths here. With 4 along x and the centre 5 to the right, the clamp gives
  // 2 and the result is 2 - 5 = -3.
  const Vector3 way = sphere.center - box.center, half = box.extents / 2;
  return Vector3::min(Vector3::max(way, -half), half) - way;
}

Vector3 IntersectBox::GetIncludePos(const SBox& box, const SSphere& sphere) {
  const Vector3 c = sphere.center, half = box.extents / 2;
  const Vector3 candidates[] = {{half.x, c.y, c.z},  {-half.x, c.y, c.z}, {c.x, half.y, c.z},
                                {c.x, -half.y, c.z}, {c.x, c.y, half.z},  {c.x, c.y, -half.z}};
  // The box's centre serves only to measure the angles. On a tie the earlier candidate wins.
  return *std::ranges::min_element(
      candidates, {}, [&](const Vector3& candidate) { return Vector3::angle(c - box.center, candidate - box.center); });
}

}  // namespace brelm

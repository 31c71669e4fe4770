/*
 * Measures each bullet's curve once into a table of places and lengths, so that a bullet can move
 * by distance and not by curve parameter.
 */
#include "combat/summons/bullets/BulletBezierMgr.h"

#include "combat/summons/bullets/BulletRowText.h"
#include "core/settings/Constants.h"

namespace brelm {
namespace {

constexpr VInt kMinDelta = VInt::Raw(10);

/// Divides each line between two neighbours at t, until one point is left.
VInt3 curvePoint(List<VInt3> points, VInt t) {
  // Overwrites its own copy of the points. At t = 0.5 the values 0, 10, 10 become 5, 10 and then
  // 7.5.
  for (int left = points.count() - 1; left > 0; --left) {
    for (int i = 0; i < left; ++i) points[i] += (points[i + 1] - points[i]) * t;
  }
  return points.empty() ? VInt3::zero : points[0];
}

}  // namespace

void BulletBezierMgr::InitBulletPathByID(int bulletID, const List<std::string>& paths) {
  const auto [place, isNew] = m_lengthToPosDic.try_emplace(bulletID);
  if (!isNew) return;
  List<VInt3> points;
  for (const std::string& text : paths) {
    const List<int> numbers = ParseBulletNumbers(text);
    const auto units = [&](int i) { return static_cast<float>(numbers[i]) * Constants::VALUE_RATIO; };
    if (numbers.count() >= 3) points.add({units(0), units(1), units(2)});
  }

  List<LengthToPosInfo>& samples = place->second;
  VInt total;
  for (VInt t; t <= VInt::One; t += kMinDelta) {
    const VInt3 point = curvePoint(points, t);
    if (!samples.empty()) total += (point - samples.back().m_pos).magnitude();
    samples.add({samples.count(), point, total});
  }
  // This needs a second pass, since the whole length is known only now.
  for (LengthToPosInfo& sample : samples) sample.m_ratio = sample.m_length / total;
}

BulletBezierMgr::LengthToPosInfo BulletBezierMgr::GetCurPosInfo(int bulletID, VInt length, int startIndex) const {
  const auto path = m_lengthToPosDic.find(bulletID);
  if (path == m_lengthToPosDic.end()) return {};
  const List<LengthToPosInfo>& samples = path->second;
  // Lengths never fall along the table, so a search for a greater length can start at the index
  // last reached.
  for (int i = startIndex; i < samples.count(); ++i) {
    if (samples[i].m_length >= length) return samples[i];
  }
  // The table has its 1001 entries even without control points, so there is a last one to give.
  return samples.back();
}

}  // namespace brelm

#include "combat/skills/team/PeerlessFormation.h"

#include "actors/SceneActor.h"
#include "core/settings/Constants.h"
#include "core/settings/ConstantsData.h"

namespace brelm {

namespace {

/// Ids of constants. An offset is two in a row, to the right and ahead; the places follow one another.
constexpr struct {
  int focus, cameraRadius, radius, hideRadius, firstPlace;
} kFormations[] = {{2007123, 2007125, 2007102, 2007150, 2007105},
                   {2007126, 2007128, 2007103, 2007151, 2007107},
                   {2007177, 2007179, 2007170, 2007152, 2007171},
                   {2007129, 2007131, 2007104, 2007153, 2007111}};
constexpr float kRadiusOfCrowd = 5;

float formationLength(int constant) { return ConstantsData::GetThousandths(constant); }

Vector3 formationOffset(int constant, const SceneActor& hero) {
  const Vector3 forward = hero.GetViewForward(), right(forward.z, 0, -forward.x);
  return right * formationLength(constant) + forward * formationLength(constant + 1);
}

}  // namespace

Vector3 PeerlessFormation::PlaceOf(int index, const SceneActor& hero) const {
  return hero.GetPosition() +
         (IsKnown() ? formationOffset(kFormations[m_count - 1].firstPlace + 2 * index, hero) : Vector3::zero);
}

Vector3 PeerlessFormation::CameraFocus(const SceneActor& hero) const {
  return hero.GetPosition() + (IsKnown() ? formationOffset(kFormations[m_count - 1].focus, hero) : Vector3::zero);
}

float PeerlessFormation::CameraRadius() const {
  return IsKnown() ? formationLength(kFormations[m_count - 1].cameraRadius) : 0;
}
float PeerlessFormation::Radius() const {
  return IsKnown() ? formationLength(kFormations[m_count - 1].radius) : kRadiusOfCrowd;
}
float PeerlessFormation::HideRadius() const {
  return IsKnown() ? formationLength(kFormations[m_count - 1].hideRadius) : kRadiusOfCrowd;
}

}  // namespace brelm

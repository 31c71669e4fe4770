/*
 * Holds the state of one impostor for its draw call to read; changes here reach the mesh only once
 * the slot is marked.
 */
#include "view/terrain/ImpostorData.h"

#include "schema/tables/models.h"
#include "tables/TableHelper.h"

namespace brelm {

ImpostorData::ImpostorData(int id) : m_id(id), m_legally(TableHelper::GetResImpostor(id)) {}

void ImpostorData::Init(const Vector3& position, float heading, float scale, int clip, float startTime) {
  SetPosAndRotate(position, heading);
  m_scale = scale;
  m_animaClipID = clip;
  m_animaStartTime = startTime;
}

ImpostorData& ImpostorData::SetPosAndRotate(const Vector3& position, float heading) {
  constexpr float DegreeToRotation = 1.0f / 360;
  m_worldPosition = position;
  // One turn is added to a negative heading: -90 becomes 270 and is kept as 0.75.
  m_rotation = (heading < 0 ? heading + 360 : heading) * DegreeToRotation;
  return *this;
}

ImpostorData& ImpostorData::SetAnimation(int clip, float startTime) {
  // The start time changes only with the clip, so repeated calls do not restart it.
  if (std::exchange(m_animaClipID, clip) != clip) m_animaStartTime = startTime;
  return *this;
}

}  // namespace brelm

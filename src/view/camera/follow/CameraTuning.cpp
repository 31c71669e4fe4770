/*
 * Copies numbers from the constants table into the camera's tuning, converted to the unit each
 * field needs. ReadOnce takes the broad set, and the other readers replace parts of it by scene,
 * riding or view, so the last call decides what a shared field holds. RadiusFor depends on the two
 * radius bounds from ReadOnce, which therefore has to come before ReadFraming and ReadRiding in
 * battle.
 */
#include "view/camera/follow/CameraTuning.h"

#include <cmath>

#include "core/settings/Constants.h"
#include "core/settings/ConstantsData.h"
#include "engine/math/Scalars.h"
#include "lua/CacheLuaVariable.h"

namespace brelm {

namespace {

// One field to fill, the ID of its constant and the unit to store it in. Only float members fit
// the pointer.
struct TuningSource {
  // The order must match that of `inUnits` in readTuning, which is indexed by this value.
  enum Unit { Plain, Thousandths, Cosine, CosinePlusOne };
  float CameraTuning::* value;
  int id;
  Unit unit = Plain;
};

void readTuning(CameraTuning& tuning, std::initializer_list<TuningSource> sources) {
  for (const auto& [value, id, unit] : sources) {
    const float number = ConstantsData::GetValue(id), cosine = std::cos(number * kDegreesToRadians);
    // All forms are computed and one is picked: a constant of 60 gives 60 as Plain, 0.5 as Cosine
    // and 1.5 as CosinePlusOne. The last form runs from 0 to 2 and so is not negative. Cosines
    // fall as the angle grows from 0 to 180 degrees, so a comparison with them turns round.
    const float inUnits[] = {number, number * Constants::VALUE_RATIO, cosine, cosine + 1};
    tuning.*value = inUnits[unit];
  }
}

// Asked anew by each reader, so they have to run after the map type has changed to give the values
// of the new map.
bool IsInMainCity() { return CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY); }

}  // namespace

void CameraTuning::ReadOnce() {
  using T = CameraTuning;
  using enum TuningSource::Unit;
  // One constant may feed two fields: 2171416 is stored both as an angle and as its cosine, so
  // that the two always agree.
  readTuning(*this, {{&T::m_fieldOfView, 2000087},
                     {&T::m_farCameraFov, 2000056},
                     {&T::m_playerSettingMinMoveRadius, 2000094},
                     {&T::m_playerSettingMaxMoveRadius, 2000095},
                     {&T::m_smoothHeightSpeed, 2000064},
                     {&T::m_acclerateFeelingCoef, 2000067},
                     {&T::m_acclerateFeelingDelayTime, 2000069},
                     {&T::m_defaultCameraRotateYSpeed, 2000072},
                     {&T::m_rotateCameraYFocusSpeed, 2000073},
                     {&T::m_rotateSpeedReduction, 2000078},
                     {&T::m_dragLockDirTime, 2000099, Thousandths},
                     {&T::m_aroundModeRotateSpeed, 2000070},
                     {&T::m_highAngleViewEulerX, 2171302},
                     {&T::m_highAngleViewMoveRadius, 2171300},
                     {&T::m_highAngleViewFov, 2171301},
                     {&T::m_highAngleViewFocusHeight, 2171303},
                     {&T::m_highAngleViewLockTargetHeightOffset, 2171221, Thousandths},
                     {&T::m_lockTargetAreaEdgeA, 2171020},
                     {&T::m_lockTargetAreaEdgeB, 2171021},
                     {&T::m_lockTargetAreaEdgeC, 2171022},
                     {&T::m_lockTargetAreaEdgeD, 2171023},
                     {&T::m_lockTargetMinRotateSpeed, 2171026},
                     {&T::m_lockTargetMaxRotateSpeed, 2171027},
                     {&T::m_lockTargetMinAngleCos, 2171029, CosinePlusOne},
                     {&T::m_lockTargetMaxAngleCos, 2171028, CosinePlusOne},
                     {&T::m_lockTargetRotateSpeedReduction, 2171030},
                     {&T::m_lockTargetRotateSpeedMinDis, 2171024},
                     {&T::m_lockTargetRotateSpeedMaxDis, 2171025},
                     {&T::m_lockTargetCameraHeightAdd, 2171032},
                     {&T::m_lockTargetTargetHeightAdd, 2171031},
                     {&T::m_lockTargetHeightSmoothSpeedAdd, 2171033},
                     {&T::m_heightSmoothSpeedRecoverTime, 2171034, Thousandths},
                     {&T::m_lockTargetLazyMinRotateSpeed, 2000076},
                     {&T::m_lockTargetLazyMaxRotateSpeed, 2000077},
                     {&T::m_lockTargetStartupRotateSpeed, 2000057},
                     {&T::m_lockTargetStartupRotateSpeedAdd, 2000058},
                     {&T::m_lockTargetEnableDistance, 2000098, Thousandths},
                     {&T::m_lockTargetLazyMaxAngleCos, 2000096, Cosine},
                     {&T::m_lockTargetLazyMinAngleCos, 2000097, Cosine},
                     {&T::m_dragSpeed, 2000074},
                     {&T::m_minDragHeight, 2000082},
                     {&T::m_maxDragHeight, 2000083},
                     {&T::ms_changeTargetMinFocusSpeed, 2171413},
                     {&T::ms_changeTergetMaxFocusSpeed, 2171412},
                     {&T::ms_changeTargetHardMoveJudgeDis, 2171411, Thousandths},
                     {&T::ms_changeTargetHardMoveMaxDis, 2171417, Thousandths},
                     {&T::ms_changeTargetHardMoveSpeedScale, 2171418, Thousandths},
                     {&T::ms_changeTargetMaxDiffAngleCosVal, 2171414, Cosine},
                     {&T::ms_changeTargetMaxDiffAngleCosValLazy, 2171415, Cosine},
                     {&T::ms_changeTargetMaxRotateEndAngleLazy, 2171416},
                     {&T::ms_changeTargetMaxRotateEndAngleCosValLazy, 2171416, Cosine},
                     {&T::ms_changeTargetMinRotateSpeed, 2171423},
                     {&T::ms_changeTargetMaxRotateSpeed, 2171422},
                     {&T::ms_changeTargetMinRotateSpeedLazy, 2171425},
                     {&T::ms_changeTargetMaxRotateSpeedLazy, 2171424},
                     {&T::m_cameraOutSize, 2000081},
                     {&T::ms_collideWallHeightChangeCoef0, 2171076},
                     {&T::ms_collideWallHeightChangeCoef1, 2171075},
                     {&T::ms_avoidWallRotateSpeedCoef, 2171071},
                     {&T::ms_avoidWallRotateSpeedMin, 2171072},
                     {&T::ms_avoidWallSpeedCoef, 2171073},
                     {&T::ms_avoidWallDelayWhenDrag, 2171074}});
  constexpr int kBlurTime = 2171419, kBlurStrength = 2171420, kBlurDistance = 2171421;
  // These three are read through GetIntValue and are not converted.
  ms_changeTargetRadialBlurTime = ConstantsData::GetIntValue(kBlurTime);
  ms_changeTargetRadialBlurStrength = ConstantsData::GetIntValue(kBlurStrength);
  ms_changeTargetRadialBlurDist = ConstantsData::GetIntValue(kBlurDistance);
  m_closeCameraFov = m_fieldOfView - GetDistanceSetting() * (m_farCameraFov - m_closeCameraFov);
}

void CameraTuning::ReadForScene() {
  using T = CameraTuning;
  const bool city = IsInMainCity();
  // Radius, pitch and camera distance come from here, so that they can also be read again without
  // the rest of the scene's values.
  ReadFraming();
  readTuning(*this, {{&T::m_cameraFocusHeight, city ? 2171010 : 2000063},
                     {&T::m_minFocusFollowSpeed, city ? 2171011 : 2000065},
                     {&T::m_maxFocusFollowSpeed, city ? 2171012 : 2000066},
                     {&T::m_maxFocusBehandDis, city ? 2171013 : 2000068}});
  // Replaces the value that ReadOnce took from 2000087.
  if (city) readTuning(*this, {{&T::m_fieldOfView, 2171016}});
}

// Writes the same three fields as ReadRiding and so puts the framing on foot back after a ride.
void CameraTuning::ReadFraming() {
  using T = CameraTuning;
  const bool city = IsInMainCity();
  readTuning(*this,
             {{&T::m_moveCenterToCameraDistance, city ? 2171018 : 2000061}, {&T::m_pitch, city ? 2171015 : 2000088}});
  // The city has one fixed radius; elsewhere it follows the player's distance setting.
  m_defaultMoveRadius = city ? ConstantsData::GetValue(2171014) : RadiusFor(CacheLuaVariable::Shared().m_cameraDis);
}

// Puts drag speed, focus height, height smoothing and drag limits back to the constants used
// outside the city, whatever the current map is.
void CameraTuning::ReadFightDefaults() {
  using T = CameraTuning;
  ReadDragSpeed(false);
  readTuning(*this, {{&T::m_cameraFocusHeight, 2000063},
                     {&T::m_smoothHeightSpeed, 2000064},
                     {&T::m_minDragHeight, 2000082},
                     {&T::m_maxDragHeight, 2000083}});
}

// With false this is the same constant that ReadOnce takes, so it undoes the change for the high
// angle.
void CameraTuning::ReadDragSpeed(bool isHighAngleView) {
  readTuning(*this, {{&CameraTuning::m_dragSpeed, isHighAngleView ? 2171304 : 2000074}});
}

void CameraTuning::ReadRiding(bool isHighAngleView) {
  using T = CameraTuning;
  const bool city = IsInMainCity();
  // The high angle shares the city's camera distance, while radius and pitch depend on the city
  // alone.
  readTuning(*this, {{&T::m_defaultMoveRadius, city ? 2171330 : 2171333},
                     {&T::m_moveCenterToCameraDistance, city || isHighAngleView ? 2171331 : 2171334},
                     {&T::m_pitch, city ? 2171332 : 2171335}});
  // In battle the rider's radius is to the usual one as the player's setting is.
  const float usual = ConstantsData::GetValue(EnumConstants::Camera_DefaultMoveRadius);
  // The city keeps its riding radius as read, and a usual radius of 0 would be divided by below.
  if (city || usual == 0) return;
  // With a riding radius of 9, a usual one of 6 and a player's radius of 8 the result is 9 * 8 / 6
  // = 12. The radius was read afresh above, so repeated calls do not multiply it again and again.
  m_defaultMoveRadius *= RadiusFor(CacheLuaVariable::Shared().m_cameraDis) / usual;
}

// Sets only the distance that ReadRiding uses in battle without the high angle; radius and pitch
// stay.
void CameraTuning::ReadRidingDistance() { readTuning(*this, {{&CameraTuning::m_moveCenterToCameraDistance, 2171334}}); }

// From setting to radius: with bounds 4 and 12, a setting of 0.25 gives 6.
float CameraTuning::RadiusFor(float distanceSetting) const {
  return lerp(m_playerSettingMinMoveRadius, m_playerSettingMaxMoveRadius, distanceSetting);
}

// The reverse of RadiusFor: with bounds 4 and 12, a radius of 6 gives 0.25, and equal bounds give
// 0. It measures m_defaultMoveRadius as it stands, so a radius for the city or for riding can lead
// to a share outside 0 to 1.
float CameraTuning::GetDistanceSetting() const {
  const float range = m_playerSettingMaxMoveRadius - m_playerSettingMinMoveRadius;
  return range == 0 ? 0 : (m_defaultMoveRadius - m_playerSettingMinMoveRadius) / range;
}

}  // namespace brelm

#include "combat/skills/CSkillCommonData.h"

#include "schema/tables/shared_records.h"
#include "schema/tables/skill_display.h"
#include "schema/tables/skills.h"
#include "schema/tables/weapons.h"
#include "tables/TableHelper.h"
#include "tables/TableLoader.h"

namespace brelm {

namespace {

/// Tables have a fixed number of places for each kind; those whose field is 0 are empty.
template <class Data, class Row>
void takeRowsWith(int32_t Row::*field, const List<Ptr<Row>>& rows, List<Data>& records) {
  for (const Ptr<Row>& row : rows) {
    if ((*row).*field != 0) records.emplace_back(*row);
  }
}

template <class Row>
void takeOffsets(int32_t Row::*distance, const List<Ptr<Row>>& rows, List<TranslateCameraData>& records) {
  for (const Ptr<Row>& row : rows) records.emplace_back(row->StartTime, row->EndTime, (*row).*distance);
}

VInt2 windowOf(const List<int32_t>& times) { return {Milliseconds(times, 0), Milliseconds(times, 1)}; }

VInt3 boundsOf(const List<int32_t>& times) {
  return {Milliseconds(times, 0), Milliseconds(times, 1), Milliseconds(times, 2)};
}

}  // namespace

CSkillCommonData::CSkillCommonData(const Ptr<ResSkill>& skill)
    : m_resSkill(skill), m_resSkillDisplay(TableHelper::GetResSkillDisplay(skill->ID)) {
  for (const auto& row : skill->rotateTime) m_canRoationTimes.add({Milliseconds(row->Begin), Milliseconds(row->End)});
  if (!m_resSkillDisplay) {
    TableHelper::WarnOfMissing(
        concat("Skill ", skill->ID, " does nothing: ResSkillDisplayList has no row ", skill->ID));
    return;
  }
  m_atkDistance = VInt(Thousandths(skill->atkrange));
  InitTiming(*m_resSkillDisplay);
  InitFightEntries(*m_resSkillDisplay);
  InitCameraEntries(*m_resSkillDisplay);
  InitLookEntries(*m_resSkillDisplay);
  InitVibrations(*m_resSkillDisplay);
}

void CSkillCommonData::InitTiming(const ResSkillDisplay& display) {
  m_hardTime = boundsOf(display.HardTime);
  m_inputTime = windowOf(display.InputTime);
  m_tableInputTime = boundsOf(display.InputTime);
  m_clearStateTime = display.clearTime > 0 ? Milliseconds(display.clearTime) : m_inputTime.y;
  m_superArmorTime = windowOf(display.SuperArmorTime);
  m_protectTime = Milliseconds(display.protecttime);
  m_skillInterrupt = static_cast<SkillInterruptType>(m_resSkill->skillcanceltype);
  for (const auto& row : display.APMfight) m_APMFightTime.add({Milliseconds(row->Open), Milliseconds(row->Close)});
}

void CSkillCommonData::InitFightEntries(const ResSkillDisplay& display) {
  for (const auto& row : display.Buff) {
    if (row->id != 0)
      m_buffList.emplace_back(row->id, static_cast<float>(row->Probability), Thousandths(row->During),
                              Thousandths(row->Time), 0, row->BindSkill == 1);
  }
  takeRowsWith(&ResSkillWarning::EndTime, display.Warning, m_warningList);
  takeRowsWith(&ResSkillPositionMove::StartTime, display.PositionMove, m_positionMoveList);
  takeRowsWith(&ResSkillDisplayBulletTime::Last, display.BulletTime, m_bulletTimes);
}

void CSkillCommonData::InitCameraEntries(const ResSkillDisplay& display) {
  for (const auto& row : display.ShakeCamera) {
    if (row->Strength != 0 || row->FrontStrength != 0 || row->RollCameraAngle != 0)
      m_shakeCameraList.emplace_back(*row);
  }
  takeOffsets(&ResZoomCamera::Distance, display.ZoomCamera, m_ZoomCameraList);
  takeOffsets(&ResTranslateCamera::Distance, display.TranslateCamera, m_TranslateCameraList);
  takeOffsets(&ResUpCamera::Distance, display.upCamera, m_upCameraList);
  takeOffsets(&ResRotateCamera::Angel, display.rotateCamera, m_rotateCameraList);
  for (const auto& row : display.CameraRadialBlur) {
    if (row->Strength != 0)
      m_CameraRadialBlur.emplace_back(row->StartTime, row->EndTime, row->MaxBlurDist, row->Strength);
  }
  for (int i = 0; i < display.MoveCamera.count(); ++i) {
    if (!display.MoveCamera[i]->AniName.empty()) m_skillMoveCamera.emplace_back(*display.MoveCamera[i], i);
  }
}

void CSkillCommonData::InitLookEntries(const ResSkillDisplay& display) {
  for (const auto& row : display.Sound) {
    if (!row->Name.empty()) m_sound.emplace_back(*row);
  }
  for (const auto& row : display.WeaponAnim) {
    if (row->StartTime != 0 || row->EndTime != 0)
      m_weaponAnimList.emplace_back(row->StartTime, row->EndTime, row->State);
  }
  for (const auto& row : display.WeaponAnims) {
    if (const auto anim = TableLoader::Instance()->GetEntry<ResWeaponAnimList>(row->Id))
      m_skillWeaponAnim.emplace_back(anim->AnimName.str(), anim->StartTime);
  }
  for (const auto& row : display.MeshDisappear) {
    if (row->EndTime != 0) m_meshDisappearList.emplace_back(row->Type, row->StartTime, row->EndTime);
  }
  takeRowsWith(&ResSkillSceneDisappear::EndTime, display.SceneDisappear, m_sceneDisappearList);
  for (const auto& row : display.Ghost) {
    if (row->Type > 0) m_ghostEffect.emplace_back(row->Type, row->StartTime, row->EndTime, row->FollowSpeed);
  }
  for (const auto& row : display.lightChanges)
    m_lightChangeEffectList.emplace_back(row->Strength, row->StartTime, row->EndTime);
  for (const auto& row : display.ShowWindow) m_showWndEffect.emplace_back(*row);
}

void CSkillCommonData::InitVibrations(const ResSkillDisplay& display) {
  for (const Ptr<ResVibration>& row : display.Vibration) {
    if (row->EndTime <= 0 || row->Intensity <= 0) continue;
    if (row->RepeatTimes == 0) m_resVibrationList.add(row);
    for (int repeat = 0; repeat < row->RepeatTimes; ++repeat) {
      const Ptr<ResVibration>& copy = m_resVibrationList.emplace_back(make<ResVibration>());
      const int shift = repeat * (row->EndTime - row->StartTime);
      copy->StartTime = row->StartTime + shift;
      copy->EndTime = row->EndTime + shift;
      copy->Intensity = row->Intensity;
      copy->RepeatTimes = 1;
    }
  }
}

}  // namespace brelm

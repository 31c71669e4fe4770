#include "combat/skills/CSkill.h"

#include "combat/damage/records/CAttackedInfo.h"
#include "combat/damage/records/TableLists.h"
#include "combat/damage/records/Thousandths.h"
#include "combat/skills/CSkillCommonData.h"
#include "combat/skills/CSkillHelper.h"
#include "combat/skills/SkillBuilder.h"
#include "combat/skills/entries/CFx.h"
#include "combat/skills/entries/SlowFrames.h"
#include "combat/skills/plays/SkillStatePlay.h"
#include "combat/summons/bullets/Bullet.h"
#include "schema/tables/skill_display.h"
#include "schema/tables/skills.h"

namespace brelm {

namespace {

void takeSkillRow(CSkill& skill, const ResSkill& row) {
  skill.m_id = row.ID;
  skill.m_skillKind = row.SkillKind;
  skill.m_skillPlayType = SkillStatePlay::GetSkillStateType(row.SkillKind);
  skill.m_skillPri = row.skillPRI;
  skill.m_damageType = row.DamageType;
  skill.m_combineSkillRage = row.combineSkillRage;
  skill.m_weaknessOpenMoment = Milliseconds(row.WeaknessOpenMoment);
  skill.m_firstAngle = row.firstAngle / 2;
  skill.m_secondAngle = row.secAngle / 2;
  skill.m_rotateSpeed = row.RotateSpeed;
  skill.m_animName = row.AnimName.str();
  skill.m_animFusion = row.AnimFusion == 1;
}

void takeDisplayRow(CSkill& skill, const ResSkillDisplay& row) {
  skill.m_nSuperArmorLevel = row.SuperArmorLevel;
  skill.m_isWeakSkill = row.SkillState == 1;
  skill.m_adjustTag = row.adjusttag.str();
  skill.m_cameraAnim = row.cameraAnim.str();
  skill.m_uimoment = Thousandths(row.UImoment);
  skill.m_showTimeStart = Thousandths(row.showtimestart);
  skill.m_showTime = Thousandths(row.showtime);
  skill.m_involvedtime = Thousandths(row.involvedtime);
  skill.m_particialHit = row.LocalHit;
  skill.m_SkillSlowEffectInfo = make<SkillSlowEffectInfo>(row.slowframe);
  if (row.hideUIStart > 0 || row.hideUIEnd > 0)
    skill.m_hideOperationUI = make<HideOperationUI>(HideOperationUIData(row.hideUIStart, row.hideUIEnd));
  if (!row.CallMinion.empty()) skill.m_callMinion = make<CallMinion>(CallMinionData(row.CallMinion[0]));
}

template <class Entry>
Ptr<Entry> takeOut(List<Ptr<Entry>>& list, int index) {
  if (index < 0 || index >= list.count()) return nullptr;
  const Ptr<Entry> entry = list[index];
  list.removeAt(index);
  return entry;
}

/// Some effects and attacks do not stand on the timeline: they follow where the first attack hits. Rows count them from
/// 1, as the lists were before any was taken out.
void attachFollowingEffects(CSkill& skill, const ResSkillDisplay& display) {
  if (skill.m_attckedInfoList.empty()) return;
  const Ptr<CAttackedInfo> first = skill.m_attckedInfoList[0];
  int effectsTaken = 0, attacksTaken = 0;
  for (const auto& row : display.SelectUnit) {
    const Ptr<CFx> fx = takeOut(skill.m_cfx, row->Fx - 1 - effectsTaken);
    if (!fx) continue;
    ++effectsTaken;
    Ptr<CAttackedInfo> attack = takeOut(skill.m_attckedInfoList, row->Damage - 1 - attacksTaken);
    if (attack) ++attacksTaken;
    first->AddFXDamageTrigger(fx, attack, row->DamageType.str());
  }
}

void buildStrikes(CSkill& skill, const ResSkillDisplay& display) {
  SkillBuilder builder(skill);
  for (int i = 0; i < display.Attack.count(); ++i) {
    if (const ResAttackInfo& row = *display.Attack[i]; row.ID != 0) builder.AddAttack(row, i, row.RepeatTime, 0);
  }
  for (int i = 0; i < display.Effect.count(); ++i) {
    if (!display.Effect[i]->Type.empty()) builder.AddEffect(*display.Effect[i], i);
  }
  attachFollowingEffects(skill, display);
  for (int i = 0; i < display.BulletID.count(); ++i) {
    const Ptr<Bullet> bullet =
        builder.MakeBullet(display.BulletID[i], i, ElementOrZero(display.BulletShotTime, i),
                           ElementOrZero(display.BulletShotInterval, i), ElementOrZero(display.BulletRepeatTimes, i));
    if (bullet) skill.m_flyBulletList.add(bullet);
  }
}

template <class Entry, class Data>
void makeEntries(List<Ptr<Entry>>& entries, const List<Data>& records) {
  entries.reserve(records.size());
  for (const Data& record : records) entries.add(make<Entry>(record));
}

void buildPrototypes(CSkill& skill, const CSkillCommonData& common) {
  skill.m_buffList = common.m_buffList;
  skill.m_resVibrationList = common.m_resVibrationList;
  makeEntries(skill.m_sound, common.m_sound);
  makeEntries(skill.m_warningList, common.m_warningList);
  makeEntries(skill.m_positionMoveList, common.m_positionMoveList);
  makeEntries(skill.m_bulletTimes, common.m_bulletTimes);
  makeEntries(skill.m_weaponAnimList, common.m_weaponAnimList);
  makeEntries(skill.m_skillWeaponAnim, common.m_skillWeaponAnim);
  makeEntries(skill.m_shakeCameraList, common.m_shakeCameraList);
  makeEntries(skill.m_ZoomCameraList, common.m_ZoomCameraList);
  makeEntries(skill.m_TranslateCameraList, common.m_TranslateCameraList);
  makeEntries(skill.m_upCameraList, common.m_upCameraList);
  makeEntries(skill.m_rotateCameraList, common.m_rotateCameraList);
  makeEntries(skill.m_CameraRadialBlur, common.m_CameraRadialBlur);
  makeEntries(skill.m_skillMoveCamera, common.m_skillMoveCamera);
  makeEntries(skill.m_meshDisappearList, common.m_meshDisappearList);
  makeEntries(skill.m_sceneDisappearList, common.m_sceneDisappearList);
  makeEntries(skill.m_ghostEffect, common.m_ghostEffect);
  makeEntries(skill.m_lightChangeEffectList, common.m_lightChangeEffectList);
  makeEntries(skill.m_showWndEffect, common.m_showWndEffect);
}

}  // namespace

CSkill::CSkill(int id, int level, int skillNumber, int cardID)
    : m_level(level), m_skillNumber(skillNumber), m_cardID(cardID), m_SkillSlowEffectInfo(make<SkillSlowEffectInfo>()) {
  const Ptr<CSkillCommonData> common = CSkillHelper::Instance()->GetCSkillCommonData(id);
  if (!common) return;
  static_cast<SkillTiming&>(*this) = *common;
  takeSkillRow(*this, *common->m_resSkill);
  if (!common->m_resSkillDisplay) return;

  m_lockTargetType = common->m_resSkill->lockTargetType;
  m_isIgnoreBlock = common->m_resSkill->IsBlock == 1;
  takeDisplayRow(*this, *common->m_resSkillDisplay);
  buildStrikes(*this, *common->m_resSkillDisplay);
  buildPrototypes(*this, *common);
}

bool CSkill::CanRoateDuringSkill(VInt time) const {
  const auto holdsTime = [time](const VInt2& window) { return window.x <= time && time <= window.y; };
  return m_rotateSpeed >= 1 &&
         (m_canRoationTimes.empty() || std::any_of(m_canRoationTimes.begin(), m_canRoationTimes.end(), holdsTime));
}

void CSkill::Clear(SceneActor* actor) {
  m_data = nullptr;
  m_SkillSlowEffectInfo->OnClear(actor);
}

}  // namespace brelm

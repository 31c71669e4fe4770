/*
 * Builds one attack's own record of a blow from the converted row that CSkillHelper hands out. The
 * constructor first gives the record its staggers, then copies the values that need no further
 * input, works out those that depend on level, card and formula value, and finally reads the
 * remaining settings from the table row itself. Later calls place the point that victims are drawn
 * to, and the small queries at the end answer from the kept row.
 */
#include "combat/damage/records/CDamageInfo.h"

#include <string>

#include "actors/CampType.h"
#include "combat/damage/records/CDamageInfoData.h"
#include "combat/damage/records/CHard.h"
#include "combat/damage/records/DamageKinds.h"
#include "combat/damage/records/SkillNumber.h"
#include "combat/damage/records/TableLists.h"
#include "combat/damage/records/Thousandths.h"
#include "combat/skills/CSkillHelper.h"
#include "math/VInt.h"
#include "math/VInt3.h"
#include "math/geometry/MathUtil.h"
#include "schema/tables/damage.h"

namespace brelm {

CDamageInfo::CDamageInfo(int id, int level, int cardId, int skillNumber, int formulaValue) {
  const Ptr<CDamageInfoData> data = CSkillHelper::Instance()->GetCDamageInfoData(id);
  // Comes before the check for a missing row, so that even a record that does nothing has all
  // eight staggers; InitHards then gets null and makes empty ones.
  InitHards(data.get());
  if (!data) return;
  // Assigns only the DamageRowValues part of both objects; the other members are filled one by one
  // below.
  static_cast<DamageRowValues&>(*this) = *data;
  m_damageID = id;
  m_resDamage = data->damage;
  m_skillLevel = level;
  m_formulaVal = formulaValue;
  m_buffList = data->m_buffList;
  // Reads m_resDamage, m_skillLevel and m_formulaVal, so those must be set by now.
  InitDamage(*data, cardId, skillNumber);
  InitFromRow(*m_resDamage);
}

CDamageInfo::~CDamageInfo() = default;

void CDamageInfo::InitHards(const CDamageInfoData* data) {
  // Taking a pointer to member lets one lambda serve all eight fields. Each CHard is built from
  // the row's values, so adjusting it leaves the shared row as it was.
  const auto copy = [data](CHardData CDamageInfoData::* hard) {
    return data ? make<CHard>(data->*hard) : make<CHard>();
  };
  m_smallHard = copy(&CDamageInfoData::m_smallHard);
  m_middleHard = copy(&CDamageInfoData::m_middleHard);
  m_largeHard = copy(&CDamageInfoData::m_largeHard);
  m_collapseHard = copy(&CDamageInfoData::m_collapseHard);
  m_collapseBossFloatingHard = copy(&CDamageInfoData::m_collapseBossFloatingHard);
  m_floatingHard = copy(&CDamageInfoData::m_floatingHard);
  m_PVPHard = copy(&CDamageInfoData::m_PVPHard);
  m_floatingPVP = copy(&CDamageInfoData::m_floatingPVP);
}

void CDamageInfo::InitDamage(CDamageInfoData& data, int cardId, int skillNumber) {
  const FormulaValueData& values = data.GetFormulaValueData(m_formulaVal);
  m_damageParam0Coef = values.m_damageParam0Coef;
  m_PABodyDamage = values.m_PABodyDamage;
  m_skillAngerBase = values.m_skillAngerBase;
  m_blockBreakProportion = values.m_blockBreakProportion;
  m_nSuperArmorLevel = values.m_nSuperArmorLevel;
  m_skillRate = CSkillHelper::Instance()->GetSkillRate(GetSkillType(skillNumber), m_skillLevel);
  m_skillRateCorrect = CSkillHelper::Instance()->GetSkillRateCorret(cardId, skillNumber);
  // Stops before param is indexed, as its entries may not exist. m_formulaID stays 0, so the blow
  // deals no damage, though the gauges and rates above are set.
  if (!data.HasCoefficients()) return;

  m_formulaID = m_resDamage->Formula;
  const ResDamageCoef& coef = *m_resDamage->param[0];
  // The first entry's coef[0] is the level term, 1500 going in as 1.5, and m_damageParam0Coef the
  // constant one. Both rates scale this coefficient, but not the basic damage below.
  m_damageCoef = MathUtil::CalculateByFormulaID(coef.formula, VInt(m_skillLevel), FromThousandthsAsFloat(coef.coef[0]),
                                                m_damageParam0Coef) *
                 m_skillRate * m_skillRateCorrect;
  m_basicDamage = data.GetBasicDamage(m_skillLevel);
}

void CDamageInfo::InitFromRow(const ResDamage& row) {
  m_skillDir = static_cast<SkillDir>(row.skillDir);
  m_hitTeamType = static_cast<HitTeamType>(row.hitteam);
  m_damageCenterType = static_cast<DamageCenterType>(row.DamageCenterType);
  m_damageScopeParam3 = row.DamageScopeParam3;
  m_damageScopeParam4 = row.DamageScopeParam4;
  m_damageScopeParam5 = row.DamageScopeParam5;
  m_damageScopeParam6 = row.DamageScopeParam6;
  m_nDamageReceive = row.damageReceive;
  m_nDefenseAntiSkill = row.defenseReaction;
  for (const Ptr<ResDamageTrigger>& trigger : row.trigger)
    AddDamageTrigger(trigger->Type, trigger->strParam, trigger->intParam, trigger->Target);
  // Without an adsorbent, or with type 0, m_adsorbType stays None and both forms of
  // UpdateAdsorpPos return at once.
  if (row.Adsorbent && row.Adsorbent->Type != 0) {
    m_adsorbType = static_cast<DamageAdsorbType>(row.Adsorbent->Type);
    m_rotateAngles = row.Adsorbent->Rotate;
    m_adsorbPosDistance = FromThousandthsAsFloat(row.Adsorbent->Distance);
    m_adsorbUpdatePos = static_cast<DamageAdsorbUpdateType>(row.Adsorbent->PointUpdate);
  }
  // No text is the label 0.
  m_breakPABodyLabel = NumbersOf(row.BreakPABodyLabel);
}

void CDamageInfo::AddDamageTrigger(int type, const std::string& strParam, int intParam, const std::string& target) {
  // The count before adding becomes m_tID, so ids run 0, 1, 2 without gaps even when a type is
  // skipped. GetHashID builds on it: trigger 3 of cast 7 gives 703, which stays distinct between
  // casts while ids are below 100.
  if (type > 0) m_triggers.add({m_triggers.count(), type, strParam, intParam, target});
}

int CDamageInfo::GetSkillType(int skillNumber) {
  if (SkillNumber::IsSkill(skillNumber)) return 1;
  return skillNumber == SkillNumber::Extra ? 2 : skillNumber == SkillNumber::Peerless ? 3 : 0;
}

// Stores the origin that the other form reuses, so this one has to run first.
void CDamageInfo::UpdateAdsorpPos(const VInt3& targetPos, const VInt3& targetForward) {
  if (m_adsorbType == DamageAdsorbType::None) return;
  m_adsorbOriginPos = targetPos;
  UpdateAdsorpPos(targetForward);
}

void CDamageInfo::UpdateAdsorpPos(const VInt3& targetForward) {
  if (m_adsorbType == DamageAdsorbType::None) return;
  // The distance holds for a forward vector of length 1. From origin (5, 0, 5), with forward (0,
  // 0, 1), angle 0 and distance 2, the point is (5, 0, 7).
  m_adsorbPos = m_adsorbOriginPos + targetForward.RotateY(m_rotateAngles) * m_adsorbPosDistance;
  m_hasSetAdsorb = true;
}

bool CDamageInfo::IsCriticalDamage() const { return m_resDamage && m_resDamage->IsCriticalDmg > 0; }

int CDamageInfo::GetDamagePrefix() const { return m_resDamage ? m_resDamage->Label : 0; }

bool CDamageInfo::IsIgnorePVPFloatingDamageReduction() const { return m_resDamage && m_resDamage->damageReduction > 0; }

}  // namespace brelm

#include "combat/skills/CSkillHelper.h"

#include "combat/damage/records/CDamageInfoData.h"
#include "combat/damage/records/Thousandths.h"
#include "combat/skills/CSkillCommonData.h"
#include "schema/tables/damage.h"
#include "schema/tables/skills.h"
#include "tables/TableHelper.h"

namespace brelm {

namespace {

int64_t pairKey(int high, int low) { return int64_t{high} << 32 | static_cast<uint32_t>(low); }

}  // namespace

Ptr<CSkillCommonData> CSkillHelper::GetCSkillCommonData(int skillID) {
  if (const auto known = m_cSkillCommonDataDic.find(skillID); known != m_cSkillCommonDataDic.end())
    return known->second;
  if (const Ptr<ResSkill> row = TableHelper::GetResSkill(skillID))
    return m_cSkillCommonDataDic.emplace(skillID, make<CSkillCommonData>(row)).first->second;
  Log::error(concat("[ON SUCH ID IN SKILL TAB]", skillID));
  return nullptr;
}

Ptr<CDamageInfoData> CSkillHelper::GetCDamageInfoData(int damageID) {
  if (const auto known = m_damageInfoDataDic.find(damageID); known != m_damageInfoDataDic.end()) return known->second;
  if (const Ptr<ResDamage> row = TableHelper::GetResDamage(damageID))
    return m_damageInfoDataDic.emplace(damageID, make<CDamageInfoData>(row)).first->second;
  // Tables in use name this one without having it.
  constexpr int kKnownToBeMissing = 101097;
  if (damageID != kKnownToBeMissing) Log::error(concat("[ON SUCH ID IN DAMAGE TAB]", damageID));
  return nullptr;
}

VInt CSkillHelper::GetSkillRate(int skillType, int level) {
  const auto [place, isNew] = m_skillRateDic.try_emplace(pairKey(skillType, level), VInt::One);
  if (!isNew) return place->second;
  const Ptr<ResSkillLevelUp> row = TableHelper::GetResSkillLevelUp(level);
  if (row && skillType >= 0 && skillType < row->Type.count())
    place->second = FromThousandths(row->Type[skillType]->damageRate);
  return place->second;
}

VInt CSkillHelper::GetSkillRateCorret(int cardID, int skillNumber) {
  const auto [place, isNew] = m_skillRateCorretDic.try_emplace(pairKey(cardID, skillNumber), VInt::One);
  if (!isNew) return place->second;
  if (const Ptr<ResSkillDetail> row = TableHelper::GetResSkillDetail(cardID, skillNumber))
    place->second = FromThousandths(row->damageRate);
  return place->second;
}

void CSkillHelper::Clear() {
  m_skillRateDic.clear();
  m_skillRateCorretDic.clear();
  m_damageInfoDataDic.clear();
  m_cSkillCommonDataDic.clear();
}

void CSkillHelper::Dispose() {
  Clear();
  TSingleton::Dispose();
}

}  // namespace brelm

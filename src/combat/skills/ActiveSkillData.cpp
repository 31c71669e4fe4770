#include "combat/skills/ActiveSkillData.h"

#include "actors/data/CCard.h"
#include "lua/CacheLuaVariable.h"
#include "lua/calls/CardCalls.h"
#include "schema/tables/skills.h"
#include "schema/wire/shared_cards.h"
#include "tables/TableHelper.h"

namespace brelm {

void ActiveSkillData::Init(int cardID, const List<Ptr<cardActiveSkill>>& skills) {
  m_cardID = cardID;
  m_usingNetData = true;
  m_isAllActive = skills.empty();
  for (const Ptr<cardActiveSkill>& skill : skills) AddGiven(skill->id, skill->level);
}

void ActiveSkillData::Init(int cardID, const Ptr<CCard>& card) {
  m_cardID = cardID;
  if (!card) return;
  m_usingNetData = true;
  m_isAllActive = card->m_skillLevelDic.empty();
  for (const auto& [begin, level] : card->m_skillLevelDic) AddGiven(begin, level);
}

void ActiveSkillData::AddGiven(int begin, int level) {
  if (!m_skillBeginLevelDic.emplace(begin, level).second)
    return Log::error(concat("ActiveSkillData::Init() 重复的skill id:", begin));
  if (const Ptr<ResSkillDetail> detail = TableHelper::GetResSkillDetail(m_cardID, begin))
    m_skillSiteLevelDic.emplace(detail->site, level);
}

int ActiveSkillData::GetSkillLevelByBegin(int begin) {
  if (m_isAllActive) return 1;
  // The lessons unlock skills as they go.
  if (CacheLuaVariable::GetMapTypeState(MapKind::FUBEN_TEACH))
    return CSCallLua::CardSkillSys_GetSkillLevel(m_cardID, begin);
  if (const auto known = m_skillBeginLevelDic.find(begin); known != m_skillBeginLevelDic.end()) return known->second;

  int level = 1;
  if (const Ptr<ResSkillDetail> detail = TableHelper::GetResSkillDetail(m_cardID, begin)) {
    level = m_usingNetData ? 0 : CSCallLua::CardSkillSys_GetSkillLevel(m_cardID, begin);
    m_skillSiteLevelDic.emplace(detail->site, level);
  }
  return m_skillBeginLevelDic[begin] = level;
}

int ActiveSkillData::GetSkillLevelBySite(int site) {
  if (m_isAllActive) return 1;
  if (const auto known = m_skillSiteLevelDic.find(site); known != m_skillSiteLevelDic.end()) return known->second;
  const int level = m_usingNetData ? 0 : CSCallLua::CardSkillSys_GetSkillLevelBySite(m_cardID, site);
  return m_skillSiteLevelDic[site] = level;
}

}  // namespace brelm

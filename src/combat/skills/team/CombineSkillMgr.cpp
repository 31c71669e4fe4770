#include "combat/skills/team/CombineSkillMgr.h"

#include "actors/kinds/CardActor.h"
#include "combat/skills/team/CombineSkill.h"
#include "core/events/EventSys.h"
#include "core/settings/ConstantsData.h"
#include "core/time/LockStep.h"
#include "engine/base/Log.h"
#include "schema/enums/ELevelStateType.h"
#include "schema/tables/skills.h"
#include "tables/TableLoader.h"

namespace brelm {

namespace {

constexpr int kMaxCombineRage = 150003, kWorldBossIsOver = 3;

}  // namespace

void CombineSkillMgr::Init() {
  m_maxCombineSkillRage = ConstantsData::GetIntValue(kMaxCombineRage);
  m_combineSkillDic.clear();
  m_combineSkillActorDic.clear();
  const auto rows = TableLoader::Instance()->GetTable<ResCombineSkillList>();
  if (!rows) return Log::error("Can't find combine skill config ResCombineSkillList");
  for (const auto& row : rows) {
    const auto skill = make<CombineSkill>(*row);
    if (m_combineSkillDic.add(row->ID, skill)) m_combineSkillActorDic[row->SkillCaster].add(skill);
  }
  TableLoader::Instance()->UnloadTable<ResCombineSkillList>();
  EventSys::AddHandler(EEventType::SetLevelStateType, bind(this, &CombineSkillMgr::OnLevelState));
  EventSys::AddHandler(EEventType::WorldBossStateChange, bind(this, &CombineSkillMgr::OnWorldBossState));
}

void CombineSkillMgr::Update() {
  if (const Ptr<CombineSkillCastInstance> cast = m_curCastingSkill) {
    cast->Update();
    if (cast->IsEnd() && cast == m_curCastingSkill) m_curCastingSkill = nullptr;
  }
  if (!std::exchange(m_needSendUIMsg, false)) return;
  EventSys::AddEventNow(EEventType::UI_Msg_OnCombineSkillRageChanged, box(GetCurrentCombineSkillRageProgress()),
                        box(std::exchange(m_isCastSkillAddRage, false)));
}

/// The skills stay: nothing builds them again for the next login.
void CombineSkillMgr::Reset() { m_curCastingSkill = nullptr; }

void CombineSkillMgr::Release() {
  Reset();
  m_combineSkillDic.clear();
  m_combineSkillActorDic.clear();
  EventSys::RemoveHander(this);
}

void CombineSkillMgr::Clear() {
  ForceLeave();
  m_curCombineSkillRage = 0;
  m_needSendUIMsg = true;
}

// ---- Casting

List<List<uint32_t>> CombineSkillMgr::GetCombineSkillRequireMember(uint32_t casterRole) const {
  List<List<uint32_t>> members;
  if (const auto* skills = m_combineSkillActorDic.get(casterRole)) {
    for (const Ptr<CombineSkill>& skill : *skills) members.add(skill->GetRequireMembers());
  }
  return members;
}

bool CombineSkillMgr::CanCastCombineSkill(CardActor* caster, const List<CardActor*>& cards,
                                          bool checkRageEnough) const {
  if (!caster || LockStep::IsOn()) return false;
  if (checkRageEnough && m_curCombineSkillRage < m_maxCombineSkillRage) return false;
  const auto isThere = [&](uint32_t role) {
    return role == caster->m_roleID ||
           std::ranges::any_of(cards, [role](const CardActor* card) {
             return card && card->m_roleID == role && !card->IsDead();
           });
  };
  return std::ranges::any_of(GetCombineSkillRequireMember(caster->m_roleID),
                             [&](const List<uint32_t>& members) { return std::ranges::all_of(members, isThere); });
}

List<SceneActor*> CombineSkillMgr::CastCombineSkill(int skillID, const List<CardActor*>& cards) {
  if (cards.empty() || !m_combineSkillDic.contains(skillID)) return {};
  ForceLeave();
  m_curCastingSkill = make<CombineSkillCastInstance>(m_combineSkillDic.at(skillID), cards);
  return m_curCastingSkill->GetActorList();
}

SceneActor* CombineSkillMgr::GetCurCombinSkillCaster() const {
  return m_curCastingSkill ? m_curCastingSkill->GetCastActor() : nullptr;
}

void CombineSkillMgr::ForceLeave() {
  if (const Ptr<CombineSkillCastInstance> cast = std::exchange(m_curCastingSkill, nullptr)) cast->ForceLeave();
}

void CombineSkillMgr::OnLevelState(const Ptr<Object>& state, const Ptr<Object>&) {
  const auto level = static_cast<ELevelStateType>(toInt64(state));
  if (level == ELevelStateType::Level_Complete || level == ELevelStateType::Level_WaitAccount) ForceLeave();
}

void CombineSkillMgr::OnWorldBossState(const Ptr<Object>& state, const Ptr<Object>&) {
  if (state && toInt64(state) == kWorldBossIsOver) ForceLeave();
}

// ---- The rage

float CombineSkillMgr::GetCurrentCombineSkillRageProgress() const {
  return m_maxCombineSkillRage > 0
             ? static_cast<float>(m_curCombineSkillRage) / static_cast<float>(m_maxCombineSkillRage)
             : 0;
}

void CombineSkillMgr::SetCombineSkillRage(int value, bool isCastSkillAddRage) {
  value = std::max(0, std::min(value, m_maxCombineSkillRage));
  if (std::exchange(m_curCombineSkillRage, value) == value) return;
  m_needSendUIMsg = true;
  m_isCastSkillAddRage |= isCastSkillAddRage;
}

void CombineSkillMgr::ChangeCombineSkillRage(int delta, bool isCastSkillAddRage) {
  SetCombineSkillRage(m_curCombineSkillRage + std::min(delta, m_maxCombineSkillRage), isCastSkillAddRage);
}

void CombineSkillMgr::FillCombineValue() {
  SetCombineSkillRage(m_maxCombineSkillRage, false);
  EventSys::AddEventNow(EEventType::UI_Msg_UpdateCombineSkillRage);
}

}  // namespace brelm

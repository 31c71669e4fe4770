/*
 * Makes the report helper known as a system and describes two plain records, the cast count of a
 * skill and the account of a kill, to the type registry.
 */
#include "battle/Battle.h"
#include "battle/statistics/FightInfoReportHelper.h"
#include "battle/statistics/KillInfo.h"
#include "battle/statistics/PlayerFightData.h"
#include "core/systems/RegisterSystem.h"
#include "engine/base/TypeRegistry.h"

namespace brelm {

void registerStatistics() {
  RegisterSystem<FightInfoReportHelper>();
  TypeBuilder<SkillReportData>("SkillReportData")
      .field("m_beginID", &SkillReportData::m_beginID)
      .field("m_count", &SkillReportData::m_count);
  using Kill = PlayerKillMonsterInfo;
  // The text names are separate from the members: renaming a member leaves its registered name
  // unchanged, and a new member stays unknown here until it gets its own line.
  TypeBuilder<Kill>("PlayerKillMonsterInfo")
      .field("m_killerIsHero", &Kill::m_killerIsHero)
      .field("m_killerCardID", &Kill::m_killerCardID)
      .field("m_casterCardID", &Kill::m_casterCardID)
      .field("m_killerWeapon", &Kill::m_killerWeapon)
      .field("m_killerMonsterID", &Kill::m_killerMonsterID)
      .field("m_killSkill", &Kill::m_killSkill)
      .field("m_quality", &Kill::m_quality)
      .field("m_ID", &Kill::m_ID)
      .field("m_name", &Kill::m_name);
}

}  // namespace brelm

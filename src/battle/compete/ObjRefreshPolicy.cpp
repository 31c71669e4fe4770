/*
 * Matches refresh rows by area type and, in the derived policies, by leading parameters compared
 * with values fetched from Lua once in Init, which must therefore run before any check.
 */
#include "battle/compete/ObjRefreshPolicy.h"
#include "lua/calls/BossCalls.h"
#include "lua/calls/TeamPveCalls.h"
#include "schema/tables/battle_modes.h"

namespace brelm {

bool BaseObjRefreshPolicy::CheckCfgValid(const ResObjRefresh& cfg) const { return cfg.areaType == m_areaType; }

void GuildBossObjRefreshPolicy::Init(int areaType) {
  BaseObjRefreshPolicy::Init(areaType);
  const auto boss = CSCallLua::GuildBossSystem_GetCurBossInfo();
  m_chapterID = boss.chatper;
  m_difficult = boss.difficult;
  m_line = boss.line;
}

bool GuildBossObjRefreshPolicy::CheckCfgValid(const ResObjRefresh& cfg) const {
  // The order is chapter, difficulty, line: for 4, 2, 1 a row {4, 2, 1} passes and {4, 2} fails,
  // the count being tested before indexing.
  const List<int>& wanted = cfg.param;
  return BaseObjRefreshPolicy::CheckCfgValid(cfg) && wanted.count() >= 3 && wanted[0] == m_chapterID &&
         wanted[1] == m_difficult && wanted[2] == m_line;
}

void TeamPVEObjRefreshPolicy::Init(int areaType) {
  BaseObjRefreshPolicy::Init(areaType);
  m_chapterID = CSCallLua::TeamMysterySys_GetCurChapterID();
}

bool TeamPVEObjRefreshPolicy::CheckCfgValid(const ResObjRefresh& cfg) const {
  return BaseObjRefreshPolicy::CheckCfgValid(cfg) && !cfg.param.empty() && cfg.param[0] == m_chapterID;
}

}  // namespace brelm

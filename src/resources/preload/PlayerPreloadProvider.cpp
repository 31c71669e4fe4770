/*
 * Walks the cards that will take part and has a MonsterPreload name what each monster needs. A
 * lockstep battle takes everybody's cards and ends there; otherwise the team comes first, then the
 * cards that assist in combined skills. Cards without a row are skipped.
 */
#include "resources/preload/PlayerPreloadProvider.h"

#include "core/time/LockStep.h"
#include "lua/CacheLuaVariable.h"
#include "lua/calls/CardCalls.h"
#include "lua/calls/PvpCalls.h"
#include "resources/preload/MonsterPreload.h"
#include "resources/preload/PreloadRows.h"
#include "schema/tables/cards.h"
#include "schema/tables/skills.h"
#include "tables/TableHelper.h"

namespace brelm {

void PlayerPreloadProvider::Collect(PreloadResourceCollector& collector, const PreloadContext&, bool) {
  if (LockStep::IsOn()) {
    // With isMyPlayer left false, effects are collected at low quality only, whoever owns the
    // card.
    const MonsterPreload anybody(collector, {.isPlayerModel = true, .needLowFx = true});
    for (const int cardID : CSCallLua::BattleFieldSys_GetAllCardListNew().value_or(List<int>()))
      if (const auto card = PreloadRow<ResCardStateList>(cardID)) anybody.CollectMonster(card->monsterID);
    return;
  }

  MonsterPreload::Use use{.isMyPlayer = true,
                          .collectFightRes = !CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY),
                          .isPlayerModel = true,
                          .needBubbleVoice = true,
                          .needLowFx = true};
  const MonsterPreload member(collector, use);
  for (const int cardID : CSCallLua::PlayTeamMgr_GetCurTeamCardIDList()) {
    const auto card = PreloadRow<ResCardStateList>(cardID);
    if (!card) continue;
    member.CollectMonster(card->monsterID);
    PreloadTexture(card->icon);
    const int firstSkill = CSCallLua::CardSys_GetCardC1SkillID(cardID);
    // An id below 1 means there is no such skill, and the table is not asked.
    if (const auto detail = firstSkill >= 1 ? TableHelper::GetResSkillDetail(cardID, firstSkill) : nullptr)
      member.CollectSkillById(detail->skillID);
  }

  // The member above holds its own copy of these settings, so changing them here affects the
  // assistants alone.
  use.needLowFx = false;
  use.isCombineSkillCard = true;
  const MonsterPreload assistant(collector, use);
  for (const int cardID :
       CSCallLua::TacticalSystem_GetAssistCardsForCombine(CacheLuaVariable::Shared().m_currentTeamType))
    if (const auto card = PreloadRow<ResCardStateList>(cardID)) assistant.CollectMonster(card->monsterID);
}

}  // namespace brelm

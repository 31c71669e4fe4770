/*
 * Registers the names by which scripts read a battle's figures for each player and card. They come
 * from two sources: counts, damage and times are forwarded to CFightInfoSys, while health, level
 * and extra skills are read from the card's actor at the moment of the call. The second kind
 * therefore depends on BattleTeamMgr still finding the card, and falls back to 0 or an empty list
 * when it doesn't. Scripts see one common prefix for both.
 */
#include "actors/data/MonsterData.h"
#include "actors/kinds/CardActor.h"
#include "actors/states/ActorStateType.h"
#include "battle/statistics/CFightInfoSys.h"
#include "battle/teams/BattleTeamMgr.h"
#include "lua/interface/Families.h"
#include "schema/wire/shared_cards.h"

/// The figures that the result screens are made of, by player and by card.
namespace brelm {
namespace {

// The player's rid comes first here, but GetCardByCardID takes the card first; keep the swap in
// mind, since both are integers and the compiler wouldn't object to a mix-up. The result can be
// null, and the readers below all test it.
const CardActor* liveCard(int64_t rid, int cardID) { return BattleTeamMgr::Instance()->GetCardByCardID(cardID, rid); }

int64_t GetPlayerCardMaxHP(int64_t rid, int cardID) {
  const CardActor* card = liveCard(rid, cardID);
  // The maximum doesn't depend on the card's state, so a dead card still reports it.
  return card ? card->GetCreatureData()->m_maxHP().scalarL() : 0;
}
int64_t GetPlayerCardHP(int64_t rid, int cardID) {
  const CardActor* card = liveCard(rid, cardID);
  // A dead card counts as 0 whatever its current HP says. With a maximum of 1000 the script then
  // sees 0 of 1000.
  return card && card->StateType != ActorStateType::Dead ? card->GetCreatureData()->m_currentHP() : 0;
}
int64_t GetPlayerCardLevel(int64_t rid, int cardID) {
  const CardActor* card = liveCard(rid, cardID);
  // Level 0 means that the card wasn't found.
  return card ? card->LV() : 0;
}
List<Ptr<ExskillData>> GetPlayerCardExskills(int64_t rid, int cardID) {
  const CardActor* card = liveCard(rid, cardID);
  // The list is a copy, but its elements still point to the card's own entries. A missing card or
  // missing data gives an empty list, so a loop over the result needs no test.
  return card && card->GetMonsterData() ? card->GetMonsterData()->m_exskills : List<Ptr<ExskillData>>();
}

}  // namespace

void registerWrapStatistics(WrapBuilder& wrapSys) {
  // Four names differ from their methods: damage dealt and damage taken, by player and by card, go
  // to the variants ending in Coef. The names with TrueDamage lead to separate methods.
  wrapSys.function("CFightInfoSys_GetPlayerKillCount", forwarded<&CFightInfoSys::GetPlayerKillCount>)
      .function("CFightInfoSys_GetPlayerDeathCount", forwarded<&CFightInfoSys::GetPlayerDeathCount>)
      .function("CFightInfoSys_GetPlayerCollectCount", forwarded<&CFightInfoSys::GetPlayerCollectCount>)
      .function("CFightInfoSys_GetPlayerDamageAssistKillCount",
                forwarded<&CFightInfoSys::GetPlayerDamageAssistKillCount>)
      .function("CFightInfoSys_GetPlayerBuffAssistKillCount", forwarded<&CFightInfoSys::GetPlayerBuffAssistKillCount>)
      .function("CFightInfoSys_GetPlayerDamage", forwarded<&CFightInfoSys::GetPlayerDamageCoef>)
      .function("CFightInfoSys_GetPlayerGetDamage", forwarded<&CFightInfoSys::GetPlayerGetDamageCoef>)
      .function("CFightInfoSys_GetPlayerTrueDamage", forwarded<&CFightInfoSys::GetPlayerTrueDamage>)
      .function("CFightInfoSys_GetPlayerMaxMultiKill", forwarded<&CFightInfoSys::GetPlayerMaxMultiKill>)
      .function("CFightInfoSys_GetPlayerCardKillCount", forwarded<&CFightInfoSys::GetPlayerCardKillCount>)
      .function("CFightInfoSys_GetPlayerCardBlockSucCount", forwarded<&CFightInfoSys::GetPlayerCardBlockSucCount>)
      .function("CFightInfoSys_GetPlayerCardMaxMultiKill", forwarded<&CFightInfoSys::GetPlayerCardMaxMultiKill>)
      .function("CFightInfoSys_GetPlayerCardDamage", forwarded<&CFightInfoSys::GetPlayerCardDamageCoef>)
      .function("CFightInfoSys_GetPlayerCardGetDamage", forwarded<&CFightInfoSys::GetPlayerCardGetDamageCoef>)
      .function("CFightInfoSys_GetPlayerCardTrueDamage", forwarded<&CFightInfoSys::GetPlayerCardTrueDamage>)
      .function("CFightInfoSys_GetPlayerCardFightTime", forwarded<&CFightInfoSys::GetPlayerCardFightTime>)
      .function("CFightInfoSys_GetPlayerCardInDamageTime", forwarded<&CFightInfoSys::GetPlayerCardInDamageTime>)
      .function("CFightInfoSys_GetPlayerCardEffectiveSkillTime",
                forwarded<&CFightInfoSys::GetPlayerCardEffectiveSkillTime>)
      .function("CFightInfoSys_GetPlayerCardCastSkillCountData",
                forwarded<&CFightInfoSys::GetPlayerCardCastSkillCountData>)
      .function("CFightInfoSys_GetPlayerCardAttackPlayerDamage",
                forwarded<&CFightInfoSys::GetPlayerCardAttackPlayerDamage>)
      .function("CFightInfoSys_GetPlayerCardGetDamageByPlayer",
                forwarded<&CFightInfoSys::GetPlayerCardGetDamageByPlayer>)
      .function("CFightInfoSys_GetPlayerCardHealing", forwarded<&CFightInfoSys::GetPlayerCardHealing>);
  // These four carry the same prefix but don't reach CFightInfoSys; they use the readers above.
  wrapSys.function("CFightInfoSys_GetPlayerCardMaxHP", &GetPlayerCardMaxHP)
      .function("CFightInfoSys_GetPlayerCardHP", &GetPlayerCardHP)
      .function("CFightInfoSys_GetPlayerCardLevel", &GetPlayerCardLevel)
      .function("CFightInfoSys_GetPlayerCardExskills", &GetPlayerCardExskills);
}

}  // namespace brelm

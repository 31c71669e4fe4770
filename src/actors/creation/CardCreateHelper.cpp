#include "actors/creation/CardCreateHelper.h"

#include "actors/GameActorMgr.h"
#include "actors/creation/CreationSteps.h"
#include "actors/data/CCard.h"
#include "actors/kinds/CardActor.h"
#include "lua/CacheLuaVariable.h"
#include "lua/calls/CardCalls.h"
#include "lua/calls/PvpCalls.h"
#include "map/MapTools.h"
#include "map/SceneDataCenter.h"
#include "schema/enums/CardTeamType.h"
#include "schema/tables/cards.h"
#include "schema/tables/maps.h"
#include "schema/wire/shared_cards.h"
#include "sdk/account/CAccMgr.h"
#include "tables/TableLoader.h"

namespace brelm {
namespace {

Ptr<ResCardState> cardStateOf(int cardID) {
  Ptr<ResCardState> row = TableLoader::Instance()->GetEntry<ResCardStateList>(cardID);
  if (!row) Log::error(concat("CardState表中找不到武将配置 cardID:", cardID));
  return row;
}

/// Nobody owns the crossbow cart: it is as strong as the level's monsters.
Ptr<CCard> makeCrossbowCard() {
  // Its monster row goes by the same number.
  constexpr int kWeaponSet = 199;
  const auto state = make<ResCardState>();
  state->ID = CardActor::kNuPaoCardID;
  state->monsterID = kWeaponSet;
  state->name = "弩炮";
  state->quality = 3;
  state->type = 4;
  state->army = 3;
  state->team = 2;
  const auto card = make<CCard>(state);
  const auto scenario = GameActorMgr::Instance()->sceneDataCenter->GetCurrentMapResScenario();
  card->m_level = scenario ? scenario->monsterlevel : 1;
  card->m_weaponSet = kWeaponSet;
  return card;
}

}  // namespace

bool CardCreateHelper::CheckIsUseServerAttr(CardTeamType type) {
  using enum CardTeamType;
  constexpr std::array kKnownToScripts{ArenaEnemyTeam, ExperienceFightTeam, SevendayTeam,
                                       MainCityTeam,   FubenTeachTeam,      FreePracticeEnemyTeam};
  return std::ranges::count(kKnownToScripts, type) == 0;
}

bool CardCreateHelper::CheckIsMyTeam(CardTeamType type) { return type != CardTeamType::ArenaEnemyTeam; }

Ptr<CCard> CardCreateHelper::GetCard(CardTeamType type, int cardID) {
  if (cardID == CardActor::kNuPaoCardID) return makeCrossbowCard();
  switch (type) {
    case CardTeamType::ArenaEnemyTeam:
      return MapTools::GetEnemyCCardByID(cardID);
    case CardTeamType::FreePracticeTeam:
      return CSCallLua::FreePractice_GetSelfTeamCardByID(cardID);
    case CardTeamType::FreePracticeEnemyTeam:
      return CSCallLua::FreePractice_GetEnemyTeamCardByID(cardID);
    default: {
      const Ptr<CCard> card = CSCallLua::CardSys_GetCardByID(cardID);
      if (!card) Log::error(concat("Card ", cardID, " is in the team, but the player does not own it"));
      return card;
    }
  }
}

int CardCreateHelper::GetCardPrefabID(const cardItem& card, bool useBot) {
  return card.m_cardData ? GetCardPrefabID(card.m_cardData, useBot) : GetCardPrefabID(card.id, useBot);
}

int CardCreateHelper::GetCardPrefabID(const Ptr<CCard>& card, bool useBot) {
  return card ? GetCardPrefabID(*card->m_cardState, useBot) : -1;
}

int CardCreateHelper::GetCardPrefabID(int cardID, bool useBot) {
  const Ptr<ResCardState> row = cardStateOf(cardID);
  return row ? GetCardPrefabID(*row, useBot) : -1;
}

int CardCreateHelper::GetCardPrefabID(const ResCardState& resCard, bool useBot) {
  return useBot || CacheLuaVariable::GetMapTypeState(MapKind::ARENA) ? resCard.arenaRobotID : resCard.monsterID;
}

int CardCreateHelper::GetCardRoleID(int cardID) {
  const Ptr<ResCardState> row = cardStateOf(cardID);
  return row ? row->role_ID : 0;
}

std::string CardCreateHelper::GetCardName(const std::string& playerName, const Ptr<CCard>& cardData) {
  return cardData && CacheLuaVariable::GetMapTypeState(MapKind::ARENA) ? cardData->m_name() : playerName;
}

PvpCamp CardCreateHelper::GetPvpCamp(int64_t rid) { return CSCallLua::GetPvpCampByRid(rid); }

bool CardCreateHelper::CheckIsTeamMate(PvpCamp camp) {
  if (isOnMap(MapKind::GUILDBOSS, MapKind::TEAMPVE_MJ)) return true;
  return isOnMap(MapKind::BATTLEPVP, MapKind::GUILD_GBK3v3) && camp == CAccMgr::Instance()->Camp;
}

}  // namespace brelm

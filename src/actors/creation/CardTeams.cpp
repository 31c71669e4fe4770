// The teams of a battle's players, from what the server or the scripts tell about them.
#include "actors/creation/ActorCreators.h"
#include "actors/creation/CardCreateHelper.h"
#include "actors/creation/CreationSteps.h"
#include "actors/data/CreatureData.h"
#include "actors/kinds/CardActor.h"
#include "actors/kinds/NPCActor.h"
#include "battle/teams/BattleContextMgr.h"
#include "battle/teams/BattleTeamMgr.h"
#include "core/events/EventSys.h"
#include "core/time/LockStep.h"
#include "engine/script/ScriptTable.h"
#include "lua/calls/CardCalls.h"
#include "lua/calls/PvpCalls.h"
#include "map/MapDatas.h"
#include "schema/wire/battle.h"
#include "schema/wire/guild_battles.h"
#include "schema/wire/shared_cards.h"
#include "sdk/account/CAccMgr.h"

namespace brelm {
namespace {

/// Sorted, so that all clients mean the same by an index. Logs when there are none.
CardCreator::Points playerPoints() {
  const MapDatas::Points* found = MapDatas::Instance()->GetMapItemListOfType(PointType::PT_Player);
  CardCreator::Points points = found ? *found : CardCreator::Points();
  if (points.empty()) Log::error("No card can be created: the map has no point for players");
  std::ranges::stable_sort(points, std::less(), [](const Ptr<ReqMapItem>& point) { return point->m_uid; });
  return points;
}

/// What the cards have left from their earlier fights with a guild boss. One bad entry spoils all.
OrderedMap<int, int64_t> parseCardHPs(const AreaDetailInfo& player) {
  OrderedMap<int, int64_t> health;
  if (!player.guild_boss || !isOnMap(MapKind::GUILDBOSS)) return health;
  for (const Ptr<GuildBossCardSetItem>& card : player.guild_boss->cards) {
    if (!parseNumber(card->info, health[card->id])) return {};
  }
  return health;
}

CardActor* createCardOf(const AreaDetailInfo& player, const CardCreator::Points& points, int cardID, int idx,
                        bool isAssistCard = false) {
  const auto found = std::ranges::find(player.cards, cardID, [](const Ptr<cardItem>& card) { return card->id; });
  if (found == player.cards.end()) return nullptr;
  const Ptr<cardItem> card = *found;
  return CardCreator::InitCardActorByCardItem(*card, player, points, idx, isAssistCard);
}

/// Tells how many there are. An id that makes no actor still uses up its index.
int createCardGroup(const AreaDetailInfo& player, const CardCreator::Points& points, const List<int>& cardIDs,
                    int firstIndex, EEventType event) {
  const OrderedMap<int, int64_t> health = parseCardHPs(player);
  List<SceneActor*> cards;
  for (int i = 0; i < cardIDs.count(); ++i) {
    CardActor* card =
        createCardOf(player, points, cardIDs[i], firstIndex + i, event == EEventType::OnCreateTeamAssistAcotrs);
    if (!card) continue;
    if (const int64_t* left = health.get(cardIDs[i])) card->GetCreatureData()->SetCurrentHP(*left);
    cards.add(card);
  }
  if (!cards.empty()) EventSys::AddEventNow(event, box(player.rid), toValue(cards).object());
  return cards.count();
}

/// A battle without the player's cards cannot be fought: after the last refusal it ends.
void requestOwnCards(const List<int>& fightIDs, const List<int>& assistIDs, const Delegate<void()>& then,
                     int triesLeft) {
  constexpr int kBattleGivenUp = 3;
  const auto onFailure = [=] {
    if (triesLeft > 1) return requestOwnCards(fightIDs, assistIDs, then, triesLeft - 1);
    Log::error("The battle ends: the server does not send the attributes of the player's cards");
    EventSys::AddEvent(EEventType::Dungeon_End, box(kBattleGivenUp));
  };
  BattleContextMgr::Instance()->RequestSelfCardAttribute(
      fightIDs, assistIDs, CacheLuaVariable::Shared().m_currentGamePlayID, then, onFailure);
}

}  // namespace

void GameActorMgrHelper::InitCardActorTeam(CardTeamType teamType, bool /*useTemplate*/, const Delegate<void()>& cb,
                                           bool isOther, int64_t rid) {
  constexpr int kAttributeRequests = 3;
  if (playerPoints().empty()) return;
  const auto createPlayers = [cb] {
    BattleContextMgr::Instance()->CreatePlayers();
    if (cb) cb();
  };
  if (CardCreateHelper::CheckIsUseServerAttr(teamType)) {
    const List<int> fightIDs =
        isOther ? CSCallLua::PlayTeamMgr_GetTeamCardIDList(teamType) : CSCallLua::PlayTeamMgr_GetCurTeamCardIDList();
    requestOwnCards(fightIDs, CSCallLua::TacticalSystem_GetAssistCardsForCombine(teamType), createPlayers,
                    kAttributeRequests);
  } else {
    BattleContextMgr::Instance()->RequestCardAttributeFromLua(rid == -1 ? CAccMgr::Instance()->RID : rid, teamType,
                                                              isOther);
    createPlayers();
  }
}

void GameActorMgrHelper::CreatePlayerByAreaDetailInfo(const Ptr<AreaDetailInfo>& detailInfo, const List<int>& teamIDs,
                                                      const List<int>& assistIDs, const List<int>& specialIDs) {
  const CardCreator::Points points = playerPoints();
  if (points.empty()) return;
  const Ptr<AreaDetailInfo> player = detailInfo;
  int index = createCardGroup(*player, points, teamIDs, 0, EEventType::OnCreateTeamFightActors);
  index += createCardGroup(*player, points, assistIDs, index, EEventType::OnCreateTeamAssistAcotrs);
  createCardGroup(*player, points, specialIDs, index, EEventType::OnCreateTeamSpecialAcotrs);
}

void GameActorMgrHelper::AddCreatePlayerByAreaDetailInfo(const Ptr<AreaDetailInfo>& detailInfo, int cardID, int idx) {
  for (SceneActor* card : AddMoreCardActorTeamByAreaDetailInfo(detailInfo, {cardID}, idx)) {
    BattleTeamMgr::Instance()->AddCardMonterActor(detailInfo->rid, card);
    EventSys::AddEventNow(EEventType::AddCardMonterActor, card);
  }
}

List<SceneActor*> GameActorMgrHelper::AddMoreCardActorTeamByAreaDetailInfo(const Ptr<AreaDetailInfo>& detailInfo,
                                                                           const List<int>& cardIDs, int idx) {
  const CardCreator::Points points = playerPoints();
  List<SceneActor*> cards;
  for (const int cardID : cardIDs) {
    if (CardActor* card = points.empty() ? nullptr : createCardOf(*detailInfo, points, cardID, idx)) cards.add(card);
  }
  return cards;
}

void GameActorMgrHelper::InitMoreCardActorTeam(CardTeamType teamType, int64_t rid, const Ptr<ScriptTable>& cardIDs) {
  const Ptr<AreaDetailInfo> player = BattleContextMgr::Instance()->GetPlayerNetData(rid);
  if (!cardIDs || !player) return;

  // All is read before anything is changed: a bad id leaves the player as he was.
  OrderedMap<int, List<int>> teams;
  cardIDs->each([&](const Value& index, const Value&) {
    for (const std::string& field : splitText(cardIDs->get<std::string>(index), ",", false)) {
      int id = 0;
      if (!parseNumber(field, id)) throw InvalidArgument(concat("\"", field, "\" is no card id"));
      if (id > 0) teams[Convert<int>::from(index)].add(id);
    }
  });

  for (const auto& [index, ids] : teams) {
    for (const int id : ids) {
      if (const Ptr<cardItem> card = BattleContextMgr::CreateNewCardItem(teamType, id)) player->cards.add(card);
    }
    const List<SceneActor*> cards = AddMoreCardActorTeamByAreaDetailInfo(player, ids, 1);
    BattleTeamMgr::Instance()->AddMoreCardActorTeam(CAccMgr::Instance()->RID, index, cards);
  }
}

OrderedMap<int, NPCActor*> GameActorMgrHelper::_CreatePetsByAreaDetailInfo(const Ptr<AreaDetailInfo>& detailInfo) {
  OrderedMap<int, NPCActor*> pets;
  if (detailInfo->pets.empty()) return pets;
  const bool isEnemy = LockStep::IsOn()
                           ? !CSCallLua::BattleFieldSys_CheckIsTeam(detailInfo->rid) && !isOnMap(MapKind::GUILDBOSS)
                           : !CheckIsHeroCard(detailInfo->rid);
  for (const Ptr<petItem>& pet : walk(detailInfo->pets)) {
    NPCActor* actor = _InitPetActorByPetItem(pet, isEnemy);
    if (pets.contains(pet->owner)) {
      Log::error(concat("GameActorMgrHelper::_CreatePetsByAreaDetailInfo() 多个宠物owner相同 petID:", pet->ID,
                        " owner:", pet->owner));
    } else if (actor) {
      pets[pet->owner] = actor;
    }
  }
  return pets;
}

}  // namespace brelm

/*
 * Holds what is known of the players in a battle, by rid, and turns it into actors. Data comes
 * from the server's answer or from cards at hand, goes through AddPlayerNetData into the map and a
 * list of new players, and CreatePlayers works that list off. Event handlers deal with fallen
 * cards, defeat, and players who quit or go offline, whose cards may be hosted and revived. Clear
 * starts a new battle number, so that answers to older requests are dropped.
 */
#include "battle/teams/BattleContextMgr.h"
#include "actors/creation/CardCreateHelper.h"
#include "actors/data/CCard.h"
#include "ai/ActorBehaviorTools.h"
#include "battle/Fight.h"
#include "battle/flow/SceneBaseMonsterComponent.h"
#include "battle/teams/BattleTeamMgr.h"
#include "battle/teams/SpecialBattleContext.h"
#include "combat/buffs/BuffDataMgr.h"
#include "core/logging/FileLog.h"
#include "core/settings/IGameStart.h"
#include "core/time/LockStep.h"
#include "engine/base/SharedLogic.h"
#include "engine/data/Json.h"
#include "lua/calls/Ask.h"
#include "lua/calls/BossCalls.h"
#include "lua/calls/CardCalls.h"
#include "lua/calls/TeamPveCalls.h"
#include "map/MapTools.h"
#include "net/CNetSys.h"
#include "schema/enums/CS_CMD.h"
#include "schema/tables/damage.h"
#include "schema/tables/shared_records.h"
#include "schema/tables/skills.h"
#include "schema/wire/battle.h"
#include "schema/wire/cards.h"
#include "schema/wire/envelope.h"
#include "schema/wire/shared_cards.h"
#include "sdk/account/CAccMgr.h"
#include "tables/TableHelper.h"

namespace brelm {

namespace {

constexpr int kSevenDayPlayID = 12;
/// Of a buff that damage brings, so many may be at work at once.
constexpr int kDamageBuffsLockStep = 10, kDamageBuffs = 20;

void preloadBuffs(const auto& buffs, int instances) {
  for (const auto& buff : buffs) {
    // Entries with id 0 name no buff and are passed over.
    if (buff->id != 0) BuffDataMgr::Instance()->PreloadBuff(buff->id, instances);
  }
}

/// So that nothing is allocated when the card applies them in battle.
void preloadFor(const cardItem& card) {
  TableHelper::GetResLevelFunction(card.level);
  preloadBuffs(card.buffs, 1);
  for (const auto& adjust : card.skill_adjust) {
    // An adjustment without a row in the table has nothing to preload.
    if (const auto row = Fight::Row<ResSkillDisplayAdjustList>(adjust->id)) preloadBuffs(row->Buff, 1);
  }
  for (const auto& adjust : card.damage_adjust) {
    if (const auto row = Fight::Row<ResDamageAdjustList>(adjust->id))
      preloadBuffs(row->Buff, Fight::IsLockStep() ? kDamageBuffsLockStep : kDamageBuffs);
  }
}

// Gathers all cards into one text, a line for each card with its buffs as id=value, and logs it in
// one go.
void logBuffs(const AreaDetailInfo& info) {
  std::string line = concat("AddPlayerNetData rid:", info.rid, "\nbuffInfo:");
  for (const auto& card : info.cards) {
    line += concat(card->id, ":");
    for (const auto& buff : card->buffs) line += concat(buff->id, "=", buff->value, " ");
    line += "\n";
  }
  LockStep::Log(line);
}

/// What the server must know of the mode to work out the attributes.
void describeMode(CSGetCardAttrReq& request) {
  using namespace CSCallLua;
  // The first branch that fits decides, so the trial flag outranks the kind of map. A mode that is
  // not named here sends no parameters.
  const CacheLuaVariable& map = Fight::Map();
  List<int>& params = request.play_params;
  const auto addFirstTwo = [&](const std::optional<List<int>>& values) {
    // A missing list or one with fewer than two values adds nothing, rather than half a pair.
    if (values && values->count() >= 2) params.addRange({(*values)[0], (*values)[1]});
  };
  if (map.m_isFuBenTrial) {
    params = {map.m_currentMapTableId};
  } else if (isOnMap(MapKind::SINGLEDUNGEON, MapKind::SEASON_BIOGRAPHY_BATTLE)) {
    params = {map.m_currentMapTableId, map.m_currentMapDiff};
  } else if (isOnMap(MapKind::SEVENDAY)) {
    // Replaces the play id that the caller has set, which is why RequestForSelf sets its own
    // before coming here.
    request.play_id = kSevenDayPlayID;
  } else if (isOnMap(MapKind::BAIHUA)) {
    // The leading 0 is sent in any case: data of 7 and 3 gives {0, 7, 3}, and no data gives {0}.
    params = {0};
    addFirstTwo(GetCurBaiHuaChallengeData());
  } else if (isOnMap(MapKind::RAKAI_METTLE)) {
    params = {RakaiMettleSys_GetBattleParam("dungeonId"), RakaiMettleSys_GetBattleParam("levelIndex")};
  } else if (isOnMap(MapKind::GREATSECRET)) {
    params = {GetGreatsecretCountryId()};
  } else if (isOnMap(MapKind::STORM)) {
    params = {StormSys_GetStormMonsterDifficultData().level};
  } else if (isOnMap(MapKind::ROGUELIKEBATTLE)) {
    params = {GetCurrentRogueLikeChapter(), GetCurrentRogueLikeFloor()};
  } else if (isOnMap(MapKind::XUNLEI)) {
    const auto level = AskTable<ltb_o>("XunleiSystem", "GetCurLevelCfg");
    // Without a current level, or with one that has no ID, the parameters stay empty.
    if (level && level->has("ID")) params = {level->get<int>("ID", 0)};
  } else if (isOnMap(MapKind::CARDROLE_BATTLE)) {
    addFirstTwo(CardRoleBattle_GetCurSelectGateInfo1());
  }
}

/// How a mode hears that the local player has no card left. The first that applies counts.
struct DefeatRule {
  bool (*applies)();
  // Without an event the rule ends the search and the mode does not end by this defeat.
  std::optional<EEventType> event;
  // Without a value the event carries a null object.
  std::optional<int> parameter;
};

// Makes a plain function without arguments out of a list of types, which the table of rules can
// point to.
template <FightType... kTypes>
bool isFight() {
  return ((Fight::Type() == kTypes) || ...);
}

template <MapKind... kKinds>
bool isMap() {
  return isOnMap(kKinds...);
}

bool areAllHeroesDead() {
  const int dead =
      std::ranges::count_if(Fight::Actors().GetActorByType(ActorType::Player), std::not_fn(&Fight::HasHealth));
  // At least one must be dead, or an empty line-up without actors would count as lost (0 >= 0).
  // With three fight cards, the third death makes it true.
  return dead > 0 && dead >= BattleTeamMgr::Instance()->GetFightCardIDList().count();
}

// The order matters, as more than one row can apply at once: a fight of TYPE_Fuben is settled by
// the first row, whatever map it is on. The row for WHEELWAR has no event and so keeps the rows
// below it from being tried there.
constexpr DefeatRule kDefeatRules[] = {
    {isFight<FightType::TYPE_Fuben>, EEventType::Dungeon_End, 1},
    {isMap<MapKind::BAIHUA, MapKind::GREATSECRET>, EEventType::ChallengeEnd, 1},
    {MapTools::isTeamPVE_SL, EEventType::SlPVETeamAllDeadth, 1},
    {MapTools::isSevenday, EEventType::SEVENDAY_FINISH, 1},
    {isMap<MapKind::GUILDBOSS>, EEventType::GuildBoss_Dungeon_End, 3},
    {isFight<FightType::TYPE_ExperienceFight>, EEventType::ExperienceFight_End, 2},
    {isFight<FightType::TYPE_FubenTeach>, EEventType::FubenTeach_ActorDead, 2},
    {isMap<MapKind::WHEELWAR>, {}, {}},
    {isFight<FightType::TYPE_WorldBoss>, EEventType::WorldBossEndEvent, {}},
    {isFight<FightType::TYPE_Storm>, EEventType::Storm_End, {}},
    {isMap<MapKind::CARDROLE_BATTLE>, EEventType::CardRoleBattle_End, 2},
    {isMap<MapKind::SEASON_BIOGRAPHY_BATTLE>, EEventType::SeasonBiographyBattle_End, 2},
    {isMap<MapKind::BREAK_BATTLE>, EEventType::BreakBattle_Message, 3},
    {[] { return isFight<FightType::TYPE_RogueLikeBattle>() && areAllHeroesDead(); },
     EEventType::RogueLikeAllHeroDead,
     {}},
    {isFight<FightType::TYPE_DropTreasure, FightType::TYPE_RakaiMettle>, EEventType::Dungeon_End, 1},
};

/// False in modes that do not end with it.
bool announceDefeat() {
  for (const auto& [applies, event, parameter] : kDefeatRules) {
    if (!applies()) continue;
    if (event) EventSys::AddEvent(*event, parameter ? box(*parameter) : Ptr<Object>());
    // This mode needs a second event besides its own, which opens the window for reviving.
    if (event == EEventType::SlPVETeamAllDeadth) EventSys::AddEvent(EEventType::UI_Msg_PlayUIOpenRelive, box(1));
    // False for a rule without an event, so that OnPlayerDead does not note a defeat.
    return event.has_value();
  }
  return false;
}

}  // namespace

void BattleContextMgr::Init() {
  EventSys::AddHandler(EEventType::CardActorFallDown, bind(this, &BattleContextMgr::OnActorDead));
  EventSys::AddHandler(EEventType::PlayerFallDown, bind(this, &BattleContextMgr::OnPlayerDead));
  EventSys::AddHandler(EEventType::OnPlayerQuit, bind(this, &BattleContextMgr::OnPlayerQuit));
  EventSys::AddHandler(EEventType::OnPlayerOnLine, bind(this, &BattleContextMgr::OnPlayerOnline));
  EventSys::AddHandler(EEventType::OnPlayerOffLine, bind(this, &BattleContextMgr::OnPlayerOffline));
}

void BattleContextMgr::Release() {
  Clear();
  // Takes back all the handlers that Init has added.
  EventSys::RemoveHander(this);
}

void BattleContextMgr::Clear() {
  m_playerCreateDataMap.clear();
  m_newPlayers.clear();
  m_createdPlayers.clear();
  m_executedTriggers.clear();
  m_offlinePlayers.clear();
  m_offlineHostingPlayers.clear();
  m_waitForRevivePlayers.clear();
  // Requests still on their way carry the old number. Without this step their answers would write
  // the cards of the last battle into the next one.
  ++m_battle;
}

// ---- Players

void BattleContextMgr::AddPlayerNetData(const Ptr<AreaDetailInfo>& info, const std::optional<List<int>>& fightIDs,
                                        const List<int>& assistIDs, const List<int>& specialIDs) {
  const int64_t rid = info->rid;
  FileLog::Push("AddPlayerNetData:", rid);
  if (!m_playerCreateDataMap.contains(rid)) FileLog::Push("AddPlayerNetData,m_playerCreateDataMap.Add:", rid);
  // Makes the entry or reuses it. The fields are set one by one, so an open ID that was already
  // read stays.
  PlayerCreateData& player = m_playerCreateDataMap[rid];
  player.m_areaDetailInfo = info;
  // No list at all means that the line-up is taken from the info; a list that is given but empty
  // stays empty.
  player.m_fightTeamIDs = fightIDs ? *fightIDs : GetTeamIDListFromAreaDetailInfo(info);
  player.m_assistTeamIDs = assistIDs;
  player.m_specialTeamIDs = specialIDs;
  // Newer data for a known player replaces the old, but he is not queued or preloaded a second
  // time.
  if (m_createdPlayers.contains(rid) || m_newPlayers.contains(rid)) return;

  m_newPlayers.add(rid);
  for (const auto& card : info->cards) preloadFor(*card);
  if (LockStep::IsLogging()) logBuffs(*info);
}

// The current card leads the line-up and the others keep their order: cards 5, 7, 9 with 7 as
// current give 7, 5, 9. A current id of 0 gives the plain order.
List<int> BattleContextMgr::GetTeamIDListFromAreaDetailInfo(const Ptr<AreaDetailInfo>& info) {
  List<int> ids;
  if (info->cur_cid > 0) ids.add(info->cur_cid);
  for (const auto& card : info->cards) {
    if (card->id != info->cur_cid) ids.add(card->id);
  }
  return ids;
}

void BattleContextMgr::CreatePlayers() {
  // A copy, since the list itself shrinks in the loop. Sorting makes the order of creation depend
  // on the rids and not on who was added first.
  List<int64_t> rids = m_newPlayers;
  rids.sort();
  FileLog::Push("BattleContextMgr.CreatePlayers begin:", rids.count());
  for (const int64_t rid : rids) {
    // Whoever hears of a new player may come back here, or remove the next one.
    if (!m_newPlayers.remove(rid)) continue;
    // Marked before the actors are made, so that an AddPlayerNetData during creation does not
    // queue him again.
    m_createdPlayers.add(rid);
    // Copied, because whoever hears of the new player may change or clear the map while the call
    // still uses these lists.
    const PlayerCreateData player = m_playerCreateDataMap[rid];
    Fight::Creator().CreatePlayerByAreaDetailInfo(player.m_areaDetailInfo, player.m_fightTeamIDs,
                                                  player.m_assistTeamIDs, player.m_specialTeamIDs);
    if (LockStep::IsLogging()) LockStep::Log(rid, " CreatePlayer", FileLog::StackText());
  }
}

// Brings one more card of a known player into battle. Its data is added to his stored info if it
// is not there yet; an unknown player or a card that cannot be found ends it without a change.
void BattleContextMgr::CreateNewCardMonster(CardTeamType teamType, int64_t rid, int cardID) {
  const Ptr<AreaDetailInfo> info = GetPlayerNetData(rid);
  if (!info) return;
  if (!GetCardServerAttribute(rid, cardID)) {
    const Ptr<cardItem> card = CreateNewCardItem(teamType, cardID);
    if (!card) return;
    info->cards.add(card);
  }
  Fight::Creator().AddCreatePlayerByAreaDetailInfo(info, cardID, 1);
}

Ptr<AreaDetailInfo> BattleContextMgr::GetPlayerNetData(int64_t rid) const {
  const PlayerCreateData* player = m_playerCreateDataMap.get(rid);
  // Null for a player of whom no data was added.
  return player ? player->m_areaDetailInfo : nullptr;
}

List<int> BattleContextMgr::GetAssistTeamIDs(int64_t rid) const {
  const PlayerCreateData* player = m_playerCreateDataMap.get(rid);
  return player ? player->m_assistTeamIDs : List<int>();
}

Ptr<cardItem> BattleContextMgr::GetCardServerAttribute(int64_t rid, int cardID) const {
  if (const Ptr<AreaDetailInfo> info = GetPlayerNetData(rid)) {
    for (const auto& card : info->cards) {
      // If an id occurs twice, the first entry counts.
      if (card->id == cardID) return card;
    }
  }
  return nullptr;
}

/// It travels as JSON in the name of the first pet.
const std::string& BattleContextMgr::PlayerCreateData::GetOpenID() {
  const auto& pets = m_areaDetailInfo->pets;
  // Once found, the ID is kept and not parsed again. While it is empty, the next call tries anew,
  // so pets that come later still count.
  if (!m_openID.empty() || pets.empty() || pets[0]->name.empty()) return m_openID;
  try {
    const Json carried = Json::parse(pets[0]->name.str());
    // JSON that is no object, or has no such field, leaves the ID empty.
    if (const Json* id = carried.isObject() ? carried.find("openid") : nullptr) m_openID = id->plainText();
  } catch (const FormatError&) {
    // A pet with a name of its own.
  }
  return m_openID;
}

std::string BattleContextMgr::GetPlayerOpenID(int64_t rid) {
  PlayerCreateData* player = m_playerCreateDataMap.get(rid);
  return player ? player->GetOpenID() : "";
}

int64_t BattleContextMgr::GetRidByOpenID(const std::string& openID) {
  // Goes through the players one by one and may parse and store their IDs on the way; 0 means that
  // nobody has it.
  for (auto& [rid, player] : m_playerCreateDataMap) {
    if (player.GetOpenID() == openID) return rid;
  }
  return 0;
}

int BattleContextMgr::GetPvpCamp(int64_t rid) const { return static_cast<int>(CardCreateHelper::GetPvpCamp(rid)); }

void BattleContextMgr::SetExecutedTriggers(const List<int>& ids) {
  for (const int id : ids) {
    // Ids that are already noted are skipped, so handing over the same list again changes nothing.
    if (!IsSceneTriggerExecuted(id)) AddExecutedTriggerID(id);
  }
}

// ---- Attributes of cards

struct BattleContextMgr::AttributeRequest {
  // Copies of a request share this one message.
  Ptr<CSGetCardAttrReq> message = make<CSGetCardAttrReq>();
  /// Hears of every answer that is no refusal, before it is looked at.
  NetMsgCallBack onArrival;
  /// Tells whether the answer was of use.
  Delegate<bool(const CardAttrInfoMsg&)> store;
  // The first is called when the answer was of use, the second after a refusal, a missing body or
  // an answer that store turns down.
  Callback callback, onFailure;
};

// Sends the request and sees to its end. Within the same battle one of the two callbacks follows
// an answer or a refusal; after a Clear neither does. The handlers hold a copy of the request, so
// the caller's may go out of scope.
void BattleContextMgr::Send(const AttributeRequest& request) {
  const auto body = make<CSPackageBody>();
  body->getCardAttrReq = request.message;
  const auto onAnswer = [this, request, battle = m_battle](const Ptr<SCPackage>& answer) {
    // Comes before everything else, so that an answer for an earlier battle reaches neither the
    // scripts nor the stored data.
    if (battle != m_battle) return;
    if (request.onArrival) request.onArrival(answer);
    const Ptr<CardAttrInfoMsg> attributes = answer->body ? answer->body->cardAttrInfoMsg : nullptr;
    if (!attributes) Log::error("CS_CMD.CS_LOGIC_CMD_GET_CARD_ATTR response err.");
    // The check for null stands first, as store takes a reference.
    const Callback& next = attributes && request.store(*attributes) ? request.callback : request.onFailure;
    if (next) next();
  };
  const auto onRefusal = [this, onFailure = request.onFailure, battle = m_battle](const Ptr<SCPackage>& answer) {
    Log::error(concat("请求武将属性数据错误 cmd:CS_LOGIC_CMD_GET_CARD_ATTR error:",
                      answer && answer->head ? answer->head->errno_ : 0));
    // The refusal is logged for any battle, but the caller hears of it only while his own is still
    // running.
    if (battle == m_battle && onFailure) onFailure();
  };
  // Both handlers are bound weakly, so that an answer does not call into a manager that is gone.
  CNetSys::SendNetMsg(static_cast<int>(CS_CMD::CS_LOGIC_CMD_GET_CARD_ATTR), body, weakly(this, onAnswer),
                      weakly(this, onRefusal), false, nullptr);
}

// The part that both requests for the player's whole line-up share. The caller still has to set
// store before sending, as Send calls it without a check.
BattleContextMgr::AttributeRequest BattleContextMgr::RequestForSelf(const List<int>& fightIDs,
                                                                    const List<int>& assistIDs, int playID) {
  AttributeRequest request;
  request.message->card_ids = fightIDs;
  request.message->card_ids.addRange(assistIDs);
  request.message->play_id = playID;
  // Tells how many ids at the front of card_ids are fighters: with fighters 11, 12, 13 and
  // assistant 21, four ids are sent and this is 3.
  request.message->use_num = fightIDs.count();
  describeMode(*request.message);
  // Hands the raw data of the answer to the scripts, even when it later proves to have no
  // attributes.
  request.onArrival = [](const Ptr<SCPackage>& answer) {
    CSCallLua::Tell<CLuaDelegates::byteArr_int_v>("CardRakaiSys", "CacheCardRakaiInfo", answer->data.str(), 0);
  };
  return request;
}

void BattleContextMgr::RefreshDamageCheck(const List<int>& fightIDs, const List<int>& assistIDs, int playID) {
  AttributeRequest request = RequestForSelf(fightIDs, assistIDs, playID);
  // Nothing is stored and nobody is called back; the request is made for what onArrival passes on.
  request.store = [](const CardAttrInfoMsg&) { return true; };
  Send(request);
}

void BattleContextMgr::RequestSelfCardAttribute(const List<int>& fightIDs, const List<int>& assistIDs, int playID,
                                                const Callback& callback, const Callback& onFailure) {
  AttributeRequest request = RequestForSelf(fightIDs, assistIDs, playID);
  request.callback = callback;
  request.onFailure = onFailure;
  request.store = [=, this](const CardAttrInfoMsg& answer) {
    // Without the card that fights first there is no hero, and the loading would wait for him for good.
    const bool hasFirst = std::ranges::any_of(
        answer.cards, [&](const Ptr<cardItem>& card) { return fightIDs.empty() || card->id == fightIDs[0]; });
    // Stored before Send calls back, so the callback finds the player's data in place. When no
    // first fighter is named, one card of any id is enough; an answer without cards fails either
    // way.
    if (hasFirst) StoreSelf(answer, fightIDs, assistIDs);
    return hasFirst;
  };
  Send(request);
}

// Turns the answer into the local player's info and stores it like anyone else's. It serves both
// the first load and a later refresh of cards that already stand in battle.
void BattleContextMgr::StoreSelf(const CardAttrInfoMsg& answer, const List<int>& fightIDs, const List<int>& assistIDs) {
  const auto info = make<AreaDetailInfo>();
  info->rid = Fight::LocalRid();
  info->name = CAccMgr::Instance()->Name;
  info->overall_attr = answer.overall;
  info->cards = answer.cards;
  info->pets = answer.pets;
  // The first fighter becomes the current card; 0 means none.
  info->cur_cid = fightIDs.empty() ? 0 : fightIDs[0];
  if (Constants::GameStart_Instance().IsLogBuff()) {
    for (const auto& card : info->cards) {
      for (const auto& buff : card->buffs) Log::error(concat("副将ID = ", card->id, "--", buff->id, "--", buff->value));
    }
  }
  // Must run before AddPlayerNetData, which stores the special ids and preloads for the cards in
  // the list.
  const List<int> specialIDs = AddSpecialCardsAttribute(info->cards);
  AddPlayerNetData(info, fightIDs, assistIDs, specialIDs);
  // AddPlayerNetData replaces the stored data but does not touch actors that exist already; this
  // brings the new values to them.
  RefreshPlayerAttributeByNetData(info);
}

// Asks for one more card during a battle and adds it to the player's fighters. Unlike the request
// for the whole line-up, it sends no parameters of the mode and passes nothing on to the scripts.
void BattleContextMgr::RequestSingleSelfCardAttribute(int cardID, int playID, const Callback& callback,
                                                      const Callback& onFailure) {
  // The card is wanted now. Without a link the request would be kept until there is one, which may be never.
  if (!CNetSys::CheckConnected()) return onFailure ? onFailure() : void();

  AttributeRequest request{.callback = callback, .onFailure = onFailure};
  request.message->card_ids = {cardID};
  request.message->play_id = playID;
  // The scripts may build a new line-up within one battle; the card was not asked for that one.
  const auto ownTeam = [] { return BattleTeamMgr::Instance()->GetTeamData(Fight::LocalRid()); };
  // The team is looked up now and again when the answer comes; if the two differ, the answer is
  // turned down.
  request.store = [this, cardID, ownTeam, asker = ownTeam()](const CardAttrInfoMsg& answer) {
    PlayerCreateData* self = m_playerCreateDataMap.get(Fight::LocalRid());
    // Returning false makes Send call onFailure, so the asker is not left waiting.
    if (!self || ownTeam() != asker) return false;
    self->m_areaDetailInfo->cards.addRange(answer.cards);
    // The id joins the line-up together with its data, so that neither is there without the other.
    self->m_fightTeamIDs.add(cardID);
    return true;
  };
  Send(request);
}

// Builds the player's data from cards that are at hand, without asking the server, so it is
// complete when this returns.
void BattleContextMgr::RequestCardAttributeFromLua(int64_t rid, CardTeamType teamType, bool isOtherPlayer) {
  const List<int> fightIDs = isOtherPlayer ? CSCallLua::PlayTeamMgr_GetTeamCardIDList(teamType)
                                           : CSCallLua::PlayTeamMgr_GetCurTeamCardIDList();
  const List<int> assistIDs = CSCallLua::TacticalSystem_GetAssistCardsForCombine(teamType);
  const auto info = make<AreaDetailInfo>();
  info->rid = rid;
  info->name = CAccMgr::Instance()->Name;
  for (const List<int>* ids : {&fightIDs, &assistIDs}) {
    for (const int id : *ids) {
      // A card that cannot be found gets no data, but its id stays in the list it came from.
      if (const Ptr<cardItem> card = CreateNewCardItem(teamType, id)) info->cards.add(card);
    }
  }
  const List<int> specialIDs = AddSpecialCardsAttribute(info->cards);
  AddPlayerNetData(info, fightIDs, assistIDs, specialIDs);
}

void BattleContextMgr::RefreshPlayerAttributeByNetData(const Ptr<AreaDetailInfo>& info) {
  for (const auto& card : info->cards) {
    const CardActor* actor = BattleTeamMgr::Instance()->GetCardByCardID(card->id);
    // Cards that have no actor, or one without data yet, are passed over; they have nothing to
    // refresh.
    if (!actor || !actor->GetMonsterData()) continue;
    MonsterData& data = *actor->GetMonsterData();
    data.SetServerAttributeData(&card->attrs, info->overall_attr ? &info->overall_attr->attrs : nullptr);
    // Health is only ever lowered here: 1200 becomes 1000 under a new maximum of 1000, but stays
    // 1200 under one of 2000.
    if (data.m_currentHPVint() > data.m_maxHP()) data.SetCurrentHPVint(data.m_maxHP());
  }
}

Ptr<cardItem> BattleContextMgr::CreateNewCardItem(CardTeamType teamType, int cardID) {
  const Ptr<CCard> card = CardCreateHelper::GetCard(teamType, cardID);
  // Callers must expect null, as the team may not have this card.
  if (!card) return nullptr;
  const auto item = make<cardItem>();
  item->id = card->m_id();
  item->suit = card->m_suit;
  item->level = card->m_level;
  item->weapon = card->m_wearWeapon;
  item->aiNumber = card->m_aiNumber;
  item->c1 = card->m_c1;
  item->params = card->m_otherParams;
  // The item keeps the card it was made from. Attributes and buffs are not filled in here.
  item->m_cardData = card;
  item->m_teamType = static_cast<int>(teamType);
  return item;
}

List<int> BattleContextMgr::AddSpecialCardsAttribute(List<Ptr<cardItem>>& cards) {
  List<int> ids;
  // Gets the caller's own list of cards, not a copy, so what it changes there is part of the info
  // that is stored afterwards.
  SpecialBattleContext::SetSpecificCardInBattle(cards, ids);
  return ids;
}

// ---- A card falls

void BattleContextMgr::OnActorDead(EventArg, EventArg fallen) {
  const auto* card = argAs<CardActor>(fallen);
  if (!card) return;
  // A map whose scripts name no kind of fight counts as a dungeon. In lockstep the state of death switches, for all.
  if (Fight::Type() == FightType::TYPE_Fuben && !Fight::IsLockStep() && card->m_isHero()) {
    // Outside lockstep the fallen hero of a dungeon is replaced at once, without waiting for
    // PlayerFallDown.
    BattleTeamMgr::Instance()->TrySwitchNextCard(Fight::LocalRid());
  } else if (const SharedLogic::ForTheView onlySeen;
             Fight::Map().m_isPeakednessPVP && card->Rid() == Fight::LocalRid()) {
    // Here just the camera moves on, and just for the player whose own card fell. The guard made
    // in the condition lives until the end of this branch.
    BattleTeamMgr::Instance()->TrySwitchCameraFollowTarget1();
  }
}

void BattleContextMgr::OnPlayerDead(EventArg fallen, EventArg) {
  const auto* card = argAs<CardActor>(fallen);
  if (!card) return;
  // On the kinds of map that IsNeedAutoRevive names, a death neither switches cards nor ends the
  // battle; it only matters for offline hosting.
  if (!IsNeedAutoRevive()) return HandleOfflineHostingRevive(card->Rid(), true);
  if (Fight::IsLockStep()) return;  // A death zone tells it there too.
  // TrySwitchNextCard acts as well as answers: if another card takes over, there is no defeat. The
  // check for a hero stands first, so that other cards do not set it off.
  if (!card->m_isHero() || BattleTeamMgr::Instance()->TrySwitchNextCard(Fight::LocalRid())) return;
  const auto& flow = Fight::Map().m_monsterComponent;
  // A battle that is already decided is not lost afterwards by a late death.
  if (flow && flow->IsDecided()) return;
  // The announcement stands first in the condition, so that it is made even when the map has no
  // flow to note the defeat.
  if (announceDefeat() && flow) flow->NoteDefeat();
}

bool BattleContextMgr::IsNeedAutoRevive() {
  return !isOnMap(MapKind::TEAMPVE_MJ, MapKind::PVP3V3, MapKind::GUILD_GBK3v3, MapKind::CARDCOMPETE);
}

int BattleContextMgr::GetLeftReviveTime(int64_t rid) {
  const SharedLogic::ToldToAll byTheServer;
  // On any other map it is 0, and HandleOfflineHostingRevive then revives nobody.
  return isOnMap(MapKind::TEAMPVE_MJ) ? CSCallLua::TeamMysterySys_GetLeftReviveTime(rid) : 0;
}

// ---- Players who are offline

void BattleContextMgr::OnPlayerQuit(EventArg player, EventArg) {
  const auto rid = argNumber(player);
  if (!rid) return;
  m_newPlayers.remove(*rid);
  // He counts as new again, so a later AddPlayerNetData queues him for creation. His stored data
  // stays until Clear.
  m_createdPlayers.remove(*rid);
  m_offlineHostingPlayers.remove(*rid);
  m_offlinePlayers.remove(*rid);
  m_waitForRevivePlayers.remove(*rid);
  if (LockStep::IsLogging()) LockStep::Log(*rid, " PlayerQuit", FileLog::StackText());
}

void BattleContextMgr::OnPlayerOffline(EventArg player, EventArg) {
  const auto rid = argNumber(player);
  if (!rid) return;
  // Read before the time is written, or the player would look offline already and his team would
  // not be told.
  const bool wasOffline = CheckIsOffLine(*rid);
  // A repeated report starts the wait for hosting afresh.
  m_offlinePlayers[*rid] = Fight::Time();
  if (!wasOffline) BattleTeamMgr::Instance()->OnPlayerOffline(*rid);
}

void BattleContextMgr::OnPlayerOnline(EventArg player, EventArg) {
  const auto rid = argNumber(player);
  if (!rid) return;
  // Goes before the end of hosting; if he stayed listed, UpdateLogic would switch it on again.
  m_offlinePlayers.remove(*rid);
  m_waitForRevivePlayers.remove(*rid);
  OnPlayerEnableOfflineHosting(*rid, false);
}

void BattleContextMgr::UpdateLogic(VInt) {
  if (m_offlinePlayers.empty()) return;
  for (const auto& [rid, since] : OrderedMap(m_offlinePlayers)) {
    // True in each later round too, but OnPlayerEnableOfflineHosting returns at once for those who
    // are hosted already.
    if (Fight::Time() - since >= OFFLINE_HOSTING_ENABLE_SEC) OnPlayerEnableOfflineHosting(rid, true);
  }
}

List<int64_t> BattleContextMgr::GetCurOfflineHostingPlayers() const {
  // A copy, so the caller may switch hosting on or off while going through it.
  return {m_offlineHostingPlayers.begin(), m_offlineHostingPlayers.end()};
}

void BattleContextMgr::OnPlayerEnableOfflineHosting(int64_t rid, bool enable) {
  // Goes on only for a real change, so the behaviour is switched and the event sent once for each.
  if (!isOnMap(MapKind::TEAMPVE_MJ) || enable == CheckIsOffLineHostingPlayer(rid)) return;
  // Must come before the revival below, which asks whether the player is hosted.
  enable ? m_offlineHostingPlayers.add(rid) : m_offlineHostingPlayers.remove(rid);
  ActorBehaviorTools::PlayerEnableOffLineHosting(rid, enable);
  EventSys::AddEvent(EEventType::OnPlayerEnableOfflineHosting, box(rid), box(enable));
  // Catches up on a death from the time between going offline and being hosted.
  if (enable) HandleOfflineHostingRevive(rid, false);
  LockStep::Log(rid, enable ? " open offline AI" : " close offline AI");
}

// Comes from two sides: a death, or the start of hosting. A player who falls while offline but not
// yet hosted is noted as waiting; when hosting starts, the note is taken off and his card revives
// if at least one revival is left. One who is hosted already revives right at his death on the
// same condition.
void BattleContextMgr::HandleOfflineHostingRevive(int64_t rid, bool onDeath) {
  if (!isOnMap(MapKind::TEAMPVE_MJ)) return;
  if (!CheckIsOffLine(rid) || !CheckIsOffLineHostingPlayer(rid)) {
    // Without a death there is nothing to wait for, so nothing is noted.
    if (onDeath) m_waitForRevivePlayers.add(rid);
  } else if ((onDeath || m_waitForRevivePlayers.remove(rid)) && GetLeftReviveTime(rid) >= 1) {
    BattleTeamMgr::Instance()->StartReviveCard(rid, 0, 0, VInt3::zero, VInt3::zero);
  }
}

}  // namespace brelm

#include "actors/GameActorMgr.h"
#include "actors/GameActorMgrHelper.h"
#include "actors/data/SceneCardData.h"
#include "actors/kinds/CardActor.h"
#include "actors/states/MoveState.h"
#include "battle/display/SceneActorShowCtrlSys.h"
#include "combat/skills/plays/SpecialPlays.h"
#include "core/logging/FileLog.h"
#include "core/time/LockStep.h"
#include "engine/script/ScriptTable.h"
#include "lua/CacheLuaVariable.h"
#include "map/MapDatas.h"
#include "map/MapPoint.h"
#include "map/MapTools.h"
#include "net/CNetSys.h"
#include "net/lockstep/LockStepManager.h"
#include "schema/enums/CS_CMD.h"
#include "schema/enums/ViewUpdateAction.h"
#include "schema/tables/cards.h"
#include "schema/wire/envelope.h"
#include "schema/wire/guild.h"
#include "schema/wire/main_city.h"
#include "schema/wire/roles.h"
#include "schema/wire/shared_cards.h"
#include "schema/wire/shared_items.h"
#include "sdk/account/CAccMgr.h"
#include "tables/TableLoader.h"

namespace brelm {

// The part of MapTools that shows other players in shared scenes.

namespace {

constexpr int kDefaultCard = 1001, kDefaultSuit = 10010, kMountGenes = 6, kNoMount = -1, kNoSkill = -1;

Ptr<ScriptTable> partOf(const ScriptTable& table, const Value& key) { return table.get<Ptr<ScriptTable>>(key); }

void readMount(const ScriptTable& mount, SceneCardData& data) {
  data.m_mountID = mount.get("id", 0);
  const auto genes = partOf(mount, "genes");
  for (int index = 1; genes && index <= kMountGenes; ++index) {
    const auto gene = partOf(*genes, index);
    if (const int id = gene ? gene->get("id", 0) : 0; id > 0) data.m_rideMountGenes.add(id);
  }
}

void readCard(const ScriptTable& card, SceneCardData& data) {
  data.m_id = card.get("id", kDefaultCard);
  data.m_suitID = card.get("suit", kDefaultSuit);
  data.m_emoji = card.get("emoji", data.m_emoji);
  data.m_weaponSkin = card.get("weapon_skin", 0);
  data.m_otherParams = card.get("params", std::string());
  if (const auto weapon = partOf(card, "weapon")) {
    data.m_weaponBasic = weapon->get("weapon_id", 0);
    data.m_weaponLevel = weapon->get("level", 0);
  }
}

void readHeadName(const ScriptTable& player, SceneCardData& data) {
  data.m_titleID = player.get("title", 0);
  data.m_needHpBar = player.get("needHpBar", true);
  if (const auto guild = partOf(player, "guild")) {
    data.m_guildName = guild->get("guild_name", std::string());
    data.m_guildBadge = guild->get("badge", std::string());
    data.m_guildID = guild->get("gid", 0);
  }
  if (const auto mainCard = partOf(player, "main_card")) data.m_emoji = mainCard->get("emoji", 0);
  if (const auto position = partOf(player, "position")) data.m_positionID = position->get("position", 0);
  if (const auto title = partOf(player, "u_fight_title")) {
    data.m_ufightTitle = make<CardUFightTitleItem>();
    data.m_ufightTitle->title_rank = title->get("title_rank", 0);
    data.m_ufightTitle->title_type = title->get("title_type", 0);
    data.m_ufightTitle->title_zid = title->get("title_zid", 0);
    data.m_ufightTitle->cid = title->get("cid", 0);
  }
}

/// Whoever places a player writes into the point, and the map's own must stay where the hero is born.
Ptr<ReqMapItem> copyOfBirthPoint() {
  const auto point = MapDatas::Instance()->GetFirstMapItemOfType(PointType::PT_Player);
  return point ? make<ReqMapItem>(*point) : nullptr;
}

SceneActor* playerOf(int64_t rid) { return dynamic_cast<SceneActor*>(GameActorMgr::Instance()->GetActorByID(rid)); }

/// What a push has told, until the server has sent the details. The actor may be gone by then.
struct PlayerChange {
  Ptr<ActivityViewNotify> view;
  bool card = false, ride = false, emojiOnly = false;
};

void switchRide(SceneActor* player, const Ptr<ViewRideMount>& mount) {
  if (!mount || mount->genes.empty()) return RideSwitchPlay::RideSwitch(player, kNoMount, kNoSkill);
  List<int> genes;
  for (const auto& gene : mount->genes) genes.add(gene->id);
  RideSwitchPlay::RideSwitch(player, mount->id, genes, kNoSkill, mount->suit_gene ? mount->suit_gene->id : 0, false);
}

void applyChange(const PlayerChange& change, const SCProxyGetRoleInfoSimpleRsp& reply) {
  const int64_t rid = change.view->rid;
  SceneActor* player = playerOf(rid);
  // Meanwhile the two may have met in a battle.
  if (reply.roles.empty() || !player || !CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY)) return;
  const auto& role = reply.roles.front();
  if (change.emojiOnly) {
    auto* card = dynamic_cast<CardActor*>(player);
    if (!card || card->Rid() != role->rid || !role->main_card) return;
    card->m_emoji = role->main_card->emoji;
    return FileLog::Push("EVIEW_UPDATE_MAIN_CARD_EMOJI(rid,emoji):", role->rid, card->m_emoji);
  }

  const auto place = copyOfBirthPoint();
  if (!place) return;
  // One who is made anew does not walk on: he has long been where his way leads.
  const MoveState* walk = MoveState::Of(player);
  const bool isOnHisWay = walk && walk->IsInNavigation();
  place->m_position = make<ReqVector3>(isOnHisWay ? walk->EndPos().vec3() : player->GetPosition());
  place->m_rotation = make<ReqVector3>(player->GetViewEulerAngel());
  const auto& actors = GameActorMgrHelper::Instance();
  if (change.card) actors->Destroy(rid, /*isImmediate=*/true);
  actors->ChangeCardInfo(place, change.view, role, reply.guilds.empty() ? nullptr : reply.guilds.front());
  if (SceneActor* rebuilt = playerOf(rid); rebuilt && change.ride) switchRide(rebuilt, role->mount);
}

}  // namespace

Ptr<SceneCardData> MapTools::GetSceneCardData(const Ptr<ScriptTable>& playerInfo) {
  if (!playerInfo) return nullptr;
  const ScriptTable& player = *playerInfo;
  const auto data = make<SceneCardData>();
  data->m_ID = player.get<int64_t>("rid");
  data->m_name = player.get<std::string>("name");
  // The server counts in hundredths.
  data->m_pos = Vector3(player.get<float>("x"), player.get<float>("y"), player.get<float>("z")) / 100;
  data->m_rotation = {0, player.get("w", 0.0f), 0};
  data->m_LV = player.get("level", 1);
  data->m_level = 1;
  data->m_defaulStand = player.get("defaultStand", false);
  data->m_id = kDefaultCard;
  data->m_suitID = kDefaultSuit;
  readHeadName(player, *data);
  if (const auto mount = partOf(player, "mount")) readMount(*mount, *data);
  if (const auto card = partOf(player, "card")) readCard(*card, *data);
  const auto row = TableLoader::Instance()->GetEntry<ResCardStateList>(data->m_id);
  data->m_monsterID = row ? row->monsterID : SceneCardData::kDefaultMonsterID;
  return data;
}

std::optional<List<SceneActor*>> MapTools::CreatePlayerListByLua(const Ptr<ScriptTable>& players) {
  if (!players || LockStep::Current().stage != ENLockStepStage::None) return std::nullopt;
  List<SceneActor*> actors;
  players->each([&](const Value& key, const Value&) {
    const auto data = key.kind() == Value::Kind::Integer ? GetSceneCardData(partOf(*players, key)) : nullptr;
    if (!data) return;
    data->m_needHpBar = false;
    // Whoever is still there from an earlier list is made anew: else he would keep his place, body and mount.
    if (data->m_ID != CAccMgr::Instance()->RID) DestroySceneWhenLeave(data->m_ID);
    if (SceneActor* actor = GameActorMgrHelper::Instance()->CreatePlayer(data)) actors.add(actor);
  });
  return actors;
}

void MapTools::DestroySceneWhenLeave(int64_t actorSeq) {
  GameActorMgrHelper::Instance()->Destroy(actorSeq, /*isImmediate=*/true);
  SceneActorShowCtrlSys::Instance()->RemovePlayerActor(actorSeq);
}

void MapTools::UpdateMainPlayModel() {
  if (!CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY)) return;
  const auto& account = CAccMgr::Instance();
  SceneActor* hero = GameActorMgr::Instance()->GetHero();
  const auto place = copyOfBirthPoint();
  if (account->MainCard && hero && place)
    GameActorMgrHelper::Instance()->ChangeCardActorPrefabModel(hero, account->MainCard->id, place, account->Name,
                                                               /*isTeamCard=*/true);
}

void MapTools::InitPlayerInfoChangedNetWorkHandle() {
  CNetSys::RegisterMsgHandler(static_cast<int32_t>(CS_CMD::SC_LOGIC_CMD_VIEW_UPDATE_PUSH),
                              &MapTools::OnPlayerInfoChange, /*toLuaPB=*/false, /*toCSPB=*/true);
}

void MapTools::OnPlayerInfoChange(const Ptr<SCPackage>& push) {
  if (!CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY) || !push || !push->body) return;
  const auto& update = push->body->viewUpdatePush;
  if ((push->head && push->head->errno_ != 0) || !update || !update->view) return;
  const int64_t rid = update->view->rid;
  if (rid == CAccMgr::Instance()->RID || !playerOf(rid)) return;
  if (!update->view->card) return Log::error("SCActivityViewUpdate 的card字段为空，请服务器检查!");

  PlayerChange change{update->view};
  for (const int number : update->actions) {
    const auto action = static_cast<ViewUpdateAction>(number);
    const bool isEmojiOnly = action == ViewUpdateAction::EVIEW_UPDATE_MAIN_CARD_EMOJI && update->actions.count() == 1;
    (isEmojiOnly                                          ? change.emojiOnly
     : action == ViewUpdateAction::EVIW_UPDATE_MOUNT_RIDE ? change.ride
                                                          : change.card) = true;
  }

  const auto request = make<CSPackageBody>();
  request->getRoleInfoSimpleReq = make<CSProxyGetRoleInfoReq>();
  request->getRoleInfoSimpleReq->rids.add(rid);
  CNetSys::SendNetMsg(
      static_cast<int32_t>(CS_CMD::CS_PROXY_GET_ROLE_SIMPLE_INFO), request,
      [change](const Ptr<SCPackage>& reply) {
        if (reply->body && reply->body->getRoleInfoSimpleRsp) applyChange(change, *reply->body->getRoleInfoSimpleRsp);
      },
      [](const Ptr<SCPackage>&) { Log::error("ROLE_SIMPLE_INFO request FAILED!!"); }, /*canAbandon=*/true, nullptr);
}

}  // namespace brelm

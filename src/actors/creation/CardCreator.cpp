// The making of one card, and where it is born.
#include "actors/LockStepRoles.h"
#include "actors/creation/ActorCreators.h"
#include "actors/creation/CardCreateHelper.h"
#include "actors/creation/CreationSteps.h"
#include "actors/data/CCard.h"
#include "actors/data/MonsterData.h"
#include "actors/equipment/WeaponCreateParam.h"
#include "actors/kinds/CardActor.h"
#include "actors/presentation/model/ActorTransformCacher.h"
#include "battle/display/SceneActorShowCtrlSys.h"
#include "battle/teams/BattleContextMgr.h"
#include "core/events/EventSys.h"
#include "core/logging/FileLog.h"
#include "core/settings/LayerConstants.h"
#include "core/time/LockStep.h"
#include "engine/base/Random.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "lua/calls/Ask.h"
#include "lua/calls/CardCalls.h"
#include "lua/calls/PvpCalls.h"
#include "map/MapTools.h"
#include "schema/tables/battle_modes.h"
#include "schema/wire/battle.h"
#include "schema/wire/guild.h"
#include "schema/wire/shared_cards.h"
#include "sdk/account/CAccMgr.h"
#include "tables/TableLoader.h"

namespace brelm {
namespace {

void CreateCardInstanceEndCB(BaseSceneActor* actor) {
  const Ptr<SceneObject> model = actor ? actor->gameObject() : nullptr;
  if (!model) return;
  if (const auto body = LockStepRoles::IsHeroHere(actor)
                            ? ActorTransformCacher::GetTrans(model->transform(), "MeshRenderer")
                            : nullptr)
    body->object()->setLayer(LayerConstants::SafeArea());
  SceneActorShowCtrlSys::Instance()->CheckEnableCarryFXEffect(actor, model);
}

void takeIdentity(CardActor& card, const CreateCardParam& param) {
  card.m_uniqueID = param.m_SerialID;
  card.m_isMyCard = param.m_isTeamCard && !param.m_isStationCard;
  card.m_roleID = param.m_roleID;
  card.m_c1skillID = param.m_c1skillID;
  card.m_ufightTitle = param.m_ufightTitle;
  card.m_titleID = param.m_titleID;
  card.m_emoji = param.m_emoji;
  card.m_guildId = param.m_guildId;
  card.m_guildName = param.m_guildName;
  card.m_guildBadge = param.m_guildBadge;
  card.m_inviteRid = param.m_inviteRid;
}

void takeSide(CardActor& card, const CreateCardParam& param) {
  card.SetPointType(param.m_isStationCard ? param.m_pointType : PointType::PT_Player);
  if (param.m_isStationCard) return;
  if (param.m_isTeamCard || param.m_isTeamMate) {
    card.SetAttrCompCamp(CampType::GreenCamp);
  } else if (LockStep::IsOn()) {
    card.SetAttrCompCamp(CampType::RedCamp);
  }
  if (param.m_isTeamCard && GameActorMgrHelper::CheckIsHeroCard(card.m_SerialID))
    GameActorMgr::Instance()->SetHero(&card);
}

/// The crossbow cart of the sea battle is a part of the hero's ship.
void showShipsCrossbow() {
  const Ptr<SceneObject> ship = SceneObject::find("zhujuechuan");
  if (const Ptr<Transform> crossbow = ship ? ship->transform()->find("monster_nupao1") : nullptr)
    crossbow->object()->setActive(true);
}

void takeWeapon(CreateCardParam& param, const cardItem& info) {
  if ((param.m_isTeamCard || isOnMap(MapKind::FREE_PRACTICE)) && (info.weaponSkin > 0 || info.weapon >= 1)) {
    const WeaponCreateParam weapon = CSCallLua::WeaponSys_GetWeaponInfoBySeq(info.weapon);
    param.m_weaponLevel = weapon.m_level;
    param.m_weaponBasicID = weapon.m_weaponBasicId;
    param.m_weaponSkin = param.m_isTeamCard ? weapon.m_weaponSkinId : 0;
  } else if (info.weapon_info && info.weapon_info->weapon_id >= 1) {
    param.m_weaponLevel = info.weapon_info->level;
    param.m_weaponBasicID = info.weapon_info->weapon_id;
    param.m_weaponSkin = info.weaponSkin;
  } else if (info.m_cardData && info.m_cardData->m_weaponInfo) {
    param.m_weaponBasicID = info.m_cardData->m_weaponInfo->weapon_id;
  } else {
    param.m_superWeapon = 0;
  }
}

void takeOwner(CreateCardParam& param, const cardItem& info, const AreaDetailInfo& player) {
  param.m_rid = player.rid;
  param.m_name = CardCreateHelper::GetCardName(player.name, info.m_cardData);
  param.m_isTeamCard = GameActorMgrHelper::CheckIsHeroCard(player.rid);
  param.m_campType = param.m_isTeamCard ? CampType::GreenCamp : CampType::RedCamp;
  param.m_pvpCamp = CardCreateHelper::GetPvpCamp(player.rid);
  param.m_isTeamMate = CardCreateHelper::CheckIsTeamMate(param.m_pvpCamp);
  param.m_inviteRid = player.invite_rid;
  const Ptr<cardItem>& mainCard = CAccMgr::Instance()->MainCard;
  param.m_emoji = param.m_isTeamCard && mainCard && mainCard->id == info.id ? mainCard->emoji : info.emoji;
  param.m_ufightTitle = info.u_fight_title;
  if (const Ptr<RoleGuildItem>& guild = player.guild_info) {
    param.m_guildId = guild->gid;
    param.m_guildName = guild->guild_name;
    param.m_guildBadge = guild->badge;
  }
}

// ---- Born positions

constexpr int kUnitsPerMetre = 10000;

/// The yaw is taken only with `withYaw`; it is 0 when the text has none.
void readBornPos(CreateCardParam& param, const std::string& text, bool withYaw) {
  const std::vector<std::string> fields = splitText(text, ";");
  std::array<float, 4> numbers{};
  bool isSound = fields.size() >= 3;
  for (size_t i = 0; isSound && i < std::min<size_t>(fields.size(), withYaw ? 4 : 3); ++i) {
    int number = 0;
    isSound = parseNumber(fields[i], number) || (i == 3 && fields[i].empty());
    numbers[i] = static_cast<float>(number) * 0.0001f;
  }
  if (!isSound)
    return Log::error(concat("Role ", param.m_rid, " is born at the map's point: \"", text, "\" is no position"));
  param.m_position = {numbers[0], numbers[1], numbers[2]};
  if (withYaw) param.m_rotation = {0, numbers[3], 0};
}

/// Whole metres and degrees only, as on every other client.
void takeLibraryPos(CreateCardParam& param, int areaID, PvpCamp camp, bool withPosition) {
  ResAreaTransPosID area;
  area.id = areaID;
  area.index = 1;
  area.group = camp == PvpCamp::Red ? 1 : 2;
  const auto transfer = TableLoader::Instance()->GetEntry<ResAreaTransPosList>(area);
  ResPlayPosLibID place;
  place.id = transfer ? transfer->poslib : 0;
  place.idx = 1;
  const auto row = transfer ? TableLoader::Instance()->GetEntry<ResPlayPosLibList>(place) : nullptr;
  if (!row) return Log::error(concat("The tables have no born position for group ", area.group, " of area ", areaID));
  const auto whole = [](int value) { return static_cast<float>(value / kUnitsPerMetre); };
  if (withPosition) param.m_position = {whole(row->pos_x), whole(row->pos_y), whole(row->pos_z)};
  param.m_rotation = {0, whole(row->pos_r), 0};
}

}  // namespace

CardActor* GameActorMgrHelper::CreateCard(const Ptr<CreateCardParam>& param) { return CardCreator::CreateCard(param); }

CardActor* CardCreator::CreateCard(const Ptr<CreateCardParam>& param, bool isAssistCard) {
  if (!MonsterCreator::IsComplete(param->m_creatureData)) return nullptr;
  GameActorMgrHelper& helper = *GameActorMgrHelper::Instance();
  if (auto* known = static_cast<CardActor*>(helper.Reinitialize(ActorType::Player, param))) {
    known->isAssistCard = isAssistCard;
    return known;
  }

  auto* card = static_cast<CardActor*>(helper.FetchFromPool(ActorType::Player, *param, &CreateCardInstanceEndCB));
  card->isAssistCard = isAssistCard;
  takeIdentity(*card, *param);
  if (!helper.OnCreate(card, param)) return nullptr;
  takeSide(*card, *param);
  if (card->IsNuPao()) showShipsCrossbow();

  const bool isNeededNow = param->m_isTeamCard || !helper.EnableStreamLoading || LockStep::IsOn();
  if (isNeededNow || param->m_IsCreateModelAtFirst) card = showAtOnce(card, !isNeededNow);
  if (card) GameActorMgr::Instance()->actorViewSightContainer->AddPlayer(card);
  return card;
}

CardActor* CardCreator::InitCardActorByCardItem(const cardItem& info, const AreaDetailInfo& player,
                                                const Points& points, int idx, bool isAssistCard) {
  const bool isPeakedness = CacheLuaVariable::Shared().m_isPeakednessPVP;
  const bool useBot = info.aiNumber > 0 || (isPeakedness && idx != 0);
  const int modelID = CardCreateHelper::GetCardPrefabID(info, useBot);
  const auto data = info.m_cardData
                        ? make<MonsterData>(modelID, info.level, true, info.id, false,
                                            static_cast<CardTeamType>(info.m_teamType), info.m_cardData)
                        : make<MonsterData>(modelID, info, player.overall_attr ? &player.overall_attr->attrs : nullptr);
  if (!MonsterCreator::IsComplete(data)) return nullptr;
  if (isPeakedness) data->m_isCardCombo = idx == 0;

  const Ptr<CreateCardParam> param = newCardParam();
  param->m_creatureData = data;
  param->m_SerialID = player.rid != 0 && idx == 0 ? player.rid : GameActorMgr::Instance()->GetSerailID(modelID);
  param->m_PrefabID = static_cast<uint32_t>(modelID);
  param->m_cardID = info.id;
  param->m_c1skillID = info.c1;
  param->m_suitID = info.suit;
  param->m_LV = info.level;
  param->m_isRobot = useBot || isOnMap(MapKind::ARENA);
  setRole(*param, CardCreateHelper::GetCardRoleID(info.id));
  takeOwner(*param, info, player);
  param->CreateHotFixCreateModelParam(info.params);
  placeAt(*param, *GetPlayerMapItem(points, *param, player.role_idx, idx));
  SetPlayerSpecialBornPos(*param, player.pos);
  takeWeapon(*param, info);

  const LifePtr<CardActor> card = CreateCard(param, isAssistCard);
  if (card && idx != 0 && !isOnMap(MapKind::ARENA)) {
    card->NotifyOutSight();
    card->ActorEnter(false);
    card->SetPosition(CardCreateHelper::GetInactiveCardPos());
  }
  if (card) EventSys::AddEventNow(EEventType::TeamCardActorInstance, box(player.rid), card.get());
  if (card && LockStep::IsOn()) FileLog::Push("创建角色: rid ---> ", player.rid, " cardID -->", info.id);
  return card;
}

Ptr<ReqMapItem> CardCreator::GetPlayerMapItem(const Points& points, const CreateCardParam& param, int playerIndex,
                                              int idx) {
  // An arena has three points for each side.
  constexpr int kArenaSide = 3;
  const int count = points.count();
  if (count == 1) return points[0];
  if (isOnMap(MapKind::ARENA)) {
    const bool isOwn = GameActorMgrHelper::CheckIsHeroCard(param.m_rid);
    const int index = !isOwn ? std::min(idx + kArenaSide, count - 1) : idx < kArenaSide ? idx : count - 1 - kArenaSide;
    return points[index >= 0 && index < count ? index : 0];
  }
  if (isOnMap(MapKind::TEAMPVE_MJ, MapKind::GUILDBOSS)) return points[0];
  if (isOnMap(MapKind::MAINCITY)) {
    // So that players don't stand in each other.
    const auto point = make<ReqMapItem>(*points[Random::range(0, count)]);
    Vector3 offset;
    Random::insideUnitSphere(offset.x, offset.y, offset.z);
    point->m_position = make<ReqVector3>(vectorOf(point->m_position) + Vector3(offset.x, 0, offset.z));
    return point;
  }
  // All clients of a shared battle must put a player on the same point.
  if (LockStep::IsOn()) return points[std::max(playerIndex, 0) % count];
  return points[param.m_isTeamCard ? 0 : 1];
}

void CardCreator::SetPlayerSpecialBornPos(CreateCardParam& param, std::string posStr) {
  constexpr int kArea3v3 = 26;
  constexpr std::pair<MapKind, int> kAreas[] = {
      {MapKind::PVP1V1, 9}, {MapKind::PVP_PK1V1, 17}, {MapKind::NUMERICALPEAKEDNESS, 40}};

  if (posStr.empty() && MapTools::IsInGBK3V3ReadyArea()) {
    posStr = CSCallLua::GetGBKGameSelfBornPos();
  } else if (isOnMap(MapKind::NUMERICALPEAKEDNESS_READYAREA)) {
    posStr = CSCallLua::Ask<std::string()>("NumericalPeakednessBattleManger", "GetSelfReadyAreaBornPos", posStr);
  }

  if (!posStr.empty() && isOnMap(MapKind::WHEELWAR, MapKind::GUILD_GBK3v3, MapKind::NUMERICALPEAKEDNESS_READYAREA))
    return readBornPos(param, posStr, true);
  if (!posStr.empty() && isOnMap(MapKind::PVP3V3)) {
    readBornPos(param, posStr, false);
    return takeLibraryPos(param, kArea3v3, static_cast<PvpCamp>(BattleContextMgr::Instance()->GetPvpCamp(param.m_rid)),
                          false);
  }
  for (const auto& [kind, areaID] : kAreas) {
    if (isOnMap(kind)) return takeLibraryPos(param, areaID, param.m_pvpCamp, true);
  }
}

}  // namespace brelm

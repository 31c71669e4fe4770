// The cards by which players are seen outside of battles: the others, their statues, and the player's own.
#include "actors/creation/ActorCreators.h"
#include "actors/creation/CreationSteps.h"
#include "actors/data/CCard.h"
#include "actors/data/MonsterData.h"
#include "actors/data/SceneCardData.h"
#include "actors/equipment/WeaponCreateParam.h"
#include "actors/kinds/CardActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/model/ActorMainModelComponent.h"
#include "battle/display/SceneActorShowCtrlSys.h"
#include "core/events/EventSys.h"
#include "core/logging/FileLog.h"
#include "core/settings/ConstantsData.h"
#include "core/time/LockStep.h"
#include "engine/scene/SceneObject.h"
#include "lua/calls/CardCalls.h"
#include "lua/calls/PvpCalls.h"
#include "map/MapTools.h"
#include "resources/models/BaseModelLoader.h"
#include "schema/enums/CardTeamType.h"
#include "schema/tables/cards.h"
#include "schema/wire/guild.h"
#include "schema/wire/main_city.h"
#include "schema/wire/roles.h"
#include "schema/wire/shared_cards.h"
#include "schema/wire/shared_items.h"
#include "sdk/account/CAccMgr.h"
#include "tables/TableLoader.h"

namespace brelm {
namespace {

// The key under which ConstantsData holds the statues' scale, not the scale itself.
constexpr int kStatueScale = 2023013;

/// Never none: the id may be that of another player's card, which the scripts don't hold.
Ptr<CCard> cardToShow(int cardID) {
  const Ptr<CCard> card = CSCallLua::CardSys_GetCardByID(cardID);
  // A card whose state names monster 0 has no body to show, so it is treated like one the scripts
  // don't hold.
  if (card && card->m_cardState->monsterID != 0) return card;
  Ptr<ResCardState> row = TableLoader::Instance()->GetEntry<ResCardStateList>(cardID);
  if (!row) {
    Log::error(concat("Card ", cardID, " is unknown, and shown as monster ", SceneCardData::kDefaultMonsterID));
    row = make<ResCardState>();
    row->monsterID = SceneCardData::kDefaultMonsterID;
  }
  return make<CCard>(row);
}

/// With `ownCardID` the attributes are those that the scripts know for that card.
Ptr<CreateCardParam> paramToShow(const CCard& card, int ownCardID, const ReqMapItem& place) {
  const Ptr<CreateCardParam> param = newCardParam();
  const int monsterID = card.m_cardState->monsterID;
  param->m_PrefabID = static_cast<uint32_t>(monsterID);
  param->m_creatureData = make<MonsterData>(monsterID, card.m_level, true, ownCardID, false, CardTeamType::MainTeam);
  // Has to follow m_PrefabID, which setRole falls back on: with monster 5001 and role 0, the role
  // becomes 5001.
  setRole(*param, card.m_cardState->role_ID);
  placeAt(*param, place);
  return param;
}

void ChangeActorPrefabModelCreateCallBack(BaseSceneActor* actor) {
  // Passed to ChangeModel when a card changes its look, so the weapon and the carried effects are
  // brought in line with the new model. The actor must have a viewComponent.
  actor->viewComponent->ChangeWeapon();
  SceneActorShowCtrlSys::Instance()->CheckEnableCarryFXEffect(actor, actor->gameObject());
}

}  // namespace

// ---- Other players

CardActor* CardCreator::OnCreatePlayer(const SceneCardData& data) {
  // On the guild boss map everyone counts as a teammate, even those the scripts' team check turns
  // down.
  const bool isTeamMate = CSCallLua::BattleFieldSys_CheckIsTeam(data.m_ID) || isOnMap(MapKind::GUILDBOSS);
  // Red is given only to a stranger while lock step is on; in all other cases the player is green.
  const Ptr<CreateCardParam> param =
      newCardParam(LockStep::IsOn() && !isTeamMate ? CampType::RedCamp : CampType::GreenCamp);
  // The player's id serves as serial id too, and the events below carry the same id.
  param->m_SerialID = param->m_rid = data.m_ID;
  param->m_isTeamCard = GameActorMgrHelper::CheckIsHeroCard(data.m_ID);
  param->m_isTeamMate = isTeamMate;
  param->m_IsCreateModelAtFirst = LockStep::IsOn();
  param->m_position = data.m_pos;
  param->m_rotation = data.m_rotation;
  param->m_defaultStand = data.m_defaulStand;

  param->m_PrefabID = static_cast<uint32_t>(data.m_monsterID);
  param->m_cardID = data.m_id;
  param->m_suitID = data.m_suitID;
  param->m_mountID = data.m_mountID;
  param->m_mountGenes = data.m_rideMountGenes;
  param->m_weaponBasicID = data.m_weaponBasic;
  param->m_weaponLevel = data.m_weaponLevel;
  param->m_weaponSkin = data.m_weaponSkin;
  param->m_superWeapon = data.m_superWeapon;
  setRole(*param, data.m_roleID);

  param->m_name = data.m_name;
  param->m_LV = data.m_LV;
  param->m_guildId = data.m_guildID;
  param->m_guildName = data.m_guildName;
  param->m_guildBadge = data.m_guildBadge;
  param->m_positionID = data.m_positionID;
  param->m_titleID = data.m_titleID;
  param->m_ufightTitle = data.m_ufightTitle;
  param->m_emoji = data.m_emoji;
  param->m_isNeedHpBar = data.m_needHpBar;

  // The scene data is regrouped as a wire card, the form that this MonsterData constructor takes.
  cardItem card;
  card.id = data.m_id;
  card.level = data.m_level;
  card.attrs = data.m_attrs;
  card.buffs = data.m_birthBuffs;
  card.passive_skill = data.m_passiveSkills;
  // An empty set is passed as nullptr, which tells the constructor that there are no overall
  // attributes.
  const auto* overall = data.m_overallAttrs.empty() ? nullptr : &data.m_overallAttrs;
  param->m_creatureData = make<MonsterData>(data.m_monsterID, card, overall);
  // Comes after the fields are filled because the scripts receive the record itself. Their answer
  // may also replace the super weapon set above.
  param->CreateHotFixCreateModelParam(data.m_otherParams);

  // Handlers of the first event may destroy the actor. The LifePtr is therefore tested again
  // before the second event, and the caller may get nullptr even though a card was made.
  const LifePtr<CardActor> actor = CreateCard(param);
  FileLog::Push("OnCreatePlayer:", data.m_ID, data.m_name);
  if (actor) EventSys::AddEventNow(EEventType::TeamCardActorInstance, box(data.m_ID), actor.get());
  if (actor)
    EventSys::AddEventNow(EEventType::OnCreateTeamFightActors, box(data.m_ID),
                          toValue(List<SceneActor*>{actor.get()}).object());
  return actor;
}

CardActor* GameActorMgrHelper::CreatePlayer(const Ptr<SceneCardData>& data) {
  return CardCreator::OnCreatePlayer(*data);
}

CardActor* GameActorMgrHelper::CreateStatue(const Ptr<SceneCardData>& data) {
  CardActor* statue = CreatePlayer(data);
  if (!statue) return nullptr;
  // The card already exists by now, so a new scale in its record is not enough: the model is
  // scaled directly as well. Without a viewComponent only the record changes.
  const auto param = as<CreateCardParam>(statue->GetCreateActorParamData());
  param->m_scale = Vector3::one * ConstantsData::GetValue(kStatueScale);
  param->m_isStatues = true;
  if (statue->viewComponent) statue->viewComponent->m_mainModelComponent->SetLocalScale(param->m_scale);
  return statue;
}

void GameActorMgrHelper::ChangeCardInfo(const Ptr<ReqMapItem>& mapItem, const Ptr<ActivityViewNotify>& view,
                                        const Ptr<RoleInfoSimpleItem>& info, const Ptr<GuildRankItem>& guild) {
  if (!view || !view->card || !info) return Log::error("A player cannot be shown: the server has sent no card for him");
  const ViewCardItem& card = *view->card;
  // The 0 says that this is not a card of the local player, so no attributes are asked of the
  // scripts. The map item must exist.
  const Ptr<CreateCardParam> param = paramToShow(*cardToShow(card.id), 0, *mapItem);
  // Overrides the card controller that newCardParam has set.
  param->m_controllerType = ActorControllerType::NPC_CONTROLLER;
  param->m_SerialID = info->rid;
  param->m_name = info->name;
  param->m_LV = info->level;
  param->m_titleID = info->title;
  param->m_ufightTitle = info->u_fight_title;
  if (info->position) param->m_positionID = info->position->position;
  param->m_cardID = card.id;
  param->m_suitID = card.suit;
  param->m_emoji = card.emoji;
  param->m_weaponSkin = card.weapon_skin;
  if (card.weapon) {
    param->m_weaponBasicID = card.weapon->weapon_id;
    // The weapon's id comes from the view but its level from the main card; without the latter the
    // level stays 0.
    if (info->main_card && info->main_card->weapon) param->m_weaponLevel = info->main_card->weapon->level;
  }
  // Without a mount the id stays -1, which stands for none.
  if (info->mount) {
    param->m_mountID = info->mount->id;
    for (const Ptr<MountGene>& gene : info->mount->genes) param->m_mountGenes.add(gene->id);
  }
  if (guild) {
    param->m_guildName = guild->guild_name;
    param->m_guildBadge = guild->badge;
  }
  param->CreateHotFixCreateModelParam(card.params);
  CreateCard(param);
}

// ---- The local player

Ptr<CreateCardParam> GameActorMgrHelper::GenerateCreateCardParam(int cardID, const Ptr<ReqMapItem>& mapItem,
                                                                 const std::string& name, bool isTeamCard) {
  const Ptr<CCard> card = cardToShow(cardID);
  // The attributes go by the id of the card found, while m_cardID below keeps the id that was
  // asked for.
  const Ptr<CreateCardParam> param = paramToShow(*card, card->m_id(), *mapItem);
  // The account's id is the serial id whichever card is chosen, so the player keeps it when he
  // changes cards.
  param->m_SerialID = CAccMgr::Instance()->RID;
  param->m_cardID = cardID;
  param->m_isTeamCard = isTeamCard;
  param->m_name = name;
  param->m_suitID = card->m_suit;
  param->CreateHotFixCreateModelParam(card->m_otherParams);
  // 0 means that no weapon is worn, and the weapon fields then keep their zeros.
  if (card->m_wearWeapon != 0) {
    const WeaponCreateParam weapon = CSCallLua::WeaponSys_GetWeaponInfoBySeq(card->m_wearWeapon);
    param->m_weaponBasicID = weapon.m_weaponBasicId;
    param->m_weaponLevel = weapon.m_level;
    param->m_weaponSkin = weapon.m_weaponSkinId;
  }
  return param;
}

void GameActorMgrHelper::CreateMainCityCard(int cardID, const Ptr<ReqMapItem>& mapItem, const std::string& name,
                                            bool isTeamCard) {
  const Ptr<CreateCardParam> param = GenerateCreateCardParam(cardID, mapItem, name, isTeamCard);
  param->m_defaultStand = true;
  CreateCard(param);
}

// Tries to change the model of the living actor first, and replaces the whole actor only if that
// fails. Without an actor it simply creates the card at the map point.
void GameActorMgrHelper::ChangeCardActorPrefabModel(SceneActor* actor, int cardID, const Ptr<ReqMapItem>& mapItem,
                                                    const std::string& name, bool isTeamCard) {
  const Ptr<CreateCardParam> param = GenerateCreateCardParam(cardID, mapItem, name, isTeamCard);
  // The old look is better than none.
  if (!MonsterCreator::IsComplete(param->m_creatureData)) return;
  param->m_defaultStand = true;
  if (actor) {
    if (actor->moveComponent) {
      // Takes over where the actor is seen now, so that he changes on the spot and not back at the
      // map point. The record keeps this place for the replacement below too.
      param->m_position = actor->GetViewPosition();
      param->m_rotation = actor->GetViewEulerAngel();
    }
    for (const CreateCardModelHotFixParam& part : param->m_otherParamsCsharpData)
      actor->ModelLoader()->AddAppearance(part.id, part.resPath, part.placeNode);
    // The extra parts are handed to the loader before this call, so they are known when the new
    // model is put together. On success the actor lives on and nothing is created.
    if (actor->ChangeModel(&ChangeActorPrefabModelCreateCallBack, param)) return;

    GameActorMgr& actors = *GameActorMgr::Instance();
    // Has to be saved before the actor is destroyed, as the position is read from the controlled
    // actor.
    if (actors.GetHero() && MapTools::IsInMainCity()) actors.SetLastHeroMainCityPos(actors.GetControlActorViewPos());
    OnActorDestroy(actor);
    actors.ClearActor();
  }
  // Reached without an actor, or once the old one has been removed.
  CreateCard(param);
}

}  // namespace brelm

// What the scripts can reach of actors, their data and the registry.
#include "actors/ActorScripts.h"

#include "actors/GameActorMgr.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/creation/CreateActorParam.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/CardActor.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "core/systems/ByName.h"
#include "engine/base/TypeRegistry.h"
#include "engine/scene/SceneObject.h"
#include "schema/enums/PointType.h"
#include "schema/map/map_file.h"

namespace brelm {
namespace {

void registerCreatureData() {
  using Data = CreatureData;
  TypeBuilder<Data>("CreatureData")
      .readOnly("m_level", &Data::m_level)
      .readOnly("m_name", &Data::m_name)
      .readOnly("m_fight", &Data::m_fight)
      .property("m_maxBlockValue", &Data::m_maxBlockValue)
      .property("m_blockValue", &Data::m_blockValue)
      .property("m_maxPABodyValue", &Data::m_maxPABodyValue)
      .property("m_absoluteMaxHp", &Data::m_absoluteMaxHp)
      .property("m_absoluteHp", &Data::m_absoluteHp)
      .property("m_currentHP", &Data::m_currentHP, &Data::SetCurrentHP)
      .property("m_shieldValue", &Data::m_shieldValue, &Data::SetShieldValue)
      .property("m_maxHP", &Data::m_maxHP, &Data::SetMaxHP)
      .property("m_physicalAttack", &Data::m_physicalAttack, &Data::SetPhysicalAttack)
      .property("m_currentPeerless", &Data::m_currentPeerless, &Data::SetCurrentPeerless);
  TypeBuilder<MonsterData>("MonsterData")
      .base<Data>()
      .field("m_ID", &MonsterData::m_ID)
      .field("m_quality", &MonsterData::m_quality)
      .field("m_type", &MonsterData::m_type)
      .field("m_team", &MonsterData::m_team)
      .field("m_head", &MonsterData::m_head)
      .field("m_weaponID", &MonsterData::m_weaponID)
      .field("m_miniMapGroup", &MonsterData::m_miniMapGroup);
}

void registerCreateParams() {
  TypeBuilder<CreateActorParam>("CreateActorParam");
  TypeBuilder<CreateMonsterParam>("CreateMonsterParam").base<CreateActorParam>();
  TypeBuilder<CreateCardParam>("CreateCardParam")
      .base<CreateActorParam>()
      .field("m_PrefabID", &CreateCardParam::m_PrefabID)
      .field("m_rid", &CreateCardParam::m_rid)
      .field("m_isTeamCard", &CreateCardParam::m_isTeamCard)
      .field("m_isTeamMate", &CreateCardParam::m_isTeamMate)
      .field("m_cardID", &CreateCardParam::m_cardID)
      .field("m_guildId", &CreateCardParam::m_guildId)
      .field("m_LV", &CreateCardParam::m_LV)
      .field("m_suitID", &CreateCardParam::m_suitID);
}

void registerActorClasses() {
  TypeBuilder<BaseSceneActor>("BaseSceneActor")
      .method("GetPosition", &BaseSceneActor::GetPosition)
      .method("GetCreatureData", &BaseSceneActor::GetCreatureData)
      .method("GetMonsterData", &BaseSceneActor::GetMonsterData)
      .method("GetViewEulerAngelY", &BaseSceneActor::GetViewEulerAngelY)
      .method("SetAcotrForceHide", &BaseSceneActor::SetAcotrForceHide)
      .readOnly("name", &BaseSceneActor::name)
      .readOnly("guildBadge", &BaseSceneActor::guildBadge)
      .property("m_isHero", &BaseSceneActor::m_isHero)
      .property("IsInSight", &BaseSceneActor::IsInSight)
      .field("m_reqMapItem", &BaseSceneActor::m_reqMapItem)
      .field("m_isEnemy", &BaseSceneActor::m_isEnemy)
      .field("m_SerialID", &BaseSceneActor::m_SerialID)
      .field("m_isMyCard", &BaseSceneActor::m_isMyCard)
      .field("m_isPendant", &BaseSceneActor::m_isPendant)
      .field("moveComponent", &BaseSceneActor::moveComponent);
  TypeBuilder<SceneActor>("SceneActor")
      .base<BaseSceneActor>()
      .method("GetVehicleEulerAngleY", &SceneActor::GetVehicleEulerAngleY)
      .method("CheckNeedDamagePopup", &SceneActor::CheckNeedDamagePopup)
      .property("IsVehicle", &SceneActor::IsVehicle)
      .property("GameObject", &SceneActor::GameObject)
      .readOnly("StateType", &SceneActor::StateType)
      .property("pointType", &SceneActor::pointType)
      .property("attrCompCamp", &SceneActor::attrCompCamp)
      .field("buffComponent", &SceneActor::buffComponent)
      .field("m_bornPosition", &SceneActor::m_bornPosition);
  TypeBuilder<CardActor>("CardActor")
      .base<SceneActor>()
      .property("Rid", &CardActor::Rid)
      .readOnly("m_guildBadge", &CardActor::m_guildBadge)
      .readOnly("m_guildName", &CardActor::m_guildName)
      .readOnly("m_guildId", &CardActor::m_guildId)
      .field("m_cardID", &CardActor::m_cardID)
      .field("m_c1skillID", &CardActor::m_c1skillID);
}

void registerRegistry() {
  using Mgr = GameActorMgr;
  using OfActor = const Mgr::Actors& (Mgr::*)(const SceneActor*) const;
  using OfCamp = const Mgr::Actors& (Mgr::*)(CampType) const;
  registerService<Mgr, TCoreSystem>("GameActorMgr")
      .method("GetActorByID", &Mgr::GetActorByID)
      .method("GetLockStepActorByUniqueID", &Mgr::GetLockStepActorByUniqueID)
      .method("GetActorByType", &Mgr::GetActorByType)
      .method("GetActorByViewType", &Mgr::GetActorByViewType)
      .method("GetActorByActorViewType", &Mgr::GetActorByViewType)
      .method("GetSceneActorsByViewType", &Mgr::GetSceneActorsByViewType)
      .method("GetHero", &Mgr::GetHero)
      .method("GetHeroPlayer", &Mgr::GetHeroPlayer)
      .method("GetControlActorViewPos", &Mgr::GetControlActorViewPos)
      .method("GetWarHeroAvgHp", &Mgr::GetWarHeroAvgHp)
      .method("GetFriends", static_cast<OfActor>(&Mgr::GetFriends))
      .method("GetFriends", static_cast<OfCamp>(&Mgr::GetFriends))
      .method("GetEnemys", static_cast<OfActor>(&Mgr::GetEnemys))
      .method("GetEnemys", static_cast<OfCamp>(&Mgr::GetEnemys))
      .method("GetAssistNPC", &Mgr::GetAssistNPC)
      .method("GetActorsByMonsterID", &Mgr::GetActorsByMonsterID)
      .method("GetEnemysByMonsterID", &Mgr::GetEnemysByMonsterID)
      .method("SearchActorNum", &Mgr::SearchActorNum)
      .method("GetSerailID", &Mgr::GetSerailID)
      .method("ClearSerialIDList", &Mgr::ClearSerialIDList)
      .method("SetScenePolicy", static_cast<void (Mgr::*)(int, bool)>(&Mgr::SetScenePolicy))
      .method("SetScenePolicy", static_cast<void (Mgr::*)(float)>(&Mgr::SetScenePolicy))
      .method("ClearAll", &Mgr::ClearAll)
      .field("EnableAI", &Mgr::EnableAI)
      .field("m_hasLastHeroMainCityPos", &Mgr::m_hasLastHeroMainCityPos)
      .property("m_lastHeroMainCityPos", &Mgr::m_lastHeroMainCityPos, &Mgr::SetLastHeroMainCityPos)
      .property("m_fActorTime", &Mgr::ActorTime);
}

}  // namespace

void registerActorsForScripts() {
  registerEnum<EnumActorViewType>("EnumActorViewType",
                                  {"Boss", "Elite", "Friend", "Effect", "Drop", "Monster", "Collection", "NUM"});
  registerEnum<CampType>("CampType",
                         {"RedCamp", "BlueCamp", "GreenCamp", "BlackCamp", "WhiteCamp", "DragonCamp", "Num"});
  registerCreatureData();
  registerCreateParams();
  registerActorClasses();
  registerRegistry();
}

}  // namespace brelm

#include "map/MapTools.h"

#include "actors/GameActorMgr.h"
#include "actors/GameActorMgrHelper.h"
#include "actors/SceneActor.h"
#include "actors/data/CCard.h"
#include "battle/BaseSceneComponent.h"
#include "battle/statistics/CFightInfoSys.h"
#include "battle/triggers/kinds/staging/ScenePlayAnimTrigger.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "core/events/EventSys.h"
#include "core/settings/LayerConstants.h"
#include "core/tools/BrelmTools/Scene.h"
#include "core/tools/PublicTool.h"
#include "engine/animation/Animator.h"
#include "engine/base/SharedLogic.h"
#include "engine/base/TypeRegistry.h"
#include "engine/effects/ParticleSystem.h"
#include "engine/render/Camera.h"
#include "engine/ui/touch/UiCamera.h"
#include "lua/CacheLuaVariable.h"
#include "lua/calls/MapCalls.h"
#include "lua/calls/PvpCalls.h"
#include "map/MapDatas.h"
#include "resources/LoadingSys.h"
#include "schema/enums/EGameStateType.h"
#include "schema/tables/maps.h"
#include "sdk/LoginSys.h"
#include "tables/TableLoader.h"
#include "ui/BrelmUITools.h"
#include "view/audio/AudioSys.h"
#include "view/camera/effects/CameraEffect.h"
#include "view/camera/follow/FollowCamera.h"
#include "view/camera/shots/MoveCameraEvent.h"
#include "view/shadows/ShadowQualityController.h"

namespace brelm {

namespace {

void changeGameState(EGameStateType state, const std::string& mapName) {
  EventSys::AddEventNow(EEventType::ChangeGameState, box(state), box(mapName));
}

SceneActor* theHero() { return GameActorMgr::Instance()->GetHero(); }

}  // namespace

// ---- The current map

bool MapTools::Is(const std::string& predicate) { return CSCallLua::GetIsCurrentMapType(predicate); }

bool MapTools::IsInGBK3V3ReadyArea() {
  return CacheLuaVariable::GetMapTypeState(MapKind::GUILD_GBK3v3) && CacheLuaVariable::Shared().m_isStateSync;
}

bool MapTools::CheckIsUnknowMapType() {
  return CacheLuaVariable::Shared().m_currentMapType == CacheLuaVariable::GetEnPworldMapType("UNKNOW");
}

bool MapTools::GetIsInSaftyArea() { return CSCallLua::GetIsInSaftyArea(); }
bool MapTools::isStateSync() { return CSCallLua::GetIsStateSyncArea(); }
int MapTools::GetCurrentMapId() { return CSCallLua::GetCurrentMapId(); }
int MapTools::GetCurrentMapType() { return CSCallLua::GetCurrentMapType(); }
int MapTools::GetCurrentGamePlayID() { return CSCallLua::GetCurrentGamePlayID(); }
int MapTools::GetPassType() { return CSCallLua::GetPassType(); }

Ptr<ResMapType> MapTools::GetResMapTypeCfg() {
  return TableLoader::Instance()->GetEntry<ResMapTypeList>(CacheLuaVariable::Shared().m_currentMapId);
}

int MapTools::GetIntMapPropValueByFucName(const std::string& function) {
  return CSCallLua::GetIntMapPropValueByFucName(function);
}

bool MapTools::GetBoolenMapPropValueByFucName(const std::string& function) {
  return CSCallLua::GetBoolenMapPropValueByFucName(function);
}

Ptr<BaseSceneComponent> MapTools::GetSceneComponent(std::type_index type) {
  const auto registered = TypeRegistry::find(type);
  if (!registered) throw KeyMissing(concat("scripts do not know the scene component ", PublicTool::GetName(type)));
  return CSCallLua::GetSceneComponent(toValue(registered).object());
}

// ---- Entering

void MapTools::GoToCurrMainCity() { CSCallLua::GoToCurrMainCity(); }

void MapTools::PrepareEnterSingleDungeonMap(bool isAgain, const std::string& mapName) {
  constexpr float kFakeLoadingSeconds = 0.5f;
  if (!EventSys::InstanceIfExists()) return;
  if (!isAgain) return changeGameState(EGameStateType::GameState, mapName);
  GameActorMgr::Instance()->ClearAll(true);
  MoveCameraEvent::UnLoadYunJingTouPrefab();
  MapDatas::Instance()->Reset();
  EventSys::AddEventNow(EEventType::LevelAgain, box(true));
  LoadingSys::Instance()->StartFakeLoading(kFakeLoadingSeconds, nullptr);
}

void MapTools::PrepareEnterChanllengeMap(const std::string& mapName) {
  ResetFightInfo();
  changeGameState(EGameStateType::GameState, mapName);
}

void MapTools::PrepareEnterArenaMap(const std::string& mapName) {
  Shared().enemyTeamCards = CSCallLua::ArenaSys_GetEnemyCardTeam().value_or(List<Ptr<CCard>>());
  changeGameState(EGameStateType::GameState, mapName);
}

void MapTools::EventsWhenPrepareEnterMainCity(const std::string& mapName) {
  LoginSys::Instance()->OutLogin();
  changeGameState(EGameStateType::MainCityState, mapName);
}

Ptr<CCard> MapTools::GetEnemyCCardByID(int cardID) {
  for (const auto& card : Shared().enemyTeamCards) {
    if (card && card->m_id() == cardID) return card;
  }
  return nullptr;
}

void MapTools::ResetFightInfo() { CFightInfoSys::Instance()->resetFinishLevelData(); }

void MapTools::SetFightType(int type) { CFightInfoSys::Instance()->setFightType(static_cast<FightType>(type)); }

void MapTools::SetMapEnableStreamLoading(bool enable) { GameActorMgrHelper::Instance()->EnableStreamLoading = enable; }

void MapTools::InitGameActorComponent() {
  SetMapEnableStreamLoading(false);
  if (SceneActor* hero = theHero()) hero->HandleClearRage();
}

void MapTools::SendMapChangeEvents() {
  if (SceneActor* hero = theHero()) hero->HandleMapChange();
}

// ---- Camera and scene

void MapTools::InitCamera() {
  Ptr<SceneObject> root = SceneObject::find(MAIN_CAMERA_ROOT);
  if (!root) {
    root = Shared().m_tempMainCameraGB = SceneObject::create(MAIN_CAMERA_ROOT);
    const auto eye = SceneObject::create("Main Camera", root->transform());
    eye->setTag("MainCamera");
    eye->addComponent<Camera>();
  }
  BrelmTools::GetOrAddComponent<FollowCamera>(root)->Init();
  BrelmTools::GetOrAddComponent<CameraEffect>(root)->Init();

  const Ptr<Camera>& camera = FollowCamera::Shared().m_Camera;
  if (!camera) return;
  const auto touches = BrelmTools::GetOrAddComponent<UiCamera>(camera->object());
  touches->kind = UiCamera::Kind::World;
  touches->receiverMask = Layers::mask({"Player", "Enemy", "UI", "OnlineEnemy", "SkillCaster", "Pet", "Building"});
}

void MapTools::InitSceneCamera() { EventSys::AddEventNow(EEventType::EnableFollowCamera, box(true)); }

void MapTools::RemoveTempMainCameraGB() { destroy(std::exchange(Shared().m_tempMainCameraGB, nullptr)); }

void MapTools::HideScene(bool isHide) {
  const Ptr<Camera>& camera = FollowCamera::Shared().m_Camera;
  if (!camera) return;
  const uint32_t scenery = Layers::mask({"Building", "Door", "Ground", "Default"});
  camera->cullingMask = isHide ? camera->cullingMask & ~scenery : camera->cullingMask | scenery;
}

void MapTools::InitShadowRenderComponent() {
  BrelmTools::GetOrAddComponent<ShadowQualityController>(SceneObject::find("ShadowRenderCameraSetup"));
}

void MapTools::ResetGate() {
  for (const auto& animator : std::exchange(ScenePlayAnimTrigger::Shared().m_playedAnimators, {})) {
    if (!animator) continue;
    animator->setEnabled(true);
    animator->play("idle");
  }
}

void MapTools::SetParticleState(const Ptr<Transform>& trans, bool isShow) {
  BrelmTools::SetActive(BrelmUITools::GetTrans(trans, "Particle"), isShow);
}

void MapTools::SetParticleSystemLoop(const Ptr<Transform>& trans, bool isLoop) {
  if (const auto particles = trans ? trans->object()->component<ParticleSystem>() : nullptr) particles->loop = isLoop;
}

void MapTools::ShowArrowToMonster(SceneActor* target) {
  const SharedLogic::ForTheView onlySeen;
  if (SceneActor* hero = theHero())
    hero->HandleArrowEvent(/*destroyArrow=*/false, PointType::PT_Monster, Vector3::zero, target);
}

void MapTools::DestroyArrow() {
  const SharedLogic::ForTheView onlySeen;
  if (SceneActor* hero = theHero())
    hero->HandleArrowEvent(/*destroyArrow=*/true, PointType::PT_Monster, Vector3::zero, nullptr);
}

void MapTools::ClearAllBuff() {
  if (SceneActor* hero = theHero(); hero && hero->buffComponent) hero->buffComponent->ClearAllBuff();
}

// ---- Leaving

void MapTools::LeaveMap() {
  ClearAllBuff();
  ScenePlayAnimTrigger::Shared().m_playedAnimators.clear();
  AudioSys::Instance()->ResetGroupsVolume();
  AudioSys::Instance()->ClearPlayingMusic();
}

void MapTools::BeforeUnLoadScene() { CSCallLua::BeforeUnLoadScene(); }

void MapTools::LeaveScene() {
  CSCallLua::LeaveScene();
  EventSys::AddEventNow(EEventType::LeaveScene);
  MapDatas::Instance()->LeaveScene();
}

}  // namespace brelm

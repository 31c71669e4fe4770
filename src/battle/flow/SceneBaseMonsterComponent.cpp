/*
 * Groups the map's points into stages sorted by pass and batch, and runs the common steps of a
 * battle around them: entry, camera, monster draws and leaving. PreEnter builds m_stateList, and
 * the lookups by state depend on it until Leave clears it. The current state is one object that
 * changes in place, so its holders see each move. A draw writes new monster ids into the map's own
 * points, while the stage keeps the ids as loaded, which lets the same stage be drawn again.
 */
#include "battle/flow/SceneBaseMonsterComponent.h"
#include <random>
#include "battle/Fight.h"
#include "battle/statistics/CFightInfoSys.h"
#include "battle/triggers/SceneTriggerComponent.h"
#include "core/time/TimeScaleSys.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/base/Random.h"
#include "engine/render/lights/SkyBox.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "map/MapDatas.h"
#include "map/MapPoint.h"
#include "map/MapTools.h"
#include "math/random/RandomMgr.h"
#include "schema/tables/battle_modes.h"
#include "schema/tables/maps.h"
#include "schema/tables/monsters.h"
#include "tables/TableHelper.h"
#include "tables/TableLoader.h"
#include "view/camera/effects/CameraEffect.h"
#include "view/camera/follow/FightCameraPara.h"
#include "view/camera/follow/FollowCamera.h"

namespace brelm {

namespace {

/// The monsters that a library's rows offer, for each quality that is drawn.
using MonsterCandidates = OrderedMap<int, List<int>>;

// Starts with an empty list for each of the three qualities, so a lookup can tell "no candidates
// left" (empty list) from "quality that is not drawn" (null). An id that several rows name is
// added several times, which makes a random draw of it likelier.
MonsterCandidates candidatesOf(const List<int>& rowIDs) {
  MonsterCandidates candidates{{1, {}}, {Constants::ELITE_MIN_QULITY, {}}, {Constants::BOSS_MIN_QUALITY, {}}};
  for (const int rowID : rowIDs) {
    const auto row = TableLoader::Instance()->GetEntry<ResBOSSrandomList>(rowID);
    if (!row) continue;
    for (const int id : row->BOSSID) {
      const auto monster = TableHelper::GetResMonster(id);
      // Unknown monsters and those of any other quality are passed over here.
      if (List<int>* same = monster ? candidates.get(monster->quality) : nullptr) same->add(id);
    }
  }
  return candidates;
}

/// False when a library that is not random has run out.
bool drawMonster(ReqMapItem& item, List<int>& candidates, bool isInOrder) {
  // With nothing to draw, an ordered library marks the point with -1 and has it dropped; otherwise
  // the point keeps the id it has and stays in the result.
  if (candidates.empty()) {
    if (isInOrder) item.m_id = -1;
    return !isInOrder;
  }
  if (isInOrder) {
    item.m_id = candidates.front();
    // Taking the front entry out hands the ids on in list order, each entry once: with 7 and 9
    // listed, the first point gets 7, the second 9, and a third runs out.
    candidates.removeAt(0);
  } else if (Fight::IsLockStep()) {
    // All clients must meet the same monster.
    item.m_id = candidates[RandomMgr::Instance()->GetRandom(0, candidates.count(), true)];
  } else {
    std::minstd_rand generator(static_cast<uint32_t>(SceneBaseMonsterComponent::GetRandomSeed()));
    // The bounds of uniform_int_distribution are inclusive, hence count - 1. The list is not empty
    // here, so the range is valid.
    item.m_id = candidates[std::uniform_int_distribution(0, candidates.count() - 1)(generator)];
  }
  return true;
}

// Takes the first shared material of the object found by name. If any link of the chain is absent,
// the skybox keeps the material it has.
void showSkyOfScene(const Ptr<SceneObject>& camera) {
  const auto skybox = camera->componentInChildren<SkyBox>();
  const auto sky = skybox ? SceneObject::find("SKYbox") : nullptr;
  const auto renderer = sky ? sky->component<MeshRenderer>() : nullptr;
  if (renderer && !renderer->sharedMaterials().empty()) skybox->material = renderer->sharedMaterials()[0];
}

}  // namespace

void SceneBaseMonsterComponent::PreEnter() {
  InitMapData();
  MapDatas::Instance()->InitReqMapItem();
  // A fight type that was chosen before the entry is kept; just an unset one gets this default.
  if (Fight::Type() == FightType::TYPE_None) CFightInfoSys::Instance()->setFightType(FightType::TYPE_Fuben);
}

void SceneBaseMonsterComponent::Enter() {
  EventSys::AddEventNow(EEventType::PlayerInSceneOver);
  InSceneOver();
  // Calling through a pointer to a virtual method still dispatches, so a mode that overrides
  // HandlePlayerFall receives the event in its own version.
  EventSys::AddHandler(EEventType::PlayerFallDown, bind(this, &SceneBaseMonsterComponent::HandlePlayerFall));
}

void SceneBaseMonsterComponent::Leave() {
  // With the stages gone, MapItemsAtState throws for any state and ArrowTarget answers none until
  // InitMapData runs again.
  m_stateList.clear();
  Fight::SetLevel(ELevelStateType::Level_InsceneAnim);
  TimeScaleSys::PublicSetTimeScale({.m_scaleType = TimeScaleType::GameState, .m_tsTypeState = TSTypeState::Set});
  SetState(1, 1);
  EventSys::RemoveHander(this);
}

void SceneBaseMonsterComponent::Release() { EventSys::RemoveHander(this); }

void SceneBaseMonsterComponent::UpdateLoadingProgress(float maxValue, float addValue) {
  // The limit is tested before the addition, so one step can pass it: 0.75 with a limit of 0.8 and
  // a step of 0.25 becomes 1.
  if (m_loadProgress < maxValue) m_loadProgress += addValue;
}

Ptr<ReqMap> SceneBaseMonsterComponent::m_reqmap() const { return MapDatas::Instance()->GetCurrentReqMap(); }

// ---- States

void SceneBaseMonsterComponent::InitMapData() {
  m_stateList.clear();
  const Ptr<ReqMap> map = m_reqmap();
  if (!map) return;
  for (const Ptr<ReqMapItem>& item : map->m_mapItemList) {
    // Points with a negative pass or batch belong to no state and stay out of the stages.
    if (item->m_pass < 0 || item->m_batch < 0) continue;
    const int index = IndexOfState({item->m_pass, item->m_batch});
    Stage& stage =
        index >= 0 ? m_stateList[index] : m_stateList.emplace_back(Stage{item->m_pass, item->m_batch, {}, {}});
    stage.items.add(item);
    // Added in step with items: GetRandomBossItems relies on index i meaning the same point in
    // both lists.
    stage.fileIds.add(item->m_id);
  }
  m_stateList.sort(
      [](const Stage& a, const Stage& b) { return GamePassState(a.pass, a.batch) < GamePassState(b.pass, b.batch); });
}

int SceneBaseMonsterComponent::IndexOfState(const GamePassState& state) const {
  for (int i = 0; i < m_stateList.count(); ++i) {
    if (m_stateList[i].pass == state.pass && m_stateList[i].batch == state.batch) return i;
  }
  return -1;
}

void SceneBaseMonsterComponent::SetState(int pass, int batch) { m_state->Copy({pass, batch}); }

void SceneBaseMonsterComponent::NextState() {
  if (const auto& triggers = Fight::Map().m_triggerComponent) triggers->HandleTriggerLog();
}

// The qualified name switches off virtual dispatch: a mode that overrides only NextState does not
// get its override run from here.
void SceneBaseMonsterComponent::NextPass() { SceneBaseMonsterComponent::NextState(); }

const SceneBaseMonsterComponent::MapItems& SceneBaseMonsterComponent::MapItemsAtState(
    const Ptr<GamePassState>& state) const {
  const int index = IndexOfState(*state);
  if (index < 0) throw KeyMissing(concat("the map has no pass ", state->pass, ", batch ", state->batch));
  return m_stateList[index].items;
}

Ptr<ReqMapItem> SceneBaseMonsterComponent::ArrowTarget() const {
  using enum PointType;
  // Tested first because MapItemsAtState throws for a state that the map lacks.
  if (IndexOfState(*m_state) < 0) return nullptr;
  Ptr<ReqMapItem> way;
  for (const Ptr<ReqMapItem>& item : MapItemsAtState(m_state)) {
    const PointType type = typeOf(*item);
    // A monster ends the search at once, whereas doors and colliders overwrite each other, which
    // is why the last one remains.
    if (type == PT_Monster) return item;
    if (type == PT_Door || type == PT_NPCPassDoor || type == SceneTriggerCollider) way = item;
  }
  return way;
}

// ---- Monsters drawn from libraries

SceneBaseMonsterComponent::MapItems SceneBaseMonsterComponent::GetRandomBossItems(const Ptr<GamePassState>& state) {
  const MapItems& items = MapItemsAtState(state);
  const MapItems* libraries = MapDatas::Instance()->GetMapItemListOfType(PointType::PT_MonsterLib);
  // A map without any monster library gets its points back unfiltered and unchanged.
  if (!libraries || libraries->empty()) return items;

  const auto library = std::ranges::find_if(
      *libraries, [&](const auto& point) { return point->m_pass == state->pass && point->m_batch == state->batch; });
  const bool hasLibrary = library != libraries->end();
  const bool isInOrder = hasLibrary && (*library)->m_IsNotRandom;
  // An ordered library draws from the rows set through SetBossRandomIDlist, a random one from its
  // own rows. A state without a library gets empty candidates, so its monster points keep their
  // ids.
  MonsterCandidates candidates = candidatesOf(isInOrder    ? m_bossRandomIDlist
                                              : hasLibrary ? List<int>((*library)->m_monsterLibs)
                                                           : List<int>());
  // Quality is judged by the loaded ids, because an earlier draw may have replaced a point's id or
  // set it to -1. The index is valid: MapItemsAtState above would have thrown otherwise.
  const List<int>& fileIds = m_stateList[IndexOfState(*state)].fileIds;
  MapItems result;
  for (int i = 0; i < items.count(); ++i) {
    const auto monster = TableHelper::GetResMonster(fileIds[i]);
    if (!monster) continue;
    List<int>* sameQuality = candidates.get(monster->quality);
    // A monster whose quality is not among the drawn ones stays as it is and is still returned.
    if (!sameQuality || drawMonster(*items[i], *sameQuality, isInOrder)) result.add(items[i]);
  }
  return result;
}

int32_t SceneBaseMonsterComponent::GetRandomSeed() { return Random::range(0, INT32_MAX); }

// ---- Steps of the modes

void SceneBaseMonsterComponent::InSceneOver() {
  // These two map kinds go straight to the normal level instead of the monsters' standby.
  const bool fightsAtOnce = isOnMap(MapKind::BATTLEPVP, MapKind::GUILD_GBK3v3);
  Fight::SetLevel(fightsAtOnce ? ELevelStateType::Level_Normal : ELevelStateType::Level_MonsterStandBy);
  EventSys::AddEventNow(EEventType::UI_Msg_PlayInsceneAnim, box(true));
  EventSys::AddEventNow(EEventType::UI_Msg_ShowPlayUIWindow, box(true));
  if (const auto row = TableLoader::Instance()->GetEntry<ResMapList>(Fight::Map().m_currentMapTableId))
    EventSys::AddEvent(EEventType::UI_Msg_LevelLimitTime, box(static_cast<float>(row->timelimit)), box(0));
  EventSys::AddEventNow(EEventType::UI_Msg_LevelLimitTimePause, box(false));
}

void SceneBaseMonsterComponent::HandlePlayerFall(EventArg actor, EventArg) {
  const auto* fallen = argAs<BaseSceneActor>(actor);
  if (fallen && fallen->m_isHero()) Fight::SetLevel(ELevelStateType::Level_PlayerDie);
}

void SceneBaseMonsterComponent::InitGameData() {
  Fight::SetLevel(ELevelStateType::Level_InsceneAnim);
  Fight::Actors().PreLoadInit();
}

void SceneBaseMonsterComponent::InitGameScene() {
  InitCamera();
  SetState(1, 1);
  if (Fight::IsLockStep()) return;
  // The assisting NPC is created in the callback, so its creation is tied to InitCardActorTeam
  // calling back.
  Fight::Creator().InitCardActorTeam(Fight::Map().m_currentTeamType, false, [] { Fight::Creator().InitAssistNPC(); });
}

void SceneBaseMonsterComponent::InitCamera() {
  if (const auto camera = SceneObject::find(MapTools::MAIN_CAMERA_ROOT)) {
    BrelmTools::GetOrAddComponent<FollowCamera>(camera)->Init();
    BrelmTools::GetOrAddComponent<CameraEffect>(camera)->Init();
    showSkyOfScene(camera);
  }
  // Comes after the components are in place, since the fight camera settings are written to the
  // FollowCamera that the block above adds.
  SetFightCamera();
}

void SceneBaseMonsterComponent::SetFightCamera() {
  const MapItems* points = MapDatas::Instance()->GetMapItemListOfType(PointType::PT_PVPCamera);
  const auto camera = points ? SceneObject::find(MapTools::MAIN_CAMERA_ROOT) : nullptr;
  if (!camera) return;
  for (const Ptr<ReqMapItem>& point : *points) SetFightCameraData(point, camera->component<FollowCamera>());
}

void SceneBaseMonsterComponent::SetFightCameraData(const Ptr<ReqMapItem>& item, const Ptr<FollowCamera>& camera) {
  if (!camera) return;
  camera->SetFixCamera(item->m_isFixPosCamera);
  camera->SetFightCameraParamData(make<FightCameraPara>(*item));
}

}  // namespace brelm

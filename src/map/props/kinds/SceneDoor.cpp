/*
 * Carries a door from loading to the walk through it. OnEnable makes it solid and blocks its
 * cells; OpenDoor turns the collider into a trigger; a card's contact then leads to LevelDoor,
 * which shuts the door and tells the battle, while ClearDoor removes the obstacle for some kinds.
 * The kind, read from the map item, picks the asset and most branches. Collider, visible parts and
 * blocked cells have to agree, so the cells are updated after the others. The asset's tag and
 * fences are put back when the instance is released.
 */
#include "map/props/kinds/SceneDoor.h"

#include "actors/GameActorMgr.h"
#include "actors/LockStepRoles.h"
#include "actors/kinds/CardActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "ai/ActorBehaviorTools.h"
#include "battle/GamePassState.h"
#include "core/events/EventSys.h"
#include "core/settings/LayerConstants.h"
#include "core/time/LockStep.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/animation/Animator.h"
#include "engine/effects/ParticleSystem.h"
#include "engine/navigation/NavigationObstacle.h"
#include "engine/physics/BoxCollider.h"
#include "map/MapDatas.h"
#include "map/MapPoint.h"
#include "map/collision/MapCollision.h"
#include "map/props/ScenePropTrigger.h"
#include "ui/BrelmUITools.h"

namespace brelm {

namespace {

/// By kind.
constexpr const char* kDoorAssets[] = {"Door",       "BossDoor",       "DoorInvisible",  "Door_chang", "Door_duan",
                                       "Door_guiyu", "BossDoor_guiyu", "ActiveBossDoor", "Door",       "StopDoor"};

constexpr char kOpenFence[] = "Fx_Fence_open", kClosedFence[] = "Fx_Fence_close", kAirWall[] = "AirWall";
/// The first lies in the doorway; the last one only sees who leaves.
constexpr const char* kDoorTriggers[] = {"Cube", "Cube1", "Cube2", "Cube_trigger"};
constexpr char kOneWayTag[] = "Unidirection";

}  // namespace

SceneDoor::Kind SceneDoor::kind() const { return static_cast<Kind>(m_reqItem->m_level); }

std::string SceneDoor::resPath() const {
  // The cast turns a negative level into a huge index, so one comparison covers both ends: 9 is
  // the last level with an asset, while 10 and -1 give none.
  const auto index = static_cast<size_t>(m_reqItem->m_level);
  return index < std::size(kDoorAssets) ? MapElement(kDoorAssets[index]) : "";
}

const List<Ptr<Collider>>& SceneDoor::m_allColliders() {
  // Searched on first use and kept until OnUnLoadRes, as the colliders belong to the loaded
  // instance.
  if (m_colliders.empty() && gameObject()) m_colliders = gameObject()->componentsInChildren<Collider>(true);
  return m_colliders;
}

// ---- Coming and going

void SceneDoor::OnLoadRes() {
  for (const char* name : {kOpenFence, kClosedFence}) {
    // A fence the asset lacks gets no entry, so unloading resets only what was there.
    if (const auto fence = Child(name)) m_assetFences[name] = fence->activeSelf();
  }
}

void SceneDoor::OnEnable() {
  SceneProp::OnEnable();
  m_isPassed = false;
  const auto door = gameObject();
  if (!door) return;
  // Has to be fetched before the obstacle and the air wall are set up, since both copy its size
  // and centre.
  m_collider = door->component<BoxCollider>();
  SetSolid(true);
  PlaceAtPoint();
  // Must be read before the next line overwrites the tag; RestoreTag relies on this flag later.
  m_isUnidirection = door->tag() == kOneWayTag;
  door->setTag("ColliderBox");
  // Spikes start raised except at pass 1 with batch 1; pass 1 with batch 2 raises them. For other
  // kinds the call does nothing.
  if (m_reqItem->m_pass != 1 || m_reqItem->m_batch != 1) MoveSpikes(true);
  // An arena's doors are gates at the start, which show nothing and vanish.
  if (kind() == Kind::ActiveBoss || IsTeamArena()) HideFences();
  for (const char* name : kDoorTriggers) {
    if (const auto trigger = BrelmUITools::GetTrans(door->transform(), name)) AddTrigger(trigger->object());
  }
  SetUpObstacle();
  SetUpAirWall();
  // Outside lockstep this may be what fills m_colliders, so it has to follow SetUpAirWall: a wall
  // made later would be missing from the kept list.
  UpdateGrid(false);
}

void SceneDoor::OnDisable() {
  // The ground must not find it in the way.
  BrelmTools::SetActive(gameObject(), false);
  UpdateGrid(true);
  RestoreTag();
}

/// The next door that gets the instance finds it as the asset has it.
void SceneDoor::OnUnLoadRes() {
  SceneProp::OnUnLoadRes();
  RestoreTag();
  for (const auto& [name, isShown] : m_assetFences) ShowFence(name, isShown);
  m_collider = nullptr;
  m_colliders.clear();
}

void SceneDoor::SetUpObstacle() const {
  const auto door = gameObject();
  // Returning alone would not do: an instance used before may still carry the obstacle of an
  // earlier door.
  if (!m_reqItem->m_navMeshObstacle || !m_collider) {
    BrelmTools::DisableComponent<NavigationObstacle>(door);
    return;
  }
  const auto obstacle = BrelmTools::GetOrAddComponent<NavigationObstacle>(door);
  obstacle->size = m_collider->size;
  obstacle->center = m_collider->center;
  obstacle->carving = true;
  obstacle->setEnabled(true);
}

void SceneDoor::SetUpAirWall() const {
  const Ptr<Transform> door = gameObject()->transform();
  // An instance used before may already have its wall; then that one serves again, and only its
  // visibility is set below.
  if (m_reqItem->m_hitFx && m_collider && !BrelmUITools::GetTrans(door, kAirWall)) {
    const auto wall = SceneObject::create(kAirWall, door);
    wall->setLayer(LayerConstants::AirWall());
    const auto box = wall->addComponent<BoxCollider>();
    // A quarter of a unit more on each side: a box of 4, 3, 1 gets a wall of 4.5, 3.5, 1.5, which
    // encloses the door's own faces.
    box->size = m_collider->size + Vector3::one * 0.5f;
    box->center = m_collider->center;
  }
  BrelmTools::SetActive(BrelmUITools::GetTrans(door, kAirWall), m_reqItem->m_hitFx);
}

// The navigation obstacle is off while the battle's state equals the door's own and on in any
// other state.
void SceneDoor::OnGameStateChange(const Ptr<GamePassState>& state) {
  if (!m_reqItem->m_navMeshObstacle || !gameObject()) return;
  if (const auto obstacle = gameObject()->component<NavigationObstacle>())
    obstacle->setEnabled(*state != *m_reqItem->GetState());
}

// ---- Opening and shutting

void SceneDoor::OpenDoor() {
  // Once passed, a door of this kind stays shut until OnEnable resets the flag.
  if (kind() == Kind::ActiveBoss && m_isPassed) return;
  SetSolid(false);
  if (kind() == Kind::LongSpikes || kind() == Kind::ShortSpikes) {
    MoveSpikes(false);
  } else if (kind() != Kind::ActiveBoss && kind() != Kind::Stop) {
    ShowFence(kOpenFence, true);
    ShowFence(kClosedFence, false);
    if (IsTeamArena()) BrelmTools::SetActive(gameObject(), false);
  }
  ShowAirWall(false);
  UpdateGrid(true);
}

void SceneDoor::ClearDoor() {
  const bool isActiveBoss = kind() == Kind::ActiveBoss && gameObject();
  if (kind() == Kind::Fence || isActiveBoss) HideFences();
  if (kind() == Kind::Fence || kind() == Kind::Stop || isActiveBoss) SetSolid(false);
  // For these two kinds later contacts are ignored in HandleInTriggerLogic, so LevelDoor is no
  // longer reached from there.
  if (kind() == Kind::Stop || isActiveBoss) beClear = true;
  // The hero may be standing at the door with the stop notice shown. As the door is no longer
  // solid, StopsHero will be false when he leaves, so the notice has to be withdrawn here.
  if (isActiveBoss) EventSys::AddEventNow(EEventType::UIExitStopRange);
  ShowAirWall(true);
  UpdateGrid(true);
}

void SceneDoor::LevelDoor(int64_t rid) {
  SetSolid(true);
  // Set before the events go out, so that a contact handled in the meantime cannot shut the door a
  // second time.
  m_isPassed = true;
  ShowShutting(rid);
  RestoreTag();
  if (kind() != Kind::ActiveBoss && kind() != Kind::Stop)
    EventSys::AddEventNow(EEventType::ScenePassDoor, box(m_reqItem->m_pass));
  if (kind() != Kind::Stop) ShowAirWall(true);

  // Elsewhere the colliders set above decide the cells. In lockstep the grid must be told, and
  // that is done below for one kind only.
  if (!LockStep::IsOn()) return UpdateGrid(false);
  // Other doors stay open there, for the players who follow.
  if (kind() != Kind::ActiveBoss) return;
  const auto& grid = MapCollision::Instance();
  m_isUnidirection ? grid->OnOneDir(m_reqItem->m_uid) : grid->OnClose(m_reqItem->m_uid);
  LockStep::Log("SceneDoor::LevelDoor uid:", m_reqItem->m_uid);
}

void SceneDoor::ShowShutting(int64_t rid) const {
  switch (kind()) {
    case Kind::LongSpikes:
    case Kind::ShortSpikes:
      return MoveSpikes(true);
    case Kind::ActiveBoss: {
      HideFences();
      std::vector<std::string> bosses;
      // The ids travel as one text: 101 and 102 become "101,102".
      for (const int id : m_reqItem->m_customInts) bosses.push_back(concat(id));
      return EventSys::AddEventNow(EEventType::BossDoorActive, box(joinText(bosses, ",")), box(rid));
    }
    case Kind::QuietFence:
      return ShowFence(kOpenFence, false);
    case Kind::Fence:
    case Kind::Boss:
    case Kind::GhostFence:
    case Kind::GhostBoss:
      if (const auto fence = Child(kClosedFence)) {
        fence->setActive(true);
        for (const auto& particles : fence->componentsInChildren<ParticleSystem>()) {
          // Rewinds the effect, so that it plays from its beginning even if the fence was already
          // showing.
          particles->simulate(0);
          particles->play();
        }
      }
      ShowFence(kOpenFence, false);
      return EventSys::AddEventNow(EEventType::UI_Msg_Mijng_WarBegin);
    default:
      return;
  }
}

// In lockstep the grid is told by the door's uid whether to open or close. Elsewhere the flag has
// no effect and the cells follow the colliders as they stand, so these must be set before the
// call.
void SceneDoor::UpdateGrid(bool open) {
  if (!LockStep::IsOn()) return MapDatas::UpdateColliderAreaDataByColliders(m_allColliders());
  const auto& grid = MapCollision::Instance();
  open ? grid->OnOpen(m_reqItem->m_uid) : grid->OnClose(m_reqItem->m_uid);
}

// ---- Contacts

bool SceneDoor::StopsHero(const SceneActor& actor, const ScenePropTrigger& trigger) const {
  // Only the box in the doorway counts, and only while the door is solid; at an open door the hero
  // is not stopped.
  return LockStepRoles::IsHeroHere(&actor) && trigger.m_name == kDoorTriggers[0] && m_collider &&
         !m_collider->isTrigger;
}

void SceneDoor::HandleInTriggerLogic(SceneActor* actor, ScenePropTrigger& trigger) {
  const auto* card = dynamic_cast<CardActor*>(actor);
  // The first card shuts the door; m_isPassed turns away those who come after it.
  if (beClear || m_isPassed || !card || trigger.m_name == kDoorTriggers[3]) return;
  const int64_t rid = card->Rid();
  // Must be asked before LevelDoor, which makes the door solid: afterwards a hero walking through
  // an open doorway would count as stopped too.
  if (StopsHero(*card, trigger)) EventSys::AddEventNow(EEventType::UIStopRange, nullptr, actor);
  LevelDoor(rid);
}

void SceneDoor::HandleTriggerExitLogic(SceneActor* actor, ScenePropTrigger& trigger) {
  if (!actor) return;
  if (StopsHero(*actor, trigger)) EventSys::AddEventNow(EEventType::UIExitStopRange);
  if (!actor->viewComponent || !GameActorMgr::Instance()->CheckIsEnemy(ActorBehaviorTools::GetHeroFor(actor), actor))
    return;
  // What is hidden differs between the clients of a lockstep battle.
  const int layer = LockStep::IsOn() ? actor->viewComponent->GetDisplayLayer() : actor->viewComponent->layer();
  if (layer == LayerConstants::Item()) EventSys::AddEvent(EEventType::NPCActorPassDoor, actor);
}

// ---- The parts of the asset; each may be missing

Ptr<SceneObject> SceneDoor::Child(std::string_view name) const {
  const auto child = gameObject() ? gameObject()->transform()->find(name) : nullptr;
  return child ? child->object() : nullptr;
}

void SceneDoor::SetSolid(bool solid) {
  // Callers may come before OnEnable has fetched the collider, so it is looked up here if missing.
  if (!m_collider && gameObject()) m_collider = gameObject()->component<BoxCollider>();
  if (m_collider) m_collider->isTrigger = !solid;
}

void SceneDoor::ShowFence(std::string_view name, bool show) const { BrelmTools::SetActive(Child(name), show); }

void SceneDoor::HideFences() const {
  ShowFence(kOpenFence, false);
  ShowFence(kClosedFence, false);
}

void SceneDoor::MoveSpikes(bool up) const {
  if (kind() != Kind::LongSpikes && kind() != Kind::ShortSpikes) return;
  // Long spikes are sought as changjiing@dici02_mo, short ones as changjiing@dici01_mo; other
  // kinds have already been turned away.
  const std::string spikes = kind() == Kind::LongSpikes ? "dici02" : "dici01";
  const auto child = Child(concat("changjiing@", spikes, "_mo"));
  const auto animator = child ? child->component<Animator>() : nullptr;
  if (!animator) return;
  // It is the holes in the floor that shut.
  animator->setBool("Shut", !up);
  if (up) animator->play(spikes + "_kaiqi");
}

void SceneDoor::ShowAirWall(bool show) const {
  if (m_reqItem->m_hitFx && gameObject())
    BrelmTools::SetActive(BrelmUITools::GetTrans(gameObject()->transform(), kAirWall), show);
}

void SceneDoor::RestoreTag() const {
  // Does nothing unless OnEnable found the one-way tag. Repeating it changes nothing, so passing,
  // disabling and unloading can each call it.
  if (m_isUnidirection && gameObject()) gameObject()->setTag(kOneWayTag);
}

}  // namespace brelm

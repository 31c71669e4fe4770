/*
 * Brings groups of monsters into being at a map point and sends them running to a meeting place,
 * where they turn vigilant on arrival or when the first player's main card comes near. Execute()
 * makes one group and notes each monster's destination by serial ID; events and Update() then work
 * on these notes until nobody is tracked and the run ends. At a PT_Rendezvous point a monster
 * moves from m_rendezvousActors to m_passDoorActors once it has passed the door. The counts in
 * Shared() are common to all triggers of this class.
 */
#include "battle/triggers/kinds/monsters/SceneRendezvousTrigger.h"
#include "actors/components/movement/MoveTypes.h"
#include "actors/kinds/NPCActor.h"
#include "ai/ActorBehaviorTools.h"
#include "ai/EAIStateType.h"
#include "battle/Fight.h"
#include "battle/teams/BattleTeamMgr.h"
#include "battle/triggers/SceneTriggerComponent.h"
#include "battle/triggers/kinds/monsters/BorrowedPoint.h"
#include "core/settings/LayerConstants.h"
#include "core/time/LockStep.h"
#include "engine/scene/Clock.h"
#include "map/collision/GroundQueries.h"
#include "map/collision/MapCollision.h"
#include "map/paths/SceneNavType.h"
#include "map/props/ScenePropComponent.h"
#include "map/props/kinds/SceneDoor.h"
#include "math/geometry/MathUtil.h"
#include "math/random/RandomMgr.h"

namespace brelm {

namespace {

/// The point's numbers.
constexpr int kGatherings = 0, kGroup = 1, kGroupSize = 2;

// Only the first condition of the row counts.
bool waitsForKills(const BaseSceneTrigger& trigger) {
  const auto& conditions = trigger.m_resSceneTrigger()->condition;
  return !conditions.empty() && conditions[0]->Is(SceneTriggerConditionType::SceneTrigger_Kill_Monster);
}

bool isActiveNow(const BaseSceneTrigger& trigger) {
  return SceneTriggerComponent::ActiveInCurState(trigger.reqMapItem()->GetState(), Fight::State(), false);
}

void Nav(SceneActor* monster, const VInt3& destination) {
  ActorBehaviorTools::SetNavState(monster, destination, EMoveType::Run, VInt::zero,
                                  Constants::DEFAULT_NAV_STOPPING_DISTANCE_VINT, SceneNavType::AutoFight);
}

void NavEnd(SceneActor& monster) { monster.HandleAIEvent(true, EAIStateType::AS_Vigilant); }

// No door at all also means false, so the monster is then not woken by nearness. Exactly 2 counts
// as clear.
bool isClearOfDoors(SceneActor& monster) {
  constexpr float kClearance = 2;
  const auto& props = Fight::Map().m_propComponent;
  const Ptr<SceneDoor> door = props ? props->GetNearestDoor(&monster) : nullptr;
  if (!door) Log::error("no door");
  return door && (door->position() - monster.GetLogicPosition().vec3()).length() >= kClearance;
}

// Tests side + 1 radii around the centre: with nine monsters side is 3, so four radii. Lock step
// asks the map's own collision with two opposite corners at the centre's height.
bool isBlocked(const VInt3& centre, VInt radius, int side) {
  if (!Fight::IsLockStep())
    return BrelmTools::CheckHasCollider(centre.vec3(), static_cast<float>((side + 1) * radius.scalari()),
                                        LayerConstants::BuildingLayerMask());
  const VInt3 corner(radius * VInt(side + 1), VInt::zero, radius * VInt(side + 1));
  return MapCollision::Instance()->Check(centre + corner, centre - corner);
}

}  // namespace

// Adds exactly count points: a square of side by side, then the rest in one more column. For 7,
// side is 2, which gives 4 points and 3 extra ones in column 2. Neighbouring columns are two radii
// apart.
void SceneRendezvousTrigger::CalcPos(const VInt3& rotation, const VInt3& centre, VInt radius, int count,
                                     List<VInt3>& points) {
  const int side = static_cast<int>(std::sqrt(std::max(count, 0)));
  // With a radius of zero all offsets vanish, so everybody gets the centre itself and nobody is
  // put into a wall.
  if (isBlocked(centre, radius, side)) radius = VInt::zero;
  // Half of side radii, halved on the raw fixed-point value. With radius 1 and side 2 the shift is
  // 1, so columns 0, 1 and 2 lie at -1, 1 and 3 before the rotation.
  const VInt shift = VInt::Raw((radius * VInt(side)).L() >> 1);
  const auto add = [&](int column, int row) {
    const VInt3 offset(radius * VInt(2 * column) - shift, VInt::zero, radius * VInt(2 * row) - shift);
    points.add(MathUtil::RotateRound(centre + offset, centre, rotation.y));
  };
  for (int column = 0; column < side; ++column) {
    // A random step of one column loosens the square. It is drawn for each point, so the starts
    // and the destinations are loosened differently.
    for (int row = 0; row < side; ++row) add(column + (RandomMgr::Instance()->GetRandom(0, 2, true) == 0), row);
  }
  for (int row = 0; row < count - side * side; ++row) add(side, row);
}

int SceneRendezvousTrigger::CurrentFrame() {
  return Fight::IsLockStep() ? LockStep::ServerFrame() : static_cast<int>(Clock::frameCount());
}

// The sum holds only for the frame in which it was made; in a later frame it reads as 0 without
// having been reset.
int SceneRendezvousTrigger::rendezvoused() {
  return Shared().lastGetCountFrame == CurrentFrame() ? Shared().rendezvoused : 0;
}

bool SceneRendezvousTrigger::Prepare() {
  if (!m_mapItem) return false;
  // Remembered now, because BorrowedPoint changes the type of the point while it makes an actor.
  m_passesDoor = typeOf(*m_mapItem) == PointType::PT_Rendezvous;
  // At least three numbers are required, as the later code reads indices 0 to 2 without checking.
  return m_mapItem->m_customInts.count() > kGroupSize;
}

int SceneRendezvousTrigger::GetLeftRendezvousNum() const {
  return std::max(m_mapItem->m_customInts[kGatherings] - m_rendezvousNum, 0);
}

/// It comes after every gathering, so the point stays for those that are left.
void SceneRendezvousTrigger::Release() {
  // m_rendezvousNum is kept, or the gatherings already held would not be deducted from those the
  // point allows.
  m_rendezvousActors.clear();
  m_passDoorActors.clear();
  StopListening();
}

bool SceneRendezvousTrigger::Execute() {
  if (!isActiveNow(*this)) return IsTracking();
  hasRendezvous = GetLeftRendezvousNum() > 0;
  if (!hasRendezvous) return false;
  const int groupPoints = CountGroupPoints();
  // Release() stops all listening, so each gathering has to register its handlers again.
  Listen(EEventType::NPCActorPassDoor, &SceneRendezvousTrigger::HandleNPCActorPassDoor);
  Listen(EEventType::CGG_CHECK_NAV_SUCCESSFUL, &SceneRendezvousTrigger::HandleNavEnd);
  Listen(EEventType::ActorInSight, &SceneRendezvousTrigger::HandlePlayAnimator);
  RendezvousActors();
  if (waitsForKills(*this)) CountGathering(groupPoints);
  return IsTracking();
}

// Counts the points of the same group that wait for kills and are active now. The cast comes
// first, so that the group number is read only from triggers of this class.
int SceneRendezvousTrigger::CountGroupPoints() const {
  const auto* waiting =
      Owner().GetSceneTrigger().get(static_cast<int>(SceneTriggerConditionType::SceneTrigger_Kill_Monster));
  if (!waiting) return 0;
  return static_cast<int>(std::ranges::count_if(*waiting, [this](const Ptr<BaseSceneTrigger>& other) {
    return as<SceneRendezvousTrigger>(other) && waitsForKills(*other) && isActiveNow(*other) &&
           other->reqMapItem()->m_customInts[kGroup] == m_mapItem->m_customInts[kGroup];
  }));
}

void SceneRendezvousTrigger::CountGathering(int groupPoints) const {
  Counts& counts = Shared();
  // The braces are evaluated before the assignment, so rendezvoused() still sees the old frame.
  // Two points of 4 and 6 in one frame give 4 and then 10. The number of points, unlike the sum,
  // runs on across frames.
  counts = {rendezvoused() + m_mapItem->m_customInts[kGroupSize], CurrentFrame(), counts.hasRendezvousdPointNum + 1};
  if (counts.hasRendezvousdPointNum >= groupPoints) ResetCounts();
}

void SceneRendezvousTrigger::RendezvousActors() {
  const int count = m_mapItem->m_customInts[kGroupSize];
  const auto fixed = [](const Ptr<ReqVector3>& vector) { return VInt3(vectorOf(vector)); };
  m_lastRenFrame = CurrentFrame();
  ++m_rendezvousNum;
  List<VInt3> starts, destinations;
  for (int i = 0; i < count; ++i) {
    // The temporary ends with this statement, so the point has its own type back before the
    // monster is used.
    SceneActor* monster = BorrowedPoint(m_mapItem).Create();
    if (!monster) continue;
    // The first monster that could be made supplies the centre and the radius for the whole group,
    // and must do so before it is moved. Later failures leave their place empty, as i still counts
    // on.
    if (starts.empty()) {
      CalcPos(fixed(m_mapItem->m_rendezvouFromPosRotate), monster->GetLogicPosition(), monster->GetViewRadius(), count,
              starts);
      CalcPos(fixed(m_mapItem->m_rendezvouToPosRotate), fixed(m_mapItem->m_rendezvouToPos), monster->GetViewRadius(),
              count, destinations);
    }
    // The AI stays off during the run; NavEnd() turns it on again.
    monster->HandleAIEvent(false);
    monster->SetLogicPosition(starts[i], true);
    Nav(monster, destinations[i]);
    m_rendezvousActors[monster->m_SerialID] = destinations[i];
  }
}

void SceneRendezvousTrigger::Update(VInt) {
  if (Fight::Level() == ELevelStateType::Level_Pause) return;
  // Those that die before the door would be waited for in vain.
  for (const auto& [id, destination] : Destinations(m_rendezvousActors)) {
    if (!Fight::ActorByID(id)) m_rendezvousActors.remove(id);
  }
  // Nobody is woken in the frame of the gathering itself. With a door, only those who have passed
  // it are looked at.
  if (CurrentFrame() != m_lastRenFrame) WakeNearLeader(m_passesDoor ? m_passDoorActors : m_rendezvousActors);
  if (hasRendezvous && !IsTracking()) EndExecute();
}

void SceneRendezvousTrigger::WakeNearLeader(Destinations& actors) {
  const auto& players = BattleTeamMgr::Instance()->GetAllPlayerMainCards();
  if (players.empty()) return;
  const VInt3 leader = players[0]->GetLogicPosition();
  // Walks a copy, because entries are removed on the way. One whose actor is gone, is no NPCActor
  // or has no data is dropped without being woken.
  for (const auto& [id, destination] : Destinations(actors)) {
    if (auto* monster = dynamic_cast<NPCActor*>(Fight::ActorByID(id)); monster && monster->GetMonsterData()) {
      if (m_passesDoor && !isClearOfDoors(*monster)) continue;
      if (VInt3::Distance(leader, monster->GetLogicPosition()) >= monster->GetMonsterData()->m_visionField) continue;
      NavEnd(*monster);
    }
    actors.remove(id);
  }
}

void SceneRendezvousTrigger::HandleNPCActorPassDoor(EventArg actor, EventArg) {
  const auto* monster = argAs<SceneActor>(actor);
  const VInt3* destination = monster ? m_rendezvousActors.get(monster->m_SerialID) : nullptr;
  // The other kind of point would never look at it again.
  if (!destination || !m_passesDoor) return;
  // Copied before the removal below, as destination points into the map that loses the entry.
  m_passDoorActors[monster->m_SerialID] = *destination;
  m_rendezvousActors.remove(monster->m_SerialID);
}

void SceneRendezvousTrigger::HandlePlayAnimator(EventArg actor, EventArg) {
  auto* monster = argAs<SceneActor>(actor);
  if (const VInt3* destination = monster ? m_rendezvousActors.get(monster->m_SerialID) : nullptr)
    Nav(monster, VInt3(*destination));
}

void SceneRendezvousTrigger::HandleNavEnd(EventArg hasArrived, EventArg actor) {
  auto* monster = argAs<NPCActor>(actor);
  if (!monster) return;
  const int64_t id = monster->m_SerialID;
  Destinations& among = m_passDoorActors.contains(id) ? m_passDoorActors : m_rendezvousActors;
  if (!among.contains(id)) return;
  // A missing flag counts like false: the monster sets off again for the same place.
  if (argFlag(hasArrived) != true) return Nav(monster, VInt3(among[id]));
  // Without a door the entry stays after arrival, until the leader comes near or the monster is
  // gone, so the run does not end before that.
  if (m_passesDoor) among.remove(id);
  NavEnd(*monster);
}

}  // namespace brelm

/*
 * Carries out the triggers that act on monsters already in the fight. Apart from the ones that can
 * also mean the hero or whoever entered a collider, they look their monsters up by the number in
 * the row at the moment they run, so monsters that come later are not affected. The changes go
 * straight into the actor, its MonsterData or its components, and several are then announced
 * through EventSys. The patrol trigger has two ways: through the AI agent if there is one, else
 * through the data.
 */
#include "battle/triggers/kinds/monsters/MonsterTriggers.h"
#include "actors/LockStepRoles.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/containers/ActorViewSightContainer.h"
#include "actors/equipment/VehicleBase.h"
#include "actors/states/StateEvents.h"
#include "ai/ActorBehaviorComponent.h"
#include "ai/ActorBehaviorTools.h"
#include "ai/agent/BrBehaviorTree.h"
#include "battle/Fight.h"
#include "battle/triggers/kinds/staging/Staging.h"
#include "combat/damage/specials/ActorDriveComponent.h"
#include "core/logging/FileLogEx.h"
#include "schema/enums/PointType.h"
#include "schema/tables/monsters.h"
#include "tables/TableHelper.h"

namespace brelm {

namespace {

constexpr int kPlainPatrol = 2, kPatrolWithActivePoints = 3;

// An index past the end appends and does not pad, so the lists must be filled in rising order.
// From an empty list, 5 at index 0 and then 8 at index 1 give [5, 8]; the other way round, 8 would
// land at index 0 and be overwritten by 5.
void setOrAppend(List<int>& list, int index, int value) {
  if (index < list.count()) {
    list[index] = value;
  } else {
    list.add(value);
  }
}

// Default() hands out a reference, so the killer is written even when it is null; otherwise one
// set earlier could be taken for the killer of this victim.
void dieBy(SceneActor& victim, SceneActor* killer) {
  DeadEvent& event = DeadEvent::Default();
  event.killer = killer;
  victim.TryChangeState(event);
}

}  // namespace

bool DestoryMonsterTrigger::Execute() {
  const int monsterID = Number(2);
  // The doomed are gathered first and destroyed in a second loop, so nobody is destroyed while the
  // actors are still being walked.
  List<SceneActor*> doomed = Fight::Monsters(monsterID);
  if (monsterID == 0) {
    for (BaseSceneActor* one : Fight::Actors().GetActorByType(ActorType::NPC)) {
      const PointType type = static_cast<SceneActor*>(one)->pointType();
      // Looked at only when the number is 0. With Flag(0) set, cards' creatures, pets and NPCs
      // stay; without it the NPCs go too.
      const bool isSpared =
          type == PointType::PT_CardCreature || type == PointType::PT_Pet || (type == PointType::PT_NPC && Flag(0));
      if (!isSpared) doomed.add(static_cast<SceneActor*>(one));
    }
  }
  for (const SceneActor* actor : doomed) {
    if (actor->pointType() != PointType::PT_BossCome) Fight::Creator().Destroy(actor->m_SerialID);
  }
  // Sent when somebody was found, even if the loop above passed over them all as PT_BossCome. The
  // timer check below is sent in either case.
  if (!doomed.empty()) EventSys::AddEvent(EEventType::ClearMonsterByID, box(monsterID));
  EventSys::AddEvent(EEventType::CheckTimerNextMoster);
  return false;
}

// A first number other than 0 or 1 changes nobody.
bool MonsterStateTrigger::Execute() {
  for (SceneActor* actor : Number(2) != 0 ? Fight::Monsters(Number(2)) : Staging::Heroes()) {
    if (Number(0) == 0) Fight::GoIdle(actor);
    if (Number(0) == 1) actor->TryChangeState(UnControlEvent::Default());
  }
  return false;
}

bool SceneMonsterCollideDeath::Execute() {
  // Taken out: after a delay they would stay, and kill again who has been revived since.
  for (const ContionParam& entered : std::exchange(m_params, {})) {
    const auto serialID = argNumber(entered.m_param2);
    SceneActor* victim = serialID ? Fight::ActorByID(*serialID) : nullptr;
    if (!Fight::HasHealth(victim)) continue;
    FileLogEx::PushHP(victim, "SceneMonsterCollideDeath1");
    victim->GetCreatureData()->SetCurrentHP(0);
    FileLogEx::PushHP(victim, "SceneMonsterCollideDeath2");
    const List<SceneActor*> heroes = Staging::Heroes();
    const bool isHero = heroes.contains(victim);
    // A monster's death is credited to the first hero. A hero has no killer here, and neither has
    // a monster when there are no heroes.
    dieBy(*victim, isHero || heroes.empty() ? nullptr : heroes[0]);
    if (isHero) {
      // In a combined skill, or while he reels, he falls later, and that is told then.
      if (victim->StateType == ActorStateType::Dead) EventSys::AddEventNow(EEventType::PlayerFallDown, victim);
      continue;
    }
    const Ptr<MonsterData> data = victim->GetMonsterData();
    if (data && data->m_type != MonsterTypeEnum::InvincibleTrap && data->m_type != MonsterTypeEnum::Drop)
      EventSys::AddEventNow(EEventType::UpdateHuiXingJF, box(data->m_quality));
    dieBy(*victim, nullptr);
    EventSys::AddEvent(EEventType::SceneHuixingCount);
  }
  return false;
}

bool ChangeMonsterToStandByTrigger::Execute() {
  for (SceneActor* monster : Fight::Monsters(Number(0))) {
    // The AI is switched off before the idle state is set, so that it does not give the monster
    // something else to do.
    monster->HandleAIEvent(false);
    ActorBehaviorTools::SetIdleState(monster);
    monster->SetAttrCompCamp(CampType::WhiteCamp);
  }
  EventSys::AddEvent(EEventType::MonsterChangeToStandBy, box(Number(0)));
  return false;
}

bool ChangeMonsterTeamTrigger::Execute() {
  // Where players fight each other, nobody is "ours": he is everybody's enemy or nobody's.
  const bool isShared = LockStepRoles::AreCampsRelative();
  const CampType friendly = isShared ? CampType::WhiteCamp : CampType::GreenCamp,
                 hostile = isShared ? CampType::DragonCamp : CampType::RedCamp;
  for (SceneActor* monster : Fight::Monsters(Number(1))) {
    // With the flag set and camps that are not relative, the monster gets GreenCamp and m_team
    // true; without the flag, RedCamp and false. Camp and m_team must change together, before the
    // event tells others.
    monster->SetAttrCompCamp(Flag(0) ? friendly : hostile);
    monster->GetMonsterData()->m_team = Flag(0);
    EventSys::AddEvent(EEventType::ChangeActorTeam, monster);
  }
  return false;
}

bool MonsterDispersedTrigger::Execute() {
  constexpr int kUsualMillimetres = 30000;
  const float distance = Number(1, kUsualMillimetres) * 0.001f;
  // The distance goes in squared: without a second number, 30000 millimetres become 30, and 900 is
  // passed.
  Fight::Actors().CheckMonsterCollapseState(Number(0), distance * distance);
  ActorViewSightContainer::Shared().m_pauseRefreshView = true;
  return false;
}

bool ChangeMonsterToFollowTrigger::Execute() {
  for (const SceneActor* monster : Fight::Monsters(Number(0))) {
    if (!Fight::HasHealth(monster)) continue;
    MonsterData& data = *monster->GetMonsterData();
    data.m_followType = Flag(1);
    setOrAppend(data.m_followParam, 0, Number(2));
    setOrAppend(data.m_followParam, 1, Number(3));
  }
  return false;
}

bool ChangeIngoreHardTrigger::Execute() {
  // The number is the reverse of the field: 0 turns IngoreHard on, anything else turns it off.
  for (const SceneActor* monster : Fight::Monsters(Number(0))) monster->attributeComponent->IngoreHard = Number(1) == 0;
  return false;
}

bool ChangeVehicleControlTypeTrigger::Execute() {
  constexpr int kInvincible = 2;
  const auto driver = static_cast<DriverType>(Number(1));
  const auto row = TableHelper::GetResMonster(Number(0));
  for (const SceneActor* monster : Fight::Monsters(Number(0))) {
    const Ptr<MonsterData> data = monster->GetMonsterData();
    if (!data) {
      Log::error("monsterData is null");
      break;
    }
    // The controller is stored even for a monster without a vehicle. The rest applies only to a
    // vehicle whose new driver is Player or AI.
    data->m_controller = driver;
    const Ptr<VehicleBase> vehicle = monster->driveComponent ? monster->driveComponent->m_vehicle : nullptr;
    if (!vehicle || (driver != DriverType::Player && driver != DriverType::AI)) continue;
    vehicle->m_driverType = driver;
    // AI takes the numbers from the monster's table row. A player's vehicle gets an empty list, as
    // does one whose row is not found.
    data->m_aiNumber = driver == DriverType::AI && row ? row->aiNumber : List<int>();
    if (driver != DriverType::Player) continue;
    vehicle->m_showControlTipDis = static_cast<float>(Number(2));
    vehicle->m_isInvincible = Number(3) == kInvincible;
  }
  return false;
}

bool ChangePatrolParamTrigger::Execute() {
  const bool hasPoints = Number(0) == kPatrolWithActivePoints && !m_config->strParam.empty();
  // Without points only the pair 2 and 2 goes on, so a row that starts with 3 but has no text does
  // nothing.
  if (!hasPoints && (Number(0) != kPlainPatrol || Number(1) != kPlainPatrol)) return false;
  // The separator is the full-width comma; a plain one would leave the text in one piece.
  const List<std::string> points(splitText(Text(0), "，"));
  const List<std::string>* activeIds = hasPoints ? &points : nullptr;
  for (const SceneActor* monster : Fight::Monsters(Number(3))) {
    // A monster without a behaviour component is skipped in a plain patrol, but with active points
    // its data is still changed.
    if (!Fight::HasHealth(monster) || !(hasPoints || monster->behaviorComponent)) continue;
    BrBehaviorTree* agent = monster->behaviorComponent ? monster->behaviorComponent->AIAgent() : nullptr;
    agent ? agent->ResetPatrolGroup(Number(2), activeIds)
          : ChangeMonsterPatrol(*monster->GetMonsterData(), Number(2), activeIds);
  }
  return false;
}

// Index 0 of m_patrolParam is the group and the points follow from 1, hence the 0 put into an
// empty list first. With group 7 and the points 4 and 6, an empty list becomes [0], [0, 4], [0, 4,
// 6] and at last [7, 4, 6].
void ChangePatrolParamTrigger::ChangeMonsterPatrol(MonsterData& data, int group, const List<std::string>* activeIds) {
  data.m_patrolType = activeIds ? kPatrolWithActivePoints : kPlainPatrol;
  if (activeIds && data.m_patrolParam.empty()) data.m_patrolParam.add(0);
  for (int i = 0; activeIds && i < activeIds->count(); ++i) {
    if (const auto point = Fight::Parse<int>((*activeIds)[i])) setOrAppend(data.m_patrolParam, i + 1, *point);
  }
  // Group 0 means no change, so the group already stored stays.
  if (group != 0) setOrAppend(data.m_patrolParam, 0, group);
}

}  // namespace brelm

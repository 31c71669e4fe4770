/*
 * Turns the number of a built-in trigger kind into a row that says how to make such a trigger and
 * how many parameters it needs. Find() searches the constant table behind All() and hands back a
 * pointer to the row, or null. Nothing is created by the lookup: a trigger comes into being when
 * the caller calls the row's create. A new kind needs the header of its class included here and a
 * row in the table; the search itself stays as it is.
 */
#include "battle/triggers/kinds/TriggerKinds.h"
#include "battle/triggers/kinds/BuffTriggers.h"
#include "battle/triggers/kinds/FlowTriggers.h"
#include "battle/triggers/kinds/PlayerTriggers.h"
#include "battle/triggers/kinds/StreamTriggers.h"
#include "battle/triggers/kinds/monsters/MonsterTriggers.h"
#include "battle/triggers/kinds/monsters/SceneRendezvousTrigger.h"
#include "battle/triggers/kinds/monsters/SpawnTriggers.h"
#include "battle/triggers/kinds/staging/BossEntranceTriggers.h"
#include "battle/triggers/kinds/staging/CameraTriggers.h"
#include "battle/triggers/kinds/staging/InterfaceTriggers.h"
#include "battle/triggers/kinds/staging/MediaTriggers.h"
#include "battle/triggers/kinds/staging/MonsterPlayAnimTrigger.h"
#include "battle/triggers/kinds/staging/ScenePlayAnimTrigger.h"

namespace brelm {

namespace {

// Gives the factories one signature. The address of make<Trigger> itself would not do, as its
// result differs from class to class, whereas each instance of this template returns
// Ptr<BaseSceneTrigger> and so fits TriggerKind::create. Trigger must be complete here, derive
// from BaseSceneTrigger and be constructible without arguments.
template <class Trigger>
Ptr<BaseSceneTrigger> trigger() {
  // The conversion to the base pointer happens in this return. Each call makes a new object, so
  // two rows of the same kind do not share a trigger.
  return make<Trigger>();
}

}  // namespace

// The span points at a table with static storage, so it and the rows seen through it stay valid
// after the call, and callers may keep pointers to them.
std::span<const TriggerKind> TriggerKind::All() {
  using Kind = SceneTriggerExecuteType;
  // Each row holds the kind, its factory and its needs, numbers before texts; a row without the
  // last part gets the empty default. The number count follows the highest index that must be
  // given: ChangePatrolParamTrigger reads Number(0) to Number(3) and has {4}, while
  // MonsterDispersedTrigger has {1}, since its second number has a fallback. Change a count
  // together with the Execute() that reads the numbers. Kind and class can differ in name, as with
  // MonsterReturn and SceneMonsterCollideReturn, so go by the row.
  static constexpr TriggerKind kKinds[] = {
      {Kind::NextStateTimerTrigger, trigger<SceneNextStateTimerTrigger>, {1}},
      {Kind::BossComePrepareTrigger, trigger<BossComingPrepareTrigger>, {3, 1}},
      {Kind::BossComingEndTrigger, trigger<BossComingEndTrigger>, {2}},
      {Kind::CameraSetParentTrigger, trigger<CameraSetParentTrigger>, {0, 1}},
      {Kind::ActorMeshTrigger, trigger<ActorMeshTrigger>, {3}},
      {Kind::SceneFinishTrigger, trigger<SceneFinishTrigger>, {1}},
      {Kind::CameraFxTrigger, trigger<CameraFxTrigger>, {1, 1}},
      {Kind::PlayerParentNodeTrigger, trigger<PlayerParentTrigger>, {1, 2}},
      {Kind::ScenePlotTrigger, trigger<ScenePlotTrigger>, {1}},
      {Kind::BulletTimeTrigger, trigger<BulletTimeTrigger>, {2}},
      {Kind::ScenePreloadMonsterTrigger, trigger<ScenePreloadMonsterTrigger>, {1}},
      {Kind::PlayerHideWeaponTrigger, trigger<PlayerHideWeaponTrigger>, {1}},
      {Kind::CameraAnimTrigger, trigger<CameraPlayAnimTrigger>, {1, 1}},
      {Kind::MonsterPlayAnimTrigger, trigger<MonsterPlayAnimTrigger>, {2, 1}},
      {Kind::ScenePlayAnimTrigger, trigger<ScenePlayAnimTrigger>, {0, 3}},
      {Kind::PlayerReturnRootTrigger, trigger<PlayerReturnRootTrigger>, {3}},
      {Kind::NextStateTrigger, trigger<SceneNextStateTrigger>},
      {Kind::PlayerInSceneOverTrigger, trigger<PlayerInsceneOverTrigger>},
      {Kind::HideOrShowPlayWindowTrigger, trigger<HideOrShowPlayUITrigger>, {1}},
      {Kind::SceneLevel_MonsterStandBy, trigger<SceneMonsterStandby>},
      {Kind::SceneLevel_Normal, trigger<SceneLevelNormalTrigger>, {1}},
      {Kind::MonsterStateTrigger, trigger<MonsterStateTrigger>, {3}},
      {Kind::MonsterWarningTrigger, trigger<MonsterWarningTrigger>, {2}},
      {Kind::PlayerClearAttack, trigger<PlayerClearAttackTrigger>},
      {Kind::SceneActiveTrigger, trigger<SceneActiveTrigger>, {1, 2}},
      {Kind::DestoryMonsterTrigger, trigger<DestoryMonsterTrigger>},
      {Kind::PlayBgMusicTrigger, trigger<PlayBgMusicTrigger>},
      {Kind::PlayAudioEffectTrigger, trigger<PlayAudioEffectTrigger>, {0, 1}},
      {Kind::StopAudioEffectTrigger, trigger<StopAudioEffectTrigger>},
      {Kind::PlayMovieTrigger, trigger<PlayMovieTrigger>, {0, 1}},
      {Kind::PlayFightBossAudio, trigger<PlayFightBossAudio>, {2, 1}},
      {Kind::MonsterReturn, trigger<SceneMonsterCollideReturn>},
      {Kind::SceneRendezvousTrigger, trigger<SceneRendezvousTrigger>},
      {Kind::ClearMapGlitterTrigger, trigger<ClearMapGlitterTrigger>},
      {Kind::DungeonMoveMainCameraTrigger, trigger<DungeonMoveMainCameraTrigger>, {1}},
      {Kind::EnterDungeonTrigger, trigger<EnterDungeonTrigger>, {1}},
      {Kind::SceneMonsterCollideDeath, trigger<SceneMonsterCollideDeath>},
      {Kind::BaoFengProgressTrigger, trigger<BaoFengProgressTrigger>},
      {Kind::ChangeMonsterToStandByTrigger, trigger<ChangeMonsterToStandByTrigger>, {1}},
      {Kind::ChangeMonsterTeamTrigger, trigger<ChangeMonsterTeamTrigger>, {2}},
      {Kind::MonsterDispersedTrtigger, trigger<MonsterDispersedTrigger>, {1}},
      {Kind::ChangePatrolParamTrigger, trigger<ChangePatrolParamTrigger>, {4}},
      {Kind::ChangeBuffTrigger, trigger<ChangeBuffTrigger>, {3}},
      {Kind::ChangeMonsterToFollowTrigger, trigger<ChangeMonsterToFollowTrigger>, {4}},
      {Kind::SceneShipMoveTrigger, trigger<SceneShipMoveTrigger>},
      {Kind::StopMonsterDamageTrigger, trigger<StopMonsterDamageTrigger>},
      {Kind::CallBallistaTrigger, trigger<CallballistaTrigger>},
      {Kind::ClearHeroAttackTrigger, trigger<ClearHeroAttackTrigger>},
      {Kind::PlayVoiceTrigger, trigger<PlayVoiceTrigger>},
      {Kind::ShowActorView, trigger<ShowActorsViewTrigger>, {3}},
      {Kind::PrepareBeginScenario, trigger<PrepareBeginScenarioTrigger>, {2}},
      {Kind::SceneHuixingRefresh, trigger<SceneEnmyNumTrigger>},
      {Kind::ChangeIngoreHard, trigger<ChangeIngoreHardTrigger>, {1}},
      {Kind::UpdateInitMonster, trigger<UpdateInitMonsterTrigger>, {2}},
      {Kind::CreateMonster, trigger<CreateMonsterTrigger>, {3}},
      {Kind::SlPVEStartNextLayerTrigger, trigger<SlPVEStartNextLayerTrigger>},
      {Kind::CreateBoxTrigger, trigger<CreateBoxTrigger>, {1}},
      {Kind::CreateRangeBuffTrigger, trigger<CreateRangeBuffTrigger>, {1, 3}},
      {Kind::LoopCreateMonsterTrigger, trigger<LoopCreateMonsterTrigger>},
      {Kind::SceneSkipStateTrigger, trigger<SceneSkipStateTrigger>, {2}},
      {Kind::PlayerShowTaskGuideTrigger, trigger<PlayerShowTaskGuideTrigger>, {2, 1}},
      {Kind::ClearDoorTrigger, trigger<ClearDoorTrigger>, {3}},
      {Kind::BossAddBuffTimerTrigger, trigger<BossAddBuffTimerTrigger>, {2, 1}},
      {Kind::BaiHuaAddBuffToBossTrigger, trigger<BaiHuaAddBuffToBossTrigger>, {2, 1}},
      {Kind::AddTimeTrigger, trigger<AddTimeTrigger>, {2}},
      {Kind::EnableTalkNPCTrigger, trigger<EnableTalkNPCTrigger>, {2}},
      {Kind::EnterDungeonByTalkTrigger, trigger<EnterDungeonByTalkTrigger>, {1}},
      {Kind::MoveNpcPositionTrigger, trigger<MoveNpcPositionTrigger>},
      {Kind::ChangeVehicleCcntrolTypeTrigger, trigger<ChangeVehicleControlTypeTrigger>, {4}},
      {Kind::StormCreateMonsterTrigger, trigger<StormCreateMonsterTrigger>, {5}},
      {Kind::CreateMonsterMaxNumTrigger, trigger<CreateMonsterMaxNumTrigger>, {3}},
      {Kind::SceneMarkEndTrigger, trigger<SceneMarkEndTrigger>},
      {Kind::ShowProtectFriendTrigger, trigger<ShowProtectFriendTrigger>, {1}},
  };
  return kKinds;
}

// A number without a row gives null, so the result must be checked before create is used.
const TriggerKind* TriggerKind::Find(int number) {
  // The search is linear and stops at the first match, so a second row for the same kind would
  // have no effect. The temporary span is no problem: its iterators refer to the table and outlive
  // it.
  const auto found = std::ranges::find(All(), static_cast<SceneTriggerExecuteType>(number), &TriggerKind::type);
  // Both calls of All() view the same array, which is why the end of one can be compared with an
  // iterator from the other.
  return found == All().end() ? nullptr : &*found;
}

}  // namespace brelm

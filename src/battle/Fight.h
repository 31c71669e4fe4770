#pragma once
#include <optional>

#include "actors/GameActorMgr.h"
#include "actors/GameActorMgrHelper.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/CardActor.h"
#include "actors/states/ActorStateType.h"
#include "battle/FightType.h"
#include "battle/GamePassState.h"
#include "core/events/EventArg.h"
#include "core/events/EventSys.h"
#include "core/settings/Constants.h"
#include "core/settings/ConstantsData.h"
#include "core/time/LockStep.h"
#include "lua/CacheLuaVariable.h"
#include "schema/enums/ELevelStateType.h"
#include "tables/TableLoader.h"

namespace brelm {

/// The battle that is going on, in the few words that all of this folder needs. Only its sources include this.
struct Fight {
  // ---- The map

  static CacheLuaVariable& Map() { return CacheLuaVariable::Shared(); }
  static bool IsLockStep() { return LockStep::IsOn(); }
  static FightType Type();
  static ELevelStateType Level();
  /// With its event.
  static void SetLevel(ELevelStateType state);

  template <class Table>
  static auto Row(const TableKey& key) {
    return TableLoader::Instance()->GetEntry<Table>(key);
  }

  template <class Number>
  static std::optional<Number> Parse(std::string_view text) {
    Number number{};
    return parseNumber(text, number) ? std::optional(number) : std::nullopt;
  }

  /// The pieces between commas that are numbers.
  static List<int> ParseList(std::string_view text);
  /// Two such lists have the same numbers in any order. Where the first leaves a place empty, anything may stand.
  static bool AreSameIDs(std::string_view first, std::string_view second);
  /// "x,y,z"
  static std::optional<Vector3> ParseVector(std::string_view text);
  /// The map's props of that kind.
  template <class Prop>
  static List<Ptr<Prop>> Props(PointType type) {
    List<Ptr<Prop>> found;
    for (const Ptr<Object>& prop : AllProps(type)) {
      if (const auto one = as<Prop>(prop)) found.add(one);
    }
    return found;
  }
  static List<Ptr<Object>> AllProps(PointType type);
  /// Where the dungeon stands; none on a map without a flow.
  static Ptr<GamePassState> State();

  // ---- Time

  static VInt Time() { return GameActorMgr::m_fActorTime(); }
  /// The length of this rendered frame.
  static VInt FrameTime();
  static VInt Milliseconds(int count) { return VInt(count) * Constants::TIME_RATIO_VINT; }
  /// Rounded up, as a countdown shows them: 0 once it has run out, where `ceilToInt` would say 1.
  static int WholeSeconds(VInt time) { return time > VInt::zero ? time.ceilToInt() : 0; }
  /// Of the battle, since the card came onto the field last.
  static int64_t MillisecondsInSight(const CardActor& card) {
    return (GameActorMgr::m_fActorBattleTime() - card.InSightTime).L() / VIntConst::PrecisionDiv1000;
  }

  // ---- Who is there

  static GameActorMgr& Actors() { return *GameActorMgr::Instance(); }
  static GameActorMgrHelper& Creator() { return *GameActorMgrHelper::Instance(); }
  static SceneActor* Hero() { return Actors().GetHero(); }
  static SceneActor* ActorByID(int64_t serialID) { return dynamic_cast<SceneActor*>(Actors().GetActorByID(serialID)); }
  /// A copy: whatever is done to one of them may change the registry's list.
  static List<SceneActor*> Monsters(int monsterID) { return Actors().GetActorsByMonsterID(monsterID); }
  static int64_t LocalRid();
  /// Also for a registry that has gone already.
  static void EnableAI(bool enable);

  // ---- One actor, which may be none

  /// -1 without monster data.
  static int MonsterID(const BaseSceneActor* actor);
  static bool IsMonster(const BaseSceneActor* actor, int monsterID);
  static bool HasHealth(const BaseSceneActor* actor);
  /// It has health, is not in the state of death, and stays longer than this update.
  static bool IsAlive(const SceneActor* actor);
  /// Monsters of that id without the bodies, which stay in the registry for some seconds.
  static int CountAlive(int monsterID);
  static bool IsInCombineSkill(const SceneActor* actor);
  static void SetInvincible(SceneActor* actor, bool isInvincible);
  static void SetIgnoreDamage(SceneActor* actor, bool ignores);
  static void SetInputEnabled(SceneActor* actor, bool isEnabled);
  static void AddBuff(SceneActor* actor, int buffID);
  static void GoIdle(SceneActor* actor);
  static void ForceDeath(SceneActor* actor);
  /// Its health bar appears or goes with the next events.
  static void ShowHeadBar(SceneActor* actor, bool isShown) {
    EventSys::AddEvent(EEventType::ActorUpdateShowHeadBar, actor, box(isShown));
  }
  /// These two set logic and view at once.
  static void PutOnGround(SceneActor& actor, VInt3 position);
  static void Place(SceneActor& actor, const VInt3& position, const VInt3& forward);
};

}  // namespace brelm

/*
 * Measures two loads on a crowd of fifty dummies: a single blow with a small or a large scope, and
 * a logic step over actors that carry standing buffs. Rows for damage and buffs are added to the
 * stage before it is entered, and the crowd is placed after that. Only the work handed to
 * `microsecondsOf` is timed.
 */
#include <benchmark/benchmark.h>

#include "actors/SceneActor.h"
#include "combat/FightStage.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/damage/ActorAttackedComponent.h"
#include "combat/damage/AttackInfoHandle.h"
#include "combat/damage/Fighter.h"
#include "combat/damage/records/CAttackedInfo.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector3.h"
#include "math/VInt.h"

namespace brelm {

/// `ratio` is the time of a blow on 50 victims by that of one on 5; `tick_us` that of a tick of 20 standing buffs on
/// each of 50 actors.
namespace {

double microsecondsOf(const Delegate<void()>& work) {
  const auto start = std::chrono::steady_clock::now();
  work();
  return std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - start).count();
}

/// Five near the hero, and the others in a ring further out.
List<SceneActor*> crowdOfFifty(FightStage& yard) {
  List<SceneActor*> crowd;
  // The first five stand 72 degrees apart at a distance of 1.5. The other 45 stand 8 degrees apart
  // at 5, which closes a circle too, as 45 * 8 = 360.
  for (int i = 0; i < 50; ++i)
    crowd.add(yard.dummy(Rotation::euler({0, static_cast<float>(i) * (i < 5 ? 72 : 8), 0}) * Vector3::forward *
                         (i < 5 ? 1.5f : 5.f)));
  return crowd;
}

void BlowOnFiftyAgainstFive(benchmark::State& state) {
  constexpr int kSmall = 7001, kLarge = 7002;
  FightStage yard;
  yard.addDamage(kSmall, "HardType: 1", "DamageScopeType: 1, DamageScopeParam1: 2500");
  yard.addDamage(kLarge, "HardType: 1", "DamageScopeType: 1, DamageScopeParam1: 9000");
  yard.enter();
  crowdOfFifty(yard);
  AttackInfoHandle::HitList hits;
  const auto blow = [&](int id) {
    // The frame and the making of the attack stay outside the clock. What is timed is the search
    // for victims and then each victim's own step, for which `hits` carries the victims over.
    yard.frame();
    const Ptr<CAttackedInfo> attack = CAttackedInfo::OfDamageRow(id, yard.hero()->attributeComponent.get());
    return microsecondsOf([&] {
      AttackInfoHandle::UpdateSkillDamage(attack, yard.hero()->fightLogicComponent.get(), &hits, false);
      for (SceneActor* victim : hits) victim->attackedComponent->UpdateLogic(VInt::zero);
    });
  };
  double few = 0, many = 0;
  for (auto _ : state) {
    few += blow(kSmall);
    // The counts of victims are reported so that a reader can see whether the two scopes really
    // caught 5 and 50.
    state.counters["few"] = hits.count();
    many += blow(kLarge);
    state.counters["many"] = hits.count();
  }
  state.counters["ratio"] = many / few;
  state.counters["fifty_us"] = many / static_cast<double>(state.iterations());
}
BENCHMARK(BlowOnFiftyAgainstFive)->Iterations(200);

void TickOfAThousandBuffs(benchmark::State& state) {
  FightStage yard;
  yard.addBuff(7000, "Lasttime: -1", "effectKind: 47, effectType: [2], effectValue: [10], duration: -1");
  yard.enter();
  const List<SceneActor*> crowd = crowdOfFifty(yard);
  // Dividing by 20 gives each actor its buffs in a row: 0 to 19 go to the first, 980 to 999 to the
  // last.
  for (int i = 0; i < 20 * crowd.count(); ++i) Fighter::AddBuff(crowd[i / 20], 7000);
  double time = 0;
  for (auto _ : state) {
    time += microsecondsOf([&] {
      for (SceneActor* actor : crowd) actor->buffComponent->UpdateLogic(VInt::Num0_01);
    });
  }
  state.counters["tick_us"] = time / static_cast<double>(state.iterations());
}
BENCHMARK(TickOfAThousandBuffs)->Iterations(1000);

}  // namespace

}  // namespace brelm

/*
 * Measures what adjustments add to the cost of a cast, and whether large tables make it slower.
 * The tables are filled before the player sits down; then plain and adjusted rounds alternate on
 * the same hero, so that both see the same conditions. Each round first sets the adjustments it
 * needs and then casts fifty times.
 */
#include <benchmark/benchmark.h>

#include "actors/components/ActorAttributeComponent.h"
#include "actors/states/StateEvents.h"
#include "client/Player.h"
#include "combat/skills/adjustments/SkillAdjustData.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"

namespace brelm {

/// A cast from its key to the queued entries, and back to rest. `ratio` is the time with five adjustments by that with
/// none; the argument is the number of further rows in the tables of skills, combos and adjustments.
namespace {

void Cast(benchmark::State& state) {
  Player player;
  std::string skills,
      displays = "- {ID: 10101, HardTime: [0, 360, 600], adjusttag: \"1\", Attack: [{ID: 10101, Time: [240, 300]}]}\n",
      combos, adjustments;
  // Five rows exist even with the argument 0, as the adjusted rounds use the ids 100,000 to
  // 100,004. With 10,000 the ids run on to 110,004.
  for (int64_t id = 100'000; id < 100'005 + state.range(0); ++id) {
    skills += concat("- {ID: ", id, "}\n");
    displays += concat("- {ID: ", id, "}\n");
    combos += concat("- {ID: {ID: ", id, ", ComboID: 1}, SkillID: ", id, ", NeedWeapon: ", id / 10, ", Key: A}\n");
    adjustments +=
        concat("- {ID: ", id, ", adjustType: 1, adjustGroupType: 1, effecttag: \"1\", Attack: [{RepeatTime: 1}]}\n");
  }
  player.addRows("ResSkillList", skills);
  player.addRows("ResSkillDisplayList", displays);
  player.addRows("ResComBoList", combos);
  player.addRows("ResSkillDisplayAdjustList", adjustments);
  player.sitDown();

  CardActor& hero = *Player::hero();
  SkillAdjustData& own = *hero.attributeComponent->m_skillAdjustData();
  const auto secondsOfCasts = [&](bool adjusted) {
    for (int id = 100'000; id < 100'005; ++id)
      adjusted ? own.AddAdjust(SkillAdjustType::SkillDisplay, id, 1, 0)
               : own.RemoveAdjust(SkillAdjustType::SkillDisplay, id, 1);
    double seconds = 0;
    for (int i = 0; i < 50; ++i) {
      // The clock covers the key press alone. The frame and the forced return to idle come after
      // it, so that the next press finds the hero at rest.
      const auto start = std::chrono::steady_clock::now();
      hero.comboComponent->PushComboByInputKey("A", false, false, nullptr, false, false, false);
      seconds += std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
      if (Player::playing() != 10101) state.SkipWithError("the hero has not cast");
      player.frame();
      IdleEvent idle;
      idle.IsForce = true;
      hero.TryChangeState(idle);
    }
    return seconds / 50;
  };
  double plain = 0, adjusted = 0;
  for (auto _ : state) {
    plain += secondsOfCasts(false);
    adjusted += secondsOfCasts(true);
  }
  // Each round returns the mean of its 50 casts, so the sum over 20 iterations is divided by 20 to
  // get seconds a cast, and then turned into microseconds.
  state.counters["plain_us"] = plain / static_cast<double>(state.iterations()) * 1e6;
  state.counters["ratio"] = adjusted / plain;
}
BENCHMARK(Cast)->Arg(0)->Arg(10'000)->Iterations(20);

}  // namespace

}  // namespace brelm

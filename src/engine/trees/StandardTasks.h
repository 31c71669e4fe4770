#pragma once
#include "engine/trees/NumberTasks.h"
#include "engine/trees/TreeAgent.h"

namespace engine {

namespace tree_tasks {
/// Draws from `low` up to, but without, `high`.
using Chance = int (*)(TreeAgent& agent, int low, int high);
void registerPlainTasks(Chance chance);
}  // namespace tree_tasks

/// Makes the tasks that every tree is built from known to tree files, on the numbers, the clock and the chance that the
/// game gives:
///
///   struct GameNumbers {
///     using Number = Fixed;
///     static Fixed now(TreeAgent&);
///     static Fixed random(TreeAgent&, Fixed low, Fixed high);
///     static int random(TreeAgent&, int low, int high);  // without the upper bound
///     static float toFloat(Fixed);
///     static Fixed fromFloat(float);
///   };
///
///   in order        Sequence, Selector, RandomSequence, RandomSelector, PrioritySelector, SelectorEvaluator
///   side by side    Parallel, ParallelSelector, ParallelComplete
///   around a child  Inverter, Repeater, ReturnSuccess, ReturnFailure, UntilSuccess, UntilFailure, Interrupt
///   actions         Idle, Wait, PerformInterruption, SetEnabled, RandomBool, RandomInt, LerpAngle
///   questions       IsEnabled
///   for Float, Int  Set_, _Abs, _Clamp, _Operator, _Comparison
///   for Bool        SetBool, BoolFlip, BoolOperator, BoolComparison
///   variables       SharedFloat, SharedInt, SharedBool, SharedString, SharedObject
template <class Numbers>
void registerStandardTasks() {
  using namespace tree_tasks;
  registerPlainTasks(&Numbers::random);
  registerNumberTasks<Numbers>("Float");
  using Lerp = LerpAngle<Numbers>;
  TypeBuilder<Lerp>("trees.LerpAngle")
      .template base<TreeTask>()
      .field("from", &Lerp::from)
      .field("to", &Lerp::to)
      .field("amount", &Lerp::amount)
      .field("result", &Lerp::result);
  using Pause = Wait<Numbers>;
  TypeBuilder<Pause>("trees.Wait")
      .template base<TreeTask>()
      .field("waitTime", &Pause::waitTime)
      .field("randomWait", &Pause::randomWait)
      .field("randomWaitMin", &Pause::randomWaitMin)
      .field("randomWaitMax", &Pause::randomWaitMax);
}

}  // namespace engine

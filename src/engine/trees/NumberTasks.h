#pragma once
#include <cmath>
#include <string>

#include "engine/math/Scalars.h"
#include "engine/trees/TreeTask.h"
#include "engine/trees/TreeVariable.h"

/// Tasks that count, for any type of number.
namespace engine::tree_tasks {

enum class Operation { Add, Subtract, Multiply, Divide, Min, Max, Modulo };
enum class Comparison { LessThan, LessThanOrEqualTo, EqualTo, NotEqualTo, GreaterThanOrEqualTo, GreaterThan };

struct Integers {
  using Number = int;
  static float toFloat(int value) { return static_cast<float>(value); }
  static int fromFloat(float value) { return static_cast<int>(value); }
};

template <class N>
N quotient(const N& a, const N& b) {
  if constexpr (std::is_integral_v<N>) {
    if (b == 0) throw InvalidOperation("division by zero");
    return static_cast<N>(int64_t{a} / int64_t{b});
  } else {
    return a / b;
  }
}

template <class Numbers, class N = typename Numbers::Number>
N remainder(const N& a, const N& b) {
  if constexpr (std::is_integral_v<N>) {
    if (b == 0) throw InvalidOperation("division by zero");
    return static_cast<N>(int64_t{a} % int64_t{b});
  } else {
    return Numbers::fromFloat(std::fmod(Numbers::toFloat(a), Numbers::toFloat(b)));
  }
}

template <class N>
struct SetNumber : TreeTask {
  Shared<N> value, result;
  TreeStatus onUpdate() override {
    *result = *value;
    return TreeStatus::Success;
  }
};

template <class N>
struct Absolute : TreeTask {
  Shared<N> variable;
  TreeStatus onUpdate() override {
    if (*variable < N()) *variable = N() - *variable;
    return TreeStatus::Success;
  }
};

template <class N>
struct Clamp : TreeTask {
  Shared<N> variable, min, max;
  TreeStatus onUpdate() override {
    *variable = *variable < *min ? *min : *max < *variable ? *max : *variable;
    return TreeStatus::Success;
  }
};

template <class Numbers, class N = typename Numbers::Number>
struct Operator : TreeTask {
  Operation operation = Operation::Add;
  Shared<N> first, second, result;
  TreeStatus onUpdate() override {
    *result = compute(*first, *second);
    return TreeStatus::Success;
  }
  N compute(const N& a, const N& b) const {
    switch (operation) {
      case Operation::Add:
        return a + b;
      case Operation::Subtract:
        return a - b;
      case Operation::Multiply:
        return a * b;
      case Operation::Divide:
        return quotient(a, b);
      case Operation::Min:
        return b < a ? b : a;
      case Operation::Max:
        return a < b ? b : a;
      case Operation::Modulo:
        return remainder<Numbers>(a, b);
    }
    return a;
  }
};

template <class N>
struct Compare : TreeConditional {
  Comparison operation = Comparison::LessThan;
  Shared<N> first, second;
  TreeStatus onUpdate() override {
    const bool isLess = *first < *second, isMore = *second < *first;
    const bool answers[] = {isLess, !isMore, !isLess && !isMore, isLess || isMore, !isLess, isMore};
    return answers[static_cast<int>(operation)] ? TreeStatus::Success : TreeStatus::Failure;
  }
};

/// The shorter way round the circle, in degrees.
template <class Numbers, class N = typename Numbers::Number>
struct LerpAngle : TreeTask {
  Shared<N> from, to, amount, result;
  TreeStatus onUpdate() override {
    *result = Numbers::fromFloat(lerpAngle(Numbers::toFloat(*from), Numbers::toFloat(*to), Numbers::toFloat(*amount)));
    return TreeStatus::Success;
  }
};

/// Goes on once more than the time has passed on the game's own clock; a pause does not count.
template <class Numbers, class N = typename Numbers::Number>
struct Wait : TreeTask {
  Shared<N> waitTime, randomWaitMin, randomWaitMax;
  Shared<bool> randomWait;
  N waitDuration{}, startTime{}, pauseTime{};

  Wait() { Wait::onReset(); }
  void onReset() override {
    waitTime = randomWaitMin = randomWaitMax = Numbers::fromFloat(1);
    randomWait = false;
  }
  void onStart() override {
    startTime = Numbers::now(agent());
    waitDuration = *randomWait ? Numbers::random(agent(), *randomWaitMin, *randomWaitMax) : *waitTime;
  }
  TreeStatus onUpdate() override {
    return startTime + waitDuration < Numbers::now(agent()) ? TreeStatus::Success : TreeStatus::Running;
  }
  void onPause(bool paused) override {
    if (paused) {
      pauseTime = Numbers::now(agent());
    } else {
      startTime = startTime + (Numbers::now(agent()) - pauseTime);
    }
  }
};

/// "FloatAbs", "FloatClamp" and so on.
template <class Numbers>
void registerNumberTasks(const std::string& kind) {
  using N = typename Numbers::Number;
  const std::string name = "trees." + kind;
  registerTreeVariable<N>("trees.Shared" + kind);
  TypeBuilder<SetNumber<N>>("trees.Set" + kind)
      .template base<TreeTask>()
      .field("value", &SetNumber<N>::value)
      .field("result", &SetNumber<N>::result);
  TypeBuilder<Absolute<N>>(name + "Abs").template base<TreeTask>().field("variable", &Absolute<N>::variable);
  TypeBuilder<Clamp<N>>(name + "Clamp")
      .template base<TreeTask>()
      .field("variable", &Clamp<N>::variable)
      .field("min", &Clamp<N>::min)
      .field("max", &Clamp<N>::max);
  using Op = Operator<Numbers>;
  TypeBuilder<Op>(name + "Operator")
      .template base<TreeTask>()
      .field("operation", &Op::operation)
      .field("first", &Op::first)
      .field("second", &Op::second)
      .field("result", &Op::result);
  TypeBuilder<Compare<N>>(name + "Comparison")
      .template base<TreeConditional>()
      .field("operation", &Compare<N>::operation)
      .field("first", &Compare<N>::first)
      .field("second", &Compare<N>::second);
}

}  // namespace engine::tree_tasks

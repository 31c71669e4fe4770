#pragma once
#include <optional>
#include <span>
#include <vector>

#include "engine/animation/AnimatorPlan.h"
#include "engine/animation/ClipRun.h"

namespace engine {

/// One layer of an animator on its way from state to state. Inner part of this folder.
class StateMachine {
 public:
  /// A state that is being played; none has no state.
  struct Stay {
    const AnimatorPlan::State* state = nullptr;
    ClipRun run;
  };
  /// What a step brings besides the new pose.
  struct Outcome {
    std::vector<AnimationEvent> due;
    Vector3 moved;
  };

  /// Begins with the first state. The plan must outlive this.
  StateMachine(const AnimatorPlan& plan, const AnimatorPlan::Layer& layer);

  /// Goes to the state in the next step; the latest request counts. The fade is a part of the length of the state that
  /// is left, and 0 changes at once.
  void request(int state, double rounds, float fade) { request_ = {state, rounds, fade}; }
  /// Seconds of the animator's own time.
  void advance(double seconds, std::span<const double> parameters, Outcome& outcome);

  const AnimatorPlan::Layer& layer() const noexcept { return *layer_; }
  const Stay& current() const noexcept { return current_; }
  /// The state that is being faded to, or none.
  const Stay& next() const noexcept { return next_; }
  /// How far the fade has come.
  float faded() const { return next_.state ? static_cast<float>(faded_ / fadeSeconds_) : 0; }
  /// The speed that the state has by itself.
  static double speedOf(const AnimatorPlan::State& state, std::span<const double> parameters);

 private:
  struct Request {
    int state;
    double rounds;
    float fade;
  };

  void enter(const Request& request, std::span<const double> parameters);
  /// The state whose condition has come true, or -1.
  int findDue(std::span<const double> parameters);
  void goOn(std::span<const double> parameters, Outcome& outcome);
  bool holds(const AnimatorPlan::State& state, std::span<const double> parameters) const;
  void step(Stay& stay, double seconds, float weight, std::span<const double> parameters, Outcome& outcome);
  Stay stay(int state, double rounds) const;

  const AnimatorPlan* plan_;
  const AnimatorPlan::Layer* layer_;
  Stay current_, next_;
  double faded_ = 0, fadeSeconds_ = 0;
  /// For each state whether its condition has had its turn. It gets another one when it has been false meanwhile.
  std::vector<bool> isSpent_;
  std::optional<Request> request_;
};

}  // namespace engine

/*
 * Runs one layer of a plan, with one state that plays and, during a fade, a second one that it is
 * going to. Each advance first chooses where to go: a request comes before a condition, and a
 * condition before the next state at the end of a clip. Then it moves both states on and adds
 * their events and weighted movement to the outcome. It points into the plan, which must therefore
 * live as long as it does.
 */
#include "engine/animation/StateMachine.h"

namespace engine {

StateMachine::StateMachine(const AnimatorPlan& plan, const AnimatorPlan::Layer& layer)
    : plan_(&plan), layer_(&layer), isSpent_(layer.states.size()) {
  // Without states there is no current one, and advance returns at once.
  if (!layer.states.empty()) current_ = stay(0, 0);
}

StateMachine::Stay StateMachine::stay(int state, double rounds) const {
  const AnimatorPlan::State& entered = layer_->states[static_cast<size_t>(state)];
  const Ptr<AnimationClip> clip = entered.clip < 0 ? Ptr<AnimationClip>() : plan_->clips[entered.clip];
  return {&entered, ClipRun(clip, entered.loops, rounds)};
}

double StateMachine::speedOf(const AnimatorPlan::State& state, std::span<const double> parameters) {
  const double factor = state.speedBy < 0 ? 1 : parameters[static_cast<size_t>(state.speedBy)];
  return static_cast<double>(state.speed) * factor;
}

void StateMachine::advance(double seconds, std::span<const double> parameters, Outcome& outcome) {
  if (!current_.state) return;
  // Called even when a request wins, because it keeps isSpent_ up to date. A state that was due in
  // the same frame is then spent and doesn't follow the request.
  const int due = findDue(parameters);
  if (request_) {
    enter(*request_, parameters);
    request_.reset();
  } else if (due >= 0) {
    // A state entered by its conditions brings its own fade, while goOn takes the fade of the
    // state that ends.
    enter({due, 0, layer_->states[static_cast<size_t>(due)].fade}, parameters);
  } else {
    goOn(parameters, outcome);
  }
  if (next_.state) {
    // Fades count real time, so they also go forward when seconds is negative.
    faded_ = std::min(faded_ + std::abs(seconds), fadeSeconds_);
    step(next_, seconds, faded(), parameters, outcome);
  }
  step(current_, seconds, 1 - faded(), parameters, outcome);
  if (next_.state && faded_ >= fadeSeconds_) current_ = std::exchange(next_, {});
}

void StateMachine::step(Stay& stay, double seconds, float weight, std::span<const double> parameters,
                        Outcome& outcome) {
  const AnimationClip* clip = stay.run.clip().raw();
  const bool carries = clip && clip->move.keyCount() > 0;
  const Vector3 before = carries ? clip->movedAt(stay.run.rounds(), stay.run.isLooping()) : Vector3();
  stay.run.advance(seconds * speedOf(*stay.state, parameters), outcome.due);
  // What is added is the way covered in this step, not the place, so two states in a fade can
  // share it by weight.
  if (carries) outcome.moved += (clip->movedAt(stay.run.rounds(), stay.run.isLooping()) - before) * weight;
}

// A new fade begins where the one before was going to.
void StateMachine::enter(const Request& request, std::span<const double> parameters) {
  if (next_.state) current_ = std::exchange(next_, {});
  const AnimationClip* left = current_.run.clip().raw();
  const double speed = std::abs(speedOf(*current_.state, parameters));
  // The fade is a part of the time that the state being left takes. A clip of 2 seconds at speed 2
  // takes 1, so a fade of 0.25 lasts 0.25 seconds. Without a clip it is 0, and the new state
  // replaces the old one at once.
  const double length = left ? static_cast<double>(left->length) / (speed > 0 ? speed : 1) : 0;
  fadeSeconds_ = static_cast<double>(request.fade) * length;
  faded_ = 0;
  (fadeSeconds_ > 0 ? next_ : current_) = stay(request.state, request.rounds);
}

// A condition that still holds must not bring back what has led on to another state, or was left by a request.
int StateMachine::findDue(std::span<const double> parameters) {
  // During a fade the state that it leads to counts as the present one.
  const AnimatorPlan::State& heading = next_.state ? *next_.state : *current_.state;
  // While the conditions of the present state hold, no other state becomes due by its own.
  const bool stays = !heading.when.empty() && holds(heading, parameters);
  int due = -1;
  for (size_t i = 0; i < layer_->states.size(); ++i) {
    const AnimatorPlan::State& state = layer_->states[i];
    if (state.when.empty() || !holds(state, parameters)) {
      // Conditions that fail once make the state available again.
      isSpent_[i] = false;
    } else if (&state == &heading) {
      isSpent_[i] = true;
    } else if (!stays && due < 0 && !isSpent_[i]) {
      // The first state in order wins. Later ones that hold as well aren't spent and may still get
      // their turn.
      isSpent_[i] = true;
      due = static_cast<int>(i);
    }
  }
  return due;
}

void StateMachine::goOn(std::span<const double> parameters, Outcome& outcome) {
  const AnimatorPlan::State& heading = *current_.state;
  // The state was shown at its end for one frame, so that whoever waits for that has seen it. The time since then
  // belongs to the next one.
  if (next_.state || heading.next < 0 || current_.run.rounds() < 1) return;
  const float length = current_.run.clip().raw() ? current_.run.clip().raw()->length : 0;
  const double speed = speedOf(heading, parameters);
  // At 1.25 rounds of a 2 second clip at speed 2, the end was passed 0.25 seconds ago.
  const double late = speed > 0 ? (current_.run.rounds() - 1) * static_cast<double>(length) / speed : 0;
  enter({heading.next, 0, heading.fade}, parameters);
  if (next_.state) {
    // Weight 0 makes up for the lost time and collects events, but adds no movement for a state
    // that is just fading in.
    step(next_, late, 0, parameters, outcome);
  } else {
    step(current_, late, 1, parameters, outcome);
  }
}

bool StateMachine::holds(const AnimatorPlan::State& state, std::span<const double> parameters) const {
  for (const AnimatorPlan::Condition& condition : state.when) {
    const auto index = static_cast<size_t>(condition.parameter);
    const bool reaches = plan_->parameters[index].kind == Value::Kind::Number;
    // A Number must reach the value, so 0.5 holds for 0.5 and 0.7 but not for 0.4. The other kinds
    // must be equal to it.
    if (reaches ? parameters[index] < condition.value : parameters[index] != condition.value) return false;
  }
  return true;
}

}  // namespace engine

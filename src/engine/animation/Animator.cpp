#include "engine/animation/Animator.h"

#include "engine/animation/AnimatorController.h"
#include "engine/animation/Pose.h"
#include "engine/animation/StateMachine.h"
#include "engine/render/Active.h"
#include "engine/render/shapes/Renderer.h"
#include "engine/scene/Clock.h"
#include "engine/scene/SceneObject.h"

namespace engine {

struct Animator::Run {
  Ptr<const AnimatorPlan> plan;
  std::vector<StateMachine> layers;
  std::vector<float> weights;
  std::vector<double> parameters;
  Pose pose;
  List<Ptr<Renderer>> renderers;
  /// Of the model, when it began.
  uint32_t activation = 0;

  void restart(const Ptr<SceneObject>& model) {
    activation = model->activation();
    layers.clear();
    for (const AnimatorPlan::Layer& layer : plan.raw()->layers) layers.emplace_back(*plan.raw(), layer);
    pose.bind(model->transform(), plan.raw()->paths);
    renderers = model->componentsInChildren<Renderer>(true);
  }
  StateMachine* layer(int index) {
    const auto place = static_cast<size_t>(index);
    return place < layers.size() ? &layers[place] : nullptr;
  }
  float lengthOf(const AnimatorPlan::State& state, float speed) const {
    const AnimationClip* clip = state.clip < 0 ? nullptr : plan.raw()->clips[state.clip].raw();
    const double length = clip ? static_cast<double>(clip->length) : 0;
    // Backwards it lasts as long as forwards; who multiplies by the animator's speed gets the length of the state.
    const double pace = std::abs(StateMachine::speedOf(state, parameters)) * static_cast<double>(speed);
    return length > 0 ? static_cast<float>(pace == 0 ? HUGE_VAL : length / pace) : 0;
  }
};

Animator::Animator() = default;
Animator::~Animator() = default;

// ---- What runs

Animator::Run& Animator::run() const {
  const AnimatorPlan* plan = controller_ ? controller_->plan().raw() : nullptr;
  if (run_ && run_->plan.raw() == plan) {
    if (plan && object()->isActive() && run_->activation != object()->activation()) run_->restart(object());
    return *run_;
  }
  auto run = std::make_unique<Run>();
  if (run_) run->pose = std::move(run_->pose);
  run->plan = plan;
  if (plan) {
    for (const AnimatorPlan::Layer& layer : plan->layers) run->weights.push_back(layer.weight);
    for (const AnimatorPlan::Parameter& one : plan->parameters) run->parameters.push_back(one.start);
    run->restart(object());
  }
  run_ = std::move(run);
  return *run_;
}

void Animator::setController(const Ptr<AnimatorController>& controller) {
  controller_ = controller;
  if (object()->isActive()) rebind();
}

void Animator::rebind() {
  const Run* before = run_.get();
  Run& run = this->run();
  if (&run == before && run.plan.raw()) run.restart(object());
}

void Animator::onEnable() { Active<Animator>::add(this); }
void Animator::onDisable() { Active<Animator>::remove(this); }

// ---- Playing

void Animator::play(HashedName state, int layer, float normalizedTime) { crossFade(state, 0, layer, normalizedTime); }

void Animator::crossFade(HashedName state, float normalizedDuration, int layer, float normalizedTime) {
  StateMachine* machine = object()->isActive() ? run().layer(layer) : nullptr;
  const int found = machine ? machine->layer().find(state) : -1;
  if (found >= 0) machine->request(found, static_cast<double>(normalizedTime), normalizedDuration);
}

void Animator::update(float seconds) {
  if (object()->isActive()) evaluate(seconds, true);
}

void Animator::passFrame() {
  const bool seen = cullingMode == CullingMode::AlwaysAnimate || isSeen();
  if (!seen && cullingMode == CullingMode::CullCompletely) return;
  evaluate(updateMode == UpdateMode::Normal ? Clock::delta() : Clock::unscaledDelta(), seen);
}

// A model without renderers cannot be out of sight.
bool Animator::isSeen() const {
  bool any = false;
  for (const Ptr<Renderer>& renderer : run().renderers) {
    if (!renderer) continue;
    if (renderer->isSeen()) return true;
    any = true;
  }
  return !any;
}

void Animator::evaluate(float seconds, bool movesBones) {
  const Ptr<Animator> held(this);
  Run& run = this->run();
  if (run.layers.empty()) return;
  StateMachine::Outcome outcome;
  const double passed = static_cast<double>(seconds) * static_cast<double>(speed);
  for (size_t i = 0; i < run.layers.size(); ++i) {
    // Only the first layer carries the model.
    const Vector3 moved = outcome.moved;
    run.layers[i].advance(passed, run.parameters, outcome);
    if (i > 0) outcome.moved = moved;
  }
  if (movesBones) showPose();
  carry(outcome.moved);
  if (!outcome.due.empty()) ClipRun::send(outcome.due, object());
}

void Animator::showPose() {
  Run& run = *run_;
  for (size_t i = 0; i < run.layers.size(); ++i) {
    const StateMachine& layer = run.layers[i];
    if (!layer.current().state) continue;
    const float weight = i == 0 ? 1 : run.weights[i], next = weight * layer.faded(), left = weight - next;
    // The second one covers its part of the first.
    run.pose.mix(layer.current().state->clip, layer.current().run.seconds(), next < 1 ? left / (1 - next) : 0);
    if (next > 0) run.pose.mix(layer.next().state->clip, layer.next().run.seconds(), next);
  }
  run.pose.show();
}

void Animator::carry(const Vector3& way) {
  deltaPosition_ = way == Vector3::zero ? Vector3::zero : transform()->toWorldVector(way);
  bool isCarried = false;
  const Ptr<SceneObject> model = object();
  model->tell(Callback::AnimatorMove, [&](Component& component) {
    isCarried = true;
    component.onAnimatorMove();
  });
  if (isCarried || !rootMotion || way == Vector3::zero || !model) return;
  transform()->setPosition(transform()->position() + deltaPosition_);
}

// ---- What it plays

bool Animator::hasState(HashedName state, int layer) const {
  const StateMachine* machine = run().layer(layer);
  return machine && machine->layer().find(state) >= 0;
}

float Animator::lengthOf(HashedName state, int layer) const {
  const StateMachine* machine = run().layer(layer);
  const int found = machine ? machine->layer().find(state) : -1;
  return found < 0 ? 0 : run().lengthOf(machine->layer().states[static_cast<size_t>(found)], speed);
}

AnimatorStateInfo Animator::infoOf(int layer, bool next) const {
  Run& run = this->run();
  const StateMachine* machine = run.layer(layer);
  if (!machine) return {};
  const StateMachine::Stay& stay = next ? machine->next() : machine->current();
  if (!stay.state) return {};
  const Ptr<AnimationClip>& clip = stay.run.clip();
  return {.nameHash = stay.state->hash,
          .pathHash = stay.state->pathHash,
          .normalizedTime = static_cast<float>(stay.run.rounds()),
          .length = run.lengthOf(*stay.state, speed),
          .loop = stay.run.isLooping(),
          .clip = clip};
}

AnimatorStateInfo Animator::currentState(int layer) const { return infoOf(layer, false); }
AnimatorStateInfo Animator::nextState(int layer) const { return infoOf(layer, true); }

bool Animator::isInTransition(int layer) const {
  const StateMachine* machine = run().layer(layer);
  return machine && machine->next().state;
}

int Animator::layerCount() const { return static_cast<int>(run().layers.size()); }

float Animator::layerWeight(int layer) const {
  const Run& run = this->run();
  const auto index = static_cast<size_t>(layer);
  return index < run.weights.size() ? run.weights[index] : 0;
}

void Animator::setLayerWeight(int layer, float weight) {
  Run& run = this->run();
  const auto index = static_cast<size_t>(layer);
  if (index < run.weights.size()) run.weights[index] = clamp01(weight);
}

// ---- Parameters

void Animator::setParameter(HashedName name, double value) {
  Run& run = this->run();
  const int index = run.plan.raw() ? run.plan.raw()->findParameter(name) : -1;
  if (index >= 0) run.parameters[static_cast<size_t>(index)] = value;
}

double Animator::parameter(HashedName name) const {
  const Run& run = this->run();
  const int index = run.plan.raw() ? run.plan.raw()->findParameter(name) : -1;
  return index >= 0 ? run.parameters[static_cast<size_t>(index)] : 0;
}

int32_t Animator::getInt(HashedName name) const { return truncateTo<int32_t>(parameter(name)); }

}  // namespace engine

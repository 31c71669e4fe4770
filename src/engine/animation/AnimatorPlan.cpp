/*
 * Turns a controller into a plan in which states, parameters and clips refer to each other by
 * index instead of by name. The parameters come first, because the states look up their speeds and
 * conditions among them. Then each layer adds its states and puts their clips into one list that
 * the layers share, and the paths are gathered from that list at the end. A controller with a base
 * copies the base's plan instead and exchanges clips in it.
 */
#include "engine/animation/AnimatorPlan.h"

#include "engine/animation/AnimatorController.h"
#include "engine/base/Log.h"

namespace engine {
namespace {

constexpr const char* kFirstLayer = "Base";

/// A parameter is declared by its type or by the value that it begins with.
AnimatorPlan::Parameter parameterOf(const std::string& name, const Value& declared) {
  using Kind = Value::Kind;
  const int32_t hash = nameHash(name);
  if (declared.kind() == Kind::Bool) return {name, hash, Kind::Bool, declared.boolean() ? 1.0 : 0.0};
  if (declared.isNumber()) return {name, hash, declared.kind(), declared.number()};
  if (declared == Value("bool")) return {name, hash, Kind::Bool, 0};
  if (declared == Value("int")) return {name, hash, Kind::Integer, 0};
  // An unknown word is logged and then treated like "float", so the parameter still gets its index
  // and begins at 0.
  if (declared != Value("float")) Log::error(concat("the animator parameter \"", name, "\" is no bool, int or float"));
  return {name, hash, Kind::Number, 0};
}

void logFault(const AnimatorController& controller, const std::string& state, std::string_view fault,
              const std::string& name) {
  Log::error(concat("controller \"", controller.name(), "\", state \"", state, "\": ", fault, " \"", name, "\""));
}

}  // namespace

int AnimatorPlan::Layer::find(HashedName state) const {
  for (size_t i = 0; i < states.size(); ++i) {
    if (states[i].hash == state.hash() || states[i].pathHash == state.hash()) return static_cast<int>(i);
  }
  return -1;
}

int AnimatorPlan::findParameter(HashedName name) const {
  for (size_t i = 0; i < parameters.size(); ++i) {
    if (parameters[i].hash == name.hash()) return static_cast<int>(i);
  }
  return -1;
}

Ptr<const AnimatorPlan> AnimatorPlan::of(const AnimatorController& controller) {
  const auto plan = make<AnimatorPlan>();
  if (const AnimatorController* base = controller.base().get()) {
    *plan = *base->plan().raw();
    // Clips are exchanged in place, so the indices that the copied states hold stay right.
    for (Ptr<AnimationClip>& clip : plan->clips) {
      if (const auto* other = clip ? controller.exchangedClips.get(clip->name()) : nullptr) clip = *other;
    }
    // The copied paths still belong to the base's clips, so they are gathered again from the
    // exchanged ones.
    plan->paths = make<ClipPaths>(plan->clips);
    return plan;
  }
  for (const auto& [name, declared] : controller.parameters) plan->parameters.push_back(parameterOf(name, declared));
  plan->addLayer(controller, kFirstLayer, 1, controller.states);
  for (const AnimatorLayer& layer : controller.layers) {
    plan->addLayer(controller, layer.name, layer.weight, layer.states);
  }
  plan->paths = make<ClipPaths>(plan->clips);
  return plan;
}

void AnimatorPlan::addLayer(const AnimatorController& controller, const std::string& name, float weight,
                            const OrderedMap<std::string, AnimatorState>& states) {
  Layer& layer = layers.emplace_back(Layer{name, weight, {}});
  for (const auto& [stateName, state] : states) addState(controller, layer, stateName, state);
  size_t i = 0;
  // Next states need this second pass, since a state may name one that comes after it. Both passes
  // walk the same map and addState adds one state each time, so i stays in step.
  for (const auto& [stateName, state] : states) {
    State& planned = layer.states[i++];
    if (state.next.empty()) continue;
    planned.next = layer.find(state.next);
    if (planned.next < 0) logFault(controller, stateName, "there is no next state", state.next);
  }
}

void AnimatorPlan::addState(const AnimatorController& controller, Layer& layer, const std::string& name,
                            const AnimatorState& state) {
  // With the name "Run" in the layer "Base", the state answers to "Run" and to "Base.Run".
  State planned{.name = name,
                .hash = nameHash(name),
                .pathHash = nameHash(layer.name + "." + name),
                .loops = state.loop || (state.clip && state.clip->loops),
                .speed = state.speed,
                .fade = state.fade,
                .when = {}};
  if (state.clip) {
    planned.clip = clips.indexOf(state.clip);
    if (planned.clip < 0) {
      // The count before adding is the index that the new clip gets. A clip used by several
      // states, also in other layers, is found again above.
      planned.clip = clips.count();
      clips.add(state.clip);
    }
  }
  if (!state.speedBy.empty()) {
    planned.speedBy = findParameter(state.speedBy);
    if (planned.speedBy < 0) logFault(controller, name, "there is no parameter", state.speedBy);
  }
  for (const auto& [parameter, value] : state.when) {
    const int index = findParameter(parameter);
    // Only the faulty condition is dropped. If no other is left, the state has none and isn't
    // entered by conditions at all.
    if (index < 0) {
      logFault(controller, name, "there is no parameter", parameter);
    } else {
      // True becomes 1 and false 0, as in the start values of the parameters.
      planned.when.push_back({index, value.kind() == Value::Kind::Bool ? value.boolean() : value.number()});
    }
  }
  layer.states.push_back(std::move(planned));
}

}  // namespace engine

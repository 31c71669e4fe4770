#pragma once
#include <string>
#include <vector>

#include "engine/animation/ClipPaths.h"
#include "engine/animation/HashedName.h"

namespace engine {

class AnimatorController;
struct AnimatorState;

/// What a controller says, with all names looked up, as animators use it. Never changed after it was made. Inner part
/// of this folder.
class AnimatorPlan : public Object {
 public:
  struct Parameter {
    std::string name;
    int32_t hash;
    Value::Kind kind;
    double start;
  };
  struct Condition {
    int parameter;
    double value;
  };
  struct State {
    std::string name;
    int32_t hash, pathHash;
    /// An index, or -1 for a state in which nothing moves.
    int clip = -1;
    bool loops;
    float speed;
    /// The parameter by which the speed is multiplied, or -1.
    int speedBy = -1;
    /// The state that follows at the end, or -1.
    int next = -1;
    float fade;
    std::vector<Condition> when;
  };
  struct Layer {
    std::string name;
    float weight;
    std::vector<State> states;
    /// By the state's name or "layer.state"; -1 when there is none.
    int find(HashedName state) const;
  };

  std::vector<Parameter> parameters;
  std::vector<Layer> layers;
  /// In the order of the states, each once.
  List<Ptr<AnimationClip>> clips;
  Ptr<const ClipPaths> paths;

  /// -1 when there is none.
  int findParameter(HashedName name) const;

  /// Logs what leads nowhere and leaves it out.
  static Ptr<const AnimatorPlan> of(const AnimatorController& controller);

 private:
  void addLayer(const AnimatorController& controller, const std::string& name, float weight,
                const OrderedMap<std::string, AnimatorState>& states);
  void addState(const AnimatorController& controller, Layer& layer, const std::string& name,
                const AnimatorState& state);
};

}  // namespace engine

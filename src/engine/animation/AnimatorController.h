#pragma once
#include <string>

#include "engine/animation/AnimationClip.h"

namespace engine {

class AnimatorPlan;

/// One thing that a model can be busy with.
struct AnimatorState {
  /// None: nothing moves, and the state is over at once.
  Ptr<AnimationClip> clip;
  /// A clip that loops by itself does so in every state.
  bool loop = false;
  float speed = 1;
  /// A number among the parameters by which the speed is multiplied. Below 0 the clip runs backwards.
  std::string speedBy;
  /// The state that follows when the clip has come to its end.
  std::string next;
  /// How long going on to `next`, or coming here by `when`, takes: a part of the length of the state that is left.
  float fade = 0;
  /// Entered as soon as all these parameters hold, and again only after they did not: a number with a fraction must be
  /// reached, anything else equal.
  OrderedMap<std::string, Value> when;
};

/// States that play beside those of the layers before, over their pose.
struct AnimatorLayer {
  std::string name;
  float weight = 1;
  OrderedMap<std::string, AnimatorState> states;
};

/// What an animator can play, and what leads from one state to the next. The first state of a layer is where it starts.
///
///   controller: door
///   parameters: {Shut: bool, Push: 1.0}        # a type, or the value to begin with
///   states:
///     open:    {clip: $open.clip, loop: true}
///     closing: {clip: $closing.clip, next: closed, fade: 0.1, when: {Shut: true}}
///     closed:  {clip: $closed.clip}
///   layers:                                    # further ones; that of `states` is called "Base"
///     - {name: Hits, weight: 0.5, states: {none: {}, hit: {clip: $hit.clip, next: none}}}
///
/// An override controller takes all this from another one and exchanges clips, by name:
///
///   controller: heavy_door
///   base: $door.controller
///   clips: {open: $heavy_open.clip}
class AnimatorController : public Asset {
 public:
  AnimatorController();
  ~AnimatorController() override;

  // What the file says. Complete before anybody plays it.
  /// Types ("bool", "int", "float") or first values.
  OrderedMap<std::string, Value> parameters;
  OrderedMap<std::string, AnimatorState> states;
  List<AnimatorLayer> layers;
  /// What an override controller plays in place of the clips of these names.
  OrderedMap<std::string, Ptr<AnimationClip>> exchangedClips;

  /// The controller whose states an override controller plays. Without its base it has none.
  const Ptr<AnimatorController>& base() const noexcept { return base_; }
  void setBase(const Ptr<AnimatorController>& base);

  /// All clips in the order of the states, each once.
  const List<Ptr<AnimationClip>>& clips() const;

  /// For animators: the same until something here changes.
  const Ptr<const AnimatorPlan>& plan() const;

 protected:
  void readText(const TextNode& text) override;

 private:
  Ptr<AnimatorController> base_;
  mutable Ptr<const AnimatorPlan> plan_;
};

}  // namespace engine

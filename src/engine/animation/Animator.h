#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/animation/HashedName.h"
#include "engine/animation/Playback.h"
#include "engine/base/Containers.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace engine {

class AnimationClip;
class AnimatorController;
class AnimatorPlan;
class Renderer;

/// What an animator tells about a state that it plays. No state: all numbers are 0 and no name fits.
struct AnimatorStateInfo {
  /// Of "run" and of "Base.run".
  int32_t nameHash = 0, pathHash = 0;
  /// 0.5 in the middle, and on beyond 1, also when the state doesn't loop.
  float normalizedTime = 0;
  /// Seconds from beginning to end at the present speed: infinite while it stands still.
  float length = 0;
  bool loop = false;
  Ptr<AnimationClip> clip;

  /// Either name will do.
  bool isName(HashedName name) const { return name.hash() != 0 && (name == nameHash || name == pathHash); }
};

/// Plays the states of a controller on the model that it belongs to: moves bones, makes the calls of the clips, and
/// carries the object along.
///
/// Whatever is asked to play begins with the next evaluation, in the animation step of the frame or in `update`; until
/// then all queries tell the old state. On an inactive object nothing moves and requests are ignored; when it is
/// activated again it starts anew. A disabled animator stands still and keeps its state.
///
/// States, parameters and layers that the controller doesn't have are ignored, or answered with nothing.
class Animator : public Component {
 public:
  enum class UpdateMode { Normal, Unscaled };

  Animator();
  ~Animator() override;

  const Ptr<AnimatorController>& controller() const noexcept { return controller_; }
  /// Starts with its first state.
  void setController(const Ptr<AnimatorController>& controller);
  /// Begins anew with the first states. Parameters and weights stay.
  void rebind();

  // ---- Playing. Times are parts of the state's length.

  void play(HashedName state, int layer = 0, float normalizedTime = 0);
  /// The fade lasts a part of the length of the state that is left.
  void crossFade(HashedName state, float normalizedDuration, int layer = 0, float normalizedTime = 0);
  /// Evaluates at once: what was asked for begins, then so many seconds pass.
  void update(float seconds);

  /// Below 0 everything runs backwards.
  float speed = 1;
  UpdateMode updateMode = UpdateMode::Normal;
  CullingMode cullingMode = CullingMode::AlwaysAnimate;

  // ---- What it plays

  bool hasState(HashedName state, int layer = 0) const;
  /// In seconds at the present speed, also on an inactive object.
  float lengthOf(HashedName state, int layer = 0) const;
  /// During a fade the state that is left.
  AnimatorStateInfo currentState(int layer = 0) const;
  /// The state that is being faded to.
  AnimatorStateInfo nextState(int layer = 0) const;
  bool isInTransition(int layer = 0) const;

  int layerCount() const;
  float layerWeight(int layer) const;
  void setLayerWeight(int layer, float weight);

  // ---- Parameters. Each can be read and written as any kind.

  void setBool(HashedName name, bool value) { setParameter(name, value ? 1 : 0); }
  void setInt(HashedName name, int32_t value) { setParameter(name, value); }
  void setFloat(HashedName name, float value) { setParameter(name, static_cast<double>(value)); }
  bool getBool(HashedName name) const { return parameter(name) != 0; }
  int32_t getInt(HashedName name) const;
  float getFloat(HashedName name) const { return static_cast<float>(parameter(name)); }

  // ---- Root motion

  /// The clips carry the object along. When a component on the object overrides `onAnimatorMove`, nothing else moves
  /// it.
  bool rootMotion = true;
  /// How far the last evaluation carries it, in the world.
  const Vector3& deltaPosition() const noexcept { return deltaPosition_; }

  /// The part that the frame plays.
  void passFrame();
  void onEnable() override;
  void onDisable() override;

 private:
  struct Run;

  /// What runs, made anew when the controller has changed, and begun anew when the object was switched on since.
  Run& run() const;
  void evaluate(float seconds, bool movesBones);
  void showPose();
  void carry(const Vector3& way);
  bool isSeen() const;
  void setParameter(HashedName name, double value);
  double parameter(HashedName name) const;
  AnimatorStateInfo infoOf(int layer, bool next) const;

  Ptr<AnimatorController> controller_;
  mutable std::unique_ptr<Run> run_;
  Vector3 deltaPosition_;
};

}  // namespace engine

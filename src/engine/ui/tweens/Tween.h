#pragma once
#include "engine/math/Curve.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/controls/UiCallbacks.h"

namespace engine {

/// Changes something over time, from a start to an end or back. Classes of their own say what that is.
///
/// Its factor tells where it stands: 0 is the start, 1 the end. While the tween is enabled the factor moves on in every
/// frame; one that plays once disables itself when it is through.
class Tween : public Component {
 public:
  enum class Style { Once, Loop, PingPong };
  enum class Method { Linear, EaseIn, EaseOut, EaseInOut, BounceIn, BounceOut };
  /// On which occasion of its window it plays, for who plays windows. The bits may be added up.
  enum UseType {
    Open = 1,
    Close = 2,
    OpenClose = 3,
    Normal = 4,
    Pause = 8,
    OutSight = 10,
    Resume = 16,
    InSight = 17,
    PauseResume = 24,
    InOrOutSight = 27
  };

  Style style = Style::Once;
  /// How the change is spread over the time. A curve counts in place of the method once it has keys.
  Method method = Method::Linear;
  Curve curve;
  /// Seconds from one end to the other.
  float duration = 1;
  /// Seconds from when it is enabled or reset until it begins; one that is through already does not wait.
  float delay = 0;
  bool ignoresTimeScale = true;

  int useType = Open;
  /// Whether its window plays it by itself.
  bool playsAutomatically = true;
  /// Tweens that are played together have the same.
  int group = 0;

  /// Called when one that plays once is through. Several tweens may share a list.
  Ptr<UiCallbacks> onFinished = make<UiCallbacks>();

  float factor() const noexcept { return factor_; }
  void setFactor(float factor) noexcept { factor_ = factor; }
  /// By how much the factor changes in a second; below 0 while it plays backwards.
  float step() const noexcept;

  /// Goes on from where it stands.
  virtual void play(bool forward = true);
  /// Turns round and goes on.
  void toggle() { play(!isForward_); }
  /// Back to where the present direction begins.
  void reset();
  /// Shows how things are at a factor, held to 0..1. The tween itself stays where it is.
  void sample(float factor, bool isFinished);

  virtual void setStartToCurrentValue() {}
  virtual void setEndToCurrentValue() {}

  /// Has the object's tween of that kind run from its start, and adds one if there is none.
  template <class T>
  static Ptr<T> begin(const Ptr<SceneObject>& object, float duration, float delay = 0) {
    Ptr<T> tween = object->component<T>();
    if (!tween) tween = object->addComponent<T>();
    static_cast<Tween&>(*tween).begin(duration, delay);
    return tween;
  }

  // A class that overrides one of these calls it as well.
  void onEnable() override { wait(); }
  void onFrame() override;
  /// Callbacks may hold whoever holds the tween: the circle ends with it. Other controls do the same.
  void onDestroy() override { onFinished = nullptr; }

 protected:
  /// The factor as the method or curve has bent it, which may leave 0..1.
  virtual void onUpdate(float factor, bool isFinished) = 0;

 private:
  void begin(float duration, float delay);
  void wait();
  bool isThrough() const noexcept;
  void advance(float seconds);

  float factor_ = 0;
  bool isForward_ = true;
  /// Time since it was enabled or reset, and the frame in which that was.
  float waited_ = 0;
  int waitsSince_ = 0;
};

}  // namespace engine

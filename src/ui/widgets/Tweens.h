#pragma once
#include "Ground.h"
#include "engine/ui/tweens/ValueTween.h"

/// Tweens for further targets. One that finds no target plays without an effect. `Begin` without a duration is at its
/// end at once.
namespace brelm {

/// A number that stops at `from` and `to` even where the curve overshoots.
class ClampedTween : public ValueTween<float> {
 protected:
  using ValueTween::ValueTween;
  void onUpdate(float factor, bool) override { setValue(lerp(from, to, factor)); }
};

/// Any number, through a getter and a setter.
class TweenFloat : public ClampedTween {
 public:
  using Setter = Delegate<void(float)>;
  using Getter = Delegate<float()>;

  static Ptr<TweenFloat> Begin(const Ptr<SceneObject>& object, float duration, float from, float to,
                               const Setter& setter, const Getter& getter);
  float value() const override { return getter ? getter() : 0; }
  void setValue(const float& value) override;
  void SetCurrentValueToStart() { setValue(from); }
  void SetCurrentValueToEnd() { setValue(to); }
  void onDestroy() override;

  Setter settter;
  Getter getter;
};

/// Counts in the label on its object, in whole numbers.
class TweenScore : public ClampedTween {
 public:
  TweenScore() : ClampedTween(1, 100) {}
  static Ptr<TweenScore> Begin(const Ptr<SceneObject>& object, float duration, float to);
  /// 0 for a text that is no number.
  float value() const override;
  void setValue(const float& value) override;
};

/// Moves the progress bar on its object.
class TweenSlider : public ClampedTween {
 public:
  TweenSlider() : ClampedTween(1, 1) {}
  static Ptr<TweenSlider> Begin(const Ptr<SceneObject>& object, float duration, float fill);
  float value() const override;
  void setValue(const float& value) override;
};

/// Switches an object: it is as `from` says at the very start, and as `to` says from the first step on.
class TweenActive : public Tween {
 public:
  static Ptr<TweenActive> Begin(const Ptr<SceneObject>& object, float duration, bool from, bool to);
  bool value() const;
  void setValue(bool active) const;
  void setStartToCurrentValue() override { from = value(); }
  void setEndToCurrentValue() override { to = value(); }
  void SetCurrentValueToStart() const { setValue(from); }
  void SetCurrentValueToEnd() const { setValue(to); }

  Ptr<SceneObject> go;
  bool from = false, to = false;

 protected:
  void onUpdate(float factor, bool) override { setValue(factor > 0 ? to : from); }
};

}  // namespace brelm

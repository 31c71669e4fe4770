#pragma once

namespace brelm {

/// A child of the display, which hears when the actor's model comes and goes.
class IActorInstComponent {
 public:
  /// The model is there.
  virtual void OnActorInst() {}
  /// Every child has it, and the actor counts as in view.
  virtual void OnActorAfterInst() {}
  /// It is about to go back to its pool.
  virtual void OnActorUnInst() {}

 protected:
  ~IActorInstComponent() = default;
};

/// One that also hears when the fine (`isNormal`) and the coarse model change places.
class IActorLodChangeComponent {
 public:
  virtual void OnBeforeLodChange(bool /*isNormal*/) {}
  virtual void OnLodChangeInst(bool /*isNormal*/) {}
  virtual void OnLodChangeInSight(bool /*isNormal*/) {}

 protected:
  ~IActorLodChangeComponent() = default;
};

}  // namespace brelm

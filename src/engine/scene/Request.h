#pragma once
#include "engine/base/Delegate.h"

namespace engine {

/// Work that is under way and ends in a later frame: a bundle, asset or scene being opened, a web request.
///
/// It is never done inside the call that started it. It turns done and calls its handlers together, in the completions
/// step of a frame, or inside the call that reads its result earlier.
class Request : public Object {
 public:
  using Handler = Delegate<void(const Ptr<Request>&)>;

  bool isDone() const noexcept { return done_; }
  /// 0 to 1, and 1 only when done.
  float progress() const;

  /// Called when the request is done; on one that is done already, at once.
  void addCompleted(const Handler& handler);
  /// Removes the last equal handler.
  void removeCompleted(const Handler& handler);
  /// Completes on the spot, waiting if there is no other way.
  void completeNow();

  /// For tests: frames until a request completes at the earliest. 1 unless set.
  static void setLeastFrames(int frames);

 protected:
  /// Kinds complete in this order within a frame, equal ones in the order of their start.
  enum class Kind { Bundle, Asset, Scene, Web };
  explicit Request(Kind kind) : kind_(kind) {}

  /// Puts the request under way; the last thing that a constructor does.
  void begin();
  /// Asked once a frame: does what there is to do, and tells whether the result is there.
  virtual bool poll() = 0;
  /// Does not return before the result is there.
  virtual void finish() = 0;
  /// How far the work itself has come, 0 to 1.
  virtual float workDone() const { return 0; }

 private:
  friend class FrameLoop;
  static void pollAll();
  void complete();

  Kind kind_;
  bool done_ = false;
  int startFrame_ = 0;
  Handler completed_;
};

}  // namespace engine

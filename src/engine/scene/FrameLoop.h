#pragma once
#include "engine/base/Delegate.h"

namespace engine {

/// The steps of a frame, in their order. What stands behind each is done by the scene itself, before the work that
/// other modules have added to the step.
enum class FrameStep {
  /// What other threads posted to the main thread, then events of the application. Added: native messages.
  Events,
  /// All clocks move on.
  Clocks,
  /// `onStart` of new components, then `onFixedStep`, once for each fixed step that has become due.
  FixedStep,
  /// After each fixed step. Added: contacts of colliders.
  Contacts,
  /// Added: touches and keys on their way through the UI cameras.
  Input,
  /// `onStart` of new components, then `onFrame`.
  Frame,
  /// Routines that wait for a frame or for time.
  Routines,
  /// Requests that are done. Added: audio, video.
  Completions,
  /// Added: animators, baked players, timelines, particles.
  Animation,
  /// `onStart` of new components, then `onLateFrame`.
  LateFrame,
  /// Added: the UI panels rebuild.
  Panels,
  /// Added: cameras draw. Left out when drawing is switched off.
  Render,
  /// `onDebugGui`.
  DebugGui,
  /// Routines that wait for the end of the frame.
  EndOfFrame,
  /// Destroyed objects go; scenes close and open.
  CleanUp,
};

/// The one place that says what happens when in a frame.
class FrameLoop {
 public:
  /// Runs the work in every frame, under a guard, after work of a lower order number and earlier work of the same.
  static void add(FrameStep step, const Delegate<void()>& work, int order = 0);
  static void remove(FrameStep step, const Delegate<void()>& work);

  /// Off for runs that only want the logic. On unless set.
  static void setDrawing(bool drawing);
  static bool isDrawing();

 private:
  friend class Engine;
  friend class Request;
  friend class RoutineRunner;
  static void run();
  static void runSteps();
  /// Counts frames from their very first step on, while the clocks still show the frame before.
  static int number();
  static void runAdded(FrameStep step);
};

}  // namespace engine

#pragma once
#include "Ground.h"
#include "engine/base/Delegate.h"
#include "engine/scene/Component.h"

namespace brelm {

/// Runs long work on a few threads, and what those hand back on the main thread.
class ThreadDispatch : public Component {
 public:
  static constexpr int MaxThreadNum = 8;

  /// On an object of its own, unless a scene has brought one. Main thread only.
  static Ptr<ThreadDispatch> Instance();
  /// From any thread. Work beyond the number of threads waits; an error that leaves it is logged.
  static void RunAsync(const Delegate<void()>& action);
  /// From any thread. The instance runs the actions in its next frame, in their order.
  static void QueueOnMainThread(const Delegate<void()>& action);
  /// Starts the threads, which then outlive whatever state of the process is made later.
  static void Prepare();

  void onWake() override;
  void onFrame() override;
};

}  // namespace brelm

/*
 * Hands work to a pool of threads and gathers actions for the main thread. RunAsync goes straight
 * to the pool; QueueOnMainThread appends to a locked list, which onFrame empties. Pool and list
 * belong to the state of the process, so the static calls need no component, but queued actions
 * wait until one gets a frame.
 */
#include "view/video/ThreadDispatch.h"

#include <mutex>

#include "core/logging/ThreadDebug.h"
#include "engine/base/Log.h"
#include "engine/base/ProcessState.h"
#include "engine/base/Threads.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"

namespace brelm {

namespace {

struct Dispatched {
  Ptr<ThreadDispatch> _instance;
  std::mutex lock;
  List<Delegate<void()>> _delayedAcitons;
};

struct DispatchThreads {
  WorkerPool pool{ThreadDispatch::MaxThreadNum};
};

}  // namespace

Ptr<ThreadDispatch> ThreadDispatch::Instance() {
  if (const Ptr<ThreadDispatch>& instance = processState<Dispatched>()._instance) return instance;
  const Ptr<SceneObject> object = SceneObject::create("ThreadDispatch");
  SceneSet::keep(object);
  // Nothing is stored here: onWake notes the instance.
  return object->addComponent<ThreadDispatch>();
}

void ThreadDispatch::Prepare() { processState<DispatchThreads>(); }

void ThreadDispatch::RunAsync(const Delegate<void()>& action) {
  const bool isTaken = processState<DispatchThreads>().pool.run([action] {
    try {
      action();
    } catch (...) {
      ThreadDebug::LogError(currentErrorMessage());
    }
  });
  // A refused action does not run, and the caller learns of it here.
  if (!isTaken) throw InvalidOperation("too much work waits for a thread");
}

void ThreadDispatch::QueueOnMainThread(const Delegate<void()>& action) {
  Dispatched& state = processState<Dispatched>();
  const std::lock_guard hold(state.lock);
  state._delayedAcitons.add(action);
}

void ThreadDispatch::onWake() { processState<Dispatched>()._instance = this; }

void ThreadDispatch::onFrame() {
  Dispatched& state = processState<Dispatched>();
  std::unique_lock hold(state.lock);
  // Taken out whole and run without the lock, so that an action may queue another, which then
  // waits for a later frame.
  const List<Delegate<void()>> actions = std::exchange(state._delayedAcitons, {});
  hold.unlock();
  for (const Delegate<void()>& action : actions) guard(action);
}

}  // namespace brelm

#pragma once
#include <atomic>
#include <mutex>

#include "engine/base/Delegate.h"

namespace engine {

/// Enrols what `resetProcessState` is to undo. The latest enrolled is undone first.
void onProcessReset(Delegate<void()> undo);
/// Puts everything that outlives scenes and soft restarts back to how the process began. For tests.
void resetProcessState();

/// The one T of this process: made at its first use, gone with `resetProcessState`. All state that would otherwise
/// be a static variable lives in one of these.
template <class T>
T& processState() {
  static std::atomic<T*> state{nullptr};
  if (T* existing = state.load(std::memory_order_acquire)) [[likely]]
    return *existing;
  static std::recursive_mutex creation;
  const std::lock_guard lock(creation);
  if (!state.load(std::memory_order_relaxed)) {
    state.store(new T, std::memory_order_release);
    onProcessReset([] { delete state.exchange(nullptr); });
  }
  return *state.load(std::memory_order_relaxed);
}

}  // namespace engine

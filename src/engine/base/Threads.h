#pragma once
#include <atomic>
#include <memory>
#include <string>
#include <thread>

#include "engine/base/Delegate.h"

namespace engine {

/// The thread on which all game, script and drawing work runs.
class MainThread {
 public:
  /// Makes the calling thread the main thread. The thread that asks first is it otherwise.
  static void claim();
  static bool isCurrent();
  /// Runs the function on the main thread at the beginning of its next frame. From any thread.
  static void post(Delegate<void()> function);
  /// Runs what was posted up to now, each under a guard. Called by the frame loop.
  static void runPosted();
};

/// A thread that is joined when its owner lets it go. The work asks `shouldStop` now and then; an error that leaves
/// it is logged.
class Worker {
 public:
  using Work = Delegate<void(const Worker&)>;
  Worker(std::string name, Work work);
  ~Worker();
  Worker(const Worker&) = delete;
  Worker& operator=(const Worker&) = delete;

  void askToStop() noexcept { stop_ = true; }
  bool shouldStop() const noexcept { return stop_; }
  bool isDone() const noexcept { return done_; }
  void join();

  /// For whoever runs frames on a manual clock and wants the same frames in each run: waits until no worker of these
  /// names is at work, or the seconds of the machine have passed.
  static void awaitAll(std::initializer_list<std::string_view> names, double seconds);

 private:
  std::atomic<bool> stop_{false}, done_{false};
  std::thread thread_;
};

/// A few threads for short jobs. It refuses a job when all are busy and its queue is full.
class WorkerPool {
 public:
  explicit WorkerPool(int threads = 4, int queueLimit = 1024);
  ~WorkerPool();

  /// Tells whether the job was taken.
  bool run(Delegate<void()> job);
  /// Waits until nothing is queued or running.
  void drain();

 private:
  struct State;
  std::unique_ptr<State> state_;
};

}  // namespace engine

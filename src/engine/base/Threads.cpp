/*
 * Hands functions to the main thread, runs named long-lived workers and serves short jobs from a
 * pool. Posted functions gather under a lock until the frame loop takes them as a batch. Each
 * worker stands in a process-wide roster from its construction until its work is over, which is
 * what awaitAll watches. Pool threads and callers share one State, whose lock guards the queue and
 * the count of running jobs.
 */
#include "engine/base/Threads.h"

#include <pthread.h>

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <list>
#include <mutex>
#include <vector>

#include "engine/base/Log.h"
#include "engine/base/ProcessState.h"

namespace engine {
namespace {

struct MainThreadState {
  std::atomic<std::thread::id> id{std::this_thread::get_id()};
  std::mutex lock;
  std::vector<Delegate<void()>> posted;
};

/// The workers that are at work. They outlive a reset of the process's state, and so does this.
struct Roster {
  using Entry = std::list<std::string>::iterator;
  static Roster& all() {
    // Never deleted, so a worker that ends late in the shutdown still finds lock and list.
    static Roster* const roster = new Roster;
    return *roster;
  }
  Entry enter(std::string name) {
    const std::lock_guard held(lock);
    // List iterators survive other insertions and removals, so each worker can keep its own entry,
    // even among equal names.
    return names.insert(names.end(), std::move(name));
  }
  void leave(Entry entry) {
    const std::lock_guard held(lock);
    names.erase(entry);
    hasChanged.notify_all();
  }

  std::mutex lock;
  std::condition_variable hasChanged;
  std::list<std::string> names;
};

}  // namespace

void MainThread::claim() { processState<MainThreadState>().id = std::this_thread::get_id(); }

// Asked at every change of a scene object, so it takes no lock.
bool MainThread::isCurrent() {
  return processState<MainThreadState>().id.load(std::memory_order_relaxed) == std::this_thread::get_id();
}

void MainThread::post(Delegate<void()> function) {
  auto& state = processState<MainThreadState>();
  const std::lock_guard lock(state.lock);
  state.posted.push_back(std::move(function));
}

void MainThread::runPosted() {
  std::vector<Delegate<void()>> batch;
  {
    auto& state = processState<MainThreadState>();
    const std::lock_guard lock(state.lock);
    // Swapping keeps the lock short and lets a function post again without a deadlock; what it
    // posts waits for the next call.
    batch.swap(state.posted);
  }
  for (const auto& function : batch) guard(function);
}

// The name is entered while the lambda is built, on the creating thread, so an awaitAll right
// after the constructor already sees the worker.
Worker::Worker(std::string name, Work work)
    : thread_([this, name = Roster::all().enter(std::move(name)), work = std::move(work)] {
        // Linux takes at most 15 characters and the closing zero, and refuses longer names.
        pthread_setname_np(pthread_self(), name->substr(0, 15).c_str());
        guard([&] { work(*this); });
        // Set before leaving the roster, so whoever awaitAll wakes finds isDone true.
        done_ = true;
        Roster::all().leave(name);
      }) {}

void Worker::awaitAll(std::initializer_list<std::string_view> names, double seconds) {
  Roster& roster = Roster::all();
  std::unique_lock lock(roster.lock);
  // Returns the same way when the time runs out, so callers cannot tell the two apart from here.
  roster.hasChanged.wait_for(lock, std::chrono::duration<double>(seconds),
                             [&] { return std::ranges::find_first_of(roster.names, names) == roster.names.end(); });
}

Worker::~Worker() {
  // Must precede the join, which would otherwise wait for work that was never told to end.
  askToStop();
  join();
}

void Worker::join() {
  if (thread_.joinable()) thread_.join();
}

struct WorkerPool::State {
  std::mutex lock;
  std::condition_variable changed;
  std::deque<Delegate<void()>> queue;
  size_t limit = 0;
  int running = 0;
  bool closing = false;
  std::vector<std::thread> threads;

  void work() {
    std::unique_lock hold(lock);
    for (;;) {
      changed.wait(hold, [&] { return closing || !queue.empty(); });
      // An empty queue here means closing; jobs still queued at that moment are run first.
      if (queue.empty()) return;
      Delegate<void()> job = std::move(queue.front());
      queue.pop_front();
      ++running;
      hold.unlock();
      guard(job);
      // Frees what the job captured outside the lock and before it stops counting as running, so
      // drain returns only afterwards.
      job = nullptr;
      hold.lock();
      --running;
      changed.notify_all();
    }
  }
};

WorkerPool::WorkerPool(int threads, int queueLimit) : state_(std::make_unique<State>()) {
  state_->limit = static_cast<size_t>(queueLimit);
  for (int i = 0; i < threads; ++i) state_->threads.emplace_back([state = state_.get()] { state->work(); });
}

WorkerPool::~WorkerPool() {
  {
    const std::lock_guard hold(state_->lock);
    state_->closing = true;
  }
  state_->changed.notify_all();
  // The threads use a bare pointer to State, so they must end before it is destroyed.
  for (std::thread& thread : state_->threads) thread.join();
}

bool WorkerPool::run(Delegate<void()> job) {
  {
    const std::lock_guard hold(state_->lock);
    // Queued jobs already claim idle threads. With 4 threads, 3 running and 1 queued none is free,
    // and the limit decides; with limit 0 jobs are still taken while a thread is free.
    const bool hasFreeThread = state_->running + state_->queue.size() < state_->threads.size();
    if (!hasFreeThread && state_->queue.size() >= state_->limit) return false;
    state_->queue.push_back(std::move(job));
  }
  // Callers of drain wait on the same condition, so waking just one waiter could miss the pool
  // threads.
  state_->changed.notify_all();
  return true;
}

void WorkerPool::drain() {
  std::unique_lock hold(state_->lock);
  // Jobs added meanwhile are waited for too. A job must not call this, as it counts as running
  // itself.
  state_->changed.wait(hold, [&] { return state_->queue.empty() && state_->running == 0; });
}

}  // namespace engine

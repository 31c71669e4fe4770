#pragma once

#include <chrono>
#include <condition_variable>
#include <mutex>
#include <vector>

#include "Ground.h"

namespace brelm {

/// What one thread leaves for another, in its order. The taker gets all of it at once.
template <class T>
class Mailbox {
 public:
  void Post(T item) {
    {
      const std::lock_guard lock(m_lock);
      if (m_isClosed) return;
      m_items.push_back(std::move(item));
    }
    m_changed.notify_one();
  }

  /// In place of what the batch held; the two trade their memory.
  void Take(std::vector<T>& batch) {
    batch.clear();
    const std::lock_guard lock(m_lock);
    m_items.swap(batch);
  }

  /// The same, once there is something or the patience is over. False when the box is closed.
  bool Await(std::vector<T>& batch, std::chrono::milliseconds patience) {
    batch.clear();
    std::unique_lock lock(m_lock);
    m_changed.wait_for(lock, patience, [&] { return m_isClosed || !m_items.empty(); });
    m_items.swap(batch);
    return !m_isClosed;
  }

  /// Drops what waits and what comes later, and wakes the taker.
  void Close() {
    const std::lock_guard lock(m_lock);
    m_isClosed = true;
    m_items.clear();
    m_changed.notify_all();
  }

 private:
  std::mutex m_lock;
  std::condition_variable m_changed;
  std::vector<T> m_items;
  bool m_isClosed = false;
};

}  // namespace brelm

#pragma once
#include <sys/single_threaded.h>

#include <atomic>
#include <cstdint>
#include <utility>

namespace engine {

/// The root of everything that others keep or pass untyped: a reference count, and a life that can end before the
/// memory does.
///
/// A reference keeps the memory, so an address never comes to mean another object while somebody holds it; whether
/// the object still counts as there is told by its life:
///   alive   -> gone: it is none in every comparison, but its members can still be reached (a scene object that was
///                    told to go at the end of the frame)
///           -> dead: reaching through a reference throws as well
class Object {
 public:
  Object() noexcept = default;
  Object(const Object&) noexcept {}
  Object& operator=(const Object&) noexcept { return *this; }

  bool isGone() const noexcept { return life_.load(std::memory_order_relaxed) & (kGone | kDead); }
  bool isDead() const noexcept { return life_.load(std::memory_order_relaxed) & kDead; }

  /// Counts how often a pool has taken this object back; see LifePtr.
  uint32_t lifeNumber() const noexcept { return life_.load(std::memory_order_relaxed) >> 2; }

  void retain() const noexcept;
  void release() const noexcept;
  /// For tests and for pools that wonder whether anybody else still holds the object.
  uint32_t referenceCount() const noexcept { return references_.load(std::memory_order_relaxed); }

  /// The owner of the object ends its life. Nothing brings it back.
  void markGone() noexcept { life_.fetch_or(kGone, std::memory_order_relaxed); }
  void markDead() noexcept { life_.fetch_or(kGone | kDead, std::memory_order_relaxed); }
  /// A pool calls this when it takes the object back: every LifePtr to it reads none from now on.
  void endLife() noexcept { life_.fetch_add(4, std::memory_order_relaxed); }

 protected:
  virtual ~Object() = default;

 private:
  static constexpr uint32_t kGone = 1, kDead = 2;
  mutable std::atomic<uint32_t> references_{0};
  std::atomic<uint32_t> life_{0};
};

// While the process has only its main thread, counting needs no bus lock.
inline void Object::retain() const noexcept {
  if (__libc_single_threaded) {
    references_.store(references_.load(std::memory_order_relaxed) + 1, std::memory_order_relaxed);
  } else {
    references_.fetch_add(1, std::memory_order_relaxed);
  }
}

inline void Object::release() const noexcept {
  if (__libc_single_threaded) {
    const uint32_t left = references_.load(std::memory_order_relaxed) - 1;
    references_.store(left, std::memory_order_relaxed);
    if (left == 0) delete this;
  } else if (references_.fetch_sub(1, std::memory_order_acq_rel) == 1) {
    delete this;
  }
}

}  // namespace engine

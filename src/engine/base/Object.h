#pragma once
#include <atomic>
#include <cstddef>
#include <cstdint>
#include <utility>

namespace engine {

namespace detail {
/// The memory in which `make` is building an object on this thread, until that object's `Object` has begun.
struct Cradle {
  uintptr_t begin, size;
};
inline constinit thread_local Cradle cradle{};

/// The memory of an object that is being built. It is given back unless the constructor comes to its end.
class Birth {
 public:
  explicit Birth(size_t size);
  ~Birth();
  Birth(const Birth&) = delete;
  void* memory() const noexcept { return memory_; }
  void succeed() noexcept { memory_ = nullptr; }

 private:
  void* memory_;
  /// Converting a constructor's arguments may make other objects first.
  Cradle outer_;
};
}  // namespace detail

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
  Object() noexcept {
    if constexpr (kIsCounted) inMemory_.fetch_add(1, std::memory_order_relaxed);
    // `make` holds the object from its first moment, so that a constructor may hand out `this`.
    if (reinterpret_cast<uintptr_t>(this) - detail::cradle.begin >= detail::cradle.size) return;
    detail::cradle = {};
    references_.store(1, std::memory_order_relaxed);
  }
  Object(const Object&) noexcept : Object() {}
  Object& operator=(const Object&) noexcept { return *this; }

  bool isGone() const noexcept { return life_.load(std::memory_order_relaxed) & (kGone | kDead); }
  bool isDead() const noexcept { return life_.load(std::memory_order_relaxed) & kDead; }

  /// Counts how often a pool has taken this object back; see LifePtr.
  uint32_t lifeNumber() const noexcept { return life_.load(std::memory_order_relaxed) >> 2; }

  /// Any thread may count, which costs a bus lock each time: hot paths pass plain pointers and references.
  void retain() const noexcept { references_.fetch_add(1, std::memory_order_relaxed); }
  void release() const noexcept;
  /// For tests and for pools that wonder whether anybody else still holds the object.
  uint32_t referenceCount() const noexcept { return references_.load(std::memory_order_relaxed); }

  /// The owner of the object ends its life. Nothing brings it back.
  void markGone() noexcept { life_.fetch_or(kGone, std::memory_order_relaxed); }
  void markDead() noexcept { life_.fetch_or(kGone | kDead, std::memory_order_relaxed); }
  /// A pool calls this when it takes the object back: every LifePtr to it reads none from now on.
  void endLife() noexcept { life_.fetch_add(4, std::memory_order_relaxed); }

  /// How many objects the process holds. Only the build with checks pays for counting them; the others say 0.
  static int inMemory() noexcept { return inMemory_; }

 protected:
  virtual ~Object() {
    if constexpr (kIsCounted) inMemory_.fetch_sub(1, std::memory_order_relaxed);
  }

 private:
#ifdef HOUSE_CHECKS
  static constexpr bool kIsCounted = true;
#else
  static constexpr bool kIsCounted = false;
#endif
  static inline std::atomic<int> inMemory_{0};

  static constexpr uint32_t kGone = 1, kDead = 2;
  mutable std::atomic<uint32_t> references_{0};
  std::atomic<uint32_t> life_{0};
};

}  // namespace engine

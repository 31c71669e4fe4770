#pragma once
#include <utility>

namespace engine {

/// Whether code runs that all players of a battle must compute alike. It must ask nothing whose answer differs from
/// client to client, so whoever has such an answer says so first:
///
///   SharedLogic::check("who the hero is");
///
/// In the build with checks that throws InvalidOperation within a `Tick`; elsewhere it costs nothing.
class SharedLogic {
  template <bool kIsShared>
  class Scope;

 public:
  /// While it lives, such logic runs on this thread.
  using Tick = Scope<true>;
  /// Within a tick: what follows is only seen, heard or logged here, or asked of this client's player. Nothing that it
  /// finds out may flow back into the battle.
  using ForTheView = Scope<false>;
  /// Within a tick: what follows gets one answer on all clients after all, as the server has told it to all.
  using ToldToAll = Scope<false>;

  static void check([[maybe_unused]] const char* fact) {
#ifdef HOUSE_CHECKS
    if (isRunning_) refuse(fact);
#endif
  }

 private:
  static void refuse(const char* fact);

  static inline thread_local bool isRunning_ = false;
};

template <bool kIsShared>
class SharedLogic::Scope {
 public:
#ifdef HOUSE_CHECKS
  Scope() : before_(std::exchange(isRunning_, kIsShared)) {}
  ~Scope() { isRunning_ = before_; }

 private:
  const bool before_;
#else
  Scope() {}
  ~Scope() {}
#endif

 public:
  Scope(const Scope&) = delete;
};

}  // namespace engine

#pragma once
#include "Ground.h"

namespace brelm {

/// Asks a state machine for a state. This base asks for none, and stands for "no event" where one must be passed.
struct IStateEvent {
  virtual ~IStateEvent() = default;
  /// The bit of the wanted state.
  virtual int GetStateType() const { return 0; }
};

/// An event with data that its next sender must not inherit.
struct StateEventInterface {
  virtual void ResetValue() = 0;

 protected:
  ~StateEventInterface() = default;
};

/// Events are not allocated; a sender fills the one instance of the class and sends it at once:
///
///   DeadEvent& event = DeadEvent::Default();
///   event.killer = killer;
///   actor->TryChangeState(event);
template <class T>
struct TStateEvent : IStateEvent {
  /// What `ResetValue` does not touch is as the last sender left it.
  static T& Default() {
    T& shared = processState<T>();
    if constexpr (std::is_base_of_v<StateEventInterface, T>) shared.ResetValue();
    return shared;
  }
};

}  // namespace brelm

#pragma once
#include "Ground.h"

namespace brelm {

/// A short list of typed handlers that is called in place, without an allocation.
///
/// Handlers may come and go while the list is being called:
/// - who leaves is still called, and goes when the outermost call has ended;
/// - who comes, or comes back, stays, but ends the call with an error: nobody can say any more who is next. So does
///   whoever empties the list.
///
/// An error ends the call; it is logged and does not reach the caller.
template <class DelegateType>
class FastEvent {
 public:
  FastEvent() = default;
  virtual ~FastEvent() = default;
  FastEvent(const FastEvent&) = delete;
  FastEvent& operator=(const FastEvent&) = delete;

  /// The same handler may be registered several times and is then called as often.
  void RegisterHandler(const DelegateType& handler) {
    SettleRemoval(handler);
    m_Handlers.Add(handler);
  }

  /// Removes one registration of the handler, after the running call if there is one.
  void UnRegisterHandler(const DelegateType& handler) {
    if (m_IsDuringInvocation == 0) {
      RemoveHandler(handler);
    } else if (!m_ListToRemoveHandlers.contains(handler)) {
      m_ListToRemoveHandlers.add(handler);
    }
  }

  virtual void UnRegisterAllHandlers() { m_Handlers.Clear(); }

  /// Calls the handlers in the order of their registration. Arguments that the handlers do not take reach nobody.
  template <class... Arguments>
  void Invoke(const Arguments&... arguments) {
    if constexpr (std::is_invocable_v<const DelegateType&, const Arguments&...>) {
      std::exception_ptr failure;
      ++m_IsDuringInvocation;
      try {
        m_Handlers.Call(arguments...);
        if (Handlers* others = OtherHandlers()) others->Call(arguments...);
      } catch (...) {
        failure = std::current_exception();
      }
      --m_IsDuringInvocation;
      RemoveUnuseHandles();
      if (failure) OnFailure(failure);
    }
  }

 protected:
  /// Handlers that notice when their list changes under a call.
  class Handlers {
   public:
    void Add(const DelegateType& handler) {
      m_list.add(handler);
      ++m_changes;
    }
    bool Remove(const DelegateType& handler) {
      const bool isRemoved = m_list.remove(handler);
      m_changes += isRemoved;
      return isRemoved;
    }
    void Clear() {
      m_list.clear();
      ++m_changes;
    }
    template <class... Arguments>
    void Call(const Arguments&... arguments) const {
      const uint32_t changes = m_changes;
      for (int i = 0; i < m_list.count(); ++i) {
        m_list[i](arguments...);
        if (m_changes != changes) throw InvalidOperation("A handler list was changed by one of its handlers");
      }
    }

   private:
    List<DelegateType> m_list;
    uint32_t m_changes = 0;
  };

  /// A removal that waits for the end of a call is meant for who was registered before, not for who comes now.
  void SettleRemoval(const DelegateType& handler) {
    if (m_ListToRemoveHandlers.remove(handler)) RemoveHandler(handler);
  }
  virtual Handlers* OtherHandlers() { return nullptr; }
  virtual void RemoveHandler(const DelegateType& handler) { m_Handlers.Remove(handler); }
  virtual void OnFailure(const std::exception_ptr& failure) {
    try {
      std::rethrow_exception(failure);
    } catch (...) {
      LogException(currentError());
    }
  }

  Handlers m_Handlers;

 private:
  void RemoveUnuseHandles() {
    if (m_IsDuringInvocation > 0) return;
    for (const DelegateType& handler : m_ListToRemoveHandlers) RemoveHandler(handler);
    m_ListToRemoveHandlers.clear();
  }

  static void LogException(const ErrorReport& report) {
    Log::error(concat("Caught an exception while calling FastEvent.Invoke().\nArguments :\nException message :\n",
                      report.message, "\nCall stack :\n", report.stack));
  }

  int m_IsDuringInvocation = 0;
  List<DelegateType> m_ListToRemoveHandlers;
};

}  // namespace brelm

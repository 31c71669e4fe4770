#pragma once
#include <array>

#include "core/systems/ICoreSystem.h"

namespace brelm {

namespace detail {
/// Logs an error and throws for a class that is not registered.
SysInitOption phaseOf(const std::type_info& system);
void startOnFirstUse(Ptr<ICoreSystem> (*create)());
void removeFromManager(const Ptr<ICoreSystem>& system);
}  // namespace detail

/// Base of the long-lived services that take part in the frame:
///
///   class BattleSoundCtrlSys : public TCoreSystem<BattleSoundCtrlSys>, public IUpdateable { … };
///
/// Each has a line in the table of RegisterSystem.cpp. Main thread only.
template <class T>
class TCoreSystem : public ICoreSystem {
 public:
  /// The system. The first read of a `WhenUsing` system creates and initialises it; one of another phase is none
  /// until the manager has created it.
  static const Ptr<T>& Instance() {
    const Ptr<T>& instance = slot();
    if (!instance.identity() && detail::phaseOf(typeid(T)) == SysInitOption::WhenUsing)
      detail::startOnFirstUse([]() -> Ptr<ICoreSystem> { return make<T>(); });
    return instance;
  }
  /// The system if it is there. Whoever cleans up asks this way, so that nothing comes back to life.
  static const Ptr<T>& InstanceIfExists() { return slot(); }

  int GetExecuteOrder(SystemModuleType type) const override { return m_ExecuteOrders.at(static_cast<size_t>(type)); }
  void SetExecuteOrder(SystemModuleType type, int order) final {
    m_ExecuteOrders.at(static_cast<size_t>(type)) = order;
  }
  void OnInitFinished() override {}
  void Dispose() override {
    const Ptr<T> instance = slot();
    if (!instance.identity()) return;
    detail::removeFromManager(instance);
    guard([&] { instance->Release(); });
    slot() = nullptr;
  }
  void Release() override {}

 protected:
  // The instance is there from here on: what the derived constructor calls may already ask for it.
  TCoreSystem() { slot() = static_cast<T*>(this); }
  ~TCoreSystem() override {
    if (slot().identity() != this) return;
    // Only when the derived constructor threw; the reference must go without deleting this once more.
    retain();
    slot() = nullptr;
  }

 private:
  struct Slot {
    Ptr<T> instance;
  };
  static Ptr<T>& slot() { return processState<Slot>().instance; }

  std::array<int, static_cast<size_t>(SystemModuleType::Count)> m_ExecuteOrders{};
};

}  // namespace brelm

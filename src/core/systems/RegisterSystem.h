#pragma once
#include <typeindex>

#include "core/systems/ICoreSystem.h"

namespace brelm {

/// How the class of a core system is registered.
struct RegisterSystemAttribute {
  std::string m_name;
  SysInitOption m_initOpt;
  /// Makes the system; empty until its module has entered it.
  Ptr<ICoreSystem> (*m_create)() = nullptr;
  std::type_index m_Type = typeid(void);
};

/// The registrations of all core systems, in the order in which a phase creates them.
///
/// The order and the phases stand in one table, in RegisterSystem.cpp. `GameInit` and `GameLoading` systems must also
/// be entered by their module's `registerAll`, with `RegisterSystem<GameActorMgr>()`: nobody else names their class.
class SystemRegistry {
 public:
  static const OrderedMap<std::string, RegisterSystemAttribute>& All();
  /// The registration of a class, or none. Slow: ask `BrelmAttributeCache`.
  static const RegisterSystemAttribute* Find(std::type_index type);

  static void Enter(std::type_index type, Ptr<ICoreSystem> (*create)(), const SysInitOption* phase = nullptr);
};

/// Enters a system that stands in the table. Entering it again changes nothing.
template <class T>
void RegisterSystem() {
  SystemRegistry::Enter(typeid(T), []() -> Ptr<ICoreSystem> { return make<T>(); });
}
/// Enters a system that does not stand in the table; its phase creates it after all that do.
template <class T>
void RegisterSystem(SysInitOption phase) {
  SystemRegistry::Enter(typeid(T), []() -> Ptr<ICoreSystem> { return make<T>(); }, &phase);
}

}  // namespace brelm

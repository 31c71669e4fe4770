#pragma once
#include "core/systems/RegisterSystem.h"
#include "core/systems/TSingleton.h"

namespace brelm {

/// Registrations are filed under names, and the name of a class is dear to come by: each class is looked up once.
class BrelmAttributeCache : public TSingleton<BrelmAttributeCache> {
 public:
  /// None for a class that has no registration.
  const RegisterSystemAttribute* GetCoreSystemAttribute(std::type_index type) {
    if (const auto* known = m_CoreSysAttribute.get(type)) return *known;
    return m_CoreSysAttribute[type] = SystemRegistry::Find(type);
  }
  /// The class has been entered since.
  void Forget(std::type_index type) { m_CoreSysAttribute.remove(type); }

 private:
  OrderedMap<std::type_index, const RegisterSystemAttribute*> m_CoreSysAttribute;
};

}  // namespace brelm

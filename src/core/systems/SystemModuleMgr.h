#pragma once
#include <typeindex>

#include "Ground.h"

namespace brelm {

/// One part of a core system that is too large for one class. Its owner holds it and drives it.
class ISystemModule : public Object {
 public:
  virtual void Init() = 0;
  virtual void SetParent(Object* parent) = 0;
  virtual void Reset() = 0;
  virtual void Release() = 0;
  virtual void Update() = 0;
  virtual void LateUpdate() = 0;
};

/// The modules of one core system, at most one of each class, driven in the order of their registration.
///
/// The owner calls `SetParent` with itself, registers its modules and forwards its own reset, updates and release.
class SystemModuleMgr {
 public:
  /// Modules registered before keep the owner that they were given.
  void SetParent(Object* parent) { m_parentInstance = parent; }

  template <class T>
  void RegisterModule() {
    if (m_modules.contains(typeid(T))) return;
    const Ptr<T> module = make<T>();
    m_modules[typeid(T)] = module;
    module->Init();
    module->SetParent(m_parentInstance);
  }
  /// None when there is no such module.
  template <class T>
  Ptr<T> GetModule() const {
    const Ptr<ISystemModule>* module = m_modules.get(typeid(T));
    return module ? as<T>(*module) : nullptr;
  }
  template <class T>
  void UnRegsiter() {
    if (const Ptr<T> module = GetModule<T>()) module->Release();
    m_modules.remove(typeid(T));
  }

  void ModuleReset() { ForEach(&ISystemModule::Reset); }
  void ModuleUpdate() { ForEach(&ISystemModule::Update); }
  void ModuleLateUpdate() { ForEach(&ISystemModule::LateUpdate); }

 private:
  void ForEach(void (ISystemModule::*operation)()) {
    for (const auto& [type, module] : m_modules) ((*module).*operation)();
  }

  OrderedMap<std::type_index, Ptr<ISystemModule>> m_modules;
  Object* m_parentInstance = nullptr;
};

}  // namespace brelm

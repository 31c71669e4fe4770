#pragma once
#include <string>

#include "Ground.h"
#include "engine/base/TypeRegistry.h"

namespace brelm {

/// Reaches the game's classes by nothing but their names, for code that must not be built on the classes themselves.
///
/// Known is what the modules have registered. Any other name throws KeyMissing, which tells it.
class ByName {
 public:
  /// Calls the object's method.
  template <class... A>
  static Value CallMethod(const std::string& method, const Ptr<Object>& object, const A&... arguments) {
    return Call(method, object, List<Value>{toValue(arguments)...});
  }
  /// Calls the method of the class's `Instance`, or of the class itself when it has none.
  template <class... A>
  static Value CallMethod(const std::string& method, const std::string& className, const A&... arguments) {
    return Call(method, className, List<Value>{toValue(arguments)...});
  }

  // Without an object it is the class's own field. Properties are fields whose value somebody works out.
  static Value GetField(const std::string& className, const std::string& field, const Ptr<Object>& object = nullptr);
  static void SetField(const std::string& className, const std::string& field, const Ptr<Object>& object,
                       const Value& value);
  static Value GetProperty(const std::string& className, const std::string& property,
                           const Ptr<Object>& object = nullptr) {
    return GetField(className, property, object);
  }
  /// The property as the class's base has it: there lies the `Instance` of core systems and singletons.
  static Value GetBaseProperty(const std::string& className, const std::string& property,
                               const Ptr<Object>& object = nullptr);

 private:
  static Value Call(const std::string& method, const Ptr<Object>& object, const List<Value>& arguments);
  static Value Call(const std::string& method, const std::string& className, const List<Value>& arguments);
};

/// Registers a service together with its base, which holds its `Instance`:
///
///   registerService<SplashManager, TSingleton>("SplashManager").method("StartSplash", &SplashManager::StartSplash);
template <class T, template <class> class Base>
TypeBuilder<T> registerService(const std::string& name) {
  TypeBuilder<Base<T>>("Base of " + name).staticProperty("Instance", &Base<T>::Instance);
  return TypeBuilder<T>(name).template base<Base<T>>();
}

}  // namespace brelm

/*
 * Turns a member's name into its enumeration value through the constants that the type registry
 * holds, with `Parse` built on `TryParse`.
 */
#pragma once
#include "Ground.h"
#include "engine/base/TypeRegistry.h"

namespace brelm {

/// The members of a registered enumeration by their exact names.
template <class T>
class EnumParser {
 public:
  static bool TryParse(std::string_view name, T& value) {
    const Value* member = Members().get(std::string(name));
    // An unknown name leaves the caller's value untouched.
    if (member) value = Convert<T>::from(*member);
    return member;
  }
  /// Throws KeyMissing.
  static T Parse(std::string_view name) {
    T value;
    if (!TryParse(name, value)) throwKeyMissing();
    return value;
  }

 private:
  static const OrderedMap<std::string, Value>& Members() {
    const TypeInfo* info = std::is_enum_v<T> ? TypeRegistry::find<T>() : nullptr;
    // Also reached by an enumeration that is not registered, so even `TryParse` can throw.
    if (!info) throw InvalidOperation("Type " + readableName(typeid(T).name()) + " is not an enum.");
    return info->constants();
  }
};

}  // namespace brelm

#pragma once
#include "Ground.h"

namespace brelm {

/// What a registry says about the members of an enumeration: the class to create for it, or its settings. Each
/// registry fills its own table next to the enumeration:
///
///   template <>
///   const OrderedMap<PointType, PointAttribute>& attributesOf<PointType, PointAttribute>();
template <class Enum, class Attribute>
const OrderedMap<Enum, Attribute>& attributesOf();

struct EnumHelp {
  /// None for a value that has no such attribute, combinations of flags among them.
  template <class Attribute, class Enum>
  static const Attribute* GetAttributeOfType(Enum value) {
    return attributesOf<Enum, Attribute>().get(value);
  }

  /// Whether two flag values share a bit other than bit 31. A value that needs more than 32 bits throws InvalidCast.
  template <class A, class B>
  static bool IsCointainEnum(A a, B b) {
    return (ToInt32(static_cast<int64_t>(a)) & ToInt32(static_cast<int64_t>(b))) > 0;
  }

 private:
  static int32_t ToInt32(int64_t value) {
    if (!std::in_range<int32_t>(value)) throw InvalidCast(concat(value, " is no 32-bit flag value"));
    return static_cast<int32_t>(value);
  }
};

}  // namespace brelm

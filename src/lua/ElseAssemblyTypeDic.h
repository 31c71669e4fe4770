#pragma once
#include <string_view>

#include "Ground.h"

namespace engine {
class TypeInfo;
}

namespace brelm {

/// The few component types of the layer below that scripts may add to objects by name.
struct ElseAssemblyTypeDic {
  /// nullptr for any other name.
  static const TypeInfo* GetType(std::string_view name);
};

}  // namespace brelm

#include "engine/base/Value.h"

namespace engine {

void Value::throwWrongKind(const char* wanted) const {
  static constexpr const char* kNames[] = {"nothing", "bool", "integer", "number", "text", "object"};
  throw InvalidCast(concat("wanted ", wanted, ", found ", kNames[content_.index()]));
}

}  // namespace engine

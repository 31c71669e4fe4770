#include "resources/bundles/StringHash.h"

#include "Ground.h"

namespace brelm {

int32_t StringHash(std::string_view name) {
  const std::u16string units = toUtf16(name);
  uint32_t lanes[] = {5381, 5381};
  for (size_t i = 0; i < units.size() && units[i] != 0; ++i) lanes[i % 2] = lanes[i % 2] * 33 ^ units[i];
  return static_cast<int32_t>(lanes[0] + lanes[1] * 1566083941);
}

}  // namespace brelm

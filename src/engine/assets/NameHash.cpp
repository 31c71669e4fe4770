/*
 * Hashes the bytes of a name with zlib's CRC-32, as a signed number.
 */
#include "engine/assets/NameHash.h"

#include <zlib.h>

namespace engine {

int32_t nameHash(std::string_view name) {
  return static_cast<int32_t>(crc32_z(0, reinterpret_cast<const Bytef*>(name.data()), name.size()));
}

}  // namespace engine

#pragma once
#include <cstdint>
#include <string_view>

namespace brelm {

/// The number under which the asset-bundle database keeps a path or file name. The name has to be in lower case.
int32_t StringHash(std::string_view name);

}  // namespace brelm

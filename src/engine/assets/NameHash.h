#pragma once
#include <cstdint>
#include <string_view>

namespace engine {

/// The number that stands for a name in animators: states, clips, bones, parameters. Stored data holds these numbers,
/// so whatever computes them must be this function.
int32_t nameHash(std::string_view name);

}  // namespace engine

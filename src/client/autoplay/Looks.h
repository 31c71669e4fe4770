#pragma once
#include <string>

#include "Ground.h"

namespace brelm {

/// What the player has before him, line by line: every active object with its components, cameras, music, clocks. Two
/// clients at the same place give the same lines, whatever they have been through.
List<std::string> describeLooks();

}  // namespace brelm

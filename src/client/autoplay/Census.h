#pragma once

#include <string>

#include "Ground.h"

namespace brelm {

/// What the process holds at this moment, by name: objects, handlers, timers, threads, open files, the scripts' memory.
/// A client that lasts holds the same whenever it is in the same place.
OrderedMap<std::string, int64_t> takeCensus();

}  // namespace brelm

#pragma once

#include "engine/base/Threads.h"

namespace brelm {

/// Lets the threads that the start sends on short errands come back. Between the frames of a manual clock this makes
/// the start take the same frames on every machine, and so all that follows it.
inline void awaitErrands() {
  constexpr double kPatience = 5;
  engine::Worker::awaitAll({"loading", "version check", "asset compare", "small package"}, kPatience);
}

}  // namespace brelm

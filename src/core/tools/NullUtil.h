#pragma once
#include "Ground.h"

namespace brelm {

/// The test for none where a name is wanted for it: empty, or an object that the engine has destroyed.
struct NullUtil {
  static bool IsNull(const Ptr<Object>& o) { return !o; }
};

}  // namespace brelm

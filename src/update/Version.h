#pragma once
#include "Ground.h"

namespace brelm {

/// Which edition of the game this is and which version of its content it has.
class Version {
 public:
  static bool CheckIsPrePublish();
};

}  // namespace brelm

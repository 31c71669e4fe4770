#pragma once
#include "lua/interface/WrapQuality.h"

namespace brelm {

/// The programming interface of the scripts. The system's own code calls the same functions.
class WrapSys : public WrapQuality {
 public:
  WrapSys() = delete;
};

}  // namespace brelm

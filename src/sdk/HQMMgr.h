#pragma once

#include "Ground.h"

namespace brelm {

/// The publisher's service for the ids that advertisers use.
class HQMMgr {
 public:
  static std::string GetCAID();
};

}  // namespace brelm

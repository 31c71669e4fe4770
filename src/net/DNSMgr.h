#pragma once

#include "Ground.h"

namespace brelm {

/// Where an edition may resolve names in its own way. None does: the socket then takes the server's backup address.
class DNSMgr {
 public:
  static std::string GetAddrByName(const std::string&) { return ""; }
  static void AsynGetAddrByName(const std::string&, const Delegate<void(const std::string&)>&) {}
};

}  // namespace brelm

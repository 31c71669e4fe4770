#pragma once

#include "Ground.h"

namespace brelm {

/// The link to the game server proves nothing, so code that comes over it must prove itself. Its last line is "--sign:"
/// and the Base64 of an Ed25519 signature over all bytes before that line.
class ClientScriptVerifier {
 public:
  /// The key is the public one, in Base64. Without a key nothing is signed.
  static bool IsSigned(std::string_view script, const std::string& key);
};

}  // namespace brelm

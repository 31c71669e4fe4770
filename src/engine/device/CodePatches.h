#pragma once
#include <string>

#include "engine/base/Delegate.h"

namespace engine {

/// Patches that replace the bodies of functions while the program runs. Compiled functions cannot be replaced: what a
/// patch holds and how it takes effect is the business of the handler that the platform installs.
class CodePatches {
 public:
  /// Takes the bytes of a patch and tells whether it took effect.
  using Handler = Delegate<bool(const std::string&)>;
  static void setHandler(const Handler& handler);
  /// Without a handler the patch is named in the log, and the answer is false.
  static bool apply(const std::string& bytes);
};

}  // namespace engine

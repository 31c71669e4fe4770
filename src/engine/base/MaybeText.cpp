/*
 * Gives missing texts one shared empty string to refer to.
 */
#include "engine/base/MaybeText.h"

namespace engine {

const std::string& MaybeText::none() noexcept {
  static const std::string kNone;
  return kNone;
}

}  // namespace engine

/*
 * Throws for SharedLogic::check, so the header needs neither the error nor text tools.
 */
#include "engine/base/SharedLogic.h"

#include "engine/base/Error.h"
#include "engine/base/Text.h"

namespace engine {

void SharedLogic::refuse(const char* fact) {
  throw InvalidOperation(concat("a logic tick of a shared battle asks ", fact));
}

}  // namespace engine

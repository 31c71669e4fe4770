/*
 * Hands the bytes of a patch to the one handler kept in the state of the process; setting another
 * replaces it, and an empty one brings back the logged refusal.
 */
#include "engine/device/CodePatches.h"

#include "engine/base/Log.h"
#include "engine/base/ProcessState.h"
#include "engine/base/Text.h"

namespace engine {
namespace {

struct Installed {
  CodePatches::Handler handler;
};

}  // namespace

void CodePatches::setHandler(const Handler& handler) { processState<Installed>().handler = handler; }

bool CodePatches::apply(const std::string& bytes) {
  const Handler& handler = processState<Installed>().handler;
  if (handler) return handler(bytes);
  Log::warning(concat("A code patch of ", bytes.size(), " bytes has no effect: this platform cannot replace code."));
  return false;
}

}  // namespace engine

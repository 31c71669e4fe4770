/*
 * Keeps the call trace and the raised value beside the message for what().
 */
#include "engine/script/ScriptError.h"

namespace engine {

ScriptError::ScriptError(const std::string& message, std::string calls, Value thrown)
    : std::runtime_error(message), calls_(std::move(calls)), thrown_(std::move(thrown)) {}

}  // namespace engine

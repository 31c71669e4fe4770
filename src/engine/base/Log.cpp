/*
 * Each public logging call builds a Line and hands it to write, which filters it, prints it to
 * stderr and then calls the listeners. The two flags, the listeners and the lock that guards them
 * sit in one LogState per process. Printing happens under the lock, the listeners run after it is
 * released.
 */
#include "engine/base/Log.h"

#include <cstdio>
#include <mutex>

#include "engine/base/ProcessState.h"
#include "engine/base/Text.h"

namespace engine {
namespace {

struct LogState {
  std::mutex lock;
  Log::Listener listeners;
  bool errorsOnly = false;
  bool quiet = false;
};

const char* prefix(Log::Kind kind) {
  // Indexed by the value of Kind, so the order must match the enum: Warning is 1 and gives
  // "warning: ".
  static constexpr const char* kPrefixes[] = {"", "warning: ", "error: ", "exception: "};
  return kPrefixes[static_cast<int>(kind)];
}

void write(Log::Line line) {
  auto& state = processState<LogState>();
  Log::Listener listeners;
  {
    const std::lock_guard lock(state.lock);
    // Relies on the order of Kind: Plain and Warning come before Error, so they stop here and
    // reach neither the stream nor the listeners.
    if (state.errorsOnly && line.kind < Log::Kind::Error) return;
    if (!state.quiet) std::fprintf(stderr, "%s%s\n%s", prefix(line.kind), line.text.c_str(), line.stack.c_str());
    // The copy lets listeners run without the lock. The mutex is not recursive, so a listener that
    // logs or removes itself would otherwise block on it.
    listeners = state.listeners;
  }
  if (!listeners) return;
  try {
    listeners(line);
  } catch (...) {
    // A listener that fails must not end what only wanted to write a line.
    std::fprintf(stderr, "error: a log listener failed: %s\n", currentError().message.c_str());
  }
}

}  // namespace

void Log::plain(std::string_view text, Ptr<Object> context) {
  write({Kind::Plain, std::string(text), "", std::move(context)});
}
void Log::warning(std::string_view text, Ptr<Object> context) {
  write({Kind::Warning, std::string(text), "", std::move(context)});
}
void Log::error(std::string_view text, Ptr<Object> context) {
  write({Kind::Error, std::string(text), "", std::move(context)});
}
void Log::exception(const ErrorReport& report, Ptr<Object> context) {
  // A NullReference with the message "no target" prints as "exception: NullReference: no target",
  // with the stack below it.
  write({Kind::Exception, report.type + ": " + report.message, report.stack, std::move(context)});
}

void Log::setErrorsOnly(bool errorsOnly) {
  auto& state = processState<LogState>();
  const std::lock_guard lock(state.lock);
  state.errorsOnly = errorsOnly;
}
bool Log::errorsOnly() {
  auto& state = processState<LogState>();
  const std::lock_guard lock(state.lock);
  return state.errorsOnly;
}
void Log::setQuiet(bool quiet) {
  auto& state = processState<LogState>();
  const std::lock_guard lock(state.lock);
  state.quiet = quiet;
}
void Log::addListener(const Listener& listener) {
  auto& state = processState<LogState>();
  const std::lock_guard lock(state.lock);
  state.listeners += listener;
}
void Log::removeListener(const Listener& listener) {
  auto& state = processState<LogState>();
  const std::lock_guard lock(state.lock);
  state.listeners -= listener;
}

}  // namespace engine

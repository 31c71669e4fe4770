#pragma once
#include <string>
#include <string_view>

#include "engine/base/Delegate.h"
#include "engine/base/Error.h"

namespace engine {

/// The developer's log: lines on the error stream and to listeners, from any thread.
class Log {
 public:
  enum class Kind { Plain, Warning, Error, Exception };
  struct Line {
    Kind kind;
    std::string text;
    std::string stack;
    Ptr<Object> context;
  };
  using Listener = Delegate<void(const Line&)>;

  static void plain(std::string_view text, Ptr<Object> context = nullptr);
  static void warning(std::string_view text, Ptr<Object> context = nullptr);
  static void error(std::string_view text, Ptr<Object> context = nullptr);
  static void exception(const ErrorReport& report, Ptr<Object> context = nullptr);

  /// Lets only errors and exceptions through, to listeners as well.
  static void setErrorsOnly(bool errorsOnly);
  static bool errorsOnly();
  /// Keeps the lines off the error stream; listeners still hear them.
  static void setQuiet(bool quiet);
  static void addListener(const Listener& listener);
  static void removeListener(const Listener& listener);
};

/// Runs the function; an error that leaves it is logged with the context and ends here.
/// Tells whether the function came to its end.
template <class F>
bool guard(F&& function, Ptr<Object> context = nullptr) {
  try {
    function();
    return true;
  } catch (...) {
    Log::exception(currentError(), std::move(context));
    return false;
  }
}

/// Steps of a clean-up, in their order: each runs whatever those before it have thrown.
template <class... Steps>
void guardEach(Steps&&... steps) {
  (guard(steps), ...);
}

}  // namespace engine

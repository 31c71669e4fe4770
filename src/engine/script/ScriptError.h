#pragma once
#include "engine/base/Error.h"
#include "engine/base/Value.h"

namespace engine {

/// An error that left a script. The message names file and line.
class ScriptError : public std::runtime_error, public Error {
 public:
  ScriptError(const std::string& message, std::string calls, Value thrown);

  const char* typeName() const noexcept override { return "ScriptError"; }
  const char* message() const noexcept override { return what(); }
  /// The calls inside the script, then those that led to it.
  std::string stack() const override { return calls_ + "\n" + Error::stack(); }
  /// What the script raised: mostly the message, but it may be any value.
  const Value& thrown() const noexcept { return thrown_; }

 private:
  std::string calls_;
  Value thrown_;
};

}  // namespace engine

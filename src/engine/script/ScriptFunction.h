#pragma once
#include <span>

#include "engine/base/Value.h"

namespace engine {

class ScriptState;

/// A function of a script, held from C++: `function->invoke<int>(card, 3)`, or as a delegate through `as`. An error
/// inside it throws ScriptError.
///
/// Once its environment is gone a call does nothing and returns none.
class ScriptFunction : public Callable {
 public:
  Value call(std::span<const Value> arguments) override;
  std::string place() const override;

  /// The function as a delegate; those made from the same function are equal.
  template <class Signature>
  Delegate<Signature> as() {
    return Convert<Delegate<Signature>>::from(Ptr<Object>(this));
  }

 private:
  friend class ScriptState;
  ScriptFunction(ScriptState* state, int reference);
  ~ScriptFunction() override;

  Ptr<ScriptState> state_;
  int reference_;
};

}  // namespace engine

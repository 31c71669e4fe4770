#pragma once
#include "Ground.h"

namespace brelm {

/// Lets the client play by itself, for tests.
class AutoTestTools {
 public:
  static bool& AutoTest() { return processState<Switch>().isOn; }

 private:
  struct Switch {
    bool isOn = false;
  };
};

}  // namespace brelm

#pragma once
#include <string>

#include "Ground.h"

namespace brelm {

/// How far the client has come on its way into the game, in the words of whoever watches it start.
class Stages {
 public:
  /// A line for each stage that was reached since the last look, in their order. After a restart they come again.
  List<std::string> Look();
  /// The last stage was reached, as of the last look.
  bool AreDone() const;
  /// The line of the last stage that was reached.
  std::string Last() const;

 private:
  int m_reached = 0;
};

}  // namespace brelm

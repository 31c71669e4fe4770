#pragma once
#include <string>

namespace brelm {

/// What a developer has asked to read, by the names on the command line: "triggers,lockstep". Whatever it is, warnings
/// and the scripts' prints come with it.
struct LogTopics {
  static LogTopics& Shared();

  /// Throws InvalidArgument for a name that is not one of these. An empty text asks for nothing.
  void Ask(const std::string& names);

  bool warnings = false;
  /// Which triggers of a dungeon have fired in each of its stages, and at what the others have failed.
  bool triggers = false;
  /// The log of each lockstep battle, in its file.
  bool lockstep = false;
  /// Why each blow that found somebody has missed him.
  bool blows = false;
  /// Where the frames' time went, at the end of the run.
  bool times = false;
};

}  // namespace brelm

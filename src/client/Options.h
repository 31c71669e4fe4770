#pragma once
#include <optional>
#include <span>
#include <string>

namespace brelm {

/// What the command line says.
struct Options {
  static const char kHelp[];

  /// Throws InvalidArgument, with a sentence for the player, for anything that is not in the help.
  static Options Read(std::span<const char* const> arguments);

  bool help = false, watch = false, headless = false;
  /// Ends after so many frames; without it when the player quits.
  std::optional<int> frames;
  std::string package = "build/play/package";
  /// The script that plays; empty for a person.
  std::string autoplay;
  /// The chance that it meets, and how often it repeats itself, if it does.
  int seed = 1, rounds = 5;
  /// In a play for two: how long each battle is, and how many chance draws; this program is the second client.
  int battleFrames = 1000, seeds = 2;
  std::string partner = "/proc/self/exe";
  /// For that second client: the address of the first one's stand-in.
  std::string join;
  /// Empty: a folder that goes with the process.
  std::string data;
  /// The log topics, with commas between them.
  std::string log;
  /// Where a picture of the last frame goes; empty for none.
  std::string picture;
};

}  // namespace brelm

#pragma once
#include <string>

#include "Ground.h"

namespace brelm {

/// Computes the sample game's sounds, each from a line of text:
///
///   ui/victory: pluck 0.12 C4 E4 G4 C5 - - | drum 0.24 C2 . C2
///
/// Voices stand between bars and sound together. Each names its instrument (pluck, bell, flute, drum or hiss) and the
/// seconds of a step, and then has a word for each step: a note, "-" to hold the one before, or "." for silence.
class SoundMaker {
 public:
  /// Writes a clip for each line of the file into the folder of a bundle. Throws FormatError with the line.
  static void Make(const std::string& scoreFile, const std::string& bundle);
};

}  // namespace brelm

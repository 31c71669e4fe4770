#pragma once
#include <optional>

#include "view/audio/wav/WavFile.h"

namespace brelm {

/// Cuts whole seconds out of a sound, and saves them as a file of their own if wanted. The answer is their samples; or
/// nothing, and then `error` says why.
class WavScissorHelper {
 public:
  using Samples = std::optional<std::string>;

  static Samples GetWavDataScissor(const std::string& wavData, int begin, int end, std::string& error,
                                   bool save = false, const std::string& destination = "");
  /// The destination's folder must be there, also when nothing is saved.
  static Samples GetWavFileScissor(const std::string& source, int begin, int end, std::string& error, bool save,
                                   const std::string& destination);
  static Samples GetWavFileScissor(WavFile& source, int begin, int end, std::string& error, bool save = false,
                                   const std::string& destination = "");
};

}  // namespace brelm

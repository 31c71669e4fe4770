#pragma once
#include "view/audio/wav/WavFile.h"

namespace brelm {

enum class FadeMode { FadeIn = 0, FadeOut = 1 };

/// Fades whole seconds of a file, which is then written anew. Samples of other sizes than 8 and 16 bits stay as they
/// are. Throws as WavFile does.
class WavFadeHelper {
 public:
  explicit WavFadeHelper(std::string filePath) : m_wavFile(std::move(filePath)) {}

  bool FadeAtFirstSec(FadeMode mode, int64_t seconds) { return FadeAtSec(mode, 0, seconds); }
  bool FadeAtEndSec(FadeMode mode, int64_t seconds);
  bool FadeAtSec(FadeMode mode, int64_t startSecond, int64_t endSecond);

 private:
  WavFile m_wavFile;
};

}  // namespace brelm

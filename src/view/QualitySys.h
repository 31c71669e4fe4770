#pragma once
#include <string>

#include "Ground.h"

namespace brelm {

/// What has a quality level of its own.
enum class QualityType : int32_t { ParticleQuality = 1 };

/// The levels of quality that suit the device and the player.
class QualitySys {
 public:
  /// The variant of the resource for the present level, if there is one; the plain resource otherwise.
  static std::string ModifyResourceWithoutSuffixPathByQualitySet(QualityType qualityType,
                                                                 const std::string& normalResourcePath, bool needCheck);
};

}  // namespace brelm

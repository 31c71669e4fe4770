#pragma once
#include "core/systems/TCoreSystem.h"

namespace brelm {

/// What has a quality level of its own.
enum class QualityType : int32_t { ParticleQuality = 1, SceneQuality = 2 };

/// The levels of quality that suit the device and the player.
class QualitySys : public TCoreSystem<QualitySys> {
 public:
  /// The variant of the resource for the present level, if there is one; the plain resource otherwise.
  static std::string ModifyResourceWithoutSuffixPathByQualitySet(QualityType qualityType,
                                                                 const std::string& normalResourcePath, bool needCheck);
  /// What the login scene looks like.
  void UpdateLoginQualityLevel(QualityType qualityType);
  void Clear();

  void Init() override;
};

}  // namespace brelm

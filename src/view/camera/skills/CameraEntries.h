#pragma once
#include "combat/skills/timeline/BaseEffectInfo.h"
#include "records/Record.h"
#include "view/post/RadialBlurType.h"

namespace engine {
class Transform;
}  // namespace engine

namespace brelm_resource {
struct ResSkillMoveCamera;
}  // namespace brelm_resource

namespace brelm {

/// The camera goes so far within the window, and comes back by itself. For a pitch the distance is degrees.
struct TranslateCameraData : EffectWindow {
  TranslateCameraData() = default;
  TranslateCameraData(int start, int end, int distance) : EffectWindow(start, end), m_Distance(Thousandths(distance)) {}
  float m_Distance = 0;
};
using ZoomCameraData = TranslateCameraData;

/// Along the view.
class ZoomCamera : public EffectEntry<ZoomCamera, ZoomCameraData> {
 public:
  using EffectEntry::EffectEntry;
};

/// Sideways, upwards or about its side, by the list that it stands in.
class TranslateCamera : public EffectEntry<TranslateCamera, TranslateCameraData> {
 public:
  using EffectEntry::EffectEntry;
};

struct CameraRadialBlurData : EffectWindow {
  CameraRadialBlurData() = default;
  CameraRadialBlurData(int start, int end, int blurDistance, int blurStrength)
      : EffectWindow(start, end), maxBlurDist(Thousandths(blurDistance)), strength(Thousandths(blurStrength)) {}
  float maxBlurDist = 0, strength = 0;
};

/// What the event `RadialBlur` carries behind its kind. The blur builds up within the window.
class CameraRadialBlur : public EffectEntry<CameraRadialBlur, CameraRadialBlurData> {
 public:
  using EffectEntry::EffectEntry;
  /// Milliseconds and thousandths.
  CameraRadialBlur(int start, int end, int blurDistance, int blurStrength, const Ptr<Transform>& centre = nullptr)
      : EffectEntry({start, end, blurDistance, blurStrength}), trans(centre) {}
  /// The centre; that of the screen for none.
  Ptr<Transform> trans;
};

/// A cut shot of a skill.
struct SkillMoveCamreaData : EffectWindow {
  SkillMoveCamreaData() = default;
  SkillMoveCamreaData(const ResSkillMoveCamera& row, int index);

  /// The animation of the rig, and one for the follow camera afterwards.
  std::string m_aniName, m_cameraAniName;
  /// It is the last: the camera goes back at its end.
  bool m_beSetMainCamrea = false;
  int m_index = 0;
  /// Thousandths. A field of view of 0 keeps the present one.
  int m_fov = 0, m_smoothSpeed = 1000;
};

class SkillMoveCamrea : public EffectEntry<SkillMoveCamrea, SkillMoveCamreaData> {
 public:
  using EffectEntry::EffectEntry;
  /// Of the combo that plays it.
  std::string m_skillKey;
};

}  // namespace brelm

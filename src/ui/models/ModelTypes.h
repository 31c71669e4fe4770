#pragma once
#include "Ground.h"

namespace brelm {

/// The parts of a model view. A creator holds at most one of each.
enum class ResType {
  P_Stage,
  Light,
  MirrorPlane,
  Character,
  CharacterAnimator,
  CharacterShadow,
  CharacterWeapon,
  Weapon1,
  Weapon2,
  WeaponFX1,
  WeaponFX2,
  Mount,
  Flag,
  // The halo, the Rakai effect, the small card figure and the battle pet are the first four.
  Widget1,
  Widget2,
  Widget3,
  Widget4,
  Widget5,
  Widget6,
  Widget7,
  Widget8,
  Widget9,
  Widget10,
  Count,
};

/// `Image` is the model's picture in a mirror under its feet.
enum class ShadowType { None, PlaneShadow, Image, ProjectorShadow };

struct BrelmUIModelConstants {
  static constexpr char ProjectorShadowPath[] =
      "Assets/Morva/Resources/Prefab/ShadowResource/UIModelShadowRenderCameraSetup.prefab";
  static constexpr char PlaneShadowPath[] = "Assets/Morva/Resources/Prefab/ShadowResource/plane_ui.prefab";
  /// The name of a window item.
  static constexpr char MirrorPlane[] = "UIModelMirrorPlane";
};

/// The layers that the cameras of model views draw.
struct ModelLayers {
  static constexpr int kModel = 5, kFlag = 12, kBackdrop = 17, kWindows = 21, kTimeline = 25;
};

}  // namespace brelm

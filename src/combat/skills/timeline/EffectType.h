#pragma once

namespace brelm {

/// The kinds of entries on a skill's timeline. Each has one handle; a play asks them in this order.
enum class EffectType {
  AttackInfoEffect = 0,
  CFXEffect = 1,
  SoundEffect = 2,
  ShakeCameraEffect = 3,
  TranslateCameraEffect = 4,
  ZoomCameraEffect = 5,
  CameraRadialBlurEffect = 6,
  SkillSlowEffect = 7,
  ButlletEffect = 8,
  MeshDisappearEffect = 9,
  SceneDisappearEffect = 10,
  BuffEffect = 11,
  WarningEffect = 12,
  PositionMoveEffect = 13,
  SkillWeaponAnimEffect = 14,
  MoveCameraEffect = 15,
  UpCameraEffect = 16,
  RotateCameraEffect = 17,
  GhostEffect = 18,
  LightDownEffect = 19,
  ShowWindowEffect = 20,
  FlyBulletEffect = 21,
  HideOperationUIEffect = 22,
  CallMinion = 23,
  Num = 24,
};

/// Whether entries start and end with a rendered frame or with a logic tick. Their time always runs with the ticks.
enum class EffectExecuteType { View = 0, Logic = 1 };

}  // namespace brelm

#pragma once
#include "Ground.h"

namespace brelm {

/// The numbers that shape the follow camera. They outlive it: most are read from the constants once, some for each
/// scene, and mounts, maps and the player's setting overwrite a few. Angles are degrees, speeds are per second.
struct CameraTuning {
  static CameraTuning& Shared() { return processState<CameraTuning>(); }

  void ReadOnce();
  /// The main city has a framing of its own.
  void ReadForScene();
  /// Radius, place and pitch for somebody on foot.
  void ReadFraming();
  /// What a map's camera points may have changed.
  void ReadFightDefaults();
  void ReadDragSpeed(bool isHighAngleView);
  /// The framing for a rider.
  void ReadRiding(bool isHighAngleView);
  void ReadRidingDistance();
  /// In battles the player chooses how far the camera stays, from 0 to 1.
  float RadiusFor(float distanceSetting) const;
  float GetDistanceSetting() const;

  // ---- The framing. The camera stands a little before an anchor, which is a radius behind the focus.
  float m_fieldOfView = 40, m_farCameraFov = 40, m_closeCameraFov = 40;
  float m_defaultMoveRadius = 7, m_playerSettingMinMoveRadius = 6, m_playerSettingMaxMoveRadius = 12;
  float m_moveCenterToCameraDistance = 2;
  float m_pitch = 0, m_cameraFocusHeight = 1, m_smoothHeightSpeed = 2;
  /// What follows from those, and the height of the focus on its way.
  float m_originalCameraHeight = 2.5f, m_curCameraFocusHeight = 1;
  float m_highAngleViewEulerX = 30, m_highAngleViewMoveRadius = 13, m_highAngleViewFov = 36,
        m_highAngleViewFocusHeight = 1.3f, m_highAngleViewLockTargetHeightOffset = -0.2f;

  // ---- The focus chases who is followed; while it lags as far as it may, the camera dips
  float m_minFocusFollowSpeed = 4, m_maxFocusFollowSpeed = 8, m_maxFocusBehandDis = 1;
  float m_acclerateFeelingCoef = 1, m_acclerateFeelingDelayTime = 1;

  // ---- Turns and drags
  float m_defaultCameraRotateYSpeed = 720, m_rotateSpeedReduction = 0.85f, m_aroundModeRotateSpeed = 120;
  float m_dragSpeed = 0.3f, m_minDragHeight = -1, m_maxDragHeight = 2, m_dragLockDirTime = 0.5f;

  // ---- The lock. Its area reaches A behind the focus and B ahead; half its width is D at the focus and C ahead.
  float m_lockTargetAreaEdgeA = 0.5f, m_lockTargetAreaEdgeB = 4, m_lockTargetAreaEdgeC = 2,
        m_lockTargetAreaEdgeD = 0.5f;
  float m_lockTargetMinRotateSpeed = 120, m_lockTargetMaxRotateSpeed = 720, m_lockTargetRotateSpeedMinDis = 3,
        m_lockTargetRotateSpeedMaxDis = 10;
  float m_lockTargetMinAngleCos = 1, m_lockTargetMaxAngleCos = 2, m_lockTargetRotateSpeedReduction = 0.2f;
  float m_lockTargetCameraHeightAdd = 0.5f, m_lockTargetTargetHeightAdd = 0.3f, m_lockTargetHeightSmoothSpeedAdd = 0,
        m_heightSmoothSpeedRecoverTime = 1;
  float m_lockTargetLazyMinRotateSpeed = 120, m_lockTargetLazyMaxRotateSpeed = 720, m_lockTargetLazyMaxAngleCos = 1,
        m_lockTargetLazyMinAngleCos = 2;
  float m_lockTargetStartupRotateSpeed = 60, m_lockTargetStartupRotateSpeedAdd = 100, m_lockTargetEnableDistance = 5;

  // ---- From one actor to another: a glide, or a jump under a blur and the last part of the glide
  float ms_changeTargetMinFocusSpeed = 2, ms_changeTergetMaxFocusSpeed = 20;
  float ms_changeTargetHardMoveJudgeDis = 7, ms_changeTargetHardMoveMaxDis = 3, ms_changeTargetHardMoveSpeedScale = 3;
  float ms_changeTargetMaxDiffAngleCosVal = 0.342f, ms_changeTargetMaxDiffAngleCosValLazy = 0.342f;
  float ms_changeTargetMaxRotateEndAngleLazy = 20, ms_changeTargetMaxRotateEndAngleCosValLazy = 0.94f;
  float ms_changeTargetMinRotateSpeed = 600, ms_changeTargetMaxRotateSpeed = 1200;
  float ms_changeTargetMinRotateSpeedLazy = 300, ms_changeTargetMaxRotateSpeedLazy = 1200;
  int ms_changeTargetRadialBlurTime = 200, ms_changeTargetRadialBlurDist = 16, ms_changeTargetRadialBlurStrength = 4000;

  // ---- Walls
  float m_cameraOutSize = -1, m_rotateCameraYFocusSpeed = 5;
  /// How much a camera that is pulled in also rises: with a lock, and without.
  float ms_collideWallHeightChangeCoef0 = 0.03f, ms_collideWallHeightChangeCoef1 = 0.09f;
  float ms_avoidWallRotateSpeedCoef = 100, ms_avoidWallRotateSpeedMin = 100, ms_avoidWallSpeedCoef = 0.5f;
  float ms_avoidWallDelayWhenDrag = 0.4f, ms_avoidWallDelay = 0.1f;
};

}  // namespace brelm

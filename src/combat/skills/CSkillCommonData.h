#pragma once
#include "combat/buffs/BuffAddData.h"
#include "combat/skills/entries/BulletTime.h"
#include "combat/skills/entries/CallMinion.h"
#include "combat/skills/entries/PositionMove.h"
#include "combat/skills/entries/ScreenEntries.h"
#include "combat/skills/entries/WarningHandle.h"
#include "combat/skills/entries/WeaponAnims.h"
#include "view/audio/SkillSounds.h"
#include "view/camera/skills/CameraEntries.h"
#include "view/camera/skills/ShakeCamera.h"
#include "view/effects/skills/LookEntries.h"

namespace brelm_resource {
struct ResSkill;
struct ResSkillDisplay;
struct ResVibration;
}  // namespace brelm_resource

namespace brelm {

/// All of a skill that depends on its id alone: the rows that count, turned into records. Every instance of the skill
/// makes its entries from these.
class CSkillCommonData : public Object, public SkillTiming {
 public:
  explicit CSkillCommonData(const Ptr<ResSkill>& skill);

  const Ptr<ResSkill> m_resSkill;
  /// Without it the skill has no windows and no entries.
  const Ptr<ResSkillDisplay> m_resSkillDisplay;
  VInt m_atkDistance;

  List<CSoundData> m_sound;
  List<BuffAddDataCommonData> m_buffList;
  List<WarningData> m_warningList;
  List<PositionMoveData> m_positionMoveList;
  List<BulletTimeData> m_bulletTimes;
  List<WeaponAnimData> m_weaponAnimList;
  List<SkillWeaponAnimData> m_skillWeaponAnim;
  List<ShakeCameraData> m_shakeCameraList;
  List<ZoomCameraData> m_ZoomCameraList;
  List<TranslateCameraData> m_TranslateCameraList, m_upCameraList, m_rotateCameraList;
  List<CameraRadialBlurData> m_CameraRadialBlur;
  List<SkillMoveCamreaData> m_skillMoveCamera;
  List<MeshDisappearData> m_meshDisappearList;
  List<SceneDisappearData> m_sceneDisappearList;
  List<GhostEffectData> m_ghostEffect;
  List<SceneLightDownEffectData> m_lightChangeEffectList;
  List<ShowWindowEffectInfoData> m_showWndEffect;
  List<Ptr<ResVibration>> m_resVibrationList;

 private:
  void InitTiming(const ResSkillDisplay& display);
  void InitFightEntries(const ResSkillDisplay& display);
  void InitCameraEntries(const ResSkillDisplay& display);
  void InitLookEntries(const ResSkillDisplay& display);
  void InitVibrations(const ResSkillDisplay& display);
};

}  // namespace brelm

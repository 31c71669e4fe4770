#pragma once
#include "combat/buffs/BuffAddData.h"
#include "combat/skills/SkillTiming.h"
#include "records/Record.h"

namespace brelm_resource {
struct ResLocalHit;
struct ResSkillDisplay;
struct ResVibration;
}  // namespace brelm_resource

namespace brelm {

class Bullet;
class BulletTime;
class CAttackedInfo;
class CFx;
class CSkillCommonData;
class CSound;
class CallMinion;
class CameraRadialBlur;
class GhostEffect;
class HideOperationUI;
class MeshDisappear;
class PositionMove;
class SceneActor;
class SceneDisappear;
class SceneLightDownEffect;
class ShakeCamera;
class ShowWindowEffectInfo;
class SkillMoveCamrea;
class SkillSlowEffectInfo;
class SkillWeaponAnim;
class TranslateCamera;
class Warning;
class WeaponAnim;
class ZoomCamera;

/// One skill as one card casts it at one level: its windows, and the prototypes of all that a play of it puts on the
/// timeline. It belongs to a combo, and is lent out with it. A skill that the tables lack plays nothing.
class CSkill : public Object, public SkillTiming {
 public:
  /// The skill number is the begin id of the combo: the slot of the card that the skill belongs to.
  CSkill(int id, int level, int skillNumber, int cardID);

  /// Whether the caster may turn at that run time.
  bool CanRoateDuringSkill(VInt time) const;
  /// The actor has done with it: the input's data goes, and slow frames end.
  void Clear(SceneActor* actor);

  // ---- What it is
  int m_id = 0, m_level = 0, m_skillNumber = 0, m_cardID = 0;
  int m_skillKind = 0;
  SkillPlayType m_skillPlayType = SkillPlayType::Normal;
  int m_skillPri = 0, m_damageType = 0, m_nSuperArmorLevel = 0, m_combineSkillRage = 0;
  bool m_isWeakSkill = false, m_isIgnoreBlock = false;
  VInt m_weaknessOpenMoment;
  std::string m_adjustTag;

  // ---- How it aims. The angles are halves of the table's; the speed is in degrees per second.
  int m_lockTargetType = 0, m_firstAngle = 0, m_secondAngle = 0, m_rotateSpeed = 0;

  // ---- How it looks and feels. Times are seconds, those of rows milliseconds.
  std::string m_animName, m_cameraAnim;
  bool m_animFusion = false;
  float m_uimoment = 0;
  /// The pose in which a team's Peerless holds still; those who join hold it longer.
  float m_showTimeStart = 0, m_showTime = 0, m_involvedtime = 0;
  List<Ptr<ResLocalHit>> m_particialHit;
  /// Repeats are written out.
  List<Ptr<ResVibration>> m_resVibrationList;

  // ---- Of the present play
  /// What came with the key: a box of `List<int64_t>` with the ids of targets, or none.
  Ptr<Object> m_data;
  /// There is no room for cut shots.
  bool m_disableMoveCamera = false;

  // ---- Prototypes
  List<Ptr<CAttackedInfo>> m_attckedInfoList;
  List<Ptr<CFx>> m_cfx;
  List<Ptr<CSound>> m_sound;
  List<BuffAddData> m_buffList;
  List<Ptr<Bullet>> m_flyBulletList;
  List<Ptr<Warning>> m_warningList;
  List<Ptr<PositionMove>> m_positionMoveList;
  List<Ptr<BulletTime>> m_bulletTimes;
  List<Ptr<WeaponAnim>> m_weaponAnimList;
  List<Ptr<SkillWeaponAnim>> m_skillWeaponAnim;
  List<Ptr<ShakeCamera>> m_shakeCameraList;
  List<Ptr<ZoomCamera>> m_ZoomCameraList;
  List<Ptr<TranslateCamera>> m_TranslateCameraList, m_upCameraList, m_rotateCameraList;
  List<Ptr<CameraRadialBlur>> m_CameraRadialBlur;
  List<Ptr<SkillMoveCamrea>> m_skillMoveCamera;
  List<Ptr<MeshDisappear>> m_meshDisappearList;
  List<Ptr<SceneDisappear>> m_sceneDisappearList;
  List<Ptr<GhostEffect>> m_ghostEffect;
  List<Ptr<SceneLightDownEffect>> m_lightChangeEffectList;
  List<Ptr<ShowWindowEffectInfo>> m_showWndEffect;
  /// Always there, enabled or not.
  Ptr<SkillSlowEffectInfo> m_SkillSlowEffectInfo;
  Ptr<HideOperationUI> m_hideOperationUI;
  Ptr<CallMinion> m_callMinion;
  /// The next key for an attack that has no mutex group: 0, -1, -2 and so on.
  int m_attackGroup = 0;
};

}  // namespace brelm

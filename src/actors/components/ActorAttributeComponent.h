#pragma once
#include <algorithm>

#include "actors/CampType.h"
#include "actors/components/ActorFeatureRes.h"
#include "actors/components/ActorStateSnapshot.h"
#include "actors/components/SceneActorComponent.h"
#include "actors/components/movement/ActorMoveComponentData.h"
#include "combat/buffs/BuffMarks.h"
#include "core/time/TimeCount.h"
#include "schema/enums/PointType.h"

namespace brelm {

class ConditionalAttributeData;
struct CreateCardParam;
struct CreateEffectParam;
struct CreateMonsterParam;
class CreatureData;
class MonsterData;
class SceneTableData;
class SkillAdjustData;
enum class BuffKangXingType;
enum class CreatuerShape;
enum class MonsterTypeEnum;

/// All of an ActorAttributeComponent that one life of the actor may change. It is reset as a whole: clients that have
/// used the object for different things before must still compute the same fight.
struct ActorAttributeValues {
  // ---- Who and where
  Ptr<CreatureData> creatureData;
  Ptr<MonsterData> monsterData;
  Ptr<SceneTableData> sceneTableData;
  LifePtr<SceneActor> parent;
  bool m_InSafeArea = true;
  /// In a duel area.
  bool InQiecuoArea = false;
  int m_position = 0;
  std::string m_escortTitle;

  // ---- The guard
  /// It was broken, and has not refilled far enough to be raised again.
  bool m_isRecoveringBlock = false;
  VInt m_blockRecoverRatio;
  VInt m_nCurRecoveryTime;
  bool m_needUpdateBlockValue = false;
  bool m_isBlockSuccess = false;
  bool m_isInBlockMove = false;
  /// Who hit it last.
  LifePtr<SceneActor> m_actorBlockAttacked;
  VInt m_blockRunSpeedAdd = VInt::One, m_blockBeatbackSpeed = VInt::One, m_blockRunAnimSpeed = VInt::One;
  /// It covers the directions whose cosine to the front is above this.
  VInt m_blockRangeCosinValue;
  bool m_canEnterAntiSkil = false;

  // ---- Moving
  VInt m_walkSpeedAdd, m_walkAnimSpeed = VInt::One, m_sprintSpeedAdd;
  ActorMoveComponentData m_moveData;

  // ---- Health and control
  /// Damage does not take the health below it.
  int minHp = 0;
  /// Nor, meanwhile, the last point of it.
  bool m_isNearDeath = false;
  float m_MaxDamgeLimit = 1;
  VInt m_maxDamageValue;
  /// The corpse stays.
  bool m_leftDeadBody = false;
  int64_t m_fight = 0;
  bool IgnoreDamage = false, IngoreHard = false;
  bool m_isWild = false, m_isChaos = false;
  ActorStateSnapshot m_actorStateSnapshot;
  /// Overrides every source of super armour.
  bool m_superArmorBreak = false;

  // ---- Kept for buffs and skills
  List<Ptr<BuffDamageAdd>> m_buffDamageAddList;
  /// Whom this actor has attacked, by serial id.
  OrderedMap<int64_t, LifePtr<SceneActor>> m_attackedEnemyDic;
  List<BuffAddBuffValue> m_addBuffToAttackEnemy;
  BuffAddTimeValue m_addBuffTime;
  float m_buffAttackRadio = 0;
  bool IsInPeerless = false, IsInCombineSkill = false, IsCallCardSkill = false, m_isInHorseSkill = false;
  int damageType = 0, rageType = 0;
  TimeCount m_PVEStateLeftTime;
  int m_curTimerEventID = -1;

 protected:
  CampType m_Camp = CampType::GreenCamp;
  bool _m_isAntiSkill = false;
  bool m_isNav = false;
  VInt m_leftInvincibleTime;
  int m_largeSuperArmorNum = 0;
  /// The resistances that buffs have built up, and whether the buff has ended.
  OrderedMap<BuffKangXingType, bool> m_DicBuffKangXingType;
  ActorFeatureRes _m_featureRes;
  VInt m_lastUpdateUIBlockValue;
  bool m_needSheildChangedEvent = false, m_needHPChangedEvent = false;
  /// A common monster: its health matters only to the bar over its head.
  bool m_onlyUIAttributeEvent = false;
};

/// What a fight knows of an actor besides the numbers of its creature data: its camp, its guard, the controls that it
/// is under, its super armour. It lives as long as the actor, seen or not, and tells the windows of changes once per
/// tick.
class ActorAttributeComponent : public SceneActorComponent, public ActorAttributeValues {
 public:
  /// Colours of the names over actors' heads.
  struct NameColorIndex {
    static constexpr int normalMonster = 301, advanceMonster = 302, Boss = 303, NPC = 304, Self = 305;
    static constexpr int peacePlayer = 306, enemyPlayer = 307, selfCar = 308, selfCarGuild = 309, otherCar = 310;
    static constexpr int otherCarGuild = 311, selfFightFlag = 312, otherFightFlag = 313, collection = 314;
    static constexpr int selfGuild = 315, otherGuild = 316, selfPet = 317, otherPet = 318, peaceCard = 319;
    static constexpr int peaceNPC = 320, enemyCard = 321, otherPetFight = 322;
  };

  ActorAttributeComponent();
  ~ActorAttributeComponent() override;

  void Initialize() override;
  void UnInitialize() override {}
  void InitData(const Ptr<CreateActorParam>& data) override;
  void UpdateLogic(VInt deltaTime) override;
  /// Out of sight all controls end but those of buffs, which stay.
  void OnActorOutSight() override {
    m_actorStateSnapshot.KeepEffects();
    m_leftInvincibleTime = VInt::zero;
  }
  void OnActorDestory() override;

  // ---- Camp and kind

  CampType camp() const { return m_Camp; }
  /// Files the actor under its new camp and tells its components.
  void SetCamp(CampType camp);
  /// Tells nobody.
  void SyncCamp(CampType camp) { m_Camp = camp; }
  static CampType GetPlayerCampType(const CreateCardParam& param);
  static CampType GetMonsterCampType(const CreateMonsterParam& param);
  static CampType GetEffectCampType(const CreateEffectParam&) { return CampType::BlueCamp; }
  int level() const;
  void SetLevel(int level);
  /// `None` without monster data.
  MonsterTypeEnum monsterType() const;
  CreatuerShape shape() const;
  Ptr<SkillAdjustData> m_skillAdjustData() const;
  bool needHitLight() const;
  bool needHitFx() const;
  bool canReceiveHard() const { return needHitFx() || needHitLight(); }
  bool m_ignoreSideHit() const;
  bool m_ignoreHitMove() const { return m_ignoreSideHit(); }
  bool CantBeControlled() const { return static_cast<bool>(monsterData); }
  bool isSupportNetWork() const;
  static bool CheckInSafeArea(const CreateActorParam& param);
  int titleId() const { return -1; }
  int touxianId() const { return -1; }
  int car_quality() const { return -1; }
  std::string GetPartnerName() const { return {}; }
  std::string GetGuildName() const { return {}; }

  // ---- Health

  int MinHP() const { return std::max(minHp, m_isNearDeath ? 1 : 0); }
  void SetMinHP(int hp = 0) { minHp = hp; }
  /// By what healing from that source, or from none, is multiplied.
  VInt GetHealingScale(SceneActor* source, const Ptr<MonsterData>& sourceData) const;
  void OnShieldValueChange() { m_needSheildChangedEvent = true; }
  void OnCurrentHPValueChanged() { m_needHPChangedEvent = true; }
  void OnActorDead(const Ptr<Object>& actor, const Ptr<Object>&);

  /// Monsters also are while they wait for their wave.
  bool m_isInvincible() const;
  /// Counted: as often off as on.
  void SetIsInvincible(bool isInvincible);
  /// For so long, by a hold of its own: nobody else's ends with it. 0 ends it at once.
  void SetLeftInvincibleTime(VInt time);

  // ---- The guard: it drains while the actor walks behind it or stands in the anti-skill stance, and refills after a
  // rest

  bool IsRecoveringBlock() const { return m_isRecoveringBlock; }
  /// How full it is, 0 to 1.
  float GetBlockRage() const;
  /// Counts the rest as it goes.
  bool isCanRecoveryBlock(VInt deltaTime);
  /// After its value has changed. With `resetRecoverTime` it has taken a hit, and the rest begins anew.
  void RefreshSucBlock(bool resetRecoverTime);
  bool m_isAntiSkill() const { return _m_isAntiSkill; }
  /// The stance is taken only while `m_canEnterAntiSkil`, and with enough of the guard left.
  void SetIsAntiSkill(bool isAntiSkill);
  void RefreshAntiSkillFx();

  // ---- Super armour

  bool m_isSkillSuperArmor() const;
  int m_nSkillSuperArmorLevel() const;
  bool m_isLargetSuperArmor() const;
  bool LargeSuperArmor() const { return m_isLargetSuperArmor(); }
  /// Counted: as often off as on.
  void SetLargeSuperArmor(bool isOn) { m_largeSuperArmorNum += isOn ? 1 : -1; }
  VInt m_totalSuperArmorDefense() const;
  VInt m_superArmorBreakAdd() const;
  bool IsInNoInterruptSkill() const { return IsInPeerless || IsInCombineSkill || IsCallCardSkill; }

  // ---- Resistances

  /// The resistance rises while such a buff runs, and falls when it has ended.
  void AddBuffKangXingType(BuffKangXingType type, bool isEnded);
  ActorFeatureRes& FeatureRes();

  // ---- Moving

  bool IsNav() const { return m_isNav; }
  void SetIsNav(bool isNav);
  VInt GetCurrentMoveSpeed() { return m_moveData.GetMoveSpeed(); }

  /// Given by whoever creates the actor.
  PointType pointType{};
  int64_t serialID = 0;
  int profession = 0;
  const std::unique_ptr<ConditionalAttributeData> m_conditionalAttribs;

 private:
  void InitCard(const CreateCardParam& param);
  void InitMonster(const CreateMonsterParam& param);
  void ResetGuardAndStance();
  VInt BlockRatio() const;
  void RecoveryBlock(VInt deltaTime);
  void ReportBlockValue(VInt ratio);
  void UpdateResistances(VInt deltaTime);
  void UpdateInvincibleTime(VInt deltaTime);
  void ReportChanges();
};

}  // namespace brelm

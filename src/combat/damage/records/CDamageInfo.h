#pragma once
#include <string>

#include "actors/CampType.h"
#include "combat/buffs/BuffAddData.h"
#include "combat/damage/records/CDamageInfoData.h"
#include "combat/damage/records/DamageKinds.h"
#include "math/VInt.h"
#include "math/VInt3.h"
#include "records/Record.h"

namespace brelm_resource {
struct ResDamage;
}  // namespace brelm_resource

namespace brelm {

class BaseBuff;
class CHard;

struct DamageTriggerType {
  static constexpr int TriggerComboKey = 1, TriggerFXDamage = 2;
};

/// Something that follows, once per cast, when a blow has landed; see DamageTrigger.
struct DamageInfoTrigger {
  /// Tells this trigger of that cast from all others.
  int GetHashID(int skillSeq) const { return m_tID + skillSeq * 100; }

  /// Its place among the triggers of its record.
  int m_tID = 0;
  int m_type = 0;
  /// The key of the skill to cast.
  std::string m_strParam;
  int m_intPraam = 0;
  /// The text of a filter, see FilterType.
  std::string m_targetType;
};

/// All that a blow does, for one attack at one skill level: how it finds victims, how hard it hits, how they stagger
/// and which buffs they get. Each attack has its own, since skill adjustments and reactions write into it.
class CDamageInfo : public Object, public DamageRowValues {
 public:
  /// An id without a row gives a record that does nothing.
  explicit CDamageInfo(int id, int level = 0, int cardId = 0, int skillNumber = 0, int formulaValue = 0);
  ~CDamageInfo() override;

  /// Types below 1 are ignored.
  void AddDamageTrigger(int type, const std::string& strParam, int intParam, const std::string& target);
  /// The column of the level-up table that belongs to a skill of that number.
  static int GetSkillType(int skillNumber);

  /// Places the point that victims are drawn to, if the record has one. The second form only turns it.
  void UpdateAdsorpPos(const VInt3& targetPos, const VInt3& targetForward);
  void UpdateAdsorpPos(const VInt3& targetForward);

  bool IsCriticalDamage() const;
  /// The label of the damage pop-up.
  int GetDamagePrefix() const;
  bool IsIgnorePVPFloatingDamageReduction() const;

  int m_damageID = 0;
  Ptr<ResDamage> m_resDamage;

  // ---- Damage: attack x m_damageCoef + m_basicDamage
  /// 0 deals none.
  int m_formulaID = 0;
  int m_formulaVal = 0, m_skillLevel = 0;
  VInt m_damageCoef, m_basicDamage, m_damageParam0Coef, m_skillRate, m_skillRateCorrect;

  // ---- Guards and gauges
  int m_blockBreakProportion = 0;
  /// Not 0: guarding this blow allows no counter.
  int m_nDefenseAntiSkill = 0;
  int m_nSuperArmorLevel = 0;
  VInt m_PABodyDamage, m_skillAngerBase;
  List<int> m_breakPABodyLabel;

  // ---- Scope
  HitTeamType m_hitTeamType = HitTeamType::Enemy;
  DamageCenterType m_damageCenterType = DamageCenterType::ActorCenter;
  /// Of sectors: 4 is the direction of the sweep, 5 turns them.
  VInt m_damageScopeParam3, m_damageScopeParam4, m_damageScopeParam5, m_damageScopeParam6;

  // ---- Reactions; none of the eight is ever missing
  Ptr<CHard> m_smallHard, m_middleHard, m_largeHard, m_collapseHard, m_collapseBossFloatingHard, m_floatingHard,
      m_PVPHard, m_floatingPVP;
  SkillDir m_skillDir = SkillDir::RANDOM;
  /// 1: the blow does not count towards rolling out of a juggle.
  int m_nDamageReceive = 0;
  DamageAdsorbType m_adsorbType = DamageAdsorbType::None;
  DamageAdsorbUpdateType m_adsorbUpdatePos = DamageAdsorbUpdateType::Dont;
  int m_rotateAngles = 0;
  VInt m_adsorbPosDistance;
  VInt3 m_adsorbPos, m_adsorbOriginPos;
  bool m_hasSetAdsorb = false;

  // ---- What follows
  List<BuffAddData> m_buffList;
  List<DamageInfoTrigger> m_triggers;
  /// The buff effects whose adjustments this record carries.
  List<Ptr<BaseBuff>> m_adjustBuffList;

 private:
  void InitDamage(CDamageInfoData& data, int cardId, int skillNumber);
  void InitHards(const CDamageInfoData* data);
  void InitFromRow(const ResDamage& row);
};

}  // namespace brelm

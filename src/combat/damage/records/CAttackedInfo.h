#pragma once
#include <string>

#include "Ground.h"
#include "combat/damage/records/DamageKinds.h"
#include "combat/damage/records/HitSet.h"
#include "combat/damage/records/RepeatableEffectInfo.h"
#include "math/VInt.h"
#include "math/VInt3.h"

namespace brelm {

class ActorAttributeComponent;
class CAttackedInfo;
class CDamageInfo;
class CFx;
class HitSet;
class SceneActor;

/// An effect, and perhaps an attack, that appears at every victim of a blow.
struct FXTriggerData {
  Ptr<CFx> m_fx;
  Ptr<CAttackedInfo> m_atkInfo;
};

/// An attack entry: a damage record with its time inside a skill, its attacker and the victims that it has hit. Those
/// of a skill are made once and reset for every cast; bullets, buffs and mounts make their own.
class CAttackedInfo : public RepeatableEffectInfo {
 public:
  /// The entries that follow a blow at its victims; shared with copies.
  struct FXTriggerList : Object {
    List<FXTriggerData> items;
  };

  CAttackedInfo();
  /// From an attack row of a skill; times in milliseconds. The skill gives it its hit set.
  CAttackedInfo(int damageId, const List<int>& time, int skillLevel, int index, int repeatTime, int skillId,
                int skillNumber, int damageType, int cardId, bool repeatMutex, int skillPri, int groupId,
                int formulaValue, int canStayTime);
  /// An entry outside any skill that strikes at once with that damage row.
  static Ptr<CAttackedInfo> OfDamageRow(int damageId, ActorAttributeComponent* attacker = nullptr);

  /// Shares damage record, hit set and following effects. It has no first window: once reset it strikes at once.
  Ptr<CAttackedInfo> Clone() const;
  /// For a new cast while this entry still runs: it keeps the first window, and the caller gives it a hit set.
  Ptr<CAttackedInfo> CloneForCast() const;

  void Reset() override;
  bool CanStayWhenSkillInterrupt() const override;
  /// Everybody may be hit again.
  void OnRepeat();
  /// Tells repeats and casts apart; only grows.
  static int GenDamageSeq();
  /// `dmgType` is the filter over the victims at which it appears.
  void AddFXDamageTrigger(const Ptr<CFx>& fx, const Ptr<CAttackedInfo>& atkInfo, const std::string& dmgType);

  /// None once it has left the map.
  SceneActor* AttackerActor() const;
  /// Where the attacker stands and looks, or did when its skill was interrupted. Zero without one.
  VInt3 AttackerPos() const;
  VInt3 AttackerForward() const;

  /// The id of the damage row.
  int m_attackedInfoid = 0;
  Ptr<CDamageInfo> m_attInfo;
  LifePtr<ActorAttributeComponent> m_attacker;

  // ---- Of the skill
  int m_skillId = 0, m_skillNumber = 0, m_skillPri = 0, m_damageType = 0;
  /// The place in its list of attacks.
  int m_DamageIndex = 0;
  /// Entries of a group above 0 share their hit set.
  int m_groupID = 0;
  /// It outlives an interruption after so many seconds: never with 0, always below.
  VInt m_canStayTime;

  // ---- Victims
  Ptr<HitSet> m_DefenserCreatureDataList = make<HitSet>();
  /// A victim is hit once over all repeats.
  bool m_repeatMutex = false;
  /// The highest quality of monsters that it hurts; below 1 there is no limit.
  int m_qualityLimit = INT32_MAX;
  /// For the scope of listed targets.
  List<int64_t> m_targetedCreatures;

  // ---- Carried by a bullet or an effect
  bool m_bulletAttack = false;
  DamageCenterType m_damageCenterType = DamageCenterType::ActorCenter;
  VInt3 m_FxShowPosition;
  /// How long the effect holds those that it draws in.
  VInt m_fxLifeTime;
  Ptr<FXTriggerList> m_fxTriggerDataList;

  // ---- The present execution
  int m_repeatIndex = -1, m_dmgSeq = 0;
  VInt m_lastExecuteTime = VInt::negativeOne;
  VInt3 m_rotationCenterVec;
};

}  // namespace brelm

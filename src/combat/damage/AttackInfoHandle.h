#pragma once
#include "combat/skills/timeline/BaseEffectHandle.h"
#include "combat/skills/timeline/EffectType.h"
#include "math/VInt.h"
#include "math/VInt2.h"
#include "math/VInt3.h"

namespace brelm {

class ActorFightLogicComponent;
class ActorMoveComponent;
class BaseEffectInfo;
class CAttackedInfo;
class CSkill;
class SceneActor;
class SummonAI;

/// Turns attack entries into blows: finds the victims by the entry's scope and queues a hurt at each one's intake.
class AttackInfoHandle : public BaseEffectHandle {
 public:
  using HitList = List<SceneActor*>;

  /// Makes the entry ready for that cast and queues it. There may be no skill.
  static void ExpansionAttackInfoBeforeQueue(const Ptr<CAttackedInfo>& info, int skillSeq,
                                             ActorFightLogicComponent& fightLogic, const CSkill* skill = nullptr);
  /// One execution around the attacker, at most one for each run time. The list, if any, is filled with those hit.
  static void UpdateSkillDamage(const Ptr<CAttackedInfo>& info, ActorFightLogicComponent* fightLogic, HitList* hits,
                                bool isUpdate);
  /// One execution around a bullet: at that position or, if it is zero, where the bullet is.
  static void UpdateSkillDamage(const Ptr<CAttackedInfo>& info, SummonAI* bullet, HitList* hits, const VInt3& hitPos);
  /// A summoned object touches an actor; `isStay`: it did so before.
  static void HandleAttackDamage(const Ptr<CAttackedInfo>& info, SceneActor* attacker, SceneActor* attacked,
                                 const VInt3& hitPos, bool isStay);
  /// Queues a copy of an entry whose scope is the circle around an effect, at that position.
  static void HandleDirectCircleAttack(const Ptr<CAttackedInfo>& info, SceneActor* attacker, const VInt3& hitPos);
  /// Hits one victim, wherever it stands. Tells whether a hurt was queued.
  static bool DoSkillDamage(ActorMoveComponent* attacker, ActorMoveComponent* attacked, const VInt3& pos,
                            const Ptr<CAttackedInfo>& info);

  /// The enemies that can be attacked now; gathered once per frame and camp.
  static HitList ChooseTargetList(SceneActor* owner);
  static bool CheckHeightLimit(VInt difference, const VInt2& range) {
    return range.x <= difference && difference <= range.y;
  }
  /// A centre inside the victim's body always hits.
  static bool CheckHightLimitWithHeight(VInt victimY, VInt centerY, VInt victimHeight, const VInt2& range);

  void InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) override;
  void Execute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) override;
  void Update(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) override;
  EffectExecuteType GetEffectExecuteType() const override { return EffectExecuteType::Logic; }
};

}  // namespace brelm

#pragma once

#include <string_view>

#include "combat/skills/timeline/BaseEffectHandle.h"

namespace brelm {

class CFx;
class InstanceObject;

/// Shows the particle effects of skills, and summons what some of them stand for: balls, stones, bombers.
///
/// An effect's object is ended by its ActorEffectController, that of a summon by the summon. On lockstep maps a summon
/// and its shape come about in the tick and are the same on all clients, whatever each of them shows of it.
class CFXHandle : public BaseEffectHandle {
 public:
  /// Where an effect is put.
  enum class FxPosType {
    /// Left where the actor stands, or at the effect's origin; so are `FPT_PreFxPos` and `FPT_TrackTarget`.
    FPT_None = 0,
    /// On the actor or his mount.
    FPT_Follow = 1,
    /// Goes along with the actor, and does not turn with him.
    FPT_Self = 2,
    FPT_Bone = 3,
    FPT_SkillLockTarget = 4,
    FPT_SkillRandomLockTarget = 5,
    FPT_PreFxPos = 6,
    FPT_TrackTarget = 7,
    FPT_Camera = 9,
    /// A summon of the kind whose number stands in place of the bone.
    FPT_Free = 10,
    /// A summon of the actor's own shape, without an object.
    FPT_SelfFX = 11,
    FPT_RandomFXPos = 12,
    FPT_StoneThrowerFX = 13,
    /// Handed to the windows; only the hero's.
    FPT_UI = 14,
  };

  /// It stands for a summon.
  static bool IsFlyBullet(const CFx& fx);
  static bool HasSameNameSkillFx(const List<Ptr<CFx>>& effects, std::string_view name);

  /// The effects that are alive are counted.
  static int m_fxCount();
  static void IncreaseFxCount();
  static void DecreaseFxCount();

  void InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) override;
  void Execute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) override;
  void Update(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) override;
  void EndExecute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info, bool isForceStop) override;
  EffectExecuteType GetEffectExecuteType() const override { return EffectExecuteType::Logic; }

 private:
  struct FxParam;

  static void Load(const FxParam& param);
  static void OnLoaded(const FxParam& param, const Ptr<InstanceObject>& instance);
  static void InitAttackItemCrtl(const Ptr<InstanceObject>& instance, ActorFightLogicComponent& fightLogic, CFx& fx);
};

}  // namespace brelm

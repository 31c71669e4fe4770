#pragma once
#include "actors/components/ActorComponentEvents.h"
#include "combat/skills/timeline/BaseEffectHandle.h"
#include "records/Record.h"

namespace brelm_resource {
struct ResSkillSlowFrame;
struct ResSkillSlowFrameEffect;
}  // namespace brelm_resource

namespace brelm {

class AddFxEventInfo;
class SceneActor;

/// A stretch in which a skill runs slower, and then eases back. Meanwhile the caster has buffs, its AI rests
/// (`ActorBehaviorComponent`), and an enemy of the hero shows effects.
class SkillSlowEffectInfo : public BaseEffectInfo {
 public:
  enum class ENStage { Pre = 0, Slow = 1, Recover = 2, Finish = 3 };

  /// None, or a row without an end, leaves it disabled.
  explicit SkillSlowEffectInfo(const Ptr<ResSkillSlowFrame>& row = nullptr);
  Ptr<SkillSlowEffectInfo> Clone() const { return make<SkillSlowEffectInfo>(m_row); }
  void Reset() override;
  /// Ends the slow of that actor, if there is one.
  void OnClear(SceneActor* actor);
  bool IsFinish() const { return !m_enable || m_stage == ENStage::Finish; }

  bool m_enable = false;
  Ptr<ResSkillSlowFrame> m_row;
  VInt m_start, m_end, m_recovertime;
  /// The skill runs at 1 / this.
  int m_rate = 0;

  // ---- Of the present play
  ENStage m_stage = ENStage::Finish;
  /// Whose play it is: the skill may be lent to somebody else before a slow has ended.
  LifePtr<SceneActor> m_caster;
  List<Ptr<ResSkillSlowFrameEffect>> m_fxWaitAdd;
  List<Ptr<AddFxEventInfo>> m_fxWaitRemove;
  List<std::string> m_hasAddFxKey;
};

class SkillSlowHandle : public BaseEffectHandle {
 public:
  using ENStage = SkillSlowEffectInfo::ENStage;

  void InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) override;
  void Execute(ActorFightLogicComponent&, BaseEffectInfo&) override {}
  void Update(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) override;
  void EndExecute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info, bool isForceStop) override;
  EffectExecuteType GetEffectExecuteType() const override { return EffectExecuteType::Logic; }

  /// Gives back the speed, and takes buffs and effects away. Does nothing for a slow that has ended.
  static void OnEnd(ActorFightLogicComponent& fightLogic, SkillSlowEffectInfo& slow);

 private:
  static void _Begin(ActorFightLogicComponent& fightLogic, SkillSlowEffectInfo& slow);
  static void _SlowTick(ActorFightLogicComponent& fightLogic, SkillSlowEffectInfo& slow);
  static void _SlowTickImpl(ActorFightLogicComponent& fightLogic, SkillSlowEffectInfo& slow);
  static void _OnRecover(ActorFightLogicComponent& fightLogic, SkillSlowEffectInfo& slow);
};

}  // namespace brelm

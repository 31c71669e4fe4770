#pragma once
#include "combat/skills/timeline/BaseEffectHandle.h"
#include "engine/math/Rotation.h"
#include "records/Record.h"

namespace brelm_resource {
struct ResSkillPositionMove;
}  // namespace brelm_resource

namespace brelm {

/// Points the caster at its target for a while.
struct PositionMoveData : EffectWindow {
  enum class PosMoveType {
    PST_NONE = 0,
    /// Only notes the target and where it stands.
    PST_Target = 1,
    PST_TargetCenter = 2,
    /// Turns once, to one unit behind the target.
    PST_TargetBack = 3,
    /// Keeps facing it.
    PST_FollowHero = 4,
  };

  PositionMoveData() = default;
  explicit PositionMoveData(const ResSkillPositionMove& row);
  PosMoveType m_targetType = PosMoveType::PST_NONE;
};

class PositionMove : public EffectEntry<PositionMove, PositionMoveData> {
 public:
  using EffectEntry::EffectEntry;
};

class PositionMoveHandle : public BaseEffectHandle {
 public:
  using PosMoveType = PositionMoveData::PosMoveType;

  void InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) override;
  void Execute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) override;
  void Update(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) override { Execute(fightLogic, info); }
  void EndExecute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info, bool isForceStop) override;
  EffectExecuteType GetEffectExecuteType() const override { return EffectExecuteType::Logic; }

  static void HandlePosMove(ActorFightLogicComponent& fightLogic, PosMoveType type);
  /// The look along the ground from one to the other; the identity within one unit.
  static Rotation CalQuaterniton(const Vector3& from, const Vector3& to);

 private:
  static void HandlePosMoveTarget(ActorFightLogicComponent& fightLogic);
  static void HandlePosMoveTargetBack(ActorFightLogicComponent& fightLogic);
  static void HandleFollowHero(ActorFightLogicComponent& fightLogic);
};

}  // namespace brelm

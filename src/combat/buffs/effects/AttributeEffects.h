#pragma once
#include <optional>

#include "Ground.h"
#include "combat/buffs/effects/BaseBuff.h"
#include "math/VInt.h"
#include "schema/enums/CreatureAttributeType.h"

namespace brelm {

class MonsterData;
class SceneActor;

/// An effect that reads the attributes of its source, also when that has gone.
class SourcedEffect : public BaseBuff {
 public:
  void InitBuffData(SceneActor* actor, SceneActor* sourceActor, int nValue) override;
  void Release() override;

  /// The attribute with that id of the server, or the current value that belongs to it.
  static std::optional<CreatureAttributeType> AttributeOf(int serverId, bool current);

 protected:
  /// The source is the killer, and its buffs hear of it.
  void CreditKill() const;

  Ptr<MonsterData> m_sourceMonsterData;
};

/// Changes an attribute for its time, or a current value such as health for good. Types: the attribute, by its id in
/// `ResAttributeList`; 1 for the current value. Value: a share of it, or so much.
class BuffAttributeChangeByType : public SourcedEffect {
 public:
  void InitBuffData(SceneActor* actor, SceneActor* sourceActor, int nValue) override;

 protected:
  void Execute() override;
  void LoseStacks() override;
  void EndExecute() override;

 private:
  bool IsOnCurrentValue() const { return TypeParam(1) == 1; }
  void RecordBoost(CreatureAttributeType type, VInt value) const;
  void AddLasting(CreatureAttributeType type, VInt value);
  void ChangeLasting(CreatureAttributeType type, VInt value) const;
  void ChangeCurrent(CreatureAttributeType type, CreatureAttributeType base, VInt value) const;
  void ChangeAttributeCommon(CreatureAttributeType type, VInt value, bool isRatioAttribute = false) const;
  void ChangeCurrentHP(VInt value) const;
  void HoldDamageLimit(CreatureAttributeType type, VInt value);
  void LetGoOfDamageLimit(CreatureAttributeType type);
  void Announce(CreatureAttributeType type, VInt value) const;
  bool IsRatioAttribute() const;

  /// The sum of all executions.
  VInt m_applied;
  /// The limit of damage that it holds.
  std::optional<VInt> m_limit;
};

/// A correction of damage that counts under a condition. Types: a ConditionalAttributeType, and what that compares
/// with. Value: the share. Those with the same `effectCondition` add up, the sums multiply.
class BuffConditionalAttributeChange : public BaseBuff {
 public:
  void InitBuffData(SceneActor* actor, SceneActor* sourceActor, int nValue) override;

 protected:
  void Execute() override;
  void LoseStacks() override { Execute(); }
  void EndExecute() override;

 private:
  std::optional<int> m_conditionAttribID;
};

/// Gives the carrier's feature gauge another type, and the buff that goes with it. Type: that of the gauge. Value: the
/// buff.
class BuffChangeFeature : public BaseBuff {
 public:
  List<NestedBuff> NestedBuffs() const override { return {{RowNumber(), 1}}; }

 protected:
  void Execute() override;
};

}  // namespace brelm

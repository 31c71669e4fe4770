#pragma once
#include <string>
#include <utility>

#include "Ground.h"
#include "combat/buffs/BuffEvents.h"
#include "combat/buffs/BuffKinds.h"
#include "combat/damage/Fighter.h"
#include "math/VInt.h"

namespace brelm {

class Buff;
class SceneActor;

/// What a trigger buff waits for: the first condition of its row. It is made with its buff, reads its parameters then,
/// and is pooled with it; `Init` must forget the last carrier.
class BuffConditionBase : public Object {
 public:
  explicit BuffConditionBase(const Buff& buff);

  /// Overrides begin with this one.
  virtual void Init();
  /// Whether the buff fires now. What has been noticed is used up by it.
  virtual bool Check() = 0;
  virtual void Release() { m_targetActor = nullptr; }

  /// False for a row that lacks a number that it needs. The log has told; such a buff never fires.
  bool IsUsable() const { return m_isUsable; }
  int ProposedStackCount() const { return m_defaultStackCount != 0 ? m_defaultStackCount : m_buffStackCount; }

  /// How many events or actors it has counted for this firing.
  int m_buffStackCount = 1;

 protected:
  // Parameters count from 1. One that is no number reads 0.
  int ParameterCount() const;
  /// Empty if absent.
  std::string Text(int number) const;
  int ParseInt(int number, int absent = 0) const;
  VInt ParseFloat(int number) const;
  /// Between commas; none for an empty text.
  List<int> ParseIntList(int number) const;
  List<int> AllInts() const;
  /// It must be there; with `isStrict` it must be a whole number as well.
  int Required(int number, bool isStrict = true);

  SceneActor& Target() const;
  bool IsInState(int stateType) const;

  const Buff& m_buff;
  const TriggerBuffType m_type;
  LifePtr<SceneActor> m_targetActor;
  /// The eighth parameter: above 0 it holds over what was counted.
  int m_defaultStackCount;

 private:
  bool m_isUsable = true;
};

/// One that listens to the carrier's bus. Unless a kind says otherwise it is deaf during the buff's interval, and fires
/// once however often it has noticed something since the last check.
template <class Event>
class ListeningCondition : public BuffConditionBase {
 public:
  using BuffConditionBase::BuffConditionBase;

  void Init() override;
  bool Check() override { return std::exchange(m_hasNoticed, false); }
  void Release() override;

 protected:
  virtual void OnEvent(const Event& event);
  virtual bool Matches(const Event&) const { return false; }

  bool m_hasNoticed = false;
};

using TriggerCondition = ListeningCondition<BuffTriggerEvent>;

class BuffConditionFactory {
 public:
  /// None for a type that waits for nothing, or that nobody knows.
  static Ptr<BuffConditionBase> GetBuffConditionByType(const Buff& buff, int conditionType);
};

}  // namespace brelm

#pragma once
#include <memory>

#include "Ground.h"
#include "records/Record.h"

namespace brelm_resource {
struct ResComboCondition;
}  // namespace brelm_resource

namespace brelm {

class ComboState;

/// What a combo row can ask for.
struct ComboConditionType {
  static constexpr int InputKeyChain = 1, PreComboID = 2, MoveSpeedState = 3, WeaponState = 4, IfRide = 5,
                       TeamActor = 6, SkillUnlock = 7, CoolDown = 8, AttributeValue = 9, SpecifiedCard = 10,
                       IsSyncPeerless = 11, CombineSkillRage = 12, ContainsBuff = 13;
};

/// The test of one type of condition.
class ComboConditionCheckerInterface {
 public:
  virtual ~ComboConditionCheckerInterface() = default;
  virtual int ConditionType() const = 0;
  /// Rows that do not name the type must pass its `DefaultCheck`.
  virtual bool IsAllways() const { return false; }
  virtual bool Check(const ResComboCondition& condition, const ComboState& state) const = 0;
  virtual bool DefaultCheck(const ComboState&) const { return true; }
};

/// Tests the conditions of combo rows.
class ComboConditionChecker {
 public:
  /// The first checker of a type stays; those of `ComboConditionType` are there from the start.
  static void AddConditionChecker(std::unique_ptr<ComboConditionCheckerInterface> checker);

  /// One of an unknown type passes.
  static bool Check(const ResComboCondition& condition, const ComboState& state);
  /// All of a row. One that says nothing about riding is for those on foot.
  static bool Check(const List<Ptr<ResComboCondition>>& conditions, const ComboState& state);

  /// The row is for riders only.
  static bool IsHorseSkill(const List<Ptr<ResComboCondition>>& conditions);
  /// The mount plays the skill.
  static bool IsHorseSkill(int skillID);
};

}  // namespace brelm

#pragma once
#include "core/containers/CountedFlagMask.h"
#include "math/VInt.h"

namespace brelm {

/// When a correction of damage applies; ConditionalAttributeHelper knows what each one asks.
enum class ConditionalAttributeType {
  BossCollapse = 0,
  AttackSuperArmor = 1,
  DefenseSuperArmor = 2,
  ConstainsBuffType = 3,
  SkillPri = 4,
  HeightHP = 5,
  LowHP = 6,
  AttackShapeEnemy = 7,
  AttackTeamEnemy = 8,
  AttackArmyEnemy = 9,
  AttackedByShapeEnemy = 10,
  AttackedByFactionEnemy = 11,
  AttackedByArmyEnemy = 12,
  FloatingHard = 13,
  PVPFloatingHard = 14,
  HeightLevel = 15,
  LowLevel = 16,
  HeightFight = 17,
  LowFight = 18,
  NoCondition = 19,
  DefenseNoCondition = 20,
  ConstainsBuffID = 21,
  ConstainsBuffKind = 22,
  ConditionDamageLabel = 23,
  LowPosition = 24,
  Max = 25,
};

/// How the parameter of an item is held against what the blow says.
enum class ConditionalAttributeCheckType {
  None = 0,
  TrueOrFalse = 1,
  Mask = 2,
  ValueEquals = 3,
  ValueLarger = 4,
  ValueSmaller = 5,
  Contains = 6,
};

struct ConditionalAttributeItem {
  int m_instanceID = 0;
  ConditionalAttributeType m_type = ConditionalAttributeType::NoCondition;
  ConditionalAttributeCheckType m_checkType = ConditionalAttributeCheckType::None;
  /// 0.1 is a tenth more damage.
  VInt m_value;
  int64_t m_conditionParam = 0;
  List<int> m_conditionParamList;
  /// Items of one slot add up, slots multiply.
  int m_correctIdx = 0;
  /// It counts for the blows that its actor deals, not for those that it takes.
  bool m_atkerAttrib = false;
};

/// The corrections of damage that one actor carries: "a tenth more against the floating".
class ConditionalAttributeData {
 public:
  static constexpr int kSlots = 10;

  /// The id of the new item. One with an unknown type or slot is logged, gets an id and never counts.
  int AddValue(ConditionalAttributeType type, int64_t param, int correctIdx, VInt value);
  int AddValue(ConditionalAttributeType type, const List<int>& params, int correctIdx, VInt value);
  /// Unknown ids are ignored.
  void RemoveValue(int instanceID);
  void RemoveValue(const List<int>& instanceIDs);
  void SetValue(int instanceID, VInt value);
  void Clear() { *this = {}; }

  /// A bit for each type that an item of that side has.
  uint32_t AtkerAttribMask() const { return m_atkerAttribMask.m_mask; }
  uint32_t DfserAttribMask() const { return m_dfserAttribMask.m_mask; }
  const List<ConditionalAttributeItem>& ItemList() const { return m_itemList; }

 private:
  int Add(ConditionalAttributeItem item);
  CountedFlagMask& MaskOf(const ConditionalAttributeItem& item) {
    return item.m_atkerAttrib ? m_atkerAttribMask : m_dfserAttribMask;
  }

  CountedFlagMask m_atkerAttribMask, m_dfserAttribMask;
  List<ConditionalAttributeItem> m_itemList;
};

}  // namespace brelm

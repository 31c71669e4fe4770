#pragma once
#include <array>

#include "Ground.h"
#include "math/VInt.h"
#include "schema/enums/CreatureAttributeType.h"

namespace brelm {

/// The four values of an attribute: `Total` = (`Original` + `BuffEffect`) x `BuffScale`.
enum class CreatureAttributeValueType { Original, BuffEffect, BuffScale, Total, Count };

/// The current value that belongs to a maximum (`CurrentHP` to `MaxHP`); any other attribute is itself.
CreatureAttributeType GetAttributeSpecialType(CreatureAttributeType attributeType);

/// The attributes of one who fights: a grid with a row for each attribute. Tables and the server fill `Original`, buffs
/// work on the next two values, and everybody reads `Total`.
///
/// Current values such as health are written straight into `Total`; a write to another value of the same row replaces
/// them by the formula. An attribute or value outside the grid throws IndexOutOfRange.
class CreatureData : public Object {
 public:
  using Type = CreatureAttributeType;
  using ValueType = CreatureAttributeValueType;
  static constexpr int kAttributeCount = static_cast<int>(Type::TypeStore);

  CreatureData() { InitCreateData(); }

  int m_level = 0;
  std::string m_name;
  /// Fighting power.
  int64_t m_fight = 0;
  /// A CreatuerShape.
  int m_shape = 1;
  /// Called after a write through `SetCurrentHP`, `SetCurrentHPVint` and `SetShieldValue`, and by nothing else.
  Delegate<void()> m_onHPChanged, m_onShieldChanged;

  // ---- The grid
  /// Everything 0, every scale 1.
  void InitCreateData();
  VInt GetAttributeValue(Type type, ValueType valueType) const { return m_attributeMap[Cell(type, valueType)]; }
  VInt GetTotal(Type type) const { return GetAttributeValue(type, ValueType::Total); }
  void SetValueOnly(Type type, ValueType valueType, VInt value) { m_attributeMap[Cell(type, valueType)] = value; }
  /// These work out `Total` anew, unless that is what they write.
  void SetValue(Type type, ValueType valueType, VInt value);
  void SetValue(Type type, ValueType valueType, std::same_as<float> auto value) {
    SetValue(type, valueType, VInt(value));
  }
  void SetAttrValue(Type type, ValueType valueType, VInt value) { SetValue(type, valueType, value); }
  void AddAttrValue(Type type, ValueType valueType, VInt value);
  void MinusAttrValue(Type type, ValueType valueType, VInt value);
  void RefreshTotal(Type type);
  void Refresh(Type type) { RefreshTotal(type); }
  /// `MoveSpeed` works out as less than a third meanwhile, whatever else changes it.
  void SetIsSlowed(bool isSlowed);

  // ---- Health
  /// Rounded through a float: off by whole points from some millions on. Do arithmetic with `m_currentHPVint`.
  int64_t m_currentHP() const { return m_currentHPVint().scalarL(); }
  void SetCurrentHP(int64_t value) { SetCurrentHPVint(value); }
  VInt m_currentHPVint() const { return GetTotal(Type::CurrentHP); }
  void SetCurrentHPVint(VInt value);
  VInt m_shieldValue() const { return GetTotal(Type::ShieldValue); }
  void SetShieldValue(VInt value);
  /// Health that is counted in hits.
  int32_t m_absoluteMaxHp() const { return GetTotal(Type::MaxAbsoluteHP).scalari(); }
  void SetAbsoluteMaxHp(int32_t value) { SetTotal(Type::MaxAbsoluteHP, value); }
  int32_t m_absoluteHp() const { return GetTotal(Type::CurrentAbsoluteHP).scalari(); }
  void SetAbsoluteHp(int32_t value) { SetTotal(Type::CurrentAbsoluteHP, value); }

  // ---- The bonus to speed, within the limits that the constants set for moving and for its animation
  VInt m_moveSpeedAdd() const;
  VInt m_MoveAnimSpeedAdd() const;

  // ---- By how much control effects are shortened, 0 to 1. Reading brings the stored value into that range.
  VInt m_vnStrDisabilityReduce() { return Limit(m_vn_StrDisabilityReduce); }
  void SetVnStrDisabilityReduce(VInt value) { m_vn_StrDisabilityReduce = value; }
  VInt m_vnVertigoReduce() { return Limit(m_vn_VertigoReduce); }
  void SetVnVertigoReduce(VInt value) { m_vn_VertigoReduce = value; }
  VInt m_vnElectricReduce() { return Limit(m_vn_ElectricReduce); }
  void SetVnElectricReduce(VInt value) { m_vn_ElectricReduce = value; }

  // ---- Totals by name
  VInt m_skillSuperArmorAttackAdd() const { return GetTotal(Type::SuperArmorAttackLevelAdd); }
  VInt m_skillSuperArmorDefenseAdd() const { return GetTotal(Type::SuperArmorDefenseLevelAdd); }
  VInt m_maxHP() const { return GetTotal(Type::MaxHP); }
  void SetMaxHP(VInt value) { SetTotal(Type::MaxHP, value); }
  VInt m_physicalAttack() const { return GetTotal(Type::PhysicalAttack); }
  void SetPhysicalAttack(VInt value) { SetTotal(Type::PhysicalAttack, value); }
  VInt m_moveSpeed() const { return GetTotal(Type::MoveSpeed); }
  void SetMoveSpeed(VInt value) { SetTotal(Type::MoveSpeed, value); }
  VInt m_parryMoveSpeed() const { return GetTotal(Type::ParryMoveSpeed); }
  void SetParryMoveSpeed(VInt value) { SetTotal(Type::ParryMoveSpeed, value); }
  VInt m_homeMoveSpeedCoefficient() const { return GetTotal(Type::HomeMoveSpeedCoefficient); }
  void SetHomeMoveSpeedCoefficient(VInt value) { SetTotal(Type::HomeMoveSpeedCoefficient, value); }
  VInt m_VnNormalSpeed() const { return GetTotal(Type::NormalSpeed); }
  void SetVnNormalSpeed(VInt value) { SetTotal(Type::NormalSpeed, value); }
  VInt m_VnFastSpeed() const { return GetTotal(Type::FastSpeed); }
  void SetVnFastSpeed(VInt value) { SetTotal(Type::FastSpeed, value); }
  VInt m_maxBlockValue() const { return GetTotal(Type::MaxBlockValue); }
  void SetMaxBlockValue(VInt value) { SetTotal(Type::MaxBlockValue, value); }
  VInt m_blockValue() const { return GetTotal(Type::BlockValue); }
  void SetBlockValue(VInt value) { SetTotal(Type::BlockValue, value); }
  VInt m_restoreBlockValue() const { return GetTotal(Type::RestoreBlockValue); }
  void SetRestoreBlockValue(VInt value) { SetTotal(Type::RestoreBlockValue, value); }
  VInt m_maxPABodyValue() const { return GetTotal(Type::PaBodyValue); }
  void SetMaxPABodyValue(VInt value) { SetTotal(Type::PaBodyValue, value); }
  VInt m_currentPABodyValue() const { return GetTotal(Type::CurrentPaBodyValue); }
  void SetCurrentPABodyValue(VInt value) { SetTotal(Type::CurrentPaBodyValue, value); }
  VInt m_PABodyRestoreTime() const { return GetTotal(Type::PABodyRestoreTime); }
  void SetPABodyRestoreTime(VInt value) { SetTotal(Type::PABodyRestoreTime, value); }
  VInt m_PABodyBreakTime() const { return GetTotal(Type::PABodyBreakTime); }
  void SetPABodyBreakTime(VInt value) { SetTotal(Type::PABodyBreakTime, value); }
  VInt m_PABodyRestoreCount() const { return GetTotal(Type::PABodyRestoreCount); }
  void SetPABodyRestoreCount(VInt value) { SetTotal(Type::PABodyRestoreCount, value); }
  VInt m_maxPeerless() const { return GetTotal(Type::MaxPeerless); }
  void SetMaxPeerless(VInt value) { SetTotal(Type::MaxPeerless, value); }
  VInt m_currentPeerless() const { return GetTotal(Type::CurrentPeerless); }
  void SetCurrentPeerless(VInt value) { SetTotal(Type::CurrentPeerless, value); }
  VInt m_peerlessObtainAddRatio() const { return GetTotal(Type::PeerlessObtainAddRatio); }
  void SetPeerlessObtainAddRatio(VInt value) { SetTotal(Type::PeerlessObtainAddRatio, value); }
  VInt m_peerlessAttackAddFix() const { return GetTotal(Type::PeerlessAttackGetFix); }
  void SetPeerlessAttackAddFix(VInt value) { SetTotal(Type::PeerlessAttackGetFix, value); }
  VInt m_peerlessAttackedAdd() const { return GetTotal(Type::PeerlessBeAttackedGet); }
  void SetPeerlessAttackedAdd(VInt value) { SetTotal(Type::PeerlessBeAttackedGet, value); }
  VInt m_featureResMax() const { return GetTotal(Type::FeatureResMax); }
  void SetFeatureResMax(VInt value) { SetTotal(Type::FeatureResMax, value); }
  VInt m_featureResCurrent() const { return GetTotal(Type::FeatureResCurrent); }
  void SetFeatureResCurrent(VInt value) { SetTotal(Type::FeatureResCurrent, value); }
  VInt m_featureResRestore() const { return GetTotal(Type::FeatureResRestore); }
  void SetFeatureResRestore(VInt value) { SetTotal(Type::FeatureResRestore, value); }
  VInt m_vnStrDisabilityRes() const { return GetTotal(Type::StrDisabilityRes); }
  void SetVnStrDisabilityRes(VInt value) { SetTotal(Type::StrDisabilityRes, value); }
  VInt m_vnVertigoRes() const { return GetTotal(Type::VertigoRes); }
  void SetVnVertigoRes(VInt value) { SetTotal(Type::VertigoRes, value); }
  VInt m_vnElectricRes() const { return GetTotal(Type::ElectricRes); }
  void SetVnElectricRes(VInt value) { SetTotal(Type::ElectricRes, value); }
  VInt m_controlresincrease() const { return GetTotal(Type::Controlresincrease); }
  void SetControlresincrease(VInt value) { SetTotal(Type::Controlresincrease, value); }
  VInt m_stunresincrease() const { return GetTotal(Type::Stunresincrease); }
  void SetStunresincrease(VInt value) { SetTotal(Type::Stunresincrease, value); }
  VInt m_elecresincrease() const { return GetTotal(Type::Elecresincrease); }
  void SetElecresincrease(VInt value) { SetTotal(Type::Elecresincrease, value); }
  VInt m_controlresdecrease() const { return GetTotal(Type::Controlresdecrease); }
  void SetControlresdecrease(VInt value) { SetTotal(Type::Controlresdecrease, value); }
  VInt m_stunresdecrease() const { return GetTotal(Type::Stunresdecrease); }
  void SetStunresdecrease(VInt value) { SetTotal(Type::Stunresdecrease, value); }
  VInt m_elecresdecrease() const { return GetTotal(Type::Elecresdecrease); }
  void SetElecresdecrease(VInt value) { SetTotal(Type::Elecresdecrease, value); }

 private:
  static constexpr int kValueCount = static_cast<int>(ValueType::Count);

  static size_t Cell(Type type, ValueType valueType) {
    const int row = static_cast<int>(type), column = static_cast<int>(valueType);
    if (row < 0 || row >= kAttributeCount) throwIndexOutOfRange(row, kAttributeCount);
    if (column < 0 || column >= kValueCount) throwIndexOutOfRange(column, kValueCount);
    return static_cast<size_t>(row * kValueCount + column);
  }
  void SetTotal(Type type, VInt value) { SetValueOnly(type, ValueType::Total, value); }
  static VInt Limit(VInt& reduction) { return reduction = VInt::Clamp01(reduction); }

  std::array<VInt, kAttributeCount * kValueCount> m_attributeMap;
  bool m_isSlowed = false;
  VInt m_vn_StrDisabilityReduce, m_vn_VertigoReduce, m_vn_ElectricReduce;
};

}  // namespace brelm

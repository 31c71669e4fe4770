/*
 * Joins a fixed list of attributes with their rows in the attribute table and makes attribute
 * templates for monsters from the result. The constructor fills `ms_allAttribList` first; the map
 * by server id and the lists of defaults and local attributes hold pointers into it. A template is
 * made once for each monster attribute row, level and difficulty: the defaults go in, the
 * monster's numbers are worked in on top, and fighting power is summed up at the end. The tables
 * must be loaded before the manager is constructed, since it reads them there.
 */
#include "actors/data/MonsterCreatureTemplateMgr.h"

#include <span>

#include "core/settings/Constants.h"
#include "core/settings/ConstantsData.h"
#include "records/RecordClass.h"
#include "schema/tables/attributes.h"
#include "schema/tables/monsters.h"
#include "tables/MonsterProperty.h"
#include "tables/TableHelper.h"
#include "tables/TableLoader.h"

namespace brelm {
namespace {

/// The server counts ratios in parts of this constant.
constexpr int kServerRatioBase = 2000601;
/// `ResAttribute.type`
constexpr int kWholeAttribute = 1, kRatioAttribute = 2;

struct ServerAttributeAttribute {
  CreatureAttributeType type;
  /// 0 for current values, which neither tables nor the server give.
  int m_resID = 0;
  // Decides how a number from the monster tables meets the value already there: added to it, put
  // in its place, or put in its place unless it is 0.
  LocalAttribInitType m_localInitType = LocalAttribInitType::BaseOnDefaultValue;
  /// Otherwise the monster tables give thousandths.
  bool m_unscaledValue = false;
};

// The array is static, so the span stays valid after the return.
std::span<const ServerAttributeAttribute> serverAttributes() {
  using enum CreatureAttributeType;
  using enum LocalAttribInitType;
  constexpr bool kWholeUnits = true;
  // clang-format off
  static constexpr ServerAttributeAttribute kAll[] = {
      {MaxHP, 1}, {PhysicalAttack, 2}, {Defense, 3}, {DefenseRatio, 40}, {Crit, 4}, {CritRatio, 44},
      {CritRatioUpperLimit, 46}, {CritRatioFloorLimit, 47}, {CritDmg, 9}, {CritDmgRatio, 48}, {CritDmgResist, 10},
      {CritDmgRatioResist, 49}, {CritDmgUpperLimit, 50}, {CritDmgFloorLimit, 51}, {CritResist, 5},
      {CritResistRatio, 45}, {Penetration, 8}, {PenetrationRatio, 41}, {FloatDmgUpperLimit, 94},
      {FloatDmgFloorLimit, 95}, {MoveSpeed, 12, RecoveryValue}, {MaxBlockValue, 15}, {RestoreBlockValue, 16},
      {CurrentHP}, {BlockValue, 13}, {MoveSpeedAdd, 75}, {ParryMoveSpeed, 31, ConfigNotZero},
      {HomeMoveSpeedCoefficient, 76, ConfigNotZero}, {SuperArmorAttackLevelAdd, 54}, {SuperArmorDefenseLevelAdd, 55},
      {PeerlessObtainAddRatio, 63}, {BlockIgnoreRatio, 73}, {ShieldValue, 101}, {PaBodyValue, 29}, {CurrentPaBodyValue},
      {NormalSpeed, 77, ConfigNotZero}, {FastSpeed, 78, ConfigNotZero}, {PABodyRestoreTime, 56, ConfigNotZero},
      {PABodyBreakTime, 57, ConfigNotZero}, {PABodyRestoreCount, 58, BaseOnDefaultValue, kWholeUnits},
      {StrDisabilityRes, 36, BaseOnDefaultValue, kWholeUnits}, {VertigoRes, 35}, {ElectricRes, 37}, {FeatureResMax, 66},
      {FeatureResCurrent}, {FeatureResRestore, 67}, {DmgUppperLimit, 90}, {DmgFloorLimit, 91}, {GetDmgUpperLimit, 92},
      {GetDmgFloorLimit, 93}, {DefenceRatioUpperLimit, 42}, {DefenceRatioFloorLimit, 43}, {BlockValueReduceAdd, 71},
      {BlockValueReduceResist, 72}, {FixedDmg, 17}, {FixedDmgResist, 18}, {WindDmg, 19}, {FlameDmg, 20},
      {ThunderDmg, 21}, {IceDmg, 22}, {SlashDmg, 23}, {WindDefense, 24}, {FlameDefense, 25}, {ThunderDefense, 26},
      {IceDefense, 27}, {SlashDefense, 28}, {ReboundDmgRatio, 110}, {ReboundDmgUpperLimit, 111}, {LeechRatio, 112},
      {LeechRatioUpperLimit, 113}, {MaxAbsoluteHP, 102, BaseOnDefaultValue, kWholeUnits}, {CurrentAbsoluteHP},
      {MaxPeerless, 60}, {CurrentPeerless}, {PeerlessAttackGetFix, 30, BaseOnDefaultValue, kWholeUnits},
      {PeerlessBeAttackedGet, 62}, {PVPAttackDamageCorrect, 80}, {PVPDefenseDamageCorrect, 81}, {HealingScale, 85},
      {GetHealingScale, 86}, {GetHealingScaleUpperLimit, 87}, {GetHealingScaleFloorLimit, 88},
      {Controlresincrease, 114, ConfigNotZero}, {Stunresincrease, 115, ConfigNotZero},
      {Elecresincrease, 116, ConfigNotZero}, {Controlresdecrease, 117, ConfigNotZero},
      {Stunresdecrease, 118, ConfigNotZero}, {Elecresdecrease, 119, ConfigNotZero},
  };
  // clang-format on
  return kAll;
}

}  // namespace

// The server id doubles as the column number in both tables. Say the monster has 2000, the model 3
// and the ratio is 0.001: the value is 6. On a base of 10, `BaseOnDefaultValue` gives 16 and the
// other two kinds give 6. If the monster has 0 instead, `BaseOnDefaultValue` and `ConfigNotZero`
// leave 10, while `RecoveryValue` gives 0.
VInt AttributeTypeMapData::ApplyTableValue(VInt base, const ResMonsterAttr& attributes, const Record* model) const {
  const auto column = static_cast<MonsterDataPropertyHelper>(m_attribID);
  int64_t number = GetProperty(attributes, column);
  // Without a model, or with one that lacks a field of this name, the monster's number counts as
  // it is.
  if (model && model->recordClass().field(m_symbol)) number *= GetProperty(*model, column);
  const VInt value = m_loclValueRatio * number;
  if (m_loclInitType == LocalAttribInitType::BaseOnDefaultValue) return base + value;
  return m_loclInitType == LocalAttribInitType::ConfigNotZero && value == VInt::zero ? base : value;
}

MonsterCreatureTemplateMgr::MonsterCreatureTemplateMgr() {
  // The other lists point into this one.
  ms_allAttribList.reserve(serverAttributes().size());
  for (const ServerAttributeAttribute& known : serverAttributes()) {
    // One entry for each known attribute, just as many as were reserved. One more would move the
    // list and leave the pointers in the others dangling.
    AttributeTypeMapData& attribute = ms_allAttribList.emplace_back();
    attribute.m_attribType = known.type;
    // Current values stay in the full list but get no server id, so neither the map nor the other
    // lists know them.
    if (known.m_resID == 0) continue;
    attribute.m_loclInitType = known.m_localInitType;
    attribute.m_loclValueRatio = known.m_unscaledValue ? VInt::One : Constants::VALUE_RATIO_VINT;
    Enter(attribute, known.m_resID);
  }
  for (const auto& row : TableLoader::Instance()->GetTable<ResAttributeInvestList>()) {
    attributeInvestWeights.add({row->ID, row->weight});
  }
}

// Fills in what the attribute table says and files the attribute in the lists. One without a row
// is logged and remains only in the full list, so lookups by its id find nothing.
void MonsterCreatureTemplateMgr::Enter(AttributeTypeMapData& attribute, int serverID) {
  const Ptr<ResAttribute> row = TableLoader::Instance()->GetEntry<ResAttributeList>(serverID);
  if (!row) {
    return Log::error(
        concat("属性定义错误:Attribte表中找不到对应配置 attribType:", attribute.m_attribType, "  ID:", serverID));
  }
  attribute.m_attribID = serverID;
  // For a base of 10000 one server unit is worth 0.0001.
  if (row->type == kRatioAttribute)
    attribute.m_serverAttribRatio = VInt::One / ConstantsData::GetValue(kServerRatioBase);
  // This unit is for the defaults in the attribute table only; numbers from the monster tables use
  // `m_loclValueRatio`, which comes from the fixed list.
  const float unit = row->type == kWholeAttribute ? 1.0f : Constants::VALUE_RATIO;
  attribute.m_cardDefaultValue = VInt(unit * static_cast<float>(row->cardMonsterDefault));
  attribute.m_monsterDefaultValue = VInt(unit * static_cast<float>(row->monsterDefault));
  attribute.m_symbol = row->symbol.str();
  // True when the monster table has a field of that name. `GenerateMonsterCreatureTemplate` reads
  // a column only where this holds.
  attribute.m_isPrewarAttrib = ResMonsterAttr::kType.field(attribute.m_symbol) != nullptr;

  if (attribute.m_isPrewarAttrib && row->localData == 1) ms_localInitAttribList.add(&attribute);
  if (!ms_attribIDToDataMap.add(serverID, &attribute)) Log::error(concat("属性定义错误:重复的属性ID  ID:", serverID));
  // Two defaults of 0 need no entry, because a new grid holds 0 already. One that is not 0 is
  // enough, so the monster default of a listed attribute may still be 0.
  if (attribute.m_cardDefaultValue != VInt::zero || attribute.m_monsterDefaultValue != VInt::zero)
    ms_defaultAttribList.add(&attribute);
}

// Null for an id that is not in the map.
const AttributeTypeMapData* MonsterCreatureTemplateMgr::GetAttributeTypeMapData(int serverID) const {
  return ms_attribIDToDataMap.valueOr(serverID, nullptr);
}

bool MonsterCreatureTemplateMgr::ServerAttributeTypeMapDicTryGetValue(int serverID,
                                                                      CreatureAttributeType& attribType) const {
  const AttributeTypeMapData* attribute = GetAttributeTypeMapData(serverID);
  // On failure the caller gets the enum's zero value, which does not tell it from a real
  // attribute; only the returned bool does.
  attribType = attribute ? attribute->m_attribType : CreatureAttributeType{};
  return attribute != nullptr;
}

// Adds up value times weight over the weighted attributes. An attack of 100 with weight 2 and a
// defence of 10 with weight 5 make 250. Weights for ids that are not in the map are passed over.
VInt MonsterCreatureTemplateMgr::GetFightPower(const Delegate<VInt(CreatureAttributeType)>& baseValue) const {
  VInt sum;
  for (const auto& [serverID, weight] : attributeInvestWeights) {
    if (const auto* attribute = GetAttributeTypeMapData(serverID)) sum += baseValue(attribute->m_attribType) * weight;
  }
  return sum;
}

Ptr<MonsterCreatureTemplate> MonsterCreatureTemplateMgr::GetMonsterCreatureTemplate(const ResMonsterAttr& attributes,
                                                                                    int level, int difficulty) {
  // The reference points into the cache and must hold until the template is stored. It does,
  // because generating reads the attribute lists and tables but adds nothing to this map.
  Ptr<MonsterCreatureTemplate>& known = m_monsterCreatureModeleDic[{attributes.ID, level, difficulty}];
  if (!known) known = GenerateMonsterCreatureTemplate(attributes, level, difficulty);
  // Later calls with the same key get this same object, so a change made to it shows up for all of
  // them. Only the row's id is in the key, not its contents.
  return known;
}

Ptr<MonsterCreatureTemplate> MonsterCreatureTemplateMgr::GenerateMonsterCreatureTemplate(
    const ResMonsterAttr& attributes, int level, int difficulty) const {
  const auto made = make<MonsterCreatureTemplate>();
  // Must come before the table values, which take what is stored here as their base.
  for (const auto* attribute : ms_defaultAttribList)
    made->SetValue(attribute->m_attribType, attribute->m_monsterDefaultValue);
  // Without a model row for this level, quality and difficulty the monster's own numbers are left
  // out too, and the template holds the defaults alone.
  if (const Ptr<ResMonsterModel> model = TableHelper::GetResMonsterModel(level, attributes.modelQuality, difficulty)) {
    for (const auto& [serverID, attribute] : ms_attribIDToDataMap) {
      if (!attribute->m_isPrewarAttrib) continue;
      const CreatureAttributeType type = attribute->m_attribType;
      // The value read here is the default set above, or 0 where there is none. `ApplyTableValue`
      // decides whether it is added to, kept or replaced.
      made->SetValue(type, attribute->ApplyTableValue(made->GetAttributeValue(type), attributes, model.get()));
    }
  }
  // Comes last, since it weighs the finished values.
  made->fightPower = GetFightPower([&](CreatureAttributeType type) { return made->GetAttributeValue(type); }).scalarL();
  return made;
}

}  // namespace brelm

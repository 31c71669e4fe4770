#pragma once
#include <array>
#include <map>
#include <tuple>

#include "actors/data/CreatureData.h"
#include "core/systems/TSingleton.h"
#include "records/Record.h"

namespace brelm_resource {
struct ResMonsterAttr;
}

namespace brelm {

/// How the value of a table meets the one that an attribute has already.
enum class LocalAttribInitType {
  /// It is added.
  BaseOnDefaultValue,
  /// It takes its place, unless it is 0.
  ConfigNotZero,
  /// It takes its place.
  RecoveryValue,
};

/// What ties an attribute of the grid to the server and to the tables.
struct AttributeTypeMapData {
  /// The base value after the tables have had their say: the number of the monster's attribute row, times that of the
  /// model row of its level if that has one.
  VInt ApplyTableValue(VInt base, const ResMonsterAttr& attributes, const Record* model) const;

  /// The id by which the server and the table `ResAttribute` know it; 0 when they don't.
  int m_attribID = 0;
  CreatureAttributeType m_attribType{};
  VInt m_serverAttribRatio = VInt::One, m_loclValueRatio = VInt::One;
  LocalAttribInitType m_loclInitType = LocalAttribInitType::BaseOnDefaultValue;
  VInt m_cardDefaultValue, m_monsterDefaultValue;
  /// The monster attribute table has a column for it.
  bool m_isPrewarAttrib = false;
  /// The name of its column.
  std::string m_symbol;
};

struct AttributeInvestWeight {
  /// The server's id of the attribute.
  int ID = 0;
  float weight = 0;
};

/// The base values of all monsters of one attribute row, level and difficulty.
struct MonsterCreatureTemplate : Object {
  VInt GetAttributeValue(CreatureAttributeType type) const { return m_attributeMap.at(static_cast<size_t>(type)); }
  void SetValue(CreatureAttributeType type, VInt value) { m_attributeMap.at(static_cast<size_t>(type)) = value; }
  void AddAttrValue(CreatureAttributeType type, VInt value) { SetValue(type, GetAttributeValue(type) + value); }

  std::array<VInt, CreatureData::kAttributeCount> m_attributeMap;
  int64_t fightPower = 0;
};

/// The catalogue of attributes, read from the tables at the first use, and the templates that monsters copy their base
/// values from.
class MonsterCreatureTemplateMgr : public TSingleton<MonsterCreatureTemplateMgr> {
 public:
  using Attributes = List<const AttributeTypeMapData*>;

  MonsterCreatureTemplateMgr();

  /// By the server's id; nullptr for one that no attribute has.
  const AttributeTypeMapData* GetAttributeTypeMapData(int serverID) const;
  bool ServerAttributeTypeMapDicTryGetValue(int serverID, CreatureAttributeType& attribType) const;
  const OrderedMap<int, const AttributeTypeMapData*>& GetAttributeIDToDataMap() const { return ms_attribIDToDataMap; }
  const List<AttributeTypeMapData>& GetAllAttribList() const { return ms_allAttribList; }
  /// Those with a default; those that even a card of the server takes from the tables.
  const Attributes& GetAttributeDefaultValue() const { return ms_defaultAttribList; }
  const Attributes& GetLocalInitAttribList() const { return ms_localInitAttribList; }

  /// The weighted sum of base values.
  VInt GetFightPower(const Delegate<VInt(CreatureAttributeType)>& baseValue) const;

  /// Made once, and shared.
  Ptr<MonsterCreatureTemplate> GetMonsterCreatureTemplate(const ResMonsterAttr& attributes, int level, int difficulty);
  /// A new one, which is not kept.
  Ptr<MonsterCreatureTemplate> GenerateMonsterCreatureTemplate(const ResMonsterAttr& attributes, int level,
                                                               int difficulty) const;
  /// Forgets the templates; the catalogue stays.
  void Clear() { m_monsterCreatureModeleDic.clear(); }

 private:
  void Enter(AttributeTypeMapData& attribute, int serverID);

  List<AttributeTypeMapData> ms_allAttribList;
  OrderedMap<int, const AttributeTypeMapData*> ms_attribIDToDataMap;
  Attributes ms_defaultAttribList, ms_localInitAttribList;
  List<AttributeInvestWeight> attributeInvestWeights;
  std::map<std::tuple<int, int, int>, Ptr<MonsterCreatureTemplate>> m_monsterCreatureModeleDic;
};

}  // namespace brelm

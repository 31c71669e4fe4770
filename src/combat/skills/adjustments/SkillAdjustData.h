#pragma once
#include <unordered_map>

#include "Ground.h"

namespace engine {
class ScriptTable;
}  // namespace engine

namespace brelm {

struct DamageAdjustItem;
struct SkillAdjustItem;

/// The two sides of a skill that a row can adjust. Other numbers may be stored, but adjust nothing.
struct SkillAdjustType {
  static constexpr int SkillDisplay = 1, SkillDamage = 2;
};

/// The adjustments that one card owns, by type and id. A row concerns a skill or a damage that lists its id, or one of
/// its tags.
class SkillAdjustData : public Object {
 public:
  struct SkillAdjustItem {
    /// Stacks, and what the row's formulas are given.
    int m_cnt = 0, m_value = 0;
  };
  struct SkillAdjustTypeItem {
    OrderedMap<int, SkillAdjustItem> m_adjustData;
    /// All ids that the card has ever had, by their tags.
    std::unordered_map<int, List<int>> m_extendData;
    std::unordered_map<int, List<int>> m_needCheckIDListCache;
  };

  /// In place of all there was: a table of types, each a table of ids with their stacks.
  void Init(const Ptr<ScriptTable>& adjustments);
  /// One more stack of each.
  void Init(int cardId, const List<Ptr<brelm::SkillAdjustItem>>& display, const List<Ptr<DamageAdjustItem>>& damage);

  /// The value of the first stack stays.
  void AddAdjust(int adjustType, int adjustID, int cnt, int value);
  void RemoveAdjust(int adjustType, int adjustID, int cnt);

  bool GetAdjustData(int adjustType, int adjustID, int& cnt, int& formulaValue) const;
  bool ConstainsAdjustData(int adjustType, int adjustID) const;
  bool HaveAdjust(int adjustType) const;
  bool IsEmpty() const;
  SkillAdjustTypeItem* GetAdjustTypeData(int adjustType, bool bCreate);

  /// The ids that would concern the skill or the damage if the card had them; an id may come twice. Null while the card
  /// has never had one of that type. Good until the next `AddAdjust`.
  const List<int>* GetNeedCheckDisplayAdjustIDList(int skillID);
  const List<int>* GetNeedCheckDamageAdjustIDList(int damageID);

  /// The numbers in a list with commas.
  static List<int> TagStrToList(const std::string& tagStr);

 private:
  static void AddAdjustExtend(SkillAdjustTypeItem& item, int adjustId, const std::string& tagStr);
  static List<int> GetExtendAdjustIDList(const SkillAdjustTypeItem& item, const std::string& tagStr);
  template <class Row>
  const List<int>* GetNeedCheckIDList(int adjustType, int id, Ptr<Row> (*find)(int));

  OrderedMap<int, SkillAdjustTypeItem> m_adjustTypeMap;
};

}  // namespace brelm

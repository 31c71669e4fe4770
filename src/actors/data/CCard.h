#pragma once
#include <optional>

#include "records/Record.h"

namespace engine {
class ScriptTable;
}
namespace brelm_resource {
struct ResCardState;
}

namespace brelm {

struct BuffItem;
struct CardWeaponInfo;
struct DamageAdjustItem;
struct SkillAdjustItem;

/// A hero card as the scripts or the data tables know it, before there is an actor for it.
///
/// One that the card table lacks is logged and gets an empty row: no actor can be made of it.
class CCard : public Object {
 public:
  explicit CCard(int cardID);
  explicit CCard(const Ptr<ResCardState>& cardState);
  explicit CCard(const Ptr<ScriptTable>& lTb);
  ~CCard() override;

  /// The `begin` of the skill row that holds a card's first skill set.
  static int m_ChangeIDBegin();

  int m_id() const;
  const std::string& m_name() const;
  const std::string& m_icon() const;
  int m_country() const { return 0; }

  Ptr<ResCardState> m_cardState;
  int m_level = 1, m_adv = 0, m_star = 0, m_suit = 0;
  /// The scripts' own table, by the server's attribute ids.
  Ptr<ScriptTable> m_Attributes;
  std::string m_otherParams;

  int m_weaponSet = 0;
  /// The number of its weapon in the bag.
  int m_wearWeapon = 0;
  Ptr<CardWeaponInfo> m_weaponInfo;

  int m_c1 = 0, m_skillOld = 0, m_skillNew = 0;
  /// Levels by the `begin` of the skill.
  OrderedMap<int, int> m_skillLevelDic;
  /// A card that brings no adjustments has those that the scripts know for its id.
  std::optional<List<Ptr<SkillAdjustItem>>> m_skillAdjust;
  List<Ptr<DamageAdjustItem>> m_damageAdjust;
  /// They take the place of the birth buffs of its monster row.
  std::optional<List<Ptr<BuffItem>>> m_buffs;

  /// Below 1 its monster row holds.
  int m_aiNumber = -1, m_aiView = -1, m_aiOutOfFight = -1;

 private:
  void ReadSkills(const ScriptTable& table);
  void ReadWeapon(const ScriptTable& table);
};

}  // namespace brelm

/*
 * Builds a hero card from its row in the card table and, where a script table is given, from the
 * scripts' fields on top. The constructors delegate in a chain: the one from a script table goes
 * through the id to the row, so `m_cardState` and `m_weaponSet` are settled before any script
 * field is read. The weapon and the skills follow last, and the skill lookups need the id from
 * that row.
 */
#include "actors/data/CCard.h"

#include "core/settings/ConstantsData.h"
#include "engine/script/ScriptTable.h"
#include "lua/calls/CardCalls.h"
#include "schema/tables/cards.h"
#include "schema/tables/monsters.h"
#include "schema/tables/skills.h"
#include "schema/tables/weapons.h"
#include "schema/wire/shared_cards.h"
#include "tables/TableHelper.h"
#include "tables/TableLoader.h"

namespace brelm {
namespace {

constexpr int kChangeIDBegin = 2003513;

// Never null, which the accessors at the end rely on. The empty row keeps the id that was asked
// for, so `m_id()` still answers with it.
Ptr<ResCardState> cardStateOrEmpty(int cardID) {
  if (const auto row = TableLoader::Instance()->GetEntry<ResCardStateList>(cardID)) return row;
  Log::error(concat("CardState表中找不到武将配置 cardID:", cardID));
  const auto empty = make<ResCardState>();
  empty->ID = cardID;
  return empty;
}

// Null when the key holds no table, which callers take as "not given".
Ptr<ScriptTable> innerTable(const ScriptTable& table, const Value& key) {
  return as<ScriptTable>(boxed(table.get(key)));
}

/// From a table of tables with "id" and "value", which may be none.
template <class Item>
List<Ptr<Item>> readItems(const Ptr<ScriptTable>& table) {
  List<Ptr<Item>> items;
  if (!table) return items;
  table->each([&](const Value&, const Value& value) {
    const auto fields = as<ScriptTable>(boxed(value));
    // An entry that is no table is passed over, so the list can be shorter than the table.
    if (!fields) return;
    const auto item = make<Item>();
    item->id = fields->get<int>("id", 0);
    item->value = fields->get<int>("value", 0);
    items.add(item);
  });
  return items;
}

}  // namespace

CCard::CCard(int cardID) : CCard(cardStateOrEmpty(cardID)) {}

CCard::CCard(const Ptr<ResCardState>& cardState) : m_cardState(cardState) {
  // The weapon set is found by way of the monster row. It stays 0 when either the monster or its
  // weapon has no row.
  const Ptr<ResMonster> monster = TableHelper::GetResMonster(cardState->monsterID);
  if (const Ptr<ResWeapon> weapon = monster ? TableHelper::GetResWeapon(monster->weaponID) : nullptr)
    m_weaponSet = weapon->set;
}

// `lTb` must not be null. A table without `m_level` gives level 0, whereas a card made from an id
// or a row keeps level 1.
CCard::CCard(const Ptr<ScriptTable>& lTb) : CCard(lTb->get<int>("m_id", 0)) {
  m_level = lTb->get<int>("m_level", 0);
  m_adv = lTb->get<int>("m_adv", 0);
  m_star = lTb->get<int>("m_star", 0);
  m_suit = lTb->get<int>("m_suit", 0);
  m_Attributes = innerTable(*lTb, "m_Attributes");
  m_otherParams = lTb->get<std::string>("m_params");
  m_aiNumber = lTb->get<int>("m_aiNumber", -1);
  m_aiView = lTb->get<int>("m_aiView", -1);
  m_aiOutOfFight = lTb->get<int>("m_aiOutOfFight", -1);
  ReadWeapon(*lTb);
  ReadSkills(*lTb);
}

CCard::~CCard() = default;

void CCard::ReadWeapon(const ScriptTable& table) {
  m_wearWeapon = table.get<int>("m_weapon", 0);
  const Ptr<ScriptTable> given = innerTable(table, "m_weapon_info");
  // Weapon data in the table itself goes first; the scripts are asked by bag number only without
  // it.
  const Ptr<ScriptTable> weapon = given ? given : CSCallLua::WeaponSys_GetWeaponBySeq(m_wearWeapon);
  if (!weapon) return;
  m_weaponInfo = make<CardWeaponInfo>();
  m_weaponInfo->weapon_id = weapon->get<int>("weapon_id", 0);
  // Read only for a weapon that came from the bag lookup; one given in the table leaves
  // `skill_new` at its default.
  if (!given) m_weaponInfo->skill_new = weapon->get<int>("skill_new_begin", 0);
}

void CCard::ReadSkills(const ScriptTable& table) {
  if (table.has("c1")) {
    m_c1 = table.get<int>("c1");
    // `c1` serves as the `begin` of the current skill row, the constant as that of the first one.
    // Where both are equal, old and new skill are the same.
    if (const auto skill = TableHelper::GetResSkillDetail(m_id(), m_c1)) m_skillNew = skill->skillID;
    if (const auto skill = TableHelper::GetResSkillDetail(m_id(), m_ChangeIDBegin())) m_skillOld = skill->skillID;
  }
  // Once this table exists `m_skillAdjust` is set, if only to an empty list, and that differs from
  // a card that brings none. Key 1 holds the skill adjustments, key 2 those to damage.
  if (const auto adjustments = innerTable(table, "m_skill_adjust")) {
    m_skillAdjust = readItems<SkillAdjustItem>(innerTable(*adjustments, 1));
    m_damageAdjust = readItems<DamageAdjustItem>(innerTable(*adjustments, 2));
  }
  // An empty table also counts as given: the list is then set but has no buffs.
  if (const auto buffs = innerTable(table, "m_buffs")) m_buffs = readItems<BuffItem>(buffs);
  m_skillLevelDic = table.get<OrderedMap<int, int>>("active_skill");
}

int CCard::m_ChangeIDBegin() { return ConstantsData::GetIntValue(kChangeIDBegin); }
int CCard::m_id() const { return m_cardState->ID; }
const std::string& CCard::m_name() const { return m_cardState->name; }
const std::string& CCard::m_icon() const { return m_cardState->icon; }

}  // namespace brelm

/*
 * Passes a card's free parameter text to a Lua function and copies the table that comes back into
 * the card's creation record, as combo lists, a super weapon and extra model parts.
 */
#include "actors/creation/CreateActorParam.h"

#include "engine/script/ScriptTable.h"
#include "lua/CSCallLua.h"

namespace brelm {
namespace {

/// The values under the keys above 0 of one of the answer's tables.
List<int> numberedValues(const ScriptTable& answer, std::string_view name) {
  List<int> values;
  if (const Ptr<ScriptTable> table = answer.findTable(name)) {
    table->each([&](const Value& key, const Value&) {
      // The key decides, not the value: a key that does not fit an int, or is 0 or below, is
      // passed over.
      if (Convert<int>::fit(key) != Fit::No && Convert<int>::from(key) > 0) values.add(table->get<int>(key));
    });
  }
  return values;
}

}  // namespace

void CreateCardParam::CreateHotFixCreateModelParam(const std::string& param) {
  if (param.empty()) return;
  // Cleared before the call, so both lists stay empty when no answer comes.
  m_tacticsCombos1.clear();
  m_equipmentCombosl.clear();
  const Ptr<ScriptTable> answer = CSCallLua::CallLuaSysFunction("UITools", "HandleCardCreateHotFixParams", this, param);
  if (!answer) return;

  m_tacticsCombos1 = numberedValues(*answer, "tacticsCombos");
  m_equipmentCombosl = numberedValues(*answer, "equipmentCombos");
  // A later value overwrites an earlier one, and an empty table keeps the weapon that the caller
  // has set.
  for (const int weapon : numberedValues(*answer, "superWeapon")) m_superWeapon = weapon;

  const Ptr<ScriptTable> parts = answer->findTable("list");
  for (int k = 1, count = answer->get<int>("num", 0); parts && k <= count; ++k) {
    const auto entry = parts->get<Ptr<ScriptTable>>(k);
    if (!entry) continue;
    CreateCardModelHotFixParam part{entry->get<int>("id", 0), entry->get<std::string>("resPath", {}),
                                    entry->get<std::string>("placeNode", {}),
                                    entry->get<std::string>("otherParams", {})};
    // Parts are appended to those already in the record; otherParams alone may be empty.
    if (part.id > 0 && !part.resPath.empty() && !part.placeNode.empty()) m_otherParamsCsharpData.add(std::move(part));
  }
}

}  // namespace brelm

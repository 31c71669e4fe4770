/*
 * Copies texts between ordered maps and script tables, in both directions. Later changes to one
 * side do not reach the other.
 */
#include "lua/TextTables.h"

#include "engine/script/ScriptTable.h"
#include "lua/CLuaSys.h"

namespace brelm::BrelmTools {

Ptr<ScriptTable> DictToLuaTB(const OrderedMap<std::string, std::string>& dicParams) {
  const Value made = CLuaSys::Instance()->DoString("return { }", "chunk");
  // Anything but a table fails the cast and gives null.
  const auto table = Ptr<ScriptTable>(dynamic_cast<ScriptTable*>(made.objectOrNull()));
  if (!table) return nullptr;
  for (const auto& [key, value] : dicParams) table->set(key, value);
  return table;
}

OrderedMap<std::string, std::string> LuaTBToDict(const Ptr<ScriptTable>& luaParams) {
  const auto textOf = [](const Value& value) -> std::string {
    if (value.kind() == Value::Kind::Text) return value.text();
    if (value.kind() == Value::Kind::Integer) return numberText(value.integer());
    return value.isNumber() ? numberText(value.number()) : "";
  };
  OrderedMap<std::string, std::string> texts;
  if (!luaParams) return texts;
  luaParams->each([&](const Value& key, const Value& value) {
    // The keys 1 and "1" are different in Lua but the same as text, so such a table is refused
    // instead of losing an entry.
    if (!texts.add(textOf(key), textOf(value))) throw InvalidArgument("Two keys of the table read " + textOf(key));
  });
  return texts;
}

}  // namespace brelm::BrelmTools

#include "engine/script/ScriptTable.h"

#include <lua5.4/lua.hpp>

#include "engine/script/ScriptFunction.h"
#include "engine/script/ScriptState.h"

namespace engine {
namespace {

int getField(lua_State* lua) {
  lua_gettable(lua, 1);
  return 1;
}
int setField(lua_State* lua) {
  lua_settable(lua, 1);
  return 0;
}

std::string nameOf(const Value& key) {
  return key.kind() == Value::Kind::Text ? key.text() : key.isNumber() ? numberText(key.number()) : "an object";
}

/// Numbers 1 to `length` come first, then other numbers, texts and the rest.
bool comesBefore(const Value& a, const Value& b, int length) {
  const auto group = [length](const Value& key) {
    if (key.kind() == Value::Kind::Integer && key.integer() >= 1 && key.integer() <= length) return 0;
    return key.isNumber() ? 1 : key.kind() == Value::Kind::Text ? 2 : 3;
  };
  if (group(a) != group(b)) return group(a) < group(b);
  return group(a) < 2 ? a.number() < b.number() : group(a) == 2 && a.text() < b.text();
}

}  // namespace

ScriptTable::ScriptTable(ScriptState* state, int reference) : state_(state), reference_(reference) {}
ScriptTable::~ScriptTable() = default;

Value ScriptTable::get(const Value& key) const {
  const ScriptState::Visit lua(*state_.raw());
  if (!lua) return {};
  lua_rawgeti(lua, LUA_REGISTRYINDEX, reference_);
  state_->push(lua, key);
  if (lua_rawget(lua, -2) == LUA_TNIL && lua_getmetatable(lua, -2)) {
    lua_pushcfunction(lua, &getField);
    lua_rawgeti(lua, LUA_REGISTRYINDEX, reference_);
    state_->push(lua, key);
    state_->call(lua, 2, 1);
  }
  return state_->read(lua, -1);
}

void ScriptTable::put(const Value& key, const Value& value) {
  const ScriptState::Visit lua(*state_.raw());
  if (!lua) return;
  lua_pushcfunction(lua, &setField);
  lua_rawgeti(lua, LUA_REGISTRYINDEX, reference_);
  state_->push(lua, key);
  state_->push(lua, value);
  state_->call(lua, 3, 0);
}

void ScriptTable::refuse(const Value& key, const Value& found, const char* wanted) {
  if (found.isNone()) throw KeyMissing(concat("the script's table has nothing under ", nameOf(key)));
  throw InvalidCast(concat("the script's table has ", kindName(found.kind()), " under ", nameOf(key), ", wanted ",
                           readableName(wanted)));
}

Value ScriptTable::at(const Value& key) const {
  const Value found = get(key);
  if (found.isNone()) refuse(key, found, "");
  return found;
}

Value ScriptTable::find(std::string_view path) const {
  Value found = Ptr<Object>(const_cast<ScriptTable*>(this));
  for (const std::string& name : splitText(path, ".")) {
    const auto* table = dynamic_cast<const ScriptTable*>(found.objectOrNull());
    if (!table) return {};
    found = table->get(name);
  }
  return found;
}

Ptr<ScriptTable> ScriptTable::findTable(std::string_view path) const {
  const Value found = find(path);
  return dynamic_cast<ScriptTable*>(found.objectOrNull());
}
Ptr<ScriptFunction> ScriptTable::findFunction(std::string_view path) const {
  const Value found = find(path);
  return dynamic_cast<ScriptFunction*>(found.objectOrNull());
}

int ScriptTable::length() const {
  const ScriptState::Visit lua(*state_.raw());
  if (!lua) return 0;
  lua_rawgeti(lua, LUA_REGISTRYINDEX, reference_);
  return static_cast<int>(lua_rawlen(lua, -1));
}

int ScriptTable::count() const {
  const ScriptState::Visit lua(*state_.raw());
  if (!lua) return 0;
  int count = 0;
  lua_rawgeti(lua, LUA_REGISTRYINDEX, reference_);
  for (lua_pushnil(lua); lua_next(lua, -2); lua_pop(lua, 1)) ++count;
  return count;
}

void ScriptTable::each(const Delegate<void(const Value&, const Value&)>& visit) const {
  List<std::pair<Value, Value>> entries;
  {
    const ScriptState::Visit lua(*state_.raw());
    if (!lua) return;
    lua_rawgeti(lua, LUA_REGISTRYINDEX, reference_);
    for (lua_pushnil(lua); lua_next(lua, -2); lua_pop(lua, 1)) {
      entries.add({state_->read(lua, -2), state_->read(lua, -1)});
    }
  }
  entries.sort([length = length()](const auto& a, const auto& b) { return comesBefore(a.first, b.first, length); });
  for (const auto& [key, value] : entries) visit(key, value);
}

Ptr<ScriptTable> ScriptTable::metatable() const {
  const ScriptState::Visit lua(*state_.raw());
  if (!lua) return nullptr;
  lua_rawgeti(lua, LUA_REGISTRYINDEX, reference_);
  return lua_getmetatable(lua, -1) ? as<ScriptTable>(state_->read(lua, -1).object()) : nullptr;
}

void ScriptTable::setMetatable(const Ptr<ScriptTable>& metatable) {
  const ScriptState::Visit lua(*state_.raw());
  if (!lua) return;
  lua_rawgeti(lua, LUA_REGISTRYINDEX, reference_);
  state_->push(lua, metatable);
  lua_setmetatable(lua, -2);
}

}  // namespace engine

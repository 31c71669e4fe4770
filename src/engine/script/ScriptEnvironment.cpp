#include "engine/script/ScriptEnvironment.h"

#include <lua5.4/lua.hpp>

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/script/ScriptState.h"

namespace engine {
namespace {

/// What scripts print goes to the log. The line is Lua's until it is whole: an error of a script that describes its own
/// object leaves no C++ text behind.
int print(lua_State* lua) {
  const int count = lua_gettop(lua);
  luaL_Buffer line;
  luaL_buffinit(lua, &line);
  for (int i = 1; i <= count; ++i) {
    if (i > 1) luaL_addchar(&line, '\t');
    luaL_tolstring(lua, i, nullptr);
    luaL_addvalue(&line);
  }
  luaL_pushresult(&line);
  size_t size;
  const char* text = lua_tolstring(lua, -1, &size);
  Log::plain({text, size});
  return 0;
}

/// Stands before `math.random`, which is its upvalue.
int checkedRandom(lua_State* lua) {
  try {
    Random::check();
  } catch (const InvalidOperation& error) {
    lua_pushstring(lua, error.what());
    lua_error(lua);
  }
  lua_pushvalue(lua, lua_upvalueindex(1));
  lua_insert(lua, 1);
  lua_call(lua, lua_gettop(lua) - 1, 1);
  return 1;
}

void checkChance(lua_State* lua) {
  lua_getglobal(lua, "math");
  lua_getfield(lua, -1, "random");
  lua_pushcclosure(lua, &checkedRandom, 1);
  lua_setfield(lua, -2, "random");
  lua_pop(lua, 1);
}

/// Loads a chunk onto the stack, as text only: Lua trusts compiled chunks blindly.
/// The name is a file's: errors then say "name:line".
void load(ScriptState& state, lua_State* lua, std::string_view chunk, const std::string& name) {
  const std::string source = name.empty() ? std::string(chunk) : "@" + name;
  if (luaL_loadbufferx(lua, chunk.data(), chunk.size(), source.c_str(), "t") != LUA_OK) throw state.takeError(lua);
}

/// A chunk with the name in front of its errors, as a function that scripts can call.
Value compiled(ScriptState& state, std::string_view chunk, const std::string& name) {
  const ScriptState::Visit lua(state);
  load(state, lua, chunk, name);
  return state.read(lua, -1);
}

/// "Window.Bag" -> "Window/Bag.lua"
std::string fileOf(const std::string& module) { return replaceText(module, ".", "/") + ".lua"; }

}  // namespace

ScriptEnvironment::ScriptEnvironment() : state_(make<ScriptState>()) {
  const ScriptState::Visit lua(*state_);
  luaL_openlibs(lua);
  lua_register(lua, "print", &print);
  checkChance(lua);
  // Modules come from the loaders alone, never from whatever Lua files the machine may have.
  luaL_dostring(lua, "for i = #package.searchers, 2, -1 do package.searchers[i] = nil end");
}

ScriptEnvironment::~ScriptEnvironment() { state_->close(); }

void ScriptEnvironment::addLoader(const Loader& loader) {
  // The searcher lives in the state, so the state outlives it.
  const Delegate<Value(const std::string&)> search = [state = state_.raw(), loader](const std::string& module) {
    const MaybeText text = loader(module);
    return text.isMissing() ? Value(concat("no script '", module, "'")) : compiled(*state, text, fileOf(module));
  };
  const Ptr<ScriptTable> searchers = globals()->findTable("package.searchers");
  searchers->set(searchers->length() + 1, search);
}

void ScriptEnvironment::addModule(const std::string& name, const Delegate<Value()>& open) {
  globals()->findTable("package.preload")->set(name, open);
}

void ScriptEnvironment::addNativeModule(const std::string& name, int (*open)(lua_State*)) {
  const ScriptState::Visit lua(*state_);
  lua_getglobal(lua, "package");
  lua_getfield(lua, -1, "preload");
  lua_pushcfunction(lua, open);
  lua_setfield(lua, -2, name.c_str());
}

Value ScriptEnvironment::run(std::string_view chunk, const std::string& name, const Ptr<ScriptTable>& globals) {
  ScriptState& state = *state_;
  const ScriptState::Visit lua(state);
  load(state, lua, chunk, name);
  if (globals) {
    state.push(lua, globals);
    lua_setupvalue(lua, -2, 1);
  }
  state.call(lua, 0, 1);
  return state.read(lua, -1);
}

Value ScriptEnvironment::require(const std::string& module) {
  return globals()->findFunction("require")->invoke<Value>(module);
}

Ptr<ScriptTable> ScriptEnvironment::globals() const {
  const ScriptState::Visit lua(*state_);
  lua_pushglobaltable(lua);
  return as<ScriptTable>(state_->hold(lua, -1));
}

Ptr<ScriptTable> ScriptEnvironment::newTable() {
  const ScriptState::Visit lua(*state_);
  lua_newtable(lua);
  return as<ScriptTable>(state_->hold(lua, -1));
}

void ScriptEnvironment::tick() { state_->releaseUnused(); }

void ScriptEnvironment::collectGarbage() {
  tick();
  const ScriptState::Visit lua(*state_);
  lua_gc(lua, LUA_GCCOLLECT);
}

int64_t ScriptEnvironment::memory() const {
  const ScriptState::Visit lua(*state_);
  return int64_t{lua_gc(lua, LUA_GCCOUNT)} * 1024 + lua_gc(lua, LUA_GCCOUNTB);
}

}  // namespace engine

/*
 * Holds a script's function as a number in Lua's registry, by which the state calls it and its
 * place is looked up.
 */
#include "engine/script/ScriptFunction.h"

#include <lua5.4/lua.hpp>

#include "engine/script/ScriptState.h"

namespace engine {

ScriptFunction::ScriptFunction(ScriptState* state, int reference) : state_(state), reference_(reference) {}
ScriptFunction::~ScriptFunction() = default;

Value ScriptFunction::call(std::span<const Value> arguments) { return state_.raw()->call(reference_, arguments); }

std::string ScriptFunction::place() const {
  const ScriptState::Visit lua(*state_.raw());
  if (!lua) return "a script that is gone";
  lua_rawgeti(lua, LUA_REGISTRYINDEX, reference_);
  lua_Debug info;
  // With ">" Lua takes the function from the top of the stack and pops it.
  lua_getinfo(lua, ">S", &info);
  return concat(info.short_src, ":", info.linedefined);
}

}  // namespace engine

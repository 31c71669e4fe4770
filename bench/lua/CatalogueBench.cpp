#include <benchmark/benchmark.h>

#include <lua5.4/lua.hpp>

#include "lua/LuaStage.h"
#include "lua/calls/CardCalls.h"

using namespace brelm;

namespace {

constexpr char kSystem[] =
    "GameManager = {} CardSkillSys = {GetSkillLevel = function(card, skill) return card + skill end}";

// Finding a function of a system and calling it with two integers: with nothing but Lua's C interface, and as the
// system's operations do it.

void catalogueCallPlain(benchmark::State& state) {
  lua_State* lua = luaL_newstate();
  if (luaL_dostring(lua, kSystem)) state.SkipWithError("the script failed");
  int level = 0;
  for (auto _ : state) {
    lua_getglobal(lua, "CardSkillSys");
    lua_getfield(lua, -1, "GetSkillLevel");
    lua_pushinteger(lua, level);
    lua_pushinteger(lua, 2);
    if (lua_pcall(lua, 2, 1, 0) != LUA_OK) state.SkipWithError("the script failed");
    level = static_cast<int>(lua_tointeger(lua, -1));
    lua_pop(lua, 2);
  }
  benchmark::DoNotOptimize(level);
  lua_close(lua);
}
BENCHMARK(catalogueCallPlain);

void catalogueCall(benchmark::State& state) {
  const LuaStage stage;
  LuaStage::write("GameManager", kSystem);
  LuaStage::start();
  int level = 1;
  for (auto _ : state) level = CSCallLua::CardSkillSys_GetSkillLevel(level, 2);
  benchmark::DoNotOptimize(level);
}
BENCHMARK(catalogueCall);

}  // namespace

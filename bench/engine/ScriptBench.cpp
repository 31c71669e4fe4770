/*
 * Times calls between C++ and Lua in both directions, and tables handed from scripts to C++. Where
 * C++ has a script add, each sum is an argument of the next call, so no call can be dropped. Where
 * the script calls C++, one timed round holds 1,000 calls.
 */
#include <benchmark/benchmark.h>

#include <lua5.4/lua.hpp>

#include "engine/base/TypeRegistry.h"
#include "engine/script/ScriptEnvironment.h"

using namespace engine;

namespace {

// Each pair does the same thing, once with nothing but Lua's C interface and once through the house: the times of
// one run tell what the house costs.

constexpr const char* kSum = "return function(a, b) return a + b end";
// Tools is looked up when the function runs, not when the chunk is loaded, so the table may be set
// later. The result is the last sum, 1000 + 2 = 1002.
constexpr const char* kLoop =
    "return function() local t, s = Tools, 0 for i = 1, 1000 do s = t.sum(i, 2) end return s end";

struct Plain {
  lua_State* lua = luaL_newstate();
  int function;
  explicit Plain(const char* chunk) {
    luaL_dostring(lua, chunk);
    // Takes the function that the chunk returned off the stack and keeps it in the registry under
    // this number.
    function = luaL_ref(lua, LUA_REGISTRYINDEX);
  }
  ~Plain() { lua_close(lua); }
};

void callScriptPlain(benchmark::State& state) {
  const Plain plain(kSum);
  lua_State* lua = plain.lua;
  int sum = 0;
  for (auto _ : state) {
    // The call consumes the function and both arguments, so each round pushes all three. It leaves
    // one value, the result or an error message, and the single pop removes either.
    lua_rawgeti(lua, LUA_REGISTRYINDEX, plain.function);
    lua_pushinteger(lua, sum);
    lua_pushinteger(lua, 2);
    if (lua_pcall(lua, 2, 1, 0) != LUA_OK) state.SkipWithError("the script failed");
    sum = static_cast<int>(lua_tointeger(lua, -1));
    lua_pop(lua, 1);
  }
  benchmark::DoNotOptimize(sum);
}
BENCHMARK(callScriptPlain);

void callScript(benchmark::State& state) {
  ScriptEnvironment scripts;
  const auto function = as<ScriptFunction>(scripts.run(kSum, "").object());
  int sum = 0;
  for (auto _ : state) sum = function->invoke<int>(sum, 2);
  benchmark::DoNotOptimize(sum);
}
BENCHMARK(callScript);

void callScriptByDelegate(benchmark::State& state) {
  ScriptEnvironment scripts;
  const auto function = as<ScriptFunction>(scripts.run(kSum, "").object())->as<int(int, int)>();
  int sum = 0;
  for (auto _ : state) sum = function(sum, 2);
  benchmark::DoNotOptimize(sum);
}
BENCHMARK(callScriptByDelegate);

void callCppFromScriptPlain(benchmark::State& state) {
  const Plain plain(kLoop);
  lua_State* lua = plain.lua;
  lua_newtable(lua);
  lua_pushcfunction(lua, [](lua_State* l) {
    lua_pushinteger(l, luaL_checkinteger(l, 1) + luaL_checkinteger(l, 2));
    return 1;
  });
  lua_setfield(lua, -2, "sum");
  lua_setglobal(lua, "Tools");
  for (auto _ : state) {
    lua_rawgeti(lua, LUA_REGISTRYINDEX, plain.function);
    // Asking for no results drops the returned sum, so the stack does not grow.
    lua_call(lua, 0, 0);
  }
}
BENCHMARK(callCppFromScriptPlain);

struct Tools {
  static int sum(int a, int b) { return a + b; }
};

void callCppFromScript(benchmark::State& state) {
  // The library may run this function several times to settle the iterations, and the type must be
  // registered just once.
  if (!TypeRegistry::find<Tools>()) TypeBuilder<Tools>("bench.Tools").function("sum", &Tools::sum);
  ScriptEnvironment scripts;
  scripts.run("Tools = classes.Tools", "");
  const auto function = as<ScriptFunction>(scripts.run(kLoop, "").object());
  for (auto _ : state) function->invoke<int>();
}
BENCHMARK(callCppFromScript);

/// What a frame may do: take 1,000 tables from the scripts and let them go.
void holdTables(benchmark::State& state) {
  ScriptEnvironment scripts;
  const auto function = as<ScriptFunction>(scripts.run("return function() return {} end", "").object());
  for (auto _ : state) {
    // Each Value is a temporary that ends with its statement, so none is held here when tick runs.
    for (int i = 0; i < 1000; ++i) benchmark::DoNotOptimize(function->invoke<Value>());
    scripts.tick();
  }
  state.counters["bytes"] = static_cast<double>(scripts.memory());
}
BENCHMARK(holdTables);

}  // namespace

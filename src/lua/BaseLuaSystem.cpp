/*
 * Passes the life cycle of a system on to a script module. `InitLuaFile` runs the module and looks
 * up three of its functions, which `Init`, `Update` and `Release` then call with the module's
 * table; until then they do nothing.
 */
#include "lua/BaseLuaSystem.h"

namespace brelm {

void BaseLuaSystem::InitLuaFile(const std::string& moduleName) {
  const Ptr<CLuaSys> lua = CLuaSys::Instance();
  m_luaFileName = moduleName;
  const Value module = lua->DoFile("LuaSys." + moduleName);
  m_scriptEnv = dynamic_cast<ScriptTable*>(module.objectOrNull());
  if (!m_scriptEnv) return Log::error("init lua file error " + moduleName);
  const Ptr<ScriptTable> metatable = lua->NewLuaTable();
  metatable->set("__index", lua->Global());
  // Names that the module lacks are looked up among the globals, while its own assignments stay in
  // its table.
  m_scriptEnv->setMetatable(metatable);
  m_scriptEnv->set("self.csobj", Ptr<Object>(this));
  m_initFunc = GetLuaFunction<CLuaDelegates::o_v>("Init");
  m_updateFunc = GetLuaFunction<CLuaDelegates::o_v>("Update");
  m_releaseFunc = GetLuaFunction<CLuaDelegates::o_v>("Release");
}

void BaseLuaSystem::Init() {
  if (m_initFunc) m_initFunc(m_scriptEnv);
}
void BaseLuaSystem::Update() {
  if (m_updateFunc) m_updateFunc(m_scriptEnv);
}
void BaseLuaSystem::Release() {
  // The members are emptied before the script runs, so a second `Release`, even from within it,
  // finds nothing to call.
  const auto release = std::exchange(m_releaseFunc, nullptr);
  const auto module = std::exchange(m_scriptEnv, nullptr);
  m_initFunc = m_updateFunc = nullptr;
  if (release) release(module);
}

}  // namespace brelm

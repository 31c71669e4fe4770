#include "lua/CLuaSystemManager.h"

#include "engine/scene/Clock.h"
#include "lua/CSCallLua.h"
#include "tables/TableLoader.h"

namespace brelm {
namespace {

constexpr char m_luaFileName[] = "GameManager";

/// Outlives the manager, as the table loader does.
struct TableHandOver {
  CLuaSystemManager::TableDecoder m_luaTableDecodeFunc;
};
void handOver(const std::string& bytes, const std::string& table, const std::string& part) {
  const auto& decode = processState<TableHandOver>().m_luaTableDecodeFunc;
  if (decode) decode(bytes, table, part);
}

}  // namespace

CLuaSystemManager::CLuaSystemManager() { SetExecuteOrder(SystemModuleType::Initializeable, -1); }

template <class Signature>
void CLuaSystemManager::Read(Delegate<Signature>& function, std::string_view name) const {
  function = CLuaSys::GetLuaFunction<Signature>(m_scriptEnv, concat(m_luaFileName, ".", name));
}

void CLuaSystemManager::Start(const char* initFunction) {
  const Ptr<CLuaSys> lua = CLuaSys::Instance();
  if (lua && lua->LuaEnv()) lua->RequireFile(m_luaFileName);
  m_scriptEnv = lua ? lua->Global() : nullptr;
  if (!m_scriptEnv) return Log::error(concat("init lua file error ", m_luaFileName));
  Read(m_initFunc, initFunction);
  Read(m_updateFunc, "Update");
  Read(m_lateUpdateFunc, "LateUpdate");
  Read(m_fixedUpdateFunc, "FixedUpdate");
  Read(m_releaseFunc, "Release");
  Read(m_destoryWindownFunc, "DestoryWindow");
  Read(m_reloadLuaSysFunc, "ReloadSys");
  Read(m_reloadLuaWindowFunc, "ReloadWindow");
  if (m_initFunc) m_initFunc();
}

void CLuaSystemManager::Update() {
  if (m_updateFunc) guard([this] { m_updateFunc(Clock::delta()); });
}
void CLuaSystemManager::FixedUpdate() {
  if (m_fixedUpdateFunc) guard([this] { m_fixedUpdateFunc(Clock::fixedStep()); });
}
void CLuaSystemManager::LateUpdate() {
  if (m_lateUpdateFunc) guard(m_lateUpdateFunc);
}

void CLuaSystemManager::Release() {
  // The other systems want to be released as well, whatever the scripts raise at their end.
  if (m_releaseFunc) guard(m_releaseFunc);
  m_initFunc = m_lateUpdateFunc = m_releaseFunc = {};
  m_updateFunc = m_fixedUpdateFunc = {};
  m_scriptEnv = nullptr;
  processState<TableHandOver>().m_luaTableDecodeFunc = {};
  ForgetFunctions();
}

void CLuaSystemManager::ForgetFunctions() {
  m_luaFuncCache.clear();
  m_recentFuncs = {};
  m_luaSysCache.clear();
}

Ptr<ScriptTable> CLuaSystemManager::FindSystem(std::string_view name) {
  const Ptr<CLuaSys> lua = CLuaSys::InstanceIfExists();
  if (!lua || !lua->LuaEnv()) return nullptr;
  Ptr<ScriptTable>& known = m_luaSysCache[std::string(name)];
  if (known) return known;
  const Ptr<ScriptTable> table = lua->GetGlobalTablePath(name);
  if (!table) throw KeyMissing(concat("the scripts have no system ", name));
  const Ptr<ScriptTable> instance = table->findTable("__InvokeInit");
  return known = instance ? instance : table;
}

void CLuaSystemManager::RefuseSignature(const LuaName& systemName, const LuaName& functionName) {
  throw InvalidCast(concat(systemName.text, ".", functionName.text, " is called with two different signatures"));
}

void CLuaSystemManager::ReloadLuaSys(const std::string& systemName, const std::string& systemType) {
  if (m_reloadLuaSysFunc) m_reloadLuaSysFunc(box(systemName), box(systemType));
}
void CLuaSystemManager::ReloadLuaWindow(const std::string& windowName) {
  if (m_reloadLuaWindowFunc) m_reloadLuaWindowFunc(box(windowName));
}

bool CLuaSystemManager::CheckAllLuaReqAlready() {
  Delegate<CLuaDelegates::v_b> check;
  Read(check, "CheckAllNeedAlready");
  return check();
}

void CLuaSystemManager::InitLuaTableDecodeFunc(const TableDecoder& decoder) {
  TableLoader::ForLua().m_callDecodeFuncHandle = &handOver;
  TableLoader::ForLua().m_luaCallPreloadGameTableHandle = &CSCallLua::LuaTableSys_PreLoadGameTable;
  processState<TableHandOver>().m_luaTableDecodeFunc = decoder;
}

}  // namespace brelm

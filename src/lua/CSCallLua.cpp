#include "lua/CSCallLua.h"

namespace brelm {

Ptr<ScriptTable> CSCallLua::CallLuaSysFunction(const LuaName& systemName, const LuaName& functionName,
                                               const Ptr<Object>& createCardParam, const std::string& text) {
  return Call<CLuaDelegates::ccp_s_ltb>(systemName, functionName, Ptr<ScriptTable>(), createCardParam, text);
}
void CSCallLua::CallVoidMapFuncByName(const LuaName& systemName, const LuaName& functionName) {
  Tell<CLuaDelegates::v_v>(systemName, functionName);
}
bool CSCallLua::CallJudgeFunction1(const LuaName& systemName, const LuaName& functionName) {
  return Call<CLuaDelegates::v_b>(systemName, functionName, false);
}

void CSCallLua::LuaTableSys_PreLoadGameTable() { Tell<CLuaDelegates::v_v>("LuaTableSys", "PreLoadGameTable"); }
void CSCallLua::LuaTableSys_Clear() { Tell<CLuaDelegates::v_v>("LuaTableSys", "Clear"); }
void CSCallLua::OnQuickReloadLua() { Tell<CLuaDelegates::v_v>("HotReloadManager", "QuickReload"); }

std::string CSCallLua::GetUIWindowPath(const std::string& windowName) {
  return Call<CLuaDelegates::s_s>("GameManager", "GetUIWindowPath", windowName, windowName);
}

}  // namespace brelm

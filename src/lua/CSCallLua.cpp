#include "lua/CSCallLua.h"

#include "lua/calls/Ask.h"

namespace brelm::CSCallLua {

Ptr<ScriptTable> CallLuaSysFunction(const LuaName& systemName, const LuaName& functionName,
                                    const Ptr<Object>& createCardParam, const std::string& text) {
  return AskTable<ccp_s_ltb>(systemName, functionName, createCardParam, text);
}
void CallVoidMapFuncByName(const LuaName& systemName, const LuaName& functionName) {
  Tell<v_v>(systemName, functionName);
}
bool CallJudgeFunction1(const LuaName& systemName, const LuaName& functionName) {
  return Ask<v_b>(systemName, functionName, false);
}

void LuaTableSys_PreLoadGameTable() { Tell<v_v>("LuaTableSys", "PreLoadGameTable"); }
void LuaTableSys_Clear() { Tell<v_v>("LuaTableSys", "Clear"); }
void OnQuickReloadLua() { Tell<v_v>("HotReloadManager", "QuickReload"); }

}  // namespace brelm::CSCallLua

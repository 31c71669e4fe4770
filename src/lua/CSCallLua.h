#pragma once
#include "lua/LuaName.h"
#include "lua/calls/BossCalls.h"
#include "lua/calls/BridgeCalls.h"
#include "lua/calls/CardCalls.h"
#include "lua/calls/CityCalls.h"
#include "lua/calls/MapCalls.h"
#include "lua/calls/PvpCalls.h"
#include "lua/calls/ScenarioCalls.h"
#include "lua/calls/ServiceCalls.h"
#include "lua/calls/TeamPveCalls.h"
#include "lua/calls/WindowCalls.h"

namespace brelm {

/// What the system asks of the scripts, one operation for each of their functions. Who needs only one group of them
/// includes only its header.
///
/// A function that the scripts do not have does nothing and gives the operation's default: 0, false, empty or none
/// where nothing else is said; the same holds before the scripts begin and after they have ended for a restart. So does
/// one that fails, or belongs to a system that they do not have, with an error in the log. Main thread only.
namespace CSCallLua {

// ---- Any function, by its names
Ptr<ScriptTable> CallLuaSysFunction(const LuaName& systemName, const LuaName& functionName,
                                    const Ptr<Object>& createCardParam, const std::string& text);
void CallVoidMapFuncByName(const LuaName& systemName, const LuaName& functionName);
bool CallJudgeFunction1(const LuaName& systemName, const LuaName& functionName);

// ---- The scripts' own tables and files
void LuaTableSys_PreLoadGameTable();
void LuaTableSys_Clear();
void OnQuickReloadLua();

}  // namespace CSCallLua
}  // namespace brelm

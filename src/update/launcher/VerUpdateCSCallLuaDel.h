#pragma once
#include "Ground.h"
#include "engine/base/Log.h"
#include "engine/script/ScriptEnvironment.h"
#include "engine/script/ScriptFunction.h"
#include "engine/script/ScriptTable.h"

namespace brelm {

/// Finds functions of the launcher's scripts, whose environment the game's own catalogue of calls does not reach.
struct VerUpdateCSCallLuaDel {
  /// The script's "update" and its "awake".
  using f_v = Delegate<void(float seconds)>;
  using uo_v = Delegate<void(const Ptr<Object>& object, const std::string& first, const std::string& second)>;

  /// The global "script.function", to be called by whoever asks; none when there is no such function.
  static Ptr<ScriptFunction> ExecLuaFunc(const Ptr<ScriptEnvironment>& luaEnv, std::string_view luaScriptName,
                                         std::string_view luaFuncName) {
    if (!luaEnv) return Log::error("ExecLuaFunc : luaEnv is null!"), nullptr;
    if (luaScriptName.empty() || luaFuncName.empty())
      return Log::error("ExecLuaFunc : luaScriptName or luaFuncName is null!"), nullptr;
    return luaEnv->globals()->findFunction(concat(luaScriptName, ".", luaFuncName));
  }
};

}  // namespace brelm

#pragma once
#include "lua/CLuaSystemManager.h"

namespace engine {
class Texture;
}

namespace brelm {

/// What the system asks of the scripts, one operation for each of their functions. A function that the scripts do not
/// have does nothing and gives the operation's default; a system that they do not have is an error, like one raised
/// inside the function.
class CSCallLua {
 public:
  // ---- Any function, by its names
  static Ptr<ScriptTable> CallLuaSysFunction(const LuaName& systemName, const LuaName& functionName,
                                             const Ptr<Object>& createCardParam, const std::string& text);
  static void CallVoidMapFuncByName(const LuaName& systemName, const LuaName& functionName);
  static bool CallJudgeFunction1(const LuaName& systemName, const LuaName& functionName);

  // ---- The scripts' own tables and files
  static void LuaTableSys_PreLoadGameTable();
  static void LuaTableSys_Clear();
  static void OnQuickReloadLua();

  // ---- The module GameManager
  /// Where the module of a window lies below "Window".
  static std::string GetUIWindowPath(const std::string& windowName);

  // ---- What the player sees of it
  /// A short hint on the screen.
  static void AddHintTips(const std::string& text);
  static void ShowPopupsWindow(const std::string& title, const std::string& tips, const Delegate<void()>& rightCB,
                               const Delegate<void()>& leftCB);
  static void PopShareWindow(const std::string& filePath, const Ptr<Texture>& texture);
  static void OnBackPressed();

  static void SetGuildID(int32_t gid);
  // The kinds of ranks that the player's cards appear in.
  static void InitRankTypeMap();
  static void InitFightRankTypeMap(int32_t cid, int32_t rank_type_zone, int32_t rank_type_global, int32_t rank_type_top,
                                   int32_t rank_type_zone_low, int32_t rank_type_zone_high);
  static void RestartMgr_Restart(bool needLogout);

 private:
  /// Calls a function that takes the arguments alone.
  template <class Signature, class R, class... A>
  static R Call(const LuaName& systemName, const LuaName& functionName, R otherwise, const A&... arguments) {
    const auto& function = Lua().GetLuaSysFunction<Signature>(systemName, functionName);
    return function ? function(arguments...) : otherwise;
  }
  /// The same for one without a result.
  template <class Signature, class... A>
  static void Tell(const LuaName& systemName, const LuaName& functionName, const A&... arguments) {
    const auto& function = Lua().GetLuaSysFunction<Signature>(systemName, functionName);
    if (function) function(arguments...);
  }
  /// Calls one that takes the system's table first.
  template <class Signature, class R, class... A>
  static R CallSelf(const LuaName& systemName, const LuaName& functionName, R otherwise, const A&... arguments) {
    Ptr<ScriptTable> self;
    const auto& function = Lua().GetLuaSysFunction<Signature>(systemName, functionName, &self);
    return function ? function(self, arguments...) : otherwise;
  }
  static CLuaSystemManager& Lua() { return *CLuaSystemManager::Instance(); }
};

}  // namespace brelm

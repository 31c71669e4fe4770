#pragma once
#include <string>

#include "Ground.h"

namespace engine {
class Texture;
}

namespace brelm {

/// What the system asks of the scripts, one operation for each of their functions. A function that the scripts do not
/// have does nothing.
class CSCallLua {
 public:
  static void CallVoidMapFuncByName(std::string_view systemName, std::string_view functionName);
  /// A short hint on the screen.
  static void AddHintTips(const std::string& text);
  static void ShowPopupsWindow(const std::string& title, const std::string& tips, const Delegate<void()>& rightCB,
                               const Delegate<void()>& leftCB);
  static void PopShareWindow(const std::string& filePath, const Ptr<Texture>& texture);
  static void OnBackPressed();
  static void RestartMgr_Restart(bool needLogout);
  static void LuaTableSys_Clear();
};

}  // namespace brelm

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

  static void SetGuildID(int32_t gid);
  // The kinds of ranks that the player's cards appear in.
  static void InitRankTypeMap();
  static void InitFightRankTypeMap(int32_t cid, int32_t rank_type_zone, int32_t rank_type_global, int32_t rank_type_top,
                                   int32_t rank_type_zone_low, int32_t rank_type_zone_high);
  static void RestartMgr_Restart(bool needLogout);
};

}  // namespace brelm

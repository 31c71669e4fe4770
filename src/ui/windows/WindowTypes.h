#pragma once
#include "Ground.h"

namespace brelm {

/// Windows of a higher layer lie over all of a lower one.
enum class BrelmUILayerType : int32_t {
  RecycledLayer = 0,
  SceneLayer = 1,
  MainLayer = 2,
  NormalLayer = 3,
  SysInfoLayer = 4,
  GuideLayer = 5,
  NetWorkLayer = 7,
};

/// Which of the operations that close many windows at once a window survives: none, `CloseAllWindowExcept`, or all.
enum class BrelmUIStayType : int32_t { Close = 0, Stay = 1, SceneStay = 2 };

/// Bits of the window table.
enum class BrelmViewOption : int32_t { RessType_Always = 1, RessType_Never = 4, FULL_SCREEN = 8 };

/// What the scripts compare when they decide whether one window may open over another.
enum class BrelmUIPriorityType : int32_t {
  Prio_RecycledLayer = 0,
  Prio_SceneLayer = 20,
  Prio_MainLayer = 40,
  Prio_NormalLayer = 60,
  Prio_NormalLayer_CreateCharacter = 61,
  Prio_NormalLayer_BuildingFinish = 62,
  Prio_NormalLayer_GetItem = 63,
  Prio_NormalLayer_BuildingFinishSotry = 64,
  Prio_NormalLayer_LevelUp = 65,
  Prio_NormalLayer_GetPosition = 66,
  Prio_MovieLayer = 67,
  Prio_PlayerScoreChanges_Layer = 68,
  Prio_ScoreChanges_Layer = 69,
  Prio_SysInfoLayer = 80,
  Prio_SysInfoLayer_SystemOpen = 81,
  Prio_PopFaceLayer = 100,
  Prio_GuideLayer = 120,
  Prio_NetWorkLayer = 140,
};

struct BrelmWindowName {
  static constexpr char PlayUIWindow[] = "PlayUIWindow";
  static constexpr char BattleMainUIWindow[] = "BattleMainUIWindow";
  static constexpr char LoginUIWindow[] = "LoginUICtrl";
  static constexpr char CreateCharacterWindow[] = "CreateCharacterWindow";
  static constexpr char ButtonGroupTestWindow[] = "ButtonGroupTestWindow";
  static constexpr char LuaTestWindow[] = "LuaTestWindow";
  static constexpr char NPCShowUIWindow[] = "NPCShowUIWindow";
  static constexpr char ResureWindow[] = "ResureWindow";
  static constexpr char PlayQteUIWindow[] = "PlayqteUIWindow";
  static constexpr char HintUIWindow[] = "HintUIWindow";
  static constexpr char NetLoadingWindow[] = "NetLoadingUICtrl";
  static constexpr char NetPopupsWindow[] = "NetPopupsCtrl";
};

struct BrelmViewName {
  static constexpr char PauseUIView[] = "PauseUIView";
  static constexpr char TalkUIView[] = "TalkUIView";
  static constexpr char BossShowUpView[] = "BossShowUpWindow";
};

}  // namespace brelm

#pragma once
#include <string>

#include "Ground.h"

namespace engine {
class Transform;
class Vector3;
}  // namespace engine

namespace brelm {

/// The open windows, whose order and layers the scripts keep, and what else the player gets to see.
namespace CSCallLua {

// ---- Windows. Until their host is there nobody is asked: every window may open, and the main window is on top.
/// 1 allows it.
int UIManager_CheckCanOpenUIByPrio(const std::string& window, int priorityKind, const Ptr<Object>& parameters);
/// For a window that opens now on this layer.
int UIManager_GetUIDepth(int layer);
void UIManager_AddOpenedOldUI(const std::string& window, int layer, int depth, bool isFullScreen,
                              const Ptr<Object>& parameters);
void UIManager_RemoveOpenedOldUI(int layer, const std::string& window);
void UIManager_CloseAllUI();
void UIManager_CloseUIByPrefabName(const std::string& window);
/// -1 without an answer.
int UIManager_GetUILayerType(const std::string& window);
/// 1 or 0; -1 without an answer.
int UIManager_GetUIIsOpen(const std::string& window);
bool UIManager_CheckTopWindowIsMain();
std::string UIManager_GetTopWindowName();
/// The one that a tutorial takes for the top.
std::string UIManager_GetGuideTopWindowName();
bool UIManager_CheckFullScreenUIOpen();
/// Throws InvalidCast when the scripts give anything but a transform.
Ptr<Transform> UIManager_GetUITransform(const std::string& window);
void UIManager_CheckSceneCameraForUI(bool show, const std::string& window, int depth);
/// The device's key; also without the host.
void OnBackPressed();

// ---- Short messages and questions
/// A hint on the screen. Not during a restart.
void AddHintTips(const std::string& text);
/// One button.
void ShowPopupsWindow(const std::string& title, const std::string& tips, const Delegate<void()>& callback);
/// Two.
void ShowPopupsWindow(const std::string& title, const std::string& tips, const Delegate<void()>& rightCB,
                      const Delegate<void()>& leftCB);
/// What is empty here is left to the window.
void ShowNetPopupsWindow(const MaybeText& title, const MaybeText& tips, const MaybeText& rightLabel,
                         const Delegate<void()>& rightCB, const MaybeText& leftLabel, const Delegate<void()>& leftCB);
/// The same two in the look of updates.
void ShowHotUpdatePopupsWindow(const std::string& title, const std::string& tips, const Delegate<void()>& callback);
void ShowHotUpdatePopupsWindow(const std::string& title, const std::string& tips, const Delegate<void()>& rightCB,
                               const Delegate<void()>& leftCB);
/// There is a newer version: the player must restart or, unless forced, may skip it for good.
void ShowUpdateTips(bool isForced, const std::string& version);

// ---- Items, functions of the game, controls
int Backpack_GetItemNum(int itemId);
void UITools_RefreshItemByItemIDNew(const Ptr<Transform>& slot, int itemId, int count);
void UITools_HandelRewardClick(int itemId, bool showButton);
/// The function is open to the player.
bool CheckFunctionOpenById(int functionId);
void FunctionPanelOpen(int functionId);
void MoveJoystick(float alpha, const Vector3& direction);

}  // namespace CSCallLua
}  // namespace brelm

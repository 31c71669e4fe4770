/*
 * Connects the C++ side with the scripts' window system and shows messages and questions to the
 * player. Calls about open windows pass through askWindows and tellWindows, which check that
 * BrelmUIManager exists; the item, function and joystick calls at the end go to their scripts
 * directly. Questions with buttons are first packed into a script table by Question and then
 * opened by openQuestion, or by ShowNetPopupsWindow for network trouble. ShowUpdateTips builds on
 * these and leads back to the scripts through RestartMgr_Restart.
 */
#include "lua/calls/WindowCalls.h"

#include "core/logging/FileLog.h"
#include "core/text/TextData.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Transform.h"
#include "lua/calls/Ask.h"
#include "lua/calls/ServiceCalls.h"
#include "ui/BrelmUIManager.h"
#include "ui/BrelmWindowMgr.h"
#include "update/RestartMgr.h"
#include "update/Version.h"

namespace brelm::CSCallLua {
namespace {

// Before the host of the windows is there, nobody is asked.
template <class Signature, class... A>
ResultOf<Signature> askWindows(const LuaName& function, ResultOf<Signature> otherwise, const A&... arguments) {
  // The fallback serves two cases: there is no host yet, or the host is there and the scripts give
  // no answer. Callers cannot tell them apart.
  return BrelmUIManager::IsInstance() ? Ask<Signature>("UIManager", function, otherwise, arguments...) : otherwise;
}
template <class Signature, class... A>
void tellWindows(const LuaName& function, const A&... arguments) {
  // Without the host the message is dropped, not kept for later. A window reported too early stays
  // unknown to the scripts.
  if (BrelmUIManager::IsInstance()) Tell<Signature>("UIManager", function, arguments...);
}

/// What a window with one or two buttons is opened with. What is missing gets no key.
Ptr<ScriptTable> Question(const MaybeText& title, const MaybeText& tips, const Delegate<void()>& rightCB,
                          const Delegate<void()>& leftCB) {
  // There is a table only while the script system runs. Otherwise the result is null, and whoever
  // opens a window with it must check for that first.
  const Ptr<ScriptTable> table = CLuaSys::NewTableIfRunning();
  if (!table) return nullptr;
  table->set("title", title);
  table->set("tips", tips);
  table->set("rightCB", rightCB);
  table->set("leftCB", leftCB);
  return table;
}
/// The scripts of these windows call what a button has without asking whether there is something.
Delegate<void()> orNothing(const Delegate<void()>& callback) {
  // An empty callback becomes one that does nothing, so its key is in the table and the button can
  // be pressed without an error. Pass nullptr to Question instead where the button itself is
  // missing.
  return callback ? callback : [] {};
}
enum class Buttons { One, Two };
void openQuestion(const char* caller, const std::string& window, const Ptr<ScriptTable>& question, Buttons buttons) {
  // Without scripts there is no table; the question is then dropped silently, before anything is
  // logged.
  if (!question) return;
  FileLog::Push(concat("CSCallLua.", caller), window, "show");
  // The number tells the window how many buttons to show: 1 for a single one, 0 for two. It must
  // agree with the table, which has a leftCB only for two.
  BrelmWindowMgr::Instance()->SetWindowStatus(window, true, buttons == Buttons::One ? 1 : 0, question, nullptr, false);
}

constexpr int kUpdateTitleText = 11014630, kMustUpdateText = 11014629, kMayUpdateText = 11014628;

// Gives the restart the shape of a button's callback, which takes no arguments.
void restartWithoutLogout() { RestartMgr_Restart(false); }

}  // namespace

// ---- Windows

int UIManager_CheckCanOpenUIByPrio(const std::string& window, int priorityKind, const Ptr<Object>& parameters) {
  return askWindows<s_i_o_i>("CS_CheckCanOpenUIByPrio", 1, window, priorityKind, parameters);
}
int UIManager_GetUIDepth(int layer) { return askWindows<i_i>("CS_GetMaxDepth", 1, layer); }
void UIManager_AddOpenedOldUI(const std::string& window, int layer, int depth, bool isFullScreen,
                              const Ptr<Object>& parameters) {
  tellWindows<v_s_i_i_b_o>("CS_AddOpenedOldUI", window, layer, depth, isFullScreen, parameters);
}
// Layer and name change places compared with UIManager_AddOpenedOldUI, just as the script function
// expects them.
void UIManager_RemoveOpenedOldUI(int layer, const std::string& window) {
  tellWindows<v_i_s>("CS_RemoveOpenedOldUI", layer, window);
}
void UIManager_CloseAllUI() { tellWindows<v_v>("CS_CloseAllUI"); }
void UIManager_CloseUIByPrefabName(const std::string& window) { tellWindows<s_v>("CS_CloseUIByPrefabName", window); }
int UIManager_GetUILayerType(const std::string& window) { return askWindows<s_i>("CS_GetUILayerType", -1, window); }
int UIManager_GetUIIsOpen(const std::string& window) { return askWindows<s_i>("CS_GetUIIsOpen", -1, window); }
bool UIManager_CheckTopWindowIsMain() { return askWindows<v_b>("CS_CheckTopWindowIsMain", true); }
std::string UIManager_GetTopWindowName() { return askWindows<s_s>("CS_GetTopWindowName", "", std::string()); }
// The script function takes a number, which callers here have no say in; it is always 0.
std::string UIManager_GetGuideTopWindowName() { return askWindows<i_s>("CS_GetGuideTopWindowName", "", 0); }
bool UIManager_CheckFullScreenUIOpen() { return askWindows<v_b>("CS_CheckFullScreenUIOpen", false); }
Ptr<Transform> UIManager_GetUITransform(const std::string& window) {
  // The name travels boxed and the answer arrives as a plain object, so the type is checked only
  // here, in the conversion to a transform.
  return Convert<Ptr<Transform>>::from(askWindows<o_o>("CS_GetUITransform", nullptr, box(window)));
}
void UIManager_CheckSceneCameraForUI(bool show, const std::string& window, int depth) {
  // The script wants the flag last and as a number: (true, "Bag", 5) is sent as "Bag", 5, 1.
  tellWindows<v_s_i_i>("CS_CheckSceneCameraForUI", window, depth, show ? 1 : 0);
}
// Uses Tell rather than tellWindows, so the key is reported even before the host exists.
void OnBackPressed() { Tell<v_v>("UIManager", "CS_OnBackPressed"); }

// ---- Short messages and questions

void AddHintTips(const std::string& text) {
  if (!RestartMgr::Restarting()) Tell<o_v>("HintSys", "AddHints", box(text));
}

void ShowPopupsWindow(const std::string& title, const std::string& tips, const Delegate<void()>& callback) {
  // The left callback is nullptr on purpose and not wrapped by orNothing: the table then has no
  // leftCB, in keeping with the single button.
  openQuestion("ShowPopupsWindow1", "Popupswindow", Question(title, tips, orNothing(callback), nullptr), Buttons::One);
}
void ShowPopupsWindow(const std::string& title, const std::string& tips, const Delegate<void()>& rightCB,
                      const Delegate<void()>& leftCB) {
  openQuestion("ShowPopupsWindow2", "Popupswindow", Question(title, tips, orNothing(rightCB), orNothing(leftCB)),
               Buttons::Two);
}
void ShowHotUpdatePopupsWindow(const std::string& title, const std::string& tips, const Delegate<void()>& callback) {
  openQuestion("HotUpdatePopupswindow", "HotUpdatePopupswindow", Question(title, tips, orNothing(callback), nullptr),
               Buttons::One);
}
void ShowHotUpdatePopupsWindow(const std::string& title, const std::string& tips, const Delegate<void()>& rightCB,
                               const Delegate<void()>& leftCB) {
  openQuestion("HotUpdatePopupswindow2", "HotUpdatePopupswindow",
               Question(title, tips, orNothing(rightCB), orNothing(leftCB)), Buttons::Two);
}

void ShowNetPopupsWindow(const MaybeText& title, const MaybeText& tips, const MaybeText& rightLabel,
                         const Delegate<void()>& rightCB, const MaybeText& leftLabel, const Delegate<void()>& leftCB) {
  // The callbacks go in as they are, without orNothing. An empty one leaves its key out, and the
  // window can tell that it was not given.
  const Ptr<ScriptTable> question = Question(title, tips, rightCB, leftCB);
  // The labels are written into the table next, so null has to be caught here and not only on
  // opening.
  if (!question) return;
  question->set("rightLabel", rightLabel);
  question->set("leftLabel", leftLabel);
  BrelmUIManager::Instance()->OpenUI("NetPopupsCtrl", question);
}

void ShowUpdateTips(bool isForced, const std::string& version) {
  guard([&] {
    // A forced update returns before the skip list is looked at, so a version skipped earlier
    // still brings up the window. It has one button, and that restarts.
    if (isForced) {
      return ShowHotUpdatePopupsWindow(TextData::GetText(kUpdateTitleText), TextData::GetText(kMustUpdateText),
                                       &restartWithoutLogout);
    }
    if (Version::Instance()->CheckSkipUpdateVersion(version)) return;
    // Right restarts, left records the version as skipped. The version is captured by value
    // because the button is pressed long after this call has returned, when a reference would
    // dangle.
    ShowHotUpdatePopupsWindow(TextData::GetText(kUpdateTitleText), TextData::GetText(kMayUpdateText),
                              &restartWithoutLogout, [version] { Version::Instance()->AddSkipUpdateVersion(version); });
  });
}

// ---- Items, functions of the game, controls

int Backpack_GetItemNum(int itemId) { return Ask<i_i>("BackpackSys", "GetNumByID", 0, itemId); }
void UITools_RefreshItemByItemIDNew(const Ptr<Transform>& slot, int itemId, int count) {
  Tell<trans_i_i_v>("UITools", "RefreshItemByItemIDNew", slot, itemId, count);
}
void UITools_HandelRewardClick(int itemId, bool showButton) {
  Tell<i_b_v>("UITools", "HandleItemClick", itemId, showButton);
}
bool CheckFunctionOpenById(int functionId) {
  // Without an answer the function counts as closed.
  return Ask<ltb_i_b>("NewFunctionSystem", "CheckFunctionOpenById", false, functionId);
}
void FunctionPanelOpen(int functionId) { Tell<i_v>("BrelmCommonTool", "FunctionPanelOpen", functionId); }
void MoveJoystick(float alpha, const Vector3& direction) { Tell<ltb_f_v3_v>("JoystickView", "Move", alpha, direction); }

}  // namespace brelm::CSCallLua

/*
 * Starts the scripts' interface module, finds the scene nodes that belong to it, and passes calls
 * on to it. Init has to come first, as it fetches the functions that Update and Release call later
 * and sets the flag behind IsInstance. Requests to open, close or ask about a window go to the
 * module by name.
 */
#include "ui/BrelmUIManager.h"

#include "core/tools/BrelmTools/Scene.h"
#include "engine/render/Camera.h"
#include "engine/scene/Clock.h"
#include "lua/CLuaSys.h"
#include "lua/calls/Ask.h"
#include "ui/BrelmUITools.h"
#include "ui/BrelmWindowMgr.h"

namespace brelm {

void BrelmUIManager::Init() {
  const Ptr<CLuaSys> scripts = CLuaSys::InstanceIfExists();
  if (!scripts || !scripts->Global()) return Log::error("init lua file error UIManager");
  scripts->DoFile("UIFramework.UIManager");
  const Ptr<ScriptTable> globals = scripts->Global();
  m_updateFunc = CLuaSys::GetLuaFunction<void(float)>(globals, "UIManager.Update");
  m_releaseFunc = CLuaSys::GetLuaFunction<void()>(globals, "UIManager.Release");
  // The nodes below are not looked up yet, so during the first start the getters for them still
  // give null.
  if (const auto init = CLuaSys::GetLuaFunction<void()>(globals, "UIManager.Init")) init();

  const Ptr<SceneObject> start = SceneObject::find("_GameRoot");
  // A missing start object or UIRoot gives null for the nodes below, since GetTrans hands a null
  // parent back; the flags are set all the same.
  const Ptr<Transform> root = start ? BrelmUITools::GetTrans(start->transform(), "UIRoot") : nullptr;
  m_windowRootTrans = BrelmUITools::GetTrans(root, "window_root");
  m_uiCameraTrans = BrelmUITools::GetTrans(root, "UICamera");
  if (m_uiCameraTrans) m_uicamera = BrelmTools::GetOrAddComponent<Camera>(m_uiCameraTrans->object());
  m_InitDone = m_bInstance = true;
}

void BrelmUIManager::Update() {
  if (m_updateFunc) m_updateFunc(Clock::delta());
}

void BrelmUIManager::Release() {
  m_bInstance = false;
  m_updateFunc = nullptr;
  // The member is emptied before the call, so a second Release does not run the function again.
  if (const auto release = std::exchange(m_releaseFunc, nullptr)) release();
}

void BrelmUIManager::OpenUI(const std::string& name, const Ptr<ScriptTable>& parameters) {
  // A lockstep battle without its server runs no timers: the pause would never end, and nobody could answer.
  if (const auto& windows = BrelmWindowMgr::InstanceIfExists(); windows && name == BrelmWindowName::NetPopupsWindow)
    windows->StopWindowPauseTimer();
  CSCallLua::Tell<CLuaDelegates::ltb_s_ltb_v>("UIManager", "OpenUI", name, parameters);
}

void BrelmUIManager::CloseUI(const std::string& name, bool playCloseTween) {
  CSCallLua::Tell<CLuaDelegates::ltb_s_b_v>("UIManager", "CloseUI", name, playCloseTween);
}

bool BrelmUIManager::IsUIOpen(const std::string& name) {
  return CSCallLua::Ask<CLuaDelegates::ltb_s_b>("UIManager", "IsUIOpen", false, name);
}

}  // namespace brelm

/*
 * Passes the life of a view or window on to its Lua script, from creation through showing and
 * hiding to destruction. PrepareCreate builds the script's table, which the later steps need, and
 * InitView and OnDisableView frame each showing. A view drops its table on Release, while a window
 * keeps it until onDestroy, where its script is still called.
 */
#include "ui/windows/LuaAdapters.h"

#include "lua/CLuaSys.h"
#include "lua/CLuaSystemManager.h"
#include "schema/tables/interface.h"
#include "tables/TableLoader.h"
#include "ui/BrelmWindowMgr.h"

namespace brelm {

template <class Base>
void LuaAdapter<Base>::PrepareCreate() {
  Base::PrepareCreate();
  m_script.InitLuaFile(this->m_curWindowName, *this);
  m_script.Call("PrepareCreate");
}

template <class Base>
void LuaAdapter<Base>::InitView(const Ptr<Object>& parameters) {
  BaseUIViewComponent::InitView(parameters);
  if (const Ptr<BrWindow>& window = this->m_curWindow) {
    // Shown twice and hidden once, it must not keep a say.
    window->UnRegisterCanClickCheckFunc(bind(this, &LuaAdapter::CanClickFunc));
    window->RigisterCanClickCheckFunc(bind(this, &LuaAdapter::CanClickFunc));
  }
  m_script.InitView(this->m_state, parameters);
  if (this->m_visible) m_script.EnableUpdates();
}

template <class Base>
void LuaAdapter<Base>::OnDisableView() {
  m_script.OnDisableView();
  if (this->m_curWindow) this->m_curWindow->UnRegisterCanClickCheckFunc(bind(this, &LuaAdapter::CanClickFunc));
}

// The bodies above are in no header, so a further Base needs a line here and an extern one in the
// header.
template class LuaAdapter<BaseUIViewComponent>;
template class LuaAdapter<BrWindow>;

// ---- A view

void LuaViewAdapter::BrWindow_EnableNewView(const std::string& viewName) { m_curWindow->EnableNewView(viewName); }

void LuaViewAdapter::Close(bool, const ViewCallback&) {
  if (m_curWindow) m_curWindow->CloseNewView(m_curWindowName);
  RealCloseWindow();
}

void LuaViewAdapter::Release() {
  // The notice needs the table, so it goes out before the table is dropped. When onDestroy calls
  // Release a second time, the flags are down and nothing is sent.
  m_script.RemoveUpdates();
  m_script.m_scriptEnv = nullptr;
}

void LuaViewAdapter::onDestroy() {
  Release();
  BaseUIViewComponent::onDestroy();
}

// ---- A window

void LuaWindowAdapter::OnCreate() {
  // The tabs are gathered before the script's OnCreate runs.
  AddNewViewByTable();
  LuaAdapter::OnCreate();
}

void LuaWindowAdapter::AddNewViewByTable() {
  m_commonTabs.clear();
  for (const auto& tab : TableLoader::Instance()->GetTable<ResUICommonTabList>()) {
    if (tab->ParentWindow == m_windowName && !tab->ChildWindow.empty()) m_commonTabs.add(tab->ChildWindow);
  }
}

void LuaWindowAdapter::InitView(const Ptr<Object>& parameters) {
  m_excuteDisableViewFunc = false;
  LuaAdapter::InitView(parameters);
}

void LuaWindowAdapter::OnDisableView() {
  m_excuteDisableViewFunc = true;
  // During teardown the manager may be gone already; the tabs are then left alone.
  const Ptr<BrelmWindowMgr> windows = BrelmWindowMgr::InstanceIfExists();
  for (const std::string& child : m_commonTabs) {
    if (windows && windows->CheckWindowOpen(child)) windows->SetWindowStatus(child, false);
  }
  LuaAdapter::OnDisableView();
}

void LuaWindowAdapter::Release() {
  m_script.RemoveUpdates();
  BrWindow::Release();
  m_script.Bridge("Release");
}

void LuaWindowAdapter::onDestroy() {
  // A window destroyed while it is shown still owes its script this step. If it was never shown,
  // was hidden before, or the application is quitting, the flag is up and the step is left out.
  if (!m_excuteDisableViewFunc) OnDisableView();
  BrWindow::onDestroy();
  m_script.Call("OnDestory");
  m_script.RemoveUpdates();
  m_script.m_scriptEnv = nullptr;
  const auto& scripts = CLuaSys::InstanceIfExists();
  const auto& systems = CLuaSystemManager::InstanceIfExists();
  // On shutdown either system, or the Lua environment itself, may have gone first.
  if (scripts && scripts->LuaEnv() && systems) systems->DestoryLuaWindow(m_script.m_luaFileName);
}

}  // namespace brelm

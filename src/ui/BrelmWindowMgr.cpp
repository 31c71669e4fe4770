/*
 * Turns the name of a window or view into an object on the screen. Requests wait in maps by name
 * while a template loads, and the handler that ends the load takes them out and acts on them. A
 * window keeps only its latest request, while views keep a list whose members share one load. A
 * load that has begun is not stopped when its request is withdrawn; the handler then finds nothing
 * waiting and gives the instance back. Requests must therefore be stored before loading starts,
 * the more so as a synchronous load runs its handler before it returns.
 */
#include "ui/BrelmWindowMgr.h"

#include "core/events/EventSys.h"
#include "core/settings/Constants.h"
#include "core/settings/IGameStart.h"
#include "core/time/TimerSys.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/base/SharedLogic.h"
#include "lua/CLuaSystemManager.h"
#include "lua/calls/WindowCalls.h"
#include "resources/ResourceMgr.h"
#include "resources/instances/PrefabLoaderManager.h"
#include "schema/tables/interface.h"
#include "ui/BrelmUILayerMgr.h"
#include "ui/BrelmUITools.h"
#include "ui/windows/BrelmViewData.h"
#include "ui/windows/LuaAdapters.h"

/// Opening and loading. The start is in WindowMgrStart.cpp, pausing and closing in WindowMgrClosing.cpp.
namespace brelm {
namespace {

/// The one instance that a load has brought goes to the first who wants one; the others get theirs at once.
class LoadedInstances {
 public:
  explicit LoadedInstances(Ptr<InstanceObject> loaded) : m_path(loaded->m_ResourcePrefabPath), m_loaded(loaded) {}
  // Reached with the instance still here when nobody took it, for instance because all requests
  // were withdrawn during the load.
  ~LoadedInstances() {
    if (m_loaded) guard([&] { m_loaded->Recycle(); });
  }
  // With three takers, the first gets the loaded instance and the other two each cause a
  // synchronous CreateInstance of the same path.
  Ptr<InstanceObject> Next() {
    return m_loaded ? std::exchange(m_loaded, nullptr) : PrefabLoaderManager::Instance()->CreateInstance(m_path);
  }

 private:
  std::string m_path;
  Ptr<InstanceObject> m_loaded;
};

// The entry leaves the map before the caller acts on it. A callback may ask for the same name
// again: with the old entry still there, its request would only join the list and start no load. A
// name without an entry gives an empty result.
template <class Requests>
auto takeRequests(Requests& requests, const std::string& name) {
  auto taken = requests.valueOr(name, {});
  requests.remove(name);
  return taken;
}

}  // namespace

// ---- Windows

BrelmWindowMgr::CWindowConfigInfo BrelmWindowMgr::ConfigOf(const std::string& name) const {
  // A window that the configuration does not name still opens, as a normal one that covers
  // nothing.
  return m_windowConfigDic.valueOr(name, {false, BrelmUILayerType::NormalLayer, BrelmUIPriorityType::Prio_NormalLayer});
}

void BrelmWindowMgr::SetWindowStatus(const std::string& name, bool open, int state, const Ptr<Object>& parameters,
                                     const Ptr<Transform>& parentRoot, bool isSync) {
  const SharedLogic::ForTheView onlySeen;
  if (!open) {
    if (const Ptr<BrWindow> window = GetWindow(name)) return window->DisableSelf(/*bImmediate=*/true);
    // Only the request is withdrawn here. The load runs on, and CreateUIWindowCallback recycles
    // what it brings. The event is sent only if there was something to withdraw.
    if (m_loadingTempData.remove(name)) EventSys::AddEventNow(EEventType::RemoveLoadingWindow, box(name));
    return;
  }

  const CWindowConfigInfo config = ConfigOf(name);
  // Any answer but 1 refuses, and this comes before the scripts have noted the window as opened,
  // so there is nothing to take back.
  if (CSCallLua::UIManager_CheckCanOpenUIByPrio(name, static_cast<int>(config.prioType), parameters) != 1) return;
  // It is on its way out: that ends now, and it is asked for anew.
  if (const Ptr<BrWindow> window = GetWindow(name); window && window->CheckWindowIsClosing())
    return SetWindowStatus(name, true, state, parameters, parentRoot);
  const int layer = static_cast<int>(config.layerType);
  const LoadingUIViewTempData request{state, CSCallLua::UIManager_GetUIDepth(layer), parameters, parentRoot};
  CSCallLua::UIManager_AddOpenedOldUI(name, layer, request.depth, config.isFullScreen, parameters);

  if (const Ptr<BrWindow> window = GetWindow(name)) return SetWindowstatusHandle(window, request);
  // Must be read before the next line, which creates the entry. If state 1 is asked for and then
  // state 2 during the load, the second call only replaces the request, and the window opens once,
  // with state 2.
  const bool isLoading = m_loadingTempData.contains(name);
  m_loadingTempData[name] = request;
  if (isLoading) return;
  CreateInstantiateAsset(name, RessStorgeType::RST_Use, isSync, &BrelmWindowMgr::CreateUIWindowCallback,
                         &BrelmWindowMgr::InitializeInstanceFailCallback);
}

// Both ways end in the same two handlers, exactly one of which answers a synchronous call before
// it returns. The lambdas hold the name by value because they run after the caller has gone.
void BrelmWindowMgr::CreateInstantiateAsset(const std::string& name, RessStorgeType storeType, bool isSync,
                                            Instanced done, Failed failed) {
  const std::string path = ResourceMgr::GetRessTypePath(RessType::RT_UIView, name);
  const Ptr<PrefabLoaderManager>& prefabs = PrefabLoaderManager::Instance();
  if (isSync) {
    const Ptr<InstanceObject> instance = prefabs->CreateInstance(path, storeType);
    return instance ? (this->*done)(instance, name) : (this->*failed)(name);
  }
  const auto onDone = [this, done, name](const Ptr<InstanceObject>& instance, const Ptr<Object>&) {
    (this->*done)(instance, name);
  };
  const auto onFailed = [this, failed, name](const std::string&, const Ptr<Object>&) { (this->*failed)(name); };
  prefabs->CreateInstanceAsync(path, weakly(this, onDone), storeType, nullptr, weakly(this, onFailed),
                               JobPriority::UI_Normal);
}

void BrelmWindowMgr::CreateUIWindowCallback(const Ptr<InstanceObject>& instance, const std::string& name) {
  // The window was closed during its load, or an earlier load has already served the request.
  if (!m_loadingTempData.contains(name)) {
    instance->Recycle();
    return InitializeInstanceFailCallback(name);
  }
  // The request stands until the window is known: its script may close or open it again while it is created.
  const Ptr<Transform> parent = m_loadingTempData.at(name).parentRoot;
  const Ptr<SceneObject> gb = instance->m_GameObject;
  instance->SetGoParent(parent ? parent : m_windowRootTrans);
  Ptr<BrWindow> window;
  // CreateBaseUIView throws for a class that is no view, and the cast gives nothing for a view
  // that is no window. Either way `window` stays empty and the cleanup below runs.
  guard([&] {
    window = as<BrWindow>(CreateBaseUIView(gb, make<BrelmViewData>(name, /*isWinParent=*/true, /*initShow=*/true)));
    if (!window) throw InvalidCast(concat("the class ", name, " is no window"));
  });
  if (!window || !m_loadingTempData.contains(name)) {
    if (window) window->Release();
    ResourceMgr::DestoryUIResource(gb);
    return InitializeInstanceFailCallback(name);
  }
  // The window enters the map before it is shown, so that code run by ShowWindow can find it by
  // name. The request is taken only now and is thus the latest, even if it was replaced during
  // creation.
  window->InitBrWindow();
  m_windowDic[name] = window;
  SetWindowstatusHandle(window, takeRequests(m_loadingTempData, name));
}

// Also the end of a load whose request was withdrawn, not only of a failed one. The scripts noted
// the window as opened when it was asked for, and that note has to go.
void BrelmWindowMgr::InitializeInstanceFailCallback(const std::string& name) {
  m_loadingTempData.remove(name);
  // Closed and opened again during its load, it was sent for twice, and the first has opened it.
  if (const Ptr<BrWindow> window = GetWindow(name); window && window->m_open()) return;
  CSCallLua::UIManager_RemoveOpenedOldUI(static_cast<int>(ConfigOf(name).layerType), name);
}

// Serves both fresh windows and loaded ones that are opened again. The latter may still be waiting
// for destruction, so they leave that list before they are shown.
void BrelmWindowMgr::SetWindowstatusHandle(const Ptr<BrWindow>& window, const LoadingUIViewTempData& request) {
  window->curDepth = request.depth;
  RemoveWindowFromDestoryList(window);
  if (!preCheckCameraWindowList.contains(window)) preCheckCameraWindowList.add(window);
  window->ShowWindow(request.state, request.parameters);
  // ShowWindow runs the window's own code, which may close or destroy it. Such a window must not
  // pause the others.
  if (window && window->IsFullScreen() && !window->isClosing) PauseCoveredWindows();
  // While a pause runs, the window just stays in the list and the question about the camera is put
  // off.
  if (pauseWindowTimerSeq == 0) DealPreCheckCameraWindows();
}

BrelmWindowMgr::View BrelmWindowMgr::CreateBaseUIView(const Ptr<SceneObject>& gb, const Ptr<BrelmViewData>& viewData) {
  if (!gb) return nullptr;
  const TypeInfo* type = TypeRegistry::find(viewData->viewName);
  if (!type)
    type = viewData->isWinParent ? TypeRegistry::find<LuaWindowAdapter>() : TypeRegistry::find<LuaViewAdapter>();
  // Checked before the component is added, so a wrong class leaves the object as it was. Callers
  // need a guard against the throw.
  if (!type->isA(*TypeRegistry::find<BaseUIViewComponent>()))
    throw InvalidCast(concat("the class ", viewData->viewName, " is no view"));
  const View view = as<BaseUIViewComponent>(BrelmTools::GetOrAddComponent(gb, *type));
  BrelmUILayerMgr::ApplyUIViewLayer(gb);
  view->CreateLogic(viewData);
  return view;
}

// ---- Views of windows

void BrelmWindowMgr::SetViewOpenStatus(const std::string& viewName, const Ptr<Transform>& parentRoot,
                                       RessStorgeType storeType, const ViewCallback& callback, bool isSync,
                                       const Delegate<void()>& dropped) {
  List<LoadingViewTempData>& requests = m_loadingViewTempData[viewName];
  requests.add({parentRoot, callback, dropped});
  // The first request for a name starts the load and later ones wait for it, so their own
  // `storeType` and `isSync` play no part.
  if (requests.count() > 1) return;
  CreateInstantiateAsset(viewName, storeType == RessStorgeType::RST_Always ? storeType : RessStorgeType::RST_Use,
                         isSync, &BrelmWindowMgr::CreateUIViewCallback,
                         &BrelmWindowMgr::RemoveLoadingViewTempDataByName);
}

void BrelmWindowMgr::RemoveLoadingViewTempDataByName(const std::string& viewName) {
  for (const LoadingViewTempData& request : takeRequests(m_loadingViewTempData, viewName)) {
    if (request.dropped) request.dropped();
  }
}

// The load goes on, and an emptied list stays in the map. A new request then counts as the first
// and starts a second load; whichever ends first serves it, and the other finds no request and
// recycles its instance.
void BrelmWindowMgr::DropViewRequests(const std::string& viewName, const Ptr<Transform>& window) {
  if (auto* requests = m_loadingViewTempData.get(viewName))
    requests->removeIf([&](const LoadingViewTempData& request) {
      return request.parentRoot && request.parentRoot->isChildOf(window);
    });
}

void BrelmWindowMgr::CreateUIViewCallback(const Ptr<InstanceObject>& instance, const std::string& viewName) {
  LoadedInstances instances(instance);
  for (const LoadingViewTempData& request : takeRequests(m_loadingViewTempData, viewName)) {
    // Its window has gone meanwhile.
    const bool isOrphan = request.parentRoot.identity() && !request.parentRoot;
    // A parent that was given but has been destroyed still has an identity though it tests false;
    // one never given has none and means the window root. Skipping comes before Next(), so the
    // loaded instance is kept for the next taker.
    if (!request.callback || isOrphan) continue;
    const bool hasCome = guard([&] {
      const Ptr<InstanceObject> next = instances.Next();
      next->SetGoParent(request.parentRoot ? request.parentRoot : m_windowRootTrans);
      if (const Ptr<BrWindow> owner = BrelmUITools::GetWindow(request.parentRoot))
        BrelmUILayerMgr::Instance()->SetChildViewDepth(next->m_GameObject, owner->m_windowName);
      request.callback(CreateBaseUIView(next->m_GameObject,
                                        make<BrelmViewData>(viewName, /*isWinParent=*/false, /*initShow=*/false)));
    });
    // A throw from any step above, the callback included, ends only this request; the loop goes on
    // with the others.
    if (!hasCome && request.dropped) request.dropped();
  }
}

// ---- Views of scripts

void BrelmWindowMgr::LoadUIView(const std::string& viewName, const Ptr<Transform>& parent,
                                const ObjectCallback& callback, bool isSync) {
  // This way bypasses the waiting list: it gets an instance of its own even while the same view is
  // loading for others.
  if (isSync) {
    const Ptr<InstanceObject> instance =
        ResourceMgr::CreateInstance(RessType::RT_UIView, viewName, RessStorgeType::RST_Never, parent);
    if (!instance) return;
    InitUIView(instance->m_GameObject);
    if (callback) callback(instance->m_GameObject);
    return;
  }
  List<LuaLoadingUIViewTempData>& requests = m_luaLoadingUIViewTempData[viewName];
  requests.add({parent, callback});
  if (requests.count() > 1) return;
  CreateInstantiateAsset(viewName, RessStorgeType::RST_Never, false, &BrelmWindowMgr::LoadUIViewInitializeCallback,
                         &BrelmWindowMgr::LoadUIViewFailCallback);
}

void BrelmWindowMgr::LoadUIViewInitializeCallback(const Ptr<InstanceObject>& instance, const std::string& viewName) {
  LoadedInstances instances(instance);
  for (const LuaLoadingUIViewTempData& request : takeRequests(m_luaLoadingUIViewTempData, viewName)) {
    // A missing parent is skipped just like a destroyed one; there is no falling back to the
    // window root as for the views of windows.
    if (!request.parentRoot) continue;
    guard([&] {
      const Ptr<InstanceObject> next = instances.Next();
      next->SetGoParent(request.parentRoot);
      InitUIView(next->m_GameObject);
      if (request.callback) request.callback(next->m_GameObject);
    });
  }
}

void BrelmWindowMgr::InitUIView(const Ptr<SceneObject>& gb) {
  if (!gb) return;
  BaseUIViewComponent::SetPosRotationAndScale(gb->transform(), 0, 0, 0, 0, 0, 0, 1);
  BrelmUILayerMgr::ApplyUIViewLayer(gb);
}

// ---- Questions

Ptr<BrWindow> BrelmWindowMgr::GetWindow(const std::string& name) const { return m_windowDic.valueOr(name, nullptr); }

// The list is a copy, so a caller may close windows while going through it. Entries whose window
// is destroyed are left out.
List<Ptr<BrWindow>> BrelmWindowMgr::GetAllWindow() const {
  List<Ptr<BrWindow>> windows;
  for (const auto& [name, window] : m_windowDic) {
    if (window) windows.add(window);
  }
  return windows;
}

Ptr<ScriptTable> BrelmWindowMgr::GetWindowLua(const std::string& name) const {
  const Ptr<LuaWindowAdapter> window = as<LuaWindowAdapter>(GetWindow(name));
  return window ? window->m_scriptEnv() : nullptr;
}

Ptr<ScriptTable> BrelmWindowMgr::GetViewLua(const std::string& windowName, const std::string& viewName) const {
  const Ptr<BrWindow> window = GetWindow(windowName);
  return window ? window->GetViewLua(viewName) : nullptr;
}

bool BrelmWindowMgr::CheckWindowOpen(const std::string& name) const {
  // -1 means that the scripts have no answer, and only then does the loaded window decide. With 0
  // it counts as closed, whatever its own state.
  if (const int told = CSCallLua::UIManager_GetUIIsOpen(name); told != -1) return told == 1;
  const Ptr<BrWindow> window = GetWindow(name);
  return window && window->m_open();
}

int BrelmWindowMgr::GetShowWindowNum() const {
  const auto counts = [](const Ptr<BrWindow>& window) {
    return window->m_open() && !CheckIsHintUIWin(window->m_windowName);
  };
  return static_cast<int>(std::ranges::count_if(GetAllWindow(), counts));
}

bool BrelmWindowMgr::WindowCanDestroy(const std::string& name) const {
  const Ptr<ResWindowConfig> row = m_winConfgDic.valueOr(name, nullptr);
  // Only this one bit of the options matters, and a window without a row in the table may be
  // destroyed.
  return !row || !(row->viewOption & static_cast<int>(BrelmViewOption::RessType_Always));
}

// ---- Other

void BrelmWindowMgr::AddTopBarWindow(const std::string& name) {
  const Ptr<BrWindow> window = GetWindow(name);
  // One entry per name, so that GetTopBarWinCount counts windows and not calls.
  if (window && window->m_open() && !m_topBarWinList.contains(name)) m_topBarWinList.add(name);
}

// The two numbers must agree, as nothing here derives one from the other. Going from 100 to 130
// takes a `change` of 30: `curDepth` becomes 130, and a panel at 105 moves to 135.
void BrelmWindowMgr::ResetUIPanelDepth(const std::string& windowName, int newDepth, int change) {
  const Ptr<BrWindow> window = GetWindow(windowName);
  if (!window) return;
  window->curDepth = newDepth;
  BrelmUITools::ResetUIPanelDepth(window->m_winParentTrans, change);
  BrelmUILayerMgr::Instance()->ChangeLayerDepth(windowName, newDepth);
}

void BrelmWindowMgr::ReloadLuaWindowScript(const std::string& name) {
  const Ptr<BrWindow> window = GetWindow(name);
  if (!window || !Constants::GameStart_Instance().ReloadLuaWindow()) return;
  // Numbers the requests so that only the latest acts. After two calls that got 1 and 2, both
  // waits end once the window is hidden, but the first finds 2 in the field and returns.
  const int request = ++window->mReloadLuaWindowTimeID;
  const auto reload = [this, window, request, name](int) {
    // Read through raw() because the window may have been destroyed by now. The script is reloaded
    // even then; only the release needs a living window.
    if (window.raw()->mReloadLuaWindowTimeID != request) return;
    if (window) ReleaseWindow(window);
    CLuaSystemManager::Instance()->ReloadLuaWindow(name);
  };
  TimerSys::Instance()->AddWaitUntilEvent(weakly(this, reload),
                                          [window] { return !window || !window->object()->isActive(); });
}

}  // namespace brelm

/*
 * Keeps the record of the windows on screen: the order in which they came, the depth added to
 * their panels, and which of them a full-screen window covers. ApplyWindowLayer enters a window
 * and RecyleWindowLayer takes it out, and both keep three lists in step: those in use, those not
 * covered, and those that the latest showing covered. The lists share the same CLayerData objects,
 * so a change made through one is seen through the others. Entries are found by window name, and
 * the questions about covering and the top only read the lists, partly by asking BrelmWindowMgr
 * for the window itself.
 */
#include "ui/BrelmUILayerMgr.h"

#include "core/tools/BrelmTools/Scene.h"
#include "engine/render/Camera.h"
#include "lua/calls/WindowCalls.h"
#include "ui/BrelmUITools.h"
#include "ui/BrelmWindowMgr.h"
#include "ui/windows/BrWindow.h"
#include "ui/windows/BrelmUIAttr.h"
#include "ui/windows/BrelmViewData.h"

namespace brelm {
namespace {

constexpr const char* kNeverOnTop[] = {BrelmWindowName::HintUIWindow, "RideHorseWindow", "MainCityNavWindow"};
constexpr const char* kMainScreens[] = {"MainCityUIWindow", "SLGSceneUIView"};
/// Running indexes begin above this.
constexpr int kStaticIndexes = 10;

// A char pointer is compared with a std::string here, so the text decides and not the address.
bool isAmongNames(std::span<const char* const> names, const std::string& name) {
  return std::ranges::find(names, name) != names.end();
}

Ptr<BrWindow> windowOfLayer(const Ptr<CLayerData>& layer) {
  return BrelmWindowMgr::Instance()->GetWindow(layer->m_windowName);
}

Ptr<CLayerData> findLayer(const BrelmUILayerMgr::Layers& layers, const std::string& name) {
  const auto found = std::ranges::find_if(layers, [&](const auto& layer) { return layer->m_windowName == name; });
  return found == layers.end() ? nullptr : *found;
}

}  // namespace

void CLayerData::Add3DViewCamera(const Ptr<Camera>& camera) {
  // The camera's object is kept rather than the camera, since SetCameraActive switches whole
  // objects. The test keeps one that is added twice from being listed twice.
  if (camera && !m_3DViewCameraList.contains(camera->object())) m_3DViewCameraList.add(camera->object());
}

void CLayerData::SetCameraActive(bool active) {
  isVisible = active;
  for (const Ptr<SceneObject>& camera : walk(m_3DViewCameraList)) BrelmTools::SetActive(camera, active);
}

// ---- Coming and going

int BrelmUILayerMgr::NextIndex() const {
  int index = kStaticIndexes;
  for (const Ptr<CLayerData>& layer : m_useWindowLayerLs) {
    // Static entries are left out so that their numbers cannot push the running ones up. With
    // running indexes 11 and 14 and a static 500 in use the next is 15; with no running one it is
    // 11.
    if (layer->m_staticLayer == -1) index = std::max(index, layer->m_index);
  }
  return index + 1;
}

void BrelmUILayerMgr::ApplyWindowLayer(const Ptr<BrWindow>& window) {
  Ptr<CLayerData> layer = GetLayerData(window->m_windowName);
  // An entry in use is taken out and filled anew, so a window that is shown again moves to the end
  // of the order. It has to leave the list before NextIndex runs, or its own old index would
  // count.
  if (!m_useWindowLayerLs.remove(layer)) layer = make<CLayerData>();
  m_visibleWindowLayerLs.remove(layer);
  layer->m_windowName = window->m_windowName;
  layer->m_staticLayer = window->m_viewData->staticLayer;
  layer->m_index = layer->m_staticLayer == -1 ? NextIndex() : layer->m_staticLayer;
  layer->depth = window->curDepth;
  layer->isFullScreen = window->IsFullScreen();
  layer->m_layerType = window->uiAttrs ? window->uiAttrs->layerType : BrelmUILayerType::NormalLayer;
  BrelmUITools::ResetUIPanelDepth(window->m_winParentTrans, layer->depth);
  m_useWindowLayerLs.add(layer);

  // A full-screen window moves the whole visible list into the just-covered one before it is
  // added, so it is not among those it covers. Any other window covers nothing and leaves the
  // just-covered list empty.
  m_justInvisivleWindowLayerLs = window->IsFullScreen() ? std::exchange(m_visibleWindowLayerLs, {}) : Layers();
  m_visibleWindowLayerLs.add(layer);
  ApplyUIViewLayer(window->object());
}

void BrelmUILayerMgr::ApplyUIViewLayer(const Ptr<SceneObject>& gb) {
  if (!gb) return;
  OrderedSet<Ptr<SceneObject>> marked;
  for (const auto& mark : gb->componentsInChildren<DisableUILayerApply>(true)) marked.add(mark->object());
  BrelmTools::SetLayerExclude(gb, UILayer, marked);
}

void BrelmUILayerMgr::RecyleWindowLayer(const Ptr<BrWindow>& window, const std::string& name) {
  const Ptr<CLayerData> layer = GetLayerData(name);
  const Ptr<BrelmWindowMgr> windows = BrelmWindowMgr::InstanceIfExists();
  const Ptr<BrWindow> successor = windows ? windows->GetWindow(name) : nullptr;
  // When another window of the same name has already taken over, the entry is its own and must
  // stay.
  if (!layer || (successor && successor != window)) return;
  // GetCoveredBy has to run while the entry is still in m_useWindowLayerLs, because it looks
  // itself up there and would otherwise find nothing to uncover.
  if (window.raw() && layer->isFullScreen) {
    m_visibleWindowLayerLs = GetCoveredBy(name);
  } else {
    m_visibleWindowLayerLs.remove(layer);
  }
  // One that stays loaded gets its depth anew with the next showing.
  if (window) BrelmUITools::ResetUIPanelDepth(window->m_winParentTrans, -layer->depth);
  m_useWindowLayerLs.remove(layer);
  m_justInvisivleWindowLayerLs.remove(layer);
  // It may have been asked for anew since it was destroyed.
  if (!windows || !windows->IsLoading(name))
    CSCallLua::UIManager_RemoveOpenedOldUI(static_cast<int>(layer->m_layerType), name);
}

// ---- One window

Ptr<CLayerData> BrelmUILayerMgr::GetLayerData(const std::string& name) const {
  return findLayer(m_useWindowLayerLs, name);
}

void BrelmUILayerMgr::ChangeLayerDepth(const std::string& name, int depth) {
  if (const Ptr<CLayerData> layer = GetLayerData(name)) layer->depth = depth;
}

void BrelmUILayerMgr::SetChildViewDepth(const Ptr<SceneObject>& viewObject, const std::string& windowName) {
  const Ptr<CLayerData> layer = GetLayerData(windowName);
  if (!layer || !viewObject) return;
  if (const Ptr<BrelmUIAttr> settings = viewObject->component<BrelmUIAttr>()) {
    settings->CacheUIPanelDepth();
    settings->SetPanelDepth(layer->depth);
  } else {
    // Without a BrelmUIAttr the depth is added to what the panels have now, so each call adds
    // again: with a window depth of 2000 a panel at 5 goes to 2005, and to 4005 after a second
    // call.
    BrelmUITools::ResetUIPanelDepth(viewObject->transform(), layer->depth);
  }
}

void BrelmUILayerMgr::ApplyViewLayer(const std::string& windowName, const Ptr<Transform>& view) {
  if (view) SetChildViewDepth(view->object(), windowName);
}

void BrelmUILayerMgr::Add3DViewCamera(const Ptr<BrWindow>& window, const Ptr<Camera>& camera) {
  if (const Ptr<CLayerData> layer = window ? GetLayerData(window->m_windowName) : nullptr)
    layer->Add3DViewCamera(camera);
}

float BrelmUILayerMgr::GetCameraDepthByWindow(const Ptr<BrWindow>& window, bool) const {
  return window ? GetCameraDepthByWindowName(window->m_windowName) : -1;
}

float BrelmUILayerMgr::GetCameraDepthByWindowName(const std::string& name, bool) const {
  const Ptr<CLayerData> layer = GetLayerData(name);
  return layer ? static_cast<float>(layer->depth) : -1;
}

int BrelmUILayerMgr::GetWindowUILayerType(const std::string& name) const {
  // A negative answer means that the scripts name no type; zero is a valid one.
  if (const int told = CSCallLua::UIManager_GetUILayerType(name); told >= 0) return told;
  const Ptr<CLayerData> layer = GetLayerData(name);
  return static_cast<int>(layer ? layer->m_layerType : BrelmUILayerType::NormalLayer);
}

// ---- Covering

bool BrelmUILayerMgr::IsVisible(const std::string& name) const { return bool(findLayer(m_visibleWindowLayerLs, name)); }

bool BrelmUILayerMgr::WindowIsJustInvisible(const std::string& name) const {
  return bool(findLayer(m_justInvisivleWindowLayerLs, name));
}

Ptr<CLayerData> BrelmUILayerMgr::GetTopFullScreenWindow() const {
  return m_visibleWindowLayerLs.empty() ? nullptr : m_visibleWindowLayerLs[0];
}

BrelmUILayerMgr::Layers BrelmUILayerMgr::GetUnderFullWindowCameras(const Ptr<BrWindow>& window) const {
  return window ? GetCoveredBy(window->m_windowName) : Layers();
}

BrelmUILayerMgr::Layers BrelmUILayerMgr::GetCoveredBy(const std::string& name) const {
  const Ptr<CLayerData> own = GetLayerData(name);
  Layers covered;
  // Goes from the latest entry back to the first. With A full-screen at depth 0, B at 1000 and C
  // full-screen at 2000, shown in that order, C covers B and then A, where the walk ends.
  for (int i = m_useWindowLayerLs.count(); own && own->isFullScreen && i-- > 0;) {
    const Ptr<CLayerData>& layer = m_useWindowLayerLs[i];
    const Ptr<BrWindow> other = windowOfLayer(layer);
    // A window that is closing or has no settings is neither covered nor able to end the walk,
    // even if it is full-screen.
    if (layer == own || !other || !other->uiAttrs || other->isClosing) continue;
    if (layer->depth <= own->depth) covered.add(layer);
    if (other->IsFullScreen()) break;
  }
  return covered;
}

// ---- The top

std::pair<std::string, std::string> BrelmUILayerMgr::FindTopNames() const {
  Ptr<CLayerData> top, second;
  for (const Ptr<CLayerData>& layer : m_useWindowLayerLs) {
    // The second is the top that was replaced last, not the second greatest depth: depths 10, 30
    // and 20 in order of showing give 30 and 10. At equal depths the earlier window stays on top.
    if (!isAmongNames(kNeverOnTop, layer->m_windowName) && (!top || layer->depth > top->depth))
      second = std::exchange(top, layer);
  }
  return {top ? top->m_windowName : "", second ? second->m_windowName : ""};
}

Ptr<BrWindow> BrelmUILayerMgr::GetTopWindow() const {
  for (int i = m_useWindowLayerLs.count(); i-- > 0;) {
    const Ptr<BrWindow> window = windowOfLayer(m_useWindowLayerLs[i]);
    if (!window || !window->m_open() || !window->uiAttrs) continue;
    const bool isMainLayer = window->uiAttrs->layerType == BrelmUILayerType::MainLayer;
    // On the main layer only the names in kMainScreens count, full-screen or not; on the other
    // layers only being full-screen does.
    if (isMainLayer ? isAmongNames(kMainScreens, window->m_windowName) : window->IsFullScreen()) return window;
  }
  return nullptr;
}

bool BrelmUILayerMgr::CheckTopWindowIsMain() const { return CSCallLua::UIManager_CheckTopWindowIsMain(); }
std::string BrelmUILayerMgr::GetGuideTopWindowName() const { return CSCallLua::UIManager_GetGuideTopWindowName(); }

}  // namespace brelm

#include "ui/widgets/tabs/BrelmCommonTab.h"

#include "core/time/TimerSys.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/physics/BoxCollider.h"
#include "engine/ui/tweens/TweenPosition.h"
#include "engine/ui/widgets/UiPanel.h"
#include "engine/ui/widgets/UiWidget.h"
#include "lua/calls/WindowCalls.h"
#include "schema/tables/interface.h"
#include "tables/TableLoader.h"
#include "ui/BrelmUIManager.h"
#include "ui/BrelmUITools.h"
#include "ui/BrelmWindowMgr.h"
#include "ui/lists/pooled/BrelmScrollView.h"
#include "ui/widgets/tabs/TabBtnGroup.h"
#include "ui/windows/BrWindow.h"

namespace brelm {

namespace {

void markTabItem(const Ptr<Transform>& item, bool isChosen) {
  TabBtnGroup{item, BrelmUITools::GetTrans(item, "selected"), BrelmUITools::GetTrans(item, "unselected")}.Show(
      isChosen);
}

}  // namespace

// ---- Setting up

void BrelmCommonTab::Init(const std::string& parentWindow, const InitCallBack& initCb, const ActiveCallBack& activeCb,
                          const ClickCallBack& clickCb) {
  if (!m_hasInit) {
    m_panelTrans = BrelmUITools::GetTrans(transform(), "TabRoot");
    m_itemTrans = BrelmUITools::GetTrans(transform(), "TabItem");
    if (!m_panelTrans || !m_itemTrans)
      return Log::error("BrelmCommonTab trans name Error, root name must be 'TabRoot' and item name must be 'TabItem'");
    if (parentWindow.empty()) return;
    BrelmTools::SetActive(m_itemTrans, false);
    m_initCb = initCb;
    m_activeCb = activeCb;
    m_clickCb = clickCb;
    m_curSelectTabID = -1;
    m_parentWindowName = parentWindow;
  }
  SetTabsList();
  AddTabs();
  m_hasInit = true;
}

void BrelmCommonTab::Release() {
  m_commonTabsLs.clear();
  m_scrollView = nullptr;
  m_initCb = nullptr;
  m_activeCb = nullptr;
  m_clickCb = nullptr;
  m_panelTrans = m_itemTrans = nullptr;
  m_skipOpenFunctionCheck = m_hasInit = false;
}

bool BrelmCommonTab::IsOffered(const ResUICommonTab& row) const {
  if (row.ParentWindow != m_parentWindowName) return false;
  if (m_skipOpenFunctionCheck) return m_activeCb && m_activeCb(row.ID);
  return (row.funcID == 0 || CSCallLua::CheckFunctionOpenById(row.funcID)) && (!m_activeCb || m_activeCb(row.ID));
}

void BrelmCommonTab::SetTabsList() {
  m_commonTabsLs.clear();
  for (const auto& row : TableLoader::Instance()->GetTable<ResUICommonTabList>()) {
    const auto isSame = [&](const BrelmCommonTabData& tab) { return tab.m_res->ID == row->ID; };
    if (IsOffered(*row) && std::ranges::none_of(m_commonTabsLs, isSame)) m_commonTabsLs.add({row, nullptr});
  }
  m_commonTabsLs.sort([](const auto& a, const auto& b) { return a.m_res->sort < b.m_res->sort; });
}

void BrelmCommonTab::AddTabs() {
  if (m_commonTabsLs.empty()) return Log::error("No tab has init, Please check the tabData is right");
  if (!m_scrollView && !SetUpList()) return;
  for (BrelmCommonTabData& tab : m_commonTabsLs) tab.m_trans = nullptr;
  m_scrollView->RefreshScroll(m_commonTabsLs.count(), true, -1, false, true);
  SetSelectTween();
}

bool BrelmCommonTab::SetUpList() {
  const auto item = m_itemTrans->object()->component<UiWidget>();
  const auto panel = m_panelTrans->object()->component<UiPanel>();
  if (!item || !panel) {
    Log::error(item ? "panel root can not be without panel" : "item root can not be without widget");
    return false;
  }
  const Vector2 itemSize = item->localRect().size();
  panel->clip = UiPanel::Clip::Soft;
  // The template has the root where the first tab is to be.
  if (!m_panelHome) m_panelHome = m_panelTrans->localPosition().y;
  BrelmTools::SetLocalPositionY(m_panelTrans, *m_panelHome - (panel->baseRegion.w - itemSize.y) / 2);
  if (!item->object()->component<BoxCollider>()) item->object()->addComponent<BoxCollider>()->size = Vector3(itemSize);

  // After a release the list is still there; a second one would show its tabs over those of the first.
  m_scrollView = BrelmTools::GetOrAddComponent<BrelmScrollView>(m_panelTrans->object());
  if (!m_scrollView->mItemRootTrans()) {
    m_scrollView->HostInit(item->object(), weakly(this, &BrelmCommonTab::OnFillItem),
                           weakly(this, &BrelmCommonTab::OnClickItem), nullptr, ViewDirection::Vertical);
  }
  return true;
}

void BrelmCommonTab::SetSelectTween() {
  if (m_selectedTween) return;
  const Ptr<Transform> box = BrelmUITools::GetTrans(transform(), "selectBox");
  if (!box) throw InvalidOperation("BrelmCommonTab needs a node named 'selectBox'");
  BrelmUITools::SetActive(box, true);
  m_boxScale = box->localScale();
  m_selectedTween = BrelmTools::GetOrAddComponent<TweenPosition>(box->object());
  SelectBox::Tame(*m_selectedTween);
  if (m_selectedTween->duration == 1) m_selectedTween->duration = SelectBox::kDuration;
}

// ---- Items

void BrelmCommonTab::OnFillItem(const Ptr<Transform>& item, int index, int) {
  if (index >= m_commonTabsLs.count()) return;
  for (BrelmCommonTabData& tab : m_commonTabsLs) {
    if (tab.m_trans == item) tab.m_trans = nullptr;
  }
  m_commonTabsLs[index].m_trans = item;
  const BrelmCommonTabData tab = m_commonTabsLs[index];
  for (const char* label : {"selected/label", "unselected/label"})
    BaseUIViewComponent::SetLabel(BrelmUITools::GetTrans(item, label), tab.m_res->name);

  // The item may come from another tab, with that one's marks and box.
  if (m_curSelectTabID != -1) {
    const bool holdsBox = m_selectedTween && m_selectedTween->transform()->parent() == item;
    if (holdsBox) m_selectedTween->object()->setActive(false);
    ShowChoice(tab, true);
  }
  if (m_initCb) m_initCb(item, tab.m_res->ID);
}

void BrelmCommonTab::OnClickItem(const Ptr<Transform>&, int index, const Ptr<UIEventData>&) {
  if (index < m_commonTabsLs.count()) Select(m_commonTabsLs[index].m_res->ID, false, false);
}

// ---- Choosing

void BrelmCommonTab::Select(int tabID, bool isImmediately, bool moveToTop) {
  const BrelmCommonTabData* chosen = GetTabDataByID(tabID);
  if (!chosen || tabID == m_curSelectTabID) return;
  const Ptr<ResUICommonTab> row = chosen->m_res;
  if (moveToTop) {
    const int position = static_cast<int>(chosen - m_commonTabsLs.data());
    m_scrollView->ScrollCameraImmediately(m_itemTrans->object()->name(), position, false);
  }
  m_curSelectTabID = tabID;
  for (const BrelmCommonTabData& tab : walk(m_commonTabsLs)) {
    ShowChoice(tab, isImmediately);
    CloseContent(*tab.m_res);
  }
  OpenContent(row);
}

void BrelmCommonTab::ShowChoice(const BrelmCommonTabData& tab, bool isImmediately) {
  const bool isChosen = tab.m_res->ID == m_curSelectTabID;
  if (!isChosen || !m_selectedTween) return markTabItem(tab.m_trans, isChosen);

  const Ptr<SceneObject> box = m_selectedTween->object();
  m_selectedTween->setEnabled(false);
  box->setActive(false);
  if (!tab.m_trans) return;
  SelectBox::Aim(*m_selectedTween, tab.m_trans);
  // It may have been parked with an item.
  BrelmTools::SetLayerRecursive(box->transform(), tab.m_trans->object()->layer());
  box->transform()->setLocalScale(m_boxScale);
  box->setActive(true);
  if (isImmediately) {
    markTabItem(tab.m_trans, true);
    box->transform()->setLocalPosition({});
  } else {
    SelectBox::Slide(*m_selectedTween, [item = tab.m_trans] { markTabItem(item, true); });
  }
}

void BrelmCommonTab::CloseContent(const ResUICommonTab& row) const {
  const auto& windows = BrelmWindowMgr::Instance();
  if (m_clickCb) {
    if (windows->CheckWindowOpen(row.ChildWindow)) windows->SetWindowStatus(row.ChildWindow, false);
    BrelmUIManager::Instance()->CloseUI(row.ChildWindow, false);
  } else if (const auto window = windows->GetWindow(row.ParentWindow)) {
    window->CloseNewView(row.ChildWindow);
  }
}

void BrelmCommonTab::OpenContent(const Ptr<ResUICommonTab>& row) {
  if (m_clickCb) return m_clickCb(row->ID);
  const Ptr<BrWindow> window = BrelmWindowMgr::Instance()->GetWindow(row->ParentWindow);
  if (!window) return;
  // Of two choices in one frame only the last opens its view.
  TimerSys::Instance()->RemoveFrameEvtByLeftFrame(m_openSeq);
  const auto open = [window, row](int) {
    if (window) window->EnableNewView(row->ChildWindow);
  };
  m_openSeq = TimerSys::Instance()->AddFrameEvtByLeftFrame(open, 1);
}

void BrelmCommonTab::Refresh() {
  AddTabs();
  Select(m_curSelectTabID, true, false);
}

// ---- Questions

const BrelmCommonTabData* BrelmCommonTab::GetTabDataByID(int tabID) const {
  for (const BrelmCommonTabData& tab : m_commonTabsLs) {
    if (tab.m_res->ID == tabID) return &tab;
  }
  Log::error(m_commonTabsLs.empty()
                 ? "BrelmCommonTab has not be Init"
                 : concat("tabID ", tabID, " not found in UICommonTab which ParentWindow is ", m_parentWindowName));
  return nullptr;
}

int BrelmCommonTab::GetFirstTabID() const {
  constexpr int kNeverFirst = 99999;
  const bool hasFirst = !m_commonTabsLs.empty() && m_commonTabsLs[0].m_res->sort < kNeverFirst;
  const int first = hasFirst ? m_commonTabsLs[0].m_res->ID : 0;
  if (first == 0) Log::error("Tab has not Init. please check the function GetFirstTabID() launch in the right time");
  return first;
}

int BrelmCommonTab::GetTabIDByClickName(std::string_view name) {
  int32_t id = 0;
  if (!parseNumber(name, id)) throw FormatError(concat("\"", name, "\" is no number of a tab"));
  return id;
}

}  // namespace brelm

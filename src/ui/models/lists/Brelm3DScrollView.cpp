#include "ui/models/lists/Brelm3DScrollView.h"

#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/widgets/UiPanel.h"
#include "resources/ResourceMgr.h"
#include "ui/events/BrelmUIEventComponent.h"
#include "ui/models/lists/Brelm3DScrollViewCamera.h"
#include "ui/models/lists/Brelm3DScrollViewItems.h"
#include "ui/windows/BaseUIViewComponent.h"

namespace brelm {

Brelm3DScrollView::Brelm3DScrollView() = default;
Brelm3DScrollView::~Brelm3DScrollView() = default;

Ptr<Brelm3DScrollView> Brelm3DScrollView::Create(const Ptr<BaseUIViewComponent>& view, const std::string& rootName,
                                                 int itemNum, const Brelm3DScrollViewItemInitCallBack& initCB,
                                                 const Ptr<SceneObject>& itemGo, bool needScale, bool isCircle,
                                                 bool isReverse, ScrollViewShowType showType, ViewDirection dir,
                                                 Notice onDrag, Notice onDragStart, Notice onDragEnd,
                                                 Notice onRollStop) {
  const Ptr<Transform> area = view->GetTrans(rootName);
  if (!area || !itemGo) throw InvalidArgument(concat("The list ", rootName, " lacks its ", area ? "template" : "area"));
  const auto list = area->object()->addComponent<Brelm3DScrollView>();
  list->m_data = {rootName, itemNum, initCB, itemGo,      needScale, isCircle,  isReverse,
                  showType, dir,     onDrag, onDragStart, onDragEnd, onRollStop};
  list->Init(view, area);

  List<Ptr<Brelm3DScrollView>>& known = Shared().m_scrollViews[view->object()->name()];
  known.removeIf([](const Ptr<Brelm3DScrollView>& earlier) { return !earlier; });
  known.add(list);
  return list;
}

Ptr<Brelm3DScrollView> Brelm3DScrollView::CreateFromResource(
    const Ptr<BaseUIViewComponent>& view, const std::string& rootName, int itemNum,
    const Brelm3DScrollViewItemInitCallBack& initCB, const std::string& ressName, RessType ressType,
    RessStorgeType storeType, bool needScale, bool isCircle, bool isReverse, ScrollViewShowType showType,
    ViewDirection dir, Notice onDrag, Notice onDragStart, Notice onDragEnd, Notice onRollStop) {
  // It waits in the view, unseen, and ends with that if the list does not come about.
  const Ptr<SceneObject> itemGo = ResourceMgr::GetInstantiateAsset(ressType, ressName, storeType, view->transform());
  if (itemGo) itemGo->setActive(false);
  const auto list = Create(view, rootName, itemNum, initCB, itemGo, needScale, isCircle, isReverse, showType, dir,
                           onDrag, onDragStart, onDragEnd, onRollStop);
  list->m_ownsTemplate = true;
  return list;
}

void Brelm3DScrollView::SetActive(const std::string& viewName, bool active) {
  for (const Ptr<Brelm3DScrollView>& list : Shared().m_scrollViews.valueOr(viewName, {})) {
    if (list) list->object()->setActive(active);
  }
}

void Brelm3DScrollView::Init(const Ptr<BaseUIViewComponent>& view, const Ptr<Transform>& area) {
  if (!TakeArea(area)) return;
  InitLayer();
  InitCamera();
  m_items = make<Brelm3DScrollViewItems>(area, AreaSize(), m_data, m_mask);
  m_items->InitItems();
  const Ptr<UiPanel> panel = view->object()->componentInParents<UiPanel>(true);
  m_items->InitPanel(panel ? panel->depth : 0);
  m_currentUIEventComponent = BrelmUIEventComponent::Create(
      view, area, AreaSize(), weakly(this, &Brelm3DScrollView::OnDrag), weakly(this, &Brelm3DScrollView::OnDragStart),
      weakly(this, &Brelm3DScrollView::OnDragEnd));
  m_items->OnDrag({}, Brelm3DScrollViewItems::kFillNew);
}

void Brelm3DScrollView::Release() {
  if (m_items) m_items->Release();
  if (m_ownsTemplate) ResourceMgr::DestroyInstance(m_data.m_itemGo);
  m_data = {};
}

void Brelm3DScrollView::onFrame() {
  if (std::exchange(ReSetCameraViewPort, false) && m_3DScrollViewCamera) m_3DScrollViewCamera->InitCameraRect();
  if (m_items) m_items->Update();
}

// ---- The finger

bool Brelm3DScrollView::IsMeant(const Ptr<SceneObject>& touched) const {
  if (!object()->isActive() || !touched) return false;
  for (Ptr<Transform> node = touched->transform(); node; node = node->parent()) {
    if (node->object()->name() == m_rootTrans->object()->name()) return true;
  }
  return false;
}

void Brelm3DScrollView::OnDrag(const Ptr<SceneObject>& touched, const Vector2& delta) {
  if (!IsMeant(touched)) return;
  m_items->OnDrag(delta, Brelm3DScrollViewItems::kFillNew);
  if (m_data.m_OnDragCB) m_data.m_OnDragCB();
}

void Brelm3DScrollView::OnDragStart(const Ptr<SceneObject>& touched) {
  if (!IsMeant(touched)) return;
  m_isHeld = true;
  m_items->OnDragStart();
  if (m_data.m_OnDragStartCB) m_data.m_OnDragStartCB();
}

void Brelm3DScrollView::OnDragEnd(const Ptr<SceneObject>&) {
  // Its page may have been hidden under the finger.
  if (!std::exchange(m_isHeld, false)) return;
  m_items->OnDragEnd();
  if (m_data.m_OnDragEndCB) m_data.m_OnDragEndCB();
}

void Brelm3DScrollView::RefreshCallBack() {
  if (!m_currentUIEventComponent || !m_currentUIEventComponent->m_currentDragLister) return;
  BrelmUIEventListener& area = *m_currentUIEventComponent->m_currentDragLister;
  area.m_dragCB = weakly(this, &Brelm3DScrollView::OnDrag);
  area.m_dragStartCB = weakly(this, &Brelm3DScrollView::OnDragStart);
  area.m_dragEndCB = weakly(this, &Brelm3DScrollView::OnDragEnd);
}

// ---- The scripts

void Brelm3DScrollView::DragOne() { m_items->OnDrag(m_items->m_itemRect(), Brelm3DScrollViewItems::kFillNew); }
void Brelm3DScrollView::DragEnd() { m_items->DragToEnd(); }
bool Brelm3DScrollView::IsDragToEnd() const { return m_items->IsDragToEnd(); }
bool Brelm3DScrollView::CanDrag(Vector2 delta) const { return m_items->CanDrag(delta); }
void Brelm3DScrollView::SelectIndex(int position) { m_items->SelectIndex(position); }
void Brelm3DScrollView::SetCenter(int index) { m_items->SetCenter(index); }
int Brelm3DScrollView::GetIndex() const { return m_items->GetIndex(); }
int Brelm3DScrollView::GetBigIndex() const { return m_items->GetBigItemIndex(); }
void Brelm3DScrollView::SetItemNum(int count) { m_items->SetItemNum(count, Brelm3DScrollViewItems::kFillNothing); }

void Brelm3DScrollView::Refresh() {
  RefreshCallBack();
  m_items->Refresh();
}

void Brelm3DScrollView::RefreshFrom(int index) {
  RefreshCallBack();
  m_items->Refresh(index);
}

}  // namespace brelm

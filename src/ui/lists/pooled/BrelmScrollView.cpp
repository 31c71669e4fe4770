#include "ui/lists/pooled/BrelmScrollView.h"

#include "core/time/TimerSys.h"
#include "engine/base/Value.h"
#include "engine/physics/BoxCollider.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/widgets/UiPanel.h"
#include "lua/calls/BridgeCalls.h"
#include "ui/BrelmUITools.h"
#include "ui/lists/BrelmDynamicTweenParam.h"
#include "ui/lists/pooled/BrSVItem.h"
#include "ui/widgets/placement/BrWidgetUtil.h"

/// What the list shows; BrelmScrollViewMoves.cpp has how it moves.
namespace brelm {

// ---- Setting up

void BrelmScrollView::Init(const Ptr<SceneObject>& item, const Ptr<Object>& init, const Ptr<Object>& click,
                           const Ptr<Object>& select, ViewDirection direction) {
  m_defaultName = item->name();
  Init(direction);
  AddItem(item, init, click, select);
}

void BrelmScrollView::HostInit(const Ptr<SceneObject>& item, const InitItemCall& init, const OnClickItemCall& click,
                               const OnSelectItemCall& select, ViewDirection direction) {
  m_defaultName = item->name();
  Init(direction);
  HostAddItem(item, init, click, select);
}

void BrelmScrollView::Init(ViewDirection direction) {
  BrelmScrollViewBase::Init(direction);
  m_scrollGrid.Clear();
  m_scrollGrid.RePosition();
  // The grid is a part of this object, and must not hold it.
  m_scrollGrid.Init(
      m_useItemRoot, ViewSize(), direction,
      [this](const std::string& name, int index, bool reset, int group) {
        return GetUnUseItem(name, index, reset, group);
      },
      [this](const std::string& name, const Ptr<Transform>& item) { ReturnUseItem(name, item); });
}

void BrelmScrollView::AddItemBase(const Ptr<SceneObject>& item, const InitItemCall& init, const OnClickItemCall& click,
                                  const OnSelectItemCall& select) {
  BrelmScrollViewBase::AddItemBase(item, init, click, select);
  if (m_defaultName.empty()) m_defaultName = item->name();
  m_scrollGrid.AddItem(item->name(), PoolOf(item->name())->m_itemBox);
}

void BrelmScrollView::Keep(Delegate<void()>& callback, const Ptr<Object>& function) {
  if (function) callback = CSCallLua::CSCallLuaBridgeAction(function);
}

void BrelmScrollView::ReSetCameraContrainRect(int length, bool canDrag) {
  int& extent = IsVertical() ? m_scrollViewHeight : m_scrollViewWidth;
  const float growth = static_cast<float>(length - std::exchange(extent, length));
  mUIPanel->baseRegion = {0, 0, ViewSize().x, ViewSize().y};
  m_dragScrollViewCollider->size = Vector3(mUIPanel->viewSize());
  m_canDrag = canDrag;
  m_scrollGrid.ResetAreaSize(ViewSize());
  if (!m_IsCaluatePos) return;
  // The view grows to both sides, and the content begins at its edge.
  const Vector3 way = IsVertical() ? Vector3(0, growth / 2) : Vector3(-growth / 2, 0);
  m_cameraStartPos += way;
  m_useItemRoot->setLocalPosition(m_useItemRoot->localPosition() + way);
  m_isRefilled = true;
}

void BrelmScrollView::OnReset() {
  BrelmScrollViewBase::OnReset();
  OnRemoveTimer();
  m_targetPos = NAN;
  CameraMoveToCallback = nullptr;
}

void BrelmScrollView::Release() {
  BrelmScrollViewBase::Release();
  OnRemoveTimer();
  m_scrollGrid.Clear();
  m_scrollGrid.SetAllItemInitCallback(nullptr);
  m_twList.clear();
  m_onTweenerFinishCallback = m_onSlideOverCall = CameraMoveToCallback = CameraMoveToCallbackByDistance = nullptr;
}

// ---- Content

void BrelmScrollView::ClearUsedItems() {
  BrelmScrollViewBase::ClearUsedItems();
  m_scrollGrid.Clear();
}

void BrelmScrollView::Empty(bool reset) {
  m_selectIndex = -1;
  m_targetPos = NAN;
  reset ? Halt() : OnDisableSpringPosition();
  OnRemoveTimer();
  FinishTweens();
  ClearUsedItems();
  m_scrollGrid.RePosition();
  m_isRefilled = true;
  if (reset) m_resetCamera = true;
}

void BrelmScrollView::RefreshScroll(bool reset, bool) {
  if (m_useItemRoot) Empty(reset);
}

void BrelmScrollView::RefreshScroll(int count, bool reset, int selectIndex, bool toFirst, bool playTween) {
  if (!m_useItemRoot) return;
  Empty(reset);
  AddScrollItem(m_defaultName, count, toFirst, 0);
  m_itemCount = count;
  if (reset || !m_IsCaluatePos) FixInitOffset();
  m_selectIndex = selectIndex;
  m_toFirst = toFirst;

  if (playTween) {
    // The jump comes first, so that the tweens are those of the items that are seen.
    if (selectIndex > 0 && toFirst) onFrame();
    PlayOpenTween();
    onFrame();
  } else {
    InitTween();
    for (const STweenerItem& tween : m_twList) tween.Finish();
  }
}

void BrelmScrollView::AddScrollItem(const std::string& name, int count, bool, int group) {
  if (PoolOf(name)) m_scrollGrid.CreateItem(name, count, group, false);
}

Value BrelmScrollView::GetGroupItems(int group) const {
  const auto* items = m_scrollGrid.GetGroupItems(group);
  return items ? toValue(*items) : Value();
}

void BrelmScrollView::RunInitCallBackByName(const std::string& name, int index) {
  const auto pool = PoolOf(name);
  if (!pool) return Log::error("cannot found the item");
  // A parked item keeps its last name, so only those in use are looked at.
  if (const auto item = m_useItemRoot->find(concat(name, "_", index))) pool->RunInitCallBack(item);
}

void BrelmScrollView::FixInitOffset() {
  if (!HasItems()) return;
  const Rect view = mUIPanel->localRect();
  const Bounds content = BrWidgetUtil::ContentBounds(*transform(), *m_useItemRoot);
  const Vector3 shift(content.min().x - view.min().x, content.max().y - view.max().y);
  m_useItemRoot->setLocalPosition(m_useItemRoot->localPosition() - shift);
  m_cameraStartPos = m_useItemRoot->localPosition();
  if (m_needDragToNext) m_useItemsLength = m_scrollGrid.GetItemSize(m_defaultName) * static_cast<float>(m_itemCount);
  m_IsCaluatePos = true;
}

void BrelmScrollView::onFrame() {
  if (tweenTimerSeq > 0 || !m_useItemRoot) return;
  const bool resets = std::exchange(m_resetCamera, false);
  if (!m_IsCaluatePos) {
    FixInitOffset();
  } else if (resets) {
    m_useItemRoot->setLocalPosition(m_cameraStartPos);
  }
  if (std::exchange(m_isRefilled, false)) HoldInside();
  if (m_selectIndex != -1) ShowSelected();
  UpdateGrid();
  PlayTween();
}

void BrelmScrollView::ShowSelected() {
  const float target = -m_scrollGrid.GetCameraPosByNameAndIndex(m_defaultName, std::exchange(m_selectIndex, -1), false);
  if (m_toFirst && !std::isnan(target)) {
    SetRootPos(target);
  } else {
    m_targetPos = target;
  }
}

void BrelmScrollView::UpdateGrid() { m_scrollGrid.Update(Along(m_cameraStartPos.xy()) - RootPos()); }

// ---- The tweens of the opening

// The items may serve next where none plays them.
void BrelmScrollView::FinishTweens() {
  for (const STweenerItem& tween : std::exchange(m_twList, {})) tween.Reset(), tween.Finish();
}

bool BrelmScrollView::InitTween() {
  m_havePlayTween = false;
  for (const STweenerItem& tween : std::exchange(m_twList, {})) tween.Reset();
  if (!object()) return false;

  const auto timing = BrelmDynamicTweenParam::Find(*object(), Tween::Open);
  const bool isTimed = timing && !timing->paramList.empty();
  int place = 0;
  for (const auto& item : m_scrollGrid.PlacedItems()) {
    if (!item) continue;
    if (isTimed) STweenerItem::Rebase(*item);
    for (const auto& tween : item->object()->componentsInChildren<Tween>(true)) {
      if (!(tween->useType & Tween::Open)) continue;
      m_twList.emplace_back(tween);
      if (isTimed) timing->Apply(place, *tween);
    }
    ++place;
  }
  return true;
}

void BrelmScrollView::PlayTween() {
  if (std::exchange(m_havePlayTween, true)) return;
  float longest = 0;
  if (std::exchange(needPlayTween, false)) {
    for (const STweenerItem& item : walk(m_twList)) {
      if (!item.tweener || !item.tweener->object()->isActive()) continue;
      longest = std::max(longest, item.tweener->delay + item.tweener->duration);
      BrelmUITools::PlayUITween(item.tweener, nullptr, true, true);
    }
  }
  if (longest > 0) {
    OnRemoveTimer();
    m_canDrag = false;
    tweenTimerSeq =
        TimerSys::Instance()->AddTimerEventByLeftTime(weakly(this, &BrelmScrollView::OnTweensThrough), longest, true);
  } else if (m_onTweenerFinishCallback) {
    m_onTweenerFinishCallback();
  }
}

void BrelmScrollView::OnTweensThrough(int) {
  m_canDrag = true;
  tweenTimerSeq = 0;
  if (m_onTweenerFinishCallback) m_onTweenerFinishCallback();
}

void BrelmScrollView::OnRemoveTimer() {
  const int seq = std::exchange(tweenTimerSeq, 0);
  if (seq <= 0) return;
  m_canDrag = true;
  if (const auto& timers = TimerSys::InstanceIfExists()) timers->RemoveTimerEvt(seq);
}

}  // namespace brelm

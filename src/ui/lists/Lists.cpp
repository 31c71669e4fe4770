#include "ui/lists/Lists.h"

#include "engine/scene/ComponentClass.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/layout/UiGrid.h"
#include "engine/ui/layout/UiWrapContent.h"
#include "engine/ui/widgets/UiPanel.h"
#include "ui/events/UIEventData.h"
#include "ui/lists/BrelmDynamicTweenParam.h"
#include "ui/lists/BrelmHexagonGridView.h"
#include "ui/lists/BrelmScrollViewSpacer.h"
#include "ui/lists/BrelmTextScroll.h"
#include "ui/lists/UIOffsetCenterOnChild.h"
#include "ui/lists/UIScrollAnimationList.h"
#include "ui/lists/UIWrapContentEx.h"
#include "ui/lists/VariableScrollView.h"
#include "ui/lists/pooled/BrelmDragScrollView.h"
#include "ui/lists/pooled/BrelmNewChatScrollView.h"
#include "ui/lists/pooled/BrelmScrollView.h"

namespace brelm {

namespace {

/// One of several methods of a name, by its parameters.
template <class... A, class C>
auto taking(void (C::*method)(A...)) {
  return method;
}

void registerPooledLists() {
  using Base = BrelmScrollViewBase;
  registerComponent<Base>("BrelmScrollViewBase")
      .field("mUIPanel", &Base::mUIPanel)
      .property("mItemRootTrans", &Base::mItemRootTrans)
      .property("mDirection", &Base::mDirection)
      .property("CanDrag", &Base::CanDrag)
      .method("Init", &Base::Init)
      .method("AddItem", &Base::AddItem)
      .method("SetPressedItemCallback", &Base::SetPressedItemCallback)
      .method("GetFirstUsedItemIndex", &Base::GetFirstUsedItemIndex)
      .method("GetLastUsedItemIndex", &Base::GetLastUsedItemIndex)
      .method("SetDragEnable", &Base::SetDragEnable)
      .method("CaculateContrainRect", &Base::CaculateContrainRect)
      .method("CaculateDragOffset", &Base::CaculateDragOffset)
      .method("OnReset", &Base::OnReset);

  // Before the lists, which then fill what a glide has brought into view in the same frame.
  registerComponent<BrelmDragScrollView>("BrelmDragScrollView")
      .order(-1)
      .field("scrollView", &BrelmDragScrollView::scrollView)
      .field("scrollWheelFactor", &BrelmDragScrollView::scrollWheelFactor)
      .field("dragEffect", &BrelmDragScrollView::dragEffect)
      .field("smoothDragStart", &BrelmDragScrollView::smoothDragStart)
      .field("momentumAmount", &BrelmDragScrollView::momentumAmount);

  using Chat = BrelmNewChatScrollView;
  registerComponent<Chat, Base>("BrelmNewChatScrollView")
      .method("SetGetItemNameCallback", &Chat::SetGetItemNameCallback)
      .method("SetIsReverse", &Chat::SetIsReverse)
      .method("RefreshScroll", &Chat::RefreshScroll)
      .method("RefreshItemByIndex", &Chat::RefreshItemByIndex);
}

void registerGridList() {
  using View = BrelmScrollView;
  const Value none;
  auto view = registerComponent<View, BrelmScrollViewBase>("BrelmScrollView");
  view.field("ReSetCameraViewPort", &View::ReSetCameraViewPort)
      .field("m_resetCamera", &View::m_resetCamera)
      .method("Init", taking<ViewDirection>(&View::Init))
      .method("Init", &View::InitOfScripts, none, none, none, none, none, none, none, none, none, none)
      .method("HostInit", &View::InitOfScripts, none, none, none, none, none, none, none, none, none, none)
      .method("SetNeedUnUseHide", &View::SetNeedUnUseHide)
      .method("SetNeedSpring", &View::SetNeedSpring)
      .method("SetAllItemInitCallback", &View::SetAllItemInitCallback)
      .method("ReSetCameraContrainRect", &View::ReSetCameraContrainRect)
      .method("RefreshScroll", taking<bool, bool>(&View::RefreshScroll))
      .method("RefreshScroll", taking<int, bool, int, bool, bool>(&View::RefreshScroll))
      .method("AddScrollItem", &View::AddScrollItem)
      .method("GetGroupItems", &View::GetGroupItems)
      .method("RunInitCallBackByName", &View::RunInitCallBackByName)
      .method("PlayOpenTween", &View::PlayOpenTween)
      .method("SetTweenerFinishCallback", &View::SetTweenerFinishCallback);
  view.method("SetCanDrogOut", &View::SetCanDrogOut)
      .method("SetSlideOverCall", &View::SetSlideOverCall)
      .method("MoveTo", taking<const Ptr<Transform>&>(&View::MoveTo))
      .method("MoveTo", taking<const std::string&, int, bool>(&View::MoveTo))
      .method("ScrollCameraMoveTo", &View::ScrollCameraMoveTo)
      .method("ScrollCameraImmediately", &View::ScrollCameraImmediately)
      .method("GetScrollCameraTargetPosIsNan", &View::GetScrollCameraTargetPosIsNan)
      .method("SetCameraMoveToCallback", &View::SetCameraMoveToCallback)
      .method("SetCameraCallBackByDistance", &View::SetCameraCallBackByDistance)
      .method("SetDragToNextState", &View::SetDragToNextState)
      .method("DragCameraMoveToNext", &View::DragCameraMoveToNext)
      .method("MoveToPosition", &View::MoveToPosition)
      .method("SetLimitDragCameraTrue", &View::SetLimitDragCameraTrue);
}

void registerVariableList() {
  using View = VariableScrollView;
  using IndexCallback = Delegate<void(const Ptr<Transform>&, int)>;
  registerComponent<View>("VariableScrollView")
      .needs<UiScrollView>()
      .method("Init", &View::Init)
      .method("GetScrollView", &View::GetScrollView)
      .method("SetUITableColumns", &View::SetUITableColumns)
      .method("SetUITablePadding", &View::SetUITablePadding)
      .method("UITableConsiderChildren", &View::UITableConsiderChildren)
      .method("SetDisableDragIfFits", &View::SetDisableDragIfFits)
      .method("AddItemPrefab", &View::AddItemPrefab)
      .method("AddScrollItem", taking<const std::string&, int, int>(&View::AddScrollItem))
      .method("AddScrollItem", taking<const Ptr<Transform>&, const IndexCallback&, int>(&View::AddScrollItem))
      .method("RefreshAll", &View::RefreshAll)
      .method("VerticalRefreshAllMoveTo", &View::VerticalRefreshAllMoveTo)
      .method("UITableRePostion", &View::UITableRePostion)
      .method("PlayTween", &View::PlayTween)
      .function("ResetSize", &View::ResetSize);

  registerComponent<BrelmTextScroll>("BrelmTextScroll")
      .readOnly("m_scrollviewRoot", &BrelmTextScroll::m_scrollviewRoot)
      .method("Init", &BrelmTextScroll::Init)
      .method("RefreshPos", &BrelmTextScroll::RefreshPos)
      .function("InitScrollViewContent", &BrelmTextScroll::InitScrollViewContent);
}

void registerCentringLists() {
  using Carousel = UIScrollAnimationList;
  registerComponent<Carousel>("UIScrollAnimationList")
      .field("curveValue", &Carousel::curveValue)
      .field("scaleValue", &Carousel::scaleValue)
      .field("alphaValue", &Carousel::alphaValue)
      .field("offsetValue", &Carousel::offsetValue)
      .field("isLoop", &Carousel::isLoop)
      .field("loopCount", &Carousel::loopCount)
      .field("grid", &Carousel::grid)
      .field("mItem", &Carousel::mItem)
      .field("isUsedRote", &Carousel::isUsedRote);
  registerComponent<UIOffsetCenterOnChild, UiCenterOnChild>("UIOffsetCenterOnChild").order(10);
  registerComponent<UIWrapContentEx>("UIWrapContentEx")
      .needs<UiWrapContent>()
      .field("wrapContent", &UIWrapContentEx::wrapContent)
      .field("loopCnt", &UIWrapContentEx::loopCnt)
      .field("onScroll", &UIWrapContentEx::onScroll);

  using Hexagons = BrelmHexagonGridView;
  registerComponent<Hexagons>("BrelmHexagonGridView")
      .field("ZoomRange", &Hexagons::ZoomRange)
      .field("ContentOffset", &Hexagons::ContentOffset)
      .field("MouseScrollSpped", &Hexagons::MouseScrollSpped)
      .field("m_scrollRoot", &Hexagons::m_scrollRoot)
      .method("Init", &Hexagons::Init)
      .method("GetCoord", &Hexagons::GetCoord)
      .method("SetCanDrog", &Hexagons::SetCanDrog)
      .method("OnPress", &Hexagons::OnPress);
}

void registerListSettings() {
  using Timing = BrelmDynamicTweenParam;
  registerEnum<Timing::ParamUsage>("ParamUsage", {"Overwrite", "Add"});
  TypeBuilder<TweenParam>("TweenParam").field("duration", &TweenParam::duration).field("delay", &TweenParam::delay);
  registerComponent<Timing>("BrelmDynamicTweenParam")
      .field("useType", &Timing::useType)
      .field("paramUsage", &Timing::paramUsage)
      .field("paramList", &Timing::paramList)
      .method("GetParam", &Timing::GetParam);

  using Spacer = BrelmScrollViewSpacer;
  registerComponent<Spacer>("BrelmScrollViewSpacer")
      .field("leftSpacer", &Spacer::leftSpacer)
      .field("rightSpacer", &Spacer::rightSpacer)
      .field("topSpacer", &Spacer::topSpacer)
      .field("bottomSpacer", &Spacer::bottomSpacer)
      .field("itemSpacer", &Spacer::itemSpacer)
      .field("itemWidth", &Spacer::itemWidth)
      .field("itemHeight", &Spacer::itemHeight)
      .field("specialValue", &Spacer::specialValue);
}

}  // namespace

void registerLists() {
  registerEnum<ViewDirection>("ViewDirection", {"Horizontal", "Vertical"});
  registerPooledLists();
  registerGridList();
  registerVariableList();
  registerCentringLists();
  registerListSettings();
}

}  // namespace brelm

#include "engine/render/Camera.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Ui.h"
#include "engine/ui/controls/UiButton.h"
#include "engine/ui/controls/UiInputField.h"
#include "engine/ui/controls/UiSlider.h"
#include "engine/ui/controls/UiToggle.h"
#include "engine/ui/layout/UiCenterOnChild.h"
#include "engine/ui/layout/UiDragScrollView.h"
#include "engine/ui/layout/UiGrid.h"
#include "engine/ui/layout/UiScrollView.h"
#include "engine/ui/layout/UiTable.h"
#include "engine/ui/layout/UiWrapContent.h"
#include "engine/ui/text/UiLabel.h"
#include "engine/ui/touch/UiCamera.h"
#include "engine/ui/touch/UiTouchRouter.h"
#include "engine/ui/tweens/TweenAlpha.h"
#include "engine/ui/tweens/TweenColor.h"
#include "engine/ui/tweens/TweenPosition.h"
#include "engine/ui/tweens/TweenRotation.h"
#include "engine/ui/tweens/TweenScale.h"
#include "engine/ui/tweens/TweenSize.h"
#include "engine/ui/tweens/UiAnimatedAlpha.h"
#include "engine/ui/tweens/UiSpringPanel.h"
#include "engine/ui/tweens/UiSpringPosition.h"
#include "engine/ui/widgets/UiPanel.h"
#include "engine/ui/widgets/UiPicture.h"

namespace engine {
namespace {

template <class T>
TypeBuilder<T> registerTween(const std::string& name) {
  return registerComponent<T, Tween>(name).field("from", &T::from).field("to", &T::to);
}

void registerTweens() {
  registerEnum<Tween::Style>("TweenStyle", {"Once", "Loop", "PingPong"});
  registerEnum<Tween::Method>("TweenMethod", {"Linear", "EaseIn", "EaseOut", "EaseInOut", "BounceIn", "BounceOut"});
  registerComponent<Tween>("Tween")
      .field("style", &Tween::style)
      .field("method", &Tween::method)
      .field("curve", &Tween::curve)
      .field("duration", &Tween::duration)
      .field("delay", &Tween::delay)
      .field("ignoresTimeScale", &Tween::ignoresTimeScale)
      .field("useType", &Tween::useType)
      .field("playsAutomatically", &Tween::playsAutomatically)
      .field("group", &Tween::group)
      .method("play", &Tween::play, true)
      .method("reset", &Tween::reset);
  registerTween<TweenPosition>("TweenPosition");
  registerTween<TweenRotation>("TweenRotation").field("takesShortestTurn", &TweenRotation::takesShortestTurn);
  registerTween<TweenScale>("TweenScale");
  registerTween<TweenAlpha>("TweenAlpha");
  registerTween<TweenColor>("TweenColor");
  registerTween<TweenSize>("TweenSize");
}

template <class T>
TypeBuilder<T> registerSpring(const std::string& name) {
  return registerComponent<T>(name)
      .field("target", &T::target)
      .field("strength", &T::strength)
      .field("ignoresTimeScale", &T::ignoresTimeScale);
}

void registerControls() {
  registerEnum<UiProgressBar::Direction>("UiBarDirection",
                                         {"LeftToRight", "RightToLeft", "BottomToTop", "TopToBottom"});
  registerComponent<UiProgressBar>("UiProgressBar")
      .field("foreground", &UiProgressBar::foreground)
      .field("thumb", &UiProgressBar::thumb)
      .field("direction", &UiProgressBar::direction)
      .property("value", &UiProgressBar::value, &UiProgressBar::setValue);
  registerComponent<UiSlider, UiProgressBar>("UiSlider");
  registerComponent<UiButton>("UiButton")
      .field("scaleTarget", &UiButton::scaleTarget)
      .field("pressedScale", &UiButton::pressedScale)
      .field("duration", &UiButton::duration);
  registerComponent<UiToggle>("UiToggle")
      .field("group", &UiToggle::group)
      .field("canBeNone", &UiToggle::canBeNone)
      .field("mark", &UiToggle::mark)
      .property("value", &UiToggle::value, &UiToggle::setValue);
  registerComponent<UiInputField>("UiInputField")
      .field("label", &UiInputField::label)
      .field("caret", &UiInputField::caret)
      .field("defaultText", &UiInputField::defaultText)
      .field("characterLimit", &UiInputField::characterLimit)
      .field("isSecret", &UiInputField::isSecret)
      .property("value", &UiInputField::value, &UiInputField::setValue)
      .property("isSelected", &UiInputField::isSelected)
      .method("submit", &UiInputField::submit);
  registerComponent<UiAnimatedAlpha>("UiAnimatedAlpha").field("alpha", &UiAnimatedAlpha::alpha);
}

void registerScrolling() {
  registerEnum<UiScrollView::Movement>("UiMovement", {"Horizontal", "Vertical", "Unrestricted", "Custom"});
  registerEnum<UiScrollView::DragEffect>("UiDragEffect", {"None", "Momentum", "MomentumAndSpring"});
  registerComponent<UiScrollView>("UiScrollView")
      .needs<UiPanel>()
      .field("movement", &UiScrollView::movement)
      .field("customMovement", &UiScrollView::customMovement)
      .field("dragEffect", &UiScrollView::dragEffect)
      .field("momentumAmount", &UiScrollView::momentumAmount)
      .field("wheelFactor", &UiScrollView::wheelFactor)
      .field("keepsContentInside", &UiScrollView::keepsContentInside)
      .field("isFixedIfContentFits", &UiScrollView::isFixedIfContentFits)
      .field("ignoresFirstDrag", &UiScrollView::ignoresFirstDrag)
      .field("contentPivot", &UiScrollView::contentPivot)
      .method("reset", &UiScrollView::reset)
      .method("showPart", &UiScrollView::showPart)
      .method("contentChanged", &UiScrollView::contentChanged)
      .method("stopSpring", &UiScrollView::stopSpring);
  registerComponent<UiDragScrollView>("UiDragScrollView").field("scrollView", &UiDragScrollView::scrollView);
  // These two follow what the scroll view has done in the same frame.
  registerComponent<UiCenterOnChild>("UiCenterOnChild")
      .order(10)
      .field("scrollView", &UiCenterOnChild::scrollView)
      .field("centersWhenEnabled", &UiCenterOnChild::centersWhenEnabled)
      .field("springStrength", &UiCenterOnChild::springStrength)
      .field("offset", &UiCenterOnChild::offset)
      .method("recenter", &UiCenterOnChild::recenter, 0)
      .method("center", &UiCenterOnChild::center, 0);
  registerComponent<UiWrapContent>("UiWrapContent")
      .order(10)
      .field("itemSize", &UiWrapContent::itemSize)
      .method("reset", &UiWrapContent::reset);
}

void registerLayouts() {
  registerComponent<UiLayout>("UiLayout")
      .field("skipsInactive", &UiLayout::skipsInactive)
      .field("pivot", &UiLayout::pivot)
      .method("layOut", &UiLayout::layOut)
      .method("layOutLater", &UiLayout::layOutLater);
  registerEnum<UiGrid::Arrangement>("UiArrangement", {"Horizontal", "Vertical"});
  registerComponent<UiGrid, UiLayout>("UiGrid")
      .field("arrangement", &UiGrid::arrangement)
      .field("perLine", &UiGrid::perLine)
      .field("cellWidth", &UiGrid::cellWidth)
      .field("cellHeight", &UiGrid::cellHeight);
  registerComponent<UiTable, UiLayout>("UiTable")
      .field("columns", &UiTable::columns)
      .field("padding", &UiTable::padding)
      .field("alignment", &UiTable::alignment)
      .field("measuresChildren", &UiTable::measuresChildren);
}

void registerCamera() {
  registerEnum<UiCamera::Kind>("UiCameraKind", {"World", "Ui"});
  registerComponent<UiCamera>("UiCamera")
      .needs<Camera>()
      .field("kind", &UiCamera::kind)
      .field("receiverMask", &UiCamera::receiverMask)
      .field("hidesCursor", &UiCamera::hidesCursor);
}

}  // namespace

void registerUiControls() {
  registerTweens();
  registerSpring<UiSpringPosition>("UiSpringPosition").field("isInWorld", &UiSpringPosition::isInWorld);
  registerSpring<UiSpringPanel>("UiSpringPanel");
  registerControls();
  registerScrolling();
  registerLayouts();
  registerCamera();
  FrameLoop::add(FrameStep::Input, [] { UiTouchRouter::current().run(); });
}

}  // namespace engine

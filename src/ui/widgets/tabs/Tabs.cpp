#include "engine/scene/ComponentClass.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "ui/events/UIEventData.h"
#include "ui/widgets/Widgets.h"
#include "ui/widgets/tabs/BrelmBtnTab.h"
#include "ui/widgets/tabs/BrelmCommonDisorderComponent.h"
#include "ui/widgets/tabs/BrelmCommonDisorderTab.h"
#include "ui/widgets/tabs/BrelmCommonTab.h"
#include "ui/widgets/tabs/BrelmDropDown.h"
#include "ui/widgets/tabs/BrelmUIButton.h"

namespace brelm {

namespace {

template <class Way>
void registerTweenWay(const char* name) {
  TypeBuilder<Way>(name)
      .field("from", &Way::from)
      .field("to", &Way::to)
      .field("duration", &Way::duration)
      .field("delay", &Way::delay);
}

void registerFreeTabs() {
  registerTweenWay<TweenPositinData>("TweenPositinData");
  registerTweenWay<TweenAlphaData>("TweenAlphaData");
  TypeBuilder<BrelmCommonDisorderData>("BrelmCommonDisorderData")
      .field("position", &BrelmCommonDisorderData::position)
      .field("tweenPosition", &BrelmCommonDisorderData::tweenPosition)
      .field("tweenAlpha", &BrelmCommonDisorderData::tweenAlpha)
      .field("prefab", &BrelmCommonDisorderData::prefab);
  TypeBuilder<DisorderData>("DisorderData")
      .field("rootName", &DisorderData::rootName)
      .field("disorderData", &DisorderData::disorderData);
  registerComponent<BrelmCommonDisorderComponent>("BrelmCommonDisorderComponent")
      .field("disorderDataList", &BrelmCommonDisorderComponent::disorderDataList);
  registerComponent<BrelmCommonDisorderTab>("BrelmCommonDisorderTab")
      .method("Init", &BrelmCommonDisorderTab::Init)
      .method("PlayTween", &BrelmCommonDisorderTab::PlayTween)
      .method("Reset", &BrelmCommonDisorderTab::Reset);
}

}  // namespace

void registerTabs() {
  registerComponent<BrelmUIButton>("BrelmUIButton").field("m_needScale", &BrelmUIButton::m_needScale);
  registerComponent<BrelmBtnTab>("BrelmBtnTab")
      .method("InitBtnTab", &BrelmBtnTab::InitBtnTab)
      .method("SetCheckClickItem", &BrelmBtnTab::SetCheckClickItem)
      .method("SetSelORUnSel", &BrelmBtnTab::SetSelORUnSel)
      .method("RefreshView", &BrelmBtnTab::RefreshView)
      .method("Reset", &BrelmBtnTab::Reset);
  registerComponent<BrelmCommonTab>("BrelmCommonTab")
      .method("Init", &BrelmCommonTab::Init)
      .method("SkipCheckOpenFunction", &BrelmCommonTab::SkipCheckOpenFunction)
      .method("Select", &BrelmCommonTab::Select)
      .method("Refresh", &BrelmCommonTab::Refresh)
      .method("GetFirstTabID", &BrelmCommonTab::GetFirstTabID)
      .method("Release", &BrelmCommonTab::Release)
      .method("Clear", &BrelmCommonTab::Clear);
  registerComponent<BrelmDropDown>("BrelmDropDown")
      .method("InitDropDown", &BrelmDropDown::InitDropDown)
      .method("SetActiveButton", &BrelmDropDown::SetActiveButton)
      .method("SetActiveButtonNum", &BrelmDropDown::SetActiveButtonNum)
      .method("SelectDrop", &BrelmDropDown::SelectDrop)
      .method("ClickFirstButton", &BrelmDropDown::ClickFirstButton)
      .method("AddOneBtn", &BrelmDropDown::AddOneBtn)
      .method("RemoveOneBtn", &BrelmDropDown::RemoveOneBtn)
      .method("ReturnToTop", &BrelmDropDown::ReturnToTop)
      .method("Clear", &BrelmDropDown::Clear);
  registerFreeTabs();
}

}  // namespace brelm

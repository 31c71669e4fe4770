/*
 * Registers the components that place, size and order widgets, along with `UIBezier` and
 * `UIComponentFilter`. It is one of the groups that `registerWidgets` calls. Each string is the
 * name that templates and scripts use, so a member can be renamed in C++ as long as its string
 * stays the same, odd spelling included.
 */
#include "engine/scene/ComponentClass.h"
#include "engine/ui/widgets/UiRoot.h"
#include "engine/ui/widgets/UiWidget.h"
#include "ui/widgets/Widgets.h"
#include "ui/widgets/placement/BrelmAdaptPosition.h"
#include "ui/widgets/placement/SortingOrderComponent.h"
#include "ui/widgets/placement/UIBezier.h"
#include "ui/widgets/placement/UIComponentFilter.h"
#include "ui/widgets/placement/WidgetSizeFit.h"

namespace brelm {

void registerPlacement() {
  registerComponent<WidgetSizeFit>("WidgetSizeFit")
      .field("widgets", &WidgetSizeFit::widgets)
      .field("uiRoot", &WidgetSizeFit::uiRoot);
  registerComponent<SortingOrderComponent>("SortingOrderComponent").field("layer", &SortingOrderComponent::layer);

  // The names are matched by their place in the list, so a new enumerator needs its name at the
  // same position. The enum is known as `AdaptType` alone, without its class, so this name must
  // not be given to another one.
  registerEnum<BrelmAdaptPosition::AdaptType>(
      "AdaptType", {"Horizontal_left", "Vertical_top", "Horizontal_right", "Vertical_bottom"});
  // Only fields are offered, no method: `onFixedStep` reads them anew each time, so a change takes
  // effect with the next step without any call.
  registerComponent<BrelmAdaptPosition>("BrelmAdaptPosition")
      .field("m_nextToTheObject", &BrelmAdaptPosition::m_nextToTheObject)
      .field("m_adaptType", &BrelmAdaptPosition::m_adaptType)
      .field("m_offsetX", &BrelmAdaptPosition::m_offsetX)
      .field("m_offsetY", &BrelmAdaptPosition::m_offsetY);

  // Besides its fields, this one offers methods, so scripts can call it directly.
  registerComponent<UIBezier>("UIBezier")
      .field("_points", &UIBezier::_points)
      .field("_animationTime", &UIBezier::_animationTime)
      .field("alwaysPlay", &UIBezier::alwaysPlay)
      .field("m_root", &UIBezier::m_root)
      .field("effects", &UIBezier::effects)
      .method("PlayBezierAnimationWithPos", &UIBezier::PlayBezierAnimationWithPos)
      .method("PlayBezierAnimationNoPos", &UIBezier::PlayBezierAnimationNoPos)
      .method("ResetBezierPos", &UIBezier::ResetBezierPos)
      .method("TestPlay", &UIBezier::TestPlay);

  using Filter = UIComponentFilter;
  // Seven names in the order of the enumerators; inserting one in the middle would shift those
  // after it.
  registerEnum<Filter::BrelmUIExportNodeType>(
      "BrelmUIExportNodeType",
      {"NormalNode", "GroupNode", "ParentNode", "ScrollViewNode", "ScrollItemNode", "ItemNode", "VariableScrollNode"});
  // `Filter` is only a short form within this function. Outside it the component is known by the
  // full name in the string.
  registerComponent<Filter>("UIComponentFilter")
      .field("m_exportComponentList", &Filter::m_exportComponentList)
      .field("srollViewItemList", &Filter::srollViewItemList)
      .field("scrollViewItemClassName", &Filter::scrollViewItemClassName)
      .field("scrollViewItemClassPath", &Filter::scrollViewItemClassPath)
      .field("isExportLua", &Filter::isExportLua)
      .field("nodeType", &Filter::nodeType)
      .field("groupCount", &Filter::groupCount)
      .field("groupName", &Filter::groupName);
}

}  // namespace brelm

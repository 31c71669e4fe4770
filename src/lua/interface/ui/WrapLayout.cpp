/*
 * Gives scripts named functions for arranging interface nodes, which registerWrapLayout hands to
 * the builder. A function takes a node or a component, finds or adds what it needs there and sets
 * it; nothing is remembered here between calls. Lookups through componentOf pass over a missing
 * node, while functions that go straight to trans->object() need one that exists. The values
 * behind a function in the registration line up with its last parameters, so the two have to
 * change together.
 */
#include <cmath>

#include "core/tools/BrelmTools/Scene.h"
#include "engine/ui/layout/UiAnchor.h"
#include "engine/ui/layout/UiGrid.h"
#include "engine/ui/layout/UiScrollView.h"
#include "engine/ui/layout/UiWrapContent.h"
#include "engine/ui/widgets/UiPanel.h"
#include "engine/ui/widgets/UiRoot.h"
#include "lua/interface/Families.h"
#include "lua/interface/ui/ComponentOf.h"
#include "ui/lists/BrelmHexagonGridView.h"
#include "ui/lists/UIOffsetCenterOnChild.h"

/// Scroll views, panels, anchors, grids and plain transforms.
namespace brelm {

namespace {

namespace layout {

using Node = const Ptr<Transform>&;
using Notice = const UiScrollView::Notice&;

// ---- Scrolling

void SetScrollView(const Ptr<UiScrollView>& scrollView, bool bHorizontal) {
  if (scrollView)
    scrollView->movement = bHorizontal ? UiScrollView::Movement::Horizontal : UiScrollView::Movement::Vertical;
}

Ptr<UiScrollView> GetOrAddScrollView(Node trans, bool bHorizontal, Notice onDragStarted, Notice onDragFinished,
                                     Notice onStoppedMoving) {
  if (!trans) return nullptr;
  const auto view = BrelmTools::GetOrAddComponent<UiScrollView>(trans->object());
  SetScrollView(view, bHorizontal);
  // The notices are assigned even when empty, so a second call on the same node replaces the
  // earlier ones and clears those it leaves out.
  view->onDragStarted = onDragStarted;
  view->onDragFinished = onDragFinished;
  view->onStoppedMoving = onStoppedMoving;
  return view;
}

void SetScrollViewMovement(Node trans, int movement) {
  if (const auto view = componentOf<UiScrollView>(trans))
    view->movement = static_cast<UiScrollView::Movement>(movement);
}

void ResetScrollViewPosition(const Ptr<UiScrollView>& scrollView) {
  if (scrollView) scrollView->reset();
}

Ptr<UiWrapContent> GetOrAddWrapContent(Node trans, int itemSize,
                                       const decltype(UiWrapContent::onInitializeItem)& onInitializeItem,
                                       const decltype(UiWrapContent::onUpdateItem)& onUpdateItem) {
  if (!trans) return nullptr;
  const auto content = BrelmTools::GetOrAddComponent<UiWrapContent>(trans->object());
  content->itemSize = itemSize;
  // An empty callback leaves the one from an earlier call in place, so a repeated call can change
  // the item size alone.
  if (onInitializeItem) content->onInitializeItem = onInitializeItem;
  if (onUpdateItem) content->onUpdateItem = onUpdateItem;
  return content;
}

Ptr<UIOffsetCenterOnChild> GetOrAddCenterOnChild(Node trans, float x, float y, float z,
                                                 const Delegate<void(const Ptr<SceneObject>&)>& callback) {
  if (!trans) return nullptr;
  const auto centring = BrelmTools::GetOrAddComponent<UIOffsetCenterOnChild>(trans->object());
  centring->offset = {x, y, z};
  centring->onCenter = callback;
  return centring;
}

void SetCenterOnTarget(const Ptr<UIOffsetCenterOnChild>& centerOnChild, Node target, int offset) {
  // Needs a centring component that exists, such as the one GetOrAddCenterOnChild returned.
  centerOnChild->CenterOnTarget(target, offset);
}

// ---- Panels, anchors and grids

void TryToSetPanelClip(Node trans, const Vector4& clipRegion) {
  if (const auto panel = componentOf<UiPanel>(trans)) panel->baseRegion = clipRegion;
}

void SetUIPanelScreenRect(Node trans, int left, int top, int width, int height) {
  const Rect rect(static_cast<float>(left), static_cast<float>(top), static_cast<float>(width),
                  static_cast<float>(height));
  if (const auto panel = trans->object()->component<UiPanel>()) panel->setRect(rect);
}

void SetAnchor(Node trans, Node target) {
  if (const auto widget = componentOf<UiWidget>(trans)) widget->setAnchor(target);
}

void ResetAndUpdateAnchors(Node trans) {
  if (const auto widget = componentOf<UiWidget>(trans)) widget->updateAnchors();
}

void SetAnchorPoint(const Ptr<UiSideAnchor>& anchor, Node target, int absolute, float relative) {
  if (!anchor) return;
  anchor->target = target;
  anchor->absolute = absolute;
  anchor->relative = relative;
}

void ReAnchor(Node trans) {
  if (!trans) return;
  for (const auto& anchor : trans->object()->componentsInChildren<UiAnchor>()) anchor->update();
}

void SetGridCellSize(Node gridRoot, int cellWidth, int cellHeight) {
  const auto grid = gridRoot->object()->component<UiGrid>();
  if (!grid) return;
  grid->cellWidth = static_cast<float>(cellWidth);
  grid->cellHeight = static_cast<float>(cellHeight);
  // Laying out comes after both sizes, so the grid is arranged once and with the new pair.
  grid->layOut();
}

/// Answers with the three coordinates of the cell, which add up to 0.
Vector3 PlaceHexagon(Node trans, int index) {
  // The cell must hang two levels below the node with the BrelmHexagonGridView. GetCoord packs two
  // things together: x and y are the local position, z and w two of the cell's coordinates.
  const Vector4 cell = trans->parent()->parent()->object()->component<BrelmHexagonGridView>()->GetCoord(index);
  trans->setLocalPosition({cell.x, cell.y});
  // The third coordinate follows from the other two: z = 2 and w = -3 give (2, -3, 1).
  return {cell.z, cell.w, -cell.z - cell.w};
}

// ---- Transforms

template <void (Transform::*set)(const Vector3&)>
void Set(Node trans, float x, float y, float z) {
  // The setter is a template argument, so this one body yields a separate plain function for each
  // Transform setter registered below.
  if (trans) (*trans.*set)({x, y, z});
}

/// The directions are made to length 1 in space, but compared only in x and y.
float GetAngle(const Vector3& from, const Vector3& to) {
  // Tilt in z shortens the x and y parts and draws the angle towards 90 degrees: (3, 0, 4) becomes
  // (0.6, 0, 0.8), and against (1, 0, 0) the cosine is 0.6, about 53 degrees. Two equal directions
  // along z give 0 and so 90 degrees.
  const float cosine = Vector2::dot(from.normalized().xy(), to.normalized().xy());
  // Rounding can carry the cosine of equal directions just past 1, where acos gives NaN, hence the
  // clamp. The answer has no sign and lies between 0 and 180.
  return std::acos(std::clamp(cosine, -1.0f, 1.0f)) * kRadiansToDegrees;
}

}  // namespace layout

}  // namespace

void registerWrapLayout(WrapBuilder& wrapSys) {
  wrapSys.function("WidgetTools_GetOrAddUIScrollView", &layout::GetOrAddScrollView, nullptr, nullptr, nullptr)
      .function("SetScrollView", &layout::SetScrollView)
      .function("SetScrollViewMovement", &layout::SetScrollViewMovement)
      .function("ResetScrollViewPosition", &layout::ResetScrollViewPosition)
      .function("WidgetTools_GetOrAddUIWrapContent", &layout::GetOrAddWrapContent, nullptr, nullptr)
      .function("WidgetTools_GetOrAddUIOffsetCenterOnChild", &layout::GetOrAddCenterOnChild, 0.0f, 0.0f, 0.0f, nullptr)
      .function("WidgetTools_SetCenterOnTarget", &layout::SetCenterOnTarget, 0);

  constexpr int kCell = 200;
  wrapSys.function("WidgetTools_TryToSetPanelClip", &layout::TryToSetPanelClip)
      .function("SetUIPanelScreenRect", &layout::SetUIPanelScreenRect)
      .function("WidgetTools_SetAnchor", &layout::SetAnchor)
      .function("WidgetTools_ResetAndUpdateAnchors", &layout::ResetAndUpdateAnchors)
      .function("SetAnchorPoint", &layout::SetAnchorPoint)
      .function("ReAnchor", &layout::ReAnchor)
      .function("SetUIWidthAdaptationValue", &UiRoot::setSafeAreaOffset)
      .function("SetGridCellSize", &layout::SetGridCellSize, kCell, kCell)
      .function("HexagonGridView_SetPosition", &layout::PlaceHexagon);

  // The plus turns a lambda without captures into a plain function pointer. A missing node counts
  // as one without children, while child below needs a parent that exists.
  const auto childCount = +[](layout::Node trans) { return trans ? trans->childCount() : 0; };
  const auto child = +[](layout::Node parentTrans, int childIndex) { return parentTrans->child(childIndex); };
  // SetLocalRoation is a second script name for setLocalEulerAngles, so its three numbers are
  // angles and not parts of a quaternion.
  wrapSys.function("GetChildCount", childCount)
      .function("GetChild", child)
      .function("SetPosition", &layout::Set<&Transform::setPosition>)
      .function("SetLocalPosition", &layout::Set<&Transform::setLocalPosition>)
      .function("SetLocalScale", &layout::Set<&Transform::setLocalScale>)
      .function("SetLocalEulerAngles", &layout::Set<&Transform::setLocalEulerAngles>)
      .function("SetLocalRoation", &layout::Set<&Transform::setLocalEulerAngles>)
      .function("GetAngle", &layout::GetAngle);
}

}  // namespace brelm

/*
 * Works out what region each panel shows and turns its widgets into draws. A refresh of all panels
 * first settles anchors, then brings widgets to their panels, and then goes through the panels by
 * depth. Each one fills its widgets, joins neighbours of the same look into runs, finds a draw for
 * each run and passes the next free render queue on. The list of panels and the widgets without
 * one are shared through UiState.
 */
#include "engine/ui/widgets/UiPanel.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Log.h"
#include "engine/device/DeviceFacts.h"
#include "engine/render/shapes/Mesh.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/UiPlace.h"
#include "engine/ui/UiState.h"
#include "engine/ui/widgets/UiDrawCall.h"
#include "engine/ui/widgets/UiRoot.h"
#include "engine/ui/widgets/UiWidget.h"

namespace engine {
namespace {

constexpr int kFirstQueue = Shader::Transparent;

/// By depth, then by age.
constexpr auto kComesBefore = [](const auto* a, const auto* b) {
  return a->depth != b->depth ? a->depth < b->depth : a->creation() < b->creation();
};

template <class T>
void sortByDepth(std::vector<T*>& rects) {
  if (!std::is_sorted(rects.begin(), rects.end(), kComesBefore)) std::sort(rects.begin(), rects.end(), kComesBefore);
}

}  // namespace

// ---- The region

Vector4 UiPanel::region() const {
  if (isClipping()) {
    return {baseRegion.x + clipOffset.x, baseRegion.y + clipOffset.y, baseRegion.z, baseRegion.w};
  }
  const Ptr<UiRoot> root = this->root();
  if (!root) {
    const DeviceFacts& device = DeviceFacts::current();
    return {0, 0, static_cast<float>(device.screenWidth), static_cast<float>(device.screenHeight)};
  }
  // Two opposite corners of the root are carried into the panel's space. A root of 1280 x 720 has
  // them at (-640, -360) and (640, 360); a panel 100 to the right of it sees -740 to 540 across,
  // thus centre -100 and width 1280.
  const Vector3 corner(static_cast<float>(root->activeWidth()) / 2, static_cast<float>(root->activeHeight()) / 2, 0);
  const UiWay way(*root->transform(), transform().raw());
  const Vector3 low = way(-corner), high = way(corner);
  return {(low.x + high.x) / 2, (low.y + high.y) / 2, high.x - low.x, high.y - low.y};
}

Vector2 UiPanel::viewSize() const {
  const Vector4 region = this->region();
  return {region.z, region.w};
}

Rect UiPanel::localRect() const {
  const Vector4 region = this->region();
  return {region.x - region.z / 2, region.y - region.w / 2, region.z, region.w};
}

void UiPanel::setRect(const Rect& rect) {
  baseRegion.z = std::nearbyint(rect.width);
  baseRegion.w = std::nearbyint(rect.height);
  // Centre and offset of the region stay, and the object moves until the lower left corner fits.
  // With a width of 300 about 0 that corner is at -150, so a rectangle that begins at 20 puts the
  // object at 170.
  const Vector2 corner(baseRegion.x + clipOffset.x - baseRegion.z / 2, baseRegion.y + clipOffset.y - baseRegion.w / 2);
  const Vector3 place(rect.x - corner.x, rect.y - corner.y, transform()->localPosition().z);
  if (place != transform()->localPosition()) transform()->setLocalPosition(place);
}

bool UiPanel::contains(const Vector3& point) const {
  for (const UiRect* rect = this; rect; rect = rect->parentRect()) {
    // The flag must be checked before the cast, as the parents may be other kinds of UiRect.
    if (!rect->isPanel_ || !static_cast<const UiPanel*>(rect)->isClipping()) continue;
    const Vector4 region = static_cast<const UiPanel*>(rect)->region();
    const Vector3 local = rect->transform()->toLocalPoint(point);
    // Each region is tested in its own panel's space. A point right on the edge counts as inside.
    if (std::abs(local.x - region.x) > region.z / 2 || std::abs(local.y - region.y) > region.w / 2) return false;
  }
  return true;
}

std::optional<Bounds> UiPanel::clipBounds() const {
  std::optional<Bounds> clip;
  for (const UiRect* rect = this; rect; rect = rect->parentRect()) {
    if (!rect->isPanel_ || !static_cast<const UiPanel*>(rect)->isClipping()) continue;
    const auto corners = rect->worldCorners();
    // Starts at a corner and not at the origin, which would otherwise become part of the box.
    Bounds box(corners[0], Vector3());
    for (const Vector3& corner : corners) box.encapsulate(corner);
    if (clip) {
      const Vector3 low = Vector3::max(clip->min(), box.min());
      // Regions that do not meet leave a box without size, not one turned inside out: 0 to 10 and
      // 20 to 30 give 20 to 20.
      box = Bounds::fromCorners(low, Vector3::max(low, Vector3::min(clip->max(), box.max())));
    }
    clip = box;
  }
  return clip;
}

// ---- Drawing

/// Neighbours that become one draw, or an effect that draws itself.
struct UiPanel::Run {
  std::vector<UiWidget*> widgets;
  bool isEffect = false;
  // Taken over from the widgets; it asks for a new mesh even if the list of widgets is the same.
  bool isRebuilt = false;
  Ptr<UiDrawCall> draw;
};

void UiPanel::onEnable() {
  UiRect::onEnable();
  UiState::get().panels.push_back(this);
}

void UiPanel::onDisable() {
  UiRect::onDisable();
  std::erase(UiState::get().panels, this);
  // The widgets wait among the homeless, where the next gathering finds them a panel, be it one
  // further up or this one when it is enabled again.
  for (UiWidget* widget : widgets_) {
    widget->leavePanel();
    UiState::get().homeless.push_back(widget);
  }
  widgets_.clear();
  releaseDraws();
}

void UiPanel::releaseDraws() {
  // The list is emptied before the first draw is destroyed, so it never holds draws that are
  // already gone.
  for (const Ptr<UiDrawCall>& draw : std::exchange(drawCalls_, {})) {
    if (draw) destroyNow(draw->object());
  }
}

void UiPanel::refreshAll() {
  UiRoot::followScreen();
  UiState& state = UiState::get();
  uint64_t look = ++state.look;
  // Walks over a copy, so that anchors may be added or removed meanwhile.
  for (UiRect* rect : std::vector<UiRect*>(state.anchored)) {
    if (rect->follow == Follow::Always) rect->updateAnchors(look);
  }
  look = ++state.look;
  gatherWidgets(look);
  sortByDepth(state.panels);
  // One count runs through all panels, which puts the draws of a deeper one after all those before
  // it.
  int queue = kFirstQueue;
  // Filling a widget may run anything, also what ends a panel.
  const std::vector<Ptr<UiPanel>> panels(state.panels.begin(), state.panels.end());
  for (const Ptr<UiPanel>& panel : panels) {
    if (panel.raw()->isOn_) panel.raw()->refresh(look, queue);
  }
}

/// Brings every widget to the panel that it is below now.
void UiPanel::gatherWidgets(uint64_t look) {
  UiState& state = UiState::get();
  // Widgets that changed panel are released first, so that the pass below can place them in the
  // same call. Those with no panel above them stay homeless.
  for (UiPanel* panel : state.panels) {
    std::erase_if(panel->widgets_, [&](UiWidget* widget) {
      if (widget->standing(look).panel == panel) return false;
      widget->leavePanel();
      state.homeless.push_back(widget);
      return true;
    });
  }
  std::erase_if(state.homeless, [&](UiWidget* widget) {
    UiPanel* panel = widget->standing(look).panel;
    if (!panel) return false;
    widget->home_ = panel;
    // Places are relative to the panel, so the version known from the former one must not count
    // here.
    widget->placeVersion_ = UINT64_MAX;
    panel->widgets_.push_back(widget);
    return true;
  });
}

void UiPanel::refresh(uint64_t look, int& queue) {
  firstQueue_ = queue;
  sortByDepth(widgets_);
  // Filling runs any code, which may end other widgets, or this panel.
  for (size_t i = 0; i < widgets_.size(); ++i) {
    const Ptr<UiWidget> widget = widgets_[i];
    guard([&] { widget->refresh(look); }, widget);
  }
  // A panel that was disabled while filling has given up its widgets and draws, and must not make
  // new ones.
  if (!isOn_) return;
  std::vector<Run> runs = findRuns();
  chooseDraws(runs);
  const std::optional<Bounds> clip = clipBounds();
  std::vector<std::pair<Ptr<UiWidget>, int>> effects;
  for (Run& run : runs) {
    if (run.isEffect) {
      // An effect takes its number in line with the draws: a draw, an effect and a draw from 3000
      // on get 3000, 3001 and 3002. It is told only after the loop, when the plain pointers in the
      // runs are no longer needed.
      effects.emplace_back(run.widgets[0], queue++);
      continue;
    }
    UiDrawCall& draw = *run.draw;
    // Must come before the queue is set, since another look brings a new material.
    draw.setLook(run.widgets[0]->look_);
    if (run.isRebuilt || !draw.gone_.empty() || draw.widgets_ != run.widgets) draw.build(run.widgets);
    draw.sharedMaterial()->setQueue(queue++);
    draw.clip = clip;
  }
  for (const auto& [effect, place] : effects) effect->setRenderQueue(place);
}

// Relies on the widgets being sorted. Looks A, A, B, A become three runs, as the last A would slip
// under B if it joined the first two. Widgets without corners do not part their neighbours, while
// an effect always stands alone.
std::vector<UiPanel::Run> UiPanel::findRuns() {
  std::vector<Run> runs;
  for (UiWidget* widget : widgets_) {
    const bool isEffect = widget->sortQuality() > 0;
    if (!isEffect && widget->geometry_.vertices.empty()) {
      widget->drawCall_ = nullptr;
      continue;
    }
    const Run* last = runs.empty() ? nullptr : &runs.back();
    if (isEffect || !last || last->isEffect || last->widgets[0]->look_ != widget->look_) runs.emplace_back();
    runs.back().isEffect = isEffect;
    runs.back().widgets.push_back(widget);
    // Reading the flag also clears it, so one change causes one build.
    runs.back().isRebuilt |= std::exchange(widget->isRebuilt_, false);
  }
  return runs;
}

/// Each run keeps the draw that its first widget had, so that a change in one place leaves the others as they are.
void UiPanel::chooseDraws(std::vector<Run>& runs) {
  List<Ptr<UiDrawCall>> left = std::exchange(drawCalls_, {});
  // Empty entries must go, because whatever is left at the end is asked for its object.
  left.removeIf([](const Ptr<UiDrawCall>& draw) { return !draw; });
  for (Run& run : runs) {
    // Removing succeeds once for each draw. If a run was split in two, the first half keeps the
    // draw and the other goes without for now.
    if (!run.isEffect && left.remove(run.widgets[0]->drawCall_)) run.draw = run.widgets[0]->drawCall_;
  }
  for (Run& run : runs) {
    if (run.isEffect) continue;
    // Spare draws are handed out only after every run could claim its own, or a run might lose its
    // draw to an earlier one.
    if (!run.draw && !left.empty()) {
      run.draw = left.back();
      left.pop_back();
    }
    if (!run.draw) run.draw = UiDrawCall::create(*this);
    for (UiWidget* widget : run.widgets) widget->drawCall_ = run.draw;
    drawCalls_.push_back(run.draw);
  }
  for (const Ptr<UiDrawCall>& draw : left) destroyNow(draw->object());
}

}  // namespace engine

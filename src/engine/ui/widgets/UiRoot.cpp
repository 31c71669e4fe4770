#include "engine/ui/widgets/UiRoot.h"

#include <cmath>

#include "engine/device/DeviceFacts.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/UiState.h"

namespace engine {
namespace {

float screenAspect() {
  const DeviceFacts& device = DeviceFacts::current();
  return static_cast<float>(device.screenWidth) / static_cast<float>(device.screenHeight);
}

void updateAllAnchors() {
  for (UiAnchor* anchor : std::vector<UiAnchor*>(UiState::get().anchors)) anchor->update();
}

}  // namespace

void UiRoot::setDesignWidth(int width) {
  designWidth_ = width;
  updateScale();
}
void UiRoot::setDesignHeight(int height) {
  designHeight_ = height;
  updateScale();
}
void UiRoot::updateScale() {
  if (transform()) transform()->setLocalScale(Vector3::one * (2.0f / static_cast<float>(designHeight_)));
}

int UiRoot::activeHeight() const {
  const float aspect = screenAspect(), width = static_cast<float>(designWidth_);
  const bool isNarrow = aspect < width / static_cast<float>(designHeight_);
  return isNarrow ? truncateTo<int>(std::nearbyint(width / aspect)) : designHeight_;
}
int UiRoot::activeWidth() const {
  return truncateTo<int>(std::nearbyint(screenAspect() * static_cast<float>(activeHeight())));
}
float UiRoot::pixelSize(int screenHeight) const {
  return static_cast<float>(activeHeight()) / static_cast<float>(screenHeight);
}
float UiRoot::pixelSize() const { return pixelSize(DeviceFacts::current().screenHeight); }

void UiRoot::onEnable() {
  UiState::get().roots.add(this);
  updateScale();
}
void UiRoot::onDisable() { UiState::get().roots.remove(this); }

const List<Ptr<UiRoot>>& UiRoot::all() { return UiState::get().roots; }
Ptr<UiRoot> UiRoot::of(const Ptr<Transform>& transform) {
  return transform ? transform->object()->componentInParents<UiRoot>(true) : nullptr;
}

int UiRoot::safeAreaOffset() { return UiState::get().safeAreaOffset; }
void UiRoot::setSafeAreaOffset(int units) {
  UiState::get().safeAreaOffset = units;
  updateAllAnchors();
}

void UiRoot::followScreen() {
  UiState& state = UiState::get();
  const DeviceFacts& device = DeviceFacts::current();
  if (device.screenWidth == state.screenWidth && device.screenHeight == state.screenHeight) return;
  state.screenWidth = device.screenWidth;
  state.screenHeight = device.screenHeight;
  updateAllAnchors();
}

}  // namespace engine

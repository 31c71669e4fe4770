#include "engine/ui/widgets/UiWidget.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Log.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/Texture.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/UiState.h"
#include "engine/ui/widgets/UiDrawCall.h"
#include "engine/ui/widgets/UiPanel.h"

namespace engine {
namespace {

/// From here on a widget can be seen.
constexpr float kLeastAlpha = 0.001f;
constexpr Color kGray{0.5f, 0.5f, 0.5f};

bool isSame(const Matrix4& a, const Matrix4& b) {
  for (int row = 0; row < 4; ++row) {
    for (int column = 0; column < 4; ++column) {
      if (a(row, column) != b(row, column)) return false;
    }
  }
  return true;
}

}  // namespace

UiWidget::UiWidget() : UiRect(false) {}
UiWidget::~UiWidget() = default;

// ---- Size and place

void UiWidget::setSize(int width, int height) {
  width = std::max(width, 0);
  height = std::max(height, 0);
  if (width == width_ && height == height_) return;
  width_ = width;
  height_ = height;
  markChanged();
  fitCollider();
}

void UiWidget::setPivot(Pivot pivot) {
  if (pivot == pivot_) return;
  pivot_ = pivot;
  markChanged();
  fitCollider();
}

Vector2 UiWidget::pointOf(Pivot pivot) {
  const int number = static_cast<int>(pivot);
  return {static_cast<float>(number % 3) / 2, 1 - static_cast<float>(number / 3) / 2};
}

void UiWidget::setResizesCollider(bool resizes) {
  resizesCollider_ = resizes;
  fitCollider();
}

void UiWidget::fitCollider() {
  if (!resizesCollider_ || !object()) return;
  const auto collider = object()->component<BoxCollider>();
  if (!collider) return;
  const Rect rect = localRect();
  collider->center = Vector3(rect.center().x, rect.center().y, collider->center.z);
  collider->size = Vector3(rect.width, rect.height, collider->size.z);
}

Rect UiWidget::localRect() const {
  const Vector2 size(static_cast<float>(width_), static_cast<float>(height_));
  return {-Vector2::scale(size, pivotPoint()), size};
}

void UiWidget::setRect(const Rect& rect) {
  setSize(truncateTo<int>(std::nearbyint(rect.width)), truncateTo<int>(std::nearbyint(rect.height)));
  const Vector2 corner = localRect().min();
  const Vector3 place(rect.x - corner.x, rect.y - corner.y, transform()->localPosition().z);
  if (place != transform()->localPosition()) transform()->setLocalPosition(place);
}

// ---- Colour and order

void UiWidget::setAlpha(float alpha) { setColor({color_.r, color_.g, color_.b, alpha}); }

bool UiWidget::isVisible() const { return isActive() && finalAlpha() >= kLeastAlpha; }

Color UiWidget::drawnColor() const {
  // Who makes a picture grey paints it black, which stands for "without colours" and not for darkness.
  const Color color = isGray && Color{color_.r, color_.g, color_.b} == Color::black ? kGray : color_;
  return {color.r, color.g, color.b, finalAlpha()};
}

bool UiWidget::isDrawnBefore(const UiWidget& a, const UiWidget& b) {
  const Ptr<UiPanel> panelOfA = a.panel(), panelOfB = b.panel();
  if (panelOfA && panelOfB && panelOfA != panelOfB) {
    if (panelOfA->depth != panelOfB->depth) return panelOfA->depth < panelOfB->depth;
    return panelOfA->creation() < panelOfB->creation();
  }
  return a.depth != b.depth ? a.depth < b.depth : a.creation() < b.creation();
}

// ---- Drawing

Ptr<Texture> UiWidget::mainTexture() const { return nullptr; }
Ptr<Material> UiWidget::material() const { return nullptr; }
Ptr<Shader> UiWidget::shader() const { return nullptr; }

void UiWidget::fill(UiGeometry&) {}

void UiWidget::filled(UiGeometry& geometry, int firstVertex) {
  if (postFill) postFill(this, firstVertex, geometry);
}

void UiWidget::onEnable() {
  UiRect::onEnable();
  UiState::get().homeless.push_back(this);
  markChanged();
  fitCollider();
}

void UiWidget::onDisable() {
  UiRect::onDisable();
  std::erase(home_ ? home_->widgets_ : UiState::get().homeless, this);
  leavePanel();
}

void UiWidget::leavePanel() {
  home_ = nullptr;
  if (drawCall_) drawCall_->gone_.push_back(this);
  drawCall_ = nullptr;
}

void UiWidget::refresh(uint64_t look) {
  const Standing now = standing(look);
  if (now.placeVersion != placeVersion_) {
    placeVersion_ = now.placeVersion;
    Matrix4 place;
    for (const Transform* one = transform().raw(); one && one != home_->transform().raw(); one = one->parent().raw()) {
      place = Matrix4::placement(one->localPosition(), one->localRotation(), one->localScale()) * place;
    }
    isRebuilt_ |= !isSame(place, place_);
    place_ = place;
  }
  look_ = {material(), mainTexture(), shader(), object()->layer()};
  const float alpha = now.alpha < kLeastAlpha ? 0 : now.alpha;
  if (!isChanged_ && alpha == shownAlpha_) return;
  isChanged_ = false;
  isRebuilt_ = true;
  shownAlpha_ = alpha;
  geometry_.clear();
  if (alpha > 0 && !guard([&] { fill(geometry_); }, this)) geometry_.clear();
  // Whatever was added, whole quads are drawn.
  const size_t whole = geometry_.vertices.size() / 4 * 4;
  geometry_.vertices.resize(whole);
  geometry_.uvs.resize(whole);
  geometry_.colors.resize(whole, Color::white);
}

}  // namespace engine

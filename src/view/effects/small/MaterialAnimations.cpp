#include "view/effects/small/MaterialAnimations.h"

#include <cmath>

#include "engine/base/Random.h"
#include "engine/base/SharedLogic.h"
#include "engine/device/DeviceFacts.h"
#include "engine/effects/ParticleSystem.h"
#include "engine/render/shapes/ParticleRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/Clock.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/widgets/UiPanel.h"

namespace brelm {

namespace {

bool scrollsSharedMaterials() { return !DeviceFacts::current().isEditor(); }

Ptr<Material> ownMaterialOf(const Component& component) {
  const Ptr<Renderer> renderer = component.object()->component<Renderer>();
  return renderer ? renderer->material() : nullptr;
}

Vector2 wrappedOnce(const Vector2& offset) {
  return {offset.x > 1 ? offset.x - 1 : offset.x, offset.y > 1 ? offset.y - 1 : offset.y};
}

}  // namespace

void BrelmDissolveController::onStart() { m_Mat = ownMaterialOf(*this); }

void BrelmDissolveController::onFrame() {
  constexpr float kAllGone = 1.5f;
  m_fTime += Clock::delta() * m_fDestruktionSpeed;
  if (m_fTime >= kAllGone) m_fTime = 0;
  if (m_Mat) m_Mat->setFloat("_Amount", m_fTime);
}

// ---- The order of drawing

void BrelmRenderQueueController::onStart() {
  m_panel = object()->componentInParents<UiPanel>();
  const Ptr<Renderer> particles =
      object()->component<ParticleSystem>() ? object()->component<ParticleRenderer>() : nullptr;
  if (particles) {
    m_materials = particles->sharedMaterials();
  } else if (const Ptr<Renderer> renderer = object()->component<Renderer>()) {
    // A copy would not scroll.
    const bool isShared = object()->component<BrelmUVController>() && scrollsSharedMaterials();
    m_materials = isShared ? renderer->sharedMaterials() : renderer->materials();
  }
}

void BrelmRenderQueueController::onFrame() {
  const int queue = (m_panel ? m_panel->firstQueue() : 0) + m_rendererQueue;
  for (const Ptr<Material>& material : m_materials) {
    if (material) material->setQueue(queue);
  }
  m_lastQueue = m_rendererQueue;
}

// ---- Sheets

void BrelmSpriteAnimator::onStart() {
  m_material = countX > 0 && countY > 0 ? ownMaterialOf(*this) : nullptr;
  if (m_material)
    m_material->setTextureScale("_MainTex", {1.0f / static_cast<float>(countX), 1.0f / static_cast<float>(countY)});
}

void BrelmSpriteAnimator::onFrame() {
  if (!m_material) return;
  if (!hasPlayOnce) {
    const float columns = static_cast<float>(countX), rows = static_cast<float>(countY);
    // Of the sheet, not since the start: far from 0 a float has no place for the fraction of an offset.
    const auto picture = static_cast<float>(std::fmod(std::ceil(Clock::time() * scrollSpeed), countX * countY));
    m_material->setTextureOffset("_MainTex",
                                 {picture / columns, -(picture - std::fmod(picture, columns)) / rows / columns});
    hasPlayOnce = std::fmod(picture + 1, columns) == 0;
  } else if (!waitForPlay) {
    startRoutine(DelayForInvertalTime());
  }
}

Routine BrelmSpriteAnimator::DelayForInvertalTime() {
  waitForPlay = true;
  co_yield seconds(invertalTime);
  waitForPlay = hasPlayOnce = false;
}

// ---- Scrolling

void UVScroller::TakeMaterial(bool shared) {
  _priTargetMaterialSlot = targetMaterialSlot;
  _materia = nullptr;
  const Ptr<Renderer> renderer = object()->component<Renderer>();
  if (!renderer) return;
  const List<Ptr<Material>>& materials = shared ? renderer->sharedMaterials() : renderer->materials();
  if (targetMaterialSlot >= 0 && targetMaterialSlot < materials.count()) _materia = materials[targetMaterialSlot];
}

void BrelmUVController::onWake() { TakeMaterial(scrollsSharedMaterials()); }

void BrelmUVController::onEnable() { _MainTexVector = wrappedOnce(_MainTexVector); }

void BrelmUVController::onDisable() {
  _MainTexVector = {};
  if (_materia) _materia->setTextureOffset("_MainTex", {});
}

void BrelmUVController::onFrame() {
  if (HasSlotChanged()) TakeMaterial(scrollsSharedMaterials());
  _MainTexVector += Vector2(speedX, speedY) * Clock::delta();
  if (_materia) _materia->setTextureOffset("_MainTex", _MainTexVector);
}

void BrelmBadUVController::onFrame() {
  if (HasSlotChanged()) TakeMaterial(/*shared=*/false);
  if (!_materia) return;
  const auto scroll = [&](PropertyId texture, Vector2& offset, const Vector2& speed) {
    if (!_materia->hasProperty(texture)) return;
    offset = wrappedOnce(offset + speed * Clock::delta());
    _materia->setTextureOffset(texture, offset);
  };
  scroll("_Cutout", _CutoutVector, {speedX2, speedY2});
  scroll("_MainTex", _MainTexVector, {speedX, speedY});
}

// ---- Glow

void ColorAnimation::onEnable() {
  const SharedLogic::ForTheView onlySeen;
  for (float* rate : {&RandomRangeXYZ.x, &RandomRangeXYZ.y, &RandomRangeXYZ.z}) *rate = Random::value();
}

void ColorAnimation::onFrame() {
  ColorSpeed += Clock::delta() * _ColorSpeed;
  const auto wave = [&](float rate) { return std::sin(ColorSpeed * rate) / 2 + 0.5f; };
  X = wave(RandomRangeXYZ.x);
  Y = wave(RandomRangeXYZ.y);
  Z = wave(RandomRangeXYZ.z);
  const Ptr<Renderer> renderer = object()->component<Renderer>();
  if (const Ptr<Material> material = renderer ? renderer->sharedMaterial() : nullptr)
    material->setColor("_EmissionColor", Color(X, Y, Z, 1) * (Z * Intensity));
}

}  // namespace brelm

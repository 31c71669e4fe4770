#include "view/lighting/SceneAmbientColorController.h"

#include "engine/physics/Collider.h"
#include "engine/scene/SceneObject.h"
#include "view/lighting/HeroZones.h"
#include "view/lighting/SceneFogController.h"
#include "view/lighting/SceneShaderController.h"

namespace brelm {

namespace {
using TintZones = HeroZones<SceneAmbientColorController>;
}

void SceneAmbientColorController::onTriggerEnter(const Ptr<Collider>& other) {
  if (!SceneFogController::IsForHero(other->object())) return;
  TintZones::Shared().Enter(this);
  Shared().OnEnter ? Shared().OnEnter(this, other->object()) : EnterAmbientColor();
}

void SceneAmbientColorController::onTriggerExit(const Ptr<Collider>& other) {
  if (!other || !SceneFogController::IsForHero(other->object())) return;
  TintZones::Shared().entered.remove(this);
  if (SceneAmbientColorController* next = TintZones::Shared().Latest()) return next->EnterAmbientColor();
  Shared().OnExit ? Shared().OnExit(this, other->object()) : ExitAmbientColor();
}

void SceneAmbientColorController::onDisable() {
  auto& zones = TintZones::Shared();
  if (!zones.entered.remove(this) && zones.blending != this) return;
  zones.blending = nullptr;
  if (SceneAmbientColorController* next = zones.Latest()) return next->EnterAmbientColor();
  if (const auto& scene = SceneShaderController::Instance()) scene->m_AmbientColor = scene->m_DefaultAmbientColor;
}

void SceneAmbientColorController::ExitAmbientColor() {
  if (const auto& scene = SceneShaderController::Instance())
    OnAmbientColorChanged(scene->m_DefaultAmbientColor, m_ColorChangeSpeed);
}

void SceneAmbientColorController::OnAmbientColorChanged(const Color& color, float speed) {
  TintZones::Shared().blending = this;
  if (const auto& scene = SceneShaderController::Instance()) m_color.Start(scene->m_AmbientColor, color, speed);
}

void SceneAmbientColorController::onFrame() {
  if (TintZones::Shared().blending != this) return;
  Color color;
  if (const auto& scene = SceneShaderController::Instance(); m_color.Update(color) && scene)
    scene->m_AmbientColor = color;
}

}  // namespace brelm

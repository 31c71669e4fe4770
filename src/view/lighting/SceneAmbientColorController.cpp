#include "view/lighting/SceneAmbientColorController.h"

#include "engine/physics/Collider.h"
#include "engine/scene/SceneObject.h"
#include "view/lighting/SceneShaderController.h"

namespace brelm {

void SceneAmbientColorController::onTriggerEnter(const Ptr<Collider>& other) {
  Shared().OnEnter ? Shared().OnEnter(this, other->object()) : EnterAmbientColor();
}

void SceneAmbientColorController::onTriggerExit(const Ptr<Collider>& other) {
  Shared().OnExit ? Shared().OnExit(this, other ? other->object() : nullptr) : ExitAmbientColor();
}

void SceneAmbientColorController::ExitAmbientColor() {
  if (const auto& scene = SceneShaderController::Instance())
    OnAmbientColorChanged(scene->m_DefaultAmbientColor, m_ColorChangeSpeed);
}

void SceneAmbientColorController::OnAmbientColorChanged(const Color& color, float speed) {
  if (const auto& scene = SceneShaderController::Instance()) m_color.Start(scene->m_AmbientColor, color, speed);
}

void SceneAmbientColorController::onFrame() {
  Color color;
  if (const auto& scene = SceneShaderController::Instance(); m_color.Update(color) && scene)
    scene->m_AmbientColor = color;
}

}  // namespace brelm

#include "view/lighting/SceneAmbientColorController.h"

#include "engine/physics/Collider.h"
#include "engine/scene/SceneObject.h"
#include "view/lighting/SceneFogController.h"
#include "view/lighting/SceneShaderController.h"

namespace brelm {

namespace {
/// Those in which the hero stands.
List<SceneAmbientColorController*>& tintedZones() {
  struct TintedZones {
    List<SceneAmbientColorController*> all;
  };
  return processState<TintedZones>().all;
}

bool mayChangeColour(const Ptr<Collider>& visitor) {
  const auto& test = SceneFogController::Shared().checkFogAreaActive;
  return !test || !visitor || test(visitor->object());
}
}  // namespace

void SceneAmbientColorController::onTriggerEnter(const Ptr<Collider>& other) {
  if (!mayChangeColour(other)) return;
  tintedZones().remove(this);
  tintedZones().add(this);
  Shared().OnEnter ? Shared().OnEnter(this, other->object()) : EnterAmbientColor();
}

void SceneAmbientColorController::onTriggerExit(const Ptr<Collider>& other) {
  if (!mayChangeColour(other)) return;
  tintedZones().remove(this);
  if (!tintedZones().empty()) return tintedZones().back()->EnterAmbientColor();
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

#pragma once
#include "engine/math/Color.h"
#include "engine/scene/Component.h"
#include "view/lighting/Interpolator.h"

namespace brelm {

/// A trigger that blends the scene's ambient colour when the hero enters it, and back when he leaves. See HeroZones.
class SceneAmbientColorController : public Component {
 public:
  using Handler = Delegate<void(const Ptr<SceneAmbientColorController>& zone, const Ptr<SceneObject>& visitor)>;
  /// In place of what a zone does by itself.
  struct State {
    Handler OnEnter, OnExit;
  };
  static State& Shared() { return processState<State>(); }

  void EnterAmbientColor() { OnAmbientColorChanged(m_TargetColor, m_ColorChangeSpeed); }
  void ExitAmbientColor();
  void OnAmbientColorChanged(const Color& color, float speed);

  void onTriggerEnter(const Ptr<Collider>& other) override;
  void onTriggerExit(const Ptr<Collider>& other) override;
  void onFrame() override;
  void onDisable() override;

  Color m_TargetColor = Color::white;
  float m_ColorChangeSpeed = 0.5f;

 private:
  Interpolator<Color> m_color{&Color::lerp};
};

}  // namespace brelm

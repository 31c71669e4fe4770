#pragma once

#include "Ground.h"
#include "engine/base/Containers.h"
#include "engine/base/Delegate.h"
#include "engine/scene/Component.h"

namespace engine {
class ParticleSystem;
class UiSprite;
}  // namespace engine

namespace brelm {

/// A curtain around a loading step. The particles run backwards from their full state to nothing while a background
/// fades in; the loading callback is called; they unfold again while it fades out; the close callback is called, and
/// the effect destroys the object that it hangs on.
class ParticleSystemReverseMono : public Component {
 public:
  /// `startTime` is the time at which the effect is full. Background and callbacks may be none.
  void Init(const Ptr<SceneObject>& background, float startTime, float speedScale,
            const Delegate<void()>& loadingCallback, const Delegate<void()>& closeCallback);
  void OnReverse(bool reverse) { m_bReverse = reverse; }

  void onEnable() override;
  void onFrame() override;
  void onDestroy() override { m_loadingCallback = m_closeCallback = nullptr; }

  Ptr<UiSprite> m_sprite;
  float m_startTime = 1, m_simulationSpeedScale = 1;

 private:
  enum class EReverseType { Play = 0, Pause = 1 };
  struct Simulation {
    Ptr<ParticleSystem> system;
    float time;
  };

  /// False once it has come to its end.
  bool Step(Simulation& simulation) const;
  void TurnOrClose();

  List<Simulation> m_particleSystems;
  bool m_isGathered = false, m_bReverse = false;
  EReverseType m_EReverseType = EReverseType::Play;
  /// Of the pause.
  float m_duration = 0;
  Delegate<void()> m_loadingCallback, m_closeCallback;
};

}  // namespace brelm

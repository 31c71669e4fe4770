#pragma once
#include "Ground.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace brelm {

/// The light of a scene.
class SceneShaderController : public Component {
 public:
  /// Of the current scene; none outside of scenes that have their own light.
  static Ptr<SceneShaderController>& Instance() { return processState<Current>().instance; }
  /// The game runs, not an editor.
  static bool& m_runGame() { return processState<Current>().runGame; }

  static void EnableLoginScene(bool enable);
  static void EnableMultiLights(bool enable);
  static bool IsEnableRealtimeLight();
  /// Tints the whole picture: a colour and its strength.
  static void EnableGrayEffect(bool enable, float x, float y, float z, float w);
  /// Puts the scene's own light maps in force.
  void ModifyLightMap();
  void ClearLightMap();
  /// For grass and water that give way.
  void SetPlayerWorldPos(const Vector3& position);
  /// While it is on, `m_LightStrength` holds over the scene's own.
  void SetOverrideLightStrength(bool isOverride);
  void SetFog(bool enable);

  float m_LightStrength = 1;

 private:
  struct Current {
    Ptr<SceneShaderController> instance;
    bool runGame = false;
  };
};

}  // namespace brelm

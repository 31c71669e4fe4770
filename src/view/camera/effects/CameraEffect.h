#pragma once
#include <optional>

#include "Ground.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"
#include "view/camera/skills/CameraEntries.h"

namespace engine {
class Camera;
class Shader;
}  // namespace engine

namespace brelm {

class SceneActor;

/// The switchboard between the game and the main camera's screen effects, beside the follow camera. It also lets
/// scenery with the tag "alphahide" show through while it hides the hero.
class CameraEffect : public Component {
 public:
  static constexpr char OccluderTag[] = "alphahide";

  void Init();
  /// Switches on what the quality allows. False while the effects are not loaded.
  static bool RefreshQualitySet();
  /// Falls back on the hero; tells whether there is anybody to focus on.
  bool CheckTarget();

  void HandleCameraDOF(bool enable);
  void HandleCameraGray(bool gray);
  void HandleCameraRadialBlur(RadialBlurType type, const CameraRadialBlur& blur);
  /// Fades to these values; with `fadingClose` the correction then switches itself off.
  void HandleScreenCorrect(float brightness, float saturation, float contrast, float fadeTime, bool fadingClose);

  void onStart() override;
  void onLateFrame() override;
  void onDestroy() override;

 private:
  /// Brightness, saturation and contrast.
  struct Fade {
    Vector3 goal, speed;
    float timeLeft;
    bool closes;
  };

  void UpdateScreenCorrect();
  void HandleRaysHitAlpha();
  void SetCurrentObjectMaterial(const Ptr<SceneObject>& occluder);
  void ResetCurrentObjectMaterial(const Ptr<SceneObject>& occluder);

  Ptr<Camera> m_Camera;
  bool m_isInit = false;
  LifePtr<SceneActor> target;
  std::optional<Fade> m_fade;
  /// What shows through now, with the shader that it had.
  OrderedMap<Ptr<SceneObject>, Ptr<Shader>> alphaHideDic;
};

}  // namespace brelm

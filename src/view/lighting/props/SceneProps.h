#pragma once
#include "Ground.h"
#include "engine/math/Curve.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace engine {
class Material;
class ParticleSystem;
}  // namespace engine

namespace brelm {

// Small things that artists put on the objects of a scene.

/// Has the opaque scene copied for shaders for as long as it is enabled.
class SceneGrabController : public Component {
 public:
  void onEnable() override;
  void onFrame() override;
  void onDisable() override;
};

/// Begins an animation somewhere in its cycle, so that equal things do not move in step.
class ScenePlayAnim : public Component {
 public:
  void onStart() override;

  /// 0 to 1.
  float startPlayTime = 0;
  std::string animName = "play";
  /// A plain clip, and not the state of an animator.
  bool isAnimation = false;
};

/// Spins its object, and the sky with it if asked.
class Rotator : public Component {
 public:
  void onFixedStep() override;

  /// Degrees in each fixed step.
  float SpinSpeed = 1;
  Vector3 Axis = Vector3::up;
  Ptr<Material> Skybox;
  bool rotateSky = false;
  float time = 0;
};

/// Keeps the animators and particles below it moving while the game stands still.
class IgnoreScaleTime : public Component {
 public:
  void onWake() override;
  void onFrame() override;

 private:
  List<Ptr<ParticleSystem>> m_particleSys;
};

/// Marks a bone for tools.
class ExposedBone : public Component {};

/// Holds a curve for tools and scripts.
class BrelmAnimateCurve : public Component {
 public:
  Curve m_animationCurve;
};

/// Marks what the tool that bakes animations has worked on, and knows the shaders that it exchanges.
class AnimBakeTool : public Component {
 public:
  static constexpr char HighQualityShader[] = "trvn/MonsterHighQualityEnv",
                        HighQualityBakedShader[] = "trvn/MonsterHighQualityEnvBaked",
                        LowQualityShader[] = "Morva2/Character_Low_Quality",
                        LowQualityBakedShader[] = "Morva2/Character_Low_Quality_Baked";
  struct MergerdMonsterInfo {
    std::string mergedModelName, animatorPath;
    int monsterId = 0;
  };
};

}  // namespace brelm

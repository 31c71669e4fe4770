#pragma once
#include "Ground.h"
#include "engine/base/Containers.h"
#include "engine/scene/Component.h"

namespace engine {
class Asset;
class Font;
class Material;
class ParticleSystem;
class TrailRenderer;
}  // namespace engine

namespace brelm {

// Tiny components that the templates of effects carry.

/// Makes the particles of all systems below it larger or smaller than they were when it started.
class BrelmParticleScaler : public Component {
 public:
  struct ParticleDescriber {
    explicit ParticleDescriber(const Ptr<ParticleSystem>& system);

    Ptr<ParticleSystem> particle;
    float startSize;
  };

  void ScaleParticles(float scale);
  void onStart() override;

 private:
  List<ParticleDescriber> describers;
};

/// An effect that is switched on again begins without the trails of the time before.
class ClearTrailRenderOnEnable : public Component {
 public:
  void onEnable() override;

  List<Ptr<TrailRenderer>> allTrail;
};

/// What rich text is drawn with, in the scene and in windows.
class RichTextDataPrefab : public Component {
 public:
  Ptr<Material> textMat, uiTextMat;
  Ptr<Font> font, uifont;
  Ptr<Asset> textData;
};

/// The settings of a `RoundAreaRandomFx` on the same object. Times are seconds.
class RoundAreaRandomFxData : public Component {
 public:
  Ptr<SceneObject> FxObject;
  float Interval = 1;
  int radius = 0;
  float time = 0;
  int init_num = 0;
  float delay = 0, createFxDuration = 0;
};

}  // namespace brelm

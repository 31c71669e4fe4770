#pragma once

#include <optional>
#include <string>

#include "Ground.h"
#include "core/systems/SystemModuleMgr.h"
#include "engine/base/Containers.h"

namespace engine {
class Material;
class Renderer;
class Shader;
}  // namespace engine

namespace brelm {

class SceneActor;

/// Fades a part of an actor in and out, or holds it at a transparency. Meanwhile its materials have the transparent
/// variant of their shader. They get their own back in the end, also when the part has faded out, and when the actor is
/// destroyed or the module reset: models are pooled, and one that kept the variant could never fade again.
class ModelFadeModule : public ISystemModule {
 public:
  void Init() override;
  void SetParent(Object*) override {}
  void Reset() override;
  void Release() override;
  void Update() override;
  void LateUpdate() override {}

 protected:
  struct FadeableShader {
    const char *own, *transparent;
  };
  virtual List<FadeableShader> FadeableShaders() const = 0;
  virtual List<Ptr<Renderer>> RenderersOf(const SceneActor& actor) const = 0;

  /// In seconds of the actor clock.
  void Fade(const SceneActor& actor, bool fadeIn, float fadeTime);
  /// 1 ends it. Until then no fade moves.
  void HoldAlpha(const SceneActor& actor, float alphaVal);
  void StopFade(const SceneActor& actor);
  void Drop(int64_t serialID);

 private:
  enum class FadePhase { Fade, Cache };
  struct Swap {
    Ptr<Material> material;
    Ptr<Shader> own, transparent;
  };
  /// It stays for a while after a fade, so that the next one need not search the model.
  struct FadeData {
    void SetAlpha(float alpha) const;
    void ResumeShader() const;

    FadePhase m_phase = FadePhase::Fade;
    bool m_isFadeIn = true;
    double m_fadeStartTime = 0, m_cacheEndTime = -1;
    float m_fadeTime = 0;
    /// The transparency that is held, if one is.
    std::optional<float> m_alphaVal;
    List<Swap> swaps;
  };

  /// The actor's record, with its materials made transparent.
  FadeData& ReplaceShader(const SceneActor& actor);
  List<Swap> FindSwaps(const SceneActor& actor) const;
  void OnActorGone(const Ptr<Object>& actor, const Ptr<Object>&);

  OrderedMap<int64_t, FadeData> m_fadeDic;
  /// The transparent variants, by the name of the opaque shader.
  OrderedMap<std::string, Ptr<Shader>> m_fadeShaderDic;
};

}  // namespace brelm

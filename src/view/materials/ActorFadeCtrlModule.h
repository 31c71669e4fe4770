#pragma once
#include <optional>

#include "core/systems/SystemModuleMgr.h"

namespace engine {
class Material;
class Shader;
}  // namespace engine

namespace brelm {

class SceneActor;

/// Fades an actor's model in and out, or holds it at a transparency. Meanwhile its materials have the transparent
/// variant of their shader; afterwards they get their own back, also when the model has faded out.
class ActorFadeCtrlModule : public ISystemModule {
 public:
  /// In seconds of the actor clock.
  void FadeActor(SceneActor* actor, bool fadeIn, float fadeTime);
  /// 1 ends it. Until then no fade moves.
  void TransparentActor(SceneActor* actor, float alphaVal);

  void Init() override;
  void SetParent(Object*) override {}
  void Reset() override;
  void Release() override;
  void Update() override;
  void LateUpdate() override {}

 private:
  enum class ActorFadePhase { Fade, Cache };
  struct Swap {
    Ptr<Material> material;
    Ptr<Shader> own, transparent;
  };
  /// It stays for a while after a fade, so that the next one need not search the model.
  struct ActorFadeData {
    void SetAlpha(float alpha) const;
    void ResumeShader() const;

    ActorFadePhase m_phase = ActorFadePhase::Fade;
    bool m_isFadeIn = true;
    float m_fadeStartTime = 0, m_fadeTime = 0, m_cacheEndTime = -1;
    /// The transparency that is held, if one is.
    std::optional<float> m_alphaVal;
    List<Swap> swaps;
  };

  /// The actor's record, with its materials made transparent.
  ActorFadeData& ReplaceShader(const SceneActor& actor);
  List<Swap> FindSwaps(const SceneActor& actor) const;
  void Drop(int64_t serialID);
  void OnActorDestroy(const Ptr<Object>& actor, const Ptr<Object>&);

  OrderedMap<int64_t, ActorFadeData> m_actorFadeDic;
  /// The transparent variants, by the name of the opaque shader.
  OrderedMap<std::string, Ptr<Shader>> m_fadeShaderDic;
};

}  // namespace brelm

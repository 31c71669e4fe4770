#pragma once
#include "Ground.h"
#include "engine/base/Containers.h"
#include "engine/scene/Component.h"

namespace engine {
class Material;
class Shader;
}  // namespace engine

namespace brelm {

/// Fades the models below it in or out. Their materials get the transparent variants of their shaders, and keep them
/// until `StopFade`. Those whose shader has no such variant stay as they are.
class Brelm3DWeaponFadeRender : public Component {
 public:
  /// In seconds of the actors' clock.
  void StartFade(bool isFadeIn, float fadeTime);
  void StopFade();
  /// Swaps the shader under a material's hit and rim lights.
  static void ReplaceShader(Material& material, const Ptr<Shader>& shader);
  const Ptr<Transform>& GetTransform() const { return transform(); }

  void onFrame() override;

 private:
  void InitShader();
  template <class Kind>
  void ReplaceShader(const Ptr<Transform>& root);
  void AddShaderData(const Ptr<Material>& material) { m_originalShaderDic.add(material, ShaderOf(material)); }
  static Ptr<Shader> ShaderOf(const Ptr<Material>& material);
  void SetAlpha(float alpha) const;
  void ResumeShader() const;

  bool m_shaderLoaded = false, m_isFadeIn = true, m_isFading = false;
  VInt m_fadeStartTime;
  float m_fadeTime = 0;
  /// The transparent variants, by the names of their shaders.
  OrderedMap<std::string, Ptr<Shader>> m_fadeShaderDic;
  /// All that were ever swapped, each with the shader that it had at first.
  OrderedMap<Ptr<Material>, Ptr<Shader>> m_originalShaderDic;
};

}  // namespace brelm

#pragma once
#include "resources/loaders/CachingLoader.h"

namespace engine {
class Material;
class Shader;
}  // namespace engine

namespace brelm {

/// Loads materials: the one that all share, or a copy for the caller alone. It also knows which shaders lie in bundles.
/// Materials always wait at normal priority, whatever is asked.
class MaterialLoadManager : public TypedLoader<MaterialLoadManager> {
 public:
  // ---- Materials. None when there is no such material.

  Ptr<Material> LoadMaterial(const std::string& resourcePath);
  Ptr<Material> CreateMaterial(const std::string& resourcePath);
  static Ptr<Material> CreateNewMaterial(const Ptr<Material>& srcMat);
  void LoadMaterialAsync(const std::string& resourcePath, const ResourceLoadedSuccessCallbackWithParam& success,
                         const Ptr<Object>& customParam = nullptr,
                         const ResourceLoadedFailCallbackWithParam& fail = nullptr,
                         JobPriority priority = JobPriority::Normal);
  void CreateMaterialAsync(const std::string& resourcePath, const ResourceLoadedSuccessCallbackWithParam& success,
                           const Ptr<Object>& customParam = nullptr,
                           const ResourceLoadedFailCallbackWithParam& fail = nullptr,
                           JobPriority priority = JobPriority::Normal);

  // ---- Shaders; they stay when the materials are cleared

  /// From its bundle if the table of shaders lists it, else by its name alone. None when there is no such shader.
  Ptr<Shader> FindShader(const std::string& shaderName);
  void PreloadShaders();
  /// Reads the table, unless it has been read. One that is missing or damaged lists nothing.
  void InitShaderConfig();
  void ClearShaders();

  void Dispose() override;

 private:
  bool IsOwnKind(const Ptr<Object>& resource) const override;

  /// Paths and loaded shaders by the shaders' names.
  OrderedMap<std::string, std::string> m_shaderDic;
  OrderedMap<std::string, Ptr<Shader>> m_shaderRes;
};

}  // namespace brelm

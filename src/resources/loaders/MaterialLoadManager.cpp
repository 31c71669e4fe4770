#include "resources/loaders/MaterialLoadManager.h"

#include "core/files/JsonMgr.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/Shader.h"
#include "resources/loaders/ResLoaderManager.h"

namespace brelm {

// ---- Materials

bool MaterialLoadManager::IsOwnKind(const Ptr<Object>& resource) const { return as<Material>(resource) != nullptr; }

Ptr<Material> MaterialLoadManager::LoadMaterial(const std::string& resourcePath) {
  return as<Material>(LoadResource(resourcePath));
}

Ptr<Material> MaterialLoadManager::CreateMaterial(const std::string& resourcePath) {
  return CreateNewMaterial(LoadMaterial(resourcePath));
}

Ptr<Material> MaterialLoadManager::CreateNewMaterial(const Ptr<Material>& srcMat) {
  return srcMat ? srcMat->clone() : nullptr;
}

void MaterialLoadManager::LoadMaterialAsync(const std::string& resourcePath,
                                            const ResourceLoadedSuccessCallbackWithParam& success,
                                            const Ptr<Object>& customParam,
                                            const ResourceLoadedFailCallbackWithParam& fail, JobPriority) {
  LoadResourceAsync(resourcePath, success, customParam, fail, JobPriority::Normal);
}

void MaterialLoadManager::CreateMaterialAsync(const std::string& resourcePath,
                                              const ResourceLoadedSuccessCallbackWithParam& success,
                                              const Ptr<Object>& customParam,
                                              const ResourceLoadedFailCallbackWithParam& fail, JobPriority) {
  const auto copy = [success](const Ptr<Object>& resource, const std::string& path, const Ptr<Object>& param) {
    if (success) success(CreateNewMaterial(as<Material>(resource)), path, param);
  };
  LoadMaterialAsync(resourcePath, copy, customParam, fail);
}

// ---- Shaders

void MaterialLoadManager::InitShaderConfig() {
  if (!m_shaderDic.empty()) return;
  const Json table = JsonMgr::FindResourceJson("shader.json");
  const Json* shaders = table.find("shaders");
  if (!shaders || !shaders->isList()) return;
  for (const Json& shader : shaders->items())
    m_shaderDic.add(JsonMgr::GetStrValue(shader, "name"), JsonMgr::GetStrValue(shader, "path"));
}

Ptr<Shader> MaterialLoadManager::FindShader(const std::string& shaderName) {
  InitShaderConfig();
  const std::string* path = m_shaderDic.get(shaderName);
  if (!path) return Shader::find(shaderName);
  if (const Ptr<Shader> loaded = m_shaderRes.valueOr(shaderName, nullptr)) return loaded;
  const Ptr<Shader> shader = as<Shader>(ResLoaderManager::Instance()->LoadResource(*path));
  if (shader) m_shaderRes[shaderName] = shader;
  return shader;
}

void MaterialLoadManager::PreloadShaders() {
  InitShaderConfig();
  for (const auto& [name, path] : m_shaderDic) FindShader(name);
}

void MaterialLoadManager::ClearShaders() {
  for (const auto& [name, shader] : std::exchange(m_shaderRes, {}))
    ResLoaderManager::UnloadAssetBundleAsset(m_shaderDic.at(name));
  m_shaderDic.clear();
}

void MaterialLoadManager::Dispose() {
  ClearShaders();
  TypedLoader::Dispose();
}

}  // namespace brelm

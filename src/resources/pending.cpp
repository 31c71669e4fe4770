#include "core/states/GameStateMgr.h"
#include "engine/scene/Scene.h"
#include "resources/BrelmFileUtil.h"
#include "resources/CoroutineJobQueue.h"
#include "resources/LoadingSys.h"
#include "resources/MaterialLoadManager.h"
#include "resources/PrefabLoaderManager.h"
#include "resources/ResLoaderManager.h"
#include "resources/ResourceMgr.h"
#include "resources/SceneLoaderManager.h"
#include "resources/TextureLoaderManager.h"
#include "resources/TextureManager.h"

namespace brelm {

void BrelmFileUtil::Init() { pending("BrelmFileUtil::Init"); }

bool CoroutineJobQueue::IsAllJobHandleComplete() const {
  pending("CoroutineJobQueue::IsAllJobHandleComplete");
  return true;
}

void InstanceObject::Recycle() { pending("InstanceObject::Recycle"); }

void LoadingSys::Init() { pending("LoadingSys::Init"); }
void LoadingSys::StartLoading(const std::string&, const Delegate<void()>& done) {
  pending("LoadingSys::StartLoading");
  const Ptr<GameStateMgr> states = GameStateMgr::Instance();
  states->ClearProgress();
  states->BeforeUnLoadScene();
  states->LeaveLastState();
  done();
}

Ptr<Shader> MaterialLoadManager::FindShader(const std::string&) {
  pending("MaterialLoadManager::FindShader");
  return nullptr;
}

void PrefabLoaderManager::ClearNoUse() { pending("PrefabLoaderManager::ClearNoUse"); }

void ResLoaderManager::RestartClear() { pending("ResLoaderManager::RestartClear"); }

std::string ResourceMgr::GetRessTypePath(RessType, const std::string& name) {
  pending("ResourceMgr::GetRessTypePath");
  return name;
}
std::string ResourceMgr::GetRessTypePathWithoutSuffix(RessType, const std::string& name) {
  pending("ResourceMgr::GetRessTypePathWithoutSuffix");
  return name;
}
uint32_t ResourceMgr::CreateInstanceAsync(const std::string&, const InstanceCallback&, const Ptr<Object>&,
                                          const FailCallback&, RessStorgeType, const Ptr<Transform>&) {
  pending("ResourceMgr::CreateInstanceAsync");
  return 0;
}
void ResourceMgr::DestroyInstance(const Ptr<SceneObject>&) { pending("ResourceMgr::DestroyInstance"); }
void ResourceMgr::Clear() { pending("ResourceMgr::Clear"); }

bool SceneLoaderManager::HasLoadedScene(const std::string&) const {
  pending("SceneLoaderManager::HasLoadedScene");
  return false;
}
void SceneLoaderManager::LoadScene(const std::string& sceneName, const SceneLoadingCallback& callback, bool isSingle,
                                   bool) {
  pending("SceneLoaderManager::LoadScene");
  const auto opened = SceneSet::openLater(sceneName, isSingle ? SceneSet::Mode::Single : SceneSet::Mode::Additive);
  if (opened) opened->addCompleted([=](const Ptr<Request>&) { callback(sceneName, "", 1, true); });
}
void SceneLoaderManager::LoadSceneAsync(const std::string& sceneName, const SceneLoadingCallback& callback, bool,
                                        bool) {
  pending("SceneLoaderManager::LoadSceneAsync");
  callback(sceneName, "", 1, true);
}
void SceneLoaderManager::UnloadSceneAsync(const std::string&, const Delegate<void()>& done) {
  pending("SceneLoaderManager::UnloadSceneAsync");
  done();
}

Ptr<Texture> TextureLoaderManager::LoadTexture(const std::string&) {
  pending("TextureLoaderManager::LoadTexture");
  return nullptr;
}

void TextureManager::LoadTextureList() { pending("TextureManager::LoadTextureList"); }

}  // namespace brelm

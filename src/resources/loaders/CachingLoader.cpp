#include "resources/loaders/CachingLoader.h"

#include "resources/loaders/ResLoaderManager.h"

namespace brelm {

Ptr<Object> CachingLoader::GetResourceFromCache(const std::string& resourcePath) const {
  return m_cache.valueOr(resourcePath, nullptr);
}

void CachingLoader::AddResourceToCache(const Ptr<Object>& resource, const std::string& resourcePath) {
  // An entry whose asset went with its bundle counts as none.
  if (resource && !GetResourceFromCache(resourcePath)) m_cache[resourcePath] = resource;
}

Ptr<Object> CachingLoader::LoadResource(const std::string& resourcePath) {
  if (const Ptr<Object> cached = GetResourceFromCache(resourcePath); IsOwnKind(cached)) return cached;
  const Ptr<Object> resource = ResLoaderManager::Instance()->LoadResource(resourcePath);
  if (!IsOwnKind(resource)) return nullptr;
  AddResourceToCache(resource, resourcePath);
  return resource;
}

void CachingLoader::LoadResourceAsync(const std::string& resourcePath,
                                      const ResourceLoadedSuccessCallbackWithParam& success,
                                      const Ptr<Object>& customParam, const ResourceLoadedFailCallbackWithParam& fail,
                                      JobPriority priority) {
  const AsyncLoadBaseCallBack request{success, customParam, fail};
  if (const Ptr<Object> cached = GetResourceFromCache(resourcePath); IsOwnKind(cached))
    return request.ExecuteLoadSuccessCallback(cached, resourcePath);
  if (const auto running = as<AsyncLoadResCallBackParam>(m_LoadingRes.valueOr(resourcePath, nullptr)))
    return running->m_callBack.add(request);

  const auto load = make<AsyncLoadResCallBackParam>();
  load->m_ResourcePath = resourcePath;
  load->priority = priority;
  load->m_callBack.add(request);
  m_LoadingRes[resourcePath] = load;
  BeginLoad(resourcePath, priority);
}

void CachingLoader::ResAsyncLoadedSuccessCallback(const Ptr<Object>& resource, const std::string& resourcePath) {
  const auto load = as<AsyncLoadResCallBackParam>(TakeLoad(resourcePath));
  if (!load) {
    if (!GetResourceFromCache(resourcePath)) ResLoaderManager::UnloadAssetBundleAsset(resourcePath);
    return;
  }
  AddResourceToCache(resource, resourcePath);
  const Ptr<Object> cached = GetResourceFromCache(resourcePath);
  for (const AsyncLoadBaseCallBack& request : load->m_callBack)
    request.ExecuteLoadSuccessCallback(cached, resourcePath);
}

void CachingLoader::HandleOnResourceLoadFail(AsyncLoadResParam& load, EnumResoucesLoadError error) {
  for (const AsyncLoadBaseCallBack& request : static_cast<AsyncLoadResCallBackParam&>(load).m_callBack)
    request.ExecuteLoadFailCallback(error, load.m_ResourcePath);
}

void CachingLoader::UnloadAsset(const std::string& resourcePath) {
  if (m_cache.remove(resourcePath)) ResLoaderManager::UnloadAssetBundleAsset(resourcePath);
}

void CachingLoader::Clear() {
  AsyncLoaderBaseMgr::Clear();
  for (const auto& [path, resource] : std::exchange(m_cache, {})) ResLoaderManager::UnloadAssetBundleAsset(path);
}

}  // namespace brelm

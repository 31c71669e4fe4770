#include "resources/loaders/AsyncLoaderBaseMgr.h"

#include "resources/loaders/ResLoaderManager.h"

namespace brelm {

uint32_t AsyncLoadBaseCallBack::GenerateUniqueInstanceID() {
  struct Counter {
    uint32_t m_AsyncLoadCallBackUniqueID = 0;
  };
  return ++processState<Counter>().m_AsyncLoadCallBackUniqueID;
}

void AsyncLoadBaseCallBack::ExecuteLoadSuccessCallback(const Ptr<Object>& res, const std::string& resourcePath) const {
  if (m_ResourceLoadedCallback) guard([&] { m_ResourceLoadedCallback(res, resourcePath, m_CallbackCustomParam); });
}

void AsyncLoadBaseCallBack::ExecuteLoadFailCallback(EnumResoucesLoadError error,
                                                    const std::string& resourcePath) const {
  if (m_ResourceLoadedFailCallbak)
    guard([&] { m_ResourceLoadedFailCallbak(error, resourcePath, m_CallbackCustomParam); });
}

void AsyncLoaderBaseMgr::BeginLoad(const std::string& resourcePath, JobPriority priority) {
  ResLoaderManager::Instance()->LoadResourceAsync(
      resourcePath, bind(this, &AsyncLoaderBaseMgr::ResAsyncLoadedSuccessCallback),
      bind(this, &AsyncLoaderBaseMgr::ResAsyncLoadedFailCallback), priority, this);
}

Ptr<AsyncLoadResParam> AsyncLoaderBaseMgr::TakeLoad(const std::string& resourcePath) {
  Ptr<AsyncLoadResParam> load = m_LoadingRes.valueOr(resourcePath, nullptr);
  m_LoadingRes.remove(resourcePath);
  return load;
}

void AsyncLoaderBaseMgr::ResAsyncLoadedFailCallback(EnumResoucesLoadError error, const std::string& resourcePath) {
  if (const Ptr<AsyncLoadResParam> load = TakeLoad(resourcePath)) HandleOnResourceLoadFail(*load, error);
}

void AsyncLoaderBaseMgr::CancelLoadingRes() {
  const Ptr<ResLoaderManager> front = ResLoaderManager::InstanceIfExists();
  for (const auto& [path, load] : m_LoadingRes) {
    if (load->priority == JobPriority::NoCancel) continue;
    if (front) front->CancelLoadingJob(path, this);
    m_LoadingRes.remove(path);
  }
}

}  // namespace brelm

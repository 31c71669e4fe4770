#pragma once
#include "engine/base/ProcessState.h"
#include "resources/loaders/AsyncLoaderBaseMgr.h"

namespace brelm {

/// A loader that keeps what it has loaded, by path, until it is told to let go.
class CachingLoader : public AsyncLoaderBaseMgr {
 public:
  /// The cached asset inside the call, any other when it has come. Requests for one path are answered in their order.
  void LoadResourceAsync(const std::string& resourcePath, const ResourceLoadedSuccessCallbackWithParam& success,
                         const Ptr<Object>& customParam, const ResourceLoadedFailCallbackWithParam& fail,
                         JobPriority priority);
  Ptr<Object> GetResourceFromCache(const std::string& resourcePath) const;
  void UnloadAsset(const std::string& resourcePath);
  /// Cancels what is under way and unloads all.
  void Clear() override;

  void ResAsyncLoadedSuccessCallback(const Ptr<Object>& resource, const std::string& resourcePath) override;

 protected:
  /// At once. None for an asset of another kind, too.
  Ptr<Object> LoadResource(const std::string& resourcePath);
  virtual bool IsOwnKind(const Ptr<Object>& resource) const = 0;

 private:
  struct AsyncLoadResCallBackParam : AsyncLoadResParam {
    List<AsyncLoadBaseCallBack> m_callBack;
  };

  void AddResourceToCache(const Ptr<Object>& resource, const std::string& resourcePath);
  void HandleOnResourceLoadFail(AsyncLoadResParam& load, EnumResoucesLoadError error) override;

  ByPath<Ptr<Object>> m_cache;
};

/// The one loader of its kind. It is no singleton of the system manager: the loader front ends it, at the right time.
template <class T>
class TypedLoader : public CachingLoader {
 public:
  static const Ptr<T>& Instance() {
    Ptr<T>& instance = processState<Slot>().m_Instance;
    if (!instance) instance = make<T>();
    return instance;
  }
  static const Ptr<T>& InstanceIfExists() { return processState<Slot>().m_Instance; }

  /// The next `Instance` is a new, empty one.
  virtual void Dispose() {
    Clear();
    processState<Slot>().m_Instance = nullptr;
  }

 private:
  struct Slot {
    Ptr<T> m_Instance;
  };
};

}  // namespace brelm

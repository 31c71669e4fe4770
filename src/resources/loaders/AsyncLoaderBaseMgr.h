#pragma once
#include "resources/ByPath.h"
#include "resources/ResourceTypes.h"

namespace brelm {

/// One request that waits for an asset.
struct AsyncLoadBaseCallBack {
  /// 1, 2, 3 and so on, for all who number requests.
  static uint32_t GenerateUniqueInstanceID();

  /// An error in the requester is logged and ends here: others wait for the same asset.
  void ExecuteLoadSuccessCallback(const Ptr<Object>& res, const std::string& resourcePath) const;
  void ExecuteLoadFailCallback(EnumResoucesLoadError error, const std::string& resourcePath) const;

  ResourceLoadedSuccessCallbackWithParam m_ResourceLoadedCallback;
  Ptr<Object> m_CallbackCustomParam;
  ResourceLoadedFailCallbackWithParam m_ResourceLoadedFailCallbak;
};

/// A load that is under way.
struct AsyncLoadResParam : Object {
  std::string m_ResourcePath;
  /// Of the first request.
  JobPriority priority = JobPriority::Normal;
};

/// What all loaders of one kind of assets share: they ask for a path once, however many wait for it, and can take back
/// all that they have asked for.
class AsyncLoaderBaseMgr : public Object {
 public:
  /// Nobody hears of the loads that are under way any more, but for those that may not be cancelled.
  void CancelLoadingRes();
  virtual void Clear() { CancelLoadingRes(); }

  /// The loader front's answers.
  virtual void ResAsyncLoadedSuccessCallback(const Ptr<Object>& resource, const std::string& resourcePath) = 0;
  void ResAsyncLoadedFailCallback(EnumResoucesLoadError error, const std::string& resourcePath);

 protected:
  /// Asks for a path that stands in `m_LoadingRes`.
  void BeginLoad(const std::string& resourcePath, JobPriority priority);
  /// The load is over. None when it was cancelled meanwhile.
  Ptr<AsyncLoadResParam> TakeLoad(const std::string& resourcePath);
  virtual void HandleOnResourceLoadFail(AsyncLoadResParam& load, EnumResoucesLoadError error) = 0;

  ByPath<Ptr<AsyncLoadResParam>> m_LoadingRes;
};

}  // namespace brelm

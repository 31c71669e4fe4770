#pragma once
#include <unordered_map>

#include "core/systems/TSingleton.h"
#include "resources/ResourceTypes.h"

namespace engine {
class Request;
}

namespace brelm {

class IResourceLoadProxy;

using ResourceLoadedSuccessCallback = Delegate<void(const Ptr<Object>& resource, const std::string& resourcePath)>;
using ResourceLoadedFailCallback = Delegate<void(EnumResoucesLoadError error, const std::string& resourcePath)>;

/// The one way to an asset in a bundle, by its full path in letters of any case: at once, or through the job queue.
///
/// Assets are not counted: however often one was loaded, one `UnloadAssetBundleAsset` lets it go. The loaders of each
/// kind stand on this one and keep track of what they have loaded.
class ResLoaderManager : public TSingleton<ResLoaderManager> {
 public:
  ResLoaderManager();
  ~ResLoaderManager() override;

  /// Reads the database of the bundles, again at every call, and lets the job queue run.
  void Init();

  // ---- Assets

  /// Whether the database knows the path.
  bool ContaintsResources(const std::string& fileName) const;
  /// It also names a file with an extension.
  bool CheckPathIsLegal(const std::string& resourcePath) const;
  /// The same for somebody who wants it now: tells the log of what is missing.
  bool CheckIsThere(const std::string& resourcePath) const;
  /// None when it cannot be loaded.
  Ptr<Object> LoadResource(const std::string& resourcePath);
  /// Requests for a path that is on its way share that load and its priority. Each is answered once, in their order,
  /// with the path as it was spelled there.
  void LoadResourceAsync(const std::string& resourcePath, const ResourceLoadedSuccessCallback& success,
                         const ResourceLoadedFailCallback& fail = nullptr, JobPriority priority = JobPriority::Normal,
                         const Object* owner = nullptr);
  /// Takes back the owner's requests, without an owner all, and with the last of them the job. Tells whether a job
  /// went. One that has begun runs on, and its end is still told when nobody else wants the asset: somebody has to let
  /// it go.
  bool CancelLoadingJob(const std::string& resourcePath, const Object* owner = nullptr);
  static void UnloadAssetBundleAsset(const std::string& resourcePath);
  bool CheckRessIsLoading(const std::string& resourcePath) const;
  bool LoadingQueueIsEmpty() const { return m_LoadingResources.empty(); }

  // ---- Scenes, for SceneLoaderManager

  /// Opens the scene at the end of the frame, from its bundle or from what is built in. False when there is none.
  bool LoadScene(const std::string& sceneName, bool isSingle);
  /// Calls back when the scene's bundles are open. False, and no call, when the database does not know the scene.
  bool LoadSceneAsync(const std::string& sceneName, const Delegate<void()>& loadSceneAsyncHandle);
  /// Hears that a scene's job is over; the operation is none when the engine has begun nothing.
  using SceneJobCallback = Delegate<void(const Ptr<Request>& operation)>;
  /// Scenes are opened and closed one at a time, in the order of these calls.
  void PushSceneAsyncLoadToCoroutine(const SceneJobCallback& callback, const std::string& sceneName, bool isSingle,
                                     const Delegate<void(float)>& loadingProgess);
  static void PushSceneAsyncUnloadToCoroutine(const SceneJobCallback& callback,
                                              const Delegate<Ptr<Request>()>& unloadSceneAsyncHandle);
  /// Has the engine open a scene whose bundles are open. None when it knows no such scene.
  Ptr<Request> LoadSceneRessAsyncHandle(const std::string& sceneName, bool isSingle);
  void SetResourceLoadProxy(const Ptr<IResourceLoadProxy>& proxy) { m_resLoadProxy = proxy; }

  // ---- Housekeeping

  /// Drops all jobs and what the loaders hold; nobody is told.
  void RestartClear();
  void Dispose() override;

 private:
  struct CheckResourceLoadingStatusParam;

  void Answer(const Ptr<CheckResourceLoadingStatusParam>& load, const Ptr<Object>& resource,
              EnumResoucesLoadError error);

  Ptr<IResourceLoadProxy> m_resLoadProxy;
  /// By path in lower case.
  std::unordered_map<std::string, Ptr<CheckResourceLoadingStatusParam>> m_LoadingResources;
};

}  // namespace brelm

#pragma once
#include "engine/assets/AssetStore.h"
#include "resources/bundles/AssetLoadTask.h"
#include "resources/bundles/LoadAssetBundleResultType.h"

namespace brelm {

class BundleAsyncLoadTask;

/// A load that takes several frames. It stands among the loading assets from its birth, so that further requests join
/// it, and does nothing before `Load`. It ends exactly once, and tells all who wait in their order.
class AsyncLoadTask : public AssetLoadTask {
 public:
  explicit AsyncLoadTask(const AssetKey& key) : AssetLoadTask(key) {}
  ~AsyncLoadTask() override { ClearAssetBundleRequest(); }

  void AddCB(const AssetBundleAsyncLoadCallBack& callback);
  /// Does nothing for a task that has been released.
  void Load();
  bool isDone() const { return m_isDone; }
  virtual float progress() const { return m_abr ? m_abr->progress() : 0; }
  void Release() override;

 protected:
  /// There is at least one.
  virtual void LoadBundles() = 0;
  /// All are open; takes the asset out of its own.
  virtual void BundleLoadCompleteHandle(const Ptr<Bundle>& main);
  void AssetLoadCompleteHandle(const Ptr<BundledAsset>& asset, LoadAssetBundleResultType result);

 private:
  void OnLoaded();
  void ClearAssetBundleRequest();

  List<AssetBundleAsyncLoadCallBack> m_loadedCallBacks;
  Ptr<AssetRequest> m_abr;
  Request::Handler m_onCompleted;
  bool m_isDone = false;
};

/// Opens the bundles at once; only the asset comes later.
class AssetAsyncBundleSyncLoadTask : public AsyncLoadTask {
 public:
  using AsyncLoadTask::AsyncLoadTask;

 private:
  void LoadBundles() override { BundleLoadCompleteHandle(LoadBundlesNow()); }
};

/// Opens the bundles in the background too: all that it needs side by side, and its own when those are there.
class AssetAsyncLoadTask : public AsyncLoadTask {
 public:
  using AsyncLoadTask::AsyncLoadTask;
  ~AssetAsyncLoadTask() override { LeaveBundleTasks(); }

  /// Each bundle and the asset itself are an equal share.
  float progress() const override;
  void Release() override;
  void BundleAsyncLoadComplete(const Ptr<BundleAsyncLoadTask>& task, const Ptr<Bundle>& bundle);

 private:
  void LoadBundles() override;
  /// The bundle if it is loaded; otherwise this task waits for it.
  Ptr<Bundle> LoadBundle(int32_t hash);
  void CheckDepBundlesLoadComplete();
  void OnMainBundleLoaded(const Ptr<Bundle>& bundle);
  void LeaveBundleTasks();

  List<Ptr<BundleAsyncLoadTask>> m_bundleTasks;
  /// The bundles that have been asked for.
  int m_askedBundleNum = 0;
};

/// For a scene, which is ready with its bundles. Whether they hold it, the engine finds out when it is to open it.
class SceneAsyncLoadTask : public AssetAsyncLoadTask {
 public:
  using AssetAsyncLoadTask::AssetAsyncLoadTask;

 private:
  void BundleLoadCompleteHandle(const Ptr<Bundle>&) override {
    AssetLoadCompleteHandle(AddAssetToLoadedManage(nullptr), LoadAssetBundleResultType::Success);
  }
};

}  // namespace brelm

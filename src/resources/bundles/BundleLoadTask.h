#pragma once
#include "engine/assets/BundleFile.h"
#include "resources/bundles/BundleKey.h"

namespace brelm {

class AssetAsyncLoadTask;
class Bundle;

/// Opens the file of one bundle and enters it among the loaded ones.
class BundleLoadTask : public Object {
 public:
  explicit BundleLoadTask(int32_t hash);

  /// What an update has brought, else what was fetched on demand, else what was installed.
  std::string GetAssetBundlePath() const;

 protected:
  Ptr<Bundle> Enter(const Ptr<BundleFile>& file) const;

  int32_t m_hash;
  BundleKey m_key;
};

/// Opens it inside the call, also when that has begun in the background.
class BundleSyncLoadTask : public BundleLoadTask {
 public:
  using BundleLoadTask::BundleLoadTask;
  Ptr<Bundle> Load();
};

/// Opens it in the background, once for all who wait for it.
class BundleAsyncLoadTask : public BundleLoadTask {
 public:
  using BundleLoadTask::BundleLoadTask;
  ~BundleAsyncLoadTask() override { DropRequest(); }

  /// A waiter holds the task, and leaves it before it goes.
  void AddCB(AssetAsyncLoadTask* waiter) { m_loadedCallBacks.add(waiter); }
  void RemoveCB(AssetAsyncLoadTask* waiter) { m_loadedCallBacks.remove(waiter); }

  void Load();
  /// Somebody cannot wait: the bundle is opened now, and the waiters hear of it now.
  Ptr<Bundle> SyncLoadBundle();
  /// Nobody hears of it any more.
  void Dispose();
  float progress() const { return m_abcr ? m_abcr->progress() : 0; }

 private:
  Ptr<Bundle> BundleLoadCompleteHandle(const Ptr<BundleFile>& file);
  void DropRequest();

  List<AssetAsyncLoadTask*> m_loadedCallBacks;
  Ptr<BundleRequest> m_abcr;
  Request::Handler m_onCompleted;
};

}  // namespace brelm

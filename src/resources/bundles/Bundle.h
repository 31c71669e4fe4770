#pragma once
#include "engine/assets/BundleFile.h"
#include "resources/bundles/BundleKey.h"

namespace brelm {

/// A bundle that has been opened, counted by the assets that were loaded with its help. It closes when there are none,
/// and no other bundle in use has assets that refer to its own: those may be cached, and lent out again.
///
/// A file that could not be opened is a bundle too, an empty one. It is counted like any other, so that it goes with
/// its last user and the next load looks for the file again.
class Bundle : public Object {
 public:
  Bundle(BundleKey key, int32_t hash, Ptr<BundleFile> file)
      : assetBundle(std::move(file)), m_key(std::move(key)), m_hash(hash) {}

  std::string name() const { return m_key.ToString(); }
  int32_t hash() const { return m_hash; }
  /// None for an empty one.
  Ptr<BundleFile> assetBundle;

  Ptr<Object> LoadAsset(const std::string& path) const { return assetBundle ? assetBundle->load(path) : nullptr; }
  Ptr<AssetRequest> LoadAssetAsync(const std::string& path) const {
    return assetBundle ? assetBundle->loadLater(path) : nullptr;
  }
  List<Ptr<engine::Asset>> LoadAllAssets() const {
    return assetBundle ? assetBundle->loadAll() : List<Ptr<engine::Asset>>();
  }

  int referenceCount() const { return m_referenceCount; }
  void AddReferenceCount(int count) { m_referenceCount += count; }
  void SubReferenceCount(int count) { m_referenceCount -= count; }
  bool CheckCanUnload() const;

  /// Closes it with all that was loaded from it, and after it those that were open for its sake alone.
  void Unload();
  /// Closes just the file; with the flag, all that was loaded from it ends too.
  void UnloadAndReturnObject(bool unloadAll);

 private:
  BundleKey m_key;
  int32_t m_hash;
  int m_referenceCount = 0;
};

}  // namespace brelm

#pragma once
#include <unordered_set>

#include "engine/assets/BundleFile.h"
#include "resources/bundles/BundleKey.h"

namespace brelm {

/// A bundle that has been opened, and who needs it: the assets that were loaded with its help, and the bundles whose
/// assets refer to its own. It closes when both are gone.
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
  /// An asset of that other bundle needs this one.
  void AddReferenceCountAndDepHash(int32_t mainHash);
  void RemoveDepHash(int32_t mainHash) { m_mainDepHash.erase(mainHash); }
  bool CheckCanUnload() const { return m_referenceCount < 1 && m_mainDepHash.empty(); }

  /// That other bundle has closed; this one follows if nobody else needs it.
  void CheckAndUnload(int32_t mainHash);
  /// Closes it with all that was loaded from it, and after it those that were open for its sake alone.
  void Unload();
  /// Closes just the file; with the flag, all that was loaded from it ends too.
  void UnloadAndReturnObject(bool unloadAll);

 private:
  BundleKey m_key;
  int32_t m_hash;
  int m_referenceCount = 0;
  std::unordered_set<int32_t> m_mainDepHash;
};

}  // namespace brelm

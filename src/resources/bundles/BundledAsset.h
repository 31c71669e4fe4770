#pragma once
#include <optional>

#include "resources/bundles/AssetKey.h"

namespace brelm {

class Bundle;

/// An asset out of a bundle, with one reference on that bundle and on each that it needs beside.
class BundledAsset : public Object {
 public:
  explicit BundledAsset(AssetKey key) : m_key(std::move(key)) {}

  const AssetKey& key() const { return m_key; }
  /// None for a scene, which only holds its bundles, and for what a load at once did not find.
  Ptr<Object> obj;

  void SetMainBundleHash(int32_t hash) { m_mainBundleHash = hash; }
  void SetDepMainBundle(const Ptr<Bundle>& bundle);
  void SetDepBundle(const Ptr<Bundle>& bundle);

  /// Gives its references back, and closes the bundles that nobody needs any more.
  void SubBundleReferenceCountAndUnload();
  /// Only gives them back.
  void SubBundlesReferenceCount();

 private:
  AssetKey m_key;
  /// From the beginning of its load on.
  std::optional<int32_t> m_mainBundleHash;
  List<Ptr<Bundle>> m_bundles;
};

}  // namespace brelm

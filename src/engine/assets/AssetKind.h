#pragma once
#include <initializer_list>
#include <string>

#include "engine/assets/Asset.h"

namespace engine {

/// Which files become which assets. Each module adds its kinds in its own registration:
///
///   AssetKind::add<Texture>({"png", "jpg"});
///
/// A ".asset" file says itself what it is; its first member names a registered class of assets:
///
///   asset: TextMeshData
///   speed: 3
class AssetKind {
 public:
  /// Files with one of these extensions become a T. Throws InvalidOperation when one of them is taken.
  template <class T>
  static void add(std::initializer_list<const char*> extensions) {
    add(extensions, [](const std::string&) -> Ptr<Asset> { return make<T>(); });
  }

 private:
  friend class AssetSource;
  friend void registerAssets();
  /// Makes the asset that is to read these bytes.
  using Create = Ptr<Asset> (*)(const std::string& bytes);
  static void add(std::initializer_list<const char*> extensions, Create create);
  /// nullptr when no module knows the extension.
  static Create find(const std::string& extension);
  static Ptr<Asset> createNamed(const std::string& bytes);
};

}  // namespace engine

#pragma once
#include <string>
#include <string_view>

#include "engine/assets/AssetStore.h"
#include "engine/base/Containers.h"

namespace engine {

class BundleRequest;

/// An open bundle: a zip archive of assets with a table of contents, made by BundleBuilder. While it is open the store
/// finds what is in it, and SceneSet its scenes.
///
/// A file may be open twice. Both then give out the same assets, which last as long as the last of the two.
class BundleFile : public Object {
 public:
  /// None when the file cannot be opened; a damaged one is told in the log. The path may be an address, as FileStore
  /// knows them.
  static Ptr<BundleFile> open(const std::string& path);
  static Ptr<BundleRequest> openLater(const std::string& path);
  ~BundleFile() override;

  const std::string& path() const noexcept { return path_; }
  bool isOpen() const noexcept { return content_ != nullptr; }
  /// The paths of all assets, in lower case.
  List<std::string> assetPaths() const;

  /// As AssetStore::load, but from this bundle alone; none when it is closed.
  template <class T = Asset>
  Ptr<T> load(std::string_view path) {
    return as<T>(find(path));
  }
  Ptr<AssetRequest> loadLater(std::string_view path);
  List<Ptr<Asset>> loadAll();

  /// With the assets: all that were loaded from it are destroyed and read as none. Without: they live on as long as
  /// somebody uses them, but are not found anymore.
  void close(bool withAssets);

 private:
  friend class BundleRequest;
  class Content;
  BundleFile(std::string path, Ptr<Content> content);
  Ptr<Asset> find(std::string_view path);

  std::string path_;
  Ptr<Content> content_;
};

/// A bundle that is being opened.
class BundleRequest : public Request {
 public:
  /// None when the file could not be opened. Completes the request when it is not done.
  Ptr<BundleFile> bundle();

 private:
  friend class BundleFile;
  explicit BundleRequest(std::string path);
  bool poll() override;
  void finish() override;

  std::string path_;
  Ptr<BundleFile> result_;
};

}  // namespace engine

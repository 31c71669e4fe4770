#pragma once
#include <string>
#include <string_view>

#include "engine/assets/Asset.h"
#include "engine/scene/Request.h"

namespace engine {

/// An asset on its way.
class AssetRequest : public Request {
 public:
  /// None when there was no such asset or it was broken. Completes the request when it is not done.
  template <class T = Asset>
  Ptr<T> asset() {
    completeNow();
    return as<T>(result_);
  }

 private:
  friend class AssetStore;
  friend class BundleFile;
  AssetRequest(std::string_view path, Delegate<Ptr<Asset>()> load);
  bool poll() override;
  void finish() override { result_ = load_(); }

  std::string path_;
  Delegate<Ptr<Asset>()> load_;
  Ptr<Asset> result_;
};

/// Gives out assets by their paths. An asset is loaded once and shared from then on.
///
/// It looks through what was added in code, then through the open bundles (see BundleFile) in the order in which they
/// were opened, then through the built-in folder. Paths know no upper and lower case; the extension may be left out.
///
/// Nothing there gives none. A broken file gives none as well, and a line in the log with file, line and cause.
class AssetStore {
 public:
  template <class T = Asset>
  static Ptr<T> load(std::string_view path) {
    return as<T>(find(path, &isA<T>));
  }
  /// The same in a later frame.
  template <class T = Asset>
  static Ptr<AssetRequest> loadLater(std::string_view path) {
    return findLater(path, &isA<T>);
  }
  static bool has(std::string_view path);

  /// The folder of what is installed with the program outside of all bundles. "Resources" in the package folder unless
  /// set.
  static void setBuiltInFolder(std::string folder);

  /// Lets go of all assets that only the store still holds. The next `load` reads them anew. Assets that hold each
  /// other in a circle stay until their bundle is closed.
  static void unloadUnused();
  /// Called before that: for who holds assets that nobody may need any more.
  static void addLetGo(const Delegate<void()>& letGo);

  // ---- For tests and for what is made in code

  /// The asset is found under this path from now on.
  static void add(std::string_view path, const Ptr<Asset>& asset);
  /// The same for a file that is nowhere on the disk.
  static void addFile(std::string_view path, std::string content);
  /// Requests for the path, also that of a bundle, wait until they are let go.
  static void holdBack(std::string_view path);
  static void letGo(std::string_view path);
  /// From now on there is nothing at the path, also at that of a bundle.
  static void breakPath(std::string_view path);

 private:
  using Test = bool (*)(const Asset*);
  template <class T>
  static bool isA(const Asset* asset) {
    return dynamic_cast<const T*>(asset);
  }
  static Ptr<Asset> find(std::string_view path, Test test);
  static Ptr<AssetRequest> findLater(std::string_view path, Test test);
};

/// Registers the classes and asset kinds of this folder, and scene files as a source of scenes.
void registerAssets();

}  // namespace engine

#pragma once
#include <string>

#include "engine/assets/Asset.h"
#include "engine/base/Containers.h"
#include "engine/base/Delegate.h"

namespace engine {

/// A place that assets come from: the paths that it knows, and what stands behind each. It keeps what it has given out,
/// so that one path is one object. Paths are in lower case. Inner part of this folder.
class AssetSource : public Object {
 public:
  using Test = bool (*)(const Asset*);

  /// Also without the extension.
  bool has(const std::string& path) const;
  List<std::string> paths() const;
  /// The asset at the path; without an extension the first that passes the test.
  Ptr<Asset> load(const std::string& path, Test test);

  /// Lets go of assets that nobody else uses; tells whether there was one.
  bool dropUnused();
  /// Ends all loaded assets, or hands them over.
  void endAssets();
  List<Ptr<Asset>> takeAssets();

  /// Ends the asset for all who still hold it.
  static void end(Asset& asset);
  static bool isUsed(const Asset& asset) { return asset.isUsed(); }

 protected:
  struct Item {
    /// What the source itself calls it.
    std::string entry;
    Ptr<Asset> asset;
    /// Made in code: nothing could bring it back.
    bool isPinned = false;
  };
  void add(const std::string& path, Item item);
  virtual std::string read(const std::string& entry) = 0;
  static void introduce(Asset& asset, const std::string& path);

 private:
  List<std::string> candidates(const std::string& path) const;
  Ptr<Asset> load(const std::string& path, Item& item);

  OrderedMap<std::string, Item> items_;
  OrderedMap<std::string, List<std::string>> byShortPath_;
};

/// What was made in code, and files that are nowhere on the disk.
class CodeSource : public AssetSource {
 public:
  void addAsset(const std::string& path, const Ptr<Asset>& asset);
  void addFile(const std::string& path, std::string content);

 private:
  /// The content itself stands in for the entry.
  std::string read(const std::string& content) override { return content; }
};

/// All files below a folder.
class FolderSource : public AssetSource {
 public:
  explicit FolderSource(std::string folder);
  const std::string& folder() const { return folder_; }

 private:
  std::string read(const std::string& entry) override;
  std::string folder_;
};

/// Logs the error that is being handled, with the place in front unless it begins with the file already.
void logFault(const std::string& file, const std::string& place);

/// What the store asks, and what tests have told it.
struct AssetSources {
  static AssetSources& get();

  /// In the order in which they are asked.
  List<Ptr<AssetSource>> all();
  void close(const Ptr<AssetSource>& bundle, bool withAssets);
  void dropUnused();
  /// Of the assets that outlived their bundle; tells whether one went.
  bool dropLeft();

  Ptr<CodeSource> made = make<CodeSource>();
  List<Ptr<AssetSource>> bundles;
  Ptr<FolderSource> builtIn;
  std::string builtInFolder;
  /// Assets that outlive their bundle, until nobody uses them.
  List<Ptr<Asset>> left;
  OrderedSet<std::string> heldBack, broken;
  Delegate<void()> letGo;
};

}  // namespace engine

/*
 * Loads assets from a table of paths and keeps them there, so a later load gives the same object.
 * The public load goes through the candidates for a path; the private one reads the bytes, makes
 * the asset and lets it read itself. dropUnused releases assets, takeAssets hands them over, and
 * endAssets ends them for everybody.
 */
#include "engine/assets/AssetSource.h"

#include "engine/assets/AssetKind.h"
#include "engine/assets/AssetPath.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"

namespace engine {

void logFault(const std::string& file, const std::string& place) {
  const std::string message = currentErrorMessage();
  Log::error(message.starts_with(file + ":") ? message : concat(place, ": ", message));
}

namespace {

/// An asset that names another loads it inside its own load.
class LoadDepth {
 public:
  LoadDepth() {
    // Throws before counting, since the destructor doesn't run for a failed constructor.
    if (depth() == kDeepest) throw FormatError(concat("assets name each other more than ", kDeepest, " deep"));
    ++depth();
  }
  ~LoadDepth() { --depth(); }

 private:
  static constexpr int kDeepest = 48;
  struct State {
    int depth = 0;
  };
  static int& depth() { return processState<State>().depth; }
};

}  // namespace

bool AssetSource::has(const std::string& path) const { return items_.contains(path) || byShortPath_.contains(path); }

List<std::string> AssetSource::paths() const {
  List<std::string> paths;
  for (const auto& [path, item] : items_) paths.add(path);
  return paths;
}

void AssetSource::add(const std::string& path, Item item) {
  // Replacing an item must not list its path twice. "ui/common.atlas" and "ui/common.png" both
  // stand under "ui/common".
  if (!items_.contains(path)) byShortPath_[AssetPath::withoutExtension(path)].add(path);
  items_[path] = std::move(item);
}

List<std::string> AssetSource::candidates(const std::string& path) const {
  if (items_.contains(path)) return {path};
  return byShortPath_.valueOr(path, {});
}

Ptr<Asset> AssetSource::load(const std::string& path, Test test) {
  for (const std::string& candidate : candidates(path)) {
    Ptr<Asset> asset = load(candidate, items_.at(candidate));
    if (asset && test(asset.get())) return asset;
  }
  return nullptr;
}

Ptr<Asset> AssetSource::load(const std::string& path, Item& item) {
  // A pinned item has nothing to read, so once its asset is taken it gives none.
  if (item.asset || item.isPinned) return item.asset;
  try {
    const LoadDepth depth;
    const std::string bytes = read(item.entry);
    const auto create = AssetKind::find(AssetPath::extension(path));
    if (!create) throw FormatError("no kind of assets has this extension");
    const Ptr<Asset> asset = create(bytes);
    introduce(*asset, path);
    // Entered before reading, so a circle of references gets this object instead of loading
    // without end.
    item.asset = asset;
    asset->readBytes(bytes);
  } catch (...) {
    logFault(path, path);
    // Taken out of the item again, so the next load makes a new attempt.
    if (item.asset) end(*std::exchange(item.asset, nullptr).raw());
  }
  return item.asset;
}

void AssetSource::introduce(Asset& asset, const std::string& path) {
  asset.path_ = path;
  if (asset.name_.empty()) asset.name_ = AssetPath::name(path);
}

void AssetSource::end(Asset& asset) {
  const Ptr<Asset> held(&asset);
  guard([&] { asset.onUnload(); }, held);
  asset.markDead();
}

bool AssetSource::dropUnused() {
  bool found = false;
  for (auto& [path, item] : items_) {
    // Asked through the stored pointer, because a copy would raise the count that isUsed compares
    // with 1.
    if (!item.asset.raw() || item.isPinned || item.asset.raw()->isUsed()) continue;
    item.asset = nullptr;
    found = true;
  }
  return found;
}

void AssetSource::endAssets() {
  // The table is emptied first, so an onUnload that changes it doesn't disturb this walk.
  for (const auto& asset : takeAssets()) end(*asset.raw());
}

List<Ptr<Asset>> AssetSource::takeAssets() {
  List<Ptr<Asset>> assets;
  for (auto& [path, item] : items_) {
    if (item.asset) assets.add(std::exchange(item.asset, nullptr));
  }
  return assets;
}

}  // namespace engine

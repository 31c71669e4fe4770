/*
 * Finds the asset at a path by asking several sources in turn; the first that delivers one wins.
 * Paths are put in lower case on the way in, which the keys of all sources rely on. AssetSources
 * holds the shared state: the sources, the paths held back or broken, and the assets left from
 * closed bundles. registerAssets ties extensions to classes and must run before such files are
 * loaded.
 */
#include "engine/assets/AssetStore.h"

#include "engine/assets/AssetKind.h"
#include "engine/assets/AssetPath.h"
#include "engine/assets/AssetSource.h"
#include "engine/assets/DataFile.h"
#include "engine/assets/SceneFile.h"
#include "engine/assets/Template.h"
#include "engine/base/Log.h"
#include "engine/base/ProcessState.h"
#include "engine/base/Text.h"
#include "engine/base/TypeRegistry.h"
#include "engine/device/FileStore.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"

namespace engine {
namespace {

std::string keyOf(std::string_view path) { return lowerText(std::string(path)); }

// Takes the pointer by reference, since a copy would count as another user.
bool isUnused(const Ptr<Asset>& asset) { return !AssetSource::isUsed(*asset.raw()); }

/// The builder of the scene file that is called like the scene, in whatever folder it lies.
SceneSet::Builder findScene(const std::string& name) {
  const std::string wanted = keyOf(name);
  for (const auto& source : AssetSources::get().all()) {
    for (const std::string& path : source->paths()) {
      if (AssetPath::extension(path) != "scene" || AssetPath::name(path) != wanted) continue;
      // A file that doesn't load is passed over, and the search goes on with the next of that
      // name.
      if (const Ptr<SceneFile> file = AssetStore::load<SceneFile>(path)) return bind(file, &SceneFile::build);
    }
  }
  return nullptr;
}

}  // namespace

// ---- Sources

AssetSources& AssetSources::get() { return processState<AssetSources>(); }

List<Ptr<AssetSource>> AssetSources::all() {
  const std::string folder =
      builtInFolder.empty() ? FileStore::folder(FileStore::Folder::Package) + "/Resources" : builtInFolder;
  // The source is kept while the folder stays the same, because it holds the loaded assets and
  // making it lists the folder again.
  if (!builtIn || builtIn->folder() != folder) builtIn = make<FolderSource>(folder);
  // What code made comes first, so it can stand in for a file with the same path in a bundle or
  // the built-in folder.
  List<Ptr<AssetSource>> sources{made};
  sources.addRange(bundles);
  sources.add(builtIn);
  return sources;
}

void AssetSources::close(const Ptr<AssetSource>& bundle, bool withAssets) {
  bundles.remove(bundle);
  if (withAssets) {
    bundle->endAssets();
  } else {
    // Nothing is ended here: assets still in use move to left and stay alive for their holders.
    // Passes repeat until one removes nothing, as an asset that goes may free another in the list.
    List<Ptr<Asset>> assets = bundle->takeAssets();
    while (assets.removeIf(&isUnused) > 0) continue;
    left.addRange(assets);
  }
}

bool AssetSources::dropLeft() {
  return left.removeIf(&isUnused) > 0;
}

// What goes may have been the last to use something else.
void AssetSources::dropUnused() {
  for (bool again = true; again;) {
    again = dropLeft();
    // The call stands before the "or" so that each source is asked even when again is already
    // true.
    for (const auto& source : all()) again = source->dropUnused() || again;
  }
}

void CodeSource::addAsset(const std::string& path, const Ptr<Asset>& asset) {
  introduce(*asset, path);
  // The last value pins the asset: load returns it without calling read, and dropUnused passes
  // over it.
  add(path, {"", asset, true});
}
// Not pinned, because the content stays in the entry and the asset can be made from it again.
void CodeSource::addFile(const std::string& path, std::string content) { add(path, {std::move(content), nullptr}); }

FolderSource::FolderSource(std::string folder) : folder_(std::move(folder)) {
  if (!FileStore::isFolder(folder_)) return;
  for (const std::string& file : FileStore::list(folder_, true)) {
    // The key is in lower case but the entry keeps the spelling of the disk, which reading may
    // need: "UI/Common.atlas" is found as "ui/common.atlas". Files that appear after this listing
    // aren't known.
    if (!file.ends_with('/')) add(keyOf(file), {file, nullptr});
  }
}
std::string FolderSource::read(const std::string& entry) { return FileStore::read(concat(folder_, "/", entry)); }

// ---- Store

Ptr<Asset> AssetStore::find(std::string_view path, Test test) {
  const std::string key = keyOf(path);
  if (AssetSources::get().broken.contains(key)) return nullptr;
  for (const auto& source : AssetSources::get().all()) {
    if (Ptr<Asset> asset = source->load(key, test)) return asset;
  }
  return nullptr;
}

Ptr<AssetRequest> AssetStore::findLater(std::string_view path, Test test) {
  // The closure owns a string, since the text behind the view may be gone when the load runs.
  return Ptr<AssetRequest>(new AssetRequest(path, [path = std::string(path), test] { return find(path, test); }));
}

bool AssetStore::has(std::string_view path) {
  const std::string key = keyOf(path);
  if (AssetSources::get().broken.contains(key)) return false;
  for (const auto& source : AssetSources::get().all()) {
    if (source->has(key)) return true;
  }
  return false;
}

void AssetStore::setBuiltInFolder(std::string folder) { AssetSources::get().builtInFolder = std::move(folder); }

void AssetStore::unloadUnused() {
  // The callbacks come first, so that references they give up already count when unused assets are
  // dropped.
  for (const auto& letGo : AssetSources::get().letGo.split()) guard(letGo);
  AssetSources::get().dropUnused();
}

void AssetStore::addLetGo(const Delegate<void()>& letGo) { AssetSources::get().letGo += letGo; }

void AssetStore::add(std::string_view path, const Ptr<Asset>& asset) {
  AssetSources::get().made->addAsset(keyOf(path), asset);
}
void AssetStore::addFile(std::string_view path, std::string content) {
  AssetSources::get().made->addFile(keyOf(path), std::move(content));
}
void AssetStore::holdBack(std::string_view path) { AssetSources::get().heldBack.add(keyOf(path)); }
void AssetStore::letGo(std::string_view path) { AssetSources::get().heldBack.remove(keyOf(path)); }
void AssetStore::breakPath(std::string_view path) { AssetSources::get().broken.add(keyOf(path)); }

// ---- Requests

AssetRequest::AssetRequest(std::string_view path, Delegate<Ptr<Asset>()> load)
    : Request(Kind::Asset), path_(keyOf(path)), load_(std::move(load)) {
  // Comes after path_ and load_ are set, since poll reads path_.
  begin();
}

bool AssetRequest::poll() {
  // Answers false until letGo takes the path off the list.
  if (AssetSources::get().heldBack.contains(path_)) return false;
  finish();
  return true;
}

// ---- Registration

void registerAssets() {
  TypeBuilder<Asset>("Asset").property("name", &Asset::name, &Asset::setName).property("path", &Asset::path);
  TypeBuilder<Template>("Template").base<Asset>().property("object", &Template::object);
  TypeBuilder<DataFile>("DataFile").base<Asset>().property("bytes", &DataFile::bytes);
  AssetKind::add<Template>({"prefab"});
  AssetKind::add<SceneFile>({"scene"});
  for (const char* extension : DataFile::kExtensions) AssetKind::add<DataFile>({extension});
  // The class isn't known until the bytes are there, so this uses the overload with a function.
  AssetKind::add({"asset"}, &AssetKind::createNamed);
  SceneSet::addSource(&findScene);
}

}  // namespace engine

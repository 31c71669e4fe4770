/*
 * Opens bundles and shares one content among all handles on the same file. Opening first looks
 * through the registered contents and reads the archive and its manifest only when none matches.
 * The first handle registers the content with the asset sources, which makes its assets findable,
 * and closing the last one takes it out again. Requests for later end up in the same open and find
 * as direct calls.
 */
#include "engine/assets/BundleFile.h"

#include "engine/assets/AssetSource.h"
#include "engine/base/Error.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/data/ZipArchive.h"
#include "engine/device/FileStore.h"

namespace engine {

/// What all that have the file open share.
class BundleFile::Content : public AssetSource {
 public:
  // The argument has been moved away by the time the archive is opened, so it is opened from the
  // member. This needs file_ to be declared before archive_.
  explicit Content(std::string file) : file_(std::move(file)), archive_(ZipArchive::open(file_)) {
    if (!archive_.has("manifest.txt")) throw FormatError("the bundle has no manifest.txt");
    const auto lines = splitText(archive_.read("manifest.txt", kLargestManifest), "\n");
    for (size_t i = 0; i < lines.size(); ++i) {
      // Empty lines are skipped but counted, so the number in the log is the line in the manifest,
      // starting at 1.
      if (!lines[i].empty()) addLine(lines[i], static_cast<int>(i) + 1);
    }
  }

  const std::string& file() const { return file_; }
  // Handles that have the file open, not references to this object. It starts at 0 and the first
  // handle makes it 1.
  int users = 0;

 private:
  static constexpr size_t kLargestManifest = 2 << 20;

  // One asset a line: its path, its kind and the entry of the archive.
  void addLine(const std::string& line, int number) {
    const auto parts = splitText(line, "\t");
    // A line that is malformed or names a missing entry is logged and left out. An entry named
    // twice throws instead, which ends the opening of the whole bundle.
    if (parts.size() == 3 && archive_.has(parts[2])) {
      // Each name would hold a copy of its own.
      if (!named_.add(parts[2])) throw FormatError(concat("the manifest names the entry ", parts[2], " twice"));
      add(lowerText(parts[0]), {parts[2], nullptr});
    } else {
      Log::error(
          concat(file_, "/manifest.txt:", number, ": ",
                 parts.size() == 3 ? "the archive has no entry " + parts[2] : "wanted a path, a kind and an entry"));
    }
  }
  std::string read(const std::string& entry) override { return archive_.read(entry); }

  std::string file_;
  ZipArchive archive_;
  OrderedSet<std::string> named_;
};

BundleFile::BundleFile(std::string path, Ptr<Content> content) : path_(std::move(path)), content_(std::move(content)) {
  auto& bundles = AssetSources::get().bundles;
  if (++content_->users == 1) bundles.add(content_);
}

// Loaded assets live on with their users. After an explicit close this does nothing.
BundleFile::~BundleFile() { close(false); }

Ptr<BundleFile> BundleFile::open(const std::string& path) {
  AssetSources& sources = AssetSources::get();
  if (sources.broken.contains(lowerText(path))) return nullptr;
  const std::string file = FileStore::pathOf(path);
  if (!FileStore::isFile(file)) return nullptr;
  for (const auto& bundle : sources.bundles) {
    const Ptr<Content> content = as<Content>(bundle);
    // Compared by the resolved file, so two different paths that lead to the same file share one
    // content.
    if (content->file() == file) return Ptr<BundleFile>(new BundleFile(path, content));
  }
  try {
    return Ptr<BundleFile>(new BundleFile(path, make<Content>(file)));
  } catch (...) {
    logFault(path, path);
    return nullptr;
  }
}

Ptr<BundleRequest> BundleFile::openLater(const std::string& path) {
  return Ptr<BundleRequest>(new BundleRequest(path));
}

List<std::string> BundleFile::assetPaths() const { return content_ ? content_->paths() : List<std::string>(); }

Ptr<Asset> BundleFile::find(std::string_view path) {
  const std::string key = lowerText(std::string(path));
  if (!content_ || AssetSources::get().broken.contains(key)) return nullptr;
  // Takes an asset of any class; the cast in load turns a wrong one into none.
  return content_->load(key, [](const Asset*) { return true; });
}

Ptr<AssetRequest> BundleFile::loadLater(std::string_view path) {
  // The request holds the handle, so dropping the last outside pointer does not close the bundle
  // before the load. The path is copied because the view may not live that long. After an explicit
  // close the request yields none.
  const Ptr<BundleFile> self(this);
  return Ptr<AssetRequest>(new AssetRequest(path, [self, path = std::string(path)] { return self->find(path); }));
}

List<Ptr<Asset>> BundleFile::loadAll() {
  List<Ptr<Asset>> assets;
  for (const std::string& path : assetPaths()) {
    // Assets that cannot be loaded are left out, so the list may be shorter than that of the
    // paths.
    if (const Ptr<Asset> asset = find(path)) assets.add(asset);
  }
  return assets;
}

void BundleFile::close(bool withAssets) {
  // Emptying the member first makes a second close do nothing, so each handle is counted down
  // once. The local pointer keeps the content alive during the call.
  const Ptr<Content> content = std::exchange(content_, nullptr);
  // The choice about the assets counts only for the last handle; an earlier one that asks for
  // their destruction just lets go.
  if (content && --content->users == 0) AssetSources::get().close(content, withAssets);
}

// ---- BundleRequest

BundleRequest::BundleRequest(std::string path) : Request(Kind::Bundle), path_(std::move(path)) { begin(); }

Ptr<BundleFile> BundleRequest::bundle() {
  completeNow();
  return result_;
}

bool BundleRequest::poll() {
  // A path that is held back leaves the request waiting; otherwise the whole opening happens
  // within this one call.
  if (AssetSources::get().heldBack.contains(lowerText(path_))) return false;
  finish();
  return true;
}

void BundleRequest::finish() { result_ = BundleFile::open(path_); }

}  // namespace engine

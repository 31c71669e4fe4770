/*
 * Turns addresses into paths and works on whole files there, reporting failures as IoError with
 * the path and the reason. The folders, the paths marked as broken and a counter for file names
 * belong to the state of the process. Its lock is held only to look at or change the first two,
 * not while files are read or written. Writing goes through a neighbouring file and a move, while
 * appending works on the file itself.
 */
#include "engine/device/FileStore.h"

#include <algorithm>
#include <atomic>
#include <filesystem>
#include <fstream>
#include <map>
#include <mutex>
#include <set>

#include "engine/base/Error.h"
#include "engine/base/ProcessState.h"
#include "engine/base/Text.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

class TemporaryFolder {
 public:
  TemporaryFolder() : path_(fs::temp_directory_path() / "run-XXXXXX") {
    // mkdtemp makes the folder and writes the name it chose over the six X, in place.
    if (!mkdtemp(path_.data())) throw IoError(concat("cannot make the folder ", path_));
  }
  ~TemporaryFolder() {
    std::error_code ignored;
    fs::remove_all(path_, ignored);
  }
  const std::string& path() const { return path_; }

 private:
  std::string path_;
};

struct Folders {
  Folders() {
    // Static although a reset clears everything else: it has to go when the process ends, not before.
    static const TemporaryFolder root;
    // The root outlives the states, so a new state has to clear away the files of the one before.
    for (const auto& old : fs::directory_iterator(root.path())) fs::remove_all(old.path());
    // In the order of FileStore::Folder, whose number is the index into paths. Only the paths are
    // set here; the first write makes the folder.
    static constexpr const char* kNames[] = {"persistent", "cache", "package", "project"};
    for (const char* name : kNames) paths.push_back(root.path() + "/" + name);
  }

  // Guards paths and broken; written is atomic and needs no lock.
  std::mutex lock;
  std::vector<std::string> paths;
  std::set<std::string> broken;
  std::atomic<int> written{0};
};

[[noreturn]] void fail(const char* what, const std::string& path, const std::error_code& cause) {
  throw IoError(concat("cannot ", what, " ", path, ": ", cause.message()));
}
// A stream need not set errno. Callers clear it first so that no older failure is reported, and
// EIO stands in when it is still 0.
std::error_code lastError() { return {errno ? errno : EIO, std::generic_category()}; }

void makeFolderOf(const std::string& path) {
  const fs::path parent = fs::path(path).parent_path();
  // A bare file name has no parent, and there is nothing to make.
  if (!parent.empty()) FileStore::makeFolder(parent);
}

void writeTo(const std::string& path, std::string_view bytes, std::ios::openmode mode) {
  errno = 0;
  std::ofstream file(path, std::ios::binary | mode);
  file.write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
  // Closing writes out what is still buffered, so a full disk may show only here. Hence the check
  // comes after it.
  file.close();
  if (!file) fail("write", path, lastError());
}

}  // namespace

std::string FileStore::folder(Folder folder) {
  auto& folders = processState<Folders>();
  const std::lock_guard hold(folders.lock);
  return folders.paths[static_cast<size_t>(folder)];
}

// Slashes at the end go, since paths are joined with one: "/data//" becomes "/data". A lone "/"
// stays.
void FileStore::setFolder(Folder folder, std::string path) {
  while (path.size() > 1 && path.back() == '/') path.pop_back();
  auto& folders = processState<Folders>();
  const std::lock_guard hold(folders.lock);
  folders.paths[static_cast<size_t>(folder)] = std::move(path);
}

// For a package address only the part after "!/assets/" counts: "a/b.txt" there leads to "a/b.txt"
// in the package folder. A plain path comes back unchanged, so methods may pass on a path that was
// already resolved.
std::string FileStore::pathOf(const std::string& address) {
  constexpr std::string_view kArchive = "jar:file://", kFile = "file://", kAssets = "!/assets/";
  if (address.starts_with(kArchive)) {
    const size_t inside = address.find(kAssets);
    if (inside == std::string::npos) throw InvalidArgument(concat("no address of a package file: ", address));
    return concat(folder(Folder::Package), "/", address.substr(inside + kAssets.size()));
  }
  return address.starts_with(kFile) ? address.substr(kFile.size()) : address;
}

std::string FileStore::read(const std::string& address) {
  // Before the lock is taken: pathOf may call folder, which takes the same lock, and the mutex
  // cannot be locked twice by one thread.
  const std::string path = pathOf(address);
  {
    auto& folders = processState<Folders>();
    const std::lock_guard hold(folders.lock);
    if (folders.broken.contains(path)) fail("read", path, std::make_error_code(std::errc::io_error));
  }
  // Opening a folder as a stream can succeed on some systems, so it is ruled out first.
  if (isFolder(path)) fail("read", path, std::make_error_code(std::errc::is_a_directory));
  errno = 0;
  std::ifstream file(path, std::ios::binary);
  if (!file) fail("read", path, lastError());
  std::string bytes;
  // The last piece is usually short: read then fails, but gcount still tells what came. 70000
  // bytes arrive as 65536 and 4464, and the next round gets 0 and ends.
  for (char piece[1 << 16]; file.read(piece, sizeof piece) || file.gcount() > 0;) {
    bytes.append(piece, static_cast<size_t>(file.gcount()));
  }
  // Reaching the end sets the other failure bits too; only this one means a reading error.
  if (file.bad()) fail("read", path, lastError());
  return bytes;
}

std::optional<std::string> FileStore::tryRead(const std::string& path) {
  try {
    return read(path);
  } catch (const std::exception&) {
    return std::nullopt;
  }
}

void FileStore::write(const std::string& address, std::string_view bytes) {
  // Several threads may write the same file: each beside it in a place of its own, and the last one counts.
  const std::string path = pathOf(address), beside = concat(path, ".new", ++processState<Folders>().written);
  makeFolderOf(path);
  try {
    writeTo(beside, bytes, std::ios::trunc);
    // A rename within one folder replaces the old file in a single step, so readers find either
    // the old content or the new.
    move(beside, path);
  } catch (...) {
    // Cleaning up must not throw, or its error would take the place of the real one.
    std::error_code ignored;
    fs::remove(beside, ignored);
    throw;
  }
}

void FileStore::append(const std::string& address, std::string_view bytes) {
  const std::string path = pathOf(address);
  makeFolderOf(path);
  writeTo(path, bytes, std::ios::app);
}

bool FileStore::isFile(const std::string& path) {
  std::error_code ignored;
  return fs::is_regular_file(pathOf(path), ignored);
}

bool FileStore::isFolder(const std::string& path) {
  std::error_code ignored;
  return fs::is_directory(pathOf(path), ignored);
}

int64_t FileStore::size(const std::string& path) {
  std::error_code cause;
  const auto size = fs::file_size(pathOf(path), cause);
  return cause ? -1 : static_cast<int64_t>(size);
}

List<std::string> FileStore::list(const std::string& address, bool withSubfolders) {
  const std::string folder = pathOf(address);
  List<std::string> found;
  std::error_code cause;
  fs::recursive_directory_iterator next(folder, cause);
  // A failed step also turns the iterator into the end, so the cause is checked once, after the
  // loop.
  for (; !cause && next != fs::end(next); next.increment(cause)) {
    const bool isFolder = next->is_directory();
    // Has to be said before the next step, which would otherwise enter the folder.
    if (!withSubfolders) next.disable_recursion_pending();
    found.add(next->path().lexically_relative(folder).string() + (isFolder ? "/" : ""));
  }
  if (cause) fail("list", folder, cause);
  found.sort();
  return found;
}

void FileStore::makeFolder(const std::string& path) {
  std::error_code cause;
  fs::create_directories(pathOf(path), cause);
  if (cause) fail("make the folder", path, cause);
}

bool FileStore::remove(const std::string& path) {
  std::error_code cause;
  // A missing path is no error here but a count of 0, and so the answer is false.
  const auto count = fs::remove_all(pathOf(path), cause);
  if (cause) fail("remove", path, cause);
  return count > 0;
}

void FileStore::move(const std::string& from, const std::string& to) {
  makeFolderOf(pathOf(to));
  std::error_code cause;
  fs::rename(pathOf(from), pathOf(to), cause);
  if (cause) fail("move", from, cause);
}

void FileStore::breakFile(const std::string& address) {
  const std::string path = pathOf(address);
  auto& folders = processState<Folders>();
  const std::lock_guard hold(folders.lock);
  folders.broken.insert(path);
}

}  // namespace engine

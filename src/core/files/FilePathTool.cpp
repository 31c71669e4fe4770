#include "core/files/FilePathTool.h"

#include <cmath>
#include <sstream>

#include "core/files/BrelmFileUtil.h"
#include "core/files/HeadUtil.h"
#include "core/files/SmallPkgFolder.h"
#include "core/settings/BrApplication.h"
#include "core/text/TextData.h"
#include "engine/data/Cipher.h"
#include "engine/data/ZipArchive.h"
#include "engine/device/DeviceFacts.h"
#include "engine/device/FileStore.h"
#include "engine/device/WebRequest.h"
#include "engine/scene/Routine.h"
#include "records/Codec.h"

namespace brelm {
namespace {

using Folder = FileStore::Folder;

struct Roots {
  std::string m_cachePath, m_streamPath;
};

/// The first of the files that is there, else the last.
std::string firstFile(std::initializer_list<std::string> paths) {
  for (const std::string& path : paths) {
    if (FileStore::isFile(path)) return path;
  }
  return *(paths.end() - 1);
}

/// The developer's sources, which the program reads in its editor only.
std::string sourcePath(std::string_view path) { return concat(FileStore::folder(Folder::Project), "/Morva/", path); }

/// A number of bytes in the largest unit that it exceeds, with the text that names the unit.
struct Size {
  float count;
  int text;
};
Size sizeOf(float bytes) {
  static constexpr Size kUnits[] = {{1 << 30, 11014600}, {1 << 20, 11014601}, {1 << 10, 11014602}};
  for (const Size& unit : kUnits) {
    if (bytes > unit.count) return {std::round(bytes / unit.count * 100) / 100, unit.text};
  }
  return {bytes, 11014603};
}

/// Errors of the game's own records are logged and go no further.
template <class Work>
bool reporting(Work work) {
  try {
    work();
    return true;
  } catch (...) {
    const ErrorReport error = currentError();
    Log::error(concat("SaveFile:", error.type, ": ", error.message, "\n", error.stack));
    return false;
  }
}

/// Whether a name in an archive leads out of the folder that it is unpacked into.
bool isOutside(std::string_view name) {
  const auto parts = splitText(replaceText(std::string(name), "\\", "/"), "/");
  return name.starts_with('/') || std::find(parts.begin(), parts.end(), "..") != parts.end();
}

const std::string& bytesOf(WebRequest& request) { return request.bytes(); }
const std::string& errorOf(WebRequest& request) { return request.error(); }
FilePathTool::RequestCallBack handOver(const FilePathTool::TextCallBack& callBack,
                                       const std::string& (*part)(WebRequest&)) {
  if (!callBack) return {};
  return [=](const Ptr<WebRequest>& request) { callBack(part(*request)); };
}

}  // namespace

const std::string& FilePathTool::CachePath() {
  std::string& path = processState<Roots>().m_cachePath;
  if (path.empty()) {
    const bool isTemporary = DeviceFacts::current().platform == Platform::IPhone && BrApplication::isUnderReview();
    path = FileStore::folder(isTemporary ? Folder::Cache : Folder::Persistent);
  }
  return path;
}

const std::string& FilePathTool::StreamPath() {
  std::string& path = processState<Roots>().m_streamPath;
  if (path.empty()) path = FileStore::folder(Folder::Package);
  return path;
}

void FilePathTool::SetStreamPath(std::string path) { processState<Roots>().m_streamPath = std::move(path); }

std::string FilePathTool::GetRealPath(std::string_view path, bool needSeparator) {
  const char* joint = needSeparator ? "/" : "";
  return firstFile({concat(CachePath(), joint, path), concat(FileStore::folder(Folder::Package), joint, path)});
}

std::string FilePathTool::GetMapfilePath(std::string_view mapName, bool) {
  return GetMapDataPath(concat(mapName, ".mapFile"));
}

std::string FilePathTool::GetMapDataPath(std::string_view fileName) {
  const std::string file = concat("/MapFile/", fileName);
  return firstFile({CachePath() + file, concat(CachePath(), "/", kSmallPkgFolder, file), StreamPath() + file});
}

std::string FilePathTool::GetJsonPath(std::string_view path) {
  return DeviceFacts::current().platform == Platform::WindowsEditor ? sourcePath(path) : GetRealPath(path);
}

std::string FilePathTool::LuaPath(std::string_view name, bool& needCry, bool isMorva, std::string_view endWith,
                                  std::string_view subPath) {
  if (name.ends_with(endWith)) name = name.substr(0, name.rfind('.'));
  const std::string file = replaceText(std::string(name), ".", "/") + std::string(endWith);
  const std::string updated = concat(CachePath(), "/", subPath, "/", file);
  const bool isUpdated = FileStore::isFile(updated);
  needCry = isUpdated || !isMorva || !DeviceFacts::current().isEditor();
  if (isUpdated) return updated;
  return needCry ? concat(StreamPath(), "/", subPath, "/", file) : sourcePath("Script/Lua/" + file);
}

std::optional<std::string> FilePathTool::ReadFile(const std::string& path) {
  const bool isInArchive =
      DeviceFacts::current().platform == Platform::Android && path.find(StreamPath()) != std::string::npos;
  return isInArchive ? BrelmFileUtil::ReadFile(path) : ReadFileStream(path);
}

std::optional<std::string> FilePathTool::ReadFileStream(const std::string& path) {
  auto bytes = FileStore::tryRead(path);
  if (!bytes) Log::plain("ReadFileStream Read file failed! " + path);
  return bytes;
}

bool FilePathTool::SaveFileBytes(const std::string& path, std::string_view bytes) {
  return guard([&] { FileStore::write(path, bytes); });
}

Ptr<Record> FilePathTool::LoadFile(std::string_view fileName, const RecordClass& type) {
  const std::string path = concat(CachePath(), "/", fileName);
  if (!FileStore::isFile(path)) return {};
  Ptr<Record> record;
  reporting([&] {
    const std::string bytes = FileStore::read(path);
    int offset = 0, length = 0;
    if (!HeadUtil::IsContains(bytes, offset, length)) return;
    record = decode(type, std::string_view(bytes).substr(static_cast<size_t>(offset), static_cast<size_t>(length)));
  });
  return record;
}

bool FilePathTool::SaveFile(std::string_view fileName, const Ptr<Record>& record) {
  if (!record) return false;
  return reporting([&] {
    std::ostringstream framed;
    HeadUtil::WriteDatas(encode(*record), &framed);
    FileStore::write(concat(CachePath(), "/", fileName), framed.str());
  });
}

std::string FilePathTool::GetMD5(std::string_view bytes) { return Cipher::hex(Cipher::md5(bytes)); }
std::string FilePathTool::GenMD5(const std::string& path) { return upperText(Cipher::hex(Cipher::md5OfFile(path))); }
bool FilePathTool::VerifyMD5(const std::string& path, std::string_view expected) { return GenMD5(path) == expected; }

float FilePathTool::ChangeUnit(float bytes) { return sizeOf(bytes).count; }
std::string FilePathTool::GetStrUnit(float bytes) {
  const Size size = sizeOf(bytes);
  return TextData::GetText(size.text, {numberText(size.count)});
}

void FilePathTool::FastZipCompress(const std::string& path) {
  ZipWriter archive;
  for (const std::string& name : FileStore::list(path, true)) {
    if (name.ends_with('/')) {
      archive.addFolder(name);
    } else {
      archive.addFile(name, concat(path, "/", name));
    }
  }
  archive.save(path + ".zip");
}

void FilePathTool::FastZipUnCompress(const std::string& path) {
  const std::string folder = path.substr(0, path.size() - std::min<size_t>(path.size(), 4));
  const ZipArchive archive = ZipArchive::open(path);
  for (const ZipArchive::Entry& entry : archive.entries()) {
    if (isOutside(entry.name)) throw FormatError(concat(path, " wants to write outside its folder: ", entry.name));
    const std::string target = concat(folder, "/", entry.name);
    if (entry.isFolder) {
      FileStore::makeFolder(target);
    } else {
      FileStore::write(target, archive.read(entry.name));
    }
  }
}

Routine FilePathTool::WWWDownloadFile(std::string address, RequestCallBack success, RequestCallBack failure) {
  const Ptr<WebRequest> request = WebRequest::get(address);
  while (!request->isDone()) co_yield endOfFrame;
  HandleWWWDownload(request, success, failure);
}

Routine FilePathTool::WWWDownloadBytes(std::string address, TextCallBack success, TextCallBack failure) {
  return WWWDownloadFile(std::move(address), handOver(success, bytesOf), handOver(failure, bytesOf));
}

Routine FilePathTool::WWWDownloadText(std::string address, TextCallBack success, TextCallBack failure) {
  return WWWDownloadFile(std::move(address), handOver(success, bytesOf), handOver(failure, errorOf));
}

void FilePathTool::HandleWWWDownload(const Ptr<WebRequest>& request, const RequestCallBack& success,
                                     const RequestCallBack& failure) {
  const bool hasFailed = !request->error().empty();
  if (hasFailed) Log::plain(request->error());
  if (const RequestCallBack& callBack = hasFailed ? failure : success) callBack(request);
}

}  // namespace brelm

#include "update/SmallPkgDownloadInfo.h"

#include "core/files/JsonMgr.h"
#include "update/downloads/LocalPath.h"

namespace brelm {
namespace {

SmallPkgInfo archiveOf(const Json& entry) {
  const auto number = [&](const char* key) { return entry.has(key) ? entry[std::string_view(key)].integer() : 0; };
  SmallPkgInfo archive{JsonMgr::GetStrValue(entry, "md5"), JsonMgr::GetStrValue(entry, "file"), number("size"),
                       number("originalSize"), static_cast<int>(number("level"))};
  localPath(archive.file);
  JsonMgr::TryGetJsonBool(entry, "isDone", archive.isDone);
  if (const Json* files = entry.find("fileList"); files && !files->isNull()) {
    for (const Json& file : files->items()) archive.fileList.add(file.text());
  }
  return archive;
}

}  // namespace

SmallPkgDownloadInfo SmallPkgDownloadInfo::From(const std::string& text) {
  const Json description = Json::parse(text);
  SmallPkgDownloadInfo info{JsonMgr::GetStrValue(description, "version")};
  if (!JsonMgr::TryGetJsonInt(description, "jobNum", info.jobNum)) throw FormatError("\"jobNum\" is no number");
  OrderedSet<std::string> names;
  for (const Json& entry : description["fullPkgs"].items()) {
    info.fullPkgs.add(archiveOf(entry));
    if (!names.add(info.fullPkgs.back().file)) throw FormatError(info.fullPkgs.back().file + " is listed twice");
  }
  return info;
}

Json SmallPkgDownloadInfo::ToJson() const {
  Json archives = Json::list();
  for (const SmallPkgInfo& archive : fullPkgs) {
    Json files = Json::list();
    for (const std::string& file : archive.fileList) files.add(file);
    archives.add(Json::object({{"md5", archive.md5},
                               {"size", archive.size},
                               {"originalSize", archive.originalSize},
                               {"file", archive.file},
                               {"level", archive.level},
                               {"isDone", archive.isDone},
                               {"fileList", files}}));
  }
  return Json::object({{"version", version}, {"jobNum", concat(jobNum)}, {"fullPkgs", archives}});
}

bool StreammingLevelConfig::AddConfig(const SmallPkgInfo& archive) {
  if (CheckFileIsInConfig(archive)) list.add(archive);
  return CheckFileIsInConfig(archive);
}

void StreammingLevelConfig::SetFileDone(const std::string& file) {
  for (SmallPkgInfo& archive : list) archive.isDone |= archive.file == file;
}

}  // namespace brelm

#include "update/launcher/KVconfig.h"

#include "core/files/FilePathTool.h"
#include "core/logging/Debugger.h"
#include "core/settings/BrApplication.h"
#include "engine/device/FileStore.h"

namespace brelm {
namespace {

constexpr char kStringsFile[] = "/loadingTipsInfo.mp";

}  // namespace

std::string KVconfig::GetStrOfList(int id, std::span<const FormatArgument> arguments) {
  if (!Shared().bLoad) LoadCSharpStringConf();
  if (Shared().DicStr.empty()) return "No Load Conf";
  const std::string* text = Shared().DicStr.get(id);
  if (!text) return concat("No KVConfig id:", id);
  try {
    return FormatList(*text, arguments);
  } catch (const FormatError& error) {
    Log::error(concat("can't find local.conf key = ", id, "\n", error.what()));
    return concat("Unknown:", id);
  }
}

void KVconfig::LoadCSharpStringConf() {
  Debugger::Log("LoadCSharpStringConf");
  Shared().DicStr.clear();
  try {
    const std::string copy = concat(FilePathTool::CachePath(), "/AllResources/StreamingAssets/LocalCfg", kStringsFile);
    if (!FileStore::isFile(copy))
      FileStore::write(copy, FileStore::read(concat(BrApplication::streamingAssetsPath(), "/LocalCfg", kStringsFile)));
    OnLoad(FileStore::read(copy));
    Shared().bLoad = true;
    Debugger::Log("LoadCSharpStringConf 配置加载成功");
  } catch (const IoError& error) {
    Log::error(concat("LoadCSharpStringConf 配置加载失败: ", error.what(), "\n", error.stack()));
  }
}

void KVconfig::ReloadData() {
  if (const auto text = FileStore::tryRead(BrApplication::persistentDataPath() + kStringsFile)) OnLoad(*text);
}

void KVconfig::OnLoad(const std::string& text) {
  Debugger::Log("KVconfig OnLoad");
  int number = 0;
  for (const std::string& line : splitText(replaceText(text, "\r\n", "\n"), "\n")) {
    ++number;
    if (textLength(line) < 3 || line.starts_with('#')) continue;
    const size_t colon = line.find(':');
    if (int id = 0; colon != line.npos && parseNumber(line.substr(0, colon), id)) {
      Shared().DicStr[id] = line.substr(colon + 1);
    } else {
      Log::error(concat("int local.conf line = ", number, "\nit does not begin with a number and a colon"));
    }
  }
}

}  // namespace brelm

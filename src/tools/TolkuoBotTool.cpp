/*
 * Posts files to the configured address, either zipped with a tip on failure or raw and silently.
 * Both read the whole file into memory first and do not wait for the answer.
 */
#include "tools/TolkuoBotTool.h"

#include "core/files/FilePathTool.h"
#include "core/settings/ClientConfig.h"
#include "core/time/TimerSys.h"
#include "core/tools/BrelmTools/Diagnostics.h"
#include "engine/device/WebRequest.h"
#include "lua/calls/WindowCalls.h"

namespace brelm {

void TolkuoBotTool::PushFile(const std::string& filePath, const std::string& uploadName, const std::string& key,
                             const std::string& failTip) {
  constexpr int kBestCompression = 9;
  // Players choose a part of the name, and the archive must stay beside the file.
  const std::string name = replaceText(replaceText(uploadName, "/", "_"), "\\", "_");
  const MaybeText archive = BrelmTools::ZipCompressFile(filePath, name, kBestCompression);
  const std::string& url = ClientConfig::Shared().LOG_BOT_URL;
  const auto bytes = !archive.empty() && !url.empty() ? FilePathTool::ReadFile(archive) : std::nullopt;
  // No archive, no address and an unreadable archive all end here, before any request is made.
  if (!bytes) return CSCallLua::AddHintTips(failTip);

  const Ptr<WebRequest> upload = WebRequest::start({.url = concat(url, "?key=", key),
                                                    .method = "POST",
                                                    .headers = {{"Content-Type", "application/zip"}},
                                                    .body = *bytes});
  // Holds the request, so it lives until the timer has seen it done and the outcome is known.
  const auto report = [upload, failTip](int) {
    if (!upload->error().empty()) CSCallLua::AddHintTips(failTip);
  };
  TimerSys::Instance()->AddWaitUntilEvent(report, [upload] { return upload->isDone(); });
}

void TolkuoBotTool::PushFileNoZip(const std::string& filePath, const std::string& key) {
  const std::string& url = ClientConfig::Shared().LOG_BOT_URL;
  const auto bytes = !filePath.empty() && !url.empty() ? FilePathTool::ReadFile(filePath) : std::nullopt;
  // Without a path, an address or a readable file nothing is sent, and the caller is not told.
  if (bytes) WebRequest::start({.url = concat(url, "?key=", key), .method = "POST", .body = *bytes});
}

}  // namespace brelm

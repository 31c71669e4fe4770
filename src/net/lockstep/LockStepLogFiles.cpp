#include "net/lockstep/LockStepLogFiles.h"

#include <filesystem>

#include "core/files/FilePathTool.h"
#include "core/time/LockStep.h"
#include "engine/base/Log.h"

namespace brelm {

std::string LockStepLogFiles::PathOf(const std::string& name) {
  return concat(FilePathTool::CachePath(), "/LockStep/", name, ".json");
}

void LockStepLogFiles::Write(const std::string& name, const std::string& line) {
  const auto [entry, isNew] = m_logFileDic.try_emplace(name);
  std::ofstream& file = entry->second;
  if (isNew) {
    std::error_code ignored;
    std::filesystem::create_directories(std::filesystem::path(PathOf(name)).parent_path(), ignored);
    file.open(PathOf(name), std::ios::binary | std::ios::trunc);
  } else if (!file) {
    return;
  }
  if (!(file << line << '\n')) Log::error("Cannot write " + PathOf(name));
}

void LockStepLogFiles::Flush() {
  for (auto& [name, file] : m_logFileDic) {
    if (file && !file.flush()) Log::error("Cannot write " + PathOf(name));
  }
}

std::optional<std::string> LockStepLogFiles::Close() {
  Flush();
  const bool hasOwnLog = std::exchange(m_logFileDic, {}).contains(LockStep::LOG_NAME);
  return hasOwnLog ? std::optional(PathOf(LockStep::LOG_NAME)) : std::nullopt;
}

}  // namespace brelm

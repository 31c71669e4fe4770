#include "core/files/BrelmFileUtil.h"

#include <atomic>

#include "core/settings/BrApplication.h"
#include "engine/device/FileStore.h"

namespace brelm {
namespace {

struct PackageReader {
  std::atomic<bool> m_stop{false};
};

}  // namespace

// The layer reads the package by address from any thread, so all that is left to prepare is where it lies.
void BrelmFileUtil::Init() { BrApplication::streamingAssetsPath(); }

void BrelmFileUtil::OnAppQuit() { processState<PackageReader>().m_stop = true; }

std::optional<std::string> BrelmFileUtil::LoadFileByData(const std::string& filePath) {
  if (processState<PackageReader>().m_stop) return std::nullopt;
  return WWWLoadFile(filePath);
}

std::optional<std::string> BrelmFileUtil::WWWLoadFile(const std::string& filePath) {
  return FileStore::tryRead(filePath);
}

bool BrelmFileUtil::IsExsits(const std::string& filename) { return !LoadFileByData(filename).value_or("").empty(); }

std::optional<std::string> BrelmFileUtil::ReadAssetFile(const std::string& path) {
  const bool isPackaged = BrApplication::platform() == Platform::Android &&
                          path.find(BrApplication::streamingAssetsPath()) != std::string::npos;
  return isPackaged ? ReadFile(path) : ReadFileStream(path);
}

std::optional<std::string> BrelmFileUtil::ReadAssetString(const std::string& path) {
  std::optional<std::string> text = ReadAssetFile(path);
  if (!text) Log::exception({"IoError", "Cannot read " + path, ""});
  return text;
}

std::optional<std::string> BrelmFileUtil::ReadFileStream(const std::string& path) { return FileStore::tryRead(path); }

void BrelmFileUtil::SaveFile(const std::string& path, std::string_view text) {
  try {
    FileStore::write(path, text);
  } catch (const IoError& error) {
    Log::error(concat("version file error:", error.message()));
  }
}

}  // namespace brelm

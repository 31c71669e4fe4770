/*
 * Hands the text to FileStore; only IoError is caught, and the caller cannot tell that a write
 * failed.
 */
#include "resources/BrelmFileUtil.h"

#include "engine/device/FileStore.h"

namespace brelm {

void BrelmFileUtil::SaveFile(const std::string& path, std::string_view text) {
  try {
    FileStore::write(path, text);
  } catch (const IoError& error) {
    Log::error(concat("version file error:", error.message()));
  }
}

}  // namespace brelm

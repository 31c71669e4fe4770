#pragma once

#include <fstream>

#include "engine/device/FileStore.h"
#include "update/downloads/LocalPath.h"

namespace brelm {

/// A file that is written piece by piece. Its length is always what has been written, which is what a later run goes on
/// from. Failures, a full disk above all, throw IoError.
class GrowingFile {
 public:
  enum class Begin { Anew, AtItsEnd };

  GrowingFile(const std::string& path, Begin begin) : m_path(path) {
    FileStore::makeFolder(folderOf(path));
    m_file.open(path, std::ios::binary | (begin == Begin::Anew ? std::ios::trunc : std::ios::app));
    Write("");
  }

  void Write(std::string_view bytes) {
    if (!m_file.write(bytes.data(), std::ssize(bytes)).flush()) throw IoError(m_path + " cannot be written");
  }

 private:
  const std::string m_path;
  std::ofstream m_file;
};

}  // namespace brelm

#include "update/downloads/CUnzipFile.h"

#include "engine/data/ZipArchive.h"
#include "update/downloads/DownloadLog.h"
#include "update/downloads/GrowingFile.h"

namespace brelm {

void CUnzipFile::BeginUnzip() {
  using enum EnumUnzipStatus;
  m_cancell = false;
  m_unpackFileList.clear();
  m_unzipState = FileStore::isFile(m_fileName) ? EUS_NONE : EUS_FileNotFound;
  if (m_unzipState != EUS_NONE) return;
  try {
    Unpack();
    const bool isWhole = !m_cancell;
    if (isWhole) FileStore::remove(m_fileName);
    m_unzipState = isWhole ? EUS_SUCCESS : EUS_CANCELL;
  } catch (const std::exception& error) {
    DownloadLog::Error("unzip save file:", error.what());
    m_unzipState = EUS_ERROR;
  }
}

void CUnzipFile::Unpack() {
  const ZipArchive archive = ZipArchive::open(m_fileName);
  int64_t written = 0;
  for (int i = 0; i < archive.entries().count() && !m_cancell; ++i) {
    const ZipArchive::Entry& entry = archive.entries()[i];
    if (entry.name.starts_with('/')) throw FormatError(concat("the entry ", entry.name, " lies outside the folder"));
    const std::string path =
        concat(m_direc, "/", localPath(entry.name.substr(0, entry.name.size() - entry.name.ends_with('/'))));
    if (entry.isFolder) {
      FileStore::makeFolder(path);
      continue;
    }
    GrowingFile file(path, GrowingFile::Begin::Anew);
    archive.read(i, size_t{1} << 20, [&](std::string_view piece) {
      if (m_cancell) return false;
      file.Write(piece);
      written += std::ssize(piece);
      m_rate = written < m_totalSize ? static_cast<float>(written) / m_totalSize : 1;
      return true;
    });
    m_unpackFileList.add(path);
  }
}

}  // namespace brelm

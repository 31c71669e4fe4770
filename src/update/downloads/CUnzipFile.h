#pragma once

#include "Ground.h"

namespace brelm {

/// Unpacks one archive into a folder, and nothing outside it. One thread works; any may watch and cancel.
class CUnzipFile {
 public:
  enum class EnumUnzipStatus { EUS_NONE, EUS_SUCCESS, EUS_FileNotFound, EUS_ERROR, EUS_CANCELL };

  /// The progress is complete when so many bytes are written.
  CUnzipFile(std::string folder, std::string archive, int64_t totalSize)
      : m_direc(std::move(folder)), m_fileName(std::move(archive)), m_totalSize(totalSize) {}

  /// Returns at the end. Only success deletes the archive; what was written always stays.
  void BeginUnzip();
  /// Of an unpacking that is under way.
  void Cancell() { m_cancell = true; }

  std::atomic<EnumUnzipStatus> m_unzipState = EnumUnzipStatus::EUS_NONE;
  std::atomic<float> m_rate = 0;
  /// Whole paths; for others to read after success.
  List<std::string> m_unpackFileList;

 private:
  void Unpack();

  const std::string m_direc, m_fileName;
  const int64_t m_totalSize;
  std::atomic<bool> m_cancell = false;
};

}  // namespace brelm

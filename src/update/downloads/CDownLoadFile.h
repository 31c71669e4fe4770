#pragma once

#include <optional>

#include "Ground.h"

namespace brelm {

/// Fetches one file on the thread that asks, from where it ends, and checks it.
class CDownLoadFile {
 public:
  enum class EnumDownLoadStatus { EDLS_NONE, EDLS_SUCCESS, EDLS_NETERROR, EDLS_MD5WRONG, EDLS_STOP };
  struct ValidateInfo {
    /// 0 leaves it open.
    int64_t fileSize = 0;
    /// Otherwise a wrong file stays while it is too short.
    bool needDeleteIfMd5Incorrect = false;
  };

  CDownLoadFile(std::string path, std::string url, std::string md5)
      : m_fileName(std::move(path)), m_url(std::move(url)), m_md5(lowerText(std::move(md5))) {}
  void SetValidateInfo(const ValidateInfo& info) { m_validateInfo = info; }

  void BeginDownLoad();
  /// From any thread; after the present piece. What has come stays.
  void Stop();
  /// So many bytes are what was expected, if anything was, and the digest is right.
  bool ValidateFile(int64_t size) const;
  bool ValidateMd5() const;

  std::atomic<EnumDownLoadStatus> m_downLoadStatus = EnumDownLoadStatus::EDLS_NONE;
  std::atomic<int64_t> m_hasDownLoadBits = 0;

 private:
  EnumDownLoadStatus Download();
  void Transfer();

  const std::string m_fileName, m_url, m_md5;
  std::optional<ValidateInfo> m_validateInfo;
  std::atomic<bool> m_stop = false;
};

}  // namespace brelm

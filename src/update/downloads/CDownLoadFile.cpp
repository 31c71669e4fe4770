#include "update/downloads/CDownLoadFile.h"

#include "core/files/FilePathTool.h"
#include "core/settings/Constants.h"
#include "engine/device/HttpClient.h"
#include "update/downloads/GrowingFile.h"

namespace brelm {
namespace {

constexpr double kSingleFileSeconds = 10;
constexpr int kRangeNotSatisfiable = 416;

}  // namespace

void CDownLoadFile::BeginDownLoad() {
  m_stop = false;
  m_hasDownLoadBits = 0;
  try {
    m_downLoadStatus = Download();
  } catch (const std::exception& error) {
    const auto* refusal = dynamic_cast<const HttpError*>(&error);
    if (refusal && refusal->status == kRangeNotSatisfiable) guard([this] { FileStore::remove(m_fileName); });
    Log::error(error.what());
    m_downLoadStatus = EnumDownLoadStatus::EDLS_NETERROR;
  }
}

void CDownLoadFile::Stop() {
  Log::plain("stop");
  m_stop = true;
}

CDownLoadFile::EnumDownLoadStatus CDownLoadFile::Download() {
  using enum EnumDownLoadStatus;
  const int64_t present = FileStore::size(m_fileName);
  Log::plain(concat(present < 0 ? "download file not exist:" : "download file exist:", m_fileName));
  if (present >= 0) {
    bool isRight = false;
    if (!guard([&] { isRight = ValidateMd5(); })) return EDLS_MD5WRONG;
    if (isRight) return EDLS_SUCCESS;
    if (m_validateInfo && m_validateInfo->fileSize <= present) {
      Log::error("file exist but length > expected, delete it");
    } else {
      m_hasDownLoadBits = present;
    }
  }
  Transfer();
  if (m_stop) return Log::plain("Stop Success"), EDLS_STOP;
  if (ValidateFile(m_hasDownLoadBits)) return EDLS_SUCCESS;
  if (!m_validateInfo || m_validateInfo->needDeleteIfMd5Incorrect || m_hasDownLoadBits >= m_validateInfo->fileSize)
    FileStore::remove(m_fileName);
  return EDLS_MD5WRONG;
}

void CDownLoadFile::Transfer() {
  HttpClient request({.url = m_url,
                      .firstByte = m_hasDownLoadBits > 0 ? m_hasDownLoadBits.load() : -1,
                      .answerLimit = kSingleFileSeconds,
                      .readLimit = kSingleFileSeconds});
  // A server that knows no ranges begins at the beginning.
  if (request.response().header("Content-Range").empty()) m_hasDownLoadBits = 0;
  GrowingFile file(m_fileName, m_hasDownLoadBits > 0 ? GrowingFile::Begin::AtItsEnd : GrowingFile::Begin::Anew);
  for (std::string_view piece; !m_stop && !(piece = request.read()).empty(); m_hasDownLoadBits += std::ssize(piece)) {
    file.Write(piece);
    if (!Constants::RELEASE()) Log::plain(concat("[receive]", piece));
  }
}

bool CDownLoadFile::ValidateFile(int64_t size) const {
  if (!m_validateInfo || m_validateInfo->fileSize <= 0 || m_validateInfo->fileSize == size) return ValidateMd5();
  Log::plain(concat("expect fileSize:", m_validateInfo->fileSize, ", got size:", size));
  return false;
}

bool CDownLoadFile::ValidateMd5() const {
  const std::string digest = FilePathTool::GenMD5(m_fileName);
  Log::plain("get md5:" + digest);
  Log::plain("need md5:" + m_md5);
  return lowerText(digest) == m_md5;
}

}  // namespace brelm

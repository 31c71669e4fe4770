#include "update/downloads/DownloadThread.h"

#include "update/downloads/DownloadLog.h"
#include "update/downloads/GrowingFile.h"

namespace brelm {
namespace {

constexpr double READ_WRITE_TIME_OUT = 2, TIME_OUT_WAIT = 20;
constexpr auto kRestBeforeReload = std::chrono::seconds(1);

}  // namespace

DownloadThread::DownloadThread(Block block, std::atomic<int64_t>& traffic)
    : m_block(std::move(block)), m_traffic(traffic), m_thread("download", [this](const Worker&) { Run(); }) {}

DownloadThread::~DownloadThread() {
  const std::lock_guard lock(m_lock);
  m_isStop = true;
  if (m_request) m_request->abort();
  m_stopped.notify_all();
}

HttpRequest DownloadThread::RequestFor(const std::string& url, int64_t firstByte, int64_t lastByte) {
  return {.url = url,
          .firstByte = firstByte,
          .lastByte = lastByte,
          .answerLimit = TIME_OUT_WAIT,
          .readLimit = READ_WRITE_TIME_OUT};
}

void DownloadThread::Run() {
  Result result = Download();
  for (int64_t reloads = 1; result == Result::SizeError; ++reloads) {
    DownloadLog::Info("[DownloadThread] 重试下载 - Block:", Index(), ", 重试次数:", reloads, ", File:", m_block.path);
    result = Rest() ? Download() : Result::Pause;
  }
  m_result = result;
}

bool DownloadThread::Rest() {
  std::unique_lock lock(m_lock);
  return !m_stopped.wait_for(lock, kRestBeforeReload, [this] { return m_isStop; });
}

DownloadThread::Result DownloadThread::Download() {
  try {
    m_present = std::max<int64_t>(FileStore::size(m_block.path), 0);
    if (m_present > 0)
      DownloadLog::Info("[DownloadThread] 断点续传 - Block:", Index(), ", 已下载:", m_present.load(), "/", Length(),
                        ", File:", m_block.path);
    return m_present < Length() ? DownLoadHandle() : Compare();
  } catch (const HttpError& error) {
    if (error.kind == HttpError::Kind::Aborted) return Result::Pause;
    DownloadLog::Error("[DownloadThread] ERROR: 下载异常 - Block:", Index(), ", Error:", error.what(),
                       ", File:", m_block.path);
    return error.kind == HttpError::Kind::Status && error.status < 500 ? Result::Fail : Result::SizeError;
  } catch (const std::exception& error) {
    DownloadLog::Error("[DownloadThread] ERROR: Download方法异常 - Block:", Index(), ", Error:", error.what(),
                       ", File:", m_block.path);
    return Result::Exception;
  }
}

DownloadThread::Result DownloadThread::DownLoadHandle() {
  {
    const std::lock_guard lock(m_lock);
    if (m_isStop) return Result::Pause;
    m_request.emplace(RequestFor(m_block.url, m_block.m_bytesBegin + m_present, m_block.m_bytesEnd));
  }
  if (m_request->response().header("Content-Range").empty()) {
    DownloadLog::Error("[DownloadThread] ERROR: 不支持断点续传 - Block:", Index(), ", File:", m_block.path);
    return Result::UnsupportedRange;
  }
  GrowingFile file(m_block.path, GrowingFile::Begin::AtItsEnd);
  for (std::string_view piece; m_present <= Length() && !(piece = m_request->read()).empty();) {
    file.Write(piece);
    m_present += std::ssize(piece);
    m_traffic += std::ssize(piece);
  }
  return Compare();
}

DownloadThread::Result DownloadThread::Compare() {
  if (m_present == Length()) return Result::Success;
  const bool isShort = m_present < Length();
  DownloadLog::Error("[DownloadThread] ERROR: ", isShort ? "下载不完整" : "下载大小超限", " - Block:", Index(),
                     ", 已下载:", m_present.load(), ", 期望:", Length(), ", File:", m_block.path);
  if (isShort) return Result::SizeError;
  FileStore::remove(m_block.path);
  return Result::Exception;
}

}  // namespace brelm

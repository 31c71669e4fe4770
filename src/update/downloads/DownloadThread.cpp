#include "update/downloads/DownloadThread.h"

#include "update/downloads/DownloadLog.h"
#include "update/downloads/GrowingFile.h"
#include "update/downloads/Stopwatch.h"

namespace brelm {
namespace {

constexpr double READ_WRITE_TIME_OUT = 2, TIME_OUT_WAIT = 20;
constexpr auto kRestBeforeReload = std::chrono::seconds(1);
constexpr int kSlowDiskMs = 1000;

}  // namespace

DownloadThread::DownloadThread(Block block, std::atomic<int64_t>& traffic)
    : m_block(std::move(block)), m_traffic(traffic), m_thread("download", [this](const Worker&) { Run(); }) {
  DownloadLog::Info(Line("尝试加入线程池"));
}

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

const char* DownloadThread::NameOf(Result result) {
  return std::array{"None",      "Success", "UnsupportedRange", "Fail",         "SizeError", "ReloadMax",
                    "Exception", "Pause",   "Interrupt",        "BreakContinue"}
      .at(static_cast<size_t>(result));
}

void DownloadThread::Run() {
  Result result = Download(/*isReload=*/false);
  for (int64_t reloads = 1; result == Result::SizeError; ++reloads) {
    DownloadLog::Info("[DownloadTask] ERROR: Block需要重试 - Block:", Index(), ", File:", m_block.fileName);
    DownloadLog::Info(Line("重试下载", ", 重试次数:", reloads));
    result = Rest() ? Download(/*isReload=*/true) : Result::Pause;
  }
  m_result = result;
}

bool DownloadThread::Rest() {
  std::unique_lock lock(m_lock);
  return !m_stopped.wait_for(lock, kRestBeforeReload, [this] { return m_isStop; });
}

DownloadThread::Result DownloadThread::Download(bool isReload) {
  const size_t threadId = std::hash<std::thread::id>()(std::this_thread::get_id());
  DownloadLog::Info(Line("Download START", ", IsReload:", isReload, ", ThreadId:", threadId));
  const Stopwatch watch;
  Result result = Result::Exception;
  try {
    result = Resume();
  } catch (const HttpError& error) {
    if (error.kind == HttpError::Kind::Aborted) return Result::Pause;
    DownloadLog::Error(Line("ERROR: 下载异常", ", Error:", error.what()));
    result = error.kind == HttpError::Kind::Status && error.status < 500 ? Result::Fail : Result::SizeError;
  } catch (const std::exception&) {
    const ErrorReport error = currentError();
    DownloadLog::Error(Line("ERROR: Download方法异常", ", Error:", error.message, ", StackTrace:", error.stack));
  }
  if (result != Result::Pause)
    DownloadLog::Info(Line("Download END", ", 结果:", NameOf(result), ", 耗时:", watch.Ms(), "ms"));
  return result;
}

DownloadThread::Result DownloadThread::Resume() {
  const Stopwatch disk;
  const int64_t size = FileStore::size(m_block.path);
  if (disk.Ms() > kSlowDiskMs) DownloadLog::Error(Line("WARNING: File.Exists耗时异常", ", 耗时:", disk.Ms(), "ms"));
  m_present = std::max<int64_t>(size, 0);

  if (size < Length()) {
    DownloadLog::Info(size < 0 ? Line("新建文件下载") : Line("断点续传", ", 已下载:", size, "/", Length()));
    return DownLoadHandle();
  }
  if (size == Length()) return DownloadLog::Info(Line("文件已存在且完整", ", Size:", size)), Result::Success;
  DownloadLog::Error(Line("ERROR: 文件大小异常", ", 文件大小:", size, ", 期望大小:", Length()));
  FileStore::remove(m_block.path);
  return Result::Exception;
}

DownloadThread::Result DownloadThread::DownLoadHandle() {
  const int64_t first = m_block.m_bytesBegin + m_present;
  {
    const std::lock_guard lock(m_lock);
    if (m_isStop) return Result::Pause;
    m_request.emplace(RequestFor(m_block.url, first, m_block.m_bytesEnd));
  }
  DownloadLog::Info(Line("准备GetResponse", ", Range:", first, "-", m_block.m_bytesEnd));
  const HttpResponse& response = m_request->response();
  DownloadLog::Info(Line("GetResponse完成", ", StatusCode:", response.status));
  if (response.header("Content-Range").empty())
    return DownloadLog::Error(Line("ERROR: 不支持断点续传")), Result::UnsupportedRange;

  try {
    Receive();
  } catch (const HttpError& error) {
    if (error.kind == HttpError::Kind::Aborted) return Result::Pause;
    DownloadLog::Error(Line("ERROR: 下载流WebException", ", Status:", error.kindName(), ", Error:", error.what()));
  }
  return Compare();
}

void DownloadThread::Receive() {
  DownloadLog::Info("[DownloadThread] Before GetResponseStream - File:", m_block.fileName, ", Block:", Index(),
                    ", URL:", m_block.url);
  GrowingFile file(m_block.path, GrowingFile::Begin::AtItsEnd);
  DownloadLog::Info("[DownloadThread] After GetResponseStream - File:", m_block.fileName, ", Block:", Index());
  for (std::string_view piece; m_present <= Length() && !(piece = m_request->read()).empty();) {
    file.Write(piece);
    m_present += std::ssize(piece);
    m_traffic += std::ssize(piece);
  }
}

DownloadThread::Result DownloadThread::Compare() {
  if (m_present == Length()) return Result::Success;
  const bool isShort = m_present < Length();
  DownloadLog::Error(
      Line(isShort ? "ERROR: 下载不完整" : "ERROR: 下载大小超限", ", 已下载:", m_present.load(), ", 期望:", Length()));
  if (isShort) return Result::SizeError;
  FileStore::remove(m_block.path);
  return Result::Exception;
}

}  // namespace brelm

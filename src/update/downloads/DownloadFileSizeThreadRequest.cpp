/*
 * Finds out the size of a remote file, either through FileSizeChecker on the main thread or with
 * an HTTP request on a worker thread. The constructor picks the way and starts it; whichever runs
 * writes its result to the shared atomic m_answer, which the owner polls through Answer. Both ways
 * turn failures into -1, so a written answer can't be mistaken for the INT64_MIN that stands for
 * none yet.
 */
#include "update/downloads/DownloadFileSizeThreadRequest.h"

#include "update/downloads/DownloadLog.h"
#include "update/downloads/DownloadThread.h"
#include "update/downloads/FileSizeChecker.h"

namespace brelm {
namespace {

constexpr int kWholeAnswer = 200, kPartialAnswer = 206;

/// What the checker has said, as an answer.
int64_t OnCoroutineSizeReceived(int64_t size, const std::string& url, const Stopwatch& watch) {
  if (size < 0) {
    DownloadLog::Error("[FileSizeReq] 请求失败 - ", watch.Closing(url));
    DownloadLog::Error("===>>> FileSizeReq Failed (协程方案) - URL: ", url);
    return -1;
  }
  DownloadLog::Info("[FileSizeReq] 请求完成(协程方案) - Size:", size, ", ", watch.Closing(url));
  return size;
}

}  // namespace

DownloadFileSizeThreadRequest::DownloadFileSizeThreadRequest(const std::string& url) {
  Shared().USE_COROUTINE_MODE ? RunCoroutineMode(url) : RunThreadPoolMode(url);
}

DownloadFileSizeThreadRequest::~DownloadFileSizeThreadRequest() {
  // The abort ends a wait in response(), so that the worker can finish. m_thread is declared after
  // m_request and so is destroyed first, while the request it uses still exists.
  if (m_request) m_request->abort();
}

void DownloadFileSizeThreadRequest::RunCoroutineMode(const std::string& url) {
  DownloadLog::Info("[FileSizeReq] 开始请求文件大小(协程方案) - URL:", url);
  // The lambda holds copies and a share of m_answer, not this, so it may run after the request
  // object is gone.
  MainThread::post([url, answer = m_answer, watch = m_stopwatch] {
    FileSizeChecker::GetSizeAsync(url, [=](int64_t size) { *answer = OnCoroutineSizeReceived(size, url, watch); });
  });
}

void DownloadFileSizeThreadRequest::RunThreadPoolMode(const std::string& url) {
  DownloadLog::Info("[FileSizeReq] 开始请求文件大小(ThreadPool方案) - URL:", url, " [0ms]");
  const bool byRange = Shared().USE_GET_RANGE_FIRST;
  // The range 0 to 0 covers one byte: enough for an answer whose headers tell the whole size.
  HttpRequest request = DownloadThread::RequestFor(url, byRange ? 0 : -1, byRange ? 0 : -1);
  if (!byRange) request.method = "HEAD";
  // The worker calls m_request->response(), so the request must exist before the thread does.
  m_request.emplace(std::move(request));
  m_thread.emplace("file size", [=, this](const Worker&) {
    *m_answer = std::max<int64_t>(byRange ? TryGetRangeRequest(url) : TryHeadRequest(url), -1);
  });
}

int64_t DownloadFileSizeThreadRequest::TryHeadRequest(const std::string& url) {
  DownloadLog::Info("[FileSizeReq] HEAD请求 GetResponse - URL:", url, " [", m_stopwatch.Ms(), "ms]");
  try {
    const Stopwatch wait;
    const HttpResponse& response = m_request->response();
    if (response.status != kWholeAnswer) return -1;
    DownloadLog::Info("[FileSizeReq] HEAD完成 - Size:", response.contentLength(), ", 耗时:", wait.Ms(), "ms, ",
                      m_stopwatch.Closing(url));
    return response.contentLength();
  } catch (const HttpError& error) {
    LogFailure("HEAD", error, url);
    return -1;
  }
}

int64_t DownloadFileSizeThreadRequest::TryGetRangeRequest(const std::string& url) {
  DownloadLog::Info("[FileSizeReq] GET Range请求 - URL:", url, " [", m_stopwatch.Ms(), "ms]");
  int64_t size = -1;
  try {
    const Stopwatch wait;
    const HttpResponse& response = m_request->response();
    // A server that ignores the range answers 200, and Content-Length is the whole size. With 206
    // that header counts only the part sent, and the whole stands in Content-Range, as 5000 does
    // in "bytes 0-0/5000".
    if (response.status == kWholeAnswer || response.status == kPartialAnswer) {
      size = FileSizeChecker::SizeIn(response.header("Content-Range"), response.header("Content-Length"));
      DownloadLog::Info("[FileSizeReq] GET Range完成 - Size:", size, ", 耗时:", wait.Ms(), "ms, 总耗时:[",
                        m_stopwatch.Ms(), "ms], StatusCode:", response.status, ", URL:", url);
    }
    DownloadLog::Info("[FileSizeReq] 请求完成(ThreadPool方案) - Size:", size, ", ", m_stopwatch.Closing(url));
  } catch (const HttpError& error) {
    LogFailure("GET Range", error, url);
    if (error.kind != HttpError::Kind::Aborted)
      DownloadLog::Error("[FileSizeReq] 请求失败(ThreadPool方案) - ", m_stopwatch.Closing(url));
  }
  return size;
}

void DownloadFileSizeThreadRequest::LogFailure(const char* kind, const HttpError& error, const std::string& url) const {
  // Then nobody wants the answer any more.
  if (error.kind == HttpError::Kind::Aborted) return;
  DownloadLog::Error("[FileSizeReq] ", kind, "失败 - 耗时:[", m_stopwatch.Ms(), "ms], Status:", error.kindName(),
                     ", URL:", url);
  DownloadLog::Error("===>>>   ", kind, " WebException      m_fileUrl = ", url, "       errorInfo : ", error.what());
}

}  // namespace brelm

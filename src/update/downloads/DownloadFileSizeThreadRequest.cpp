#include "update/downloads/DownloadFileSizeThreadRequest.h"

#include "update/downloads/DownloadLog.h"
#include "update/downloads/DownloadThread.h"
#include "update/downloads/FileSizeChecker.h"

namespace brelm {

DownloadFileSizeThreadRequest::DownloadFileSizeThreadRequest(const std::string& url) {
  if (Shared().USE_COROUTINE_MODE) {
    DownloadLog::Info("[FileSizeReq] 开始请求文件大小(协程方案) - URL:", url);
    MainThread::post([url, answer = m_answer] {
      FileSizeChecker::GetSizeAsync(url, [answer](int64_t size) { *answer = std::max<int64_t>(size, -1); });
    });
    return;
  }
  DownloadLog::Info("[FileSizeReq] 开始请求文件大小(ThreadPool方案) - URL:", url, " [0ms]");
  const bool byRange = Shared().USE_GET_RANGE_FIRST;
  HttpRequest request = DownloadThread::RequestFor(url, byRange ? 0 : -1, byRange ? 0 : -1);
  if (!byRange) request.method = "HEAD";
  m_request.emplace(std::move(request));
  m_thread.emplace("file size", [=, this](const Worker&) { *m_answer = RequestHandle(url, byRange); });
}

DownloadFileSizeThreadRequest::~DownloadFileSizeThreadRequest() {
  if (m_request) m_request->abort();
}

int64_t DownloadFileSizeThreadRequest::RequestHandle(const std::string& url, bool byRange) {
  try {
    const HttpResponse& response = m_request->response();
    const bool isUnderstood = response.status == 200 || (byRange && response.status == 206);
    return isUnderstood
               ? std::max<int64_t>(
                     FileSizeChecker::SizeIn(response.header("Content-Range"), response.header("Content-Length")), -1)
               : -1;
  } catch (const HttpError& error) {
    if (error.kind != HttpError::Kind::Aborted)
      DownloadLog::Error("[FileSizeReq] ", byRange ? "GET Range" : "HEAD", "失败 - Status:", error.kindName(),
                         ", URL:", url);
    return -1;
  }
}

}  // namespace brelm

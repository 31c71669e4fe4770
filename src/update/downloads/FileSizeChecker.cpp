#include "update/downloads/FileSizeChecker.h"

#include "core/logging/Debugger.h"
#include "engine/device/WebRequest.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "update/downloads/DownloadLog.h"

namespace brelm {
namespace {

constexpr double kSizeSeconds = 10;

}  // namespace

const Ptr<FileSizeChecker>& FileSizeChecker::Instance() {
  Ptr<FileSizeChecker>& instance = Shared()._instance;
  if (!instance) {
    instance = SceneObject::create("FileSizeChecker")->addComponent<FileSizeChecker>();
    SceneSet::keep(instance->object());
  }
  return instance;
}

void FileSizeChecker::SetMaxConcurrent(int count) {
  Shared().MaxConcurrent = std::clamp(count, 1, 20);
  Debugger::Log(concat("[FileSizeChecker] 设置最大并发数: ", Shared().MaxConcurrent));
}

std::string FileSizeChecker::GetStatusInfo() {
  const auto& [checker, most] = Shared();
  return checker ? concat("Running: ", checker->runningCount, "/", most, ", Waiting: ", checker->waitQueue.size())
                 : "Not initialized";
}

void FileSizeChecker::GetSizeAsync(const std::string& url, const SizeCallback& callback) {
  if (url.empty()) return InvokeCallback({url, callback}, -1);
  Instance()->EnqueueRequest({url, callback});
}

void FileSizeChecker::EnqueueRequest(RequestInfo question) {
  waitQueue.push_back(std::move(question));
  ProcessQueue();
}

void FileSizeChecker::ProcessQueue() {
  while (!waitQueue.empty() && runningCount < Shared().MaxConcurrent) {
    RequestInfo question = std::move(waitQueue.front());
    waitQueue.pop_front();
    startRoutine(Ask(std::move(question)));
  }
}

int64_t FileSizeChecker::SizeIn(const std::string& contentRange, const std::string& contentLength) {
  const auto numberIn = [](const std::string& text) {
    int64_t number = 0;
    parseNumber(text, number);
    return number;
  };
  const auto parts = splitText(contentRange, "/");
  const int64_t size = parts.size() >= 2 ? numberIn(parts[1]) : -1;
  return size < 1 && !contentLength.empty() ? numberIn(contentLength) : size;
}

Routine FileSizeChecker::Ask(RequestInfo question) {
  ++runningCount;
  const std::string& url = question.url;
  const auto sizeSaid = [](const WebRequest& answer) {
    return answer.error().empty() ? SizeIn(answer.header("Content-Range"), answer.header("Content-Length")) : -1;
  };
  Ptr<WebRequest> request = WebRequest::start({.url = url, .method = "HEAD", .wholeLimit = kSizeSeconds});
  co_yield request;
  int64_t size = sizeSaid(*request);
  // Servers that pack their answers do not say how long they are.
  const bool needsRange = size < 0;
  if (needsRange) {
    DownloadLog::Warning("[FileSizeChecker] HEAD失败，尝试GET Range - Error:", request->error(), ", URL:", url);
    request = WebRequest::start({.url = url, .firstByte = 0, .lastByte = 0, .wholeLimit = kSizeSeconds});
    co_yield request;
    size = sizeSaid(*request);
  }
  if (request->error().empty()) {
    DownloadLog::Info("[FileSizeChecker] ", needsRange ? "GET Range" : "HEAD", "成功 - Size:", size, ", URL:", url);
  } else {
    DownloadLog::Error("[FileSizeChecker] GET Range失败 - URL:", url, ", Error:", request->error());
  }
  InvokeCallback(question, size);
  --runningCount;
  ProcessQueue();
}

void FileSizeChecker::InvokeCallback(const RequestInfo& question, int64_t size) {
  try {
    DownloadLog::Info("[FileSizeChecker] 准备执行回调 - Size:", size, ", URL:", question.url);
    if (question.callback) question.callback(size);
    DownloadLog::Info("[FileSizeChecker] 回调执行完成 - URL:", question.url);
  } catch (...) {
    const ErrorReport error = currentError();
    DownloadLog::Error("[FileSizeChecker] 回调异常: ", error.message, ", Stack:", error.stack);
  }
}

}  // namespace brelm

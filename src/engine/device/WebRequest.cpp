#include "engine/device/WebRequest.h"

#include "engine/base/Threads.h"
#include "engine/device/FileStore.h"

namespace engine {
namespace {

bool isWeb(const std::string& url) { return url.starts_with("http://") || url.starts_with("https://"); }

}  // namespace

/// Written by the worker and read when it is done, but for the client, which may be asked and aborted meanwhile.
struct WebRequest::Work {
  std::string path;
  std::unique_ptr<HttpClient> client;
  HttpResponse response;
  std::string body, error;
};

WebRequest::WebRequest(HttpRequest request) : Request(Kind::Web), work_(std::make_unique<Work>()) {
  if (isWeb(request.url)) {
    work_->client = std::make_unique<HttpClient>(std::move(request));
  } else {
    work_->path = std::move(request.url);
  }
  worker_ = std::make_unique<Worker>("web request", [work = work_.get()](const Worker&) {
    try {
      if (work->client) {
        work->response = work->client->response();
        work->body = work->client->readAll();
      } else {
        work->body = FileStore::read(work->path);
      }
    } catch (const HttpError& error) {
      work->response.status = error.status;
      work->error = error.message();
    } catch (const std::exception& error) {
      work->error = error.what();
    }
  });
}

WebRequest::~WebRequest() { abort(); }

Ptr<WebRequest> WebRequest::start(HttpRequest request) {
  const Ptr<WebRequest> started(new WebRequest(std::move(request)));
  started->begin();
  return started;
}

const std::string& WebRequest::error() const {
  static const std::string none;
  return isDone() ? work_->error : none;
}
int WebRequest::status() const { return isDone() ? work_->response.status : 0; }
std::string WebRequest::header(std::string_view name) const {
  return isDone() ? work_->response.header(name) : std::string();
}

const std::string& WebRequest::bytes() {
  completeNow();
  return work_->body;
}

void WebRequest::abort() {
  if (work_->client) work_->client->abort();
}

bool WebRequest::poll() { return worker_->isDone(); }
void WebRequest::finish() { worker_->join(); }

float WebRequest::workDone() const {
  if (!work_->client) return 0;
  const auto expected = static_cast<float>(work_->client->expected());
  return expected > 0 ? static_cast<float>(work_->client->received()) / expected : 0;
}

}  // namespace engine

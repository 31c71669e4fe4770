/*
 * Fetches a web address on a worker thread, or reads a file on the thread that polls or finishes
 * the request. The constructor chooses by the url, and the presence of worker_ tells the two apart
 * from then on. The worker writes the response, body and error, which the getters hold back until
 * the request is done.
 */
#include "engine/device/WebRequest.h"

#include "engine/base/Threads.h"
#include "engine/device/FileStore.h"
#include "engine/scene/Engine.h"

namespace engine {

WebRequest::WebRequest(HttpRequest request) : Request(Kind::Web) {
  if (request.url.starts_with("http://") || request.url.starts_with("https://")) {
    // The client comes first because the worker's function uses it.
    client_ = std::make_unique<HttpClient>(std::move(request));
    worker_ = std::make_unique<Worker>("web request", [this](const Worker&) { transfer(); });
  } else {
    path_ = std::move(request.url);
  }
}

WebRequest::~WebRequest() { abort(); }

Ptr<WebRequest> WebRequest::start(HttpRequest request) {
  const Ptr<WebRequest> started(new WebRequest(std::move(request)));
  started->begin();
  return started;
}

// Runs on the worker's thread. Exceptions end here as text in error_; an HttpError also leaves its
// status, so a 404 shows in both status() and error().
void WebRequest::transfer() {
  try {
    response_ = client_->response();
    body_ = client_->readAll();
  } catch (const HttpError& error) {
    response_.status = error.status;
    error_ = error.message();
  } catch (const std::exception& error) {
    error_ = error.what();
  }
}

void WebRequest::readFile() {
  try {
    body_ = FileStore::read(path_);
  } catch (const std::exception& error) {
    error_ = error.what();
  }
}

const std::string& WebRequest::error() const {
  // The caller gets a reference, so the empty answer needs a string that outlives the call.
  static const std::string none;
  return isDone() ? error_ : none;
}
int WebRequest::status() const { return isDone() ? response_.status : 0; }
std::string WebRequest::header(std::string_view name) const {
  return isDone() ? response_.header(name) : std::string();
}

const std::string& WebRequest::bytes() {
  completeNow();
  return body_;
}

void WebRequest::abort() {
  if (client_) client_->abort();
}

void WebRequest::dispose() {
  // Aborting keeps the wait short, and waiting ensures that the worker no longer writes the body.
  // The swap frees its memory, which clear() need not do.
  abort();
  completeNow();
  std::string().swap(body_);
}

bool WebRequest::poll() {
  // The thread must end before the program takes apart what it uses.
  if (worker_ && Engine::hasQuit()) abort(), worker_->join();
  // A file is read whole here, so its first poll already reports it done.
  if (!worker_) readFile();
  return !worker_ || worker_->isDone();
}

void WebRequest::finish() {
  if (worker_) {
    worker_->join();
  } else {
    readFile();
  }
}

float WebRequest::workDone() const {
  // An unknown length and a file give 0 and avoid the division; 50 of 200 bytes give 0.25.
  const auto expected = client_ ? static_cast<float>(client_->expected()) : 0;
  return expected > 0 ? static_cast<float>(client_->received()) / expected : 0;
}

}  // namespace engine

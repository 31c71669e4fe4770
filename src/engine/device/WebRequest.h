#pragma once
#include <memory>
#include <string>

#include "engine/device/HttpClient.h"
#include "engine/scene/Request.h"

namespace engine {

class Worker;

/// A web request that the game starts and asks about later. It also reads local files, by their path or address.
class WebRequest : public Request {
 public:
  static Ptr<WebRequest> start(HttpRequest request);
  static Ptr<WebRequest> get(const std::string& url) { return start({.url = url}); }

  /// What went wrong; empty when all went well, and while the request is under way.
  const std::string& error() const;
  /// What the server answered; 0 when it did not, and for files.
  int status() const;
  /// The answer's header of that name in any letter case, or nothing.
  std::string header(std::string_view name) const;
  /// The body, of whatever kind. Waits for it if need be.
  const std::string& bytes();

  /// Ends the request with an error.
  void abort();
  /// The same, and lets go of the body: it reads as empty from now on.
  void dispose();

 protected:
  bool poll() override;
  void finish() override;
  float workDone() const override;

 private:
  explicit WebRequest(HttpRequest request);
  ~WebRequest() override;
  void transfer();
  void readFile();

  /// None for a file.
  std::unique_ptr<HttpClient> client_;
  std::string path_;
  HttpResponse response_;
  std::string body_, error_;
  /// Writes the answer above, which is read only when the request is done.
  std::unique_ptr<Worker> worker_;
};

}  // namespace engine

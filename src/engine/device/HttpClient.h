#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "engine/base/Containers.h"
#include "engine/base/Error.h"

namespace engine {

class Worker;

/// What is asked of a web server.
struct HttpRequest {
  std::string url;
  /// GET, HEAD, POST or what else the server knows. A GET with a body is a POST.
  std::string method = "GET";
  OrderedMap<std::string, std::string> headers;
  std::string body;

  /// Asks for a part: from the first byte to the last, which belongs to it. -1: the whole, or up to the end.
  int64_t firstByte = -1, lastByte = -1;

  /// Seconds until the answer has begun, until the next bytes have come, and for the whole; 0 sets no limit.
  double answerLimit = 0, readLimit = 0, wholeLimit = 0;
  /// The request is aborted when this thread is asked to stop.
  const Worker* worker = nullptr;
  bool useHttp10 = false;
};

/// The head of a server's answer.
struct HttpResponse {
  int status = 0;
  /// By their names in lower case.
  OrderedMap<std::string, std::string> headers;
  /// Empty when there is no such header.
  std::string header(std::string_view name) const;
  /// -1 when the server does not say.
  int64_t contentLength() const;
};

/// Why a request failed. The message names address and cause, without the query, which may hold secrets.
class HttpError : public IoError {
 public:
  enum class Kind { Connection, TimedOut, Certificate, Status, Aborted, Broken };
  HttpError(Kind kind, int status, const std::string& message) : IoError(message), kind(kind), status(status) {}
  const char* typeName() const noexcept override { return "HttpError"; }
  /// The kind as a word for logs.
  const char* kindName() const noexcept;

  const Kind kind;
  /// What the server answered, 0 if it did not.
  const int status;
};

/// One request to a web server, carried out on the thread that asks. The server's certificate and name are always
/// checked; redirections are followed. A status of 400 and above is a failure like any other: an HttpError.
class HttpClient {
 public:
  explicit HttpClient(HttpRequest request);
  ~HttpClient();
  HttpClient(const HttpClient&) = delete;
  HttpClient& operator=(const HttpClient&) = delete;

  /// Sends the request and waits for the head of the answer; later calls return the same.
  const HttpResponse& response();
  /// Waits for more of the body and returns at most that much; empty at its end. Good until the next call.
  std::string_view read(size_t most = size_t{1} << 20);
  /// The whole body. One that is larger than the limit throws HttpError.
  std::string readAll(size_t limit = size_t{256} << 20);

  /// Ends the request from any thread: whoever waits gets an HttpError at once.
  void abort() noexcept;
  /// How much of the body has come, and of how much; -1 when unknown. From any thread.
  int64_t received() const noexcept;
  int64_t expected() const noexcept;

  /// The whole body of the answer.
  static std::string fetch(HttpRequest request);
  /// The text as part of an address: everything but letters, digits and "-_.~" as %XX.
  static std::string escape(std::string_view text);

 private:
  struct State;
  std::unique_ptr<State> state_;
};

}  // namespace engine

#pragma once
#include <map>
#include <mutex>
#include <optional>

#include "engine/base/Threads.h"
#include "engine/device/Socket.h"

namespace standin {

/// The other end of web requests. A path has a handler, or a content, which is also given in ranges; any other is not
/// found. Handlers run on the server's threads, several at a time.
class WebServer {
 public:
  struct Request {
    /// Empty when the query has no such parameter.
    std::string Parameter(const std::string& name) const;

    std::string method, path, body;
    /// As they came: the query without its "?", and the header "Range".
    std::string query, range;
    std::map<std::string, std::string> parameters;
  };
  struct Reply {
    std::string body;
    int status = 200;
    /// As bad servers do: the whole for a part; and a link that breaks after so many bytes.
    bool ignoresRange = false;
    std::optional<size_t> cutAfter;
  };
  using Handler = engine::Delegate<Reply(const Request&)>;

  /// Throws SocketError when the place is taken.
  explicit WebServer(const engine::Endpoint& place);
  ~WebServer();

  /// In place of what the path had.
  void On(const std::string& path, Handler handler);
  void Put(const std::string& path, std::string content);
  /// The oldest first.
  std::vector<Request> Requests(const std::string& path) const;
  void ForgetRequests();

 private:
  class Listener;

  Reply Answer(const Request& request);

  mutable std::mutex m_lock;
  std::map<std::string, Handler> m_handlers;
  std::map<std::string, std::vector<Request>> m_requests;
  std::unique_ptr<Listener> m_listener;
};

}  // namespace standin

/*
 * Answers web requests from handlers kept by path, on top of httplib. The Listener passes each GET
 * or POST through requestOf to WebServer::Answer, which records it and runs the handler, and send
 * turns the Reply into the library's response. m_lock guards handlers and requests but is not held
 * while a handler runs.
 */
#include "standin/WebServer.h"

#include <httplib.h>

#include "engine/base/Text.h"

namespace standin {
namespace {

WebServer::Request requestOf(const httplib::Request& asked) {
  // Taken from the raw target, so the query stays as it was sent: "/a?x=1" gives "x=1".
  const size_t mark = asked.target.find('?');
  return {asked.method,
          // As a server of files takes it. A list's names may bring a slash of their own.
          engine::replaceText(asked.path, "//", "/"),
          asked.body,
          mark == std::string::npos ? "" : asked.target.substr(mark + 1),
          asked.get_header_value("Range"),
          {asked.params.begin(), asked.params.end()}};
}

void send(WebServer::Reply reply, const httplib::Request& asked, httplib::Response& answer) {
  // The library serves whatever ranges the request still names.
  auto& ranges = const_cast<httplib::Request&>(asked).ranges;
  if (reply.ignoresRange || reply.status != 200) ranges.clear();
  // For a body of 100 bytes, a range from 99 is served and one from 100 gets 416 with no body.
  if (!ranges.empty() && ranges[0].first >= std::ssize(reply.body)) reply = {.status = 416}, ranges.clear();
  // With ranges left, the library sets the status for partial content itself.
  if (ranges.empty()) answer.status = reply.status;
  // Read before the reply is moved into the provider below.
  const size_t size = reply.body.size();
  if (size == 0) return;
  answer.set_content_provider(size, "application/octet-stream",
                              [reply = std::move(reply)](size_t first, size_t length, httplib::DataSink& sink) {
                                // With cutAfter at 10 and 100 bytes wanted, 10 are written and the
                                // result is false, which makes the library drop the connection.
                                const size_t sent =
                                    std::min({length, reply.body.size() - first, reply.cutAfter.value_or(length)});
                                return sink.write(reply.body.data() + first, sent) && sent == length;
                              });
}

}  // namespace

class WebServer::Listener {
 public:
  Listener(WebServer& owner, const engine::Endpoint& place) {
    const auto serve = [&owner](const httplib::Request& asked, httplib::Response& answer) {
      send(owner.Answer(requestOf(asked)), asked, answer);
    };
    m_server.Get(".*", serve).Post(".*", serve).set_keep_alive_max_count(1).set_tcp_nodelay(true);
    // Bound before the thread starts, so that a taken port throws out of the constructor.
    if (!m_server.bind_to_port(place.address(), place.port())) throw engine::SocketError("bind", EADDRINUSE);
    m_thread.emplace("web server", [this](const engine::Worker&) { m_server.listen_after_bind(); });
  }
  ~Listener() {
    // Only one that runs can be stopped.
    while (!m_server.is_running() && !m_thread->isDone()) std::this_thread::yield();
    // Lets listen_after_bind return, so the thread can end.
    m_server.stop();
  }

 private:
  httplib::Server m_server;
  // Declared after the server it runs, and so destroyed before it.
  std::optional<engine::Worker> m_thread;
};

std::string WebServer::Request::Parameter(const std::string& name) const {
  return parameters.contains(name) ? parameters.at(name) : "";
}

// The listener is the last member: requests can come as soon as it exists, and need the lock and
// maps. It also goes first.
WebServer::WebServer(const engine::Endpoint& place) : m_listener(std::make_unique<Listener>(*this, place)) {}
WebServer::~WebServer() = default;

void WebServer::On(const std::string& path, Handler handler) {
  const std::lock_guard lock(m_lock);
  m_handlers[path] = std::move(handler);
}

void WebServer::Put(const std::string& path, std::string content) {
  On(path, [content = std::move(content)](const Request&) { return Reply{content}; });
}

std::vector<WebServer::Request> WebServer::Requests(const std::string& path) const {
  const std::lock_guard lock(m_lock);
  return m_requests.contains(path) ? m_requests.at(path) : std::vector<Request>();
}

void WebServer::ForgetRequests() {
  const std::lock_guard lock(m_lock);
  m_requests.clear();
}

WebServer::Reply WebServer::Answer(const Request& request) {
  std::unique_lock lock(m_lock);
  m_requests[request.path].push_back(request);
  // A copy, so On may replace the handler during the call. An unknown path gets an empty entry
  // here, which leads to 404.
  const Handler handler = m_handlers[request.path];
  // Released so that handlers can run side by side and call On or Requests, which take this same
  // lock.
  lock.unlock();
  return handler ? handler(request) : Reply{.status = 404};
}

}  // namespace standin

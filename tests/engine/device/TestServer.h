#pragma once
#include <arpa/inet.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <functional>
#include <string>
#include <thread>

/// A web server on this machine for as long as the test needs it. It hands each connection to the function, one after
/// the other, and closes it afterwards.
class TestServer {
 public:
  using Serve = std::function<void(int connection)>;

  explicit TestServer(Serve serve) : listener_(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    bind(listener_, reinterpret_cast<sockaddr*>(&address), size);
    listen(listener_, 16);
    getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &size);
    port_ = ntohs(address.sin_port);
    thread_ = std::thread([this, serve = std::move(serve)] {
      for (int connection; (connection = accept(listener_, nullptr, nullptr)) >= 0; close(connection)) {
        serve(connection);
      }
    });
  }
  ~TestServer() {
    shutdown(listener_, SHUT_RDWR);
    thread_.join();
    close(listener_);
  }

  std::string address(const std::string& path, const std::string& scheme = "http") const {
    return scheme + "://127.0.0.1:" + std::to_string(port_) + path;
  }

  /// Head and body of a request, as far as its Content-Length tells.
  static std::string receive(int connection) {
    std::string request;
    for (char piece[4096];;) {
      const size_t head = request.find("\r\n\r\n");
      if (head != std::string::npos) {
        const size_t length = request.find("Content-Length: ");
        const size_t body = length < head ? std::stoul(request.substr(length + 16)) : 0;
        if (request.size() >= head + 4 + body) return request;
      }
      const ssize_t got = recv(connection, piece, sizeof piece, 0);
      if (got <= 0) return request;
      request.append(piece, static_cast<size_t>(got));
    }
  }
  static void send(int connection, const std::string& text) {
    for (size_t sent = 0; sent < text.size();) {
      const ssize_t count = ::send(connection, text.data() + sent, text.size() - sent, MSG_NOSIGNAL);
      if (count <= 0) return;
      sent += static_cast<size_t>(count);
    }
  }
  /// Says nothing more until the client has gone.
  static void stall(int connection) {
    for (char ignored[256]; recv(connection, ignored, sizeof ignored, 0) > 0;) {
    }
  }

 private:
  int listener_;
  int port_ = 0;
  std::thread thread_;
};

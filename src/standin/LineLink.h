#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/device/Socket.h"

namespace standin {

/// Lines of text, both ways. One thread may read while another writes. A link that fails is closed, and silent.
class LineLink {
 public:
  explicit LineLink(std::unique_ptr<engine::Socket> connected);
  /// Throws SocketError when nobody is there.
  explicit LineLink(const engine::Endpoint& other);

  void Write(const std::string& line);
  /// Nothing when no whole line has come by then.
  std::optional<std::string> Read(engine::Socket::Patience patience);

  bool IsOpen() const { return !m_socket->isShutDown(); }
  void Close() { m_socket->shutDown(); }

 private:
  const std::unique_ptr<engine::Socket> m_socket;
  std::string m_unread;
};

}  // namespace standin

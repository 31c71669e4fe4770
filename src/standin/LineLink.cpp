/*
 * Carries text over a stream socket, one line per newline. Write adds the newline and sends until
 * nothing is left; Read gathers bytes in m_unread and takes one line off its front.
 */
#include "standin/LineLink.h"

namespace standin {

LineLink::LineLink(std::unique_ptr<engine::Socket> connected) : m_socket(std::move(connected)) {
  m_socket->setNoDelay();
}

LineLink::LineLink(const engine::Endpoint& other)
    : LineLink(std::make_unique<engine::Socket>(engine::Socket::Kind::Stream, other)) {
  m_socket->connect(other);
}

void LineLink::Write(const std::string& line) {
  const std::string bytes = line + "\n";
  try {
    for (std::string_view rest = bytes; !rest.empty();) rest.remove_prefix(m_socket->send(rest));
  } catch (const engine::SocketError&) {
    Close();
  }
}

std::optional<std::string> LineLink::Read(engine::Socket::Patience patience) {
  try {
    while (IsOpen() && m_unread.find('\n') == std::string::npos && m_socket->waitReadable(patience)) {
      char buffer[4096];
      const size_t count = m_socket->receive(buffer, sizeof buffer);
      // Zero bytes mean that the other end has finished.
      count > 0 ? void(m_unread.append(buffer, count)) : Close();
    }
  } catch (const engine::SocketError&) {
    Close();
  }
  // Searched even after a close, so whole lines already received still come out. From "a\nb" this
  // returns "a" and keeps "b" until its newline comes.
  const size_t end = m_unread.find('\n');
  if (end == std::string::npos) return std::nullopt;
  std::string line = m_unread.substr(0, end);
  m_unread.erase(0, end + 1);
  return line;
}

}  // namespace standin

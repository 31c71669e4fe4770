#pragma once

#include <list>
#include <map>
#include <mutex>

#include "engine/base/Threads.h"
#include "engine/device/Socket.h"
#include "schema/enums/CS_CMD.h"
#include "schema/wire/envelope.h"

namespace standin {

using brelm::CS_CMD;
using engine::Ptr;

/// The other end of the logic connection. It lets everybody in, says yes to what it does not know, has no rules and
/// stores nothing. Each link has a thread; handlers run on it, one at a time for the whole server.
class GameServer {
 public:
  class Link {
   public:
    /// Any frame: a push, or an answer that is late or wrong.
    void Send(CS_CMD cmd, int seq, const Ptr<brelm::SCPackageBody>& body = nullptr, int error = 0);
    /// Bytes as they are, frame or not.
    void SendRaw(std::string_view bytes);
    void Cut() { m_socket->shutDown(); }

    /// Whom its token has named; 0 until the zone is selected.
    std::atomic<int64_t> rid{0};

   private:
    friend class GameServer;
    std::string m_name;
    std::mutex m_sending;
    std::unique_ptr<engine::Socket> m_socket;
  };

  struct Request {
    void Answer(const Ptr<brelm::SCPackageBody>& body = nullptr, int error = 0) const {
      link->Send(cmd, seq, body, error);
    }

    std::shared_ptr<Link> link;
    CS_CMD cmd;
    int seq;
    /// The envelope as it came, and decoded: an empty one if it is none.
    std::string bytes;
    Ptr<brelm::CSPackage> package;
  };
  using Handler = engine::Delegate<void(const Request&)>;

  /// Throws SocketError when the place is taken.
  explicit GameServer(const engine::Endpoint& place);
  ~GameServer();

  /// In place of what the server would do. Without a handler the command gets no answer.
  void On(CS_CMD cmd, Handler handler);
  /// What the server does unless it is told otherwise.
  void AnswerAsUsual(const Request& request);

  /// The newest requests of the command, a thousand at most.
  std::vector<Request> Requests(CS_CMD cmd) const;
  /// All that were ever opened, the newest last.
  std::vector<std::shared_ptr<Link>> Links() const;
  void CutLinks() const;
  /// The requests so far, and the links that have ended.
  void ForgetThePast();
  /// While set, what the clients send piles up.
  std::atomic<bool> isDeaf{false};

 private:
  void Accept(const engine::Worker& worker);
  void Serve(const std::shared_ptr<Link>& link);
  void Handle(const std::shared_ptr<Link>& link, std::string_view payload);
  int64_t RoleOf(const std::string& token);

  mutable std::recursive_mutex m_lock;
  std::map<CS_CMD, Handler> m_handlers;
  std::map<CS_CMD, std::list<Request>> m_requests;
  std::map<std::string, int64_t> m_roles;
  std::vector<std::shared_ptr<Link>> m_links;
  engine::Socket m_door;
  std::list<engine::Worker> m_servers;
  std::unique_ptr<engine::Worker> m_doorman;
};

}  // namespace standin

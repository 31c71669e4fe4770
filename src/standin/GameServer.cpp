/*
 * Accepts clients on a stream socket, cuts what they send into frames and answers them. A request
 * passes from Serve through takeFrame to Handle, which decodes and records it, then runs the
 * handler set with On or else AnswerAsUsual; replies go back through Link::Send and SendRaw.
 * m_lock guards handlers, requests, roles, links and their threads, and is recursive because
 * Handle holds it while a handler calls back into the server. A link learns its role when it
 * selects a server, so the account request counts on that having come before.
 */
#include "standin/GameServer.h"

#include "engine/base/Log.h"
#include "records/Codec.h"
#include "schema/wire/account.h"
#include "schema/wire/shared_cards.h"
#include "standin/AccountService.h"
#include "standin/Wire.h"

namespace standin {
namespace {

using namespace brelm;
using engine::make;

// How long a loop waits before it looks again whether it should stop or may read.
constexpr std::chrono::milliseconds kLook{5};
constexpr int64_t kFirstRole = 1001;
constexpr size_t kRequestsKept = 1000;

int64_t millisecondsNow() { return std::chrono::system_clock::now().time_since_epoch() / std::chrono::milliseconds(1); }

Ptr<SCLogicAccInfo> accountOf(int64_t rid, const std::string& name) {
  const auto account = make<SCLogicAccInfo>();
  account->rid = rid;
  account->uid = engine::concat(rid);
  // Without a name, role 1001 becomes "Wanderer 1" and role 1002 "Wanderer 2".
  account->name = name.empty() ? engine::concat("Wanderer ", rid - kFirstRole + 1) : name;
  account->is_created = account->level = 1;
  account->smtime = millisecondsNow();
  account->main_card = make<cardItem>();
  account->main_card->id = 101;
  account->main_card->level = 1;
  return account;
}

}  // namespace

void GameServer::Link::Send(CS_CMD cmd, int seq, const Ptr<SCPackageBody>& body, int error) {
  const auto package = make<SCPackage>();
  package->body = body;
  // The command takes 4 bytes, the sequence number 2, the error 4, then comes the envelope. A
  // request has no error field, so Handle finds its envelope at byte 6.
  SendRaw(frameOf(bytesOf(static_cast<uint32_t>(cmd), 4) + bytesOf(seq, 2) + bytesOf(error, 4) + encode(*package)));
}

void GameServer::Link::SendRaw(std::string_view bytes) {
  // Held until the last byte is out: one send may take just a part, and frames from two threads
  // must not mix.
  const std::lock_guard lock(m_sending);
  try {
    while (!bytes.empty()) bytes.remove_prefix(m_socket->send(bytes));
  } catch (const engine::SocketError&) {
    Cut();
  }
}

GameServer::GameServer(const engine::Endpoint& place) : m_door(engine::Socket::Kind::Stream, place) {
  m_door.bind(place);
  m_door.listen();
  m_doorman =
      std::make_unique<engine::Worker>("stand-in door", [this](const engine::Worker& worker) { Accept(worker); });
}

GameServer::~GameServer() {
  // The order matters. With the doorman gone no link is added, cutting the links ends their Serve
  // loops, and then their threads can be cleared.
  m_doorman = nullptr;
  CutLinks();
  m_servers.clear();
}

void GameServer::Accept(const engine::Worker& worker) {
  while (!worker.shouldStop()) {
    if (!m_door.waitReadable(kLook)) continue;
    const auto link = std::make_shared<Link>();
    link->m_socket = m_door.accept();
    link->m_socket->setNoDelay();
    const std::lock_guard lock(m_lock);
    m_links.push_back(link);
    // The thread shares ownership of the link, so ForgetThePast may drop it from m_links while
    // Serve still uses it.
    m_servers.emplace_back("stand-in link", [this, link](const engine::Worker&) { Serve(link); });
  }
}

void GameServer::Serve(const std::shared_ptr<Link>& link) {
  std::string stream, buffer(65536, '\0');
  while (!link->m_socket->isShutDown()) {
    if (isDeaf) {
      std::this_thread::sleep_for(kLook);
      continue;
    }
    try {
      const size_t count = link->m_socket->receive(buffer.data(), buffer.size());
      if (count == 0) break;
      // A frame may come in pieces, or several at once; an incomplete rest stays in the stream for
      // the next round.
      stream.append(buffer, 0, count);
    } catch (const engine::SocketError&) {
      break;
    }
    while (const auto payload = takeFrame(stream)) Handle(link, *payload);
  }
  link->Cut();
}

void GameServer::Handle(const std::shared_ptr<Link>& link, std::string_view payload) {
  Request request{link, static_cast<CS_CMD>(numberAt(payload, 0, 4)), static_cast<int>(numberAt(payload, 4, 2)),
                  std::string(payload.substr(6)), nullptr};
  try {
    request.package = decode<CSPackage>(request.bytes);
  } catch (const engine::FormatError&) {
    request.package = make<CSPackage>();
  }
  const std::lock_guard lock(m_lock);
  auto& kept = m_requests[request.cmd];
  // Recorded before it is answered, so a handler finds its own request in Requests. The 1001st of
  // a command pushes out the oldest.
  kept.push_back(request);
  if (kept.size() > kRequestsKept) kept.pop_front();

  // No entry means the usual answer; an entry with an empty handler means silence.
  const auto told = m_handlers.find(request.cmd);
  engine::guard([&] {
    if (told == m_handlers.end()) return AnswerAsUsual(request);
    if (told->second) told->second(request);
  });
}

int64_t GameServer::RoleOf(const std::string& token) {
  const std::lock_guard lock(m_lock);
  // An existing entry is kept, so a token has the same role on every link. New ones are numbered
  // by the map's size, 1001, then 1002; erasing an entry would give a number out twice.
  return m_roles.emplace(token, kFirstRole + std::ssize(m_roles)).first->second;
}

void GameServer::AnswerAsUsual(const Request& request) {
  const auto body = make<SCPackageBody>();
  switch (request.cmd) {
    case CS_CMD::CS_SYSTEM_CMD_HEARTBEAT_RESP:
      return;
    case CS_CMD::CS_PROXY_SELECT_SERVER:
      request.link->rid = RoleOf(request.package->body->proxySelectServerReq->token);
      request.link->m_name = nameInToken(request.package->body->proxySelectServerReq->token);
      body->proxySelectServerRsp = make<SCProxySelectServerRsp>();
      break;
    case CS_CMD::CS_LOGIC_CMD_GET_ACC:
      body->accInfoRsp = accountOf(request.link->rid, request.link->m_name);
      break;
    case CS_CMD::CS_PROXY_HEARTBEAT:
      body->heartbeat = make<SCHeartBeat>();
      body->heartbeat->smtime = millisecondsNow();
      break;
    default:
      // The mask says that no answer is wanted.
      if (request.package->head && request.package->head->mask) return;
  }
  request.Answer(body);
}

void GameServer::On(CS_CMD cmd, Handler handler) {
  const std::lock_guard lock(m_lock);
  m_handlers[cmd] = std::move(handler);
}

std::vector<GameServer::Request> GameServer::Requests(CS_CMD cmd) const {
  const std::lock_guard lock(m_lock);
  const auto kept = m_requests.find(cmd);
  return kept == m_requests.end() ? std::vector<Request>() : std::vector(kept->second.begin(), kept->second.end());
}

std::vector<std::shared_ptr<GameServer::Link>> GameServer::Links() const {
  const std::lock_guard lock(m_lock);
  return m_links;
}

void GameServer::ForgetThePast() {
  const std::lock_guard lock(m_lock);
  m_requests.clear();
  // A thread that calls this from a handler is not done yet, so it does not remove itself.
  m_servers.remove_if(std::mem_fn(&engine::Worker::isDone));
  std::erase_if(m_links, [](const auto& link) { return link->m_socket->isShutDown(); });
}

void GameServer::CutLinks() const {
  for (const auto& link : Links()) link->Cut();
}

}  // namespace standin

#include "standin/BattleServer.h"

#include "schema/wire/battle.h"
#include "standin/Wire.h"

namespace standin {
namespace {

constexpr char kFrameMarker = 1, kFrameSeparator = '\xFF';
/// Missed frames are given from the beginning of a run of this length.
constexpr int64_t kFramesPerRun = 30;

}  // namespace

BattleServer::BattleServer(GameServer& game, const std::string& address)
    : m_address(address), m_link(engine::Endpoint(address, kPort), [this](int64_t, const std::string& action) {
        const std::lock_guard lock(m_inboxLock);
        m_received.push_back(action);
      }) {
  game.On(CS_CMD::CS_AREA_CMD_ENTER, [this](const GameServer::Request& request) { Enter(request); });
  game.On(CS_CMD::CS_AREA_CMD_FRAME_STATE_GET, [this](const GameServer::Request& request) { SendFrameState(request); });
}

// ---- Frames

void BattleServer::Add(const std::string& action) {
  const std::lock_guard lock(m_lock);
  m_frames.back().push_back(action);
  Broadcast(action);
}

void BattleServer::CloseFrame() {
  const std::lock_guard lock(m_lock);
  Frame news;
  {
    const std::lock_guard inbox(m_inboxLock);
    news.assign(m_received.begin() + static_cast<ptrdiff_t>(m_taken), m_received.end());
    m_taken = m_received.size();
  }
  for (const std::string& action : relays ? news : Frame()) Add(action);
  Broadcast(kFrameMarker + bytesOf(m_frames.size(), 4));
  m_frames.emplace_back();
}

void BattleServer::Broadcast(const std::string& message) {
  for (const auto& [role, token] : m_tokens) m_link.Send(token, message);
}

int BattleServer::OpenFrame() const {
  const std::lock_guard lock(m_lock);
  return static_cast<int>(m_frames.size());
}

std::vector<BattleServer::Frame> BattleServer::Frames() const {
  const std::lock_guard lock(m_lock);
  return m_frames;
}

BattleServer::Frame BattleServer::Received() const {
  const std::lock_guard lock(m_inboxLock);
  return m_received;
}

// ---- Requests

void BattleServer::Enter(const GameServer::Request& request) {
  const std::lock_guard lock(m_lock);
  const auto body = engine::make<brelm::SCPackageBody>();
  const auto area = body->areaEnterPush = engine::make<brelm::SCAreaEnterPush>();
  area->area_id = request.package->body->areaEnter->aid;
  area->seed = kSeed;
  area->token = m_tokens[request.link->rid] = ++m_lastToken;
  area->udp_addr = engine::make<brelm::UDPAddr>();
  area->udp_addr->ip = m_address;
  area->udp_addr->port = kPort;
  if (admits) m_link.Admit(area->token);
  request.Answer(body);
}

void BattleServer::ForgeFrameState(const std::string& bytes) {
  const std::lock_guard lock(m_lock);
  m_forgedState = bytes;
}

void BattleServer::SendFrameState(const GameServer::Request& request) {
  const std::lock_guard lock(m_lock);
  const int64_t passed = std::max<int64_t>(request.package->body->frameStateGet->seq - 1, 0);
  std::string missed;
  for (auto frame = static_cast<size_t>(passed - passed % kFramesPerRun); frame < m_frames.size(); ++frame) {
    missed += kFrameSeparator;
    for (const std::string& action : m_frames[frame])
      missed += action[0] + bytesOf(action.size() - 1, 2) + action.substr(1);
  }
  const auto body = engine::make<brelm::SCPackageBody>();
  body->syncFrameState = engine::make<brelm::SCSyncFrameState>();
  body->syncFrameState->frames = std::exchange(m_forgedState, std::nullopt).value_or(missed);
  request.Answer(body);
}

}  // namespace standin

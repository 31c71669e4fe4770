/*
 * Keeps the battle as a list of frames, the last of which is open, and sends each action on as it
 * is added. What clients send first gathers in an inbox; CloseFrame moves it into the open frame,
 * announces the frame's end and opens the next. A client enters through the game server, gets a
 * token for the datagram link, and then asks for the frames it missed. Two locks divide the state:
 * m_lock guards the battle, m_inboxLock what has arrived. Where both are needed, m_lock is taken
 * first.
 */
#include "standin/BattleServer.h"

#include "records/Codec.h"
#include "schema/wire/battle.h"
#include "schema/wire/shared_cards.h"
#include "standin/Wire.h"

namespace standin {
namespace {

enum ActionType : char { kFrameMarker = 1, kPlayerEnter = 15, kBattleStart = 32, kTerminate = 34, kFrameHash = 41 };
constexpr char kFrameSeparator = '\xFF';
/// Missed frames are given from the beginning of a run of this length.
constexpr int64_t kFramesPerRun = 30;

// Health and attack come from the player, the other attributes are the same for every card. Each
// buff gets level or count 1 as its second value.
Ptr<brelm::cardItem> cardOf(const BattleServer::Player& player, int id) {
  enum Attribute { kHealth = 1, kAttack = 2, kDefence = 3, kGuard = 15, kGuardPerSecond = 16 };
  const auto card = engine::make<brelm::cardItem>();
  card->id = card->weapon = id;
  card->level = 1;
  for (const auto& [attribute, value] : {std::pair(kHealth, player.health),
                                         {kAttack, player.attack},
                                         {kDefence, 10},
                                         {kGuard, 100},
                                         {kGuardPerSecond, 10}}) {
    card->attrs.add(engine::make<brelm::FightAttr>());
    card->attrs.back()->id = attribute;
    card->attrs.back()->val = value;
  }
  for (const int buff : player.buffs) card->buffs.add(engine::make<brelm::BuffItem>(buff, 1));
  return card;
}

}  // namespace

BattleServer::BattleServer(GameServer& game, const std::string& address)
    : m_address(address), m_link(engine::Endpoint(address, kPort), [this](int64_t, const std::string& action) {
        // Other methods hold m_lock while they send, which takes the link's lock. Taking m_lock
        // here would reverse that order and could deadlock.
        const std::lock_guard lock(m_inboxLock);
        m_received.push_back(action);
      }) {
  game.On(CS_CMD::CS_AREA_CMD_ENTER, [this](const GameServer::Request& request) { Enter(request); });
  game.On(CS_CMD::CS_AREA_CMD_FRAME_STATE_GET, [this](const GameServer::Request& request) { SendFrameState(request); });
}

// ---- The battle

void BattleServer::Restart() {
  const std::lock_guard lock(m_lock);
  for (const auto& [rid, seat] : std::exchange(m_seats, {})) m_link.Dismiss(seat.token);
  // One empty frame remains, because Add writes to the back of the list. The hash totals and
  // m_lastToken stay, so a new battle never reuses a token.
  m_frames.assign(1, {});
  m_firstHashes.clear();
  const std::lock_guard inbox(m_inboxLock);
  m_received.clear();
  m_taken = 0;
}

void BattleServer::Admit(const std::vector<Player>& players, int seconds) {
  const std::lock_guard lock(m_lock);
  // The index rises in the middle of the body: the first player is "Player 0" with role_idx 0 and
  // team 1, the second has role_idx 1 and team 2.
  for (int index = 0; const Player& player : players) {
    brelm::FrameAction arrival;
    const auto info = arrival.playerEnter = engine::make<brelm::AreaDetailInfo>();
    info->rid = player.rid;
    info->name = engine::concat("Player ", index);
    info->role_idx = index;
    info->team = ++index;
    // A player needs at least one card; at() throws for an empty list.
    info->cur_cid = player.cards.at(0);
    for (const int id : player.cards) info->cards.add(cardOf(player, id));
    // Add takes m_lock again, which works because the mutex is recursive. Holding it throughout
    // keeps all arrivals and the start in one frame.
    Add(char{kPlayerEnter} + encode(arrival));
  }
  brelm::FrameAction beginning;
  beginning.time = seconds;
  Add(char{kBattleStart} + encode(beginning));
}

void BattleServer::Terminate() {
  brelm::FrameAction end;
  end.terminate = engine::make<brelm::AreaTerminate>();
  Add(char{kTerminate} + encode(end));
}

BattleServer::Presence BattleServer::PresenceOf(int64_t rid) const {
  const std::lock_guard lock(m_lock);
  return m_seats.contains(rid) ? m_seats.at(rid).presence : Presence::Away;
}

void BattleServer::CutLink(int64_t rid) {
  const std::lock_guard lock(m_lock);
  // The emptied seat reads as Away. For a role without a seat the token is 0, which Enter never
  // hands out.
  m_link.Dismiss(std::exchange(m_seats[rid], {}).token);
}

void BattleServer::CompareHash(const std::string& action) {
  // The type, the player's index, the frame, the hash.
  if (action[0] != kFrameHash || action.size() < 14) return;
  const uint64_t hash = numberAt(action, 6, 8);
  // emplace leaves an earlier hash in place and returns it. The hashes 7, 7, 9 for one frame give
  // two comparisons and one difference, since the first is not counted.
  const auto [first, isFirst] = m_firstHashes.emplace(numberAt(action, 2, 4), hash);
  m_hashes.compared += !isFirst;
  m_hashes.differing += first->second != hash;
}

BattleServer::Hashes BattleServer::ComparedHashes() const {
  const std::lock_guard lock(m_lock);
  return m_hashes;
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
    // This lock covers only the copying. If it were held while Add sends, the link's thread could
    // wait for the inbox while this one waits for the link.
    const std::lock_guard inbox(m_inboxLock);
    news.assign(m_received.begin() + static_cast<ptrdiff_t>(m_taken), m_received.end());
    // The inbox is not emptied, since Received returns all of it; m_taken marks where the next
    // frame's share begins.
    m_taken = m_received.size();
  }
  for (const std::string& action : news) {
    CompareHash(action);
    // Hashes are compared even when nothing is relayed.
    if (relays) Add(action);
  }
  // The marker carries the number of the frame that ends, so it must go out after that frame's
  // actions and before the list grows.
  Broadcast(char{kFrameMarker} + bytesOf(m_frames.size(), 4));
  m_frames.emplace_back();
}

void BattleServer::Broadcast(const std::string& message) {
  for (const auto& [rid, seat] : m_seats) m_link.Send(seat.token, message);
}

int BattleServer::OpenFrame() const {
  const std::lock_guard lock(m_lock);
  // Frame 1 has index 0, so the size is the number of the open frame.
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
  area->token = ++m_lastToken;
  // A role keeps one token: the new seat replaces the old one, whose link is dismissed.
  m_link.Dismiss(std::exchange(m_seats[request.link->rid], {area->token, Presence::Entering}).token);
  area->udp_addr = engine::make<brelm::UDPAddr>();
  area->udp_addr->ip = m_address;
  area->udp_addr->port = kPort;
  // This precedes the answer, so that the token can register as soon as the client learns it.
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
  Presence& presence = m_seats[request.link->rid].presence;
  if (presence == Presence::Entering) presence = Presence::InStep;
  std::string missed;
  // With seq 65, 64 frames have passed, and rounding down to 60 starts the reply at frame 61. The
  // open frame is included.
  for (auto frame = static_cast<size_t>(passed - passed % kFramesPerRun); frame < m_frames.size(); ++frame) {
    missed += kFrameSeparator;
    for (const std::string& action : m_frames[frame])
      missed += action[0] + bytesOf(action.size() - 1, 2) + action.substr(1);
  }
  const auto body = engine::make<brelm::SCPackageBody>();
  body->syncFrameState = engine::make<brelm::SCSyncFrameState>();
  // Forged bytes serve one request; the exchange clears them, and the next reply is computed
  // again.
  body->syncFrameState->frames = std::exchange(m_forgedState, std::nullopt).value_or(missed);
  request.Answer(body);
}

}  // namespace standin

/*
 * Drives the frames of a battle and checks that the clients compute the same. Accept gives each
 * client a line and a Listen thread, which turns its words into state comparisons, shown frames
 * and messages to all. RunClock admits the players once enough are in step, then closes frames
 * whenever IsFrameDue allows it. These threads and the public methods share the battle's progress
 * under m_lock, and a client that reports a shown frame wakes the clock.
 */
#include "standin/Referee.h"

#include <sstream>

namespace standin {
namespace {

using namespace std::chrono_literals;
using Presence = BattleServer::Presence;

/// So many frames may be on their way to a client that is in step.
constexpr int kFramesAhead = 4;
/// Whoever enters needs a frame to begin with, even if the battle waits for him.
constexpr auto kSlowestFrame = 250ms;
// Whole microseconds: 33333 at 30 frames per second.
constexpr auto kFrameTime = 1'000'000us / Referee::kFramesPerSecond;
constexpr int kBattleSeconds = 600;

// With "a;b;" against "a;c;" this gives "b" on a line of its own. What counts is whether a piece
// occurs, not where or how often.
std::string piecesOnlyIn(const std::string& state, const std::string& other) {
  const auto others = engine::splitText(other, ";");
  std::string pieces;
  for (const std::string& piece : engine::splitText(state, ";")) {
    if (std::ranges::count(others, piece) == 0) pieces += "\n  " + piece;
  }
  return pieces;
}

}  // namespace

Referee::Referee(BattleServer& battle, const std::string& address)
    : m_battle(battle), m_door(engine::Socket::Kind::Stream, {address, kPort}) {
  m_door.bind({address, kPort});
  m_door.listen();
  m_doorman.emplace("referee's door", [this](const engine::Worker& worker) { Accept(worker); });
  m_clock.emplace("referee's clock", [this](const engine::Worker& worker) { RunClock(worker); });
}

Referee::~Referee() {
  // First, so that m_lines no longer grows while it is walked. The other threads end afterwards as
  // members, in reverse order of declaration: the listeners go before the lines they refer to.
  m_doorman.reset();
  // Before the threads are waited for: they may be sending to a client that does not read.
  for (LineLink& line : m_lines) line.Close();
}

void Referee::Begin(const Rules& rules) {
  const std::lock_guard lock(m_lock);
  m_battle.Restart();
  m_rules = rules;
  // The clock now waits for players again. Shown frames are cleared too, as those of the last
  // battle would count as progress in this one.
  m_hasBegun = false;
  m_shownFrames.clear();
  m_states.clear();
  m_tally = {};
}

Referee::Tally Referee::Compared() const {
  const std::lock_guard lock(m_lock);
  return m_tally;
}

// ---- The lines

void Referee::Accept(const engine::Worker& worker) {
  while (!worker.shouldStop()) {
    if (!m_door.waitReadable(5ms)) continue;
    const std::lock_guard lock(m_lock);
    // A list, because the listener keeps a reference to its line and later additions must not move
    // it.
    LineLink& line = m_lines.emplace_back(m_door.accept());
    // Under the same lock as TellAll, so a newcomer gets each message once, either here or there.
    for (const std::string& text : m_said) line.Write(text);
    m_listeners.emplace_back("referee's line", [this, &line](const engine::Worker& own) { Listen(line, own); });
  }
}

void Referee::Listen(LineLink& line, const engine::Worker& worker) {
  int64_t rid = 0;
  while (!worker.shouldStop() && line.IsOpen()) {
    const auto text = line.Read(50ms);
    if (!text) continue;
    std::istringstream words(*text);
    std::string kind, rest;
    int64_t number = 0;
    // "saw 12 a;b;" gives the kind "saw", the number 12 and the rest "a;b;". For "say" the number
    // fails to parse, which does no harm, as the whole text is passed on.
    words >> kind >> number >> std::ws;
    std::getline(words, rest);

    const std::lock_guard lock(m_lock);
    if (kind == "is") rid = number;
    if (kind == "saw") Compare(static_cast<int>(number), rest);
    if (kind == "at") m_shownFrames[rid] = static_cast<int>(number), m_hasFollowed.notify_one();
    if (kind == "say") TellAll(m_said.emplace_back(*text));
  }
}

void Referee::TellAll(const std::string& text) {
  for (LineLink& line : m_lines) line.Write(text);
}

void Referee::Compare(int frame, const std::string& state) {
  // The first state of a frame waits here; the next one for that frame is compared with it and
  // removes it.
  const auto [first, isFirst] = m_states.emplace(frame, state);
  if (isFirst) return;
  ++m_tally.compared;
  // The count goes up for a difference alone, thanks to the short circuit, and just the first one
  // is described.
  if (first->second != state && m_tally.differing++ == 0) {
    m_tally.firstDifference = frame;
    m_tally.differences = engine::concat("one has", piecesOnlyIn(first->second, state), "\nthe other",
                                         piecesOnlyIn(state, first->second));
  }
  m_states.erase(first);
}

// ---- The clock

int Referee::Count(Presence presence) const {
  return static_cast<int>(std::ranges::count_if(m_rules.players, [&](const BattleServer::Player& player) {
    return m_battle.PresenceOf(player.rid) == presence;
  }));
}

bool Referee::IsFrameDue(Time now) const {
  // Comes before the other rules, so it holds even before the battle has begun or while the others
  // are behind.
  if (Count(Presence::Entering) > 0 && now >= m_lastFrame + kSlowestFrame) return true;
  if (!m_hasBegun) return false;
  if (m_rules.isRealTime) return now >= m_lastFrame + kFrameTime;
  return std::ranges::all_of(m_rules.players, [this](const BattleServer::Player& player) {
    // With frame 10 open, a player in step who has shown 7 is 3 behind and the frame may close; at
    // 6 he is 4 behind and all wait. One who has shown nothing counts from 0.
    const int ahead = m_battle.OpenFrame() - (m_shownFrames.contains(player.rid) ? m_shownFrames.at(player.rid) : 0);
    return ahead < (m_battle.PresenceOf(player.rid) == Presence::InStep ? kFramesAhead : m_rules.mostMissedFrames);
  });
}

void Referee::RunClock(const engine::Worker& worker) {
  while (!worker.shouldStop()) {
    std::unique_lock lock(m_lock);
    // At least one, or a battle without players, as before the first Begin, would start at once.
    const int wanted = m_rules.waitsForAll ? std::max(1, static_cast<int>(m_rules.players.size())) : 1;
    if (!m_hasBegun && Count(Presence::InStep) >= wanted) {
      m_hasBegun = true;
      m_battle.Admit(m_rules.players, kBattleSeconds);
    }
    const Time now = std::chrono::steady_clock::now();
    if (!IsFrameDue(now)) {
      // Waiting releases the lock, which the listeners need to report progress.
      m_hasFollowed.wait_for(lock, 2ms);
      continue;
    }
    // A frame that is a little late does not put off the next.
    m_lastFrame = m_rules.isRealTime && now < m_lastFrame + 2 * kFrameTime ? m_lastFrame + kFrameTime : now;
    m_battle.CloseFrame();
    TellAll(engine::concat("open ", m_battle.OpenFrame()));
  }
}

}  // namespace standin

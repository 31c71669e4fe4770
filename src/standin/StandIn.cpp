/*
 * Brings up the web and game servers on one random loopback address, adds the services to them and
 * points the host name there.
 */
#include "standin/StandIn.h"

#include <random>

#include "engine/base/Text.h"
#include "engine/device/HostNames.h"
#include "standin/AccountService.h"
#include "standin/CityService.h"

namespace standin {

StandIn::StandIn() {
  std::random_device chance;
  // From 1 to 254, which leaves out 0 and 255.
  const auto part = [&] { return 1 + chance() % 254; };
  // Both servers must get their ports on the same address; if either fails, both are tried on a
  // new one. The twentieth failure is thrown on.
  for (int attemptsLeft = 20; !m_game;) {
    m_address = engine::concat("127.", part(), ".", part(), ".", part());
    try {
      m_web = std::make_unique<WebServer>(engine::Endpoint(m_address, kWebPort));
      m_game = std::make_unique<GameServer>(engine::Endpoint(m_address, kGamePort));
    } catch (const engine::SocketError&) {
      if (--attemptsLeft == 0) throw;
    }
  }
  serveAccounts(*m_web);
  serveCity(*m_game);
  m_updates = std::make_unique<UpdateService>(*m_web, kHost, kWebPort, kGamePort);
  m_battle = std::make_unique<BattleServer>(*m_game, m_address);
  // Last, so that the name leads here once everything is in place.
  engine::HostNames::alias(kHost, m_address);
}

StandIn::~StandIn() { engine::HostNames::alias(kHost, ""); }

}  // namespace standin

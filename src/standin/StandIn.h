#pragma once

#include "standin/BattleServer.h"
#include "standin/GameServer.h"
#include "standin/UpdateService.h"
#include "standin/WebServer.h"

namespace standin {

/// All that the sample game's package calls "standin", for as long as this lives. Each has a loopback address of its
/// own, so that several run side by side on the ports that the package names; the name leads to the newest.
class StandIn {
 public:
  static constexpr char kHost[] = "standin";
  static constexpr int kGamePort = 10000, kWebPort = 8080;

  StandIn();
  ~StandIn();

  const std::string& Address() const { return m_address; }
  WebServer& Web() { return *m_web; }
  UpdateService& Updates() { return *m_updates; }
  GameServer& Game() { return *m_game; }
  BattleServer& Battle() { return *m_battle; }

 private:
  std::string m_address;
  std::unique_ptr<WebServer> m_web;
  std::unique_ptr<UpdateService> m_updates;
  /// It goes after the game server, whose threads call it.
  std::unique_ptr<BattleServer> m_battle;
  std::unique_ptr<GameServer> m_game;
};

}  // namespace standin

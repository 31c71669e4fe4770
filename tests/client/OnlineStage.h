#pragma once

#include "client/MapStage.h"
#include "core/events/EventSys.h"
#include "net/CNetSys.h"
#include "net/tcp/TCPNetMgr.h"
#include "sdk/ServersListMgr.h"
#include "sdk/account/BrelmTokenData.h"
#include "standin/StandIn.h"

namespace brelm {

/// The whole client and the stand-in for its servers. The client's clock moves only with its frames, so nothing times
/// out while a test waits for the other threads.
struct OnlineStage : MapStage {
  standin::GameServer& Game() { return standIn.Game(); }
  standin::StandIn& servers() { return standIn; }
  static TCPNetMgr& link() { return *CNetSys::LogicNetMgr(); }

  /// Starts the client, and opens its link as the player whom the token names.
  void beginLogin(const std::string& token = "wanderer") {
    if (state() == EGameStateType::StateNone && !start()) giveUp("the start");
    CNetSys::Instance()->BrSDKLoginCallBack({.m_strBrelmToken = token}, [](bool) {});
    ServersListMgr::Instance()->SetProxyServerList({{.zid = 1, .name = "Peach Garden", .status = 1}});
    EventSys::AddEventNow(EEventType::Net_ReqServerListSuccess);
    EventSys::AddEventNow(EEventType::PlayerLoginToSvr, box(1));
  }
  void logIn(const std::string& token = "wanderer") {
    beginLogin(token);
    if (!await(&isLoggedIn)) giveUp("the login");
    frame();
  }
  static bool isLoggedIn() { return link().LoginStep == ENLoginStep::Finish; }

  /// Runs frames in which next to no time passes, until the test holds or the machine has had time enough.
  template <class Test>
  bool await(Test test) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
    for (; !test(); std::this_thread::sleep_for(std::chrono::milliseconds(1))) {
      if (std::chrono::steady_clock::now() > end) return false;
      stage.frame(1e-5);
    }
    return true;
  }
};

}  // namespace brelm

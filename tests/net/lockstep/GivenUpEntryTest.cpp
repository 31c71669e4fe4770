// A player who asks for a shared battle and leaves again before the server has answered.
#include "net/lockstep/LockStepStage.h"
#include "schema/wire/battle.h"
#include "sdk/account/CAccMgr.h"

namespace brelm {
namespace {

struct GivenUpEntry : testing::Test, LockStepStage {
  static constexpr int kFirst = 77, kSecond = 78;

  void ask(int area) { script(concat("BattleFieldSys:Enter(", area, ", ", kArena, ", 1)")); }
  void giveUp() { script("WrapSys.ReqExitFrameAsyncArea()"); }
  void holdAnswers() {
    Game().On(CS_CMD::CS_AREA_CMD_ENTER, [](const standin::GameServer::Request&) {});
  }
  void answer(const standin::GameServer::Request& request) {
    const auto body = make<SCPackageBody>();
    const auto area = body->areaEnterPush = make<SCAreaEnterPush>();
    // The area and its token both repeat the asked id, so an answer to 77 can be told from one to
    // 78.
    area->area_id = area->token = request.package->body->areaEnter->aid;
    area->udp_addr = make<UDPAddr>();
    area->udp_addr->ip = "127.0.0.1";
    area->udp_addr->port = standin::BattleServer::kPort;
    request.Answer(body);
  }
  std::vector<int> asked() {
    std::vector<int> areas;
    for (const auto& request : Game().Requests(CS_CMD::CS_AREA_CMD_ENTER))
      areas.push_back(request.package->body->areaEnter->aid);
    return areas;
  }
  void loseGameServer() {
    Game().CutLinks();
    ASSERT_TRUE(await([] { return link().IsRetry(); }));
  }
  void logInAgain() {
    stage.frame(6.1);
    ASSERT_TRUE(await(&isLoggedIn));
    run(1);
  }
};

TEST_F(GivenUpEntry, ALateAnswerIsNotTakenForThatOfTheNext) {
  logIn();
  enter(kCity);
  holdAnswers();
  ask(kFirst);
  giveUp();
  ask(kSecond);
  ASSERT_TRUE(await([&] { return asked().size() == 2; }));
  const auto requests = Game().Requests(CS_CMD::CS_AREA_CMD_ENTER);
  // The answer for 77 comes while 78 is awaited. Taken for the wrong one it would set AreaId, so 0
  // after half a second shows that it changed nothing.
  answer(requests.front());
  run(0.5);
  EXPECT_EQ(CAccMgr::Instance()->AreaId, 0);
  answer(requests.back());
  EXPECT_TRUE(await([] { return CAccMgr::Instance()->AreaId == kSecond; }));
}

TEST_F(GivenUpEntry, OnlyTheLastIsAskedForAfterANewLogin) {
  logIn();
  enter(kCity);
  loseGameServer();
  // With the link down neither request reaches the server; the list seen after the new login must
  // hold 78 alone.
  ask(kFirst);
  giveUp();
  ask(kSecond);
  logInAgain();
  ASSERT_TRUE(await([&] { return !asked().empty(); }));
  EXPECT_THAT(asked(), testing::ElementsAre(kSecond));
}

TEST_F(GivenUpEntry, IsNotAskedForAgainAfterANewLogin) {
  logIn();
  enter(kCity);
  holdAnswers();
  ask(kFirst);
  ASSERT_TRUE(await([&] { return asked().size() == 1; }));
  giveUp();
  loseGameServer();
  logInAgain();
  // Requests from before the loss still count here, so a single 77 means that nothing more was
  // sent after the login.
  EXPECT_THAT(asked(), testing::ElementsAre(kFirst));
}

}  // namespace
}  // namespace brelm

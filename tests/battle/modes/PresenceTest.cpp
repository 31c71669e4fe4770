/*
 * Plays a logged-in client in the city against a game server run by the test, and checks both
 * directions: what the client tells of walking and riding, and what it makes of answers and of
 * another player's moves. The server records the requests by command; heard and lastWalk settle
 * first, because messages are still under way while frames run. Positions on the wire are in
 * hundredths, so 20.5 is sent as 2050.
 */
#include "actors/presentation/ActorMountComponent.h"
#include "battle/city/CRideNetSys.h"
#include "client/OnlineStage.h"
#include "engine/device/Socket.h"
#include "records/Codec.h"
#include "schema/wire/account.h"
#include "schema/wire/main_city.h"
#include "schema/wire/mounts.h"
#include "schema/wire/shared_items.h"
#include "standin/Wire.h"

namespace {

using namespace brelm;

struct SharedCity : OnlineStage, testing::Test {
  void SetUp() override {
    logIn();
    enter(kCity);
  }

  /// All that was sent so far has been handled, and answered.
  void settle() {
    // The heartbeat goes out behind everything sent before it, so its answer shows that the
    // earlier requests were handled. A failed assertion here ends only this method, not the test
    // that called it.
    bool isAnswered = false;
    CNetSys::SendNetMsg(CS_CMD::CS_PROXY_HEARTBEAT, nullptr, [&](const Ptr<SCPackage>&) { isAnswered = true; });
    ASSERT_TRUE(await([&] { return isAnswered; }));
  }
  /// In small steps, so that the link keeps up.
  void pass(int seconds) {
    for (int i = 0; i < seconds; ++i) run(1), settle();
  }
  // Gives the total so far and not the number since the last call, so tests compare totals.
  size_t heard(CS_CMD command) {
    settle();
    return Game().Requests(command).size();
  }
  // Needs at least one reported walk, as the last entry is taken without a check for an empty
  // list.
  Ptr<CSActivityViewMove> lastWalk() {
    settle();
    return Game().Requests(CS_CMD::CS_LOGIC_CMD_VIEW_MOVE).back().package->body->viewMoveReq;
  }
  static bool rides() { return hero()->mountComponent->IsMounting(); }
};

TEST_F(SharedCity, HearsWhereTheHeroWalksAndWhereHeLeaves) {
  pass(4);
  const size_t atRest = heard(CS_CMD::CS_LOGIC_CMD_VIEW_MOVE);
  EXPECT_EQ(lastWalk()->x, 2400);
  pass(4);
  // Standing still for four seconds adds no report.
  EXPECT_EQ(heard(CS_CMD::CS_LOGIC_CMD_VIEW_MOVE), atRest);

  hero()->SetPosition({20.5f, 1, 22});
  pass(4);
  EXPECT_EQ(lastWalk()->x, 2050);
  EXPECT_GE(lastWalk()->path.count(), 2);

  // In the way out nothing is told, and at last a place beside it.
  script("function MainBuildingSys.GetMainCityTransfertPosID() return 204 end");
  hero()->SetPosition({26, 1, 24});
  pass(4);
  // The x is still that of the last report, so the step to 26 was kept back.
  EXPECT_EQ(lastWalk()->x, 2050);
  EventSys::AddEventNow(EEventType::NeedSendPlayerPosition);
  // The event forces a report, and its z is 3400 instead of the hero's own 2400.
  EXPECT_EQ(lastWalk()->z, 2500 + 900);
}

TEST_F(SharedCity, ShowsTheOthersWalk) {
  script(
      "classes.MapTools.CreatePlayerListByLua({{rid = 1002, name = 'Li', x = 2000, y = 100, z = 2200, card = {id = "
      "102}}})");
  // Looks the actor up on each use, so the test does not hold on to an old one.
  const auto other = [] { return GameActorMgr::Instance()->GetActorByID(1002); };
  ASSERT_TRUE(runUntil([&] { return other() && other()->gameObject(); }));
  const auto isNear = [&](float x, float z) { return Vector3::distance(other()->GetPosition(), {x, 1, z}) < 1.3f; };

  // His client, which says no more than it must.
  const engine::Endpoint place(servers().Address(), standin::StandIn::kGamePort);
  engine::Socket socket(engine::Socket::Kind::Stream, place);
  socket.connect(place);
  const auto tell = [&](CS_CMD command, const Ptr<CSPackageBody>& body) {
    const auto package = make<CSPackage>();
    package->body = body;
    // Counted before sending; otherwise a request recorded at once would already be in the count,
    // and the wait below would fail.
    const size_t before = Game().Requests(command).size();
    // The message holds the command in 4 bytes, the number 1 in 2 bytes and then the encoded
    // package.
    socket.send(standin::frameOf(standin::bytesOf(static_cast<uint32_t>(command), 4) + standin::bytesOf(1, 2) +
                                 encode(*package)));
    ASSERT_TRUE(await([&] { return Game().Requests(command).size() > before; }));
    settle();
  };
  // One body serves all the messages, so the later walks still carry the choice of server beside
  // the move.
  const auto body = make<CSPackageBody>();
  body->proxySelectServerReq = make<CSProxySelectServerReq>();
  body->proxySelectServerReq->token = "li";
  tell(CS_CMD::CS_PROXY_SELECT_SERVER, body);
  const auto walkTo = [&](int x, int z) {
    const auto move = body->viewMoveReq = make<CSActivityViewMove>();
    const auto point = make<ViewPosition>();
    move->x = point->x = x, move->y = point->y = 100, move->z = point->z = z;
    move->path.add(point);
    tell(CS_CMD::CS_LOGIC_CMD_VIEW_MOVE, body);
    pass(3);
  };
  walkTo(2650, 2190);
  // The goal at 26.5, 21.9 lies about 1.03 from the point checked here, within the 1.3 that isNear
  // allows.
  EXPECT_TRUE(isNear(26, 21));

  // Not onto the lawn, where the scripts show nobody.
  script("function MainBuildingMgr.CheckShowActorByAreaType(area) return area == 2 end");
  walkTo(2900, 1200);
  EXPECT_TRUE(isNear(26, 21));
  script(
      "classes.EventSys.AddEventNow(classes.EEventType.MapPlayer_Leave_Enter_Move, 1002, classes.Vector3(2100, 100, "
      "2000))");
  pass(3);
  // An event raised by a script moves him without any message from his client, to a point about 5
  // away from where he stood.
  EXPECT_TRUE(isNear(21, 20));
}

TEST_F(SharedCity, PutsTheHeroOnHisHorseAlsoWhenTheServerSaysSoLate) {
  Game().On(CS_CMD::CS_LOGIC_CMD_MOUNT_CLIENT_INFO_PULL, [](const auto& request) {
    const auto body = make<SCPackageBody>();
    const auto mounts = body->mountClientInfoRsp = make<SCMountClientInfoRsp>();
    mounts->all.add(make<Mount>());
    mounts->all[0]->id = mounts->all[0]->seq = mounts->city_mount = 301;
    mounts->ridden = true;
    request.Answer(body);
  });
  // He has to be on foot first, or the ride at the end would prove nothing.
  ASSERT_FALSE(rides());
  CRideNetSys::Instance()->SendGetRideInfoReq();
  settle();
  EXPECT_TRUE(runUntil(&rides, 4));
}

TEST_F(SharedCity, RemembersTheRideThatTheServerHasConfirmed) {
  // A reference, so that each check below reads the current value.
  const int& ridden = CRideNetSys::Instance()->m_curRideMountID;
  pass(3);
  EXPECT_EQ(CRideNetSys::Instance()->m_curCanRideID(), 301);
  script("WrapSys.RideOnMount()");
  ASSERT_TRUE(runUntil(&rides));
  settle();
  EXPECT_EQ(ridden, 301);

  enter(kYard);
  enter(kCity);
  EXPECT_TRUE(runUntil(&rides));
  // He mounts again by himself after the change of map, without a second request.
  EXPECT_EQ(heard(CS_CMD::CS_LOGIC_CMD_MOUNT_RIDE), 1u);
  // Off and on again before the server has answered: his last wish is the last that it hears.
  for (const bool isRide : {false, true}) CRideNetSys::Instance()->SendRideEventToServer(301, isRide);
  // One request more than before, though two wishes were given.
  EXPECT_EQ(heard(CS_CMD::CS_LOGIC_CMD_MOUNT_RIDE), 2u);
  EXPECT_EQ(ridden, 301);
  script("WrapSys.RideOffMount()");
  ASSERT_TRUE(runUntil([] { return !rides(); }));
  settle();
  EXPECT_EQ(ridden, 0);

  Game().On(CS_CMD::CS_LOGIC_CMD_MOUNT_RIDE, [](const auto& request) { request.Answer(nullptr, /*error=*/1); });
  CRideNetSys::Instance()->SendRideEventToServer(301, true);
  Game().On(CS_CMD::CS_LOGIC_CMD_MOUNT_CLIENT_INFO_PULL, [](const auto& request) {
    const auto body = make<SCPackageBody>();
    const auto mounts = body->mountClientInfoRsp = make<SCMountClientInfoRsp>();
    mounts->all.add(make<Mount>());
    mounts->all[0]->id = 301;
    mounts->ridden = true;
    request.Answer(body, /*error=*/1);
  });
  CRideNetSys::Instance()->SendGetRideInfoReq();
  settle();
  // Both answers carry an error, so neither the ride nor the mount named in the second body may be
  // taken over.
  EXPECT_EQ(ridden, 0);
}

}  // namespace

/*
 * Drives the whole client, from its scripts down to the TCP link, against a game server in the
 * same process, and checks logins, heartbeats, lost links and logouts. A test sets how the server
 * treats a command, sends requests through the client and compares what the server recorded with
 * the error codes gathered in answers. Requests, links and answers pile up over a test, so the
 * expected counts include what the login itself caused. Waiting goes through client.await, while
 * client.stage.frame and client.run let game time pass.
 */
#include "client/OnlineStage.h"
#include "core/time/TimerSys.h"
#include "net/NetToken.h"
#include "net/NetUIMgr.h"
#include "schema/wire/account.h"
#include "schema/wire/roles.h"
#include "sdk/AuthSys.h"
#include "sdk/SDKManager.h"
#include "sdk/account/CAccMgr.h"
#include "standin/AccountService.h"

namespace brelm {
namespace {

using testing::ElementsAre, testing::HasSubstr, testing::IsEmpty;
using Request = standin::GameServer::Request;

constexpr CS_CMD kCards = CS_CMD::CS_LOGIC_CMD_CARD_INFO, kSystems = CS_CMD::CS_LOGIC_CMD_OPEN_SYSTEM_INFO;
constexpr CS_CMD kSelect = CS_CMD::CS_PROXY_SELECT_SERVER, kAccount = CS_CMD::CS_LOGIC_CMD_GET_ACC;
// Becomes the last argument of SendNetMsg. A Kept request outlives the loss of its link and goes
// out again on the next one, an Abandoned one is given up.
enum class Fate { Kept, Abandoned };

struct LogicLink : testing::Test {
  /// Logged in and away from the login screen, where no link comes back by itself.
  void play() {
    client.logIn();
    client.script("Account.PlayAlone()");
    client.enter();
  }
  // The same note serves as both callbacks, so answers receives the 0 of a success and the code of
  // a failure alike, in the order in which they are reported.
  void send(CS_CMD cmd, Fate fate = Fate::Kept) {
    const auto note = [this](const Ptr<SCPackage>& msg) { answers.push_back(msg->head->errno_); };
    CNetSys::SendNetMsg(cmd, nullptr, note, note, fate == Fate::Abandoned);
  }
  // The count is the total so far, not the number still to come: after play() the login's own
  // selection is the first, so the first reconnect is awaited with arrived(kSelect, 2).
  std::vector<Request> arrived(CS_CMD cmd, size_t count) {
    EXPECT_TRUE(client.await([&] { return server.Requests(cmd).size() >= count; })) << nameOf(cmd);
    return server.Requests(cmd);
  }
  bool answered(size_t count) {
    return client.await([&] { return answers.size() >= count; });
  }
  bool isOpen(const std::string& window) {
    return client.script(concat("return UIManager:IsUIOpen '", window, "'")).boolean();
  }
  // Undoes On(cmd, nullptr), under which requests are recorded but get no answer. It holds for
  // later requests only: one that was already taken in is answered only if the client sends it
  // again.
  void answerAgain(CS_CMD cmd) {
    server.On(cmd, [this](const Request& request) { server.AnswerAsUsual(request); });
  }
  // Returns once the client has noticed the loss, so that whatever a test sends next falls into
  // the reconnect and not onto the dying link.
  void loseTheLink() {
    server.CutLinks();
    ASSERT_TRUE(client.await([] { return OnlineStage::link().IsRetry(); }));
  }

  // Must stay declared before server, which is bound to the game server this object owns.
  OnlineStage client;
  standin::GameServer& server = client.Game();
  std::vector<int> answers;
};

TEST_F(LogicLink, TheLoginBringsTheAccountAndTheServersHeartbeatIsAnswered) {
  ASSERT_TRUE(client.start());
  // Has to be in place before the login, because the selection request that is examined below goes
  // out during it.
  client.script("RebackSys = {__InvokeInit = {key = 3, GetHuiliuKey = function(self) return self.key end}}");
  client.logIn("secret");
  EXPECT_EQ(CAccMgr::Instance()->Name, "Wanderer 1");
  const auto& asked = *arrived(kSelect, 1)[0].package->body->proxySelectServerReq;
  EXPECT_EQ(std::tuple(asked.zid, asked.token.str(), asked.connect_info->is_reconnect), std::tuple(1, "secret", false));
  EXPECT_THAT(asked.connect_info->user_agent.str(), testing::EndsWith("||||||||||1")) << "a returning player";
  server.Links().back()->Send(CS_CMD::CS_SYSTEM_CMD_HEARTBEAT_REQ, 0);
  EXPECT_EQ(arrived(CS_CMD::CS_SYSTEM_CMD_HEARTBEAT_RESP, 1)[0].bytes, "");

  // Readiness needs the answers to both commands. It is still false after the cards alone and
  // after the cards twice, so a repeated answer does not stand in for the missing one.
  for (const CS_CMD cmd : {kCards, kCards, kSystems}) {
    EXPECT_FALSE(TCPNetMgr::CheckMainCityNetReady());
    send(cmd);
    ASSERT_TRUE(answered(answers.size() + 1));
  }
  EXPECT_TRUE(TCPNetMgr::CheckMainCityNetReady());
}

TEST_F(LogicLink, TheHeartbeatGoesOutEveryTenSecondsAndWhenTheClockWentBack) {
  // Unanswered, so that the server's time does not move the clock.
  server.On(CS_CMD::CS_PROXY_HEARTBEAT, nullptr);
  client.logIn();
  TimerSys& timers = *TimerSys::Instance();
  const auto sentAfter = [&](double seconds) {
    client.stage.frame(seconds);
    // What went out before this request has arrived when it is answered.
    send(kCards);
    answered(answers.size() + 1);
    return server.Requests(CS_CMD::CS_PROXY_HEARTBEAT).size();
  };
  // The jump of a minute makes a heartbeat due, which before already counts, so the ten seconds
  // run from here: 9.5 s is too early, 9.5 + 0.6 = 10.1 s sends one, and one second more adds
  // none. The braces evaluate their elements from left to right, which these sums rely on.
  timers.UpdateCurrentDataTime(timers.GetCurrentDateMTimes() + 60000);
  const size_t before = sentAfter(0);
  EXPECT_THAT((std::vector{sentAfter(9.5), sentAfter(0.6), sentAfter(1)}), ElementsAre(before, before + 1, before + 1));
  // With the clock a minute back, waiting for the old due time would mean silence for over a
  // minute, so one heartbeat has to go out at once.
  timers.UpdateCurrentDataTime(timers.GetCurrentDateMTimes() - 60000);
  EXPECT_EQ(sentAfter(0), before + 2);
  // After the reset no heartbeat is due any more, not even after twice the interval.
  timers.Reset();
  EXPECT_EQ(sentAfter(20), before + 2);
}

// No request goes before the push, so the account has to change by the server's message alone.
TEST_F(LogicLink, TheAccountFollowsTheServersPushes) {
  client.logIn();
  const auto body = make<SCPackageBody>();
  body->roleFightPush = make<SCRoleFightPush>();
  body->roleFightPush->fight = 77;
  server.Links().back()->Send(CS_CMD::SC_LOGIC_CMD_ROLE_FIGHT_PUSH, 0, body);
  EXPECT_TRUE(client.await([] { return CAccMgr::Instance()->PlayerFight == 77; }));
}

TEST_F(LogicLink, ARefusalEndsInItsEventAndWithoutALink) {
  server.On(kSelect, [](const Request& request) { request.Answer(nullptr, static_cast<int>(CS_ERRNO::ERRNO_BAN)); });
  client.beginLogin();
  int told = 0;
  EventSys::AddHandler(EEventType::PlayerLoginToSvrFail, [&](const Ptr<Object>& why, const Ptr<Object>&) {
    told = static_cast<int>(unbox<LoginErrorType>(why));
  });
  // The value stays 0 until the handler has run, so any error other than 0 ends the wait.
  ASSERT_TRUE(client.await([&] { return told; }));
  EXPECT_EQ(told, 8);
  EXPECT_FALSE(CNetSys::CheckConnected());
}

TEST_F(LogicLink, ALoginThatWasCutOffDoesNotEndTheNextOnesLink) {
  ASSERT_TRUE(client.start());
  // At the account service, or the loss would take the token and the requests with it.
  client.script("AuthSys:Login('Guan Yu')");
  // The script yields nil until the zones are there, and then a plain 1 in place of the table.
  ASSERT_TRUE(client.await([&] { return !client.script("return AuthSys.zones and 1").isNone(); }));
  ASSERT_TRUE(AuthSys::Instance()->IsLogin());
  // Leaves the first selection without an answer, so the cut hits a login that is still under way.
  server.On(kSelect, nullptr);
  EventSys::AddEventNow(EEventType::PlayerLoginToSvr, box(1));
  arrived(kSelect, 1);
  server.CutLinks();
  ASSERT_TRUE(client.await([] { return !CNetSys::CheckConnected(); }));

  answerAgain(kSelect);
  EventSys::AddEventNow(EEventType::PlayerLoginToSvr, box(1));
  ASSERT_TRUE(client.await(&OnlineStage::isLoggedIn));
  // Lets 8.2 seconds pass after the second login. Whatever the first login left waiting may run
  // out in that time, but must not take the new link down.
  for (const double seconds : {4.0, 4.1, 0.1}) client.stage.frame(seconds);
  EXPECT_TRUE(OnlineStage::isLoggedIn());
}

TEST_F(LogicLink, AfterALogoutTheNextPlayerGetsInAndNothingConnectsBefore) {
  play();
  int logins = 0;
  EventSys::AddHandler(EEventType::PlayerLoginToSvrSuc, [&](const Ptr<Object>&, const Ptr<Object>&) { ++logins; });
  // Opens both windows on purpose, to see the logout close them.
  client.link().ShowManualReConnect();
  NetUIMgr::ShowLoading(true, NetLoadingType::TCP, 8);
  SDKManager::SDKLogout();
  client.run(0.2);
  EXPECT_FALSE(isOpen("NetPopupsCtrl") || isOpen("NetLoadingUICtrl")) << "they would cover the login";
  const size_t links = server.Links().size();
  // Both kinds are sent without a player. Neither may open a link during the next 20 seconds, nor
  // be kept and delivered once the next player is in.
  for (const Fate fate : {Fate::Abandoned, Fate::Kept}) send(CS_CMD::CS_LOGIC_CMD_VIEW_MOVE, fate);
  client.run(20);
  EXPECT_EQ(server.Links().size(), links);

  client.logIn("another");
  EXPECT_TRUE(client.await([&] { return logins == 1; }));
  EXPECT_THAT(server.Requests(CS_CMD::CS_LOGIC_CMD_VIEW_MOVE), IsEmpty()) << "it was the former player's";
}

TEST_F(LogicLink, AnAnswerThatComesAfterALogoutDoesNotLogTheNextPlayerInAsTheFormer) {
  ASSERT_TRUE(client.start());
  int logins = 0;
  EventSys::AddHandler(EEventType::PlayerLoginSuc, [&](const Ptr<Object>&, const Ptr<Object>&) { ++logins; });
  client.script("AuthSys:Login('Anna')");
  SDKManager::SDKLogout();
  // No frame runs during this sleep, so Anna's answer can come in but is handled only by the run
  // that follows, when the logout has already happened.
  std::this_thread::sleep_for(std::chrono::milliseconds(300));
  client.run(0.2);
  EXPECT_EQ(logins, 0);
  client.script("AuthSys:Login('Bert')");
  ASSERT_TRUE(client.await([&] { return logins == 1; }));
  EXPECT_EQ(standin::nameInToken(CNetSys::Instance()->m_token()->m_strToken), "Bert");
}

TEST_F(LogicLink, ZonesThatAreNoListFailTheLogin) {
  ASSERT_TRUE(client.start());
  // The result claims success, but msg is an object where a list of zones belongs.
  client.servers().Web().Put("/login_get_dir", R"({"result": "0", "msg": {"zid": 1}})");
  std::optional<LoginErrorType> told;
  EventSys::AddHandler(EEventType::PlayerLoginFail,
                       [&](const Ptr<Object>& why, const Ptr<Object>&) { told = unbox<LoginErrorType>(why); });
  client.script("AuthSys:Login('Guan Yu')");
  ASSERT_TRUE(client.await([&] { return told.has_value(); }));
  EXPECT_EQ(told, LoginErrorType::GET_DIR_FAIL);
  TestStage::takeErrors();
}

// The cards are kept and unanswered, the quit is abandoned and the systems are requested during
// the reconnect. After the second attempt the server must have seen the cards twice with the same
// bytes, the systems once and the quit once.
TEST_F(LogicLink, ALostLinkComesBackAndNoRequestIsLostOrSentTwice) {
  play();
  server.On(kCards, nullptr);
  server.On(CS_CMD::CS_AREA_CMD_QUIT, nullptr);
  send(kCards);
  send(CS_CMD::CS_AREA_CMD_QUIT, Fate::Abandoned);
  // The quit was sent behind the cards, so its arrival shows that the cards have arrived as well
  // and will not be answered on this link.
  arrived(CS_CMD::CS_AREA_CMD_QUIT, 1);
  answerAgain(kCards);
  // The first attempt hangs in its selection, which must not go out again behind the second one's login.
  server.On(kSelect, nullptr);
  loseTheLink();
  send(kSystems);
  arrived(kSelect, 2);
  answerAgain(kSelect);
  // Lets the hanging attempt run out, so that the second one starts. This makes three selections:
  // the login's, the one that hung and the one that succeeds.
  client.stage.frame(6.1);

  ASSERT_TRUE(answered(2));
  // Gives a doubled answer or request the time to show itself before the counts are compared.
  client.run(0.2);
  EXPECT_THAT(answers, ElementsAre(0, 0));
  const auto cards = server.Requests(kCards), selections = server.Requests(kSelect);
  ASSERT_EQ(cards.size(), 2u);
  EXPECT_EQ(cards[0].bytes, cards[1].bytes);
  ASSERT_EQ(selections.size(), 3u);
  EXPECT_TRUE(selections[2].package->body->proxySelectServerReq->connect_info->is_reconnect);
  EXPECT_EQ(server.Requests(kSystems).size(), 1u);
  EXPECT_EQ(server.Requests(CS_CMD::CS_AREA_CMD_QUIT).size(), 1u);
  EXPECT_FALSE(client.link().IsRetry());
}

// After 1.1 + 7.0 = 8.1 seconds without an answer an abandoned request fails with 19 and the link
// stays, while a kept one makes the client build a second link and send it again.
TEST_F(LogicLink, SilenceFailsWhatMayBeAbandonedAndRebuildsTheLinkForTheRest) {
  play();
  server.On(kCards, nullptr);
  server.On(kSystems,
            [](const Request& request) { request.Answer(nullptr, static_cast<int>(CS_ERRNO::COMMON_CLIENT_TIMEOUT)); });
  send(kSystems);
  ASSERT_TRUE(answered(1));
  answerAgain(kSystems);
  send(kCards, Fate::Abandoned);
  for (const double seconds : {1.1, 7.0}) client.stage.frame(seconds);
  EXPECT_THAT(answers, ElementsAre(6, 19));
  EXPECT_EQ(server.Links().size(), 1u);

  send(kCards);
  arrived(kCards, 2);
  answerAgain(kCards);
  for (const double seconds : {1.1, 7.0}) client.stage.frame(seconds);
  // Three requests give four answers: the systems request reported 6, the code the server gave,
  // yet went out again on the new link, where it is answered with 0 like the cards.
  ASSERT_TRUE(answered(4));
  EXPECT_THAT(answers, ElementsAre(6, 19, 0, 0));
  EXPECT_EQ(server.Links().size(), 2u);
}

TEST_F(LogicLink, ThreeAttemptsAreMadeBeforeThePlayerIsAskedAndNoneAfterAKickOff) {
  play();
  for (const CS_CMD cmd : {kSelect, kCards}) server.On(cmd, nullptr);
  send(kCards);
  loseTheLink();
  for (size_t attempt = 1; attempt <= 3; ++attempt) {
    // The login made the first selection, so attempt 1 is the second one the server sees and
    // attempt 3 the fourth.
    arrived(kSelect, 1 + attempt);
    // Whatever becomes of the device's clock.
    Clock::setUtcTicks(Clock::utcTicks() - 3600 * Clock::kTicksPerSecond);
    client.stage.frame(6.1);
  }
  client.run(0.2);
  // Neither what still waits for its answer nor what is new covers the question with attempts.
  send(kSystems);
  // Passes 17.3 seconds, long enough for the silence over both requests to cause a new attempt if
  // the open question did not hold it back. The four links are the login's and those of the three
  // attempts.
  for (const double seconds : {1.1, 8.1, 8.1}) client.stage.frame(seconds);
  EXPECT_TRUE(isOpen("NetPopupsCtrl"));
  EXPECT_FALSE(isOpen("NetLoadingUICtrl") || client.link().IsRetry());
  EXPECT_EQ(server.Links().size(), 4u);

  answerAgain(kSelect);
  client.link().HandleReConnectClick();
  ASSERT_TRUE(client.await(&OnlineStage::isLoggedIn));
  // Sent ahead of the cut on the same link, so the client learns of the kick-off before it sees
  // the loss and does not take it for one to repair.
  server.Links().back()->Send(CS_CMD::SC_ROUTER_ROLE_KICKOFF, 0);
  server.CutLinks();
  ASSERT_TRUE(client.await([] { return CAccMgr::Instance()->m_isKickedOff; }));
  send(kCards);
  client.stage.frame(20);
  EXPECT_FALSE(client.link().IsRetry());
  EXPECT_EQ(server.Links().size(), 5u);
}

TEST_F(LogicLink, AScriptGetsItsAnswerAndItsErrorLeavesNoRequestWaiting) {
  client.logIn();
  // The handler stores the name before it fails, which lets the test see both the answer and the
  // error.
  client.script(R"(
    local account = classes.CS_CMD.CS_LOGIC_CMD_GET_ACC
    LuaNetWork.Register(account, function(reply) heard = reply.body.accInfoRsp.name; error('careless') end)
    classes.CNetSys.SendLuaNetMsg(account, 77, false, ''))");
  ASSERT_TRUE(client.await([&] { return !client.script("return heard").isNone(); }));
  EXPECT_EQ(client.script("return heard").text(), "Wanderer 1");
  // The login asked for the account too, so the script's request is the second, at index 1.
  EXPECT_EQ(arrived(kAccount, 2)[1].seq, 77);
  EXPECT_THAT(TestStage::takeErrors(), ElementsAre(HasSubstr("careless")));
  // Had the handler's error kept the request from being taken off the list, the link would still
  // count as blocked.
  EXPECT_TRUE(client.await([] { return OnlineStage::link().BlockState() == TCPNetMgr::EBLOCKSTATE::normal; }));
}

}  // namespace

}  // namespace brelm

/*
 * Takes the client through login, account binding, payment, notices and text masking, from C++ and
 * from Lua, against web and game servers that belong to the stage. A test first puts the reply it
 * wants on the server, then makes the call, lets await() run the client until the callback has
 * come, and last looks at the requests the server received. Edition files and table rows are
 * written before the client starts, and handlers are in place before the step that fires them.
 */
#include <gmock/gmock.h>

#include "client/OnlineStage.h"
#include "engine/device/ScriptedPlatform.h"
#include "lua/CLuaSys.h"
#include "schema/wire/shops.h"
#include "sdk/AuthSys.h"
#include "sdk/SDKManager.h"
#include "sdk/account/BrSDKEncrypte.h"
#include "sdk/account/BrSDKMgr.h"
#include "sdk/channels/QVSDKMgr.h"
#include "sdk/text/DirtyMgr.h"
#include "update/Version.h"

namespace brelm {
namespace {

using testing::Contains;
using testing::HasSubstr;
using testing::Not;

struct ServicesTest : testing::Test {
  standin::WebServer& web() { return client.servers().Web(); }
  static Value run(const std::string& chunk) { return CLuaSys::Instance()->DoString(chunk); }
  // The type decides which channel the client gets, so this runs before the client starts. It is
  // pasted into the JSON without escaping and must hold no quotes or backslashes.
  void beEdition(const std::string& type) {
    FileStore::write(client.package + "/GameData.cf",
                     BrSDKEncrypte::Encrypte(R"({"BrSDK": [{"type": ")" + type +
                                             R"(", "PackageName": "app", "PayChannelID": "1"}]})"));
  }
  BrelmTokenData logIn() {
    // Stays empty until the callback runs, which lets await() tell a login that failed from one
    // that has not answered yet.
    std::optional<BrelmTokenData> result;
    BrSDKMgr::Instance()->Login([&](const BrelmTokenData& data) { result = data; }, nullptr,
                                {{eLoginInfo::Login_Type, "debug"}}, "Guan Yu");
    EXPECT_TRUE(client.await([&] { return result.has_value(); }));
    return result.value_or(BrelmTokenData());
  }

  OnlineStage client;
};

TEST_F(ServicesTest, TellsHowALoginEndedAndLogsNoToken) {
  ASSERT_TRUE(client.start());
  EXPECT_FALSE(logIn().m_strBrelmToken.empty());
  EXPECT_EQ(web().Requests("/login").at(0).query,
            "openid=1&appid=Guan%20Yu&channel=1&param=%7B%22os%22%3A%22Guan%20Yu%22%7D&ver=2.4.3&isDebug=False&channel_"
            "label=debug");

  // A refusal drops the token that came with it. A body cut short or empty still leaves the code
  // at Result_Success, so there the empty token is what tells that nobody was logged in.
  const std::pair<const char*, eResultInfo> replies[] = {
      {R"({"result": "banned", "br_token": "secret"})", eResultInfo::Result_SDK_Server_Fail},
      {R"({"br_token": "secret")", eResultInfo::Result_Success},
      {"", eResultInfo::Result_Success}};
  for (const auto& [reply, code] : replies) {
    web().Put("/login", reply);
    const BrelmTokenData data = logIn();
    EXPECT_EQ(data.m_eErrorCode, code) << reply;
    EXPECT_EQ(data.m_strBrelmToken, "");
  }
  // The word stands in the refused reply and in the broken one, so neither may reach the log with
  // its body.
  for (const Log::Line& line : TestStage::takeLog()) EXPECT_THAT(line.text, Not(HasSubstr("secret")));
}

TEST_F(ServicesTest, ALoginThatCannotBeginFailsAtOnce) {
  ASSERT_TRUE(client.start());
  List<eResultInfo> results;
  // The debug way works in logIn() and fails here because the last argument, the name, is empty.
  // There is no await: all three callbacks must have run by the time Login returns.
  for (const LoginData& way : {LoginData(), {{eLoginInfo::Login_Type, "debug"}}, {{eLoginInfo::Login_Type, "google"}}})
    BrSDKMgr::Instance()->Login([&](const BrelmTokenData& data) { results.add(data.m_eErrorCode); }, nullptr, way, "");
  EXPECT_THAT(results, testing::AllOf(testing::SizeIs(3), testing::Each(eResultInfo::Result_Login_SDK_Fail)));
  TestStage::takeLog();
}

TEST_F(ServicesTest, TheFirstWayIntoAZoneIsNeverTooEarlyButTheSecondMayBe) {
  ASSERT_TRUE(client.start());
  int ways = 0;
  EventSys::AddHandler(EEventType::PlayerLoginToSvr, [&](const Ptr<Object>&, const Ptr<Object>&) { ++ways; });
  // Returns the running total, not the ways of this one login, so an unchanged number means that
  // the last way was refused.
  const auto waysAfterLogin = [&] {
    run("AuthSys:Login('Guan Yu')");
    EXPECT_TRUE(client.await([] { return AuthSys::Instance()->IsLogin(); }));
    AuthSys::Instance()->LoginToServer();
    client.frame();
    SDKManager::SDKLogout();
    return ways;
  };
  // The clock must still be below 3 seconds here. Otherwise a limit counted from time zero would
  // let the first way pass too, and the test would not notice. The second way comes right after a
  // logout and is still refused, so logging out does not reset the limit.
  ASSERT_LT(Clock::realTime(), 3);
  EXPECT_EQ(waysAfterLogin(), 1);
  EXPECT_EQ(waysAfterLogin(), 1);
  client.run(3);
  EXPECT_EQ(waysAfterLogin(), 2);
}

TEST_F(ServicesTest, ABindingOrPaymentThatFailsIsNoSuccess) {
  ASSERT_TRUE(client.start());
  const std::string token = logIn().m_strBrelmToken;
  const Ptr<BrSDKMgr> account = BrSDKMgr::Instance();
  List<eResultInfo> results;
  const auto note = [&](const BrSDKResult& result) { results.add(result.m_eErrorCode); };
  const auto answered = [&](int count) { return client.await([&] { return results.count() == count; }); };

  web().Put("/bind", "<html>");
  account->SetAccountBinding(true, {{eLoginInfo::Login_Type, "google"}}, note);
  // Plays the channel's answer to the binding; the request to /bind, with the token of the earlier
  // login, follows from it. As the reply is no JSON, the binding fails and the login type stays
  // what it was.
  NativeBridge::sendMessage("BrelmSDKRoot", "LoginCallBack", "1;me;other app;theirs");
  ASSERT_TRUE(answered(1));
  EXPECT_EQ(web().Requests("/bind").at(0).Parameter("br_token"), token);
  EXPECT_EQ(account->GetPlatformSDKLoginType(), "Guan Yu");

  account->Pay("gold", note, "", "");
  ASSERT_TRUE(answered(2));
  EXPECT_EQ(web().Requests("/pay_order").at(0).query, "appid=1&channel=1&ver=2&product_id=gold");
  web().Put("/pay/verify", R"({"result": "product_id error"})");
  // The same callback hears of one payment twice: success once the order is made, then failure
  // when the receipt is refused. The refusal must be on the server before this call sends the
  // receipt there.
  account->PayCallBack("1;1;receipt;gold;");
  ASSERT_TRUE(answered(3));
  EXPECT_EQ(results, (List<eResultInfo>{eResultInfo::Result_SDK_Server_Fail, eResultInfo::Result_Success,
                                        eResultInfo::Result_Pay_Server_Fail}));
  TestStage::takeLog();
}

TEST_F(ServicesTest, AnEditionWithoutAChannelFailsTheLoginAndStillLogsOut) {
  beEdition("plix");
  ASSERT_TRUE(client.start());
  std::optional<LoginErrorType> failure;
  EventSys::AddHandler(EEventType::DT_LoginFail,
                       [&](const Ptr<Object>& error, const Ptr<Object>&) { failure = unbox<LoginErrorType>(error); });
  // The flag is set by hand, as if the player had entered a zone after all. Finding it gone shows
  // that logging out clears the script's state even though no login succeeded.
  run("AuthSys:Login('me'); AuthSys.isInZone = true; classes.SDKManager.SDKLogout()");
  EXPECT_EQ(failure, LoginErrorType::BrSDK_LOGIN_FAIL);
  EXPECT_TRUE(run("return AuthSys.isInZone").isNone());
  TestStage::takeLog();
}

TEST_F(ServicesTest, PaysThroughTheChannelToTheFen) {
  beEdition("qv");
  // Channel 1 is the PayChannelID that beEdition() writes. Money 1 leads to price level 1, whose
  // 0.99 is charged, so the order below ends in gold-0-99*1 after the server's pay_index 5.
  client.addRows("ResPayList", "- {ID: {id: 7, channel: 1}, money: 1, product_id: gold}");
  client.addRows("ResPayLevelExchangeList", "- {ID: 1, KeyPriceLevel: 1, CNY: 0.99}");
  client.Game().On(CS_CMD::CS_LOGIC_CMD_RECHARGE_CAN_BUY, [](const standin::GameServer::Request& request) {
    const auto body = make<SCPackageBody>();
    body->rechargeCanBuy = make<SCRechargeCanBuy>();
    body->rechargeCanBuy->pay_index = 5;
    request.Answer(body);
  });
  client.logIn();
  // Set after the login, so its record begins with the payment. The class app.MainActivity starts
  // with the package name from the edition file.
  const auto android = make<ScriptedPlatform>();
  android->answer("app.MainActivity.pay", {});
  NativeBridge::setPlatform(android);

  run("classes.SDKManager.Pay(7, 'Gold', 'A pile', false, function(paid) Paid = paid end)");
  ASSERT_TRUE(client.await([] { return run("return Paid") == Value(false); })) << "the channel has not woken yet";
  QVSDKMgr::SetInitSucess(true);
  // Paid is still false from the first try, so the wait is for the call to the phone instead.
  // Later the value turns true and then false again, which lets each wait see a fresh answer
  // without a reset.
  run("classes.SDKManager.Pay(7, 'Gold', 'A pile', false, function(paid) Paid = paid end)");
  ASSERT_TRUE(client.await([&] { return !android->calls().empty(); }));
  EXPECT_THAT(android->calls(), Contains(HasSubstr("-5-gold-0-99*1")));
  NativeBridge::sendMessage("_GameRoot", "SdkPayCallback", "10");
  EXPECT_TRUE(client.await([] { return run("return Paid") == Value(true); }));

  client.Game().On(CS_CMD::CS_LOGIC_CMD_RECHARGE_CAN_BUY, [](const auto& request) { request.Answer(); });
  run("classes.SDKManager.Pay(7, 'Gold', 'A pile', false, function(paid) Paid = paid end)");
  EXPECT_TRUE(client.await([] { return run("return Paid") == Value(false); })) << "no word of it is no leave to buy";
  TestStage::takeLog();
}

TEST_F(ServicesTest, AnswersTheScripts) {
  ASSERT_TRUE(client.start());
  web().Put(
      "/notice/gameNotice/1.json",
      R"([{"id": 3, "rank": 1, "title": "Hello", "timeBegin": 0, "timeEnd": 0, "type": 1, "state": 1, "context": "", "ispop": 0}])");
  // Masked is checked on the next line, so without a text service FixTxt must call back at once.
  // The notices come from the web server and have to be awaited.
  run(R"(
    local sdk, voice = classes.SDKManager, classes.VoiceSys.Instance
    assert(sdk.GetChannelFromPlatform() == nil and sdk.GetPkgChannel() == '0' and sdk.GetRealNameData() == 1)
    assert(sdk.isDownloadFinished() and sdk.GetNetWorkStatus() == 2 and not sdk.GetPrivateIsOpen(1))
    assert(classes.Version.Instance:CheckIsBRELMDebug() and classes.Version.GetOSName() == 'android')
    assert(#voice:GetRoomMembers('hall') == 0 and not voice:IsSpeaking())
    classes.SensitiveSys.FixTxt('外挂 cheaters', true, function(text) Masked = text end, nil)
    assert(Masked == '** ********', Masked)
    sdk.GetNotices(function(notices) Notice = notices[1].id .. notices[1].title end))");
  EXPECT_TRUE(client.await([] { return run("return Notice") == Value("3Hello"); }));
}

TEST_F(ServicesTest, ScriptsLogInAndMakeZoneListsOfTheirOwn) {
  ASSERT_TRUE(client.start());
  // The zones go in from 12 down to 1, so a sortedIndex of 12 for zone 12 proves the sorting.
  // Twelve zones fill two categories, and the last zone belongs to the second.
  run(R"(
    local items = {}
    for zid = 12, 1, -1 do
      local item = classes.ServerItem()
      item.zid, item.name, item.corner = zid, 'Zone ' .. zid, classes.EServerNodeTag.Hot
      items[#items + 1] = item
    end
    local zones = classes.ServerListData({}, 7)
    zones:SetServersList(items)
    local last = zones:GetServerDataByZid(12)
    assert(zones.last == 7 and #zones.categoryServerList == 2 and classes.ServerListData().last == 0)
    assert(last.sortedIndex == 12 and last.parentId == 2 and last.tag == 1)
    assert(classes.ServerData(3, '["Wei"]').name == 'Wei')
    assert(classes.CServerConfigNode(true, 'own', 'own.example', '10.0.0.1', 8000).port == 8000)

    classes.SDKManager.SDKLogin(function(data) Login = data end, nil, {Login_Type = 'debug'}, 'Cao'))");
  ASSERT_TRUE(client.await([] { return run("return Login ~= nil") == Value(true); }));
  EXPECT_EQ(run("return Login.m_eErrorCode == 0 and #Login.m_strBrelmToken > 0"), Value(true));
}

TEST_F(ServicesTest, MasksWhatTheTextServiceHasLeft) {
  ASSERT_TRUE(client.start());
  web().Put(
      "/words",
      R"({"err_code_": 0, "text_result_list_": [{"check_ret_": 1, "punish_type_": 2, "result_text_": "# 外挂"}]})");
  std::string taken;
  // The service's answer replaces the text, which brings in the #, and the local words are then
  // masked in that answer, which turns 外挂 into two stars. The 9 and the 2 come back as app_id_ and
  // version_ in the request.
  DirtyMgr::FixTxt("x 外挂", true, [&](const std::string& text) { taken = text; }, nullptr,
                   {"http://standin:8080/words", "key", 9, 2});
  EXPECT_TRUE(client.await([&] { return taken == "# **"; }));
  EXPECT_THAT(web().Requests("/words").at(0).body,
              testing::StartsWith(R"({"busi_head_":{"version_":2,"app_id_":9,"authorization_":")"));
}

}  // namespace

}  // namespace brelm

/*
 * Tests the smaller parts around the link one by one: the state machine, the debug log, address
 * and port lookup, the dump of sent messages, web requests and the script a server may send at
 * login. The first four need only a TestStage, the last two a whole OnlineStage with its servers.
 */
#include <filesystem>

#include "client/OnlineStage.h"
#include "core/settings/ClientConfig.h"
#include "engine/data/Json.h"
#include "net/LinkStage.h"
#include "net/TransferState.h"
#include "net/WWWRequest.h"
#include "net/frames/EasyNetPack.h"
#include "net/sockets/NetHelper.h"
#include "net/sockets/NetListener.h"
#include "schema/wire/account.h"
#include "schema/wire/battle.h"
#include "schema/wire/envelope.h"
#include "sdk/ClientLoginData.h"
#include "sdk/ServersListMgr.h"

namespace brelm {
namespace {

using testing::ElementsAre, testing::HasSubstr;

// The first go moves 0 to 1, and the next that its guard fed is handled only then, moving 1 to 2.
// Handled inside the guard, it would have met state 0 and gone to 3 by the general rule. The
// second go fails in its guard, so 7 is never reached, but the next fed before the exception still
// moves 2 to 3.
TEST(TransferStates, WhatAGuardFeedsIsHandledAfterItEvenWhenItFails) {
  TestStage stage;
  const auto go = make<TransferStateInput>(), next = make<TransferStateInput>();
  TransferState<int> machine(0);
  machine.AddTransfer(0, go, 1, [&](int, const TransferStateInput&, int) { return machine.InputData(next), true; });
  machine.AddTransfer(1, next, 2);
  machine.AddTransfer(2, go, 7, [&](int, const TransferStateInput&, int) -> bool {
    machine.InputData(next);
    throw InvalidOperation("careless");
  });
  // Applies where a state has no rule of its own for the input: state 1 still goes to 2.
  machine.AddTransferAll(next, 3);
  machine.InputData(go);
  EXPECT_EQ(machine.State(), 2);
  EXPECT_THROW(machine.InputData(go), InvalidOperation);
  EXPECT_EQ(machine.State(), 3);
}

TEST(NetHelpers, TheDebuggerShowsBodiesButNoToken) {
  TestStage stage;
  ClientConfig::Shared().NET_DEBUGGER = "1";
  const auto pack = make<EasyNetPack>(CheckUnPackOptionsCallBack());
  pack->m_sct = make<SCPackage>();
  pack->m_sct->head = make<SCPackageHead>();
  pack->m_sct->body = make<SCPackageBody>();
  pack->m_sct->body->areaEnterPush = make<SCAreaEnterPush>();
  pack->m_sct->body->areaEnterPush->token = 424242;
  // The same body, token included, is logged under four commands. Each gives exactly one line, but
  // only the card command may show the body, since the other three belong to entering or selecting
  // a server.
  for (const CS_CMD cmd : {CS_CMD::CS_LOGIC_CMD_CARD_INFO, CS_CMD::CS_AREA_CMD_ENTER, CS_CMD::SC_AREA_CMD_ENTER_PUSH,
                           CS_CMD::CS_PROXY_SELECT_SERVER}) {
    pack->m_sct->head->cmd = Command(cmd);
    NetHelper::LogRecv("TCP", pack.get(), 0, 0, 0);
    const auto lines = TestStage::takeLog();
    ASSERT_EQ(lines.size(), 1u);
    EXPECT_EQ(lines[0].text.find("424242") != std::string::npos, cmd == CS_CMD::CS_LOGIC_CMD_CARD_INFO) << nameOf(cmd);
  }
}

TEST(NetHelpers, ANameWithoutAddressHasItsBackupAndAPortInUseIsPassedOver) {
  TestStage stage;
  // Port 0 lets the system pick a free port when the socket is bound, so the test depends on no
  // fixed number. The socket stays open to keep that port occupied during the search.
  const Endpoint place = NetHelper::GetIPEndPoint("", "127.0.0.1", 0, false);
  Socket taken(Socket::Kind::Datagrams, place);
  taken.bind(place);
  EXPECT_EQ(taken.local().address(), "127.0.0.1");
  EXPECT_GT(NetHelper::FindAvailablePort(taken.local().port()), taken.local().port());
}

TEST(NetHelpers, TheDumpHoldsWhatWasSentExceptTheLogin) {
  TestStage stage;
  const std::string folder = FileStore::folder(FileStore::Folder::Persistent);
  std::filesystem::create_directories(folder);
  NetListener& dump = NetListener::Instance();
  dump.Enable = true;
  // Of the three calls only the last may leave a trace: the first is the login and the second went
  // over UDP.
  dump.OnSend(Transport::TCP, Command(CS_CMD::CS_PROXY_SELECT_SERVER), "token");
  dump.OnSend(Transport::UDP, 1, "datagram");
  dump.OnSend(Transport::TCP, 1, "\x01\xAB\xFF");
  dump.Stop();
  std::string written;
  // The file may appear or fill only after Stop has returned, so the folder is read again until
  // there is content.
  comesTrue([&] {
    for (const auto& file : std::filesystem::directory_iterator(folder)) {
      if (file.path().filename().string().starts_with("trvn_sd_")) written = FileStore::read(file.path());
    }
    return !written.empty();
  });
  // The bytes are written as hexadecimal digits, two for each byte, and the message ends with a
  // line break.
  EXPECT_EQ(written, "1577836800,01ABFF\n");
}

TEST(NetHelpers, AWebRequestAnswersOnceAndOneThatIsLateStillArrives) {
  OnlineStage client;
  ASSERT_TRUE(client.start());
  standin::WebServer& web = client.servers().Web();
  web.On("/echo", [](const auto& asked) { return standin::WebServer::Reply{asked.method + asked.body}; });
  const WWWRequest::Headers headers;
  std::vector<std::string> answers;
  // Waits for its own answer before it returns, which keeps the answers in the order of the calls.
  const auto ask = [&](const char* path, const WWWRequest::Headers* with, int seconds) {
    const size_t before = answers.size();
    WWWRequest::StartWWW(
        concat("http://", client.servers().Address(), ":", standin::StandIn::kWebPort, path),
        [&](const std::string& text) { answers.push_back(text); }, with, "!", seconds);
    client.await([&] { return answers.size() > before; });
  };
  // Without headers the request is a GET, with headers, even empty ones, a POST that carries "!".
  // An unknown path and a time limit of 0 both answer "-1".
  ask("/echo", nullptr, 10), ask("/echo", &headers, 10), ask("/nothing", nullptr, 10), ask("/echo", &headers, 0);
  // The request with no time left still reaches the server as the third one, but its late reply
  // must not add a fifth answer.
  EXPECT_TRUE(client.await([&] { return web.Requests("/echo").size() == 3; }));
  EXPECT_THAT(answers, ElementsAre("GET", "POST!", "-1", "-1"));
}

TEST(NetHelpers, TheZoneIsRememberedAndTheServersScriptRunsOnlySigned) {
  OnlineStage client;
  client.logIn();
  EXPECT_EQ(ClientLoginData::GetLocalLoginData()->zid, 1);

  const std::string key = "d5bxu2sSt6up+orjcsVIgecaCBsvCXUFDoa6Thpzd/k=", code = "Greeted = true\n";
  const std::string mark =
      "--sign:NmiHXden10BSHE1HIdZAPof1uxxLiTIvVbS4eF3h5L+lXXnTKcGWq5PLxM/jLwgU+XxLiLVYzHeIvcbxuvM2DQ==";
  const auto runs = [&](const std::string& script, const std::string& withKey) {
    ClientConfig::Shared().CLIENT_SCRIPT_KEY = withKey;
    const auto reply = make<SCProxySelectServerRsp>();
    reply->client_script = script;
    ServersListMgr::Instance()->SetServerOtherData(*reply);
    // Asks with rawget, so that a missing global is a plain nil whatever metatable the globals
    // have.
    return !client.script("return rawget(_G, 'Greeted')").isNone();
  };
  // Without a key even the correctly signed script must not run.
  EXPECT_FALSE(runs(code + mark, ""));
  // Refused are a script without its mark, one changed by a single space, and code appended behind
  // the mark after either kind of line break.
  for (const std::string& forged : {code, " " + code + mark, code + mark + "\n" + code, code + mark + "\r" + code})
    EXPECT_FALSE(runs(forged, key)) << forged;
  EXPECT_THAT(TestStage::takeErrors(), testing::Each(HasSubstr("not signed")));
  // Has to come last: once Greeted is set it stays, and any later refusal would look like a run.
  EXPECT_TRUE(runs(code + mark, key));
}

}  // namespace
}  // namespace brelm

/*
 * Runs a TCPSocket against a real server on this machine and looks at what Recv hands out. The
 * fixture connects before each test, after which a test sends requests through the socket or
 * writes raw bytes on the server's side of the link. The covered cases are streams cut at any
 * place, damaged frames, a server that does not read, and closing during the connect.
 */
#include "core/logging/ThreadDebug.h"
#include "engine/data/Cipher.h"
#include "net/Command.h"
#include "net/LinkStage.h"
#include "net/tcp/TCPSocket.h"
#include "schema/wire/account.h"
#include "standin/StandIn.h"

namespace brelm {
namespace {

using standin::bytesOf, standin::frameOf;

/// A socket that is connected to the stand-in.
struct TcpLink : testing::Test {
  // Waits for both ends, as the client may count as connected before the server has listed the
  // link, and server() takes the last entry of that list.
  TcpLink() {
    socket.BeginConnect(standin::StandIn::kHost, "", standin::StandIn::kGamePort,
                        [this](bool ok) { isConnected = ok; });
    EXPECT_TRUE(comesTrue([&] { return isConnected && !servers.Game().Links().empty(); }));
  }

  standin::GameServer::Link& server() { return *servers.Game().Links().back(); }
  void request(CS_CMD cmd, int seq, const std::string& bytes) {
    const auto package = make<CSPackage>();
    package->head = make<CSPackageHead>();
    package->head->cmd = Command(cmd);
    package->head->seq = seq;
    package->data = bytes;
    socket.Send(make<EasyNetPack>(package));
  }
  /// "cmd/seq/error" for each message and "close" for the end, until there are so many.
  std::vector<std::string> received(size_t count) {
    // Polls until enough has come or the patience of comesTrue runs out, and then returns what
    // there is, so a shortage shows in the comparison. With a count of 0 it looks exactly once.
    std::vector<std::string> seen;
    comesTrue([&] {
      std::vector<TCPSocket::RecvData> batch;
      socket.Recv(batch);
      for (const auto& [type, pack] : batch) {
        const SCPackageHead* head = pack && pack->HasData() ? pack->m_sct->head.get() : nullptr;
        seen.push_back(type == ENTcpMsg::Close ? "close"
                       : head                  ? concat(head->cmd, "/", head->seq, "/", head->errno_)
                                               : "nothing");
      }
      return seen.size() >= count;
    });
    return seen;
  }
  // Command in four bytes, sequence number in two, then the rest, whose first four bytes are the
  // error code if there are that many: a rest holding 31 gives "5/65535/31", one of only three
  // bytes counts as error 0.
  static std::string reply(int cmd, int seq, const std::string& rest = "") {
    return frameOf(bytesOf(cmd, 4) + bytesOf(seq, 2) + rest);
  }

  // Members are destroyed from the last to the first, so the socket goes while the flag its
  // callback writes and the server still exist.
  TestStage stage;
  standin::StandIn servers;
  std::atomic<bool> isConnected{false};
  TCPSocket socket{[] {
    return make<EasyNetPack>(CheckUnPackOptionsCallBack([](int, int, bool&, bool& toCSPB) { toCSPB = true; }));
  }};
};

TEST_F(TcpLink, FramesAreFoundHoweverTheStreamIsCut) {
  // Six frames give five entries, because the empty one and the one too short for a header leave a
  // single "nothing" between them. The last has a body that cannot be decoded, which is reported
  // as -100.
  const std::string stream = reply(1, 2) + frameOf("") + frameOf("short") + reply(3, 4, "\x07\x07\x07") +
                             reply(5, 65535, bytesOf(31, 4)) + reply(6, 8, bytesOf(0, 4) + "\xFF\xFF");
  server().SendRaw(stream);
  // Sends the same stream again byte by byte, so each length, checksum and payload is split at
  // every place.
  for (const char byte : stream) server().SendRaw({&byte, 1});
  const std::vector<std::string> once{"1/2/0", "nothing", "3/4/0", "5/65535/31", "6/8/-100"};
  auto twice = once;
  twice.insert(twice.end(), once.begin(), once.end());
  EXPECT_EQ(received(10), twice);
  EXPECT_THAT(TestStage::takeErrors(), testing::Each(testing::HasSubstr("ProtoBuf Deserialize[6]")));
}

TEST_F(TcpLink, WhatAScriptHasEncodedArrivesAsItIs) {
  const std::string bytes = Cipher::randomBytes(300'000);
  request(CS_CMD::CS_LOGIC_CMD_CARD_INFO, 7, bytes);
  EXPECT_THAT(received(1), testing::ElementsAre("199808/7/0"));
  EXPECT_EQ(servers.Game().Requests(CS_CMD::CS_LOGIC_CMD_CARD_INFO).at(0).bytes, bytes);
}

// The parameter picks one of the faults by its index.
struct BrokenStream : TcpLink, testing::WithParamInterface<int> {};
TEST_P(BrokenStream, EndsTheLinkOnceAndNothingBehindItCounts) {
  // Changes the last byte, so the length still fits but the checksum does not.
  std::string flipped = reply(9, 9);
  flipped.back() ^= 1;
  // In turn: a frame that breaks off, a length far too large, one below the header's size, a wrong
  // checksum and bytes that are no frame. The intact 9/9 behind three of them must never be
  // delivered.
  const std::string faults[] = {reply(9, 9).substr(0, 9), bytesOf(0x7FFFFFFF, 4) + reply(9, 9),
                                bytesOf(7, 4) + reply(9, 9), flipped + reply(9, 9), "\xC3\x28\xA0\xA1 random bytes"};
  server().SendRaw(reply(1, 2) + faults[GetParam()]);
  // Only half a frame leaves the client waiting for the rest.
  if (GetParam() == 0) server().Cut();
  EXPECT_THAT(received(2), testing::ElementsAre("1/2/0", "close"));
  // The link has already reported its end, so closing it now must not add a second "close".
  socket.Close();
  EXPECT_THAT(received(0), testing::IsEmpty());
  TestStage::takeErrors();
}
// Range leaves out its upper end, so this runs 0 to 4 and has to grow with the list of faults.
INSTANTIATE_TEST_SUITE_P(TcpLink, BrokenStream, testing::Range(0, 5));

TEST_F(TcpLink, AServerThatStopsReadingHoldsUpNeitherReceivingNorClosing) {
  servers.Game().isDeaf = true;
  // Sixteen requests of 1 MiB each are meant to fill the buffers on the way, so that sending gets
  // stuck while the server does not read.
  for (int seq = 1; seq <= 16; ++seq) request(CS_CMD::CS_LOGIC_CMD_CARD_INFO, seq, std::string(1 << 20, 'x'));
  std::this_thread::sleep_for(std::chrono::milliseconds(300));
  server().SendRaw(reply(1, 2));
  EXPECT_THAT(received(1), testing::ElementsAre("1/2/0"));
  socket.Close();
  // A send that had been left to its time-out would have complained.
  ThreadDebug::OnUpdate();
  EXPECT_THAT(TestStage::takeErrors(), testing::IsEmpty());
}

TEST_F(TcpLink, ClosingWhileItConnectsReportsNothingLater) {
  for (int round = 0; round < 50; ++round) {
    std::atomic<int> reports = 0;
    TCPSocket other(nullptr);
    other.BeginConnect(standin::StandIn::kHost, "", standin::StandIn::kGamePort + round % 2, [&](bool) { ++reports; });
    // The callback writes to a counter that lives only for this round, so no report may come once
    // Close has returned. One that came before is allowed, hence 0 or 1.
    other.Close();
    EXPECT_LE(reports, 1);
  }
}

}  // namespace

}  // namespace brelm

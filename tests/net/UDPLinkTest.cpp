/*
 * Tests the UDP link in layers: sender and receiver alone with recorded datagrams, then both on a
 * real socket against a server that loses, doubles and reorders, and at last the complete
 * UDPSocketNew. The sender cuts messages into numbered slices and repeats those not acknowledged,
 * while the receiver orders them, asks for gaps and joins the slices. Time comes from Clock, which
 * the tests advance themselves.
 */
#include "core/files/NetCrypte.h"
#include "engine/device/HostNames.h"
#include "net/LinkStage.h"
#include "net/NetToken.h"
#include "net/udp/UDPSocketNew.h"
#include "standin/DatagramServer.h"

namespace brelm {
namespace {

using testing::ElementsAre, testing::IsEmpty;

/// The two halves of the link, with the test in place of the wire.
struct UdpHalves : testing::Test {
  /// "ack 4", "resend 2", "register", or "index:number:bytes" for a slice.
  void note(std::string_view datagram) {
    // The value() throws if length or checksum is wrong, so each datagram is checked on its way.
    // In the payload, bytes 0 and 1 hold the index, byte 2 the kind and byte 3 the slice's number.
    // The size noted leaves out the first five bytes.
    const std::string payload = standin::payloadOf(datagram).value();
    const auto number = [&](size_t at, size_t width) { return standin::numberAt(payload, at, width); };
    wire.push_back(payload[2] == 2   ? "register"
                   : payload[2] == 6 ? concat(number(0, 2), ":", number(3, 1), ":", payload.size() - 5)
                                     : concat(payload[2] == 4 ? "ack " : "resend ", number(3, 2)));
  }
  // Empties the record too, so each check sees only what went out since the last one.
  std::vector<std::string> sent() { return std::exchange(wire, {}); }
  // The number 255 marks the last slice of a message. The byte "a" stands in each slice but only
  // once in the joined text: slices 2, 3 and 4 arrive as "a234", not "a2a3a4".
  void slice(int index, int number = 255) {
    receiver._OnMsg(concat(standin::bytesOf(index, 2), '\6', standin::bytesOf(number, 1), "a", index));
  }
  void message(size_t length) { sender.SendMessage(std::string(length, 'm')); }

  TestStage stage;
  std::vector<std::string> wire, delivered;
  UDPSender sender{[this](std::string_view datagram) { note(datagram); }};
  UDPReceiver receiver{[this](std::string_view datagram) { note(datagram); },
                       [this](std::string_view text, int) { delivered.emplace_back(text); }};
};

TEST_F(UdpHalves, MessagesAreCutIntoSlices) {
  // The first four bytes of a message do not count towards its slices: 4 leaves nothing to send,
  // 516 gives one slice of 512, and 517 one of 512 and one of 1. The last length is above the
  // limit and sends nothing.
  for (const size_t length : {4, 516, 517, 130049}) message(length);
  EXPECT_THAT(sent(), ElementsAre("1:255:512", "2:1:512", "3:255:1"));
  // The longest message allowed: 130048 - 4 = 130044 = 253 * 512 + 508, which makes 254 slices
  // with the indices 4 to 257.
  message(130048);
  EXPECT_EQ(wire.size(), 254u);
  EXPECT_EQ(wire.back(), "257:255:508");
}

TEST_F(UdpHalves, WhatIsNotAcknowledgedGoesOutAgainAndAtLastEndsTheLink) {
  sender._SendRegister(*make<NetToken>(7));
  for (int i = 0; i < 3; ++i) message(5);
  sent();
  // Only 1 to 3 have been sent, so 0 and 9 must have no effect. The 2 acknowledges 1 as well,
  // which leaves just 3 and the registration to repeat.
  for (const int index : {0, 9, 2}) sender._OnMsgAck(index, UDPProtocol::Msg);
  // The player sets the device's clock back.
  Clock::setUtcTicks(0);
  Clock::advance(0.6);
  EXPECT_TRUE(sender._CheckTimeOutResend(true));
  EXPECT_THAT(sent(), ElementsAre("register", "3:255:1"));
  // Now 4.1 seconds have passed without an acknowledgement. The end of the link is told once, by a
  // single false.
  Clock::advance(3.5);
  EXPECT_FALSE(sender._CheckTimeOutResend(true));
  EXPECT_TRUE(sender._CheckTimeOutResend(true));
}

TEST_F(UdpHalves, AGapIsAskedForAndWhatLayBehindItFollows) {
  receiver.OnRegistered();
  // Slice 3 reveals the gap and asks for 2, and slice 4 does not ask again. When 2 comes, all
  // three follow at once with one "ack 4". The repeated 4 is acknowledged again, in case the first
  // acknowledgement was lost, and 2004 is too far ahead to be answered at all.
  slice(1), slice(3, 2), slice(4), slice(2, 1), slice(4), slice(2004);
  EXPECT_THAT(sent(), ElementsAre("ack 1", "resend 2", "ack 4", "ack 4"));
  EXPECT_THAT(delivered, ElementsAre("a1", "a234"));
}

TEST_F(UdpHalves, WhatCameBeforeTheWelcomeIsDeliveredWithIt) {
  slice(1);
  // A slice that ends before its fifth byte is dropped without acknowledgement, so index 2 stays
  // missing for the rest of the test.
  receiver._OnMsg(standin::bytesOf(2, 2) + "\6\xFF");
  EXPECT_THAT(delivered, IsEmpty());
  receiver.OnRegistered();
  EXPECT_THAT(delivered, ElementsAre("a1"));
  EXPECT_THAT(sent(), ElementsAre("ack 1"));
  // With 2 missing, everything from 3 on has to wait. 200 waiting slices, 3 to 202, are still
  // accepted, and the 201st makes the overrun.
  for (int index = 3; index <= 203; ++index) {
    EXPECT_FALSE(receiver.IsOverrun());
    slice(index);
  }
  EXPECT_TRUE(receiver.IsOverrun());
}

/// The halves on a real socket, against a server that sends every message back.
TEST(UdpLink, MessagesArriveWholeAndInOrderInAnyWeatherAndAcrossTheLastIndex) {
  TestStage stage;
  // An index has 16 bits and each message takes at least one, so 100,000 messages pass 65535 and
  // start over. At most 48 messages are under way at a time, which keeps the number of waiting
  // slices small.
  constexpr int count = 100'000, kToken = 7, kUnderWay = 48;
  std::optional<standin::DatagramServer> server;
  // Built inside the optional because its handler refers to the server itself.
  server.emplace(Endpoint("127.0.0.1", 0),
                 [&](int64_t token, const std::string& message) { server->Send(token, message); });
  server->Admit(kToken);
  const Endpoint place = server->Place();
  Socket socket(Socket::Kind::Datagrams, place);
  socket.setBuffers(1 << 22, 1 << 22);

  // The text follows from the number alone, so the receiving side can work out what must come
  // next. Every 97th may be up to 1499 dots long and then needs several slices.
  const auto messageOf = [](int number) {
    return concat("m", number, std::string(number % 97 == 0 ? number % 1500 : number % 24, '.'));
  };
  int sent = 0, received = 0, wrong = 0;
  const SendDatagram send = [&](std::string_view datagram) { socket.sendTo(datagram, place); };
  UDPSender sender(send);
  // Compares with the next number expected, so a lost, doubled or misplaced message counts as
  // wrong.
  UDPReceiver receiver(send, [&](std::string_view message, int) { wrong += message != messageOf(received++); });
  sender._SendRegister(*make<NetToken>(kToken));
  ASSERT_TRUE(comesTrue([&] { return server->IsRegistered(kToken); }));
  receiver.OnRegistered();
  // Set only after the registration, which is sent once here and never repeated.
  server->SetWeather({.loss = 0.1, .doubling = 0.1, .reordering = 0.1});

  std::string buffer(2048, '\0');
  // Gives up after 1000 waits of 10 ms in a row without a datagram. Any arrival sets the count
  // back to 0.
  for (int quiet = 0; received < count && quiet < 1000 && !receiver.IsOverrun();) {
    while (sent < count && sent < received + kUnderWay) sender.SendMessage("..." + messageOf(sent++));
    Endpoint from;
    const auto length = socket.receiveFrom(buffer.data(), buffer.size(), from);
    if (!length) {
      // The client's clock hurries, or each loss would cost a thirtieth of a second.
      Clock::advance(0.034);
      receiver.OnIdle();
      quiet = socket.waitReadable(std::chrono::milliseconds(10)) ? 0 : quiet + 1;
      continue;
    }
    const std::string payload = NetCrypte::DecryptCRC16({buffer.data(), *length}).value();
    if (payload[2] == UDPProtocol::Msg) receiver._OnMsg(payload);
    if (payload[2] == UDPProtocol::MsgAck) sender._OnMsgAck(standin::numberAt(payload, 3, 2), UDPProtocol::Msg);
    // A resend request can name several indices, two bytes each, from byte 3 to the end.
    for (size_t at = 3; payload[2] == UDPProtocol::Resend && at < payload.size(); at += 2)
      sender._Resend(standin::numberAt(payload, at, 2));
  }
  EXPECT_EQ(received, count);
  EXPECT_EQ(wrong, 0);
}

TEST(UdpLink, ForTheStandInAPortBelongsToTheTokenThatRegisteredLast) {
  TestStage stage;
  std::atomic<int64_t> heard = 0;
  standin::DatagramServer server(Endpoint("127.0.0.1", 0), [&](int64_t token, const std::string&) { heard = token; });
  Socket socket(Socket::Kind::Datagrams, server.Place());
  UDPSender sender([&](std::string_view datagram) { socket.sendTo(datagram, server.Place()); });
  // Both tokens register from the same socket and therefore from the same port, 8 after 7.
  for (const int64_t token : {7, 8}) {
    server.Admit(token);
    sender._SendRegister(*make<NetToken>(token));
  }
  sender.SendMessage("...message");
  ASSERT_TRUE(comesTrue([&] { return heard != 0; }));
  EXPECT_EQ(heard, 8);
}

TEST(UdpLink, TheSocketTellsOfWelcomeRefusalAndSilence) {
  TestStage stage;
  standin::DatagramServer server(Endpoint("127.0.0.1", 0), [](int64_t, const std::string&) {});
  server.Admit(7);
  // With 0 seconds per look the clock stands still, so the outcome must come from the server. With
  // 0.1 it runs ahead, and a server from which nothing arrives is soon given up.
  const auto outcomeOf = [&](int64_t token, double secondsPerLook) {
    UDPSocketNew socket([] { return make<EasyNetPack>(CheckUnPackOptionsCallBack()); });
    socket.Connect("127.0.0.1", "", server.Place().port(), *make<NetToken>(token));
    std::vector<CQueueEnry> entries;
    comesTrue([&] { return Clock::advance(secondsPerLook), socket.Recv(entries), !entries.empty(); });
    return entries.at(0).m_eType;
  };
  EXPECT_EQ(outcomeOf(7, 0), EQuequeEnetry::authed);
  EXPECT_EQ(outcomeOf(8, 0), EQuequeEnetry::auth_fail);
  // From here on every datagram is lost, so even the admitted token fails.
  server.SetWeather({.loss = 1});
  EXPECT_EQ(outcomeOf(7, 0.1), EQuequeEnetry::auth_fail);
}

TEST(UdpLink, WhoMerelyWatchesNoticesADeadLinkToo) {
  TestStage stage;
  standin::DatagramServer server(Endpoint("127.0.0.1", 0), [](int64_t, const std::string&) {});
  server.Admit(7);
  UDPSocketNew socket([] { return make<EasyNetPack>(CheckUnPackOptionsCallBack()); });
  socket.Connect("127.0.0.1", "", server.Place().port(), *make<NetToken>(7));
  ASSERT_TRUE(comesTrue([&] { return socket.Authed(); }));
  socket.SetUsable(true);
  std::vector<CQueueEnry> entries;
  const auto isLost = [&] {
    // Each look moves the clock by 10 ms but really takes far less, so the second of waiting below
    // covers many seconds of the link's time.
    Clock::advance(0.01);
    socket.Recv(entries);
    return !entries.empty() && entries.back().m_eType == EQuequeEnetry::close;
  };
  EXPECT_FALSE(comesTrue(isLost, std::chrono::seconds(1))) << "a server may have nothing to say";
  // No message was ever sent on this link, so the client has to find out without anything waiting
  // for an acknowledgement.
  server.Dismiss(7);
  EXPECT_TRUE(comesTrue(isLost));
}

}  // namespace

}  // namespace brelm

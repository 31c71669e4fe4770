/*
 * Measures how many requests a second the client's network layer completes, and sets that against
 * a bare socket echo. The client logs in, sends its requests and counts the answers in a callback.
 * The echo then repeats the exchange with frames as long as the last request's. Both keep up to
 * 100 requests under way, so that waiting for single answers does not decide the result.
 */
#include <benchmark/benchmark.h>

#include "client/OnlineStage.h"
#include "schema/wire/account.h"
#include "standin/Wire.h"

namespace brelm {
namespace {

constexpr CS_CMD kAsked = CS_CMD::CS_LOGIC_CMD_CARD_INFO;
constexpr int kRequests = 50'000, kUnderWay = 100;

// The work must complete exactly kRequests: half a second then gives 100,000 a second.
template <class Work>
double requestsPerSecond(Work work) {
  const auto start = std::chrono::steady_clock::now();
  work();
  return kRequests / std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

/// Frames of the same length, each sent by itself and sent back by itself, with nothing but sockets.
double plainEcho(size_t length) {
  // Port 0 lets the system choose a free one, which is why the client connects to door.local().
  const Endpoint anywhere("127.0.0.1", 0);
  Socket door(Socket::Kind::Stream, anywhere), client(Socket::Kind::Stream, anywhere);
  door.bind(anywhere);
  door.listen();
  client.connect(door.local());
  client.setNoDelay();
  const auto server = door.accept();
  server->setNoDelay();
  const std::string frame(length, 'x');
  const Worker echo("echo", [&](const Worker&) {
    std::string buffer(65536, '\0');
    // A stream may split or join frames, so bytes are counted. With frames of 100, receiving 250
    // sends two back and leaves 50 owed.
    for (size_t owed = 0, count; (count = server->receive(buffer.data(), buffer.size())) > 0;) {
      for (owed += count; owed >= length; owed -= length) server->send(frame);
    }
  });
  const double rate = requestsPerSecond([&] {
    std::string buffer(65536, '\0');
    for (size_t sent = 0, bytes = 0; bytes < kRequests * length;
         bytes += client.receive(buffer.data(), buffer.size())) {
      // Sends 100 frames at first, then one more for each that has come back whole.
      for (; sent < kRequests && sent < bytes / length + kUnderWay; ++sent) client.send(frame);
    }
  });
  // Ends the echo's loop, whose receive then gives 0, before the socket and frame it uses go away.
  client.shutDown();
  return rate;
}

/// From `SendNetMsg` to the callback, through the stand-in: `share` is that rate by the plain echo's.
void Requests(benchmark::State& state) {
  OnlineStage client;
  client.logIn();
  for ([[maybe_unused]] auto round : state) {
    const double whole = requestsPerSecond([&] {
      int sent = 0, answered = 0;
      const NetMsgCallBack count = [&](const Ptr<SCPackage>&) { ++answered; };
      // The callback refers to these local counters, so the loop stays until the last answer is
      // in.
      for (; answered < kRequests; std::this_thread::yield()) {
        for (; sent < kRequests && sent < answered + kUnderWay; ++sent) CNetSys::SendNetMsg(kAsked, nullptr, count);
        CNetSys::Instance()->Update();
      }
    });
    const std::string head(6, '\0');
    // Only the length of this frame matters.
    const double plain = plainEcho(standin::frameOf(head + client.Game().Requests(kAsked).back().bytes).size());
    state.counters["whole"] = whole;
    state.counters["plain"] = plain;
    state.counters["share"] = whole / plain;
  }
}
BENCHMARK(Requests)->Iterations(1);

}  // namespace

}  // namespace brelm

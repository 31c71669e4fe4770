/*
 * Runs the HTTP client, the frame-driven web requests, name lookup and ping against servers on
 * this machine. The path at the end of a request picks the reply: an echo, a redirect, an answer
 * cut short or no answer at all, so a test chooses the behaviour it wants by the address it
 * fetches. Tests either read through a client directly or let failureOf turn the thrown error into
 * the name of its kind. Requests of the WebRequest kind need a stage besides, since they complete
 * only while frames run. The certificate test brings a server of its own that speaks TLS.
 */
#include <gtest/gtest.h>
#include <openssl/ssl.h>
#include <openssl/x509.h>

#include "engine/device/FileStore.h"
#include "engine/device/HostNames.h"
#include "engine/device/HttpClient.h"
#include "engine/device/Ping.h"
#include "engine/device/TestServer.h"
#include "engine/device/WebRequest.h"
#include "engine/scene/Engine.h"
#include "engine/testing/TestStage.h"

using namespace engine;

namespace {

/// Answers by the path that is asked for.
void serve(int connection) {
  const std::string request = TestServer::receive(connection);
  // Keeps the method as well as the target, as in "GET /echo". That is why the tests below look at
  // the end of the string for the page, and why the reply can look at its start for HEAD.
  const std::string path = request.substr(0, request.find(" HTTP/"));
  // Content-Length counts the body even when HEAD leaves it out, so a client can learn the size of
  // a page without receiving it.
  const auto reply = [&](const std::string& status, const std::string& headers, const std::string& body) {
    TestServer::send(connection, "HTTP/1.1 " + status + "\r\nContent-Length: " + std::to_string(body.size()) + "\r\n" +
                                     headers + "\r\n" + (path.starts_with("HEAD") ? "" : body));
  };
  if (path.ends_with("/echo")) {
    // The request itself is the body, which lets a test read exactly what the client sent.
    reply("200 OK", "X-Kind: echo\r\n", request);
  } else if (path.ends_with("/part")) {
    // The range is fixed and ignores what was asked for. Its total of 5000000000 does not fit into
    // 32 bits.
    reply("206 Partial Content", "Content-Range: bytes 4-7/5000000000\r\n", "efgh");
  } else if (path.ends_with("/moved")) {
    reply("302 Found", "Location: /echo\r\n", "elsewhere");
  } else if (path.ends_with("/large")) {
    reply("200 OK", "", std::string(20'000'000, 'x'));
  } else if (path.ends_with("/short")) {
    // Promises 100 bytes and sends 9, so the end of the connection comes too early.
    TestServer::send(connection, "HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nonly this");
  } else if (path.ends_with("/stalls")) {
    // Here 5 of 100 bytes arrive and the connection stays open: the client has a head and some
    // body, then waits.
    TestServer::send(connection, "HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nfirst");
    TestServer::stall(connection);
  } else if (path.ends_with("/silent")) {
    // Not even a status line is sent, which separates waiting for an answer from waiting for more
    // of it.
    TestServer::stall(connection);
  } else {
    reply("404 Not Found", "", "no such page");
  }
}

class Web : public testing::Test {
 protected:
  /// The kind of failure of the whole request, or "none".
  static std::string failureOf(HttpRequest request, std::string* message = nullptr) {
    // Only HttpError is caught; an exception of another type leaves the function and fails the
    // test. The message is written on failure alone, so after "none" it still holds the text of an
    // earlier call.
    try {
      HttpClient::fetch(std::move(request));
      return "none";
    } catch (const HttpError& error) {
      if (message) *message = error.message();
      return error.kindName();
    }
  }
  TestServer server_{&serve};
};

TEST_F(Web, SendsMethodHeadersAndBody) {
  HttpRequest request{.url = server_.address("/echo"), .method = "POST", .body = "name=value"};
  request.headers["Content-Type"] = "application/json";
  const std::string seen = HttpClient::fetch(request);
  EXPECT_TRUE(seen.starts_with("POST /echo HTTP/1.1\r\n")) << seen;
  EXPECT_NE(seen.find("Content-Type: application/json\r\n"), std::string::npos) << seen;
  EXPECT_TRUE(seen.ends_with("\r\n\r\nname=value")) << seen;
  // The redirect leads to /echo, whose body shows the second request: HTTP/1.0 has to hold for
  // that one too, not just for the first.
  EXPECT_TRUE(
      HttpClient::fetch({.url = server_.address("/moved"), .useHttp10 = true}).starts_with("GET /echo HTTP/1.0"));
  // The line break would make the rest of the value a header line of its own, so the request must
  // be refused as an invalid argument.
  request.headers["X"] = "a\r\nHost: elsewhere";
  EXPECT_THROW(HttpClient::fetch(request), InvalidArgument);
}

TEST_F(Web, TellsTheHeadBeforeTheBody) {
  // The first byte asked for lies beyond the signed 32-bit range. The head can be examined before
  // any of the body is read.
  HttpClient part({.url = server_.address("/part"), .firstByte = 4'000'000'000, .lastByte = 4'000'000'003});
  EXPECT_EQ(part.response().status, 206);
  EXPECT_EQ(part.response().header("Content-Range"), "bytes 4-7/5000000000");
  // The body is "efgh", so reads of at most 3 give 3 bytes, then 1, then an empty piece that marks
  // the end.
  EXPECT_EQ(part.read(3), "efg");
  EXPECT_EQ(part.read(3), "h");
  EXPECT_EQ(part.read(3), "");
  // Without a last byte the range stays open: "bytes=5-".
  EXPECT_NE(HttpClient::fetch({.url = server_.address("/echo"), .firstByte = 5}).find("Range: bytes=5-\r\n"),
            std::string::npos);

  HttpClient head({.url = server_.address("/large"), .method = "HEAD"});
  EXPECT_EQ(head.response().contentLength(), 20'000'000);
  // Must return at once with nothing, although the head announces 20000000 bytes.
  EXPECT_EQ(head.readAll(), "");
}

TEST_F(Web, StreamsMoreThanItHolds) {
  HttpClient client({.url = server_.address("/large")});
  size_t total = 0;
  // An empty piece means the end, and a piece may be shorter than the limit, so the sizes are
  // summed instead of counting the reads.
  for (std::string_view piece = client.read(1'000'000); !piece.empty(); piece = client.read(1'000'000)) {
    ASSERT_LE(piece.size(), 1'000'000u);
    total += piece.size();
  }
  EXPECT_EQ(total, 20'000'000u);
  EXPECT_EQ(client.received(), client.expected());
}

TEST_F(Web, RefusesMoreThanItWasToldToKeep) {
  // The limit is inclusive: 20000000 bytes pass a limit of 20000000, and a limit lower by one
  // throws.
  EXPECT_EQ(HttpClient({.url = server_.address("/large")}).readAll(20'000'000).size(), 20'000'000u);
  EXPECT_THROW(HttpClient({.url = server_.address("/large")}).readAll(19'999'999), HttpError);
}

TEST_F(Web, NamesEachFailure) {
  std::string message;
  EXPECT_EQ(failureOf({.url = server_.address("/missing?token=secret")}, &message), "Status");
  // The message names the address only up to the question mark, so the token in the query does not
  // reach a log.
  EXPECT_EQ(message, server_.address("/missing") + ": the server answered 404");
  EXPECT_EQ(failureOf({.url = server_.address("/silent"), .answerLimit = 0.05}, &message), "TimedOut");
  EXPECT_NE(message.find("request timed out"), std::string::npos);
  // Both limits end the same stalled answer, each set alone. The head has already arrived here,
  // unlike with the silent page above.
  EXPECT_EQ(failureOf({.url = server_.address("/stalls"), .readLimit = 0.05}), "TimedOut");
  EXPECT_EQ(failureOf({.url = server_.address("/stalls"), .wholeLimit = 0.05}), "TimedOut");
  EXPECT_EQ(failureOf({.url = server_.address("/short")}), "Broken");
  EXPECT_EQ(failureOf({.url = "http://127.0.0.1:1/"}, &message), "Connection");
  EXPECT_NE(message.find("Connection refused"), std::string::npos) << message;
  EXPECT_EQ(failureOf({.url = "file:///etc/hostname"}), "Broken");

  HttpClient cut({.url = server_.address("/short")});
  EXPECT_EQ(cut.read(), "only this");
  // What did arrive is handed out first. After that each read throws again; an empty piece would
  // look like a proper end.
  EXPECT_THROW(cut.read(), HttpError);
  EXPECT_THROW(cut.read(), HttpError);
}

TEST_F(Web, EndsWhenAnotherThreadSaysSo) {
  HttpClient client({.url = server_.address("/stalls")});
  EXPECT_EQ(client.read(), "first");
  // The first read has taken all that was sent, so the next one can end only through the abort,
  // whether that comes before or during the wait.
  std::thread other([&] { client.abort(); });
  EXPECT_THROW(client.read(), HttpError);
  other.join();
}

TEST_F(Web, EndsWithTheThreadThatItIsFor) {
  const auto begin = std::chrono::steady_clock::now();
  // The worker is a temporary and is destroyed at the end of this statement, while its request
  // still waits. The answer limit of 60 lies far above the 30 seconds checked below, so a quick
  // end must come from the worker and not from the limit.
  Worker("errand", [&](const Worker& self) {
    EXPECT_EQ(failureOf({.url = server_.address("/silent"), .answerLimit = 60, .worker = &self}), "Aborted");
  });
  EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(30));
}

TEST_F(Web, RequestCompletesInAFrame) {
  TestStage stage;
  const auto page = WebRequest::start({.url = server_.address("/echo"), .method = "HEAD"});
  const auto missing = WebRequest::get(server_.address("/missing"));
  // The file must exist before the next line asks for it. The jar address, the form Android uses
  // for files inside a package, is expected to lead to this folder.
  FileStore::write(FileStore::folder(FileStore::Folder::Package) + "/list", "from the package");
  const auto file = WebRequest::get("jar:file://base.apk!/assets/list");
  int completed = 0;
  for (const auto& request : {page, missing, file}) request->addCompleted([&](const auto&) { ++completed; });
  // Even a local file is not done before a frame has run.
  EXPECT_FALSE(page->isDone() || file->isDone());
  while (completed < 3) stage.frame();

  EXPECT_EQ(page->status(), 200);
  // The server sends "X-Kind"; header names are found whatever their case.
  EXPECT_EQ(page->header("x-kind"), "echo");
  EXPECT_EQ(page->error(), "");
  EXPECT_EQ(missing->status(), 404);
  EXPECT_NE(missing->error(), "");
  EXPECT_EQ(file->bytes(), "from the package");
  EXPECT_EQ(WebRequest::get("/no/such/file")->bytes(), "");

  const auto silent = WebRequest::get(server_.address("/silent"));
  stage.frames(3);
  EXPECT_FALSE(silent->isDone());
  // An aborted request has no bytes but does have an error, so callers can tell it from an empty
  // page.
  silent->abort();
  EXPECT_EQ(silent->bytes(), "");
  EXPECT_NE(silent->error(), "");
}

TEST_F(Web, NoRequestOutlivesTheLastFrame) {
  TestStage stage;
  // The handle is kept to the end of the test, so the request must end because the engine quits
  // and not because nobody holds it any longer.
  const auto silent = WebRequest::get(server_.address("/silent"));
  Engine::quit();
  stage.frame();
  const auto begin = std::chrono::steady_clock::now();
  // Waits for the threads of that name for up to 5 seconds. Staying below 3 shows that they ended
  // and the wait did not merely run out.
  Worker::awaitAll({"web request"}, 5);
  EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(3));
}

/// A certificate that the server has made for itself.
struct SelfSigned {
  SelfSigned() {
    // Valid from a minute ago for an hour ahead, and named after the host, so that neither date
    // nor name can be the reason for a refusal.
    X509_gmtime_adj(X509_getm_notBefore(certificate), -60);
    X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
    X509_set_pubkey(certificate, key);
    X509_NAME* name = X509_get_subject_name(certificate);
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const uint8_t*>("127.0.0.1"), -1, -1, 0);
    // Subject and issuer are the same, which makes it self-signed. Signing comes last because the
    // signature covers the fields set before it.
    X509_set_issuer_name(certificate, name);
    X509_sign(certificate, key, EVP_sha256());
    SSL_CTX_use_certificate(context, certificate);
    SSL_CTX_use_PrivateKey(context, key);
  }
  ~SelfSigned() {
    // The context holds references of its own to certificate and key, so each of the three is
    // released once here.
    SSL_CTX_free(context);
    X509_free(certificate);
    EVP_PKEY_free(key);
  }
  EVP_PKEY* key = EVP_EC_gen("P-256");
  X509* certificate = X509_new();
  SSL_CTX* context = SSL_CTX_new(TLS_server_method());
};

TEST(WebCertificate, RefusesAServerThatVouchesForItself) {
  // Declared before the server, and so destroyed after it, because the handler uses its context.
  const SelfSigned own;
  std::atomic<int> answered{0};
  const TestServer server([&](int connection) {
    SSL* session = SSL_new(own.context);
    SSL_set_fd(session, connection);
    // Counts finished handshakes only; a client that refuses the certificate never lets it get
    // that far. The count is atomic since the handler runs apart from the test.
    if (SSL_accept(session) == 1) ++answered;
    SSL_free(session);
  });
  try {
    HttpClient::fetch({.url = server.address("/", "https")});
    FAIL() << "the certificate was taken";
  } catch (const HttpError& error) {
    EXPECT_EQ(error.kind, HttpError::Kind::Certificate) << error.message();
  }
  EXPECT_EQ(answered, 0);
}

TEST(HostNames, LooksUpNamesAndAddresses) {
  EXPECT_EQ(HostNames::addressesOf("127.0.0.1"), List<std::string>{"127.0.0.1"});
  EXPECT_TRUE(HostNames::addressesOf("localhost").contains("127.0.0.1"));
  // An empty name gives an empty list, while an unknown one throws. The ending "invalid" is
  // reserved and never resolves.
  EXPECT_TRUE(HostNames::addressesOf("").empty());
  EXPECT_THROW(HostNames::addressesOf("no.such.host.invalid"), IoError);
  EXPECT_EQ(HostNames::addressesOf("127.0.0.1", false), List<std::string>{"127.0.0.1"});
  EXPECT_THROW(HostNames::addressesOf("no.such.host.invalid", false), IoError);
  EXPECT_TRUE(HostNames::isIPv6("::1") && !HostNames::isIPv4("::1") && !HostNames::isIPv4("1.2.3"));
}

TEST(Ping, AnswersOnlyForWhatIsThere) {
  const Ping here("127.0.0.1"), nowhere("no address");
  // Waits at most 200 times 10 milliseconds, about 2 seconds. The check of the bad address stands
  // before the skip, so it counts even where echoes are not permitted.
  for (int i = 0; i < 200 && !here.isDone(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(10));
  EXPECT_FALSE(nowhere.isDone());
  if (!here.isDone()) GTEST_SKIP() << "this system lets nobody ask for an echo";
  EXPECT_LT(here.milliseconds(), 2000);
}

// The character outside ASCII becomes its three UTF-8 bytes, each escaped; the tilde needs no
// escape.
TEST(HttpClient, EscapesWhatAnAddressCannotHold) { EXPECT_EQ(HttpClient::escape("a b/三~"), "a%20b%2F%E4%B8%89~"); }

}  // namespace

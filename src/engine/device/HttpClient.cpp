/*
 * Runs one web request as a libcurl transfer that moves on only while a caller waits in response
 * or read. The callbacks run on that caller's thread and fill the response and the buffer, while
 * advance loops until the caller's test holds, the transfer has ended or a limit has passed. The
 * first call of response begins the transfer; read goes through response and hands out the body in
 * pieces, until an empty one marks the end. Other threads may call abort, received and expected
 * while this goes on.
 */
#include "engine/device/HttpClient.h"

#include <curl/curl.h>

#include <atomic>
#include <chrono>
#include <cstring>
#include <optional>

#include "engine/base/Text.h"
#include "engine/base/Threads.h"
#include "engine/device/HostNames.h"

namespace engine {
namespace {

using Time = std::chrono::steady_clock::time_point;

/// As much of the body may wait in memory; then the server has to.
constexpr size_t kMostBuffered = size_t{4} << 20;

// A failed TLS handshake counts as Connection, like a host that cannot be reached. What is not
// listed, such as a body that breaks off, is Broken.
HttpError::Kind kindOf(CURLcode code) {
  switch (code) {
    case CURLE_OPERATION_TIMEDOUT:
      return HttpError::Kind::TimedOut;
    case CURLE_PEER_FAILED_VERIFICATION:
    case CURLE_SSL_CACERT_BADFILE:
    case CURLE_SSL_ISSUER_ERROR:
      return HttpError::Kind::Certificate;
    case CURLE_COULDNT_RESOLVE_HOST:
    case CURLE_COULDNT_RESOLVE_PROXY:
    case CURLE_COULDNT_CONNECT:
    case CURLE_SSL_CONNECT_ERROR:
      return HttpError::Kind::Connection;
    default:
      return HttpError::Kind::Broken;
  }
}

template <class T, auto free>
struct Free {
  void operator()(T* handle) const { free(handle); }
};
template <class T, auto free>
using Handle = std::unique_ptr<T, Free<T, free>>;

void prepareLibrary() {
  // Runs once, even with several threads. The result is kept, so after a failure each later
  // request throws too.
  static const CURLcode once = curl_global_init(CURL_GLOBAL_DEFAULT);
  if (once != CURLE_OK) throw IoError("the web library does not start");
}

}  // namespace

std::string HttpResponse::header(std::string_view name) const {
  // addLine stores the names in lower case, so "ETag" finds "etag".
  return headers.valueOr(lowerText(std::string(name)), std::string());
}

int64_t HttpResponse::contentLength() const {
  int64_t length = -1;
  parseNumber(header("content-length"), length);
  return length;
}

const char* HttpError::kindName() const noexcept {
  // Must keep the order of Kind, whose number is the index.
  static constexpr const char* kNames[] = {"Connection", "TimedOut", "Certificate", "Status", "Aborted", "Broken"};
  return kNames[static_cast<int>(kind)];
}

struct HttpClient::State {
  // libcurl keeps bare pointers to the body, the lists, problem and this State. It must therefore
  // stay in its place, and the request must not change after setUp.
  explicit State(HttpRequest asked) : request(std::move(asked)) {
    prepareLibrary();
    easy.reset(curl_easy_init());
    multi.reset(curl_multi_init());
    if (!easy || !multi) throw std::bad_alloc();
    setUp();
  }
  // The transfer has to leave multi before the members clean up both.
  ~State() { curl_multi_remove_handle(multi.get(), easy.get()); }

  template <class T>
  void set(CURLoption option, T value) {
    // An option that libcurl refuses ends the request here, rather than letting it run without,
    // say, the certificate check.
    if (curl_easy_setopt(easy.get(), option, value) != CURLE_OK)
      throw errorFor(HttpError::Kind::Broken, "the request is not possible");
  }

  void setUp() {
    set(CURLOPT_URL, request.url.c_str());
    set(CURLOPT_PROTOCOLS_STR, "http,https");
    set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    set(CURLOPT_FOLLOWLOCATION, 1L);
    set(CURLOPT_MAXREDIRS, 20L);
    set(CURLOPT_SSL_VERIFYPEER, 1L);
    set(CURLOPT_SSL_VERIFYHOST, 2L);
    set(CURLOPT_NOSIGNAL, 1L);
    // A look-up cannot be broken off. Its thread ends by itself, and nobody waits for it.
    set(CURLOPT_QUICK_EXIT, 1L);
    set(CURLOPT_ERRORBUFFER, problem);
    set(CURLOPT_HTTP_VERSION, request.useHttp10 ? long{CURL_HTTP_VERSION_1_0} : long{CURL_HTTP_VERSION_1_1});
    // The limits below are the only ones.
    set(CURLOPT_CONNECTTIMEOUT, 1'000'000L);
    set(CURLOPT_HEADERFUNCTION, &takeHeader);
    set(CURLOPT_HEADERDATA, this);
    set(CURLOPT_WRITEFUNCTION, &takeBody);
    set(CURLOPT_WRITEDATA, this);
    setMethod();
    followAlias();
    // Bytes 100 to 199 are asked for as "100-199"; without a last byte, "100-" means the rest. A
    // negative first byte asks for everything.
    if (request.firstByte >= 0) {
      range = concat(request.firstByte, "-", request.lastByte >= 0 ? numberText(request.lastByte) : "");
      set(CURLOPT_RANGE, range.c_str());
    }
    // Small servers do not know the polite question before a body.
    addHeader("Expect:");
    for (const auto& [name, value] : request.headers) {
      // To libcurl "Name:" without a value means leaving the header out, as with Expect above;
      // "Name;" sends it empty.
      addHeader(value.empty() ? concat(name, ";") : concat(name, ": ", value));
    }
    set(CURLOPT_HTTPHEADER, headerList.get());
  }
  void followAlias() {
    const size_t scheme = request.url.find("://");
    if (scheme == std::string::npos) return;
    const size_t start = scheme + 3;
    // The host ends at the port, path or query: "game.test:8080/list" gives "game.test".
    const std::string host = request.url.substr(start, request.url.find_first_of(":/?", start) - start);
    const std::string address = HostNames::aliasOf(host);
    if (address.empty()) return;
    // The empty fields stand for any port and for keeping it. Only the connection goes elsewhere:
    // the Host header and the name checked in the certificate remain those of the URL. A proxy is
    // bypassed for this host, as it would make the connection itself.
    detour.reset(curl_slist_append(nullptr, concat(host, "::", address, ":").c_str()));
    set(CURLOPT_CONNECT_TO, detour.get());
    set(CURLOPT_NOPROXY, host.c_str());
  }
  // libcurl derives the method from the options, and a custom name only changes the word that is
  // sent: a PUT with a body is a POST under another name. HEAD needs its own option, or libcurl
  // would wait for a body. The size is given because a body may contain zero bytes.
  void setMethod() {
    if (request.method == "HEAD") {
      set(CURLOPT_NOBODY, 1L);
    } else if (request.method == "POST" || !request.body.empty()) {
      set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
      set(CURLOPT_POSTFIELDS, request.body.data());
    }
    if (request.method != "GET" && request.method != "HEAD" && request.method != "POST") {
      set(CURLOPT_CUSTOMREQUEST, request.method.c_str());
    }
  }
  void addHeader(const std::string& line) {
    // A line break would end this header and begin another line of the head.
    if (line.find_first_of("\r\n") != std::string::npos)
      throw InvalidArgument("a header of a web request has a line break");
    headerList.reset(curl_slist_append(headerList.release(), line.c_str()));
  }

  // Returning anything but the given size would make libcurl break off the transfer.
  static size_t takeHeader(char* text, size_t, size_t size, void* self) {
    static_cast<State*>(self)->addLine(std::string_view(text, size));
    return size;
  }
  void addLine(std::string_view line) {
    if (line.starts_with("HTTP/")) {
      // Each answer on the way, to a redirection for instance, begins anew.
      response = {};
      const size_t blank = line.find(' ');
      // From "HTTP/1.1 404 Not Found" this takes " 404".
      if (blank != std::string_view::npos) parseNumber(line.substr(blank, 4), response.status);
    } else if (const size_t colon = line.find(':'); colon != std::string_view::npos) {
      // Only the first colon divides, so values may contain more. Of headers with the same name
      // the last one stays.
      response.headers[lowerText(std::string(line.substr(0, colon)))] = trimText(line.substr(colon + 1));
    } else if (trimText(line).empty()) {
      // The blank line ends a head, but not always the final one: a 100 or a 302 with a location
      // is followed by another. A 304 without a location is final.
      const bool isRedirection = response.status / 100 == 3 && response.headers.contains("location");
      hasHead = response.status >= 200 && !isRedirection;
      if (hasHead) expected = response.contentLength();
    }
  }

  static size_t takeBody(char* bytes, size_t, size_t size, void* self) {
    auto& state = *static_cast<State*>(self);
    // libcurl keeps a refused piece and delivers it again after the pause, so it is not counted
    // yet. The buffer may exceed the limit by part of one piece.
    if (state.buffer.size() >= kMostBuffered) {
      state.isPaused = true;
      return CURL_WRITEFUNC_PAUSE;
    }
    state.buffer.append(bytes, size);
    state.received += static_cast<int64_t>(size);
    return size;
  }

  /// Lets the transfer go on until the test holds or it has ended, for at most that many seconds. What came before a
  /// failure is still handed out.
  template <class Test>
  void advance(double limit, Test test) {
    const Time start = std::chrono::steady_clock::now();
    while (!test()) {
      // fail only records the error; it is thrown here a round later, and again by later calls
      // whose test does not hold.
      if (failure) throw *failure;
      if (hasEnded) return;
      // The first limit counts from this call, the second from the start of the transfer: with 10
      // seconds per read and 60 in all, a read that begins at 55 has 5.
      const double left = std::min(secondsLeft(start, limit), secondsLeft(begin, request.wholeLimit));
      if (isAborted || (request.worker && request.worker->shouldStop())) {
        fail(HttpError::Kind::Aborted, "the request was aborted");
      } else if (left <= 0) {
        fail(HttpError::Kind::TimedOut, "the request timed out");
      } else {
        // Nobody wakes the wait when a thread is asked to stop.
        perform(test, static_cast<int>(std::min(left, request.worker ? 0.05 : 1.0) * 1000) + 1);
      }
    }
  }
  // The wait is at most 51 ms with a worker, whose wish to stop is looked at between waits, and
  // about a second otherwise. It is at least 1 ms, so that a nearly spent limit does not spin.
  template <class Test>
  void perform(Test test, int waitMilliseconds) {
    int count = 0;
    curl_multi_perform(multi.get(), &count);
    while (const CURLMsg* message = curl_multi_info_read(multi.get(), &count)) {
      if (message->msg != CURLMSG_DONE) continue;
      hasEnded = true;
      if (message->data.result != CURLE_OK) failTransfer(message->data.result);
    }
    // The callbacks may just have met the test; waiting then would only delay the caller.
    if (!hasEnded && !test()) curl_multi_poll(multi.get(), nullptr, 0, waitMilliseconds, nullptr);
  }
  static double secondsLeft(Time since, double limit) {
    // A limit of 0 or less means none.
    if (limit <= 0) return 1e9;
    return limit - std::chrono::duration<double>(std::chrono::steady_clock::now() - since).count();
  }

  void failTransfer(CURLcode code) {
    const HttpError::Kind kind = kindOf(code);
    // The buffer holds the more exact message when libcurl wrote one.
    std::string text = problem[0] ? problem : curl_easy_strerror(code);
    long cause = 0;
    curl_easy_getinfo(easy.get(), CURLINFO_OS_ERRNO, &cause);
    if (kind == HttpError::Kind::Connection && cause) text += concat(" (", std::strerror(static_cast<int>(cause)), ")");
    fail(kind, text);
  }
  void fail(HttpError::Kind kind, const std::string& cause) { failure.emplace(errorFor(kind, cause)); }
  HttpError errorFor(HttpError::Kind kind, const std::string& cause) const {
    // The query is cut off, so "list?id=7" appears as "list" in messages.
    return HttpError(kind, response.status, concat(request.url.substr(0, request.url.find('?')), ": ", cause));
  }

  HttpRequest request;
  HttpResponse response;
  std::string range, buffer, piece;
  // Both lists are declared before the transfer so that they are freed after it, as it still
  // points to them.
  Handle<curl_slist, curl_slist_free_all> headerList;
  Handle<curl_slist, curl_slist_free_all> detour;
  Handle<CURLM, curl_multi_cleanup> multi;
  Handle<CURL, curl_easy_cleanup> easy;
  char problem[CURL_ERROR_SIZE] = "";
  Time begin;
  bool hasBegun = false, hasHead = false, isPaused = false, hasEnded = false;
  std::optional<HttpError> failure;
  // These are atomic because other threads touch them; the rest belongs to the thread that reads.
  std::atomic<bool> isAborted{false};
  std::atomic<int64_t> received{0}, expected{-1};
};

HttpClient::HttpClient(HttpRequest request) : state_(std::make_unique<State>(std::move(request))) {}
HttpClient::~HttpClient() = default;

const HttpResponse& HttpClient::response() {
  State& state = *state_;
  if (!state.hasBegun) {
    state.hasBegun = true;
    state.begin = std::chrono::steady_clock::now();
    curl_multi_add_handle(state.multi.get(), state.easy.get());
  }
  state.advance(state.request.answerLimit, [&] { return state.hasHead; });
  // Thrown on each call, so read does not give out the body of such an answer.
  if (state.response.status < 400) return state.response;
  throw state.errorFor(HttpError::Kind::Status, concat("the server answered ", state.response.status));
}

// The view points into piece and holds until the next read or the end of the client. A most of 0
// gives an empty view, which looks like the end.
std::string_view HttpClient::read(size_t most) {
  response();
  State& state = *state_;
  if (state.buffer.empty() && state.isPaused) {
    // Cleared first, because resuming may deliver data within the call and pause the transfer
    // anew.
    state.isPaused = false;
    curl_easy_pause(state.easy.get(), CURLPAUSE_CONT);
  }
  state.advance(state.request.readLimit, [&] { return !state.buffer.empty(); });
  if (most >= state.buffer.size()) {
    state.piece = std::move(state.buffer);
    // A string that was moved from has no certain content.
    state.buffer.clear();
  } else {
    state.piece = state.buffer.substr(0, most);
    state.buffer.erase(0, most);
  }
  return state.piece;
}

std::string HttpClient::readAll(size_t limit) {
  std::string whole;
  for (std::string_view piece = read(); !piece.empty(); piece = read()) {
    // Compared with what is left, so no sum can overflow: with a limit of 100 and 90 bytes read, a
    // piece of 11 throws.
    if (piece.size() > limit - whole.size())
      throw state_->errorFor(HttpError::Kind::Broken, concat("the answer is larger than ", limit, " bytes"));
    whole += piece;
  }
  return whole;
}

void HttpClient::abort() noexcept {
  // Set before the wake-up, so that the loop finds it when its wait ends.
  state_->isAborted = true;
  curl_multi_wakeup(state_->multi.get());
}

int64_t HttpClient::received() const noexcept { return state_->received; }
int64_t HttpClient::expected() const noexcept { return state_->expected; }

std::string HttpClient::fetch(HttpRequest request) { return HttpClient(std::move(request)).readAll(); }

std::string HttpClient::escape(std::string_view text) {
  std::string escaped;
  for (const char c : text) {
    const bool isPlain = (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') ||
                         std::string_view("-_.~").find(c) != std::string_view::npos;
    if (isPlain) {
      escaped += c;
    } else {
      // A char may be negative and would give a wrong index. A space, 32, becomes "%20".
      const auto byte = static_cast<unsigned char>(c);
      escaped += {'%', "0123456789ABCDEF"[byte >> 4], "0123456789ABCDEF"[byte & 15]};
    }
  }
  return escaped;
}

}  // namespace engine

/*
 * Starts a web request and runs a coroutine on the game root that waits, frame by frame, for its
 * end or the deadline, then hands the bytes or kFailed to the callback. Text and texture requests
 * share this path; the texture one has a fixed time limit and turns the answer into a texture
 * first.
 */
#include "net/WWWRequest.h"

#include "core/start/GameRoot.h"
#include "core/tools/BrelmTools/Diagnostics.h"
#include "engine/device/WebRequest.h"
#include "engine/scene/Clock.h"

namespace brelm {
namespace {

constexpr int kTextureTimeOut = 10;

Ptr<WebRequest> startWebRequest(const std::string& url, const WWWRequest::Headers* headers, const MaybeText& body) {
  // Without headers the body is ignored; with headers but a missing body the request is still a
  // GET.
  if (!headers) return WebRequest::get(url);
  return WebRequest::start(
      {.url = url, .method = !body.isMissing() ? "POST" : "GET", .headers = *headers, .body = body});
}

/// Hands on the request that has succeeded in time, or none.
Routine WWWCoroutine(Ptr<WebRequest> request, int timeOut, Delegate<void(const Ptr<WebRequest>&)> done) {
  const double end = Clock::realTime() + timeOut;
  while (!request->isDone() && Clock::realTime() < end) co_yield nextFrame;
  // Noted before the callback, because that may release a finished request, which must not be
  // asked again below.
  const bool isUnderWay = !request->isDone();
  done(Clock::realTime() < end && request->error().empty() ? request : nullptr);
  // Letting go of it would cut it off, and a report that is merely slow would never arrive.
  while (isUnderWay && !request->isDone()) co_yield nextFrame;
}

}  // namespace

void WWWRequest::StartWWW(const std::string& url, const ReadWWW& callback, const Headers* headers,
                          const MaybeText& body, int timeOutSeconds) {
  GameRoot::StartMonoCoroutine(
      WWWCoroutine(startWebRequest(url, headers, body), timeOutSeconds, [callback](const Ptr<WebRequest>& answer) {
        if (callback) callback(answer ? answer->bytes() : kFailed);
      }));
}

void WWWRequest::StartWWWTexture(const std::string& url, const ReadWWWTexture& callback, const Headers* headers,
                                 const MaybeText& body) {
  GameRoot::StartMonoCoroutine(
      WWWCoroutine(startWebRequest(url, headers, body), kTextureTimeOut, [callback](const Ptr<WebRequest>& answer) {
        // Making the texture releases the request.
        const std::string text = answer ? answer->bytes() : kFailed;
        Ptr<Texture> texture;
        // A failed conversion leaves the texture null, and the callback then gets kFailed although
        // bytes had arrived.
        if (answer) guard([&] { texture = BrelmTools::CompressTex(answer); });
        if (callback) callback(texture ? text : kFailed, texture);
      }));
}

}  // namespace brelm

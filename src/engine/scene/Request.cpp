/*
 * Drives work that ends in a later frame. begin notes the start frame and puts the request into a
 * list of the process, which holds it until it is done; pollAll asks those that are due and
 * completes the ready ones. completeNow is the short way, through finish. Both ways end in
 * complete, the one place that sets done_, so the handlers run once.
 */
#include "engine/scene/Request.h"

#include <algorithm>
#include <vector>

#include "engine/base/Log.h"
#include "engine/base/ProcessState.h"
#include "engine/scene/Engine.h"
#include "engine/scene/FrameLoop.h"

namespace engine {
namespace {

struct Requests {
  std::vector<Ptr<Request>> underWay;
  int leastFrames = 1;
};

}  // namespace

void Request::setLeastFrames(int frames) { processState<Requests>().leastFrames = frames; }

void Request::begin() {
  startFrame_ = FrameLoop::number();
  processState<Requests>().underWay.push_back(this);
}

float Request::progress() const { return done_ ? 1 : std::clamp(workDone(), 0.0f, 0.99f); }

void Request::addCompleted(const Handler& handler) {
  if (done_) {
    handler(this);
  } else {
    completed_ += handler;
  }
}
void Request::removeCompleted(const Handler& handler) { completed_ -= handler; }

void Request::completeNow() {
  if (done_) return;
  // A handler may drop the last other reference, so the request is held until complete has
  // returned.
  const Ptr<Request> held(this);
  finish();
  complete();
}

void Request::complete() {
  // done_ is set before the handlers run: one that is added by a handler is called at once and not
  // stored in a list that nobody reads again.
  if (std::exchange(done_, true)) return;
  for (const Handler& handler : std::exchange(completed_, nullptr).split()) guard([&] { handler(this); }, this);
}

void Request::pollAll() {
  auto& requests = processState<Requests>();
  if (Engine::hasQuit()) {
    // After the quit nothing is completed here: the list is emptied, and only web requests are
    // polled once more.
    for (const auto& request : std::exchange(requests.underWay, {})) {
      if (request.raw()->kind_ == Kind::Web) request.raw()->poll();
    }
    return;
  }
  // Works on a list of its own, because a handler may begin a request and so make underWay grow
  // during the loop. With leastFrames 1, a request begun in frame 10 is due from frame 11 on.
  std::vector<Ptr<Request>> due;
  for (const auto& request : requests.underWay) {
    if (FrameLoop::number() >= request.raw()->startFrame_ + requests.leastFrames) due.push_back(request);
  }
  std::stable_sort(due.begin(), due.end(),
                   [](const auto& a, const auto& b) { return a.raw()->kind_ < b.raw()->kind_; });
  for (const auto& held : due) {
    Request& request = *held.raw();
    bool isReady = true;
    // A request that fails is over as well: whoever waits for it goes on, and finds no result.
    if (!request.done_) guard([&] { isReady = request.poll(); }, held);
    if (isReady) request.complete();
  }
  std::erase_if(requests.underWay, [](const auto& request) { return request.raw()->done_; });
}

}  // namespace engine

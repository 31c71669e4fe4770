#include "engine/scene/FrameLoop.h"

#include <algorithm>
#include <iterator>
#include <vector>

#include "engine/base/Log.h"
#include "engine/base/ProcessState.h"
#include "engine/base/Threads.h"
#include "engine/scene/Clock.h"
#include "engine/scene/Engine.h"
#include "engine/scene/FramePasses.h"
#include "engine/scene/FrameTimes.h"
#include "engine/scene/ObjectLife.h"
#include "engine/scene/Request.h"
#include "engine/scene/RoutineRunner.h"
#include "engine/scene/Scene.h"

namespace engine {
namespace {

struct AddedWork {
  int order;
  Delegate<void()> work;
};

struct FrameState {
  int number = 0;
  bool isDrawing = true;
  std::vector<AddedWork> added[static_cast<int>(FrameStep::CleanUp) + 1];
};

constexpr const char* kNames[] = {"events", "clocks",   "fixed steps",     "contacts",     "input",
                                  "frame",  "routines", "requests",        "animation",    "late frame",
                                  "panels", "drawing",  "debug interface", "end of frame", "clean-up"};
static_assert(std::size(kNames) == static_cast<int>(FrameStep::CleanUp) + 1);

std::vector<AddedWork>& addedTo(FrameStep step) { return processState<FrameState>().added[static_cast<int>(step)]; }

}  // namespace

void FrameLoop::add(FrameStep step, const Delegate<void()>& work, int order) {
  auto& added = addedTo(step);
  const auto place = std::upper_bound(added.begin(), added.end(), order,
                                      [](int wanted, const AddedWork& one) { return wanted < one.order; });
  added.insert(place, {order, work});
}

void FrameLoop::remove(FrameStep step, const Delegate<void()>& work) {
  std::erase_if(addedTo(step), [&](const AddedWork& one) { return one.work == work; });
}

void FrameLoop::setDrawing(bool drawing) { processState<FrameState>().isDrawing = drawing; }
bool FrameLoop::isDrawing() { return processState<FrameState>().isDrawing; }
int FrameLoop::number() { return processState<FrameState>().number; }

void FrameLoop::runAdded(FrameStep step) {
  if (addedTo(step).empty()) return;
  const FrameTimes::Part part(kNames[static_cast<int>(step)]);
  const std::vector<AddedWork> added = addedTo(step);
  for (const AddedWork& one : added) guard(one.work);
}

void FrameLoop::run() {
  const int number = ++processState<FrameState>().number;
  {
    const FrameTimes::Part part("between the steps");
    runSteps();
  }
  FrameTimes::endFrame(number);
}

void FrameLoop::runSteps() {
  MainThread::runPosted();
  runAdded(FrameStep::Events);
  if (Engine::hasQuit()) return Request::pollAll();

  Clock::beginFrame();
  runAdded(FrameStep::Clocks);

  FramePasses::startNew();
  while (Clock::takeFixedStep()) {
    FramePasses::startNew();
    FramePasses::run(Callback::FixedStep);
    runAdded(FrameStep::FixedStep);
    runAdded(FrameStep::Contacts);
  }

  runAdded(FrameStep::Input);

  FramePasses::startNew();
  FramePasses::run(Callback::Frame);
  runAdded(FrameStep::Frame);

  RoutineRunner::continueInFrame();
  runAdded(FrameStep::Routines);

  Request::pollAll();
  runAdded(FrameStep::Completions);

  runAdded(FrameStep::Animation);

  FramePasses::startNew();
  FramePasses::run(Callback::LateFrame);
  runAdded(FrameStep::LateFrame);
  runAdded(FrameStep::Panels);

  if (isDrawing()) runAdded(FrameStep::Render);

  FramePasses::run(Callback::DebugGui);
  runAdded(FrameStep::DebugGui);

  RoutineRunner::continueAtEnd();
  runAdded(FrameStep::EndOfFrame);

  ObjectLife::endDoomed();
  SceneSet::openAndClose();
  runAdded(FrameStep::CleanUp);
}

}  // namespace engine

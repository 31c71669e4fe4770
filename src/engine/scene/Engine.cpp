/*
 * Turns reports from the device into jobs for the main thread and runs frames until the program
 * has quit.
 */
#include "engine/scene/Engine.h"

#include <atomic>

#include "engine/base/ProcessState.h"
#include "engine/base/Threads.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/ObjectLife.h"
#include "engine/scene/Scene.h"

namespace engine {
namespace {

struct ProgramState {
  std::atomic<bool> hasQuit{false};
};

/// Calls every active component, at the beginning of the next frame.
template <class Call>
void tellAll(Call call) {
  // Holds its own copy of `call`, since the job runs after `tellAll` has returned.
  MainThread::post([call] {
    for (const auto& component : SceneObject::findComponents<Component>()) {
      // Tested just before each call, because an earlier callback may have destroyed or
      // deactivated this component.
      if (component && component->isActive()) runCallback(*component, [&] { call(*component); });
    }
  });
}

}  // namespace

void Engine::frame() {
  if (!hasQuit()) FrameLoop::run();
}
void Engine::reset() { resetProcessState(); }

void Engine::pause(bool paused) {
  tellAll([paused](Component& component) { component.onApplicationPause(paused); });
}
void Engine::focus(bool focused) {
  tellAll([focused](Component& component) { component.onApplicationFocus(focused); });
}
void Engine::lowMemory() {
  tellAll([](Component& component) { component.onLowMemory(); });
}

void Engine::quit() {
  tellAll([](Component& component) { component.onApplicationQuit(); });
  // Posted after the quit callbacks, which need the objects still alive. The flag is set last and
  // inside the job, so that `frame` still runs the frame that does this work and refuses only
  // later ones.
  MainThread::post([] {
    SceneSet::endAll();
    processState<ProgramState>().hasQuit = true;
  });
}
bool Engine::hasQuit() { return processState<ProgramState>().hasQuit; }

}  // namespace engine

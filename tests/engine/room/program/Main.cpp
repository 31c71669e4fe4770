// The room in a window, until that is closed. It tells what it hears, for the test that plays the person.
#include <chrono>
#include <cstdio>
#include <thread>

#include "engine/base/Threads.h"
#include "engine/desktop/Desktop.h"
#include "engine/device/Input.h"
#include "engine/room/dwellers/Room.h"
#include "engine/scene/Engine.h"

using namespace engine;

namespace {

void tellOfInput() {
  for (const Touch& touch : Input::touches()) {
    if (touch.phase == TouchPhase::Began) std::printf("A touch at %.0f, %.0f.\n", touch.position.x, touch.position.y);
    if (touch.phase == TouchPhase::Canceled) std::printf("The touch is canceled.\n");
  }
  if (Input::wentDown(Key::Escape)) std::puts("Escape.");
  if (!Input::typedText().empty()) std::printf("Typed: %s\n", Input::typedText().c_str());
  std::fflush(stdout);
}

}  // namespace

int main() {
  MainThread::claim();
  room::open();
  Desktop desktop("Room");
  while (!Engine::hasQuit()) {
    std::this_thread::sleep_for(std::chrono::milliseconds(16));
    desktop.frame();
    tellOfInput();
  }
  std::puts("Closed.");
}

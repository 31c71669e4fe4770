// showcase [--frames N] [--picture FILE] [--content FOLDER]
#include <chrono>
#include <csignal>
#include <cstdio>
#include <map>
#include <optional>
#include <thread>

#include "engine/base/Error.h"
#include "engine/base/Text.h"
#include "engine/base/Threads.h"
#include "engine/desktop/Desktop.h"
#include "engine/device/Input.h"
#include "engine/picture/FramePicture.h"
#include "engine/scene/Clock.h"
#include "engine/scene/Engine.h"
#include "showcase/Showcase.h"

using namespace engine;

namespace {

constexpr int kFramesInASecond = 60;

volatile std::sig_atomic_t isInterrupted = 0;

/// The room has no player; so one sees at least that the layer hears.
void tellOfInput() {
  for (const Touch& touch : Input::touches()) {
    if (touch.phase == TouchPhase::Began) std::printf("A touch at %.0f, %.0f.\n", touch.position.x, touch.position.y);
  }
  if (Input::wentDown(Key::Escape)) std::puts("Escape.");
  if (!Input::typedText().empty()) std::printf("Typed: %s\n", Input::typedText().c_str());
  std::fflush(stdout);
}

/// With a number of frames time passes evenly and without waiting, so that each run shows the same; without one it
/// passes as it does, in a window if there is a display, until somebody ends the program.
void run(int frames) {
  if (frames > 0) Clock::manual();
  std::optional<Desktop> desktop;
  if (frames == 0 && Desktop::isThere()) desktop.emplace("Showcase");
  auto next = std::chrono::steady_clock::now();
  for (int frame = 0; !Engine::hasQuit() && !isInterrupted && (frames == 0 || frame < frames); ++frame) {
    if (frames > 0) {
      Clock::advance(1.0 / kFramesInASecond);
    } else {
      std::this_thread::sleep_until(next += std::chrono::microseconds(1'000'000 / kFramesInASecond));
    }
    desktop ? desktop->frame() : Engine::frame();
    tellOfInput();
  }
}

void showcaseWith(std::map<std::string, std::string> options) {
  int32_t frames = 0;
  if (options.contains("--frames") && (!parseNumber(options["--frames"], frames) || frames < 1)) {
    throw InvalidArgument("--frames wants a number above 0, not " + options["--frames"]);
  }
  std::signal(SIGINT, [](int) { isInterrupted = 1; });
  MainThread::claim();
  showcase::open(options["--content"]);
  const std::string& picture = options["--picture"];
  if (!picture.empty()) FramePicture::prepare();
  run(frames);
  std::printf("The showcase ends after %d frames.\n", Clock::frameCount());
  if (!picture.empty()) FramePicture::save(picture);
}

}  // namespace

int main(int count, char** arguments) {
  try {
    std::map<std::string, std::string> options{{"--content", "content/showcase"}};
    for (int i = 1; i < count; i += 2) {
      const std::string name = arguments[i];
      if (name != "--frames" && name != "--picture" && name != "--content") {
        throw InvalidArgument("there is no option " + name);
      }
      if (i + 1 == count) throw InvalidArgument(name + " wants a value");
      options[name] = arguments[i + 1];
    }
    showcaseWith(options);
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}

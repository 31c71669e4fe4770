#include <chrono>
#include <csignal>
#include <cstdio>
#include <thread>

#include "client/Modules.h"
#include "client/Options.h"
#include "client/Stages.h"
#include "engine/base/Threads.h"
#include "engine/device/Device.h"
#include "engine/device/DeviceFacts.h"
#include "engine/device/FileStore.h"
#include "engine/picture/FramePicture.h"
#include "engine/scene/Clock.h"
#include "engine/scene/Engine.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Scene.h"

using namespace brelm;

namespace {

/// Somebody has ended the program from the keyboard.
volatile std::sig_atomic_t isInterrupted = 0;

void say(const std::string& line) {
  std::printf("%s\n", line.c_str());
  std::fflush(stdout);
}

/// What the platform does before the program's first scene.
void start(const Options& options) {
  MainThread::claim();
  FileStore::setFolder(FileStore::Folder::Package, options.package);
  if (!options.data.empty()) FileStore::setFolder(FileStore::Folder::Persistent, options.data);
  Layers::load(FileStore::read(options.package + "/layers.txt"));
  registerScene();
  registerDevice();
  registerModules();
  if (!SceneSet::open("GameRoot")) throw IoError("The package in " + options.package + " has no first scene");
}

/// Waits until the next frame is due at the rate that the game wants.
void waitForNextFrame() {
  const int wanted = DeviceFacts::current().targetFrameRate;
  static auto next = std::chrono::steady_clock::now();
  next = std::max(next + std::chrono::microseconds(1'000'000 / (wanted > 0 ? wanted : 60)),
                  std::chrono::steady_clock::now());
  std::this_thread::sleep_until(next);
}

int run(const Options& options) {
  start(options);
  std::signal(SIGINT, [](int) { isInterrupted = 1; });
  if (!options.picture.empty()) FramePicture::prepare();
  Stages stages;
  int frame = 0;
  for (; !Engine::hasQuit() && !isInterrupted && frame != options.frames; ++frame) {
    Engine::frame();
    for (const std::string& stage : stages.Look()) say(concat("Frame ", Clock::frameCount(), ": ", stage));
    waitForNextFrame();
  }
  say(concat("The client ends after ", frame, " frames."));
  if (!options.picture.empty()) FramePicture::save(options.picture);
  // Whoever still works beside the frames has to end before the program does.
  if (!Engine::hasQuit()) {
    Engine::quit();
    Engine::frame();
  }
  if (const std::string missing = pendingSummary(); !missing.empty()) say("Called, but not built yet:\n" + missing);
  return options.frames && !stages.AreDone() ? 1 : 0;
}

}  // namespace

int main(int count, char** arguments) {
  try {
    const Options options = Options::Read({arguments + 1, static_cast<size_t>(count - 1)});
    if (options.help) return std::fputs(Options::kHelp, stdout), 0;
    return run(options);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}

#pragma once

namespace engine {

/// The program's handle on the layer: `while (!Engine::hasQuit()) Engine::frame();`
class Engine {
 public:
  /// Runs one whole frame; see FrameStep.
  static void frame();
  /// Puts every state of the process back to how it began. For tests.
  static void reset();

  // What the device reports, from any thread; active components hear of it at the beginning of the next frame.
  static void pause(bool paused);
  static void focus(bool focused);
  static void lowMemory();
  /// The next frame tells every active component that the application quits, destroys all objects, breaks off all web
  /// requests, and is the last.
  static void quit();
  static bool hasQuit();
};

/// Registers the classes of this folder.
void registerScene();

}  // namespace engine

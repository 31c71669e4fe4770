#pragma once
#include <memory>
#include <string>

namespace engine {

class DesktopWindow;
class Loudspeaker;

/// Screen, keys, mouse and sound of the machine that the program runs on, as far as it has them. It only shows what the
/// layer holds and feeds `Input`: the game runs the same without it.
///
///   Desktop desktop("Title");
///   while (!Engine::hasQuit()) desktop.frame();
class Desktop {
 public:
  /// Whether there is a display to open a window on.
  static bool isThere();

  /// Throws IoError when no window can be opened. Without a sound device it stays silent.
  explicit Desktop(const std::string& title);
  ~Desktop();

  /// One frame of the layer: what the person did goes in before it, its picture and sounds go out after it.
  void frame();

 private:
  std::unique_ptr<DesktopWindow> window_;
  std::unique_ptr<Loudspeaker> loudspeaker_;
};

}  // namespace engine

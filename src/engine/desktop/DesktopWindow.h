#pragma once
#include <chrono>
#include <string>

#include "engine/math/Vector2.h"

struct SDL_Window;
union SDL_Event;

namespace engine {

/// The device's screen in a window of any size, and the mouse on it as one finger.
class DesktopWindow {
 public:
  /// Throws IoError.
  explicit DesktopWindow(const std::string& title);
  ~DesktopWindow();
  DesktopWindow(const DesktopWindow&) = delete;

  /// Hands what the person has done to `Input` and `Engine`. Closing the window quits.
  void takeEvents();
  /// Paints the last frame. A slow painter leaves frames out, so that the game keeps a third of the machine's time.
  void show();

 private:
  void take(const SDL_Event& event);
  void takeButton(int button, bool isDown, const Vector2& place);
  /// From the window's pixels to those of the screen, which count from the bottom.
  Vector2 onScreen(int x, int y) const;

  SDL_Window* window_ = nullptr;
  bool isTouching_ = false;
  std::chrono::steady_clock::time_point nextPicture_;
};

}  // namespace engine

#pragma once
#include <string>

#include "engine/math/Vector2.h"
#include "engine/picture/FramePainter.h"

struct SDL_Window;
union SDL_Event;

namespace engine {

enum class Key;

/// The device's screen in a window of any size, and the mouse on it as one finger.
class DesktopWindow {
 public:
  /// Throws IoError.
  explicit DesktopWindow(const std::string& title);
  ~DesktopWindow();
  DesktopWindow(const DesktopWindow&) = delete;

  /// Hands what the person has done to `Input` and `Engine`. Closing the window quits.
  void takeEvents();
  /// Shows the picture that has become ready, and lets the last frame be painted beside the next one. A slow painter
  /// leaves frames out.
  void show();

 private:
  void take(const SDL_Event& event);
  void takeKey(Key key, bool isDown, bool isRepeated);
  void takeButton(int button, bool isDown, const Vector2& place);
  void letGo();
  void lay(const Image& image);
  /// From the window's pixels to those of the screen, which count from the bottom.
  Vector2 onScreen(int x, int y) const;

  SDL_Window* window_ = nullptr;
  bool isTouching_ = false;
  /// A held key since the last frame.
  bool hasRepeated_ = false;
  FramePainter painter_;
};

}  // namespace engine

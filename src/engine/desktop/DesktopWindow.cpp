#include "engine/desktop/DesktopWindow.h"

#include <SDL2/SDL.h>

#include <optional>

#include "engine/base/Error.h"
#include "engine/data/ImageFile.h"
#include "engine/device/DeviceFacts.h"
#include "engine/device/Input.h"
#include "engine/picture/FramePicture.h"
#include "engine/scene/Engine.h"

namespace engine {
namespace {

/// Keys go by their place on the keyboard: W, A, S and D lie together in every country.
std::optional<Key> keyAt(SDL_Scancode code) {
  struct Run {
    SDL_Scancode first;
    int count;
    Key key;
  };
  constexpr Run kRuns[] = {{SDL_SCANCODE_A, 26, Key::A},          {SDL_SCANCODE_1, 9, Key::Digit1},
                           {SDL_SCANCODE_0, 1, Key::Digit0},      {SDL_SCANCODE_F1, 12, Key::F1},
                           {SDL_SCANCODE_LEFT, 1, Key::Left},     {SDL_SCANCODE_RIGHT, 1, Key::Right},
                           {SDL_SCANCODE_UP, 1, Key::Up},         {SDL_SCANCODE_DOWN, 1, Key::Down},
                           {SDL_SCANCODE_HOME, 1, Key::Home},     {SDL_SCANCODE_END, 1, Key::End},
                           {SDL_SCANCODE_TAB, 1, Key::Tab},       {SDL_SCANCODE_SPACE, 1, Key::Space},
                           {SDL_SCANCODE_RETURN, 1, Key::Return}, {SDL_SCANCODE_KP_ENTER, 1, Key::Return},
                           {SDL_SCANCODE_ESCAPE, 1, Key::Escape}, {SDL_SCANCODE_BACKSPACE, 1, Key::Backspace},
                           {SDL_SCANCODE_DELETE, 1, Key::Delete}, {SDL_SCANCODE_LSHIFT, 1, Key::Shift},
                           {SDL_SCANCODE_RSHIFT, 1, Key::Shift},  {SDL_SCANCODE_LCTRL, 1, Key::Control},
                           {SDL_SCANCODE_RCTRL, 1, Key::Control}, {SDL_SCANCODE_LALT, 1, Key::Alt},
                           {SDL_SCANCODE_RALT, 1, Key::Alt}};
  for (const Run& run : kRuns) {
    const int place = code - run.first;
    if (place >= 0 && place < run.count) return static_cast<Key>(static_cast<int>(run.key) + place);
  }
  return {};
}

/// Where the screen lies in the window: as large as it fits, in the middle.
SDL_Rect placeOfScreen(SDL_Window* window) {
  const DeviceFacts& device = DeviceFacts::current();
  int width = 0, height = 0;
  SDL_GetWindowSize(window, &width, &height);
  const int fitted = std::max(1, std::min(width, height * device.screenWidth / device.screenHeight));
  const int tall = std::max(1, fitted * device.screenHeight / device.screenWidth);
  return {(width - fitted) / 2, (height - tall) / 2, fitted, tall};
}

/// As large as the device's screen, where the person's has room for that. Null where nothing could be seen of it.
SDL_Window* openWindow(const std::string& title) {
  const bool isWayland = std::string_view(SDL_GetCurrentVideoDriver()) == "wayland";
  // The picture is ready: no graphics card could help. But Wayland shows only what comes through one.
  SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, isWayland ? "1" : "0");
  constexpr int kTitleBar = 40;
  const DeviceFacts& device = DeviceFacts::current();
  SDL_Rect room{0, 0, device.screenWidth, device.screenHeight};
  SDL_GetDisplayUsableBounds(0, &room);
  const bool fits = device.screenWidth <= room.w && device.screenHeight + kTitleBar <= room.h;
  // Wayland would end a program whose first picture is not as large as that makes the window.
  const uint32_t maximized = fits || isWayland ? 0 : SDL_WINDOW_MAXIMIZED;
  SDL_Window* window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                        std::min(room.w, device.screenWidth), std::min(room.h, device.screenHeight),
                                        SDL_WINDOW_RESIZABLE | maximized);
  return window && SDL_GetWindowSurface(window) ? window : nullptr;
}

}  // namespace

DesktopWindow::DesktopWindow(const std::string& title) {
  // The program has its own answer to signals.
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
  SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
  // The library would otherwise draw where nobody looks when the display does not answer.
  SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "x11,wayland", SDL_HINT_DEFAULT);
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) == 0) window_ = openWindow(title);
  if (!window_) {
    throw IoError(concat("No window can be opened (", SDL_GetError(),
                         "). Please set DISPLAY to a screen that answers, or to nothing for a run without a window"));
  }
  FramePicture::prepare();
}

DesktopWindow::~DesktopWindow() {
  SDL_DestroyWindow(window_);
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

// ---- In

void DesktopWindow::takeEvents() {
  hasRepeated_ = false;
  for (SDL_Event event; SDL_PollEvent(&event);) take(event);
}

void DesktopWindow::take(const SDL_Event& event) {
  constexpr float kTurnOfANotch = 0.1f;
  switch (event.type) {
    case SDL_QUIT:
      return Engine::quit();
    case SDL_WINDOWEVENT:
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) Engine::focus(true);
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) letGo(), Engine::focus(false);
      return;
    case SDL_KEYDOWN:
    case SDL_KEYUP:
      if (const auto key = keyAt(event.key.keysym.scancode)) takeKey(*key, event.type == SDL_KEYDOWN, event.key.repeat);
      return;
    case SDL_TEXTINPUT:
      return Input::type(event.text.text);
    case SDL_MOUSEWHEEL:
      return Input::turn("Mouse ScrollWheel", event.wheel.preciseY * kTurnOfANotch);
    case SDL_MOUSEMOTION: {
      const Vector2 place = onScreen(event.motion.x, event.motion.y);
      return isTouching_ ? Input::touch(0, TouchPhase::Moved, place) : Input::moveMouse(place);
    }
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
      return takeButton(event.button.button, event.type == SDL_MOUSEBUTTONDOWN,
                        onScreen(event.button.x, event.button.y));
  }
}

void DesktopWindow::takeKey(Key key, bool isDown, bool isRepeated) {
  if (isRepeated) {
    // Only deleting goes on while the key is held, which goes up and down for that. What comes faster than the frames
    // can take it is left out: it would go on after the hand has left.
    if (key != Key::Backspace || !Input::isHeld(key) || std::exchange(hasRepeated_, true)) return;
    Input::release(key);
  }
  isDown ? Input::press(key) : Input::release(key);
}

/// Whatever the hand does now is not meant for the game. The library lifts the keys by itself.
void DesktopWindow::letGo() {
  if (std::exchange(isTouching_, false)) Input::touch(0, TouchPhase::Canceled, Input::mousePosition());
  for (const Key button : {Key::MouseRight, Key::MouseMiddle}) Input::release(button);
}

void DesktopWindow::takeButton(int button, bool isDown, const Vector2& place) {
  if (button == SDL_BUTTON_LEFT) {
    if (std::exchange(isTouching_, isDown) != isDown)
      Input::touch(0, isDown ? TouchPhase::Began : TouchPhase::Ended, place);
  } else if (button == SDL_BUTTON_RIGHT || button == SDL_BUTTON_MIDDLE) {
    const Key key = button == SDL_BUTTON_RIGHT ? Key::MouseRight : Key::MouseMiddle;
    isDown ? Input::press(key) : Input::release(key);
  }
}

Vector2 DesktopWindow::onScreen(int x, int y) const {
  const SDL_Rect place = placeOfScreen(window_);
  const float scale = static_cast<float>(DeviceFacts::current().screenWidth) / static_cast<float>(place.w);
  return Vector2(static_cast<float>(x - place.x), static_cast<float>(place.y + place.h - 1 - y)) * scale;
}

// ---- Out

void DesktopWindow::show() {
  if (painter_.isBusy()) return;
  if (painter_.picture()) lay(*painter_.picture());
  painter_.begin();
}

void DesktopWindow::lay(const Image& image) {
  SDL_Surface* target = SDL_GetWindowSurface(window_);
  if (!target) return;
  SDL_Surface* picture = SDL_CreateRGBSurfaceWithFormatFrom(const_cast<uint8_t*>(image.pixels.data()), image.width,
                                                            image.height, 32, image.width * 4, SDL_PIXELFORMAT_RGBA32);
  SDL_SetSurfaceBlendMode(picture, SDL_BLENDMODE_NONE);
  SDL_Rect place = placeOfScreen(window_);
  if (place.w != target->w || place.h != target->h) SDL_FillRect(target, nullptr, 0);
  SDL_BlitScaled(picture, nullptr, target, &place);
  SDL_FreeSurface(picture);
  SDL_UpdateWindowSurface(window_);
}

}  // namespace engine

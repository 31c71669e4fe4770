#include "engine/desktop/Desktop.h"

#include <cstdlib>

#include "engine/desktop/DesktopWindow.h"
#include "engine/desktop/Loudspeaker.h"
#include "engine/scene/Engine.h"

namespace engine {

bool Desktop::isThere() {
  const auto isSet = [](const char* name) { return std::getenv(name) && *std::getenv(name); };
  return isSet("DISPLAY") || isSet("WAYLAND_DISPLAY");
}

Desktop::Desktop(const std::string& title)
    : window_(std::make_unique<DesktopWindow>(title)), loudspeaker_(std::make_unique<Loudspeaker>()) {}

Desktop::~Desktop() = default;

void Desktop::frame() {
  window_->takeEvents();
  Engine::frame();
  loudspeaker_->follow();
  if (!Engine::hasQuit()) window_->show();
}

}  // namespace engine

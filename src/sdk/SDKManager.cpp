#include "sdk/SDKManager.h"

#include "engine/scene/Engine.h"

namespace brelm {

void SDKManager::QuitGame() { Engine::quit(); }

}  // namespace brelm

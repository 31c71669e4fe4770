/*
 * Runs the script once on start, calls its "open" and keeps its "tick", which every frame calls
 * before the environment's own.
 */
#include "engine/room/dwellers/Scripted.h"

#include "engine/scene/Clock.h"
#include "engine/scene/SceneObject.h"
#include "engine/script/ScriptEnvironment.h"

namespace room {

// Stands here because the header only declares the two script classes.
Scripted::~Scripted() = default;

void Scripted::onStart() {
  environment_ = make<ScriptEnvironment>();
  const auto module = as<ScriptTable>(environment_->run(script->bytes(), script->path()).object());
  module->findFunction("open")->invoke<void>(object());
  tick_ = module->findFunction("tick");
}

void Scripted::onFrame() {
  tick_->invoke<void>(Clock::time());
  environment_->tick();
}

}  // namespace room

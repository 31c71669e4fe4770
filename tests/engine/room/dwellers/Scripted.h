#pragma once
#include "engine/assets/DataFile.h"
#include "engine/scene/Component.h"

namespace engine {
class ScriptEnvironment;
class ScriptFunction;
}  // namespace engine

namespace room {
using namespace engine;

/// Leaves its object to a script. That returns a table with `open(object)`, called once, and `tick(seconds)`, called in
/// every frame with the time since the start.
class Scripted : public Component {
 public:
  ~Scripted() override;

  Ptr<DataFile> script;

  void onStart() override;
  void onFrame() override;

 private:
  Ptr<ScriptEnvironment> environment_;
  Ptr<ScriptFunction> tick_;
};

}  // namespace room

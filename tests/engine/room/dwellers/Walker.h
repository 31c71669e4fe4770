#pragma once
#include "engine/assets/DataFile.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"
#include "engine/trees/TreeAgent.h"

namespace room {
using namespace engine;

/// Does what its behaviour tree says. The animator shows whether it walks.
class Walker : public Component, public TreeAgent {
 public:
  Ptr<DataFile> tree;
  /// Units in a second.
  float speed = 1;

  /// One step towards the place; true once it is there.
  bool walkTo(const Vector3& place);

  void onEnable() override;
  void onFrame() override;
  void onDisable() override;
};

/// The component, and what trees can say here: the standard tasks and WalkTo.
void registerWalker();

}  // namespace room

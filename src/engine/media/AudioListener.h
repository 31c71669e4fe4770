#pragma once
#include "engine/render/Active.h"
#include "engine/scene/Component.h"

namespace engine {

/// The ear of the player: sounds are heard as they are where its object stands.
class AudioListener : public Component {
 public:
  void onEnable() override { Active<AudioListener>::add(this); }
  void onDisable() override { Active<AudioListener>::remove(this); }
};

}  // namespace engine

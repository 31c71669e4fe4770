#pragma once
#include "engine/scene/Component.h"

namespace engine {

/// Gives the widget or panel of its object an opacity, in every frame: for who animates many of them by a plain value.
class UiAnimatedAlpha : public Component {
 public:
  float alpha = 1;
  void onLateFrame() override;
};

}  // namespace engine

#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace brelm {

/// A part of an effect that comes after a delay.
class BrelmDelayShowFx : public Component {
 public:
  /// What is left of the delay is dropped.
  void SetIgnoreDelayTime();

  float m_speed = 1;
  bool m_pause = false;
};

/// One that goes after a delay.
class BrelmDelayDeathFx : public Component {
 public:
  void SetIgnoreDelayTime();

  float m_speed = 1;
  bool m_pause = false;
};

}  // namespace brelm

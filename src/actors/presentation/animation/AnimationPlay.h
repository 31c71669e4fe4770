#pragma once
#include "Ground.h"

namespace brelm {

/// How a state is to be played; name what differs:
///
///   animation->PlayAnimator("attack", 1, {.callback = done, .fade = 0.1f});
struct AnimationPlay {
  /// Where it begins, as a part of its length.
  float process = 0;
  /// The model moves from now on even while nobody sees it.
  bool isNoCullMode = false;
  /// Called once, when the state is past `callBackProcess`; any later request takes its place.
  Delegate<void()> callback = nullptr;
  /// As a part of the length of the state before.
  float fade = 0;
  float callBackProcess = 0.99f;
  /// The state that plays already is begun like any other.
  bool bForce = false;
  /// The idle state that follows is faded to.
  bool nextIdleFade = false;
  /// Without it the state that plays already just runs on.
  bool playAgain = true;
  /// For actors: the state carries the actor during the fade as well.
  bool ignoreMoveWhenFade = false;
};

}  // namespace brelm

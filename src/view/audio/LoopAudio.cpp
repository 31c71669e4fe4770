/*
 * Adds up frame time while enabled and plays the source again whenever loopTime is reached.
 */
#include "view/audio/LoopAudio.h"

#include "engine/media/AudioClip.h"
#include "engine/scene/Clock.h"
#include "engine/scene/SceneObject.h"

namespace brelm {

void LoopAudio::onEnable() {
  if (!audioSource) audioSource = object()->component<AudioSource>();
  if (!audioSource || !audioSource->clip()) setEnabled(false);
  // Each enabling begins a full wait; time from before a disabling does not count.
  currentTime = 0;
  if (Shared().callBack) Shared().callBack(this, audioSource, groupName);
}

void LoopAudio::onFrame() {
  if (!audioSource || audioSource->loop) return;
  currentTime += Clock::delta();
  if (currentTime < loopTime) return;
  audioSource->play();
  currentTime = 0;
}

}  // namespace brelm

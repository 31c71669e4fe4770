#include "view/audio/playback/AudioPlayItem.h"

#include "engine/scene/Clock.h"
#include "engine/scene/SceneObject.h"

namespace brelm {

bool AudioFadeItem::UpdateAndCheckEnd(AudioSource& source) const {
  source.volume += diff * Clock::delta();
  // A fade without a way has arrived, whoever has set the volume since.
  if (diff < 0 ? source.volume > right : diff > 0 && source.volume < right) return false;
  source.volume = right;
  return true;
}

AudioPlayItem::AudioPlayItem(const Ptr<Transform>& root) {
  const Ptr<SceneObject> object = SceneObject::create("", root);
  m_trans = object->transform();
  m_source = object->addComponent<AudioSource>();
}

}  // namespace brelm

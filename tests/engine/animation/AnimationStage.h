#pragma once
#include "engine/animation/Animation.h"
#include "engine/animation/AnimationClip.h"
#include "engine/assets/AssetStore.h"
#include "engine/render/Render.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/testing/TestStage.h"

namespace engine {

/// A stage on which models move. Clips are one second long unless they say otherwise.
class AnimationStage : public TestStage {
 public:
  AnimationStage() {
    registerAssets();
    registerRender();
    registerAnimation();
  }

  template <class T = AnimationClip>
  static Ptr<T> file(const std::string& path, const std::string& text) {
    AssetStore::addFile(path, text);
    return AssetStore::load<T>(path);
  }
};

/// Notes the calls of clips; after "bye" its object is gone, and at "blink" it is off for a moment.
class Ear : public Component {
 public:
  void playAudio(const std::string& sound) {
    TestStage::note(sound);
    if (sound == "bye") destroyNow(object());
    if (sound == "blink") object()->setActive(false), object()->setActive(true);
  }
  static void add() { registerComponent<Ear>("Ear").method("PlayAudio", &Ear::playAudio); }
};

}  // namespace engine

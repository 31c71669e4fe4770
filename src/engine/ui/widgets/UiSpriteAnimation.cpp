#include "engine/ui/widgets/UiSpriteAnimation.h"

#include "engine/scene/Clock.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/widgets/UiAtlas.h"
#include "engine/ui/widgets/UiSprite.h"

namespace engine {

void UiSpriteAnimation::setFrames(const List<std::string>& frames) {
  frames_ = frames;
  restart();
}
void UiSpriteAnimation::setNamePrefix(const std::string& prefix) {
  namePrefix_ = prefix;
  frames_.clear();
  restart();
}

void UiSpriteAnimation::restart() {
  playing_ = true;
  index_ = 0;
  elapsed_ = 0;
}

/// The pictures of the atlas that the prefix stands for.
void UiSpriteAnimation::findFrames(const UiSprite& sprite) {
  if (!sprite.atlas()) return;
  for (const auto& [name, data] : sprite.atlas()->sprites()) {
    if (name.starts_with(namePrefix_)) frames_.add(name);
  }
  frames_.sort();
}

void UiSpriteAnimation::onFrame() {
  const auto sprite = object()->component<UiSprite>();
  if (!playing_ || !sprite || framesPerSecond <= 0) return;
  if (frames_.empty()) findFrames(*sprite);
  if (frames_.empty()) return;
  elapsed_ += Clock::unscaledDelta() * static_cast<float>(framesPerSecond);
  const int steps = static_cast<int>(elapsed_);
  elapsed_ -= static_cast<float>(steps);
  index_ += steps;
  if (index_ >= frames_.count()) {
    playing_ = loops;
    index_ = loops ? index_ % frames_.count() : frames_.count() - 1;
  }
  sprite->setSpriteName(frames_[index_]);
  if (isPixelPerfect) sprite->makePixelPerfect();
}

}  // namespace engine

#include "engine/ui/text/UiTypewriter.h"

#include "engine/scene/Clock.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/text/UiLabel.h"

namespace engine {

void UiTypewriter::restart() {
  isWriting_ = true;
  elapsed_ = 0;
  show(0);
}

void UiTypewriter::finish() {
  if (!isWriting_) return;
  isWriting_ = false;
  show(-1);
  onFinished->call();
}

void UiTypewriter::onDisable() {
  isWriting_ = false;
  show(-1);
}

void UiTypewriter::show(int characters) const {
  if (const auto label = object()->component<UiLabel>()) label->setShownCharacters(characters);
}

void UiTypewriter::onFrame() {
  if (!isWriting_) return;
  const auto label = object()->component<UiLabel>();
  elapsed_ += Clock::unscaledDelta();
  const float written = elapsed_ * static_cast<float>(charactersPerSecond);
  const int whole = label ? static_cast<int>(label->layout().glyphs().size()) : 0;
  if (charactersPerSecond <= 0 || written >= static_cast<float>(whole)) return finish();
  show(static_cast<int>(written));
}

}  // namespace engine

/*
 * Each clip asset copies its text number into a new behaviour, which hands it to the DllBridge
 * callback when play begins.
 */
#include "view/lighting/tracks/TextPlayableTrack.h"

#include "core/events/DllBridge.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/text/UiLabel.h"

namespace brelm {

void TextPlayableBehaviour::onPlay() {
  // Numbers below 1 stand for no line, and without a handler nothing happens.
  if (const auto handler = DllBridge::TextPlayableCallback(); handler && TextId > 0) handler(TextId);
}

void TextPlayableBehaviour::FindTextContent() {
  if (const auto text = subText ? nullptr : SceneObject::find("Canvas/Text")) subText = text->component<UiLabel>();
}

Ptr<TimelineBehaviour> TextPlayableAssert::createBehaviour(const Ptr<SceneObject>&) {
  const auto behaviour = make<TextPlayableBehaviour>();
  behaviour->TextId = textId;
  return behaviour;
}

}  // namespace brelm

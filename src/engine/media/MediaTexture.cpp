/*
 * Hands the player's picture to the widget in the late part of the frame, but only when it is
 * another picture than the one shown last.
 */
#include "engine/media/MediaTexture.h"

#include "engine/media/MediaPlayer.h"
#include "engine/ui/widgets/UiTexture.h"

namespace engine {

void MediaTexture::onLateFrame() {
  const Ptr<Texture> picture = player ? player->picture() : nullptr;
  if (!picture || !widget || picture == shown_) return;
  shown_ = picture;
  widget->setMainTexture(picture);
  if (fit) fit(picture, widget);
}

}  // namespace engine

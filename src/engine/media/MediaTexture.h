#pragma once
#include "engine/base/Delegate.h"
#include "engine/scene/Component.h"

namespace engine {

class MediaPlayer;
class Texture;
class UiTexture;

/// Shows the pictures of a MediaPlayer on a widget.
class MediaTexture : public Component {
 public:
  Ptr<MediaPlayer> player;
  Ptr<UiTexture> widget;
  /// Called after each new picture, so that the widget can take its shape.
  Delegate<void(const Ptr<Texture>&, const Ptr<UiTexture>&)> fit;

  void onLateFrame() override;

 private:
  Ptr<Texture> shown_;
};

}  // namespace engine

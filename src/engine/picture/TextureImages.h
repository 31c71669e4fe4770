#pragma once
#include <memory>

#include "engine/data/ImageFile.h"

namespace engine {

class Texture;

/// The pictures of textures, made anew only when their content has changed. Inner part of this folder.
class TextureImages {
 public:
  /// Of size 0 when there are only compressed blocks.
  static std::shared_ptr<const Image> of(const Texture& texture);
  /// To be called after each picture: what no picture has shown for a while goes.
  static void age();
};

}  // namespace engine

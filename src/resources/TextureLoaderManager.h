#pragma once
#include "core/systems/TSingleton.h"

namespace engine {
class Texture;
}

namespace brelm {

/// Loads single textures.
class TextureLoaderManager : public TSingleton<TextureLoaderManager> {
 public:
  /// None when there is no such texture.
  Ptr<Texture> LoadTexture(const std::string& path);
};

}  // namespace brelm

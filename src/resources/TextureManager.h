#pragma once
#include "core/systems/TSingleton.h"

namespace brelm {

/// Finds the textures and atlases of windows by name.
class TextureManager : public TSingleton<TextureManager> {
 public:
  /// Reads the paths that belong to the names.
  void LoadTextureList();
};

}  // namespace brelm

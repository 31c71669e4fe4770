#pragma once
#include <string>

#include "engine/base/Delegate.h"

namespace engine {

class Font;
class Shader;
class Texture;
class UiAtlas;
class UiFont;

/// How widgets get what they only know by name. The game installs these; without them only shaders are found.
class UiLookup {
 public:
  static UiLookup& current();

  Delegate<Ptr<Font>(const std::string& name)> font;
  Delegate<Ptr<UiFont>(const std::string& name)> bitmapFont;
  Delegate<Ptr<UiAtlas>(const std::string& name)> atlas;
  Delegate<Ptr<Texture>(const std::string& name)> texture;
  Delegate<Ptr<Shader>(const std::string& name)> shader;

  /// What the shader callback gives, else the shader of that name, else the one that all widgets can be drawn with.
  Ptr<Shader> findShader(const std::string& name) const;

  /// Forgets what widgets of all kinds share and could make again: home positions of hidden nodes and spare draws.
  static void clearCaches();
};

}  // namespace engine

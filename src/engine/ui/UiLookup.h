#pragma once
#include <string>

#include "engine/base/Delegate.h"

namespace engine {

class Font;
class Shader;
class Texture;
class UiAtlas;
class UiFont;

/// Something that a widget was given, or knows by its name and looks up when it first needs it.
template <class T>
class UiNamed {
 public:
  using Lookup = Delegate<Ptr<T>(const std::string& name)>;

  const Ptr<T>& get(const Lookup& lookup) const {
    // What was found and has gone since is looked up again, what was not found isn't.
    const bool isDue = !isAsked_ || found_.identity();
    if (!found_ && isDue && !name_.empty() && lookup) {
      isAsked_ = true;
      found_ = lookup(name_);
    }
    return found_;
  }
  void set(const Ptr<T>& thing) { found_ = thing; }
  const std::string& name() const noexcept { return name_; }
  void setName(const std::string& name) {
    name_ = name;
    found_ = nullptr;
    isAsked_ = false;
  }

 private:
  std::string name_;
  mutable Ptr<T> found_;
  mutable bool isAsked_ = false;
};

/// How widgets get what they only know by name. The game installs these; without them only shaders are found.
class UiLookup {
 public:
  static UiLookup& current();

  UiNamed<Font>::Lookup font;
  UiNamed<UiFont>::Lookup bitmapFont;
  UiNamed<UiAtlas>::Lookup atlas;
  UiNamed<Texture>::Lookup texture;
  UiNamed<Shader>::Lookup shader;

  /// What the shader callback gives, else the shader of that name, else the one that all widgets can be drawn with.
  Ptr<Shader> findShader(const std::string& name) const;

  /// Forgets what widgets share and no longer need: home positions, except those of nodes that are hidden now.
  static void clearCaches();
};

}  // namespace engine

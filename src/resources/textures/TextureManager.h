#pragma once
#include "core/systems/TSingleton.h"
#include "resources/ResourceTypes.h"

namespace engine {
class Font;
class Texture;
class UiAtlas;
class UiFont;
class UiSprite;
}  // namespace engine

namespace brelm {

/// Finds the textures, atlases and fonts of windows by their short names, in the player's language where there is such
/// a variant. Widgets look theirs up through it. A name that the list of textures does not know gives none, and its
/// callback is never called.
class TextureManager : public TSingleton<TextureManager> {
 public:
  /// Paths by name, in the order of the list.
  using NameTable = OrderedMap<std::string, std::string>;

  TextureManager() { Init(); }
  void Init();
  /// Reads the paths that belong to the names; without a list there are no names.
  void LoadTextureList();
  /// Lets go of all textures. Names and atlases stay.
  void Clear();
  static void ClearInstance();

  /// The name of the variant in the player's language.
  static std::string FixTextureName(const std::string& name);
  static std::string FixAtlasName(const std::string& name) { return FixTextureName(name); }

  // ---- Textures

  /// Knows no languages. A texture that could not be loaded is not tried again before the next `Clear`.
  Ptr<Texture> LoadTexture(const std::string& name);
  /// The callback gets the name in place of the path. A monster's texture is named by its file in the folder of skins.
  void LoadTextureAsync(const std::string& name, const ResourceLoadedSuccessCallbackWithParam& callBack,
                        const Ptr<Object>& callbackCustomParam = nullptr, int localValue = 0, bool isMonster = false,
                        JobPriority priority = JobPriority::UI_Normal, bool rightNow = false);
  /// For the screens of the update. A failure is logged.
  Ptr<Texture> LoadVerUpdateTexture(const std::string& name);

  // ---- Atlases; once loaded they stay

  Ptr<UiAtlas> GetUIAtlas(const std::string& name);
  Ptr<UiAtlas> LoadUIAtlas(const std::string& name);
  std::string GetUIAtlasPath(const std::string& atlasName) const { return m_UIAtlasDic.valueOr(atlasName, ""); }
  void PreloadUIAtlas();
  /// The first atlas that has the sprite: of the table, or of those of the player's language and then all others.
  Ptr<UiAtlas> FindAtlasOwnsSprite(const std::string& spriteName, const NameTable* table = nullptr);
  /// Whether there is one. The widget stays as it is.
  bool LoadAtlasToSprite(const Ptr<UiSprite>& sprite, const std::string& spriteName, const NameTable* table = nullptr);
  /// Tells the developer in which atlas a sprite really is; false when it is in none.
  bool LogAltalsName(const Ptr<UiSprite>& sprite, const std::string& spriteName, const std::string& atlasName,
                     const NameTable* table = nullptr);
  /// Writes a report on the sprites that lie in more than one atlas.
  void CheckSpritesRepeat();

  // ---- Fonts

  static Ptr<Font> GetFont(const std::string& name);
  static Ptr<UiFont> GetUIFont(const std::string& name);

 private:
  struct ResourceInfo {
    Ptr<Object> m_resource;
    int m_localValue = 1;
  };

  /// The variant in the player's language, else the plain one; empty for an unknown name.
  std::string FindTexturePath(const std::string& name) const;
  Ptr<Texture> LoadAndRecord(const std::string& path);

  NameTable m_UITextureDic, m_UILocalTextureDic, m_UIAtlasDic, m_UILocalAtlasDic;
  OrderedMap<std::string, Ptr<UiAtlas>> m_UIAtlas;
  /// By path.
  OrderedMap<std::string, ResourceInfo> m_resourceInfoDic;
};

}  // namespace brelm

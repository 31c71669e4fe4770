#include "resources/textures/TextureManager.h"

#include "core/files/FilePathTool.h"
#include "core/files/JsonMgr.h"
#include "core/settings/BrApplication.h"
#include "core/text/LocationManager.h"
#include "engine/render/surfaces/Texture.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/UiLookup.h"
#include "engine/ui/text/Font.h"
#include "engine/ui/text/UiFont.h"
#include "engine/ui/widgets/UiAtlas.h"
#include "engine/ui/widgets/UiSprite.h"
#include "resources/ResourcePathConst.h"
#include "resources/instances/PrefabLoaderManager.h"
#include "resources/loaders/AssetLoaderManager.h"
#include "resources/loaders/TextureLoaderManager.h"

namespace brelm {
namespace {

/// Two lists of the file that belong together by their places. Of a name that comes twice the first counts.
void readNames(const Json& names, const Json& paths, bool inLowerCase, TextureManager::NameTable& table) {
  for (int i = 0; i < names.count(); ++i) {
    const std::string path = paths[i].plainText();
    table.add(names[i].plainText(), inLowerCase ? lowerText(path) : path);
  }
}

/// The component of a template that stays for good.
template <class T>
Ptr<T> residentComponent(const std::string& path) {
  const Ptr<SceneObject> prefab = PrefabLoaderManager::Instance()->LoadPrefab(path, RessStorgeType::RST_Always);
  return prefab ? prefab->component<T>() : nullptr;
}

}  // namespace

void TextureManager::Init() {
  UiLookup::clearCaches();
  UiLookup& lookup = UiLookup::current();
  lookup.font = &GetFont;
  lookup.bitmapFont = &GetUIFont;
  lookup.atlas = [](const std::string& name) { return Instance()->GetUIAtlas(name); };
  lookup.texture = [](const std::string& name) { return Instance()->LoadTexture(name); };
  LoadTextureList();
}

void TextureManager::LoadTextureList() {
  for (NameTable* table : {&m_UITextureDic, &m_UILocalTextureDic, &m_UIAtlasDic, &m_UILocalAtlasDic}) table->clear();
  const Json list = JsonMgr::FindResourceJson("textureList.json");
  if (list.isNull()) return;
  guard([&] {
    readNames(list["TextureNames"], list["TexturePaths"], true, m_UITextureDic);
    if (list.has("LocalTextureNames"))
      readNames(list["LocalTextureNames"], list["LocalTexturePaths"], true, m_UILocalTextureDic);
    readNames(list["AtlasNames"], list["AtlasPaths"], false, m_UIAtlasDic);
    for (const LANGUAGE language : {LANGUAGE::ENGLISH, LANGUAGE::CHINESE_HK, LANGUAGE::MAS}) {
      const std::string ending = LocationManager::NameOf(language);
      if (const Json* names = list.find("LocalAtlasNames_" + ending))
        readNames(*names, list["LocalAtlasPaths_" + ending], false, m_UILocalAtlasDic);
    }
  });
}

void TextureManager::Clear() {
  TextureLoaderManager::Instance()->Clear();
  m_resourceInfoDic.clear();
}

void TextureManager::ClearInstance() {
  if (const Ptr<TextureManager> textures = InstanceIfExists()) textures->Dispose();
}

std::string TextureManager::FixTextureName(const std::string& name) {
  return LocationManager::CheckIsCHINESE()
             ? name
             : concat(name, "_", LocationManager::NameOf(LocationManager::GetCurrentLanguage()));
}

// ---- Textures

std::string TextureManager::FindTexturePath(const std::string& name) const {
  const std::string* local = m_UILocalTextureDic.get(FixTextureName(name));
  return local ? *local : m_UITextureDic.valueOr(name, "");
}

Ptr<Texture> TextureManager::LoadAndRecord(const std::string& path) {
  if (!m_resourceInfoDic.contains(path))
    m_resourceInfoDic.add(path, {TextureLoaderManager::Instance()->LoadTexture(path)});
  return as<Texture>(m_resourceInfoDic.at(path).m_resource);
}

Ptr<Texture> TextureManager::LoadTexture(const std::string& name) {
  const std::string path = m_UITextureDic.valueOr(name, "");
  return path.empty() ? nullptr : LoadAndRecord(path);
}

Ptr<Texture> TextureManager::LoadVerUpdateTexture(const std::string& name) {
  if (name.empty()) return nullptr;
  std::string path = FindTexturePath(name.substr(name.rfind('/') + 1));
  if (path.empty()) path = "BrelmUI/VerUpdate/" + name;
  const Ptr<Texture> texture = LoadAndRecord(path);
  if (!texture) Log::error(concat("load texture fail, name : ", name, " , path : ", path));
  return texture;
}

void TextureManager::LoadTextureAsync(const std::string& name, const ResourceLoadedSuccessCallbackWithParam& callBack,
                                      const Ptr<Object>& callbackCustomParam, int localValue, bool isMonster,
                                      JobPriority priority, bool rightNow) {
  if (name.empty()) return;
  const std::string path = isMonster ? ResourcePathConst::MONSTER_TEXTURE_PATH + name : FindTexturePath(name);
  if (path.empty()) return;
  const auto arrived = [=, self = Ptr(this)](const Ptr<Object>& texture, const std::string&, const Ptr<Object>& param) {
    self->m_resourceInfoDic.add(path, {texture, localValue});
    if (callBack) callBack(texture, name, param);
  };

  const Ptr<TextureLoaderManager> loader = TextureLoaderManager::Instance();
  if (const ResourceInfo* known = m_resourceInfoDic.get(path)) {
    arrived(Ptr(known->m_resource), path, callbackCustomParam);
  } else if (!rightNow) {
    loader->LoadTextureAsync(path, arrived, callbackCustomParam, priority);
  } else if (!isMonster) {
    loader->LoadTextureNow(path, arrived, callbackCustomParam, JobPriority::UI_High);
  } else if (const Ptr<Texture> texture = loader->LoadTexture(path)) {
    arrived(texture, path, nullptr);
  }
}

// ---- Atlases

Ptr<UiAtlas> TextureManager::LoadUIAtlas(const std::string& name) {
  const std::string path = m_UILocalAtlasDic.valueOr(name, GetUIAtlasPath(name));
  return path.empty() ? nullptr : residentComponent<UiAtlas>(path);
}

Ptr<UiAtlas> TextureManager::GetUIAtlas(const std::string& name) {
  if (const Ptr<UiAtlas> cached = m_UIAtlas.valueOr(name, nullptr)) return cached;
  const Ptr<UiAtlas> atlas = LoadUIAtlas(name);
  if (atlas) m_UIAtlas[name] = atlas;
  return atlas;
}

void TextureManager::PreloadUIAtlas() {
  if (!LocationManager::CheckIsCHINESE()) {
    for (const auto& [name, path] : m_UILocalAtlasDic) GetUIAtlas(name);
  }
  for (const auto& [name, path] : m_UIAtlasDic) GetUIAtlas(name);
}

Ptr<UiAtlas> TextureManager::FindAtlasOwnsSprite(const std::string& spriteName, const NameTable* table) {
  if (!table) {
    const Ptr<UiAtlas> local =
        LocationManager::CheckIsCHINESE() ? nullptr : FindAtlasOwnsSprite(spriteName, &m_UILocalAtlasDic);
    return local ? local : FindAtlasOwnsSprite(spriteName, &m_UIAtlasDic);
  }
  for (const auto& [name, path] : *table) {
    const Ptr<UiAtlas> atlas = GetUIAtlas(name);
    if (atlas && atlas->sprite(spriteName)) return atlas;
  }
  return nullptr;
}

bool TextureManager::LoadAtlasToSprite(const Ptr<UiSprite>&, const std::string& spriteName, const NameTable* table) {
  return FindAtlasOwnsSprite(spriteName, table) != nullptr;
}

bool TextureManager::LogAltalsName(const Ptr<UiSprite>& sprite, const std::string& spriteName,
                                   const std::string& atlasName, const NameTable* table) {
  const Ptr<UiAtlas> owner = FindAtlasOwnsSprite(spriteName, table);
  if (!owner) return false;
  Log::error(concat("loadUIIcon Error: trans '", sprite->object()->name(), "', UISprite Atlas Not Find '", atlasName,
                    "' ,UISprite Atals SpriteName Not Find ' ", spriteName, "' You should write the atlasName is '",
                    owner->object()->name(), "'"));
  return true;
}

void TextureManager::CheckSpritesRepeat() {
  std::string report;
  for (const auto& [atlasName, path] : m_UIAtlasDic) {
    const Ptr<UiAtlas> atlas = GetUIAtlas(atlasName);
    if (!atlas) continue;
    for (const auto& [spriteName, sprite] : atlas->sprites()) {
      std::string owners;
      int count = 0;
      for (const auto& [name, other] : m_UIAtlas) {
        if (other && other->sprite(spriteName))
          owners += concat(" Repeat Atlas Name", count++, " = ", other->object()->name());
      }
      if (count >= 2) report += concat("Sprite Name = ", spriteName, owners, "\n");
    }
  }
  if (report.empty()) return Log::error("Congratulation！ No Repeat!");
  const std::string file = BrApplication::dataPath() + "/RepeatID.txt";
  if (FilePathTool::SaveFileString(file, report)) Log::error("txt文件保存到: " + file);
}

// ---- Fonts

Ptr<Font> TextureManager::GetFont(const std::string& name) {
  return as<Font>(
      AssetLoaderManager::Instance()->LoadAsset(replaceText(ResourcePathConst::FONT_TTF_PATH, "{0}", name)));
}

Ptr<UiFont> TextureManager::GetUIFont(const std::string& name) {
  return residentComponent<UiFont>(replaceText(ResourcePathConst::FONT_PREFAB_PATH, "{0}", name));
}

}  // namespace brelm

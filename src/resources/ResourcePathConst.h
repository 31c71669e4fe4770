/*
 * Builds asset paths as plain text from fixed folders and suffixes. Everything is a compile-time
 * constant or a static function without state, so nothing has to be set up first and calls may
 * come in any order. The helpers join folder, name and suffix as they stand and do not look
 * whether such an asset exists.
 */
#pragma once
#include <string>

#include "Ground.h"
#include "engine/base/Text.h"

namespace brelm {

/// The folders and suffixes of assets, as the bundle database knows them.
struct ResourcePathConst {
  static constexpr char PATH_SEPARATOR_CHAR = '/', POINT_CHAR = '.', UNDERLINE_CHAR = '_', COMMA_CHAR = ',';
  // Holds a forward slash, the same text as `PATH_SEPARATOR`.
  static constexpr char BACKSLASH[] = "/";
  static constexpr char PATH_SEPARATOR[] = "/";
  static constexpr char POINT[] = ".";
  static constexpr char UNDERLINE[] = "_";

  // Each suffix carries its own point, so adding `POINT` as well would double it.
  static constexpr char FILE_SUFFIX_MP3[] = ".mp3";
  static constexpr char FILE_SUFFIX_OGG[] = ".ogg";
  static constexpr char FILE_SUFFIX_MIXER[] = ".mixer";
  static constexpr char FILE_SUFFIX_PREFAB[] = ".prefab";
  static constexpr char FILE_SUFFIX_SCENE[] = ".scene";
  static constexpr char FILE_SUFFIX_MAT[] = ".mat";
  static constexpr char FILE_SUFFIX_PNG[] = ".png";
  static constexpr char FILE_SUFFIX_TGA[] = ".tga";
  static constexpr char FILE_SUFFIX_ASSET[] = ".asset";

  static constexpr char RESOURCE_ROOT_PATH[] = "Assets/Morva/Resources/";
  // The same text as `ResourceMgr::SkillItemPath`; if the folder moves, both must change.
  static constexpr char SKILL_ITEM_PATH[] = "Assets/Morva/Resources/Prefab/SkillItem/";
  static constexpr char MAPEDIT_POINT_PATH[] = "Assets/Morva/Resources/Prefab/MapElement/";
  static constexpr char ENEMY_MONSTER_PATH[] = "Assets/Morva/Resources/Prefab/monster/";
  // Equal to `ENEMY_MONSTER_PATH`, so the folder alone cannot tell the two kinds apart.
  static constexpr char CARD_MONSTER_PATH[] = "Assets/Morva/Resources/Prefab/monster/";
  static constexpr char MERGED_ENEMY_MONSTER_PATH[] = "Assets/Morva/Resources/Prefab/monster/merged/";
  static constexpr char MAINCITY_CARD_MONSTER_PATH[] = "Assets/Morva/Resources/Prefab/monster/mergedBoss/";
  static constexpr char MAPEDITOR_BUILDING_PATH[] = "Assets/Morva/Resources/Prefab/MapEditor/";
  // One folder deeper than `ResourceMgr::UIItemPath`, which ends at `Item/`.
  static constexpr char UI_ITEMS_PATH[] = "Assets/Morva/Resources/BrelmUI/Item/UIItem/";
  static constexpr char WEAPON_ROOT_PATH[] = "Assets/Morva/Resources/Prefab/Weapon/";
  static constexpr char WEAPON_ANIM_PATH[] = "Assets/Morva/Resources/Prefab/AnimatorController/weapon/";
  static constexpr char ARTIFACT_ROOT_PATH[] = "Assets/Morva/Resources/Prefab/artifact/";
  static constexpr char MONSTER_ANIMCONR_PATH[] = "Assets/Morva/Resources/Prefab/AnimatorController/Monster/";
  static constexpr char SKILL_SOUNDS_PATH[] = "Assets/Morva/Resources/Prefab/Sounds/Skill/";
  static constexpr char SOUND_PATH[] = "Assets/Morva/Resources/Common/Sounds/";
  static constexpr char TEXTURE_PATH[] = "Assets/Morva/Resources/BrelmUI/Texture/";
  static constexpr char CARD_MONSTER_ICON_PATH[] = "Assets/Morva/Resources/BrelmUI/Texture/Icons/";
  static constexpr char MAP_TEXTURE_PATH[] = "Assets/Morva/Resources/BrelmUI/Texture/background/banner/";
  static constexpr char BG_IMG_TEXTURE_PATH[] = "Assets/Morva/Resources/BrelmUI/Texture/BgImg/";
  static constexpr char ENEMY_EFFET_PATH[] = "Assets/Morva/Resources/Prefab/effect/";
  static constexpr char BEHAVIOR_TREE_PATH[] = "Assets/Morva/Resources/BehaviorTree/";
  static constexpr char MONSTER_TEXTURE_PATH[] = "Assets/Morva/Resources/Prefab/skin/";
  static constexpr char COMMON_TEXTURE_PATH[] = "Assets/Morva/Resources/Common/Textures/";
  // A pattern, not a folder: `{0}` must be replaced by the font's name before the path can be
  // looked up.
  static constexpr char FONT_PREFAB_PATH[] = "Assets/Morva/Resources/BrelmUI/Font/{0}.prefab";
  static constexpr char FONT_TTF_PATH[] = "Assets/Morva/Resources/BrelmUI/Font/{0}.ttf";
  // Relative, unlike the folders above: it does not begin with `RESOURCE_ROOT_PATH`.
  static constexpr char MERGE_MESH_PATH[] = "mergeMesh/";

  // The caller picks the suffix, point included: "hit" with `FILE_SUFFIX_OGG` gives
  // "Assets/Morva/Resources/Common/Sounds/hit.ogg".
  static std::string CovertSoundPath(std::string_view sound, std::string_view suffix) {
    return concat(SOUND_PATH, sound, suffix);
  }
  // Takes the bare name, since the suffix is added here: "desert" ends in "banner/desert.png", but
  // "desert.png" would end in ".png.png".
  static std::string GetMapPath(std::string_view mapName) { return concat(MAP_TEXTURE_PATH, mapName, FILE_SUFFIX_PNG); }
  static std::string GetBgImgPath(std::string_view name) { return concat(BG_IMG_TEXTURE_PATH, name, FILE_SUFFIX_PNG); }
  // Gives only the folder, with its closing slash; the caller adds the icon's name and suffix.
  static std::string GetCardMonsterIconPath() { return CARD_MONSTER_ICON_PATH; }
};

}  // namespace brelm

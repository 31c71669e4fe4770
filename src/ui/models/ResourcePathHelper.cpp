#include "ui/models/ResourcePathHelper.h"

#include "actors/equipment/MonsterWeaponRule.h"
#include "engine/base/Error.h"
#include "engine/base/Text.h"
#include "resources/ResourceMgr.h"
#include "schema/tables/monsters.h"
#include "tables/GenericTableHelper.h"
#include "tables/TableHelper.h"
#include "ui/models/ModelTypes.h"
#include "view/quality/QualitySys.h"

namespace brelm {

namespace {

std::string pathOfNamed(RessType type, const std::string& name) {
  return name.empty() ? name : ResourceMgr::GetRessTypePath(type, name);
}

}  // namespace

std::string ResourcePathHelper::GetStagePath(const std::string& name) { return pathOfNamed(RessType::RT_UIItem, name); }

std::string ResourcePathHelper::GetMirrorPlanePath() { return GetStagePath(BrelmUIModelConstants::MirrorPlane); }

std::string ResourcePathHelper::GetProjectorShadowPath() { return BrelmUIModelConstants::ProjectorShadowPath; }

std::string ResourcePathHelper::GetLightPath(const std::string& name, int type) {
  if (name.empty()) return name;
  return pathOfNamed(RessType::RT_MonsterPrefab, QualitySys::GetUIQualityPrefabName(name, /*hasWeapon=*/type != 1));
}

std::string ResourcePathHelper::GetCharacterPath(const std::string& name) {
  return name.empty() ? name : pathOfNamed(RessType::RT_MonsterUIPrefab, QualitySys::GetHighQualityPrefabName(name));
}

std::string ResourcePathHelper::GetFlagPath(const std::string& name) {
  return pathOfNamed(RessType::RT_MonsterPrefab, name);
}

std::string ResourcePathHelper::GetCharcterAnimatorPathByWeaponID(int weaponID) {
  return pathOfNamed(RessType::RT_MonsterAnimController,
                     MonsterWeaponRule::GetMonsterCtrlName(weaponID, MonsterAnimType::InUI));
}

std::string ResourcePathHelper::GetWeaponResourcePath(const std::string& name) {
  return pathOfNamed(RessType::RT_Weanpon, name);
}

std::string ResourcePathHelper::GetWeaponFXResourcePath(const std::string& name) {
  return pathOfNamed(RessType::RT_Weaponfx, name);
}

std::string ConfigHelper::GetCharacterModelName(int id) {
  const auto monster = TableHelper::GetResMonster(id);
  if (!monster) throw KeyMissing(concat("There is no monster ", id, " to show"));
  const auto model = GenericTableHelper<ResMonsterModelResources, ResMonsterModelResourcesList>::GetTableItem(
      monster->monsterModelResourcesID);
  if (!model) throw KeyMissing(concat("Monster ", id, " has no model ", monster->monsterModelResourcesID));
  return model->modelPath;
}

}  // namespace brelm

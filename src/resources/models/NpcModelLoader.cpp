/*
 * Finds the template for a monster or for a figure placed in a scene, and loads it in one of two
 * ways. If the template asks for merging and the actor has monster data, skin, body and weapon are
 * combined into one instance; otherwise the inherited chain loads the model. Both ways report to
 * the same completion handler. Prefetching follows the same data, so that the controller and the
 * weapon can be ready along with the model.
 */
#include "resources/models/NpcModelLoader.h"

#include "actors/creation/ActorBuilders.h"
#include "actors/creation/CreateActorParam.h"
#include "actors/data/MonsterData.h"
#include "actors/equipment/MonsterWeaponRule.h"
#include "actors/presentation/model/ActorInstanceCallbackParam.h"
#include "map/props/SceneTableData.h"
#include "resources/ResourceMgr.h"
#include "resources/ResourcePathConst.h"
#include "resources/loaders/ResLoaderManager.h"
#include "resources/merging/CMergeRessSys.h"
#include "resources/models/SceneActorPrefabInfoMgr.h"
#include "schema/tables/monsters.h"
#include "schema/tables/npcs.h"
#include "tables/TableHelper.h"
#include "tables/TableLoader.h"
#include "view/quality/QualitySys.h"

namespace brelm {
namespace {

// "wolf_big_02" gives "wolf_big". A name without an underline comes back whole, because substr
// then takes everything.
std::string beforeLastUnderline(const std::string& name) { return name.substr(0, name.rfind('_')); }

}  // namespace

// ---- Templates

Ptr<ResMonsterModelResources> NpcModelLoader::GetModelRow(uint32_t monsterId) {
  // Null comes back when either the monster or its model row is missing, so a row in hand proves
  // that the monster exists.
  const Ptr<ResMonster> monster = TableHelper::GetResMonster(static_cast<int>(monsterId));
  return monster ? TableLoader::Instance()->GetEntry<ResMonsterModelResourcesList>(monster->monsterModelResourcesID)
                 : nullptr;
}

std::string NpcModelLoader::GetSourcePath(uint32_t id, const Ptr<Object>& param) {
  // This special id means that the scene data names the model. The data may come wrapped in a
  // CreateMonsterParam or be passed directly.
  if (id == kSceneDataModel) {
    const Ptr<CreateMonsterParam> monster = as<CreateMonsterParam>(param);
    const Ptr<SceneTableData> npc = monster ? monster->m_sceneData : as<SceneTableData>(param);
    if (!npc) return "";
    // A model named in the scene data goes before the one of its monster id, which is used only if
    // that name is empty.
    if (!npc->model().empty()) return ResourcePathConst::ENEMY_MONSTER_PATH + npc->model();
    id = static_cast<uint32_t>(npc->monsterId());
  }
  const Ptr<ResMonsterModelResources> model = GetModelRow(id);
  return model ? ResourcePathConst::ENEMY_MONSTER_PATH + model->modelPath.str() : "";
}

Ptr<SceneActorPrefabInfo> NpcModelLoader::GetSceneActorPrefabInfo(uint32_t id, const Ptr<Object>& param,
                                                                  bool needCheckQualtiySet, bool) {
  if (IsAskedAgain(id, needCheckQualtiySet)) return m_lastPrefab;
  // The special id is no key of the monster table, so it is not looked up and cannot count as
  // merged.
  const Ptr<ResMonsterModelResources> model = id == kSceneDataModel ? nullptr : GetModelRow(id);
  const bool isShippedMerged = model && model->isMergedModel == 1;
  // The monster row is read without a check, since GetModelRow has already found it for this id.
  // The weapon takes part in the path because it is built into the merged model.
  const std::string path = isShippedMerged ? CMergeRessSys::GetMergedMonsterResPath(
                                                 *model, TableHelper::GetResMonster(static_cast<int>(id))->weaponID)
                                           : GetSourcePath(id, param);
  return m_lastPrefab = SceneActorPrefabInfoMgr::Instance()->GetSceneActorPrefabInfo(
             path, QualityType::PlayerQuality, needCheckQualtiySet, !isShippedMerged, NeedDemoteQualityLevel());
}

Ptr<SceneActorPrefabInfo> NpcModelLoader::GetCurrentSceneActorPrefabInfoInQualtiySet() {
  // Other creation data gives null here, so callers must be ready for it.
  return as<CreateMonsterParam>(m_data) ? ModelWeaponLoader::GetCurrentSceneActorPrefabInfoInQualtiySet() : nullptr;
}

bool NpcModelLoader::NeedDemoteQualityLevel() const {
  const Ptr<MonsterData> monster = GetMonsterData();
  return monster && QualitySys::NeedDemoteQualityLevel(monster->m_quality);
}

// ---- Loading

BaseModelLoader::Param NpcModelLoader::CreateActorInstanceCallbackParam() {
  const Param param = ModelWeaponLoader::CreateActorInstanceCallbackParam();
  // The creation data must already be set, as it is read without a check.
  param->m_isShow = m_data->m_isShow;
  param->m_ActorBuilder = NPCBuilder::GetInstance();
  return param;
}

void NpcModelLoader::LoadModelHandle(bool isDynamic, const Param& actorParam) {
  const SceneActorPrefabInfo& info = *actorParam->m_prefabInfo;
  // Merging needs the monster's skin and weapon, so an actor without that data takes the ordinary
  // way even if the template is marked for merging.
  if (!info.m_isMergeRess || !GetMonsterData()) return ModelWeaponLoader::LoadModelHandle(isDynamic, actorParam);
  Await(ResourceMgr::CreateMergeInstanceAsync(bind(this, &NpcModelLoader::OnLoadMainModelCompleteFrameHandle),
                                              actorParam, bind(this, &NpcModelLoader::OnLoadMainModelFail),
                                              EnumMergeType::EMT_Monster, RessStorgeType::RST_Never,
                                              GetMergeParts(info.m_ResourcePath)));
}

List<std::string> NpcModelLoader::GetMergeParts(const std::string& modelPath) const {
  // The monster is used unchecked below; LoadModelHandle calls this only after testing for it.
  const Ptr<MonsterData> monster = GetMonsterData();
  const QualityLevel level =
      QualitySys::GetQualityLevelByType(QualityType::PlayerQuality, true, false, NeedDemoteQualityLevel());
  // Only the right-hand name goes into the merge, and the fight variant is asked for on every map.
  const std::string weapon = MonsterWeaponRule::InitWithoutMonsterCtrl({.m_weaponId = monster->m_weaponID},
                                                                       MonsterAnimType::InFight, false, false)
                                 .RightName;

  List<std::string> parts;
  // The skin is optional, so the list has two or three entries: the material if there is one, then
  // the body, then the weapon.
  if (!monster->m_skin.empty())
    parts.add(concat(ResourcePathConst::MONSTER_TEXTURE_PATH,
                     QualitySys::GetMonsterMatNameByQuality(monster->m_skin, level),
                     ResourcePathConst::FILE_SUFFIX_MAT));
  parts.add(modelPath);
  parts.add(QualitySys::GetQualitySetResourceByCheck(QualityType::PlayerQuality, level,
                                                     ResourcePathConst::WEAPON_ROOT_PATH + weapon));
  return parts;
}

// ---- Before it is needed

bool NpcModelLoader::PrefetchResourceHandle(const std::string& resPath) {
  // The answer tells only whether the model's own prefetch started; what follows for controller
  // and weapon does not change it.
  const bool hasStarted = ModelWeaponLoader::PrefetchResourceHandle(resPath);
  const Ptr<MonsterData> monster = GetMonsterData();
  // Zero and negative ids both count as unarmed here. An actor without monster data prefetches
  // nothing more.
  if (monster && monster->m_weaponID < 1) {
    PrefetchUnarmedCtrl(*monster);
  } else if (monster) {
    const Ptr<ResMonsterModelResources>& model = monster->resMonsterModelResourcesData;
    PrefetchWeapon(monster->m_weaponID, false, model && model->isMergedModel == 1,
                   m_lastPrefab && m_lastPrefab->m_isMergeRess);
  }
  return hasStarted;
}

/// Without a weapon the controller is named after the model, or after its family.
void NpcModelLoader::PrefetchUnarmedCtrl(const MonsterData& monster) {
  const Ptr<CreateMonsterParam> param = as<CreateMonsterParam>(m_data);
  // The scene's model name stands in only when the monster has no path of its own.
  const std::string own =
      monster.m_modelPath.empty() && param->m_sceneData ? param->m_sceneData->model() : monster.m_modelPath;
  std::string family = beforeLastUnderline(monster.m_modelPath);
  // An NPC row replaces the family name: "girl_red" becomes "girl_simple", while "girl" stays as
  // it is.
  if (param->m_npc) {
    const std::string& model = param->m_npc->model;
    family = model.find('_') == std::string::npos ? model : beforeLastUnderline(model) + "_simple";
  }
  // The actor's own name is tried first and the family second. The first that exists is
  // prefetched, and if neither does, nothing happens.
  for (const std::string& name : {own, family}) {
    const std::string path = ResourceMgr::GetRessTypePath(RessType::RT_MonsterAnimController, name);
    // Calling the parent's version by name matters: the override of this class would come back
    // here for the same unarmed monster and never end.
    if (ResLoaderManager::Instance()->ContaintsResources(path))
      return void(ModelWeaponLoader::PrefetchResourceHandle(path));
  }
}

}  // namespace brelm

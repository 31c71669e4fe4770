/*
 * Adapts the model loader to cards: it picks the template from the card's suit or model row, and
 * the weapon from the card's own data. The base chain asks GetSceneActorPrefabInfo for a template
 * and then calls LoadModelHandle, which loads team cards synchronously and leaves the others to
 * the base. The suit last asked about is kept beside the base's remembered question, because the
 * same model id can lead to different templates.
 */
#include "resources/models/CardModelLoader.h"

#include "actors/creation/ActorBuilders.h"
#include "actors/creation/CreateActorParam.h"
#include "actors/data/MonsterData.h"
#include "actors/equipment/WeaponCreateParam.h"
#include "actors/kinds/CardActor.h"
#include "actors/presentation/model/ActorInstanceCallbackParam.h"
#include "lua/CacheLuaVariable.h"
#include "lua/calls/CardCalls.h"
#include "resources/ResourceMgr.h"
#include "resources/ResourcePathConst.h"
#include "resources/models/NpcModelLoader.h"
#include "resources/models/SceneActorPrefabInfoMgr.h"
#include "schema/tables/card_growth.h"
#include "schema/tables/monsters.h"
#include "tables/TableLoader.h"
#include "view/quality/QualitySys.h"

namespace brelm {
namespace {

// The crowd folder is used only in the main city below high quality, and not for a caller that
// insists on the fine models. In the main city at high quality the normal folder is chosen.
const char* folderOfCards(bool isAlwaysFine) {
  const bool isCrowd =
      CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY) && QualitySys::GetSceneQualityLevel() != QualityLevel::High;
  return isCrowd && !isAlwaysFine ? ResourcePathConst::MAINCITY_CARD_MONSTER_PATH
                                  : ResourcePathConst::CARD_MONSTER_PATH;
}

}  // namespace

Ptr<SceneActorPrefabInfo> CardModelLoader::GetSceneActorPrefabInfo(uint32_t id, const Ptr<Object>& param,
                                                                   bool needCheckQualtiySet, bool isHero) {
  const Ptr<CreateCardParam> card = as<CreateCardParam>(param);
  if (!card) return nullptr;
  // Stores the new suit and compares it with the old one in a single step. Going from suit 0 to
  // suit 12 under the same id gives false, so the template is looked up again.
  const bool isSameSuit = std::exchange(m_suitId, card->m_suitID) == card->m_suitID;
  // IsAskedAgain stands first because it also notes the question; behind a failed suit comparison
  // it would be skipped and the old id would remain.
  if (IsAskedAgain(id, needCheckQualtiySet) && isSameSuit) return m_lastPrefab;

  std::string path;
  // A suit takes precedence over the model row. A suit id without a table row falls through to the
  // row for `id`.
  if (const auto suit = m_suitId > 0 ? TableLoader::Instance()->GetEntry<ResCardSuitList>(m_suitId) : nullptr) {
    path = concat(folderOfCards(isHero), suit->path.str());
  } else if (const auto model = NpcModelLoader::GetModelRow(id)) {
    path = concat(folderOfCards(false), model->modelPath.str());
  } else {
    // Clearing the remembered template keeps a later call from returning that of an earlier card.
    return m_lastPrefab = nullptr;
  }
  return m_lastPrefab = SceneActorPrefabInfoMgr::Instance()->GetPlayerSceneActorPrefabInfo(path, needCheckQualtiySet,
                                                                                           m_isHero, false);
}

// The base begins the generation; only the builder for cards is added.
BaseModelLoader::Param CardModelLoader::CreateActorInstanceCallbackParam() {
  const Param param = ModelWeaponLoader::CreateActorInstanceCallbackParam();
  param->m_ActorBuilder = CardBuilder::GetInstance();
  return param;
}

// `m_data` is a CreateCardParam by now, because a load without a template stops earlier and the
// lookup gives none for other data.
void CardModelLoader::LoadModelHandle(bool isDynamic, const Param& actorParam) {
  const Ptr<CreateCardParam> card = as<CreateCardParam>(m_data);
  if (!card->m_isTeamCard) return ModelWeaponLoader::LoadModelHandle(isDynamic, actorParam);
  // A team card ignores `isDynamic` and never waits in the queue. No request id is noted, as there
  // is nothing to cancel afterwards.
  ResourceMgr::CreateInstanceSync(actorParam->m_prefabInfo->m_ResourcePath,
                                  bind(this, &CardModelLoader::OnSyncLoadMainModelComplete), actorParam,
                                  bind(this, &CardModelLoader::OnLoadMainModelFail));
}

// Also prefetches the weapon named by the monster data, if there is any. The result speaks for the
// model's template alone, so a weapon prefetch does not raise the caller's flag.
bool CardModelLoader::PrefetchResourceHandle(const std::string& resPath) {
  const bool hasStarted = ModelWeaponLoader::PrefetchResourceHandle(resPath);
  if (const Ptr<MonsterData> monster = GetMonsterData()) PrefetchWeapon(monster->m_weaponID, true, false, false);
  return hasStarted;
}

// ---- The weapon

int CardModelLoader::GetLimitCardWeaponID() const {
  const auto* card = dynamic_cast<const CardActor*>(m_actor);
  return card ? CSCallLua::WeaponSys_GetLimitCardWeaponID(card->m_cardID) : 0;
}

int CardModelLoader::GetWeaponID() const {
  const int lent = GetLimitCardWeaponID();
  // An id of 1 or more wins over the card's usual weapon; 0 or a negative answer falls back to the
  // base.
  return lent >= 1 ? lent : ModelWeaponLoader::GetWeaponID();
}

// Starts from the base's parameters and replaces the id, level, skin and super weapon with the
// card's values. With other data the base's result is returned unchanged.
WeaponCreateParam CardModelLoader::GetWeaponCreateParam(int loaderUniqueID) const {
  WeaponCreateParam weapon = ModelWeaponLoader::GetWeaponCreateParam(loaderUniqueID);
  if (const Ptr<CreateCardParam> card = as<CreateCardParam>(m_data)) {
    weapon.m_weaponBasicId = card->m_weaponBasicID;
    weapon.m_level = card->m_weaponLevel;
    weapon.m_weaponSkinId = card->m_weaponSkin;
    weapon.m_superWeaponId = card->m_superWeapon;
  }
  return weapon;
}

}  // namespace brelm

/*
 * Works out which models, effects and animator controllers show a weapon, from its table row and
 * its skin, basic weapon and level. InitWithoutMonsterCtrl goes in steps that build on each other:
 * the row's models, the show models in their place, the names for the quality setting, the
 * effects, and last the weapon's controller, which is read off the final model name. Init adds the
 * controller of the carrier, whose name is kept in a shared cache.
 */
#include "actors/equipment/MonsterWeaponRule.h"

#include "core/settings/ConstantsData.h"
#include "resources/ResourceMgr.h"
#include "resources/loaders/ResLoaderManager.h"
#include "schema/tables/models.h"
#include "schema/tables/weapons.h"
#include "tables/TableHelper.h"
#include "tables/TableLoader.h"
#include "view/quality/QualitySys.h"

namespace brelm {
namespace {

/// The kind of show models that skins and basic weapons are.
constexpr int kShowModelTitle = 2012501;

struct ControllerNameCache {
  std::map<MonsterAnimType, std::map<std::string, std::string, std::less<>>> byUse;
};

Ptr<ResWeapon> weaponRowOf(int weaponID) { return weaponID >= 1 ? TableHelper::GetResWeapon(weaponID) : nullptr; }

// A skin gets no effects from here. Otherwise the row's own effects win, and only a row with none
// of the four falls back to those that a basic weapon grows with its level, unless they are
// hidden.
void chooseEffects(WeaponResources& names, const ResWeapon& row, const WeaponCreateParam& weapon) {
  if (weapon.m_weaponSkinId >= 1) return;
  if (!row.fx_effect.empty() || !row.fx_r_effect.empty() || !row.monsterLeftWeapon_effect.empty() ||
      !row.monsterRightWeapon_effect.empty()) {
    // The model decides which column is read, not the effect: a row with fx set but no fx_effect
    // has no left effect, even if monsterLeftWeapon_effect is filled.
    names.LeftEffectName = row.fx.empty() ? row.monsterLeftWeapon_effect : row.fx_effect;
    names.RightEffectName = row.fx_r.empty() ? row.monsterRightWeapon_effect : row.fx_r_effect;
  } else if (weapon.m_weaponBasicId >= 1 && !weapon.m_hideEffect) {
    if (const auto grown = MonsterWeaponRule::GetWeaponGrowEffectDetail(weapon.m_weaponBasicId, weapon.m_level)) {
      names.LeftEffectName = grown->effect_l;
      names.RightEffectName = grown->effect_r;
    }
  }
}

/// A single show model takes the place of the left weapon, or of the right one when the left hand is empty.
void putOnShowModels(WeaponResources& names, int showModelID) {
  const auto row = TableHelper::GetShowmodelItem(showModelID, ConstantsData::GetIntValue(kShowModelTitle));
  if (!row || row->model.empty()) return;
  // Two models replace both hands, even a hand that was empty before. Models after the second are
  // ignored.
  if (row->model.count() >= 2) {
    names.LeftName = row->model[0];
    names.RightName = row->model[1];
  } else if (!names.LeftName.empty()) {
    names.LeftName = row->model[0];
  } else if (!names.RightName.empty()) {
    names.RightName = row->model[0];
  }
}

/// Named after the first parts of its model's name, by the new naming ("Weapon_fan_01_b") or the old ("fan01_b").
std::string weaponControllerOf(std::string model, bool isShow) {
  constexpr std::string_view kHead = "weapon_animator_", kMergedFolder = "mergeMesh/";
  if (model.empty()) return {};
  if (model.starts_with("Weapon_")) {
    // "Weapon_fan_01_b" gives "weapon_animator_fan_01", with "_show" at the end for a show. With
    // fewer than three parts there is no controller.
    const std::vector<std::string> parts = splitText(model, "_");
    return parts.size() < 3 ? "" : concat(kHead, parts[1], "_", parts[2], isShow ? "_show" : "");
  }
  // The old naming loses its digits first: "fan01_b" becomes "fan_b" and gives
  // "weapon_animator_fan_b". The show makes no difference here.
  std::erase_if(model, [](char letter) { return letter >= '0' && letter <= '9'; });
  if (model.starts_with(kMergedFolder)) model.erase(0, kMergedFolder.size());
  std::vector<std::string> parts = splitText(model, "_");
  // Cuts longer names to two parts and fills up shorter ones with an empty part, so parts[1] below
  // exists: "fan01" gives "weapon_animator_fan_".
  parts.resize(2);
  return concat(kHead, parts[0], "_", parts[1]);
}

std::string_view controllerSuffixOf(MonsterAnimType animType) {
  // In the order of MonsterAnimType, so a new use needs its suffix at the same place. Num lies
  // past the end and gets none.
  constexpr std::array<std::string_view, 5> kSuffixes{"", "_town", "_simple", "_show", "_guaji"};
  const auto index = static_cast<size_t>(animType);
  return index < kSuffixes.size() ? kSuffixes[index] : "";
}

}  // namespace

WeaponResources MonsterWeaponRule::Init(const WeaponCreateParam& weapon, MonsterAnimType animType, bool isPlayerModel,
                                        bool isUI) {
  WeaponResources names = InitWithoutMonsterCtrl(weapon, animType, isPlayerModel, isUI);
  names.MonsterCtrlName = GetMonsterCtrlName(weapon.m_weaponId, animType);
  return names;
}

WeaponResources MonsterWeaponRule::InitWithoutMonsterCtrl(const WeaponCreateParam& weapon, MonsterAnimType animType,
                                                          bool isPlayerModel, bool isUI) {
  WeaponResources names;
  names.isWeaponShowAnimator = animType == MonsterAnimType::InShow;
  const Ptr<ResWeapon> row = weaponRowOf(weapon.m_weaponId);
  if (!row) return names;

  // One filled monster column is enough to use the monster pair, even if the other hand is then
  // empty. Only a row with neither falls back to the finer models.
  const bool takesFineModels = isPlayerModel || (row->monsterLeftWeapon.empty() && row->monsterRightWeapon.empty());
  names.LeftName = takesFineModels ? row->fx : row->monsterLeftWeapon;
  names.RightName = takesFineModels ? row->fx_r : row->monsterRightWeapon;
  // A skin goes before the basic weapon. If both are 0, the row's models stay.
  if (const int showModel = weapon.m_weaponSkinId >= 1 ? weapon.m_weaponSkinId : weapon.m_weaponBasicId)
    putOnShowModels(names, showModel);
  // Done after the show models are in place, so that these are fitted to the quality setting too.
  names.LeftName = GetWeaponNameByQualitySet(names.LeftName, isUI);
  names.RightName = GetWeaponNameByQualitySet(names.RightName, isUI);
  chooseEffects(names, *row, weapon);

  // The row's model list holds a flag for each hand, 0 for left and 1 for right. With {1, 1} the
  // right hand names the controller, with {1, 0} the left one.
  const auto isAnimated = [&](int hand) { return row->model.count() > hand && row->model[hand] == 1; };
  if (row->hasWeaponController == 1 && (isAnimated(0) || isAnimated(1)))
    names.WeaponCtrlName =
        weaponControllerOf(isAnimated(1) ? names.RightName : names.LeftName, names.isWeaponShowAnimator);
  return names;
}

std::string MonsterWeaponRule::GetMonsterCtrlName(int weaponID, MonsterAnimType animType) {
  const Ptr<ResWeapon> row = weaponRowOf(weaponID);
  if (!row || row->ctrlName.empty()) return {};
  // The first request creates an empty entry, and empty means not built yet, so the name is put
  // together once for each use and ctrlName.
  std::string& name = processState<ControllerNameCache>().byUse[animType][row->ctrlName.str()];
  if (name.empty()) name = concat("monster_animator_", row->ctrlName.str(), controllerSuffixOf(animType));
  // The cache keeps the city name whether or not its resource exists, so the check below runs at
  // every request for the city.
  if (animType != MonsterAnimType::InCity) return name;
  const std::string path = ResourceMgr::GetRessTypePath(RessType::RT_MonsterAnimController, name);
  return ResLoaderManager::Instance()->ContaintsResources(path) ? name : "";
}

std::string MonsterWeaponRule::GetWeaponNameByQualitySet(const std::string& weaponName, bool isUI) {
  if (isUI || weaponName.empty()) return weaponName;
  return QualitySys::GetModelResNameByQualitySet(QualityType::PlayerQuality,
                                                 ResourceMgr::GetAssetPathByType(RessType::RT_Weanpon), weaponName);
}

Ptr<ResWeaponEffectDetail> MonsterWeaponRule::GetWeaponGrowEffectDetail(int weaponBasicId, int weaponLevel) {
  const auto growth = TableLoader::Instance()->GetEntry<ResWeaponGrowEffectList>(weaponBasicId);
  if (!growth) return nullptr;
  // Searched from the back, so the steps have to be sorted by rising level. With steps at 1, 10
  // and 20, level 15 passes over 20 and takes 10; a level below the first step finds none.
  const auto reached = std::find_if(growth->grow.rbegin(), growth->grow.rend(),
                                    [&](const auto& step) { return step->level <= weaponLevel; });
  if (reached == growth->grow.rend()) return nullptr;
  return TableLoader::Instance()->GetEntry<ResWeaponEffectDetailList>((*reached)->effect);
}

// Names are handed out as copies, so results given earlier stay valid, and the next request builds
// the name again.
void MonsterWeaponRule::ClearContorllerNameCache() { processState<ControllerNameCache>().byUse.clear(); }

}  // namespace brelm

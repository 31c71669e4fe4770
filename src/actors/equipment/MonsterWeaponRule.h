#pragma once
#include "actors/equipment/WeaponCreateParam.h"

namespace brelm_resource {
struct ResWeaponEffectDetail;
}

namespace brelm {

/// What a model is used for; each use has its own animator controller.
enum class MonsterAnimType { InFight, InCity, InUI, InShow, InIdleFight, Num };
enum class MonsterAnimUseType { InScene, InUI, InUIShadow };

/// The resources that show a weapon, by their bare names; empty for none.
struct WeaponResources {
  std::string LeftName, RightName, LeftEffectName, RightEffectName;
  /// The animator controllers of the weapon and of who carries it.
  std::string WeaponCtrlName, MonsterCtrlName;
  bool isWeaponShowAnimator = false;
};

/// Turns the description of a weapon into the names of its resources. A weapon without a row has none.
class MonsterWeaponRule {
 public:
  /// Hero cards (`isPlayerModel`) carry finer models than monsters; those of windows are never made coarser.
  static WeaponResources Init(const WeaponCreateParam& weapon, MonsterAnimType animType, bool isPlayerModel, bool isUI);
  static WeaponResources InitWithoutMonsterCtrl(const WeaponCreateParam& weapon, MonsterAnimType animType,
                                                bool isPlayerModel, bool isUI);

  /// The one for the city only if there is such a resource.
  static std::string GetMonsterCtrlName(int weaponID, MonsterAnimType animType);
  static std::string GetWeaponNameByQualitySet(const std::string& weaponName, bool isUI);
  /// The last effect that the level has reached, or none.
  static Ptr<brelm_resource::ResWeaponEffectDetail> GetWeaponGrowEffectDetail(int weaponBasicId, int weaponLevel);
  static void ClearContorllerNameCache();
};

}  // namespace brelm

#pragma once
#include "Ground.h"
#include "actors/equipment/MonsterWeaponRule.h"
#include "ui/models/Brelm3DUIRenderer.h"

namespace brelm {

class CharacterLightController;
class SpringBoneSys;

/// On a hero in a window: whatever his clips do, he stays where he is put.
class RootMotionScript : public Component {
 public:
  void onAnimatorMove() override {}
};

/// A hero as a window asks for him, on foot or riding.
struct HeroShow {
  struct Flag {
    /// Empty for none.
    std::string name;
    Vector3 position, rotation;
    float scale = 1;
  };

  std::string stageName;
  int monsterID = 0;
  /// In place of the model of his row.
  std::string modelPath;
  /// Its kind comes from his row. With a basic id below 0 his hands are empty.
  WeaponCreateParam weapon;
  ModelShadow shadow;
  Flag flag;
  bool dragable = false;
  Delegate<void()> clickCB;
  Ptr<Transform> bgTrans;
  /// All optional: haloPath with haloColorX, Y, Z, W; stageBgTrans; rakaiPath; qCardModelName with qCardModelRoot;
  /// superWeaponID, a text; for a rider battlePetName with battlePetRoot.
  Ptr<ScriptTable> otherParam;
};

/// Shows a hero with his weapon, flag and extras, in the light that was made for his model.
///
/// The stage has "camera", "prefabRoot" and, for a flag, "model". The light has "modelItem", where he stands, inside
/// "modelRoot", which the finger turns, and his flat shadow "plane_ui".
class Brelm3DHeroRenderer : public Brelm3DUIRenderer {
 public:
  using HeroCallback = Delegate<void(const Ptr<SceneObject>& hero, const Ptr<SceneObject>& weapon)>;

  Brelm3DHeroRenderer();
  ~Brelm3DHeroRenderer() override;

  /// Throws KeyMissing for a hero without his rows.
  void Create(const Ptr<Transform>& textureTrans, const HeroShow& show, MonsterAnimType animType,
              const HeroCallback& successCallback);

  /// Nothing happens unless he holds a weapon that has a super weapon.
  void ChangeSuperWeapon(bool isSuperWeapon);
  // In windows weapons change without a fade.
  void StartWeaponFade(bool /*isFadeIn*/, float /*fadeTime*/) {}
  void StopWeaponFade() {}
  void InitSuperWeapon() {}

  /// 0 when the table names none. Throws FormatError for a text that is no whole number.
  static int GetSuperWeaponID(const Ptr<ScriptTable>& otherParam);
  /// Puts body and skeleton on the layer of windows' models, or on that of hidden actors.
  void EnableModelByLayer(const Ptr<Transform>& model, bool isShow) const;
  /// The object stands in the window of a combine skill.
  static bool IsInCombineSkill(const Ptr<SceneObject>& object);

  void onEnable() override;

 protected:
  /// Loads flag and hero.
  void CreateHeroAsync(const HeroShow& show, const std::string& tableModel);
  /// For the hero who has come.
  void CreateWeaponAsync(const HeroShow& show, MonsterAnimType animType);
  void CarryOtherWidget(const Ptr<ScriptTable>& otherParam, const PartCallback& placeRakai);
  void CreateBattlePetAsync(const Ptr<ScriptTable>& otherParam);
  void InitFlag(const HeroShow::Flag& flag);
  void MakeDragable(const Ptr<Transform>& textureTrans, const HeroShow& show);

  const Ptr<SpringBoneSys> m_springBoneSys;
  Ptr<CharacterLightController> m_lightCtrl;

 private:
  Routine CreateAsync(Ptr<Transform> textureTrans, HeroShow show, MonsterAnimType animType,
                      HeroCallback successCallback);
  void CreateLightAsync(const std::string& path);
  void CreateCharacterAsync(const std::string& path);
  void CreateFlagAsync(const std::string& path);
  void CreateMonsterAsync(const std::string& name, const Ptr<Transform>& root, ResType type);
  void CreateQCardAsync(const ScriptTable& otherParam);
  void LoadWeaponAsync();
  void ChangeWeaponAsync(const WeaponCreateParam& weapon);
  void SetCharacterAnimator(const std::string& path);
  void OnWeaponLoaded(const Ptr<SceneObject>& weapon, const char* showState);
  void LightHero(const Ptr<SceneObject>& hero);

  Ptr<Transform> characterParent;
  MonsterAnimType m_animType = MonsterAnimType::InFight;
  /// With the normal skin, whichever is shown.
  WeaponCreateParam m_weaponParam;
  Ptr<SceneObject> weaponObject;
};

}  // namespace brelm

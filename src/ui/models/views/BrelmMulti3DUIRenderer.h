#pragma once
#include "Ground.h"
#include "actors/equipment/MonsterWeaponRule.h"
#include "ui/models/Brelm3DUIRenderer.h"

namespace brelm {

class SpringBoneSys;

/// Shows several characters on a stage that the window brings along. Each stands under a node of its own, its binder,
/// and comes, changes and goes without the others.
class BrelmMulti3DUIRenderer : public Brelm3DUIRenderer {
 public:
  BrelmMulti3DUIRenderer();
  ~BrelmMulti3DUIRenderer() override;

  /// In place of the binder's earlier one. With genes he rides, whatever the pose; with a basic id below 0 his hands
  /// are empty. The extras are those of `HeroShow`, and forceFullScreenBg.
  void AddCharacter(const Ptr<Transform>& binder, const std::string& modelPath, const List<int>& mountGeneList,
                    const std::string& lightName, int weaponID, int weaponBasicID, int weaponLevel, bool hideEffect,
                    int weaponSkin, MonsterAnimType pose, const PartCallback& successCallback,
                    const Ptr<ScriptTable>& extras);
  void RemoveCharacter(const Ptr<Transform>& binder);
  void CreateCharacterOtherWidgetsAsync(const Ptr<Creator>& creator, const Ptr<ScriptTable>& extras);

  /// The widget's first child is the stage: it is moved to the view's place.
  void InitRootPos(const Ptr<Transform>& textureTrans);
  /// Nothing happens for a node without a camera.
  void ReplaceCamera(const Ptr<Transform>& cameraTrans);
  void AllowHDR(bool allow) { m_allowHDR = allow; }

  void onEnable() override;

 private:
  struct Character {
    bool Rides() const { return !genes.empty(); }

    std::string modelName, lightName;
    List<int> genes;
    WeaponCreateParam weapon;
    MonsterAnimType pose;
  };

  void HoldStage() override;
  Routine CreateModelAsync(Ptr<Transform> binder, Character character, PartCallback successCallback,
                           Ptr<ScriptTable> extras);
  void CreateCharacterAsync(const Ptr<Creator>& creator, const std::string& name);
  static void CreateWeaponAsync(Creator& creator, const Character& character);
  static void LoadWeaponAsync(Creator& creator, const Character& character);
  static void CreateMonsterAsync(Creator& creator, const std::string& name, const Ptr<Transform>& root, ResType type);
  static void Place(const Ptr<Transform>& binder, const Creator& creator, const Character& character);

  OrderedMap<Ptr<Creator>, Ptr<SpringBoneSys>> m_springBoneSysDic;
};

}  // namespace brelm

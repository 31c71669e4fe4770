#pragma once
#include "battle/InstanceSlot.h"
#include "battle/sandtable/EScenarioStateType.h"

namespace engine {
class Material;
}

namespace brelm {

class AnimationContext;

/// The flags and shields on the cells of the sand table. They stand only as long as the view is close above the map:
/// the scripts ask for them again each time that it comes there.
class ScenarioFlagManager : public Object {
 public:
  void OnEnter(const Ptr<Transform>& parent);
  void OnExit();
  /// All flags and shields go.
  void OnClear();
  void Update();

  /// Several may stand on one cell. `bShowUnlock` unfurls it, which begins the reveal of the cells that were unlocked.
  void ShowFlag(int x, int y, bool bUnlock, int country, bool bShowUnlock, bool showAttackFX);
  /// One for each cell.
  void ShowShield(int x, int y);
  void HideShield(int x, int y);

  void UpdateFlagAlpha(float alpha);
  void UpdateShieldAlpha(float alpha);

 private:
  /// Something that stands on a cell.
  struct Item : Object {
    void SetAlpha(float alpha) const;

    int x = 0, y = 0;
    InstanceSlot model;
    /// Shared by all of its kind.
    Ptr<Material> m_material;
  };
  using ShieldItem = Item;

  struct FlagItem : Item {
    void InitAnimation();
    void Unfurl();
    /// The object is the caller's.
    Ptr<SceneObject> Drop();

    int nCountry = 0;
    bool isUnlock = false, isShowUnlock = false;
    Ptr<AnimationContext> m_animationText;
    int m_TimerID = 0;
  };

  void ScenarioStateChange(EScenarioStateType entered);
  /// Tells whether there still is a table to stand on.
  bool Place(Item& item, float height) const;

  Ptr<Transform> m_flagRoot, m_CurAttackLevelFX;
  List<Ptr<FlagItem>> m_flagItemList;
  List<Ptr<ShieldItem>> m_ShieldItemList;
  /// By country.
  OrderedMap<int, IdleObjects> m_flagPools;
  IdleObjects m_shieldPools;
};

}  // namespace brelm

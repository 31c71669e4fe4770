#pragma once

#include <string>

#include "Ground.h"
#include "core/systems/SystemModuleMgr.h"
#include "core/systems/TCoreSystem.h"
#include "ui/hud/HeadTips.h"

namespace engine {
class UiWidget;
}

namespace brelm {

class NewHeadNameModule;

enum class HeadTopItemType { AsyncPvpTop = 1 };

/// All that is drawn over the heads of actors: names and bars (NewHeadNameModule), bubbles (HeadBubbleModule) and tips.
/// It keeps the roots that they hang on, which outlive scenes, and the rules by which they are placed, sized and faded.
/// They are placed in the root's space: that of the world, unless the interface is hidden and the root is far away.
/// It learns of actors through events, and changes nothing about them.
class HeadObjectSys : public TCoreSystem<HeadObjectSys>,
                      public HeadTips,
                      public IResetable,
                      public IUpdateable,
                      public ILateUpdateable,
                      public IFixedUpdateable {
 public:
  static constexpr char HeadNameRootPrefabName[] = "Head_Name_Root", EliteHUDRootName[] = "EliteHUD_Root";
  static constexpr char MonsterHUDRootName[] = "MonsterHUD_Root", ActorBubbleRootName[] = "ActorBubble_Root";
  static constexpr int MaxNodeNumPerBatch = 10;

  // ---- The roots, made at the first use of one

  const Ptr<Transform>& m_nameRoot() { return Roots().common; }
  const Ptr<Transform>& m_nameEliteRoot() { return Roots().elite; }
  const Ptr<Transform>& m_nameNormalRoot() { return Roots().monster; }
  const Ptr<Transform>& m_actorBubbleRoot() { return Roots().bubble; }
  /// A node with a panel of its own below the monsters' root, with room for another child.
  Ptr<Transform> GetFreeNormalBatchNode();

  // ---- Names and bars

  Ptr<NewHeadNameModule> m_newHeadNameModule() const;
  void PreLoadHeadNames();
  /// With what is known of the map's actors, whose numbers begin anew. The tips of NPCs stay, and the bubbles.
  void ClearHeadNames();

  /// The one mark over a card of the player's; it moves to whichever is named.
  void UpdateHeadTopItem(SceneActor* actor, HeadTopItemType type, bool show);
  static std::string GetHeadItemNameByType(HeadTopItemType type);

  // ---- What all widgets over heads share

  /// The follow camera, or that of the hero's vehicle while he aims with it.
  static Ptr<Transform> ViewingCamera();
  /// Over the head, and the higher the further it is from the camera: `offsetY` for each unit along the ground.
  static void SetCharacterNameLabel(const Ptr<Transform>& camera, const SceneActor* target, const Ptr<Transform>& name,
                                    bool hideName, float offsetY);
  /// The scale at which it seems about as large from any distance. `zDistance` is negative behind the camera.
  float GetCameraDistanceWeight(const Ptr<Transform>& cameraTrans, const Ptr<Transform>& labelTrans,
                                float& zDistance) const;
  /// In cities far ones fade, each as often as its own timer lets it.
  void UpdateWidgetAlpha(const Ptr<UiWidget>& widget, const SceneActor* actor, float& timer) const;
  void UpdateWidgetAlpha(const Ptr<Transform>& trans, const SceneActor* actor, float& timer) const;

  // ---- Called by the system manager

  void Init() override {}
  void OnInitFinished() override;
  void Release() override;
  void Reset() override { m_modulMgr.ModuleReset(); }
  void ModuleReset() { Reset(); }
  void Update() override;
  void LateUpdate() override { m_modulMgr.ModuleLateUpdate(); }
  void FixedUpdate() override;

  /// The follow camera is switched off.
  bool SelfLateUpdate = false;

 private:
  struct RootNodes {
    Ptr<Transform> common, elite, monster, bubble;
  };
  struct SepcHeadTopItem {
    Ptr<SceneObject> m_headTopObj;
    LifePtr<SceneActor> m_actor;
    HeadTopItemType m_type{};
  };

  const RootNodes& Roots();
  void AddHandlers();
  void RecycleSpecHeadItem();

  SystemModuleMgr m_modulMgr;
  RootNodes m_roots;
  List<Ptr<Transform>> _m_monsterHUDBatchs;
  Ptr<Transform> m_headTipCamera, m_curSelfMainCityName;
  SepcHeadTopItem m_specHeadTopObj;
  /// Below 1 on screens that are narrower than 16 to 10.
  float m_widthHeightRadio = 0, m_CameraDistanceWeightParam = 0;
  /// Widgets fade between these distances from the hero.
  float m_fullAlphaSight = 0, m_heroSight = 0;
  float m_alphaUpdateInter = 1;
};

}  // namespace brelm

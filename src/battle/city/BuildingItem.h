#pragma once
#include "battle/InstanceSlot.h"
#include "battle/city/BuildingUpgradeFXMgr.h"
#include "engine/math/Rect.h"

namespace engine {
class Collider;
}

namespace brelm_resource {
struct ResBuilding;
struct ResbuildingModel;
}  // namespace brelm_resource

namespace brelm {

enum class EBuildType { None, FuncBuild, DecorateBuild, AreaBuild };

/// One building of the main city. The scene has its place and its effects; its models are those of its level.
///
/// All models of a level load together and take the place of the old ones in one step. A level that is set meanwhile
/// takes the place of the one that is loading.
class BuildingItem : public Object {
 public:
  BuildingItem(const Ptr<Transform>& mainScene, const Ptr<brelm_resource::ResBuilding>& row);

  /// Nothing happens for the present level, nor while the building's area is locked.
  void SetBuildingLevel(int level, bool showDissolve);
  /// If it stands in that area, it begins at level 0.
  void AreaUnlock(int area);
  /// False from the setting of a level until its models are shown.
  bool LoadDone() const { return m_isLoadDone; }
  /// Tells the map what is in the way, and where nothing is any more.
  void UpdateColliderAreaData();

  void ShowOrHideUpgradeFX(bool show, bool rightNow);
  void ShowUnlockFx(const Delegate<void()>& callback) const;

  void Update(float deltaTime);
  void Release();

 private:
  struct BuildingModel : Object {
    Ptr<brelm_resource::ResbuildingModel> m_BuildingModelData;
    InstanceSlot m_Object;
    /// Also when it has failed.
    bool isLoadDone = false;
    List<Ptr<Collider>> m_colliders;
  };
  using Models = List<Ptr<BuildingModel>>;

  bool IsArea() const;
  void StartLoad(BuildingModel& model);
  void SetBuildingObject(BuildingModel& model) const;
  bool IsReadyToChange() const;
  void BuildingModelLoadDoneCallback();
  void StartBuildingDissolve(bool reverse, const Delegate<void()>& then) const;
  void ChangeModel();
  static void ReleaseModels(Models& models);

  Ptr<brelm_resource::ResBuilding> m_BuildingData;
  int m_nBuildingLevel = -1;
  Ptr<Transform> buildingRootTs;
  /// Those that are shown, and those that are to be.
  Models m_BuildingModelList, m_PreLoadBuildingModelList;
  bool m_showDissolve = false, m_isLoadDone = true;
  /// The ground on which models stood that have just gone.
  List<Rect> m_clearedGround;

  Ptr<Transform> m_upgradeFX, m_upgradeFinishFX, m_unlockFX;
  BuildingUpgradeFXMgr m_BuildingUpgradeFXMgr;
  float m_showFXTime = 0;
};

}  // namespace brelm

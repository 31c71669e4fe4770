#pragma once
#include "core/systems/TCoreSystem.h"
#include "engine/base/Containers.h"
#include "engine/base/Delegate.h"

namespace engine {
class SceneObject;
}

namespace brelm {

class BuildingItem;

/// The buildings of the main city, one for each row of their table. The scripts keep their levels. An id without a
/// building is passed over.
class MainCityBuildingManager : public TCoreSystem<MainCityBuildingManager>, public IUpdateable {
 public:
  /// Finds their places in the scene; their models go on loading afterwards.
  void InitBuildings();
  bool BuildingLoadDone() const;
  void ReleaseBuilding();

  void SetBuildingLevel(int id, int level, bool showDissolve);
  void ShowOrHideUpgradeFX(int id, bool show);
  /// Calls back when the effect is over, or at once when the building has none.
  void ShowUnlockFx(int id, const Delegate<void()>& callback);
  void ResetMainCitySceneFogColor() const;

  void Init() override;
  void Update() override;
  void Release() override;

  /// The root of the main city's scene.
  Ptr<SceneObject> m_MainScene;

 private:
  void OnEnterSmithy(const Ptr<Object>& enters, const Ptr<Object>&);
  void OnUnlockArea(const Ptr<Object>& buildingID, const Ptr<Object>&);

  OrderedMap<int, Ptr<BuildingItem>> m_BuildingDic;
};

}  // namespace brelm

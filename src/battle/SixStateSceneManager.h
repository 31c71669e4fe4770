#pragma once
#include "core/systems/TCoreSystem.h"
#include "engine/math/Vector3.h"

namespace brelm {

class SixStateCamera;

/// The strategy map. Positions are in its own space.
class SixStateSceneManager : public TCoreSystem<SixStateSceneManager> {
 public:
  void OnEnterScene(const Ptr<SixStateCamera>& camera, const std::string& enterType);
  void OnExitScene();

  Vector3 GridPosToScenePosition(int x, int y) const;
  /// The nearest position on the map.
  Vector3 GetCameraPositionBounds(const Vector3& position) const;
  /// As parts of the map's sides.
  Vector3 GetPosPercent(const Vector3& position) const;

  void DragScene(const Vector3& position);
  void DragEndScene(const Vector3& position, bool showGridInfo);
  void ClickScene(const Vector3& position, bool isClick);

  void Init() override;
};

}  // namespace brelm

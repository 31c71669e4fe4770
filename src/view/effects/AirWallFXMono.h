#pragma once
#include "Ground.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"
#include "records/Record.h"

namespace engine {
class BoxCollider;
}

namespace brelm_resource {
struct ResBuilding;
}

namespace brelm {

/// Makes an invisible wall glow where the hero touches it, until three seconds after the last touch. The wall of a
/// building also tells what unlocks it.
class AirWallFXMono : public Component {
 public:
  static constexpr char WALL_FX_NAME[] = "fx_zhuangjikongqiqiang", HIT_FX_NAME[] = "fx_zhuangjikongqiqiang_02";

  /// Nothing for a wall that is no box.
  void ShowAirWallFX(const Vector3& position);

  void onFrame() override;
  void onDisable() override { Hide(); }

  Ptr<ResBuilding> m_buildingData;

 private:
  struct Effect {
    const char* name;
    float lift;
    Ptr<SceneObject> object = nullptr;
    bool isLoading = false;
  };

  void MeasureWall(const BoxCollider& box);
  void Show(Effect& effect);
  void Place(const Effect& effect) const;
  void Hide();
  void TellCondition() const;

  Effect m_wallFX{WALL_FX_NAME, 0}, m_hitFX{HIT_FX_NAME, 1.5f};
  /// The wall's yaw and two points of its centre line, at the last touch.
  float m_rotation = 0;
  Vector3 m_centerPos1, m_centerPos2;
  Vector3 m_hitPosition;
  /// Seconds since the last touch.
  float m_duration = 0;
  bool m_needUpdate = false;
};

}  // namespace brelm

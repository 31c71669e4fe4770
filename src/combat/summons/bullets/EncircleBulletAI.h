#pragma once
#include "combat/summons/bullets/FlyBulletAI.h"

namespace brelm {

/// Circles the shooter, or the place where that stood, at the distance of its launch offset.
class EncircleBulletAI : public FlyBulletAI {
 public:
  /// The model circles the shooter as it is drawn, by a clock of its own, and is called back when it strays.
  void Update(float deltaTime) override;

 protected:
  void InitData() override;
  void InitStartPos() override;
  void InitLogic() override;
  void UpdateBulletPos(VInt deltaTime) override;

 private:
  struct Orbit {
    VInt radius;
    /// From the centre to the start.
    VInt3 startDir;
    bool hasMoved = false;
    /// When the model was last put where the logic is, and the seconds drawn since.
    VInt syncTime;
    float viewTime = 0;
  };

  VInt3 GetDirByLifeTime(VInt lifeTime);

  Orbit m_orbit;
};

}  // namespace brelm

#pragma once
#include <optional>

#include "Ground.h"
#include "engine/math/Color.h"
#include "engine/scene/Component.h"

namespace brelm {

/// On a piece of equipment that lies on the ground: after a while it pales, later it goes, and at the hero's touch it
/// goes at once.
class DropEquipCollider : public Component {
 public:
  void Init(int id);
  /// As it was before it paled.
  void RevertShader() { SetPale(false); }
  static Color RandomColor();

  void onFrame() override;
  void onTriggerEnter(const Ptr<Collider>& other) override;

  int equipId = 0;

 private:
  void SetPale(bool isPale);
  void Vanish();

  /// Seconds since `Init`; none before it, and after the end.
  std::optional<float> time;
  float weakenTime = 0, maxTime = 0;
  bool isWeaken = false;
};

}  // namespace brelm

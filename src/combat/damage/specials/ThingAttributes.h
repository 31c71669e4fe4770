#pragma once
#include <optional>

#include "combat/damage/specials/BaseSpecialAttr.h"
#include "math/VInt.h"

namespace brelm {

struct HitEvent;

// Things that stand or roll on a map.

/// Casts its first skill, runs its route, and shatters at the end of it.
class StoneAttribute : public BaseSpecialAttr {
 public:
  void OnRelease() override;

 protected:
  void AttrInit() override;

 private:
  void StartPatrol();
  void OnNavEnd(const Ptr<Object>&, const Ptr<Object>& actor);
};

/// Offers a button while the hero is near, and opens when the hero has stood still for a while after pressing it.
class HingeDoorAttribute : public BaseSpecialAttr {
 public:
  void OnInst() override;
  void Update(VInt deltaTime) override;
  void OnRelease() override;

 protected:
  void AttrInit() override;

 private:
  void StartOpenDoorPregress(const Ptr<Object>&, const Ptr<Object>&);
  void ShowButton(bool show);

  /// When the button was pressed.
  std::optional<VInt> m_startTime;
  bool m_isOpening = false, m_hasOpenBtn = false;
};

/// Opens at the first blow, and drops its reward a moment later. One that nobody has struck drops it when it leaves
/// sight.
class RewardBoxAttribute : public BaseSpecialAttr {
 public:
  void HandleAttacked(const HitEvent& hit) override;
  void OnRelease() override;

 protected:
  void AttrInit() override { m_alreadyAttacked = false; }

 private:
  bool m_alreadyAttacked = false;
};

}  // namespace brelm

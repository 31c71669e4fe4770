#pragma once
#include "Ground.h"
#include "combat/damage/records/CDamageInfo.h"
#include "combat/damage/records/HurtInfo.h"
#include "ui/hud/DamagePopupInfo.h"

namespace brelm {

class DamagePopupInfo;
class HurtInfo;
class SceneActor;

/// A hurt on its way through the victim's intake, with what has been found out about it so far.
struct Blow {
  const CDamageInfo& Record() const { return *hurt->m_damageInfo(); }
  bool IsBlocked() const { return popup && popup->mIsBlock; }
  bool IsCrit() const { return popup && popup->mIsCrit; }
  /// It has met a guard that did not hold.
  bool BreaksBlock() const { return popup && !popup->mIsBlock && popup->mBlockValueReduce >= 1; }

  Ptr<HurtInfo> hurt;
  /// May have left the map since it struck.
  LifePtr<SceneActor> attacker;
  SceneActor* victim = nullptr;
  bool wasDead = false;
  /// What the formula has said; none when it was not asked, or had nothing to say.
  Ptr<DamagePopupInfo> popup = nullptr, extraPopup = nullptr;
  /// What the blow is worth, and what is applied of that.
  int damage = 0, applied = 0;
};

}  // namespace brelm

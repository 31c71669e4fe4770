#pragma once
#include <optional>

#include "Ground.h"
#include "combat/damage/formula/DamageCalculate.h"
#include "combat/damage/records/CDamageInfo.h"
#include "combat/damage/records/HurtInfo.h"

namespace brelm {

class HurtInfo;
class SceneActor;

/// What has become of a blow. Each gate on its way gives its own, and the battle's log tells why one has done no harm.
enum class BlowVerdict {
  Hits,
  // Where it falls on somebody whom nothing can touch.
  Invincible,
  InCombineSkill,
  InPeerless,
  Dead,
  // Before it is queued.
  IgnoresDamage,
  OutOfView,
  AboveQuality,
  // At the victim, who may have become invincible or dead meanwhile.
  SparedByCamp,
  Exempt,
  WithoutDamage,
  Guarded,
  Absorbed,
};

/// A hurt on its way through the victim's intake, with what has been found out about it so far.
struct Blow {
  /// Why nothing can touch him, or `Hits`.
  static BlowVerdict VerdictOnState(const SceneActor& victim);

  /// Somebody reads which blows have missed.
  static bool IsLoggingMisses();
  /// To the log, for blows that are none to speak of; those that hit have lines of their own.
  static void LogMiss(BlowVerdict verdict, const SceneActor* attacker, const SceneActor& victim, int damageId);

  const CDamageInfo& Record() const { return *hurt->m_damageInfo(); }
  bool IsBlocked() const { return result && result->isBlockSuc; }
  bool IsCrit() const { return result && result->isCrit; }
  /// It has met a guard that did not hold.
  bool BreaksBlock() const { return result && !result->isBlockSuc && result->blockReduce >= 1; }

  Ptr<HurtInfo> hurt;
  /// May have left the map since it struck.
  LifePtr<SceneActor> attacker;
  SceneActor* victim = nullptr;
  bool wasDead = false;
  BlowVerdict verdict = BlowVerdict::Hits;
  /// What the formula has said; none when it was not asked, or had nothing to say.
  std::optional<DamageResult> result = std::nullopt;
  /// What the blow is worth, and what is applied of that.
  int damage = 0, applied = 0;
};

}  // namespace brelm

#pragma once
#include "combat/buffs/BuffKinds.h"
#include "math/VInt.h"

namespace brelm {

class SceneActor;

/// A request to put a buff on an actor. It lives for the call only.
///
///   actor->HandleAddTargetBuff({.m_targetActor = actor, .m_sourceActor = caster, .m_buffId = id});
struct ActorBuffAddEvent {
  static ActorBuffAddEvent Default() { return {}; }

  SceneActor* m_targetActor = nullptr;
  /// None: the target itself.
  SceneActor* m_sourceActor = nullptr;
  int m_buffId = 0;
  /// It has been spread to this actor, and spreads no further.
  bool m_isSecond = false;
  /// It comes from a trigger that fired: the buff waits for nothing.
  bool m_isTriggerRun = false;
  BuffValueType m_NetEffectType = BuffValueType::Percent;
  /// The chance in thousandths and the seconds; 0 leaves them to the row. A negative duration is endless.
  VInt m_effectRate = VInt::zero, m_duration = VInt::zero;
  /// Of a buff that comes over from another actor; 0 is now.
  VInt m_startTime = VInt::zero;
  /// The stacks beyond the first.
  int m_buffStackCount = 0;
  /// What the row's formulas are fed.
  int m_nFormulaValue = 0;
};

}  // namespace brelm

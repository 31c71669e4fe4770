#pragma once
#include "math/VInt.h"

namespace brelm {

/// What the constants table says about guarding, moving and the actors' states. It is read when the first actor needs
/// it. Seconds, units and units per second.
struct ActorTuning {
  static const ActorTuning& Shared() { return processState<ActorTuning>(); }
  ActorTuning();

  // ---- The guard
  VInt m_initBlockBeatBackSpeed, m_initBlockRangeCosin;
  /// How far a broken guard must refill, and how long any guard rests before it does.
  VInt m_initBlockRecoverRatio, m_nRecoveryTime;
  VInt m_minAntiSkillNeedBlock;
  /// What the anti-skill stance and walking cost, per update.
  VInt m_nAntiBlockValue, m_nBlockMoveValue;
  /// The cosine that parts walking ahead or back from walking aside.
  VInt MoveStateJudgeVal;

  // ---- Corrections of damage that every card has, and their slots
  VInt m_floatingDamageReduce, m_positionDamageAdd;
  int m_floatingDamageIdx, m_positionDamageIdx;

  // ---- Moving
  VInt m_initWalkSpeedAdd, m_initWalkAnimSpeed, m_initSprintSpeedAdd;
  /// The run-up on foot.
  VInt m_normalSpeedUpTime;
  VInt m_windSpeedAdd;
  float stepVolume;
  VInt jumpTurnSpeed;
  float climbSpeed;

  // ---- The roll out of a hit
  struct Roll {
    VInt m_rollMoveSpeed, m_rollDuration, m_rollLoopMoveSpeed;
    VInt m_upMoveSpeed, m_gravity;
    int m_addBuffID;
    VInt m_addBuffDuration, m_rollEndDuration;
  } roll;

  /// A stun knocks its victim away.
  VInt dizzyMoveSpeed, dizzyMoveTime;
  /// For so long a body lies after its animation.
  VInt FLOAT_DOWN_TIME;
};

}  // namespace brelm

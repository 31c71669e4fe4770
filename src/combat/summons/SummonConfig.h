#pragma once
#include "math/VInt3.h"

namespace brelm {

class SceneActor;

/// The kinds of summon. Skill effects name them by number.
enum class SummonAIType {
  None = 0,
  TaveshQiu = 1,
  StoneThrowerFX = 2,
  FlyBullet = 3,
  SuicideBomber = 4,
  RandomPosFX = 5
};

/// What a skill wants summoned.
struct SummonConfig {
  /// The placement that starts a summon at a bone of the summoner.
  static constexpr int kAtBone = 13;

  /// The summoner; a summon may outlive it.
  LifePtr<SceneActor> m_actor;
  int m_skillNumber = 0, m_skillLevel = 0, m_skillID = 0, m_effectIndex = 0;
  /// Seconds; negative is endless.
  VInt m_lefeTime;
  /// Which attack of the skill's display row its hits are.
  int m_fxIndex = 0;
  /// The volley, or 0; whether its bullets share whom they have hit, and spread over the enemies.
  int m_groupID = 0;
  bool m_groupMutex = false, m_groupTargetMutex = false;
  int m_bulletID = 0;
  bool m_lifeEndAfterActorDie = false;
  int m_skillSeq = 0;
  /// Where and in which direction a bullet begins that takes another one's place; zero for the shooter's own.
  VInt3 m_exchangePos, m_exchangeForward;
  int m_poisition = 0;
  std::string m_boneName;
};

}  // namespace brelm

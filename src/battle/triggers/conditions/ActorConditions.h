#pragma once
#include "battle/triggers/BaseCondition.h"

namespace brelm {

// Conditions on how actors stand now. Where one takes a monster's id or the hero, -1 is the hero, and never holds on
// lockstep maps.

/// Number: the monster that has come into sight.
class CheckActorInSightCondition : public BaseCondition {
  bool Holds(const Question& q) override;
};
/// Number: the monster whose model is ready.
class ActorIsMonsterCondition : public BaseCondition {
  bool Holds(const Question& q) override;
};
/// Number: the NPC that has died, 0 for any.
class ActorIsNPCCondition : public BaseCondition {
  bool Holds(const Question& q) override;
};
/// Numbers: monster or hero, per cent of health, the comparison if not "at most". The dead have none.
class CheckMonsterHPCondition : public BaseCondition {
  bool Holds(const Question& q) override;
};
/// By its kind: all these monsters stand by; those of one id have ended their patrol; one lives and another does not.
class CheckMonsterState : public BaseCondition {
  bool Holds(const Question& q) override;
};
/// Number: a buff that nobody alive has.
class CheckNonexistBuffByIDCondition : public BaseCondition {
  bool Holds(const Question& q) override;
};
/// Numbers: a monster, and millimetres from the hero at most.
class CheckActorDistanceCondition : public BaseCondition {
  bool Holds(const Question& q) override;
};
/// Numbers: monster or hero, a buff, a number, the comparison.
class CheckBuffNumCondition : public BaseCondition {
  bool Holds(const Question& q) override;
};
/// Numbers: a monster and a sign of its AI.
class CheckAIHasSignCondition : public BaseCondition {
  bool Holds(const Question& q) override;
};
/// Number: 1 if all AI must be on, else off.
class CheckAIEnable : public BaseCondition {
  bool Holds(const Question& q) override;
};
/// Numbers: 1 if the guide must lead to that end point, else not; the end point.
class CheckFuideArrowStateCondition : public BaseCondition {
  bool Holds(const Question& q) override;
};
/// Number: stages of the hero's gauge.
class CheckPeerlessCondition : public BaseCondition {
  bool Holds(const Question& q) override;
};
/// Numbers: a monster, and hundredths of its super armour at most; only whole hundreds count.
class CheckBossPAValueCondition : public BaseCondition {
  bool Holds(const Question& q) override;
};
/// Number: hundredths of the block value, likewise.
class CheckActorBlockValueCondition : public BaseCondition {
  bool Holds(const Question& q) override;
};
/// Numbers: an own card or -1 for the average of all, and the per cent of health that it is below.
class CheckTeamCardHPCondition : public BaseCondition {
  bool Holds(const Question& q) override;
};

}  // namespace brelm

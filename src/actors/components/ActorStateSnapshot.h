#pragma once
#include <array>

#include "Ground.h"
#include "actors/components/EActorControllState.h"

namespace brelm {

/// Which controls an actor is under. Several sources may hold the same one, each under its level and several times; it
/// ends with the last of them. Only `CheckInControll` without a level takes masks; others throw IndexOutOfRange.
class ActorStateSnapshot {
 public:
  /// For a mask: any of its states. For `C_None`: that no state is held at all.
  bool CheckInControll(EActorControllState cs) const;
  bool CheckInControll(EActorControllState cs, int level) const { return LevelsOf(cs).contains(level); }
  /// Each once, in the order in which they came.
  List<int> GetControlLevelsByState(EActorControllState cs) const;

  void AddControll(EActorControllState cs, int level);
  /// Takes back one hold of that level, if there is one.
  void CleanControll(EActorControllState cs, int level);
  /// Ends what is held under no row of an effect. Buffs stay, and take their own holds back.
  void KeepEffects();

 private:
  const List<int>& LevelsOf(EActorControllState cs) const;

  /// A bit for each state that is held.
  int _m_controllState = 0;
  /// For each state, a level as often as it holds it.
  std::array<List<int>, static_cast<size_t>(EActorControllState::C_Max)> m_controlLevelMap;
};

}  // namespace brelm

#include "actors/components/ActorStateSnapshot.h"

namespace brelm {

bool ActorStateSnapshot::CheckInControll(EActorControllState cs) const {
  const int number = static_cast<int>(cs);
  if (cs == EActorControllState::C_None) return _m_controllState == 0;
  return (_m_controllState & (cs >= EActorControllState::C_Max ? number : 1 << number)) != 0;
}

const List<int>& ActorStateSnapshot::LevelsOf(EActorControllState cs) const {
  const auto index = static_cast<size_t>(cs);
  if (index >= m_controlLevelMap.size()) throwIndexOutOfRange(static_cast<int>(cs), m_controlLevelMap.size());
  return m_controlLevelMap[index];
}

List<int> ActorStateSnapshot::GetControlLevelsByState(EActorControllState cs) const {
  List<int> levels;
  for (const int level : LevelsOf(cs)) {
    if (!levels.contains(level)) levels.add(level);
  }
  return levels;
}

void ActorStateSnapshot::AddControll(EActorControllState cs, int level) {
  const_cast<List<int>&>(LevelsOf(cs)).add(level);
  _m_controllState |= 1 << static_cast<int>(cs);
}

void ActorStateSnapshot::CleanControll(EActorControllState cs, int level) {
  auto& levels = const_cast<List<int>&>(LevelsOf(cs));
  levels.remove(level);
  if (levels.empty()) _m_controllState &= ~(1 << static_cast<int>(cs));
}

void ActorStateSnapshot::KeepEffects() {
  for (size_t state = 0; state < m_controlLevelMap.size(); ++state) {
    // Only effects silence, under the priority of a skill.
    if (static_cast<EActorControllState>(state) == EActorControllState::C_Slience) continue;
    List<int>& levels = m_controlLevelMap[state];
    levels.removeIf([](int level) { return level <= 0; });
    if (levels.empty()) _m_controllState &= ~(1 << state);
  }
}

}  // namespace brelm

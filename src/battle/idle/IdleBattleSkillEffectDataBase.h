#pragma once
#include "Ground.h"
#include "engine/base/Containers.h"
#include "engine/base/Ptr.h"

namespace brelm_resource {
struct ResSkillDisplay;
}

namespace brelm {

class IdleBattlePlayerController;

/// Something that a skill of the idle battle does between two moments: a blow, an effect, a sound, a move of the
/// weapon, a bullet. Each hero makes his once and runs them anew at every cast; what they show is loaded once.
class IdleBattleSkillEffectDataBase : public Object {
 public:
  using Items = List<Ptr<IdleBattleSkillEffectDataBase>>;

  /// All that the row asks for. Rows and names that are missing give nothing.
  static Items InitData(IdleBattlePlayerController& hero, const brelm_resource::ResSkillDisplay& display);

  /// Its skill begins.
  void Reset();
  /// One frame. Tells whether it has ended.
  bool Update(IdleBattlePlayerController& hero);
  /// Also for one that is cut short, or has not begun.
  virtual void EndExecute(IdleBattlePlayerController&) {}
  /// What it has shown goes back to the pool.
  virtual void Release() {}

  /// Seconds from the start of the skill.
  float m_startTime = 0, m_endTime = 0;

 protected:
  virtual void StartExecute(IdleBattlePlayerController& hero) = 0;
  virtual void OnUpdate() {}

 private:
  float m_curTime = 0;
  bool m_hasStarted = false;
};

/// A time or distance of the tables; an entry that a list lacks is 0.
inline float idleThousandths(int value) { return static_cast<float>(value) * 0.001f; }
inline float idleThousandths(const List<int>& values, int index) {
  return index < values.count() ? idleThousandths(values[index]) : 0;
}

}  // namespace brelm

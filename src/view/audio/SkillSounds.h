#pragma once
#include "combat/damage/records/RepeatableEffectInfo.h"
#include "combat/skills/timeline/BaseEffectHandle.h"
#include "records/Record.h"

namespace brelm_resource {
struct ResSound;
}  // namespace brelm_resource

namespace brelm {

struct CSoundData {
  explicit CSoundData(const ResSound& row);
  /// A clip, or the number of a group of voices.
  std::string soundName;
  VInt playTime, endTime;
  int isRepeat;
};

/// A sound of a skill.
class CSound : public RepeatableEffectInfo {
 public:
  explicit CSound(const CSoundData& data);
  /// With the first window, and no clip chosen.
  Ptr<CSound> Clone() const;

  VInt m_beginTime() const { return m_origTime.x; }
  VInt m_endTime() const { return m_origTime.y; }
  void SetTimes(VInt begin, VInt end) { SetRepeatInfo(m_repeatTime, {begin, end}); }

  std::string m_soundName;
  /// The clip that was chosen for this play.
  std::string m_finalSoundName;
};

/// A random voice is drawn once for each cast. A sound that has begun outlasts its skill.
class SoundEffecthandle : public BaseEffectHandle {
 public:
  void InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) override;
  void Execute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) override;
  EffectExecuteType GetEffectExecuteType() const override;
};

}  // namespace brelm

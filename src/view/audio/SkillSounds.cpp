#include "view/audio/SkillSounds.h"

#include "schema/tables/skill_display.h"

namespace brelm {

CSoundData::CSoundData(const ResSound& row)
    : soundName(row.Name.str()),
      playTime(Milliseconds(row.Time)),
      endTime(Milliseconds(row.EndTime)),
      isRepeat(row.IsRepeat) {}

CSound::CSound(const CSoundData& data)
    : RepeatableEffectInfo(data.isRepeat, VInt2(data.playTime, data.endTime)), m_soundName(data.soundName) {}

Ptr<CSound> CSound::Clone() const {
  const auto copy = make<CSound>(*this);
  copy->m_finalSoundName.clear();
  copy->Reset();
  return copy;
}

EffectExecuteType SoundEffecthandle::GetEffectExecuteType() const { return EffectExecuteType::View; }

}  // namespace brelm

/*
 * Turns the sound rows of a skill into timed effects. For each cast InitByCombo settles the clip
 * of every prototype and queues an idle sound with it; Execute later hands that sound to the fight
 * logic.
 */
#include "view/audio/SkillSounds.h"

#include "combat/skills/CSkill.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "schema/tables/skill_display.h"
#include "view/audio/AudioButtonExpand.h"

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

void SoundEffecthandle::InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) {
  for (Ptr<CSound>& prototype : skill.m_sound) {
    std::string clip = prototype->m_soundName;
    AudioButtonExpand::GetRandomVoice(clip);
    // GetRandomVoice changes the name in place; if nothing is left of it, this cast goes without
    // the sound.
    if (clip.empty()) continue;
    CSound& sound = TakeIdle(prototype);
    sound.Reset();
    sound.m_finalSoundName = clip;
    Queue(sound, EffectType::SoundEffect, skillSeq, fightLogic);
  }
}

void SoundEffecthandle::Execute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) {
  // The cast holds because InitByCombo queues nothing but CSound objects.
  fightLogic.PlayGameStateSound(static_cast<CSound&>(info));
}

EffectExecuteType SoundEffecthandle::GetEffectExecuteType() const { return EffectExecuteType::View; }

}  // namespace brelm

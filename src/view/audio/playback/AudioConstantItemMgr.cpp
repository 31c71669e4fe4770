/*
 * Sends music, skills, voices and battle noise to their lasting items and leaves starting,
 * stopping and fading to the play helper. Music runs through SwitchMusic, which pauses the channel
 * that is not wanted and changes the piece on the other; previousBgm notes the current piece and
 * decides whether a request starts anything and which channel ResumeMusic may wake. The game's
 * pause works apart from this, through volumes and the marks in m_pausables. The last part serves
 * AudioGroupMgr: it names the setting that a weakened group recovers to and notes in m_recovering
 * who is on the way. Init has to come before any request for music or effects.
 */
#include "view/audio/playback/AudioConstantItemMgr.h"

#include "actors/SceneActor.h"
#include "core/settings/ConstantsData.h"
#include "engine/scene/Transform.h"
#include "tables/TableLoader.h"
#include "view/audio/AudioButtonExpand.h"
#include "view/audio/MainCitySoundManager.h"
#include "view/audio/playback/AudioGroupMgr.h"
#include "view/audio/playback/AudioManagers.h"

namespace brelm {

namespace {

constexpr int kPausedMusicPercent = 2000312, kResumeFadeMilliseconds = 2000313, kPauseFadeMilliseconds = 2000320;

void hideAmbience() { MainCitySoundManager::Instance()->HidePlayingSound(); }
void resumeAmbience() { MainCitySoundManager::Instance()->ResumeHideSound(); }

}  // namespace

void AudioConstantItemMgr::Init(const Ptr<Transform>& listener) {
  bgmPauseVoice = ConstantsData::GetValue(kPausedMusicPercent) * 0.01f;
  // Despite its name, bgmPauseFadeTime is the length of the fade in GameResumeSound; bgmFadeTime
  // is that of FadePauseMusic. Both are turned from milliseconds into seconds.
  bgmPauseFadeTime = ConstantsData::GetValue(kResumeFadeMilliseconds) * 0.001f;
  bgmFadeTime = ConstantsData::GetValue(kPauseFadeMilliseconds) * 0.001f;

  const auto onListener = [&](const char* group) {
    // Fetched as kept items, so that StoreAction takes back their clips but does not pool them.
    const Ptr<AudioPlayItem> item = m_audio.m_clipPool.FectchPlayItem(true, {group});
    item->m_trans->setParent(listener, false);
    return item;
  };
  m_playerItem = onListener(AudioGroupMgr::GROUP_NAME_player);
  m_sysBgmItem = onListener(AudioGroupMgr::GROUP_NAME_scenebgm);
  m_sceneBgmPlayItem = onListener(AudioGroupMgr::GROUP_NAME_sysbgm);
  m_uniquePlayItem = onListener(AudioGroupMgr::GROUP_NAME_uniqueskill);
  m_plotvoiceItem = onListener(AudioGroupMgr::GROUP_NAME_plotvoice);
  m_atmosItem = onListener(AudioGroupMgr::GROUP_NAME_atmosphere);
  // The volume noted here is the one the template gave, and GameResumeSound fades back to it.
  for (const auto& item : {m_sysBgmItem, m_sceneBgmPlayItem, m_plotvoiceItem})
    m_pausables.add({item, item->m_source->volume});
}

// ---- Music

void AudioConstantItemMgr::PlayMusic(const std::string& sound, bool viewBgm) {
  if (viewBgm) hideAmbience();
  SwitchMusic(sound, viewBgm);
}

void AudioConstantItemMgr::PlayMusic(int soundId, bool viewBgm) {
  const auto row = TableLoader::Instance()->GetEntry<ResSoundSpecialList>(soundId);
  // A missing row or an empty path leaves both the current music and the ambience as they are.
  if (!row || row->soundPath.empty()) return;
  if (!viewBgm) resumeAmbience();
  SwitchMusic(row->soundPath, viewBgm);
}

void AudioConstantItemMgr::SwitchMusic(const std::string& sound, bool viewBgm) {
  // A copy, as the random choice is written back into the string it is given.
  std::string piece = sound;
  AudioButtonExpand::GetRandomVoice(piece);
  m_audio.m_playHelper.PauseSound(viewBgm ? m_sysBgmItem : m_sceneBgmPlayItem);
  PlaySceneBgmFunction(piece, viewBgm ? m_sceneBgmPlayItem : m_sysBgmItem);
  IsViewBgm = viewBgm;
}

void AudioConstantItemMgr::PlaySceneBgmFunction(const std::string& sound, const Ptr<AudioPlayItem>& item) {
  // It plays or loads already, so whoever waits for this request to begin need not.
  if (previousBgm == sound) return m_audio.m_hold.CheckPauseMainCityCacheSound(AudioGroupMgr::GetGroupNew(sound));
  if (!item || !item->m_trans) return;
  const AudioConfigMgr& config = m_audio.m_configMgr;
  // Noted before the piece sounds, so that asking for it again during the fade or the load does
  // not start it a second time.
  previousBgm = sound;
  if (item->m_source->isPlaying()) {
    // Cleared before the fade, so that the callback sees only a pause asked for while the old
    // piece was fading out.
    item->m_isPauseAsked = false;
    m_audio.m_playHelper.StopSound(item, config.m_fFadeOutTime, [this, sound, channel = item.get()] {
      // A pause during the fade is meant for the piece that follows.
      const bool isPaused = channel->m_isPauseAsked;
      // The flag had to be read before this, since AttachAudioPlayItem clears it. The new piece
      // begins without a fade, as the old one has just faded out.
      SetAudioClipAndPlay(sound, channel, 0);
      if (isPaused) m_audio.m_playHelper.PauseSound(channel);
    });
  } else if (sound.empty()) {
    m_audio.m_playHelper.StopSound(item, config.m_fFadeOutTime);
  } else {
    SetAudioClipAndPlay(sound, item, config.m_fFadeInTime);
  }
}

void AudioConstantItemMgr::SetAudioClipAndPlay(const std::string& sound, const Ptr<AudioPlayItem>& item, float fade) {
  // An empty name means silence. The callback of a fade-out also ends here when no piece is to
  // follow.
  if (sound.empty()) return;
  m_audio.m_playHelper.AttachConstantAndPlaySound(
      sound, true, {.playItem = item, .start = AudioClipLoadParam::Start::AtSetting, .fade = fade});
}

void AudioConstantItemMgr::PauseIfSounding(const Ptr<AudioPlayItem>& item, float fade) {
  if (item->IsSounding()) m_audio.m_playHelper.PauseSound(item, fade);
}

// The target is the player's current music volume, not the one the template gave.
void AudioConstantItemMgr::ResumeAtMusicVolume(const Ptr<AudioPlayItem>& item) {
  m_audio.m_playHelper.ResumeSound(item, 0, m_audio.m_configMgr.Volume(GroupType::Bgm));
}

void AudioConstantItemMgr::PauseMusic() {
  PauseIfSounding(m_sysBgmItem);
  PauseIfSounding(m_sceneBgmPlayItem);
  hideAmbience();
}

void AudioConstantItemMgr::FadePauseMusic() {
  m_audio.m_playHelper.PauseSound(m_sysBgmItem, bgmFadeTime);
  PauseIfSounding(m_sceneBgmPlayItem, bgmFadeTime);
  hideAmbience();
}

void AudioConstantItemMgr::ResumeMusic() {
  for (const auto& item : {m_sysBgmItem, m_sceneBgmPlayItem}) {
    // One that still fades out has the name of the piece before the current one.
    const bool isSwitching = item->m_fade && item->m_fade->callback;
    // Leaves alone the channel that SwitchMusic has set aside. If a view's piece is current, the
    // scene's item is paused under another key and stays so, until ResumeBgm wakes it.
    if (!item->m_isPause || (item->m_key != previousBgm && !isSwitching)) continue;
    ResumeAtMusicVolume(item);
    if (item == m_sysBgmItem) resumeAmbience();
  }
}

// Goes back from a view's music to the scene's. Unlike ResumeMusic, it does not ask which piece is
// current.
void AudioConstantItemMgr::ResumeBgm() {
  m_audio.m_hold.CancelSilencing();
  resumeAmbience();
  ResumeAtMusicVolume(m_sysBgmItem);
  m_audio.m_playHelper.StopSound(m_sceneBgmPlayItem);
}

void AudioConstantItemMgr::StopMusic() {
  for (const auto& item : {m_sysBgmItem, m_sceneBgmPlayItem}) {
    if (!item->IsSounding()) continue;
    m_audio.m_playHelper.StopSound(item);
    // Without this, PlaySceneBgmFunction would take a request for the same piece as one that plays
    // already and start nothing.
    previousBgm.clear();
  }
}

void AudioConstantItemMgr::PauseMainCitySound() {
  PauseIfSounding(m_sysBgmItem);
  resumeAmbience();
  hideAmbience();
}

bool AudioConstantItemMgr::IsPlayingMusic() const {
  return m_sysBgmItem->m_source->isPlaying() || m_sceneBgmPlayItem->m_source->isPlaying();
}

void AudioConstantItemMgr::UpdatePreviousBgm(const AudioPlayItem& item) {
  // One that was stopped still has its old name.
  const bool isCurrent = (item.m_source->clip() || item.m_isLoading) && !item.IsLeaving();
  // The group check keeps a resumed voice or effect from passing for the current music.
  if (isCurrent &&
      (item.m_group == AudioGroupMgr::GROUP_NAME_sysbgm || item.m_group == AudioGroupMgr::GROUP_NAME_scenebgm))
    previousBgm = item.m_key;
}

// ---- The game's pause

void AudioConstantItemMgr::GamePauseSound(bool turnDownBgm) {
  // Only a mark: the next noise clears it in OnPlaySound, while GameResumeSound does not touch it.
  m_atmosItem->m_isPause = true;
  for (Pausable& pausable : m_pausables) {
    AudioPlayItem& item = *pausable.item;
    const bool isPlot = pausable.item == m_plotvoiceItem;
    // The plot's voice is silenced in any case, the music only on request. An item that is paused
    // already gets no mark, so a second call does not lower it again and the resume leaves it
    // alone.
    if ((!isPlot && !turnDownBgm) || item.m_isPause) continue;
    // m_isPause also keeps SetGroupVolume from putting the full volume back at the next update.
    // With a bgmPauseVoice of 0.3, a volume of 0.8 becomes 0.24.
    item.m_isPause = pausable.isMarked = true;
    item.m_source->volume *= isPlot ? 0 : bgmPauseVoice;
  }
}

void AudioConstantItemMgr::GameResumeSound() {
  for (Pausable& pausable : m_pausables) {
    const Ptr<AudioPlayItem>& item = pausable.item;
    // What somebody has paused meanwhile is his to resume.
    if (!std::exchange(pausable.isMarked, false) || item->m_isPauseAsked) continue;
    // Cleared even if no fade follows, so that the group volumes reach the item again.
    item->m_isPause = false;
    // A piece that is fading out has another waiting for its end.
    if (item->m_fade && item->m_fade->fadeType != AudioFadeType::None) continue;
    m_audio.m_playHelper.FadeCoroutineHandle(item->m_source->volume, pausable.afterVoice, bgmPauseFadeTime, item);
  }
}

// ---- Effects

void AudioConstantItemMgr::PlayUniqueEffectSet(const std::string& group, const std::string& sound, bool isLoop) {
  const bool isPlot = group == AudioGroupMgr::GROUP_NAME_plotvoice;
  const Ptr<AudioPlayItem>& item = isPlot ? m_plotvoiceItem : m_uniquePlayItem;
  // While the plot's voice is paused, a new line is dropped, not kept for later.
  if (isPlot && item->m_isPause) return;
  if (item->IsSounding()) m_audio.m_playHelper.StopSound(item);
  // A loop has no end to watch for; it plays until it is stopped or replaced.
  m_audio.m_playHelper.AttachConstantAndPlaySound(
      sound, isLoop, {.playItem = item, .start = AudioClipLoadParam::Start::AtSetting, .isWatched = !isLoop});
}

void AudioConstantItemMgr::StopUniqueEffect(float fade) {
  for (const auto& item : {m_uniquePlayItem, m_plotvoiceItem}) {
    if (item->IsSounding()) m_audio.m_playHelper.StopSound(item, fade);
  }
}

void AudioConstantItemMgr::PauseUniqueEffect() {
  PauseIfSounding(m_uniquePlayItem);
  PauseIfSounding(m_plotvoiceItem);
}

void AudioConstantItemMgr::UnPauseUniqueEffect() {
  for (const auto& item : {m_uniquePlayItem, m_plotvoiceItem}) m_audio.m_playHelper.ResumeSound(item, 0, 1);
}

void AudioConstantItemMgr::PlayAtmosphere(const std::string& sound, float fade, float startVolume, float targetVolume) {
  m_audio.m_playHelper.AttachConstantAndPlaySound(sound, false,
                                                  {.playItem = m_atmosItem,
                                                   .start = AudioClipLoadParam::Start::Between,
                                                   .fade = fade,
                                                   .from = startVolume,
                                                   .to = targetVolume});
}

void AudioConstantItemMgr::PlayEffectOfPlayerSet(const std::string& sound, const AudioTemplateChoice& choice,
                                                 const Vector3& pos, float vol, const Delegate<void()>& callback,
                                                 const SceneActor* actor, float delay) {
  // Without an actor the attack counts as the own hero's. His item sits on the listener, so pos,
  // vol and delay are not used for it.
  if (choice.groupName == AudioGroupMgr::GROUP_NAME_attack && (!actor || actor->m_isMyCard)) {
    m_audio.m_playHelper.AttachConstantAndPlaySound(
        sound, false,
        {.playItem = m_playerItem, .start = AudioClipLoadParam::Start::AtSetting, .isWatched = true, .cb = callback});
  } else if (choice.groupName == AudioGroupMgr::GROUP_NAME_atmosphere) {
    // Plays at full volume from the start; place, volume, delay and callback do not apply to it.
    PlayAtmosphere(sound, 0, 1, 1);
  } else {
    m_audio.m_playHelper.PlayEffect(sound, choice, pos, vol, callback, delay);
  }
}

// ---- The recovery of weakened groups

float* AudioConstantItemMgr::SettingOf(const std::string& group) {
  // The caller writes through the pointer, which moves the volume in use but not the percentage
  // that GetAudioSettingVal returns.
  AudioConfigMgr& config = m_audio.m_configMgr;
  if (group == AudioGroupMgr::GROUP_NAME_scenebgm) return &config.Volume(GroupType::Bgm);
  if (group == AudioGroupMgr::GROUP_NAME_skill) return &config.m_skillVolume;
  if (group == AudioGroupMgr::GROUP_NAME_hit) return &config.m_hitVolume;
  return group == AudioGroupMgr::GROUP_NAME_ui ? &config.m_uiVolume : nullptr;
}

float AudioConstantItemMgr::GetGroupFadeTargetVolume(const std::string& group) {
  const float* setting = SettingOf(group);
  if (!setting) return -1;
  const bool beginsAnew = group == AudioGroupMgr::GROUP_NAME_hit || group == AudioGroupMgr::GROUP_NAME_ui;
  // The add stands first so that the note is made for all of them. Music and skills get a target
  // only if they were not on their way yet, whereas hits and the interface may start over each
  // time.
  return m_recovering.add(group) || beginsAnew ? *setting : -1;
}

bool AudioConstantItemMgr::IsBgMusicChangingFalse() const {
  // True while the music is not recovering. GroupVolumeSet asks this before it applies the
  // setting, which would otherwise undo the recovery.
  return !m_recovering.contains(AudioGroupMgr::GROUP_NAME_scenebgm);
}

}  // namespace brelm

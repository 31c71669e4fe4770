/*
 * Keeps, for each group of the mixer, the list of its playing items, and derives from it who may
 * play and how loud. A sound enters through one of the two PlaySoundAndSetGroupVolume methods and
 * OnPlaySound, which refuses it when its group is full, and leaves through OnStopSound. When the
 * last sound of a group ends, CheckAndFadeWeakGroup starts fades in the groups listed as its
 * weaks. Update then carries the player's settings and these fades to the sources. The
 * configuration has to be read before Init, which takes the control rows from it.
 */
#include "view/audio/playback/AudioGroupMgr.h"

#include <cmath>

#include "core/states/GameStateMgr.h"
#include "engine/media/AudioMixer.h"
#include "engine/scene/Clock.h"
#include "resources/ResourcePathConst.h"
#include "resources/loaders/AssetLoaderManager.h"
#include "tables/TableLoader.h"
#include "view/audio/AudioSys.h"
#include "view/audio/playback/AudioManagers.h"
#include "view/quality/QualitySys.h"

namespace brelm {

void CPlayingGroup::InitByConfig(const Ptr<ResSoundControlItem>& row) {
  m_controlConfig = row;
  // A group without a row keeps its defaults, and Update passes it over.
  if (!row) return;
  m_groupMax = row->maxDisplaynum;
  // 80 becomes 0.8. Zero or less ends as 0, which OnPlaySound takes as no standard volume.
  m_standardVolume = static_cast<float>(std::max(row->standardVolume, 0)) / 100;
}

int CPlayingGroup::GroupMaxCnt() const {
  // Rounded up, so that a small limit does not fall to nothing: a share of 0.5 makes 3 out of 5
  // and leaves 1 at 1.
  return static_cast<int>(std::ceil(QualitySys::SoundMaxCntPercent() * static_cast<float>(m_groupMax)));
}

void CPlayingGroup::SetFade(float fade) {
  m_fade = fade;
  // Derived from the target, which therefore has to be set first. From 0.2 to 0.8 in 0.5 seconds
  // gives 1.2 per second; no time gives no speed instead of a division by zero.
  m_speed = fade > 0 ? (m_targetVolume - m_currentVolume) / fade : 0;
}

// ---- The groups

void AudioGroupMgr::Init() {
  // Without a mixer there are no groups, and OnPlaySound then refuses every sound.
  if (LoadMixer()) InitGroupConfig();
}

bool AudioGroupMgr::LoadMixer() {
  const auto mixer = as<AudioMixer>(AssetLoaderManager::Instance()->LoadAsset(
      ResourcePathConst::CovertSoundPath("SoundMixer", ResourcePathConst::FILE_SUFFIX_MIXER)));
  if (!mixer) return false;
  for (const Ptr<AudioMixerGroup>& channel : mixer->findGroups("")) {
    CPlayingGroup& group = m_playingGroup[channel->name()];
    group.m_group = channel->name();
    group.InitByConfig(m_audio.m_configMgr.GetSoundControlConfig(group.m_group));
  }
  return true;
}

void AudioGroupMgr::InitGroupConfig() {
  const List<std::string> neverSilenced{GROUP_NAME_ui, GROUP_NAME_sysbgm, GROUP_NAME_scenebgm, GROUP_NAME_maincity};
  for (const auto& row : TableLoader::Instance()->GetTable<ResAudioSoundList>()) {
    const std::string name = lowerText(row->group);
    // The name is noted even if the mixer has no such group; ResumeTargetTypeSound skips those.
    if (!neverSilenced.contains(name)) m_pauseHashSet.add(name);
    CPlayingGroup* group = m_playingGroup.get(name);
    for (const auto& weak : row->weak) {
      // Both groups must exist, which is why CheckAndFadeWeakGroup can use at() on these names.
      // Volumes come in percent, fades in milliseconds.
      if (group && ContainGroup(weak->group))
        group->m_weaks.add(weak->group,
                           {static_cast<float>(weak->volume) / 100, static_cast<float>(weak->fade) * 0.001f});
    }
  }
}

std::string AudioGroupMgr::GetGroupNew(const std::string& sound) {
  // "ui/click" belongs to "ui"; a name without a slash has no group.
  const size_t slash = sound.find('/');
  return slash == std::string::npos ? "" : sound.substr(0, slash);
}

std::string AudioGroupMgr::GetGroupName(const std::string& sound, AudioTemplateTypeEnum templateType) {
  const std::string group = GetGroupNew(sound);
  if (!group.empty()) return group;
  return templateType == AudioTemplateTypeEnum::BUFF ? GROUP_NAME_atmosphere : GROUP_NAME_None;
}

// ---- One item

void AudioGroupMgr::PlaySoundAndSetGroupVolume(const Ptr<AudioPlayItem>& sound) {
  // This reaches the voices that play already; a new one joins the list only in OnPlaySound.
  if (sound->m_group == GROUP_NAME_vioce && ContainGroup(sound->m_group))
    SetGroupVolume(m_playingGroup.at(sound->m_group), m_audio.m_configMgr.Volume(GroupType::Plot));
  OnPlaySound(sound);
}

void AudioGroupMgr::PlaySoundAndSetGroupVolumeByConfig(const Ptr<AudioPlayItem>& sound) {
  const CPlayingGroup* group = m_playingGroup.get(sound->m_group);
  if (group && group->m_controlConfig) {
    const std::optional<float> volume = m_audio.m_configMgr.GetAudioSettingVolume(group->m_controlConfig->setGroupType);
    if (group->Is(GroupType::Voice)) {
      // Set on the sound itself, since it is not in the group's list yet. A setting of 0.8 and an
      // own volume of 0.5 give 0.4.
      sound->m_source->volume = clamp01(*volume * sound->m_volume);
    } else if (volume) {
      SetGroupVolume(*group, *volume);
    }
  }
  OnPlaySound(sound);
}

void AudioGroupMgr::OnPlaySound(const Ptr<AudioPlayItem>& sound) {
  CPlayingGroup* group = m_playingGroup.get(sound->m_group);
  const auto& states = GameStateMgr::Instance();
  // The scene's music that a window has silenced leaves its place to the window's.
  const auto audible = [&] {
    return std::ranges::count_if(group->m_playingItems, [](const auto& item) { return !item->m_isPause; });
  };
  // The group is checked first because audible() reads it. The atmosphere is exempt from the
  // limit.
  if (!group || !states || states->GetCurStateType() == EGameStateType::StateNone ||
      (group->m_group != GROUP_NAME_atmosphere && audible() >= group->GroupMaxCnt())) {
    return m_audio.m_playHelper.CancelAndStoreAction(sound);
  }

  // Takes precedence over the volume that the callers have just set.
  if (group->m_standardVolume > 0) sound->m_source->volume = group->m_standardVolume;
  // Arms the check again, so that the weak groups are dealt with once more when this group falls
  // silent.
  if (group->Is(GroupType::Voice)) group->m_isWeakOn = AudioGroupWeakState::Off;
  sound->m_source->play();
  sound->m_isPause = false;
  // m_isPlaying tells that the item is in the list, so one that is started again is not entered
  // twice.
  if (!std::exchange(sound->m_isPlaying, true)) group->m_playingItems.add(sound);
}

// Looks the group up by the item's present name, so it has to run before the item is given
// another.
bool AudioGroupMgr::RemoveAudioPlayItemFromGroup(AudioPlayItem& sound) {
  CPlayingGroup* group = m_playingGroup.get(sound.m_group);
  if (!group) return true;
  return std::exchange(sound.m_isPlaying, false) && group->m_playingItems.remove(&sound);
}

bool AudioGroupMgr::OnStopSound(AudioPlayItem& sound) {
  CheckAndFadeWeakGroup(sound);
  return RemoveAudioPlayItemFromGroup(sound);
}

void AudioGroupMgr::CheckAndFadeWeakGroup(const AudioPlayItem& sound) {
  constexpr float kRecoverySeconds = 0.5f;
  CPlayingGroup* group = m_playingGroup.get(sound.m_group);
  if (!group || group->m_isWeakOn == AudioGroupWeakState::On) return;
  // The sound that is ending may still be in the list, in which case it is allowed for; any other
  // one keeps the weak groups as they are.
  if (group->m_playingItems.count() > (sound.m_isPlaying ? 1 : 0)) return;

  group->m_isWeakOn = AudioGroupWeakState::On;
  for (const auto& [name, config] : group->m_weaks) {
    CPlayingGroup& weak = m_playingGroup.at(name);
    const bool staysWeak = weak.m_playingItems.count() > 1 && weak.m_configVolume > config.m_vol;
    weak.m_targetVolume = staysWeak ? config.m_vol : weak.m_configVolume;
    const float target = m_audio.m_constantItemMgr.GetGroupFadeTargetVolume(name);
    // Either the group has no setting to move, or its recovery is running and must not begin
    // again.
    if (target < 0) continue;
    weak.m_targetVolume = target;
    // The setting is the target in both cases; staysWeak now decides just the length of the fade.
    weak.SetFade(staysWeak ? config.m_fade : kRecoverySeconds);
  }
}

// ---- Volumes

void AudioGroupMgr::Update() {
  for (auto& [name, group] : m_playingGroup) {
    if (!group.m_controlConfig) continue;
    // The setting goes first and the fade second, so that in a group with both the fade has the
    // last word in each update.
    GroupVolumeSet(group);
    if (group.m_fade > 0) GroupFadeVolume(group);
  }
}

void AudioGroupMgr::GroupVolumeSet(CPlayingGroup& group) {
  // Music is left alone while it fades or recovers, as the setting would overwrite the steps. The
  // kinds let through here all have a setting, so the value below is there.
  const bool isSteady = group.Is(GroupType::Bgm)
                            ? group.m_fade <= 0 && m_audio.m_constantItemMgr.IsBgMusicChangingFalse()
                            : group.Is(GroupType::Voice) || group.Is(GroupType::Plot);
  if (isSteady) SetGroupVolume(group, *m_audio.m_configMgr.GetAudioSettingVolume(group.m_controlConfig->setGroupType));
}

void AudioGroupMgr::GroupFadeVolume(CPlayingGroup& group) {
  // The last step is a whole one, and may pass the target.
  group.m_fade -= Clock::delta();
  // With 0.5 seconds left and updates of 0.2, three steps are made, 0.6 seconds in all: at 1.2 per
  // second, 0.2 rises to 0.92 instead of 0.8.
  group.m_currentVolume += Clock::delta() * group.m_speed;

  AudioConstantItemMgr& constants = m_audio.m_constantItemMgr;
  // Groups of the music kind share one setting and one note, kept under the scene music's name.
  const std::string name = group.Is(GroupType::Bgm) ? GROUP_NAME_scenebgm : group.m_group;
  if (float* setting = constants.SettingOf(name)) *setting = group.m_currentVolume;
  // Once the note is gone, GroupVolumeSet may apply the setting to the music again.
  if (group.m_fade <= 0) constants.ChangeChangingFalseByGroup(name);
  SetGroupVolume(group, group.m_currentVolume);
}

void AudioGroupMgr::SetGroupVolume(const CPlayingGroup& group, float vol) {
  if (group.m_group == GROUP_NAME_atmosphere) return;
  for (const Ptr<AudioPlayItem>& item : group.m_playingItems) {
    // Paused items keep the volume they were turned down to, and those with a fade of their own
    // are left to it.
    if (!item->m_isPause && !item->m_fade) item->m_source->volume = item->m_volume * vol;
  }
}

// ---- Many

List<Ptr<AudioPlayItem>> AudioGroupMgr::AllItems() const {
  // A copy, so that callers can stop items, which takes them out of the group lists, while they
  // walk it.
  List<Ptr<AudioPlayItem>> items;
  for (const auto& [name, group] : m_playingGroup) items.addRange(group.m_playingItems);
  return items;
}

void AudioGroupMgr::StopUIAudio(const std::string& sound) {
  const CPlayingGroup* group = m_playingGroup.get(GetGroupNew(sound));
  if (!group) return;
  for (const Ptr<AudioPlayItem>& item : walk(group->m_playingItems)) {
    // Ends with the first match; further copies of the same sound play on.
    if (item->m_source->isPlaying() && item->m_key == sound) return m_audio.m_playHelper.StopSound(item);
  }
}

void AudioGroupMgr::GamePauseSound() {
  for (const std::string& name : m_pauseHashSet) ResumeTargetTypeSound(name);
}

void AudioGroupMgr::ResumeTargetTypeSound(const std::string& typeName) {
  const CPlayingGroup* group = m_playingGroup.get(typeName);
  if (!group) return;
  // Asks for volume 0, where RecoveryAllSound asks for 1.
  for (const Ptr<AudioPlayItem>& item : group->m_playingItems) m_audio.m_playHelper.ResumeSound(item, 0, 0);
}

void AudioGroupMgr::RecoveryAllSound() {
  for (const Ptr<AudioPlayItem>& item : AllItems()) m_audio.m_playHelper.ResumeSound(item, 0, 1);
}

void AudioGroupMgr::PauseAllSound(bool includeMusic) {
  for (const Ptr<AudioPlayItem>& item : AllItems()) m_audio.m_playHelper.PauseSound(item);
  // The music is paused with the rest and then woken by ResumeMusic, which picks the channel that
  // holds the current piece.
  if (!includeMusic) m_audio.m_constantItemMgr.ResumeMusic();
}

void AudioGroupMgr::ClearPlayingMusic() {
  for (const Ptr<AudioPlayItem>& item : AllItems()) {
    // Contrary to its name, this spares the scene's music and the main city and fades out the
    // rest.
    if (item->m_group != GROUP_NAME_scenebgm && item->m_group != GROUP_NAME_maincity)
      m_audio.m_playHelper.StopSound(item, m_audio.m_configMgr.m_fFadeOutTime);
  }
}

void AudioGroupMgr::ClearPlayingItems() {
  for (const Ptr<AudioPlayItem>& item : AllItems()) m_audio.m_playHelper.StopSound(item);
}

}  // namespace brelm

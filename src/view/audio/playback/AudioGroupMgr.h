#pragma once
#include "view/audio/playback/AudioConfigMgr.h"
#include "view/audio/playback/AudioPlayItem.h"

namespace brelm {

enum class AudioTemplateTypeEnum;
struct AudioManagers;

/// Of a group that weakens others: it has not played yet, one of its sounds has begun, the others are recovering.
enum class AudioGroupWeakState { None = 0, Off = 1, On = 2 };

struct WeakConfig {
  float m_vol, m_fade;
};

/// A group of the mixer, and the items that play in it.
struct CPlayingGroup {
  void InitByConfig(const Ptr<ResSoundControlItem>& row);
  /// How many may play at once on this quality level.
  int GroupMaxCnt() const;
  /// Towards `m_targetVolume`, in so many seconds.
  void SetFade(float fade);
  bool Is(GroupType kind) const { return m_controlConfig && m_controlConfig->setGroupType == static_cast<int>(kind); }

  std::string m_group;
  Ptr<ResSoundControlItem> m_controlConfig;
  int m_groupMax = 1;
  /// Above 0: every sound begins with it.
  float m_standardVolume = 0;
  List<Ptr<AudioPlayItem>> m_playingItems;

  AudioGroupWeakState m_isWeakOn = AudioGroupWeakState::None;
  /// By the group that this one weakens.
  OrderedMap<std::string, WeakConfig> m_weaks;
  /// Seconds that are left of its own fade, and the change in each.
  float m_fade = 0, m_speed = 0;
  float m_targetVolume = 0, m_configVolume = 0, m_currentVolume = 0;
};

/// Decides whether a sound may begin, and keeps the volumes of all that play at the player's settings.
///
/// A full group refuses the new sound and cuts none. Nothing is lowered when a group begins to play; when it falls
/// silent, the groups that it weakens fade to their volume.
class AudioGroupMgr {
 public:
  // ---- The groups that are known by name. Any other works without special treatment.
  static constexpr char GROUP_NAME_vioce[] = "vioce";
  static constexpr char GROUP_NAME_skill[] = "skill";
  static constexpr char GROUP_NAME_ui[] = "ui";
  static constexpr char GROUP_NAME_hit[] = "hit";
  /// The music of views, that of the scene, and the city's ambience: all three wait for the end of a loading.
  static constexpr char GROUP_NAME_sysbgm[] = "sysbgm";
  static constexpr char GROUP_NAME_scenebgm[] = "scenebgm";
  static constexpr char GROUP_NAME_maincity[] = "maincity";
  static constexpr char GROUP_NAME_plotvoice[] = "plotvoice";
  static constexpr char GROUP_NAME_player[] = "player";
  static constexpr char GROUP_NAME_attack[] = "attack";
  static constexpr char GROUP_NAME_uniqueskill[] = "uniqueskill";
  /// It has no cap, and its items keep their own volume.
  static constexpr char GROUP_NAME_atmosphere[] = "atmosphere";
  static constexpr char GROUP_NAME_None[] = "None";

  explicit AudioGroupMgr(AudioManagers& audio) : m_audio(audio) {}

  /// Without a mixer there are no groups, and every sound is refused.
  void Init();
  void Update();

  /// What stands before the first slash, if there is one.
  static std::string GetGroupNew(const std::string& sound);
  /// The same, with a group for a sound that names none.
  static std::string GetGroupName(const std::string& sound, AudioTemplateTypeEnum templateType);
  bool ContainGroup(const std::string& groupName) const { return m_playingGroup.contains(groupName); }
  const OrderedMap<std::string, CPlayingGroup>& Groups() const { return m_playingGroup; }

  // ---- One item. One that may not begin is stored, and its completion runs.
  void PlaySoundAndSetGroupVolume(const Ptr<AudioPlayItem>& sound);
  void PlaySoundAndSetGroupVolumeByConfig(const Ptr<AudioPlayItem>& sound);
  /// False when the item has a group, and that does not list it.
  bool RemoveAudioPlayItemFromGroup(AudioPlayItem& sound);
  /// The same after `CheckAndFadeWeakGroup`.
  bool OnStopSound(AudioPlayItem& sound);
  /// If it is the last of its group, those that the group weakens recover.
  void CheckAndFadeWeakGroup(const AudioPlayItem& sound);

  // ---- Many
  void StopUIAudio(const std::string& sound);
  /// Sets the volume of all but music, ambience and interface to 0. The next frame gives it back where a setting
  /// drives the group.
  void GamePauseSound();
  void ResumeTargetTypeSound(const std::string& typeName);
  void RecoveryAllSound();
  void PauseAllSound(bool includeMusic);
  /// All but the scene's music and the ambience fade out.
  void ClearPlayingMusic();
  void ClearPlayingItems();

 private:
  bool LoadMixer();
  void InitGroupConfig();
  void OnPlaySound(const Ptr<AudioPlayItem>& sound);
  void GroupVolumeSet(CPlayingGroup& group);
  void GroupFadeVolume(CPlayingGroup& group);
  static void SetGroupVolume(const CPlayingGroup& group, float vol);
  /// A copy, so that the items may leave their groups meanwhile.
  List<Ptr<AudioPlayItem>> AllItems() const;

  AudioManagers& m_audio;
  OrderedMap<std::string, CPlayingGroup> m_playingGroup;
  OrderedSet<std::string> m_pauseHashSet;
};

}  // namespace brelm

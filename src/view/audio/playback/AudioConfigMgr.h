#pragma once
#include <optional>
#include <string>

#include "Ground.h"
#include "engine/base/Containers.h"
#include "schema/tables/audio.h"

namespace brelm {

/// Which of the player's settings drives the volume of a group. Any other number: none.
enum class GroupType { Bgm = 1, Voice = 2, Plot = 3, Video = 4 };

/// The player's four volumes, and the control row of each mixer group. A value is in percent, a volume from 0 to 1.
class AudioConfigMgr {
 public:
  static constexpr char kIsEffectMute[] = "key_EffectMute", AudioSettingStr[] = "TRVNAudioSetting";
  static constexpr char kIsBgMusicVal[] = "bgMusicVal", kIsSoundVal[] = "soundVal", kIsPlotVal[] = "plotVal",
                        kIsVideoVal[] = "videoVal";

  /// Reads table and settings. The first start of all writes the defaults.
  void InitPlayerPrefsVolume();

  const OrderedMap<std::string, Ptr<ResSoundControlItem>>& GetSoundControlDic() const { return m_sourndControlDic; }
  Ptr<ResSoundControlItem> GetSoundControlConfig(const std::string& groupName) const;

  /// An unknown key means the music.
  float GetAudioSettingVal(const std::string& key) const;
  /// An unknown key changes nothing.
  void SetAudioSettingVal(const std::string& key, float val);
  /// Without keeping it for the next run.
  void SetBgmMusiceValue(float bgMusicVal) { Apply(GroupType::Bgm, bgMusicVal); }

  /// Nothing when no setting is of that kind.
  std::optional<float> GetAudioSettingVolume(int kind) const;
  float& Volume(GroupType kind) { return m_volumes[static_cast<int>(kind) - 1]; }
  /// That of the group's kind; next to nothing for a group without a row.
  float GetAudioSettingVolume(const std::string& groupName) const;

  float m_fFadeInTime = 0, m_fFadeOutTime = 0;
  bool m_isEffectMute = false;
  /// They begin as the volume of sounds; the recovery of their group moves them.
  float m_uiVolume = 0, m_skillVolume = 0, m_hitVolume = 0;

 private:
  void Apply(GroupType kind, float val);

  float m_values[4] = {}, m_volumes[4] = {};
  OrderedMap<std::string, Ptr<ResSoundControlItem>> m_sourndControlDic;
};

}  // namespace brelm

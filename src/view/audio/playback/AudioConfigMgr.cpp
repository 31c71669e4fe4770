/*
 * Holds the player's volumes in two forms, the stored percentage and the factor that the sources
 * use, and looks up the control row of a mixer group. InitPlayerPrefsVolume has to run first: it
 * reads the rows and fade times, then passes the stored settings through Apply. Later changes go
 * through Apply as well, which sets both forms; SetAudioSettingVal also writes to the preferences.
 */
#include "view/audio/playback/AudioConfigMgr.h"

#include "core/settings/ConstantsData.h"
#include "engine/device/Preferences.h"
#include "tables/TableLoader.h"

namespace brelm {

namespace {

struct VolumeSetting {
  GroupType kind;
  const char* key;
  int defaultConstant;
};
constexpr VolumeSetting kVolumeSettings[] = {
    {GroupType::Bgm, AudioConfigMgr::kIsBgMusicVal, 2018001},
    {GroupType::Voice, AudioConfigMgr::kIsSoundVal, 2018002},
    {GroupType::Plot, AudioConfigMgr::kIsPlotVal, 2018003},
    {GroupType::Video, AudioConfigMgr::kIsVideoVal, 2018018},
};

std::optional<GroupType> kindOfKey(const std::string& key) {
  for (const VolumeSetting& setting : kVolumeSettings) {
    if (key == setting.key) return setting.kind;
  }
  return {};
}

}  // namespace

void AudioConfigMgr::InitPlayerPrefsVolume() {
  for (const auto& row : TableLoader::Instance()->GetTable<ResSoundControlList>())
    m_sourndControlDic.add(row->soundGroup, row);
  m_fFadeInTime = ConstantsData::GetValue(EnumConstants::Audio_FadeInTime);
  m_fFadeOutTime = ConstantsData::GetValue(EnumConstants::Audio_FadeOutTime);
  m_isEffectMute = Preferences::integer(kIsEffectMute) > 0;

  // Only the presence of this key counts: it tells that the defaults have been written.
  if (!Preferences::has(AudioSettingStr)) {
    for (const VolumeSetting& setting : kVolumeSettings)
      Preferences::set(setting.key, ConstantsData::GetValue(setting.defaultConstant));
    // Last, so that a start that is cut off here does not leave the game silent for good.
    Preferences::set(AudioSettingStr, "");
  }
  for (const VolumeSetting& setting : kVolumeSettings) Apply(setting.kind, Preferences::number(setting.key));
}

Ptr<ResSoundControlItem> AudioConfigMgr::GetSoundControlConfig(const std::string& groupName) const {
  return m_sourndControlDic.valueOr(groupName, nullptr);
}

float AudioConfigMgr::GetAudioSettingVal(const std::string& key) const {
  // Kinds count from 1, the arrays from 0.
  return m_values[static_cast<int>(kindOfKey(key).value_or(GroupType::Bgm)) - 1];
}

void AudioConfigMgr::SetAudioSettingVal(const std::string& key, float val) {
  const std::optional<GroupType> kind = kindOfKey(key);
  if (!kind) return;
  Preferences::set(key, val);
  Apply(*kind, val);
}

void AudioConfigMgr::Apply(GroupType kind, float val) {
  m_values[static_cast<int>(kind) - 1] = val;
  Volume(kind) = val * 0.01f;
  // A value of 80 gives a volume of 0.8. The sound setting also resets the three volumes that
  // group recoveries move.
  if (kind == GroupType::Voice) m_uiVolume = m_skillVolume = m_hitVolume = Volume(kind);
}

std::optional<float> AudioConfigMgr::GetAudioSettingVolume(int kind) const {
  // A row may carry a number without a setting: 0 or 5 gives nothing instead of an index outside
  // the array.
  if (kind < 1 || kind > std::ssize(m_volumes)) return {};
  return m_volumes[kind - 1];
}

float AudioConfigMgr::GetAudioSettingVolume(const std::string& groupName) const {
  const Ptr<ResSoundControlItem> row = GetSoundControlConfig(groupName);
  // A row whose kind has no setting gives 0, a missing row 0.01.
  return row ? GetAudioSettingVolume(row->setGroupType).value_or(0) : 0.01f;
}

}  // namespace brelm

/*
 * Puts the settings of a sound template onto an audio source. Templates are found through one map,
 * which SetAudioSourceByTemplate searches first by group name and then has filled by the two
 * loaders, each under the key it is given. A load that fails leaves no entry, so the next request
 * tries the prefab again.
 */
#include "view/audio/playback/AudioTemplateMgr.h"

#include "engine/scene/SceneObject.h"
#include "resources/ResourcePathConst.h"
#include "resources/instances/PrefabLoaderManager.h"

namespace brelm {

bool AudioTemplateMgr::SetAudioSourceByTemplate(AudioSource& source, const AudioTemplateChoice& choice) {
  const AudioTemplateData* data = m_audioTemplateDic.get(choice.groupName);
  if (!data) data = LoadAudioSourceTemplates(choice.templateGroup, choice.soundTemplate);
  if (!data) data = LoadAudioSourceTemplates(choice.groupName);
  if (!data) return false;

  source.settings() = data->settings;
  // Comes after the settings are copied; without a chosen volume the source keeps the one it has
  // at this point.
  if (data->m_controlConfig)
    source.volume = m_configMgr.GetAudioSettingVolume(data->m_controlConfig->setGroupType).value_or(source.volume);
  return true;
}

std::string AudioTemplateMgr::GetAudioTemplateResPath(const std::string& soundTemplate) {
  return ResourcePathConst::CovertSoundPath("SoundTemplate/" + soundTemplate, ResourcePathConst::FILE_SUFFIX_PREFAB);
}

const AudioTemplateMgr::AudioTemplateData* AudioTemplateMgr::LoadAudioSourceTemplates(
    const std::string& key, const std::string& soundTemplate) {
  // A sound that names no template of its own ends here, which sends SetAudioSourceByTemplate on
  // to its group's.
  if (soundTemplate.empty()) return nullptr;
  if (const AudioTemplateData* known = m_audioTemplateDic.get(key)) return known;

  const Ptr<SceneObject> prefab =
      PrefabLoaderManager::Instance()->LoadPrefab(GetAudioTemplateResPath(soundTemplate), RessStorgeType::RST_Always);
  const Ptr<AudioSource> model = prefab ? prefab->component<AudioSource>() : nullptr;
  if (!model) return nullptr;
  return &(m_audioTemplateDic[key] = {model->settings(), m_configMgr.GetSoundControlConfig(key)});
}

const AudioTemplateMgr::AudioTemplateData* AudioTemplateMgr::LoadAudioSourceTemplates(const std::string& groupName) {
  const Ptr<ResSoundControlItem> row = m_configMgr.GetSoundControlConfig(groupName);
  // A group without a row shares the default asset, yet is stored under its own name.
  return LoadAudioSourceTemplates(groupName, row ? row->audiosourceTemplate.str() : "AudioSourceTemplate");
}

}  // namespace brelm

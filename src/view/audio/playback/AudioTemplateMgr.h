#pragma once
#include "engine/media/AudioSource.h"
#include "view/audio/playback/AudioConfigMgr.h"

namespace brelm {

/// Which template a sound wants: its group's, or, for a group that has none yet, one of its own under another key.
struct AudioTemplateChoice {
  static AudioTemplateChoice Of(const SoundSpecialItem& row) {
    return {row.groupName, row.soundTemplate, row.templateGroup};
  }
  std::string groupName, soundTemplate = {}, templateGroup = {};
};

/// How the sources of each group sound: routing, roll-off, pitch. A template is an asset with one audio source, read at
/// its first use and kept.
class AudioTemplateMgr {
 public:
  explicit AudioTemplateMgr(const AudioConfigMgr& config) : m_configMgr(config) {}

  /// Also sets the volume that the player has chosen for the template's group. Without a template the source stays as
  /// it is, and the answer is false.
  bool SetAudioSourceByTemplate(AudioSource& source, const AudioTemplateChoice& choice);
  void PreloadAudioTemplate(const std::string& groupName, const std::string& soundTemplate) {
    LoadAudioSourceTemplates(groupName, soundTemplate);
  }
  static std::string GetAudioTemplateResPath(const std::string& soundTemplate);

 private:
  struct AudioTemplateData {
    AudioSettings settings;
    Ptr<ResSoundControlItem> m_controlConfig;
  };

  const AudioTemplateData* LoadAudioSourceTemplates(const std::string& key, const std::string& soundTemplate);
  const AudioTemplateData* LoadAudioSourceTemplates(const std::string& groupName);

  const AudioConfigMgr& m_configMgr;
  OrderedMap<std::string, AudioTemplateData> m_audioTemplateDic;
};

}  // namespace brelm

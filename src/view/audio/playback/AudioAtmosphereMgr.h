#pragma once
#include "Ground.h"
#include "engine/base/Containers.h"

namespace brelm {

struct AudioManagers;

/// The noise of a battle: begun anew every few seconds while enough enemies are near the hero, the louder the more they
/// are, and faded out once when they have become too few.
class AudioAtmosphereMgr {
 public:
  explicit AudioAtmosphereMgr(AudioManagers& audio) : m_audio(audio) {}
  void Init();

  /// A scene has been set up: its first noise waits a whole interval.
  void LoadingLeave();
  void AtmospherePlayHandler();
  /// In percent.
  float GetVolumeCoeByActCount(int count) const;

 private:
  int GetNearEnemyCount() const;
  void PlayBattleNoisy(float percent);

  AudioManagers& m_audio;
  float _noiseTime = 0, _playVoiceDis = 0, _playVoiceFadeTime = 0;
  /// For each level its volume, and the number of enemies above which it holds.
  List<int> _atmosphereVolumeLevel, _atmosphereActLevel;
  int _atmosphereActMin = INT32_MAX;

  double _lastNoiseTime = 0;
  float _preVolume = 0;
  bool _isAtmosphere = false;
};

}  // namespace brelm

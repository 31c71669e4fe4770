#pragma once
#include <string>

#include "Ground.h"
#include "engine/base/Containers.h"
#include "engine/base/Delegate.h"

namespace brelm {

struct AudioManagers;

/// The silence of a loading screen. While one of its windows is open, music and ambience wait for its end and every
/// other sound is dropped.
///
/// A view's music that was asked for meanwhile keeps the stage: the scene's music and the ambience begin, so that the
/// view finds them when it closes, and are paused as soon as all of them have.
class SoundHold {
 public:
  explicit SoundHold(AudioManagers& audio) : m_audio(audio) {}

  /// The closing of any loading window ends the hold.
  void WindowOpenCloseVoiceHandler(bool isOpen, const std::string& windowName);
  /// Tells whether sounds are held; the caller then plays nothing now.
  template <class Replay>
  bool AddLoadingCache(const std::string& groupName, Replay&& replay) {
    if (BanPlaySound && Waits(groupName)) m_loadingSoundCacheList.add({groupName, std::forward<Replay>(replay)});
    return BanPlaySound;
  }
  /// What is still held goes back into the list.
  void PlayingLoadingCacheSound();
  /// A kept item has heard about its clip.
  void CheckPauseMainCityCacheSound(const std::string& audioGroup);
  /// The view's music has ended: what begins only now is not silenced for it.
  void CancelSilencing() { needStopSoundCacahe.clear(); }
  void Forget() { m_loadingSoundCacheList.clear(); }

  bool BanPlaySound = false;

 private:
  struct CLoadingSoundCache {
    std::string audioGroup;
    Delegate<void()> cacheActionObj;
  };
  static bool Waits(const std::string& groupName);

  AudioManagers& m_audio;
  List<CLoadingSoundCache> m_loadingSoundCacheList;
  /// By group, the replays that must have begun before they are silenced.
  OrderedMap<std::string, int> needStopSoundCacahe;
};

}  // namespace brelm

/*
 * Queues the requests made during a loading screen and replays them once it closes. The flag falls
 * before the replay starts, because a replay that asks AddLoadingCache under a raised flag would
 * be queued again. The counts by group link the replay to CheckPauseMainCityCacheSound, which
 * takes one off for each start that is reported and pauses at the last.
 */
#include "view/audio/playback/SoundHold.h"

#include "engine/base/Log.h"
#include "view/audio/playback/AudioGroupMgr.h"
#include "view/audio/playback/AudioManagers.h"

namespace brelm {

bool SoundHold::Waits(const std::string& groupName) {
  return groupName == AudioGroupMgr::GROUP_NAME_scenebgm || groupName == AudioGroupMgr::GROUP_NAME_maincity ||
         groupName == AudioGroupMgr::GROUP_NAME_sysbgm;
}

void SoundHold::WindowOpenCloseVoiceHandler(bool isOpen, const std::string& windowName) {
  constexpr std::string_view m_banVoiceWindowName[] = {"HandleLoadingWindow", "PVPLoadingView", "AsyncpvpLoadingView",
                                                       "AcropolisMatchSuccessUIWindow"};
  if (std::ranges::count(m_banVoiceWindowName, windowName) == 0) return;
  BanPlaySound = isOpen;
  isOpen ? needStopSoundCacahe.clear() : PlayingLoadingCacheSound();
}

void SoundHold::PlayingLoadingCacheSound() {
  // The list is emptied first, so that a request held again during the replay does not change the
  // list being walked.
  List<CLoadingSoundCache> held = std::exchange(m_loadingSoundCacheList, {});
  // A view's music comes last: the scene's would pause it.
  const auto viewMusic = std::ranges::stable_partition(
      held, [](const auto& request) { return request.audioGroup != AudioGroupMgr::GROUP_NAME_sysbgm; });
  // All are counted first, since one whose clip is there begins inside its replay.
  if (!viewMusic.empty() && !BanPlaySound) {
    for (auto request = held.begin(); request != viewMusic.begin(); ++request)
      ++needStopSoundCacahe[request->audioGroup];
  }
  for (const CLoadingSoundCache& request : held) guard(request.cacheActionObj);
}

void SoundHold::CheckPauseMainCityCacheSound(const std::string& audioGroup) {
  int* count = needStopSoundCacahe.get(audioGroup);
  // A group with 2 replays passes here only at its second report; groups without a count are
  // ignored.
  if (!count || --*count > 0) return;
  needStopSoundCacahe.remove(audioGroup);
  if (needStopSoundCacahe.empty()) m_audio.m_constantItemMgr.PauseMainCitySound();
}

}  // namespace brelm

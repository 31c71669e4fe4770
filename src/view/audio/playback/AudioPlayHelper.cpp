/*
 * Takes a sound item from its request to its return. PlayEffect, AttachConstantAndPlaySound and
 * PlayScenSoundItem ask the pool for a clip, the answer enters at OnClipLoaded, and Start passes
 * the item to its group or, if it is delayed, to the delay list. Each frame Update steps the
 * fades, then looks for watched items that have fallen silent. The functions here keep two pairs
 * in step: m_fade with the entry in m_fading, and m_isDisableAudio with the entry in m_watched.
 */
#include "view/audio/playback/AudioPlayHelper.h"

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "engine/base/Log.h"
#include "engine/base/SharedLogic.h"
#include "engine/media/AudioClip.h"
#include "engine/scene/Transform.h"
#include "view/audio/playback/AudioManagers.h"

namespace brelm {

// ---- The frame. A completion may stop, store or start anew any item that was found with its own.

void AudioPlayHelper::Update() {
  UpdateFades();
  UpdateWatch();
}

// The first loop only moves volumes and notes what has ended. Completions run in the second, when
// nothing walks m_fading, so they may add or remove fades.
void AudioPlayHelper::UpdateFades() {
  for (const Ptr<AudioPlayItem>& item : m_fading) {
    item->m_fade->hasEnded = item->m_fade->UpdateAndCheckEnd(*item->m_source);
    if (item->m_fade->hasEnded) m_deleteFadeList.add(item);
  }
  for (const Ptr<AudioPlayItem>& item : m_deleteFadeList) {
    // An earlier completion in this pass may have removed this fade, or put a new one in its place
    // whose hasEnded is still false.
    if (!item->m_fade || !item->m_fade->hasEnded) continue;
    const AudioFadeItem fade = *item->m_fade;
    RemoveFadeItem(*item);
    guard([&] { FaceCompleteCallBack(item, fade); });
  }
  m_deleteFadeList.clear();
}

void AudioPlayHelper::UpdateWatch() {
  const auto hasEnded = [](const AudioPlayItem& item) { return item.m_isDisableAudio && !item.m_source->isPlaying(); };
  for (const Ptr<AudioPlayItem>& item : m_watched) {
    if (hasEnded(*item)) m_deleteFadeList.add(item);
  }
  for (const Ptr<AudioPlayItem>& item : m_deleteFadeList) {
    // RemoveDisableAudio takes the completion out before StopSound reaches StoreAction, which
    // would otherwise drop it together with the watch. The second check passes over an item that
    // an earlier completion has restarted or stored.
    if (hasEnded(*item)) guard([&] { StopSound(item, 0, RemoveDisableAudio(*item)); });
  }
  m_deleteFadeList.clear();
}

void AudioPlayHelper::FaceCompleteCallBack(const Ptr<AudioPlayItem>& item, const AudioFadeItem& fade) {
  if (fade.fadeType == AudioFadeType::SetPause) SetAudioPlayItemPause(*item);
  if (fade.fadeType == AudioFadeType::Callback && fade.callback) fade.callback();
  // StopSound ran CheckAndFadeWeakGroup when it began this fade, so only the removal is left. If
  // the group no longer lists the item, it is not stored and the callback does not run.
  if (fade.fadeType == AudioFadeType::FadeComplete && m_audio.m_groupMgr.RemoveAudioPlayItemFromGroup(*item))
    StoreAction(item, fade.callback);
}

// ---- Beginning

void AudioPlayHelper::PlayEffect(const std::string& sound, const AudioTemplateChoice& choice, const Vector3& pos,
                                 float vol, const Completion& cb, float delay) {
  AudioClipPool& pool = m_audio.m_clipPool;
  const Ptr<AudioPlayItem> item = pool.FectchPlayItem(false, choice);
  if (!pool.AttachAudioPlayItem(*item, sound, false, delay, pos, vol)) return StoreAction(item, cb);
  pool.FetchClip({.playItem = item, .isWatched = true, .cb = cb});
}

void AudioPlayHelper::AttachConstantAndPlaySound(const std::string& sound, bool isLoop, AudioClipLoadParam how) {
  m_audio.m_clipPool.AttachAudioPlayItem(*how.playItem, sound, isLoop);
  m_audio.m_clipPool.FetchClip(std::move(how));
}

void AudioPlayHelper::PlayScenSoundItem(const Ptr<AudioPlayItem>& item, const Vector3& pos,
                                        const SoundSpecialItem& row) {
  if (row.soundPath.empty()) return StopSound(item, m_audio.m_configMgr.m_fFadeOutTime);
  m_audio.m_templateMgr.SetAudioSourceByTemplate(*item->m_source, AudioTemplateChoice::Of(row));
  m_audio.m_clipPool.AttachAudioPlayItem(*item, row.soundPath, true, 0, pos);
  // Whoever pauses it by distance asks before the clip has come.
  item->m_trans->setPosition(pos);
  m_audio.m_clipPool.FetchClip({.playItem = item});
}

void AudioPlayHelper::OnClipLoaded(const Ptr<AudioClip>& clip, const AudioClipLoadParam& param) {
  const Ptr<AudioPlayItem>& item = param.playItem;
  // DropRequest raises m_request: if the clip was asked for under 4 and the item now stands at 5,
  // the clip goes to the pool, the item stays untouched and param.cb does not run.
  if (param.request != item->m_request || !item->m_source) {
    m_audio.m_clipPool.StoreClip(param.key, clip);
  } else if (!clip) {
    StoreAction(item, param.cb);
  } else {
    item->m_isLoading = false;
    item->m_startTime = GameActorMgr::m_fActorTime();
    item->m_source->setClip(clip);
    Start(param);
  }
  if (!param.isWatched) m_audio.m_hold.CheckPauseMainCityCacheSound(AudioGroupMgr::GetGroupNew(param.key));
}

void AudioPlayHelper::Start(const AudioClipLoadParam& param) {
  using How = AudioClipLoadParam::Start;
  const Ptr<AudioPlayItem>& item = param.playItem;
  // Not watched yet, because the source is silent during the delay and UpdateWatch would take that
  // for the end. UpdatePlayDelaySound starts the watch when the time is up.
  if (item->m_delayTime > 0) return m_audio.m_specialMgr.AddItemToDelayList(item, param.cb);

  // Before the start, which may be refused.
  if (param.isWatched) StartDisableAudioSound(item, param.cb);
  if (param.start == How::Placed) {
    PlaySound(item);
  } else {
    if (param.start == How::AtSetting) {
      FadeCoroutineHandle(0, m_audio.m_configMgr.GetAudioSettingVolume(item->m_group), param.fade, item);
    } else {
      FadeCoroutineHandle(param.from, param.to, param.from == param.to ? 0 : param.fade, item);
    }
    m_audio.m_groupMgr.PlaySoundAndSetGroupVolume(item);
  }
  // So that whoever resumes it finds it.
  if (item->m_isPauseAsked && item->m_isPlaying) SetAudioPlayItemPause(*item);
}

void AudioPlayHelper::PlaySound(const Ptr<AudioPlayItem>& item) {
  const SharedLogic::ForTheView onlyHeard;
  const auto& actors = GameActorMgr::Instance();
  // A position of exactly zero counts as none given: the sound is then placed at the hero, if
  // there is one.
  const SceneActor* hero = actors && item->m_pos == Vector3::zero ? actors->GetHero() : nullptr;
  item->m_trans->setPosition(hero ? hero->GetPosition() : item->m_pos);
  m_audio.m_groupMgr.PlaySoundAndSetGroupVolumeByConfig(item);
}

void AudioPlayHelper::StartDisableAudioSound(const Ptr<AudioPlayItem>& item, const Completion& completion) {
  if (!std::exchange(item->m_isDisableAudio, true)) m_watched.add(item);
  item->m_completion = completion;
}

// ---- Meanwhile

void AudioPlayHelper::ExecuteFade(float start, float target, float duration, const Ptr<AudioPlayItem>& item,
                                  AudioFadeType type, const Completion& completion) {
  // Comes before m_fade is set, since an empty m_fade tells that the item is not listed yet. The
  // duration must be above 0, as the next step divides by it: 0.8 to 0.2 over 2 seconds gives -0.3
  // a second.
  if (!item->m_fade) m_fading.add(item);
  item->m_fade = AudioFadeItem{target, (target - start) / duration, type, completion};
  item->m_source->volume = start;
}

void AudioPlayHelper::FadeCoroutineHandle(float start, float target, float duration, const Ptr<AudioPlayItem>& item) {
  if (duration > 0) return ExecuteFade(start, target, duration, item);
  item->m_source->volume = target;
}

void AudioPlayHelper::PauseSound(const Ptr<AudioPlayItem>& item, float fade) {
  if (!item || !item->m_trans) return;
  item->m_isPauseAsked = true;
  if (fade <= 0) return SetAudioPlayItemPause(*item);
  ExecuteFade(item->m_source->volume, 0, fade, item, AudioFadeType::SetPause);
}

void AudioPlayHelper::SetAudioPlayItemPause(AudioPlayItem& item) {
  item.m_source->pause();
  item.m_isPause = true;
}

void AudioPlayHelper::ResumeSound(const Ptr<AudioPlayItem>& item, float fade, float volume) {
  // A pause that is still fading in would undo this.
  if (item->m_fade && item->m_fade->fadeType == AudioFadeType::SetPause) RemoveFadeItem(*item);
  // What makes room for another piece goes on fading.
  if (!item->IsLeaving()) FadeCoroutineHandle(0, volume, fade, item);
  item->m_source->unpause();
  item->m_isPause = item->m_isPauseAsked = false;
  m_audio.m_constantItemMgr.UpdatePreviousBgm(*item);
}

// ---- Ending

void AudioPlayHelper::StopSound(const Ptr<AudioPlayItem>& item, float fade, const Completion& completion) {
  item->DropRequest();
  if (fade > 0) {
    // Weakened groups may recover from now on, not only after the fade. The item stays in its
    // group until FaceCompleteCallBack takes it out.
    m_audio.m_groupMgr.CheckAndFadeWeakGroup(*item);
    ExecuteFade(item->m_source->volume, 0, fade, item, AudioFadeType::FadeComplete, completion);
  } else if (m_audio.m_groupMgr.OnStopSound(*item)) {
    StoreAction(item, completion);
  }
}

// The completion comes last, after the pool has dealt with the item. It must not refer to the
// item's own m_completion or m_fade, which CheckAndRemoveCoroutine clears first; callers here pass
// a copy or what RemoveDisableAudio returned.
void AudioPlayHelper::StoreAction(const Ptr<AudioPlayItem>& item, const Completion& completion) {
  CheckAndRemoveCoroutine(*item);
  m_audio.m_clipPool.StoreAction(item);
  if (completion) completion();
}

void AudioPlayHelper::CancelAndStoreAction(const Ptr<AudioPlayItem>& item) {
  StoreAction(item, RemoveDisableAudio(*item));
}

void AudioPlayHelper::CheckAndRemoveCoroutine(AudioPlayItem& item) {
  RemoveFadeItem(item);
  RemoveDisableAudio(item);
}

// Both loops end only because a listed item has its m_fade or m_isDisableAudio set; without it the
// entry would stay. The copied Ptr keeps the item alive while its entry is removed.
void AudioPlayHelper::ClearFadeItems() {
  while (!m_fading.empty()) RemoveFadeItem(*Ptr(m_fading.back()));
  while (!m_watched.empty()) RemoveDisableAudio(*Ptr(m_watched.back()));
}

void AudioPlayHelper::RemoveFadeItem(AudioPlayItem& item) {
  if (std::exchange(item.m_fade, std::nullopt)) m_fading.remove(&item);
}

AudioPlayHelper::Completion AudioPlayHelper::RemoveDisableAudio(AudioPlayItem& item) {
  if (std::exchange(item.m_isDisableAudio, false)) m_watched.remove(&item);
  return std::exchange(item.m_completion, nullptr);
}

}  // namespace brelm

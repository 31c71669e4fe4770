/*
 * Lends out copies of loaded clips and the items that play them, and takes both back for reuse. A
 * request comes in through FetchClip or PreLoadAudioClip: a known clip is served at once,
 * otherwise the request joins the queue for its key in m_loading, and the first in that queue
 * starts the load. Answer then empties the queue, hands copies to the play helper and runs the
 * preload callbacks. Items go out through FectchPlayItem, get a sound in AttachAudioPlayItem and
 * return through StoreAction. UnLoadSource drops clips and pooled items, yet still calls back
 * those who wait for a preload.
 */
#include "view/audio/playback/AudioClipPool.h"

#include "core/text/StringTool.h"
#include "engine/base/Log.h"
#include "engine/media/AudioClip.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "resources/ResourcePathConst.h"
#include "resources/loaders/AudioLoaderManager.h"
#include "view/audio/playback/AudioManagers.h"

namespace brelm {

namespace {

std::string clipPath(const std::string& key) {
  return ResourcePathConst::CovertSoundPath(key, ResourcePathConst::FILE_SUFFIX_OGG);
}

}  // namespace

// ---- Clips

void AudioClipPool::FetchClip(AudioClipLoadParam param) {
  AudioPlayItem& item = *param.playItem;
  // A copy, because param is moved into the queue below while the key is still needed to begin the
  // load.
  const std::string key = param.key = item.m_key;
  param.request = item.m_request;
  if (Find(key)) return m_audio.m_playHelper.OnClipLoaded(TakeCopy(key), param);

  item.m_isLoading = true;
  // Asked before the next line, since indexing creates the entry. The request is queued before the
  // load begins, so that an answer that comes at once finds it.
  const bool isFirst = !m_loading.contains(key);
  m_loading[key].plays.add(std::move(param));
  if (isFirst) BeginLoad(key);
}

// Takes a copy back only while its source is there; otherwise the clip is simply let go.
void AudioClipPool::StoreClip(const std::string& key, const Ptr<AudioClip>& clip) {
  if (Clips* clips = clip ? Find(key) : nullptr) clips->spare.add(clip);
}

float AudioClipPool::GetClipLength(const std::string& key) {
  const Clips* clips = LoadNow(key);
  return clips ? clips->source->length() : 0;
}

void AudioClipPool::PreLoadAudioClip(const std::string& key, int num, const Preloaded& callBack, bool isSync) {
  int randomRow = 0;
  // For a key that is a number nothing is loaded here, and the caller is called back at once.
  const bool isFile = !StringTool::IsNumString(key, randomRow);
  if (isFile && isSync) LoadNow(key);
  if (!isFile || isSync || Find(key)) return Complete(key, {num, callBack});

  const bool isFirst = !m_loading.contains(key);
  m_loading[key].preloads.add({num, callBack});
  if (isFirst) BeginLoad(key);
}

void AudioClipPool::FailWaiting() {
  // Who is told may ask again; that load is a new one.
  List<std::string> keys;
  // Answer takes entries out of m_loading, so the walk goes over a copy of its keys.
  for (const auto& [key, waiting] : m_loading) keys.add(key);
  for (const std::string& key : keys) Answer(key, nullptr);
}

AudioClipPool::Clips* AudioClipPool::Find(const std::string& key) {
  // A source may have gone with its bundle.
  Clips* clips = m_clips.get(key);
  return clips && clips->source ? clips : nullptr;
}

AudioClipPool::Clips* AudioClipPool::Record(const std::string& key, const Ptr<AudioClip>& source) {
  // A source that is there already stays: when LoadNow overtakes a running load, the later answer
  // does not replace it.
  if (source && !Find(key)) m_clips[key].source = source;
  return Find(key);
}

AudioClipPool::Clips* AudioClipPool::LoadNow(const std::string& key) {
  if (Clips* known = Find(key)) return known;
  return Record(key, AudioLoaderManager::Instance()->LoadAudioClip(clipPath(key)));
}

// Both outcomes arrive in Answer, a failure as a null clip, so that those who wait are told either
// way.
void AudioClipPool::BeginLoad(const std::string& key) {
  AudioLoaderManager::Instance()->LoadAudioClipAsync(
      clipPath(key),
      weakly(&m_audio, [this, key](const Ptr<Object>& clip, const auto&...) { Answer(key, as<AudioClip>(clip)); }),
      nullptr, weakly(&m_audio, [this, key](const auto&...) { Answer(key, nullptr); }));
}

void AudioClipPool::Answer(const std::string& key, const Ptr<AudioClip>& loaded) {
  // Nobody waits any more, for instance because UnLoadSource has emptied the queue meanwhile.
  if (!m_loading.contains(key)) return;
  // Taken out before anyone is told: a callback that asks for the key again must not add to the
  // list being walked.
  const Waiting waiting = std::move(m_loading[key]);
  m_loading.remove(key);
  Record(key, loaded);
  // One who throws must not leave the others waiting.
  for (const AudioClipLoadParam& play : waiting.plays)
    guard([&] { m_audio.m_playHelper.OnClipLoaded(TakeCopy(key), play); });
  for (const PreloadAudioClipParam& preload : waiting.preloads) guard([&] { Complete(key, preload); });
}

Ptr<AudioClip> AudioClipPool::TakeCopy(const std::string& key) {
  Clips* clips = Find(key);
  if (!clips) return nullptr;
  if (clips->spare.empty()) return clips->source->clone();
  const Ptr<AudioClip> copy = clips->spare.back();
  clips->spare.pop_back();
  return copy;
}

// Tops the spares up instead of adding num more: with one spare and a num of 3, two clones are
// made. After a failed load there is no source, and only the callback runs.
void AudioClipPool::Complete(const std::string& key, const PreloadAudioClipParam& preload) {
  if (Clips* clips = Find(key)) {
    while (clips->spare.count() < preload.num) clips->spare.add(clips->source->clone());
  }
  if (preload.callBack) preload.callBack(key);
}

// ---- Items

Ptr<AudioPlayItem> AudioClipPool::FectchPlayItem(bool allways, const AudioTemplateChoice& choice) {
  // Makes sure that back() has an item even when the pool was empty.
  PreWarmAudioPlayItem(1);
  const Ptr<AudioPlayItem> item = m_playItemPool.back();
  m_playItemPool.pop_back();
  m_audio.m_templateMgr.SetAudioSourceByTemplate(*item->m_source, choice);
  item->m_trans->setPosition(Vector3::zero);
  item->m_allways = allways;
  return item;
}

bool AudioClipPool::AttachAudioPlayItem(AudioPlayItem& item, const std::string& key, bool isLoop, float delayTime,
                                        const Vector3& pos, float volume) {
  // A kept item may still be noted for its last sound, whose place in the group would count against the new one.
  m_audio.m_playHelper.CheckAndRemoveCoroutine(item);
  m_audio.m_groupMgr.RemoveAudioPlayItemFromGroup(item);
  // StoreClip files the clip under m_key, so this comes before the new key is set, just as the
  // removal above needs the old group.
  TakeClipFrom(item);

  item.m_key = key;
  item.m_group = AudioGroupMgr::GetGroupNew(key);
  // 1500 becomes 1.5 seconds; a negative delay counts as none.
  item.m_delayTime = std::max(delayTime, 0.f) * 0.001f;
  item.m_pos = pos;
  item.m_volume = volume;
  item.m_isPauseAsked = false;
  item.m_source->loop = isLoop;
  return m_audio.m_groupMgr.ContainGroup(item.m_group);
}

void AudioClipPool::TakeClipFrom(AudioPlayItem& item) {
  item.DropRequest();
  if (!item.m_source) return;
  StoreClip(item.m_key, item.m_source->clip());
  // The clip may now be lent to another item, so this source must not hold on to it.
  item.m_source->setClip(nullptr);
}

void AudioClipPool::StoreAction(const Ptr<AudioPlayItem>& item) {
  TakeClipFrom(*item);
  // A kept item gives up its clip but stays out of the pool, where FectchPlayItem could hand it to
  // somebody else.
  if (item->m_allways || !item->m_source) return;
  item->m_isPause = false;
  item->endLife();
  m_playItemPool.add(item);
}

void AudioClipPool::PreWarmAudioPlayItem(int ensureCnt) {
  while (m_playItemPool.count() < ensureCnt) m_playItemPool.add(make<AudioPlayItem>(m_rootNode));
}

void AudioClipPool::UnLoadSource() {
  // Emptied first, so that an answer still to come finds nobody waiting.
  const OrderedMap<std::string, Waiting> forgotten = std::exchange(m_loading, {});
  for (const auto& [key, waiting] : forgotten) {
    for (const AudioClipLoadParam& play : waiting.plays) {
      // An item that has turned to another request since is left alone. Those stored here land in
      // the pool and are destroyed with it below.
      if (play.request == play.playItem->m_request) StoreAction(play.playItem);
    }
  }
  if (const auto& loader = AudioLoaderManager::InstanceIfExists()) loader->Clear();
  m_clips.clear();
  for (const Ptr<AudioPlayItem>& item : std::exchange(m_playItemPool, {})) {
    if (item->m_trans) destroy(item->m_trans->object());
  }
  // A loading screen may be counting these.
  for (const auto& [key, waiting] : forgotten) {
    for (const PreloadAudioClipParam& preload : waiting.preloads) guard([&] { Complete(key, preload); });
  }
}

}  // namespace brelm

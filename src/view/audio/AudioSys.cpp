/*
 * Takes requests for sound, resolves numbers through the table, draws random voices and hands the
 * work to the managers in m_managers. An effect passes the mute test, then the hold for sounds
 * that must wait while loading goes on, then the draw, and is played last; a held request is kept
 * as a closure to be run later. Init must come first, since it creates the managers, and a
 * coroutine completes the start. Clear empties what plays but keeps the managers, while Release
 * takes them down so that Init can build them anew.
 */
#include "view/audio/AudioSys.h"

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "core/events/EventSys.h"
#include "core/start/GameRoot.h"
#include "core/systems/SystemManager.h"
#include "engine/base/Log.h"
#include "engine/base/SharedLogic.h"
#include "engine/media/AudioListener.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "lua/CacheLuaVariable.h"
#include "schema/enums/EnumAudioID.h"
#include "tables/TableLoader.h"
#include "ui/BrelmWindowMgr.h"
#include "ui/windows/BaseUIViewComponent.h"
#include "view/audio/AudioButtonExpand.h"
#include "view/audio/PlayAudio.h"
#include "view/audio/PlayerVoices.h"
#include "view/audio/playback/AudioGroupMgr.h"
#include "view/audio/playback/AudioManagers.h"
#include "view/camera/follow/FollowCamera.h"

namespace brelm {

namespace {

// Null when the table has no row of that number, so callers test the result before they read the
// group or path.
Ptr<SoundSpecialItem> specialSound(int id) { return TableLoader::Instance()->GetEntry<ResSoundSpecialList>(id); }

// A missing row and a row without a path look the same to the caller: both give an empty text.
std::string pathOfSpecialSound(int id) {
  const Ptr<SoundSpecialItem> row = specialSound(id);
  return row ? row->soundPath.str() : "";
}

/// The name itself, or what was drawn from the row of random voices that it stands for.
std::string drawn(std::string sound) {
  AudioButtonExpand::GetRandomVoice(sound);
  return sound;
}

void complete(const AudioSys::Completion& completion) {
  if (completion) completion();
}

}  // namespace

// ---- Life

AudioSys::AudioSys() : _playerVoice(make<PlayerVoices>()) {}

void AudioSys::Init() {
  // A second call while the system starts or runs does nothing. Release sets NotReady again, which
  // lets a later Init through.
  if (m_state != SystemState::NotReady) return;
  const Ptr<SceneObject> root = SceneObject::create(kRootName);
  SceneSet::keep(root);
  m_rootNode = root->transform();
  m_listenerTrans = SceneObject::create("AudioSys", m_rootNode)->addComponent<AudioListener>()->transform();

  // Stays Initializing until the coroutine has passed its first wait; only then do clicks and the
  // frame update reach this system.
  m_state = SystemState::Initializing;
  m_managers = make<AudioManagers>(m_rootNode);
  m_managers->m_configMgr.InitPlayerPrefsVolume();
  m_managers->m_groupMgr.Init();
  m_managers->m_constantItemMgr.Init(m_listenerTrans);
  // Kept in a member so that Release can stop the routine while it still waits or preloads.
  m_initRoutine = InitRoutine();
  GameRoot::StartMonoCoroutine(m_initRoutine);
  EventSys::AddHandler(EEventType::UI_Msg_ViewRealOpenClose, bind(this, &AudioSys::OnWindowOpenClose));
}

// Works in two stages: after the first end of frame the system is ready and its hooks are set,
// then the templates are preloaded while sounds may already be asked for.
Routine AudioSys::InitRoutine() {
  co_yield endOfFrame;
  m_state = SystemState::Ready;
  BaseUIViewComponent::SetClickAudioEffectFunc(bind(this, &AudioSys::OnClickUi));
  SystemManager::Instance()->RegisterUpdate(bind(this, &AudioSys::Update));
  m_managers->m_atmosphereMgr.Init();
  m_managers->m_specialMgr.Init();
  EventSys::AddHandler(EEventType::SceneTrigger_InitSceneOver,
                       weakly(this, [this](const auto&, const auto&) { m_managers->m_atmosphereMgr.LoadingLeave(); }));

  // The routine's own pointer holds the managers through the waits, so the dictionary walked here
  // does not depend on the member.
  const Ptr<AudioManagers> managers = m_managers;
  for (const auto& [group, row] : managers->m_configMgr.GetSoundControlDic()) {
    // One group per frame spreads the loading: with 20 groups the loop takes 20 frames.
    co_yield endOfFrame;
    managers->m_templateMgr.PreloadAudioTemplate(group, row->audiosourceTemplate);
  }
}

// Places the listener before the managers update: its position comes from the hero, its rotation
// from the camera, so left and right match the picture while distance is measured from the hero.
void AudioSys::Update() {
  const SceneActor* hero = GameActorMgr::Instance()->GetHero();
  // Without a hero or a body the listener keeps its last position.
  if (const Ptr<SceneObject> body = hero ? hero->gameObject() : nullptr)
    m_listenerTrans->setPosition(body->transform()->position());
  if (const Ptr<Transform>& camera = FollowCamera::Shared().m_currentTrans)
    m_listenerTrans->setRotation(camera->rotation());

  // The local pointer keeps the managers alive to the end of the update, even if one of these
  // calls leads to Release and empties the member.
  const Ptr<AudioManagers> managers = m_managers;
  managers->m_groupMgr.Update();
  managers->m_specialMgr.Update();
  managers->m_playHelper.Update();
}

void AudioSys::CancelLoadingRes() {
  if (m_managers) m_managers->m_clipPool.FailWaiting();
}

// Stops special sounds and group items before the clips are unloaded. The managers, the handlers
// and the state remain, so new sounds can be asked for directly afterwards.
void AudioSys::Clear() {
  if (!m_managers) return;
  m_managers->m_specialMgr.ClearPlayingMusic();
  m_managers->m_groupMgr.ClearPlayingItems();
  m_managers->m_clipPool.UnLoadSource();
  // Else that piece could not be asked for again.
  m_managers->m_constantItemMgr.previousBgm.clear();
  ClearPlayerVoice();
}

void AudioSys::Release() {
  if (!m_managers) return;
  // Has to stop before the hooks are removed; otherwise a routine still in its first wait could
  // register Update and the click function after they were taken away.
  m_initRoutine.stop();
  EventSys::RemoveHander(this);
  // Must name the same object and method as the registration in InitRoutine, since the binding is
  // built anew here.
  SystemManager::Instance()->UnRegisterUpdate(bind(this, &AudioSys::Update));
  BaseUIViewComponent::ClearAudioEffectFunc();
  m_state = SystemState::NotReady;

  // Loads that answer late hold the managers' memory: what could hold scripts or actors goes now.
  const Ptr<AudioManagers> managers = std::exchange(m_managers, nullptr);
  // The member is already null at this point, so a callback that asks for an effect during the
  // teardown finds IsMuted true and is completed at once.
  managers->m_hold.Forget();
  managers->m_specialMgr.ClearPlayingMusic();
  managers->m_playHelper.ClearFadeItems();
  managers->m_clipPool.UnLoadSource();
  managers->endLife();
  ClearPlayerVoice();
  // The listener's object is a child of the root and goes with it, which is why both pointers are
  // emptied next.
  if (m_rootNode) destroyNow(m_rootNode->object());
  m_rootNode = m_listenerTrans = nullptr;
}

// ---- Effects

bool AudioSys::IsMuted() const { return !m_managers || m_managers->m_configMgr.m_isEffectMute; }
// Needs m_managers to be set. The effect methods ask IsMuted first, and that is also true without
// managers.
SoundHold& AudioSys::Hold() const { return m_managers->m_hold; }

// The unnamed float has no effect. The completion runs at once when effects are muted or silence
// was drawn, so a caller waiting for the end can go on; an empty name returns without it.
void AudioSys::PlayEffect(const std::string& sound, const Vector3& pos, float vol, const Completion& cb, float,
                          AudioTemplateTypeEnum templateType) {
  if (IsMuted()) return complete(cb);
  if (sound.empty()) return;
  // Captures the name as it was given, not a drawn one, so a random voice is drawn only when the
  // held request is replayed. The captures are copies, as the arguments are gone by then.
  const auto replay = [=, this] { PlayEffect(sound, pos, vol, cb, 1, templateType); };
  if (Hold().AddLoadingCache(AudioGroupMgr::GetGroupName(sound, templateType), replay)) return;
  const std::string clip = drawn(sound);
  if (clip.empty()) return complete(cb);
  // The group is worked out again because the drawn clip has another name than the row number that
  // was asked for, and may belong elsewhere.
  m_managers->m_playHelper.PlayEffect(clip, {AudioGroupMgr::GetGroupName(clip, templateType)}, pos, vol, cb);
}

// Group, template and delay come from the table row, so the template argument is ignored and the
// replay leaves it out. A number without a row ends here without running the completion.
void AudioSys::PlayEffect(int soundId, const Vector3& pos, float vol, const Completion& cb, float,
                          AudioTemplateTypeEnum) {
  if (IsMuted()) return complete(cb);
  const Ptr<SoundSpecialItem> row = specialSound(soundId);
  if (!row || Hold().AddLoadingCache(row->groupName, [=, this] { PlayEffect(soundId, pos, vol, cb); })) return;
  const std::string clip = drawn(row->soundPath);
  if (clip.empty()) return complete(cb);
  m_managers->m_playHelper.PlayEffect(clip, AudioTemplateChoice::Of(*row), pos, vol, cb,
                                      static_cast<float>(row->timeDelay));
}

void AudioSys::PlayBuffEffect(const std::string& sound, AudioTemplateTypeEnum templateType) {
  PlayEffect(sound, Vector3::zero, 1, nullptr, 1, templateType);
}

void AudioSys::PlayActorEffect(SceneActor* actor, const std::string& sound, float vol) {
  const SharedLogic::ForTheView onlyHeard;
  // Actors stay silent while the window manager counts any top bar window.
  if (!actor || BrelmWindowMgr::Instance()->GetTopBarWinCount() > 0) return;
  // The player's own card is heard even out of view; other actors must be in view.
  if (!actor->m_isMyCard && !actor->m_isInView()) return;
  const Ptr<SceneObject> body = actor->gameObject();
  // An actor whose body does not exist yet, or no longer, is heard from its own recorded position
  // instead.
  PlayEffect(sound, body ? body->transform()->position() : actor->GetPosition(), vol);
}

// Draws before the hold is asked, so a held request comes back with the voice already chosen,
// whereas PlayEffect would draw at the replay.
void AudioSys::PlaySoundInterrupt(const std::string& sound, const Vector3& pos, float volume) {
  PlayEffect(drawn(sound), pos, volume);
}

// Follows the steps of PlayEffect, but takes the group from GetGroupNew and plays through
// m_constantItemMgr, which also receives the actor.
void AudioSys::PlayEffectOfPlayer(const std::string& sound, const Vector3& pos, float vol, const Completion& callback,
                                  SceneActor* actor) {
  if (IsMuted()) return complete(callback);
  if (sound.empty()) return;
  // The actor may be destroyed while the request is held, so the closure keeps a LifePtr and not
  // the raw pointer.
  const auto replay = [=, this, owner = LifePtr(actor)] { PlayEffectOfPlayer(sound, pos, vol, callback, owner); };
  if (Hold().AddLoadingCache(AudioGroupMgr::GetGroupNew(sound), replay)) return;
  const std::string clip = drawn(sound);
  if (clip.empty()) return complete(callback);
  m_managers->m_constantItemMgr.PlayEffectOfPlayerSet(clip, {AudioGroupMgr::GetGroupNew(clip)}, pos, vol, callback,
                                                      actor);
}

void AudioSys::PlayEffectOfPlayer(int soundId, const Vector3& pos, float vol, const Completion& callback,
                                  SceneActor* actor) {
  if (IsMuted()) return complete(callback);
  const Ptr<SoundSpecialItem> row = specialSound(soundId);
  if (!row || row->soundPath.empty()) return;
  // A held request comes back through the form by name, which finds the group from the name and
  // passes no delay; a direct play takes both from the row.
  const auto replay = [=, this, owner = LifePtr(actor)] {
    PlayEffectOfPlayer(row->soundPath.str(), pos, vol, callback, owner);
  };
  if (Hold().AddLoadingCache(row->groupName, replay)) return;
  const std::string clip = drawn(row->soundPath);
  if (clip.empty()) return complete(callback);
  m_managers->m_constantItemMgr.PlayEffectOfPlayerSet(clip, AudioTemplateChoice::Of(*row), pos, vol, callback, actor,
                                                      static_cast<float>(row->timeDelay));
}

void AudioSys::PlayBattleNoisy() {
  if (!m_managers) return;
  // While sounds are banned the request goes into the hold and calls this method again later. The
  // table row is needed only for its group name; without it the request is dropped.
  if (!BanPlaySound()) return m_managers->m_atmosphereMgr.AtmospherePlayHandler();
  if (const Ptr<SoundSpecialItem> row = specialSound(static_cast<int>(EnumAudioID::Battlenoisy)))
    Hold().AddLoadingCache(row->groupName, [this] { PlayBattleNoisy(); });
}

// ---- Unique effects

void AudioSys::PlayUniqueEffect(const std::string& sound, bool isLoop) {
  // Being muted and drawing silence both end as an empty name, so one test covers them. It also
  // guards m_managers, because without managers IsMuted is true. Unique effects do not go through
  // the hold.
  const std::string clip = IsMuted() ? "" : drawn(sound);
  if (!clip.empty()) m_managers->m_constantItemMgr.PlayUniqueEffectSet(AudioGroupMgr::GetGroupNew(clip), clip, isLoop);
}

void AudioSys::PlayUniqueEffect(int soundId, bool isLoop) {
  // Differs from the form by name in its group, which is read from the row and not derived from
  // the clip.
  const Ptr<SoundSpecialItem> row = IsMuted() ? nullptr : specialSound(soundId);
  const std::string clip = row ? drawn(row->soundPath) : "";
  if (!clip.empty()) m_managers->m_constantItemMgr.PlayUniqueEffectSet(row->groupName, clip, isLoop);
}

void AudioSys::StopUniqueEffectFade(float fade) {
  if (m_managers) m_managers->m_constantItemMgr.StopUniqueEffect(fade);
}

void AudioSys::PauseUniqueEffect() { m_managers->m_constantItemMgr.PauseUniqueEffect(); }
void AudioSys::UnPauseUniqueEffect() { m_managers->m_constantItemMgr.UnPauseUniqueEffect(); }

// ---- The interface

void AudioSys::PlayUIAudio(const std::string& sound) { PlayEffect(sound, Vector3::zero); }
// Interface sounds have no place of their own and use position zero; mute, hold and draw apply to
// them as to other effects.
void AudioSys::PlayUIAudio(int soundId) { PlayEffect(soundId, Vector3::zero); }
void AudioSys::StopUIAudio(const std::string& sound) { m_managers->m_groupMgr.StopUIAudio(sound); }

void AudioSys::PlayEffectWithUIAudioId(int aid) {
  // Numbers below 1 mean no sound and pass silently, whereas a positive number without a row is
  // logged.
  if (aid < 1) return;
  const auto row = TableLoader::Instance()->GetEntry<ResUIAudioList>(aid);
  if (!row) return Log::error(concat("cannot find audio with id:", aid));
  PlayUIAudio(row->eventName.str());
}

// A button may sound twice: once for its audioId and once for its Audios list. The list is played
// only for ClickType UIButton; the audioId is used for the other types too.
void AudioSys::OnClickUi(const Ptr<SceneObject>& control) {
  const Ptr<PlayAudio> sounds = control ? control->component<PlayAudio>() : nullptr;
  if (!sounds) return;
  PlayEffectWithUIAudioId(sounds->audioId);
  if (sounds->ClickType == PlayAudio::AudioType::UIButton) AudioButtonExpand::OnClick(*sounds);
}

// ---- Music

void AudioSys::PlayMusic(const std::string& sound, bool viewBgm) {
  if (!m_managers) return;
  // The flag chooses the group under which the request is held. Music does not ask IsMuted, as
  // that flag concerns effects; it needs only the managers.
  const char* group = viewBgm ? AudioGroupMgr::GROUP_NAME_sysbgm : AudioGroupMgr::GROUP_NAME_scenebgm;
  if (!Hold().AddLoadingCache(group, [=, this] { PlayMusic(sound, viewBgm); }))
    m_managers->m_constantItemMgr.PlayMusic(sound, viewBgm);
}

void AudioSys::PlayMusic(int soundId, bool viewBgm) {
  if (!m_managers) return;
  const char* group = viewBgm ? AudioGroupMgr::GROUP_NAME_sysbgm : AudioGroupMgr::GROUP_NAME_scenebgm;
  // Replayed by its number too: only that form brings the ambience back which the change of maps has hidden.
  if (pathOfSpecialSound(soundId).empty() || Hold().AddLoadingCache(group, [=, this] { PlayMusic(soundId, viewBgm); }))
    return;
  m_managers->m_constantItemMgr.PlayMusic(soundId, viewBgm);
}

void AudioSys::PauseMusic() { m_managers->m_constantItemMgr.PauseMusic(); }
void AudioSys::FadePauseMusic() { m_managers->m_constantItemMgr.FadePauseMusic(); }
void AudioSys::ResumeMusic() { m_managers->m_constantItemMgr.ResumeMusic(); }
void AudioSys::StopMusic() { m_managers->m_constantItemMgr.StopMusic(); }
bool AudioSys::IsPlayingMusic() const { return m_managers && m_managers->m_constantItemMgr.IsPlayingMusic(); }
std::string AudioSys::GetCurrentMusic() const { return m_managers ? m_managers->m_constantItemMgr.previousBgm : ""; }

void AudioSys::ResumeBgm() {
  if (m_managers) m_managers->m_constantItemMgr.ResumeBgm();
}

// The name of the current piece is emptied last, for the same reason as in Clear, and
// GetCurrentMusic is empty from then on.
void AudioSys::ClearPlayingMusic() {
  if (!m_managers) return;
  FadePauseMusic();
  m_managers->m_specialMgr.ClearPlayingMusic();
  m_managers->m_groupMgr.ClearPlayingMusic();
  m_managers->m_constantItemMgr.previousBgm.clear();
}

// ---- Voices

std::optional<AudioSys::Completion> AudioSys::ClaimVoice(int64_t uid, const std::string& voice,
                                                         const std::string& group, const Completion& cb) {
  // Three outcomes: a group without a control row, or with canbeInterrupted 0, plays unclaimed
  // with the caller's completion; a refused claim gives nullopt and no sound; an accepted claim
  // gives a completion that also ends it.
  const auto control = m_managers ? m_managers->m_configMgr.GetSoundControlConfig(group) : nullptr;
  if (!control || control->canbeInterrupted == 0) return cb;
  if (!AddVoiceElement(voice, uid)) return std::nullopt;
  return _playerVoice->UntilEnd(uid, voice, cb);
}

void AudioSys::OnPlayVoiceRefresh(int64_t uid, const std::string& sound, const Vector3& pos, float vol,
                                  const Completion& cb, bool isPlayer) {
  // Tests the optional and not the completion in it, since an empty completion still means that
  // the voice may play. Passing the wrapped completion on matters: a muted or silent play
  // completes at once and so gives the claim back.
  if (const auto end = ClaimVoice(uid, sound, AudioGroupMgr::GetGroupNew(sound), cb))
    isPlayer ? PlayEffectOfPlayer(sound, pos, vol, *end) : PlayEffect(sound, pos, vol, *end);
}

void AudioSys::OnPlayVoiceRefresh(int64_t uid, int soundId, const Vector3& pos, float vol, const Completion& cb,
                                  bool isPlayer) {
  const Ptr<SoundSpecialItem> row = specialSound(soundId);
  if (!row) return;
  // Claims by the path but plays by the number, so that the row's template and delay still apply.
  if (const auto end = ClaimVoice(uid, row->soundPath, row->groupName, cb))
    isPlayer ? PlayEffectOfPlayer(soundId, pos, vol, *end) : PlayEffect(soundId, pos, vol, *end);
}

// The answer says whether the voice was entered; ClaimVoice refuses to play when it is false.
bool AudioSys::AddVoiceElement(const std::string& voiceName, int64_t uid) { return _playerVoice->Add(uid, voiceName); }
// The number is turned into its path first, so the same sound claimed once by number and once by
// name meets the same entry.
bool AudioSys::AddVoiceElement(int soundId, int64_t uid) { return AddVoiceElement(pathOfSpecialSound(soundId), uid); }
void AudioSys::RemoveVoiceElement(const std::string& voiceName, int64_t uid) { _playerVoice->Remove(uid, voiceName); }
void AudioSys::RemoveVoiceElement(int soundId, int64_t uid) { RemoveVoiceElement(pathOfSpecialSound(soundId), uid); }

// Sounds that still play take their entries out of the old set.
void AudioSys::ClearPlayerVoice() { _playerVoice = make<PlayerVoices>(); }

void AudioSys::AddMoveStateVoice(SceneActor* actor, MoveState* moveState, const List<float>& intervalTimes,
                                 const std::string& sound, float vol) {
  // The limit check must stay in this condition: it answers true without managers and so guards
  // the call below. The move state is only tested for null.
  if (actor && moveState && !intervalTimes.empty() && !CheckMoveStateVoiceOutLimit())
    m_managers->m_specialMgr.AddMoveStateVoice(*actor, intervalTimes, sound, vol);
}

void AudioSys::AddFloatingStateVoice(SceneActor* actor, const List<float>& intervalTimes, const std::string& sound,
                                     float vol) {
  if (actor && !intervalTimes.empty() && !CheckFloatingStateVoiceOutLimit())
    m_managers->m_specialMgr.AddFloatingStateVoice(*actor, intervalTimes, sound, vol);
}

void AudioSys::RemoveStateVoice(SceneActor* actor) {
  if (actor && m_managers) m_managers->m_specialMgr.RemoveStateVoice(actor);
}

bool AudioSys::CheckMoveStateVoiceOutLimit() const {
  // Without managers the limit counts as reached, which makes the adding methods stop.
  return !m_managers || m_managers->m_specialMgr.CheckMoveStateVoiceOutLimit();
}

bool AudioSys::CheckFloatingStateVoiceOutLimit() const {
  return !m_managers || m_managers->m_specialMgr.CheckFloatingStateVoiceOutLimit();
}

bool AudioSys::GetFloatingStateVoiceLimit(const Vector3& position) const {
  // Here missing managers give false, unlike in the two checks above.
  return m_managers && m_managers->m_specialMgr.GetFloatingStateVoiceLimit(position);
}

// ---- Pauses

void AudioSys::GamePauseSound(bool turnDownBgm) {
  if (!m_managers) return;
  m_managers->m_groupMgr.GamePauseSound();
  m_managers->m_constantItemMgr.GamePauseSound(turnDownBgm);
}

void AudioSys::GameResumeSound() {
  if (m_managers) m_managers->m_constantItemMgr.GameResumeSound();
}

// Reaches the groups only, whereas GamePauseSound also turns to m_constantItemMgr.
void AudioSys::PauseAllSound(bool includeMusic) { m_managers->m_groupMgr.PauseAllSound(includeMusic); }
void AudioSys::RecoveryAllSound() { m_managers->m_groupMgr.RecoveryAllSound(); }

// ---- Settings

float AudioSys::GetAudioSettingVal(const std::string& key) const {
  return m_managers ? m_managers->m_configMgr.GetAudioSettingVal(key) : 0;
}

void AudioSys::SetAudioSettingVal(const std::string& key, float val) {
  m_managers->m_configMgr.SetAudioSettingVal(key, val);
}

void AudioSys::SetBgmMusicValue(float value) { m_managers->m_configMgr.SetBgmMusiceValue(value); }
// Goes through the settings under a fixed key, while SetBgmMusicValue hands its value to a
// separate method of the configuration.
void AudioSys::ReSetBgMusicVal(float bgMusicVal) { SetAudioSettingVal(AudioConfigMgr::kIsBgMusicVal, bgMusicVal); }

Ptr<ResSoundControlItem> AudioSys::GetAudioGroupConfig(const std::string& sound) const {
  return m_managers ? m_managers->m_configMgr.GetSoundControlConfig(AudioGroupMgr::GetGroupNew(sound)) : nullptr;
}

// ---- Loading

void AudioSys::PreLoadAudio(const std::string& sound, int count, const Delegate<void(const std::string&)>& callBack,
                            bool isSync) {
  // Without managers nothing is loaded, yet the callback still gets the name, so a caller that
  // waits for its preloads is not stuck.
  if (m_managers) return m_managers->m_clipPool.PreLoadAudioClip(sound, count, callBack, isSync);
  if (callBack) callBack(sound);
}

void AudioSys::PreWarmAudioPlayItem() {
  // A map that is not the main city counts as battle here and gets 32 items.
  constexpr int kInCity = 10, kInBattle = 32;
  if (m_managers)
    m_managers->m_clipPool.PreWarmAudioPlayItem(CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY) ? kInCity
                                                                                                     : kInBattle);
}

float AudioSys::GetAudioLength(const std::string& sound) { return m_managers->m_clipPool.GetClipLength(sound); }
void AudioSys::PlayingLoadingCacheSound() { Hold().PlayingLoadingCacheSound(); }
bool AudioSys::BanPlaySound() const { return m_managers && Hold().BanPlaySound; }

// The event delivers both values as objects: the first must hold a bool, the second is turned into
// the window's name.
void AudioSys::OnWindowOpenClose(const Ptr<Object>& isOpen, const Ptr<Object>& windowName) {
  Hold().WindowOpenCloseVoiceHandler(unbox<bool>(isOpen), toText(windowName));
}

// ---- Sounds that stand in a scene

Ptr<AudioPlayItem> AudioSys::InitScenSoundItem() {
  // The item starts without a real group, because its sound data arrives only with
  // PlayScenSoundItem. The caller gives it back through RecycleSoundItem.
  return m_managers->m_clipPool.FectchPlayItem(true, {AudioGroupMgr::GROUP_NAME_None});
}

void AudioSys::PlayScenSoundItem(const Ptr<AudioPlayItem>& playItem, const Vector3& pos,
                                 const Ptr<SpecialSound>& soundData) {
  // Also ends a replay whose item has gone in the meantime.
  if (!playItem || !soundData) return;
  // Its owner may have given it back before the loading ends.
  const auto replay = [=, this, item = LifePtr<AudioPlayItem>(playItem)] { PlayScenSoundItem(item, pos, soundData); };
  if (!Hold().AddLoadingCache(soundData->groupName, replay))
    m_managers->m_playHelper.PlayScenSoundItem(playItem, pos, *soundData);
}

void AudioSys::RecycleSoundItem(const Ptr<AudioPlayItem>& playItem) {
  // Reads and clears the mark in one step, so a second call for the same item returns here and the
  // item is not stored twice.
  if (!m_managers || !playItem || !std::exchange(playItem->m_allways, false)) return;
  // Also one that its group has refused, or whose clip has not come.
  m_managers->m_groupMgr.OnStopSound(*playItem);
  // Comes after the group was told of the stop, so the item is not stored while its group still
  // counts it as playing.
  m_managers->m_playHelper.StoreAction(playItem);
}

}  // namespace brelm

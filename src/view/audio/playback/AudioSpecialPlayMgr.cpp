/*
 * Holds sounds back until their delay is over, and plays voices at set points of an actor's
 * animation cycle. Each frame Update first starts the delayed items that are due, then takes the
 * moving and the floating actors through the same IntervalStateVoices. Marks for the points
 * already played keep one from sounding twice in a cycle. A floating actor's entry is dropped once
 * the completion of one of its sounds has run.
 */
#include "view/audio/playback/AudioSpecialPlayMgr.h"

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "actors/presentation/animation/AnimationContext.h"
#include "actors/states/ActorStateType.h"
#include "core/settings/ConstantsData.h"
#include "engine/base/Log.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "view/audio/AudioSys.h"
#include "view/audio/playback/AudioManagers.h"

namespace brelm {

namespace {

// Keys under which Init looks the limits up in ConstantsData, not the limits themselves.
constexpr int kMostMoveVoices = 2000311, kFloatingHearingThousandths = 2000321, kMostFloatingVoices = 2000322;

/// How far the actor's animation is in its cycle; nothing while he is not to be seen.
std::optional<float> phaseOf(const SceneActor& actor) {
  if (!actor.m_isInView() || !actor.gameObject() || !actor.viewComponent) return {};
  const Ptr<AnimationContext>& animation = actor.viewComponent->m_animationComponent->m_AnimationContext();
  if (!animation) return {};
  // Whole cycles are cut off: 2.25 becomes 0.25.
  return std::fmod(animation->GetNormalizedTime(), 1.f);
}

}  // namespace

void AudioSpecialPlayMgr::Init() {
  RemoveStateVoiceCount = ConstantsData::GetIntValue(kMostMoveVoices);
  FloatingStateVoiceCount = ConstantsData::GetIntValue(kMostFloatingVoices);
  FloatingStateVoiceLimit = static_cast<float>(ConstantsData::GetIntValue(kFloatingHearingThousandths)) * 0.001f;
}

void AudioSpecialPlayMgr::Update() {
  UpdatePlayDelaySound();
  IntervalStateVoices(intervalMoveVoiceDic, false);
  IntervalStateVoices(m_floatingVoices, true);
  // Completions only note the actor. Removing the entry right there could take away the voice that
  // IntervalStateVoices is still reading, should the completion run during PlayEffect.
  for (const LifePtr<SceneActor>& actor : floatingSoundDeleteListCache) m_floatingVoices.remove(actor);
  floatingSoundDeleteListCache.clear();
}

// ---- Delays

void AudioSpecialPlayMgr::AddItemToDelayList(const Ptr<AudioPlayItem>& item, const Delegate<void()>& completion) {
  m_playDelaySoundList.add({item, completion});
}

void AudioSpecialPlayMgr::UpdatePlayDelaySound() {
  // From the last on; the completion of one that is refused may change the list.
  for (int i = m_playDelaySoundList.count(); (i = std::min(i, m_playDelaySoundList.count()) - 1) >= 0;) {
    // A copy, as the entry is removed before the sound starts. If a completion empties the list at
    // i = 2, min gives 0 and the loop ends.
    const Delayed due = m_playDelaySoundList[i];
    if (GameActorMgr::m_fActorTime() - due.item->m_startTime < VInt(due.item->m_delayTime)) continue;
    m_playDelaySoundList.removeAt(i);
    m_audio.m_playHelper.StartDisableAudioSound(due.item, due.completion);
    guard([&] { m_audio.m_playHelper.PlaySound(due.item); });
  }
}

// ---- Voices of states

void AudioSpecialPlayMgr::AddMoveStateVoice(SceneActor& actor, const List<float>& phases, const std::string& sound,
                                            float vol) {
  intervalMoveVoiceDic.add(&actor, {phases, sound, vol});
}

void AudioSpecialPlayMgr::AddFloatingStateVoice(SceneActor& actor, const List<float>& phases, const std::string& sound,
                                                float vol) {
  if (!GameActorMgr::Instance()->GetHero() || m_floatingVoices.add(&actor, {phases, sound, vol})) return;
  List<int>& played = m_floatingVoices.at(&actor).intervalPlayed;
  // The actor is listed already, so its points may sound again. The smaller size keeps the fill
  // inside the marks: three phases on two marks reset two.
  std::fill_n(played.begin(), std::min(played.size(), phases.size()), 0);
}

void AudioSpecialPlayMgr::RemoveStateVoice(SceneActor* actor) {
  intervalMoveVoiceDic.remove(actor);
  m_floatingVoices.remove(actor);
}

void AudioSpecialPlayMgr::IntervalStateVoices(StateVoices& voices, bool areFloating) {
  for (auto& [actor, voice] : voices) {
    if (!actor) {
      voices.remove(actor);
      continue;
    }
    // Somebody who stands has an animation too, but makes no steps.
    const std::optional<float> phase = phaseOf(*actor);
    if (!phase || (!areFloating && actor->StateType != ActorStateType::Move)) continue;
    // A phase below the last one means a new cycle. With points at 0.2 and 0.7, going from 0.75 to
    // 0.05 clears both marks.
    if (*phase < std::exchange(voice.lastPhase, *phase)) std::ranges::fill(voice.intervalPlayed, 0);

    for (int i = 0; i < voice.intervalTimes.count(); ++i) {
      // The mark is set only once the point is reached. A frame that jumps from 0.1 to 0.75 plays
      // both 0.2 and 0.7. Needs a mark for every point.
      if (*phase < voice.intervalTimes[i] || std::exchange(voice.intervalPlayed[i], 1)) continue;
      Delegate<void()> heard;
      if (areFloating) heard = [this, floating = actor] { floatingSoundDeleteListCache.add(floating); };
      AudioSys::Instance()->PlayEffect(voice.sound, actor->gameObject()->transform()->position(), voice.vol, heard);
    }
  }
}

bool AudioSpecialPlayMgr::GetFloatingStateVoiceLimit(const Vector3& position) const {
  const SceneActor* hero = GameActorMgr::Instance()->GetHero();
  if (!hero || !hero->viewComponent || hero->attributeComponent->IsNav()) return false;
  const Vector3 way = position - hero->GetPosition();
  // Height does not count: 3 along x, 10 up and 4 along z make a distance of 5.
  return std::hypot(way.x, way.z) <= FloatingStateVoiceLimit;
}

void AudioSpecialPlayMgr::ClearPlayingMusic() {
  // The list is emptied before any item is stored, and the completions of the waiting sounds are
  // dropped.
  for (const Delayed& waiting : std::exchange(m_playDelaySoundList, {})) m_audio.m_playHelper.StoreAction(waiting.item);
  intervalMoveVoiceDic.clear();
  m_floatingVoices.clear();
  floatingSoundDeleteListCache.clear();
}

}  // namespace brelm

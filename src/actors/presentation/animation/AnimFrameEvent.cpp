#include "actors/presentation/animation/AnimFrameEvent.h"

#include "actors/LockStepRoles.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/CardActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "actors/presentation/effects/ActorFxComponent.h"
#include "actors/presentation/model/ActorTransformCacher.h"
#include "core/settings/Constants.h"
#include "core/settings/ConstantsData.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/animation/AnimationClip.h"
#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "engine/scene/Transform.h"
#include "schema/tables/mounts.h"
#include "schema/tables/weapons.h"
#include "tables/TableHelper.h"
#include "tables/TableLoader.h"
#include "ui/BrelmWindowMgr.h"
#include "view/audio/AudioButtonExpand.h"
#include "view/audio/AudioSys.h"

namespace brelm {

namespace {

constexpr int kOwnVolumeID = 2000302, kOthersVolumeID = 2000303;
constexpr char kFootstep[] = "Humanrun", kRightFootstep[] = "Humanrun_b";

template <class Row>
List<CAnimFrameEvent> frameEventsOf(const Ptr<Row>& row) {
  List<CAnimFrameEvent> events;
  if (!row) return events;
  for (const auto& voice : row->frameVoice) events.add({voice->animName, voice->path, voice->frame});
  return events;
}

List<Ptr<AnimationClip>> clipsOf(const Ptr<Animator>& animator) {
  List<Ptr<AnimationClip>> clips;
  if (animator && animator->controller()) clips = animator->controller()->clips();
  clips.removeIf([](const auto& clip) { return !clip; });
  return clips;
}

}  // namespace

void AnimFrameEvent::AddAnimFrameEventeComponent(const Ptr<SceneObject>& model, BaseSceneActor* actor,
                                                 EnumAnimFrameEventType type, int id) {
  if (model && dynamic_cast<SceneActor*>(actor) && CheckIsElite(actor))
    BrelmTools::GetOrAddComponent<AnimFrameEvent>(model)->Init(actor, type, id);
}

void AnimFrameEvent::AddAnimFrameEventeComponentForGhostEffect(const Ptr<SceneObject>& model) {
  BrelmTools::GetOrAddComponent<AnimFrameEvent>(model);
}

bool AnimFrameEvent::CheckIsElite(BaseSceneActor* actor) {
  return actor && actor->GetMonsterData() && actor->GetMonsterData()->m_quality >= Constants::ELITE_MIN_QULITY;
}

void AnimFrameEvent::Init(BaseSceneActor* actor, EnumAnimFrameEventType type, int speciesID) {
  actorTransformCacher = object()->component<ActorTransformCacher>();
  sceneActor = dynamic_cast<SceneActor*>(actor);
  animFrameEventType = type;
  id = speciesID;
  sceneActor ? AddAnimationEvent() : DestroySelf();
}

List<CAnimFrameEvent> AnimFrameEvent::EventsOfRow() const {
  if (animFrameEventType == EnumAnimFrameEventType::Horse)
    return frameEventsOf(TableLoader::Instance()->GetEntry<ResMountSpeciesList>(id));
  if (!sceneActor || !sceneActor->GetMonsterData()) return {};
  return frameEventsOf(TableHelper::GetResWeapon(sceneActor->GetMonsterData()->m_weaponID));
}

void AnimFrameEvent::AddAnimationEvent() {
  const List<CAnimFrameEvent> wanted = EventsOfRow();
  const auto animator = object()->component<Animator>();
  const auto clips = clipsOf(animator);
  if (wanted.empty() || clips.empty()) return DestroySelf();

  bool hasAdded = false;
  for (const auto& clip : clips) {
    for (const CAnimFrameEvent& one : wanted) {
      if (one.animName != clip->name()) continue;
      const AnimationEvent event{one.frame / clip->frameRate, FUNCTION_NAME_PlayAudio, one.path};
      if (clip->events().contains(event)) continue;
      clip->addEvent(event);
      hasAdded = true;
    }
  }
  if (actorTransformCacher)
    actorTransformCacher->SetAnimFramePlayAudioCallback(weakly(this, &AnimFrameEvent::PlayAnimFrameAudio));
  if (!hasAdded) return;
  animator->rebind();
  m_addEvent = true;
  ReplayCard();
}

void AnimFrameEvent::ReplayCard() const {
  const auto* card = dynamic_cast<CardActor*>(sceneActor.get());
  if (animFrameEventType == EnumAnimFrameEventType::Actor && card && card->viewComponent)
    card->viewComponent->m_animationComponent->SetAnimation();
}

void AnimFrameEvent::onEnable() {
  if (sceneActor && LockStepRoles::IsHeroHere(sceneActor)) ReplayCard();
}

void AnimFrameEvent::PlayAnimFrameAudio(const std::string& sound) {
  if (!sceneActor || !sceneActor->m_isInView() || BrelmWindowMgr::Instance()->GetTopBarWinCount() > 0) return;
  const bool isLoud = sceneActor->m_isMyCard || animFrameEventType == EnumAnimFrameEventType::Horse;
  std::string onGround = sound;
  AudioButtonExpand::ActorMoveVoice(onGround);
  if (onGround.find(kFootstep) != std::string::npos && sceneActor->viewComponent)
    sceneActor->viewComponent->m_fxComponent->PlayRunFx(onGround.find(kRightFootstep) != std::string::npos);
  AudioSys::Instance()->PlayEffect(onGround, transform()->position(),
                                   ConstantsData::GetValue(isLoud ? kOwnVolumeID : kOthersVolumeID));
}

void AnimFrameEvent::Dispose() {
  if (const auto animator = object()->component<Animator>(); std::exchange(m_addEvent, false) && animator) {
    for (const auto& clip : clipsOf(animator)) clip->clearEvents();
    animator->rebind();
  }
  sceneActor = nullptr;
  if (actorTransformCacher) actorTransformCacher->ClearAnimFrameEvents();
}

void AnimFrameEvent::DestroySelf() {
  if (actorTransformCacher) actorTransformCacher->ClearAnimFrameEvents();
  destroy(this);
}

}  // namespace brelm

/*
 * Starts, places and ends the pooled effects of one actor. A named request goes from HandleAddFx,
 * by way of a queue while there is no model, to CreateFx, LoadFx and
 * CreateFxInstanceCompleteHandle; PlaceFx then sets its transform, and ControlFx gives it a
 * controller that reports its end to ActorDisableEffectHandle. Effects tied to the present model
 * go through LoadForModel instead, which compares m_modelNumber to tell whether an instance comes
 * too late. OnActorUnInst raises that number and drops what the old model had, so it has to run
 * before another model or actor is served.
 */
#include "actors/presentation/effects/ActorFxComponent.h"

#include "actors/SceneActor.h"
#include "actors/components/ActorComponentEvents.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/creation/CreateActorParam.h"
#include "actors/data/MonsterData.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "actors/presentation/effects/ActorEffectController.h"
#include "actors/presentation/effects/ActorGhostEffect.h"
#include "actors/presentation/effects/ActorHitShakeEffect.h"
#include "actors/presentation/model/ActorMainModelComponent.h"
#include "battle/display/SceneActorShowCtrlSys.h"
#include "combat/damage/HitFxMgr.h"
#include "combat/damage/records/CDamageInfo.h"
#include "core/events/EventSys.h"
#include "core/settings/Constants.h"
#include "core/settings/LayerConstants.h"
#include "core/time/TimerSys.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/animation/Animator.h"
#include "engine/base/SharedLogic.h"
#include "engine/effects/ParticleSystem.h"
#include "engine/physics/PhysicsQuery.h"
#include "engine/render/shapes/ParticleRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/Transform.h"
#include "net/lockstep/LockStepNetMsgLogic.h"
#include "resources/ResourceMgr.h"
#include "resources/ResourcePathConst.h"
#include "resources/instances/InstanceObject.h"
#include "resources/instances/PrefabLoaderManager.h"
#include "schema/tables/damage.h"
#include "schema/tables/monsters.h"
#include "ui/BaseUITools.h"
#include "ui/BrelmUITools.h"
#include "view/shaders/ShaderKeywords.h"

namespace brelm {

namespace {

constexpr char kHitBone[] = "bone_RF_Spine02", kWarnRangeNode[] = "warningrange";
constexpr float kDustSeconds = 1, kMountPuffSeconds = 2;
/// The width of the disc for each metre that the monster sees.
constexpr float kWarnRangeScale = 2.5f;

bool isCatchingUp() { return LockStepNetMsgLogic::IsInStartingPhase(); }

std::string skillItem(const std::string& name) { return ResourceMgr::GetRessTypePath(RessType::RT_SkillItem, name); }

/// The disc that shows how far a sneaking monster sees: most models lack it and get one loaded.
Ptr<Transform> ownWarnRange(const BaseSceneActor& actor) {
  return actor.viewComponent ? BrelmUITools::GetTransFast(actor.viewComponent->m_mainModelTransform, kWarnRangeNode)
                             : nullptr;
}

// The timer holds the instance by a LifePtr only, so waiting does not keep it alive. The seconds
// ignore the time scale, so slow motion does not stretch them.
void giveBackAfter(const Ptr<InstanceObject>& instance, float seconds) {
  const auto giveBack = [loan = LifePtr<InstanceObject>(instance)](int) { ResourceMgr::DestroyInstance(loan.lock()); };
  TimerSys::Instance()->AddTimerEventByLeftTime(giveBack, seconds, /*ignoreTimeScale=*/true);
}

void setFxSpeed(const SceneObject& effect, float speed) {
  // An animator found in the effect sets the pace for the whole of it, and the particle systems
  // then keep their own speed. Only an effect without one has each particle system set.
  if (const auto animator = effect.componentInChildren<Animator>()) {
    animator->speed = speed;
    return;
  }
  for (const auto& particles : effect.componentsInChildren<ParticleSystem>(true)) particles->speed = speed;
}

}  // namespace

void ActorFxComponent::Load::Cancel() {
  // The load is emptied before its old id is handed on, so isPending is false again and
  // LoadForModel may begin a new one.
  PrefabLoaderManager::Instance()->CancelAsyncInstanceCallBack(std::exchange(*this, {}).id);
}

// ---- Life

void ActorFxComponent::InitData(const Ptr<CreateActorParam>& data) {
  // Without data, or for an actor that is no monster, this stays null and the box switch ends up
  // false.
  const auto monster = data ? as<MonsterData>(data->m_creatureData) : nullptr;
  OpenBoxSwitch = monster && monster->resMonsterBattleData && monster->resMonsterBattleData->BoxSwitch == 1;
  if (const auto param = as<CreateMonsterParam>(data)) m_isEnterChat = param->m_isEnterChatMonster;
}

void ActorFxComponent::UnInitialize() {
  // What was asked of an actor who never had a model is not for the next one.
  OnActorUnInst();
  // This comes after OnActorUnInst, which still reads the flag to decide whether an event handler
  // has to be removed.
  m_isEnterChat = false;
  SceneActorComponent::UnInitialize();
}

void ActorFxComponent::OnActorInst() {
  TakeModel();
  if (!m_isEnterChat) return;
  ShowChatTips(true);
  EventSys::AddHandler(EEventType::CollectEnterChatMonster, bind(this, &ActorFxComponent::OnCollectEnterChat));
}

void ActorFxComponent::OnLodChangeInst(bool) {
  // The ghosts are copies of the model that is being changed. The object itself is kept, and
  // InitGhost fills it with new copies when OnLodChangeInSight comes.
  if (m_ghostEffect) m_ghostEffect->Destory();
  TakeModel();
}

void ActorFxComponent::TakeModel() {
  // The queue is taken out of its member first, so nothing that CreateFx sets off can change the
  // list while it is walked.
  for (const Request& waiting : std::exchange(m_eventQueue, {})) CreateFx(waiting);
  AddWarningRange();
}

void ActorFxComponent::OnActorUnInst() {
  // A load begun under the old number finds itself unwanted when it arrives. With a load begun at
  // 4 and the number now 5, isWanted says no and the instance goes back, also for dust and mount
  // puffs, which have no Load to cancel.
  ++m_modelNumber;
  if (const auto shake = std::exchange(m_actorHitShakeEffect, nullptr)) shake->Stop();
  if (const auto ghosts = std::exchange(m_ghostEffect, nullptr)) ghosts->Destory();
  m_ghostEffectCount.clear();
  m_eventQueue.clear();
  if (m_isEnterChat) EventSys::RemoveHander(this);
  ShowChatTips(false);
  m_warnRangeLoad.Cancel();
  ResourceMgr::DestroyInstance(std::exchange(m_warnRange, nullptr));
  ClearViewFx();
}

// Ends the controllers without notice to this component. Each container leaves its member before
// the walk, so the members are already empty while the effects end.
void ActorFxComponent::ClearViewFx() {
  for (const auto& effect : std::exchange(m_beHitFXControllers, {})) {
    if (effect) effect->SetUnActiveParticle();
  }
  for (const auto& [keyWord, effect] : std::exchange(m_stringkeyFxControllers, {})) {
    if (effect) effect->SetUnActiveParticle();
  }
  for (const auto& [keyWord, load] : std::exchange(m_AsyncCacheID, {}))
    PrefabLoaderManager::Instance()->CancelAsyncInstanceCallBack(load.second);
  m_antiSkillLoad.Cancel();
  ResourceMgr::DestroyInstance(std::exchange(m_antiSkillFx, nullptr));
  // Were this left true, ShowAntiSkillFx(true) on the next model would see no change and return
  // without loading anything.
  m_isShowAntiFx = false;
}

// Null while there is no model, which the callers use as their test for one. The view component
// itself must exist.
const Ptr<Transform>& ActorFxComponent::ActorNode() { return m_OwnerActor->viewComponent->ActorTransform(); }

// ---- Effects by name

void ActorFxComponent::HandleAddFx(const AddFxEvent& evt) {
  if (isCatchingUp() || evt.fxName.empty()) return;
  // The request outlives the caller's event, so it is a copy. Its pointer also serves as its
  // identity: LoadFx compares it to see whether a keyword still belongs to this request.
  const auto request = std::make_shared<AddFxEvent>(evt);
  // Notes who asked. If this object serves another actor by the time the load ends, the serial
  // number differs and the effect is not tied to the new one.
  request->rid = m_OwnerActor->m_SerialID;
  // Without a bone, or on a model that lacks it, it stays here.
  request->position = m_OwnerActor->GetPosition();
  if (ActorNode()) return CreateFx(request);
  m_eventQueue.add(request);
}

void ActorFxComponent::CreateFx(const Request& evt) {
  // The path that comes back is the one to load, and an empty one means that the effect is not
  // shown at all.
  const std::string path = SceneActorShowCtrlSys::Instance()->CheckEnableAttackSkillEffect(
      m_OwnerActor, ResourcePathConst::SKILL_ITEM_PATH + evt->fxName);
  if (path.empty()) return;
  // Only a controlled load is called off by its successor. An uncontrolled one still arrives and
  // plays, though the keyword now belongs to the new request. Requests without a keyword are never
  // entered here, so they do not disturb each other.
  if (const auto* earlier = m_AsyncCacheID.get(evt->keyWord); earlier && earlier->first->isControl)
    PrefabLoaderManager::Instance()->CancelAsyncInstanceCallBack(earlier->second);
  // The entry has to exist before the load begins, since LoadFx looks it up by request. The 0
  // stands until the number of the load is known.
  if (!evt->keyWord.empty()) m_AsyncCacheID[evt->keyWord] = {evt, 0};
  LoadFx(evt, path, false);
}

void ActorFxComponent::LoadFx(const Request& evt, const std::string& path, bool isSecondTry) {
  // Gives the entry only if it still belongs to this request. When request B has taken the keyword
  // of A, a late A gets null here and leaves B's entry alone.
  const auto loadOfKeyword = [this, evt] {
    auto* load = m_AsyncCacheID.get(evt->keyWord);
    return load && load->first == evt ? load : nullptr;
  };
  const InitializeInstanceCallback arrive = [=, self = LifePtr<ActorFxComponent>(this)](
                                                const Ptr<InstanceObject>& instance, const Ptr<Object>&) {
    // The component may be gone when the instance arrives. This test must come before
    // loadOfKeyword, which uses the raw pointer to the component.
    if (!self) return ResourceMgr::DestroyInstance(instance);
    if (loadOfKeyword()) self->m_AsyncCacheID.remove(evt->keyWord);
    self->CreateFxInstanceCompleteHandle(instance, evt);
  };
  const auto fail = [=, this](const std::string&, const Ptr<Object>&) {
    // A first failure leads to one more try, with the plain item path and ".prefab" added. Only
    // when that fails too is the entry dropped and the callback told.
    if (!isSecondTry) return LoadFx(evt, concat(ResourcePathConst::SKILL_ITEM_PATH, evt->fxName, ".prefab"), true);
    if (loadOfKeyword()) m_AsyncCacheID.remove(evt->keyWord);
    if (evt->cb) evt->cb();
  };
  const uint32_t id = ResourceMgr::CreateInstanceAsync(path, arrive, nullptr, weakly(this, fail));
  // If the instance came inside the call above, its entry has already been removed, and no number
  // may be written for a finished load.
  if (auto* load = loadOfKeyword(); load && id != 0) load->second = id;
}

void ActorFxComponent::CreateFxInstanceCompleteHandle(const Ptr<InstanceObject>& instance, const Request& evt) {
  // Much can happen while a load runs: the info may be released or the view gone. The instance
  // then goes back before anything else is touched.
  if ((evt->info && evt->info->m_released) || !m_OwnerActor || !m_OwnerActor->viewComponent ||
      m_OwnerActor->GetState() < EnumActorState::EAS_HasDestory)
    return ResourceMgr::DestroyInstance(instance);
  const Ptr<SceneObject> effect = instance->m_GameObject;
  // An effect asked for in the name of an earlier user of this object still plays, but at its
  // stored position, without a bone and without being kept.
  const bool isWeakness = evt->fxType == FxType::WeaknessFX, isOurs = evt->rid == m_OwnerActor->m_SerialID;
  if (isWeakness) {
    BrelmTools::SetLayer(effect, LayerConstants::Fx(), /*setChildren=*/true);
    // Written for true and false alike, because a pooled instance may still carry the gray of its
    // last use.
    SetFxGray(effect, evt->setGray);
  }
  if (!PlaceFx(*effect->transform(), *evt, isOurs)) {
    ResourceMgr::DestroyInstance(instance);
    if (evt->cb) evt->cb();
    return;
  }
  // Comes after PlaceFx, so an instance that arrives switched off wakes in its final place.
  effect->setActive(true);
  ControlFx(instance, *evt, isOurs);
  // A speed of 0 or less leaves the effect at the speed it has.
  if (evt->speed > 0) setFxSpeed(*effect, evt->speed);
  if (const auto& monster = m_OwnerActor->GetMonsterData(); isWeakness && monster)
    EventSys::AddEvent(EEventType::MonsterWeaknessFxInstance, box(monster->m_ID));
}

/// False when its bone is switched off.
bool ActorFxComponent::PlaceFx(Transform& effect, const AddFxEvent& evt, bool isOurs) {
  const ActorDisplayComponent& display = *m_OwnerActor->viewComponent;
  // A bone is looked for only if the request is from the present actor and a model is there. In
  // every other case the effect is set in the world at the stored position plus its offset.
  const bool hasModel = isOurs && ActorNode();
  const auto bone = hasModel && !evt.parentName.empty()
                        ? display.m_mainModelComponent->GetTransFromRootNode(evt.parentName)
                        : nullptr;
  if (!bone) {
    if (hasModel && !evt.parentName.empty())
      Log::warning(concat(m_OwnerActor->GameObjectName(), " has no bone ", evt.parentName, " for ", evt.fxName));
    if (!hasModel || !evt.isFollow) effect.setParent(nullptr);
    effect.setPosition(evt.position + evt.offsetPos);
    effect.setLocalEulerAngles(evt.localEuler);
    return true;
  }
  // The caller answers this false by giving the instance back and calling the callback, so the one
  // who asked still learns that the effect is over.
  if (!bone->object()->isActive()) return false;
  // A baked model has to be told that the joint is needed before something can hang on it.
  display.m_animationComponent->UseBakedJoint(evt.parentName, true);
  effect.setParent(bone, /*keepWorldPlace=*/false);
  // The offset counts only for an effect that follows. One that does not hangs on the bone for a
  // moment, to take over its place and rotation, and is then let go into the world.
  effect.setLocalPosition(evt.isFollow ? evt.offsetPos : Vector3::zero);
  if (!evt.isFollow) effect.setParent(nullptr);
  effect.setLocalScale(bone->localScale());
  return true;
}

void ActorFxComponent::ControlFx(const Ptr<InstanceObject>& instance, const AddFxEvent& evt, bool isOurs) {
  // A controlled effect without a keyword counts as a hit effect: it gets a locked speed and joins
  // the hit list. One with a keyword joins the map. Those that are uncontrolled or from an earlier
  // actor are kept in neither, so ClearViewFx does not end them.
  const bool isKept = evt.isControl && isOurs, isHit = isKept && evt.keyWord.empty();
  // The old holder of the keyword has to end before the new effect is entered below; afterwards
  // this call would end the new one.
  if (isKept && !isHit) EndKeywordFx(evt.keyWord);
  // A pooled instance may still carry a controller from its last use, which Init then sets up
  // afresh.
  const auto effect = BrelmTools::GetOrAddComponent<ActorEffectController>(instance->m_GameObject);
  effect->Init({.owner = this,
                .instance = instance,
                .destroyTime = VInt(evt.lifeTime),
                .endCallback = evt.cb,
                .lockSpeed = isHit || evt.lockSpeed,
                .behit = isHit});
  if (isHit) m_beHitFXControllers.add(effect);
  if (isKept && !isHit) m_stringkeyFxControllers[evt.keyWord] = effect;
}

void ActorFxComponent::HandleRemoveFx(const std::string& keyWord) {
  if (isCatchingUp() || keyWord.empty()) return;
  // The keyword may be waiting for a model, loading or already playing, so the queue, the loads
  // and the running effects are all gone through.
  m_eventQueue.removeIf([&](const Request& waiting) { return waiting->keyWord == keyWord; });
  if (const auto* load = m_AsyncCacheID.get(keyWord))
    PrefabLoaderManager::Instance()->CancelAsyncInstanceCallBack(load->second);
  m_AsyncCacheID.remove(keyWord);
  EndKeywordFx(keyWord);
}

void ActorFxComponent::EndKeywordFx(const std::string& keyWord) {
  const auto effect = m_stringkeyFxControllers.valueOr(keyWord, nullptr);
  // The entry goes before the effect ends. SetUnActiveParticle does not notify the owner, so no
  // one else would remove it.
  m_stringkeyFxControllers.remove(keyWord);
  if (effect) effect->SetUnActiveParticle();
}

// Called by a controller that ends with notice. It only forgets the effect and does not end it
// again.
void ActorFxComponent::ActorDisableEffectHandle(ActorEffectController* effect) {
  m_beHitFXControllers.removeIf([&](const auto& kept) { return kept.get() == effect; });
  for (const auto& [keyWord, kept] : m_stringkeyFxControllers) {
    if (kept.get() != effect) continue;
    // The key is a reference into the entry that is being removed, so the call gets its own copy.
    // The walk cannot go on after the removal; it need not, since ControlFx enters an effect under
    // one keyword only.
    m_stringkeyFxControllers.remove(std::string(keyWord));
    return;
  }
}

void ActorFxComponent::SetFxGray(const std::string& keyWord, bool gray) {
  if (const auto effect = m_stringkeyFxControllers.valueOr(keyWord, nullptr)) SetFxGray(effect->object(), gray);
}

void ActorFxComponent::SetFxGray(const Ptr<SceneObject>& effect, bool gray) {
  if (!effect) return;
  for (const auto& renderer : effect->componentsInChildren<ParticleRenderer>(true)) {
    for (const auto& material : renderer->materials()) {
      if (material) material->setKeyword(ShaderKeywords::UseGray_On, gray);
    }
  }
}

// ---- Blows

void ActorFxComponent::HandleAddHitFx(const AddHitFxEvent& evt) {
  // A point on the monster's box comes first, and the bone is searched only if there is none. With
  // neither, no sparks are shown.
  std::optional<Vector3> place = BoxHitPoint(evt);
  if (const auto bone =
          place ? nullptr : m_OwnerActor->viewComponent->m_mainModelComponent->GetTransFromRootNode(kHitBone))
    place = bone->position();
  if (!place) return Log::warning(concat(m_OwnerActor->GameObjectName(), " has no node ", kHitBone, " for sparks"));
  // The height is dropped below, so the sparks turn towards the attacker but never tilt. With the
  // attacker at (3, 2, 4) and the place at (0, 1, 0), they look along (3, 0, 4).
  const Vector3 way = evt.m_attackerPos - *place;
  HitFxMgr::Instance()->AddHitFx(evt.m_name, *place, Rotation::look({way.x, 0, way.z}), evt.m_forceAdd);
}

/// Where the blow meets a monster that is as large as a house.
std::optional<Vector3> ActorFxComponent::BoxHitPoint(const AddHitFxEvent& evt) {
  if (!OpenBoxSwitch || !evt.m_dmgInfo || !evt.m_dmgInfo->m_resDamage) return std::nullopt;
  // The ray runs level, one unit above the attacker's position, and ends over the middle of the
  // monster. From (0, 0, 0) to a monster at (0, 0, 10) it starts at (0, 1, 0) with length 10, and
  // a box whose near side is at z = 7 is met there.
  Vector3 way = m_OwnerActor->GetPosition() - evt.m_attackerPos;
  way.y = 0;
  const PhysicsHit hit = PhysicsQuery::ray(Ray(evt.m_attackerPos + Vector3::up, way), way.length(),
                                           {.layers = static_cast<uint32_t>(LayerConstants::EnemyLayerMask())});
  if (!hit.collider) return std::nullopt;
  // Only x and z come from the hit. The height is that of the damage table, measured from the
  // attacker's position and not from the ray.
  return Vector3(
      hit.point.x,
      evt.m_attackerPos.y + static_cast<float>(evt.m_dmgInfo->m_resDamage->BoxEffectHeight) * Constants::VALUE_RATIO,
      hit.point.z);
}

void ActorFxComponent::OnActorHitShake(const Vector3& direction) {
  if (isCatchingUp()) return;
  // Made at the first blow and then used for all later ones, until the model goes.
  if (!m_actorHitShakeEffect) m_actorHitShakeEffect = make<ActorHitShakeEffect>();
  m_actorHitShakeEffect->Init(m_OwnerActor->viewComponent->m_mainModelComponent.get(), direction);
}

void ActorFxComponent::OnActorFadeEvent(bool isFadeIn, float fadeTime) {
  if (!isCatchingUp()) SceneActorShowCtrlSys::Instance()->StartActorFade(GetOwner(), isFadeIn, fadeTime);
}

void ActorFxComponent::OnWeaponFadeEvent(bool isFadeIn, float fadeTime) {
  SceneActorShowCtrlSys::Instance()->StartActorWeaponFade(GetOwner(), isFadeIn, fadeTime);
}

void ActorFxComponent::StopActorWeaponFadeEvent() {
  SceneActorShowCtrlSys::Instance()->StopActorWeaponFade(GetOwner());
}

// ---- Effects that belong to the present model

/// `arrive` gets the instance only while that model is there.
void ActorFxComponent::LoadForModel(const std::string& path, const Arrival& arrive, Load* load) {
  // The model is tested first, so that isPending is never set without a load to clear it. With a
  // Load, a second call during the first does nothing; without one, every call loads an instance
  // of its own.
  if (!ActorNode() || (load && std::exchange(load->isPending, true))) return;
  // Besides answering, this clears the Load, so each outcome of a request has to call it once. The
  // pointer to the Load leads into the component and may be used only after self has been tested.
  const auto isWanted = [load, self = LifePtr<ActorFxComponent>(this), model = m_modelNumber] {
    // With another model number the Load is left as it is, because it may by now belong to a newer
    // request.
    if (!self || self->m_modelNumber != model) return false;
    if (load) *load = {};
    return self->ActorNode() != nullptr;
  };
  const InitializeInstanceCallback done = [=](const Ptr<InstanceObject>& instance, const Ptr<Object>&) {
    isWanted() ? arrive(instance) : ResourceMgr::DestroyInstance(instance);
  };
  // A failure has nothing to show, but isWanted must still run: it clears isPending, without which
  // no later call could try again.
  const uint32_t id = ResourceMgr::CreateInstanceAsync(path, done, nullptr,
                                                       [=](const std::string&, const Ptr<Object>&) { isWanted(); });
  // If the instance arrived inside the request, the Load is already cleared and must not receive
  // the id of something finished.
  if (load && load->isPending) load->id = id;
}

void ActorFxComponent::AddWarningRange() {
  const auto& monster = m_OwnerActor->GetMonsterData();
  if (!monster || !GetOwner()->attributeComponent) return;
  // Only a sneaking monster of team 0 shows its disc. For other monsters one that is already there
  // is hidden.
  if (!monster->m_slinkMonster || monster->m_team != 0) return ShowWarnRange(false);
  // A vision of 4 gives a disc 4 * 2.5 = 10 wide.
  const float width = monster->m_visionField.scalar() * kWarnRangeScale;
  // The model's own disc is looked for only while none has been loaded, since a loaded one is
  // given the same name.
  if (const Ptr<Transform> own = m_warnRange ? nullptr : ownWarnRange(*m_OwnerActor)) {
    own->setLocalScale({width, 1, width});
    return ShowWarnRange(true);
  }
  // Serves a disc that has just arrived as well as one kept from before a change of detail, which
  // has to be hung on the view again.
  const auto attach = [this, width](const Ptr<InstanceObject>& instance) {
    m_warnRange = instance;
    const Ptr<Transform> disc = instance->m_GameObject->transform();
    disc->setParent(nullptr);
    disc->setLocalScale({width, 1, width});
    m_OwnerActor->viewComponent->SetParent(disc, "", /*isHorse=*/false);
    disc->setLocalPosition({0, Constants::Shared().m_warningCircleHeight, 0});
    disc->object()->setName(kWarnRangeNode);
  };
  // The pointer is copied because attach assigns to m_warnRange, the very member that its
  // parameter would otherwise refer to.
  m_warnRange ? attach(Ptr<InstanceObject>(m_warnRange))
              : LoadForModel(skillItem("fx_warningRange_01"), attach, &m_warnRangeLoad);
}

void ActorFxComponent::ShowWarnRange(bool show) {
  if (m_warnRange) return BrelmTools::SetActive(m_warnRange->m_GameObject, show);
  if (const Ptr<Transform> disc = ownWarnRange(*m_OwnerActor)) BrelmTools::SetActive(disc->object(), show);
}

void ActorFxComponent::OnCollectEnterChat(const Ptr<Object>& show, const Ptr<Object>&) {
  ShowChatTips(toInt64(show) != 0);
}

// Hiding calls off a running load and gives the arrow back. Showing it twice loads nothing new and
// only sets the arrow in place again.
void ActorFxComponent::ShowChatTips(bool show) {
  if (!show) {
    m_chatFxLoad.Cancel();
    return ResourceMgr::DestroyInstance(std::exchange(m_chatTipsInstance, nullptr));
  }
  if (m_chatTipsInstance) return PlaceChatTips();
  const auto keep = [this](const Ptr<InstanceObject>& instance) {
    m_chatTipsInstance = instance;
    PlaceChatTips();
  };
  LoadForModel(ResourceMgr::GetRessTypePath(RessType::RT_MapElement, "fx_Icon_arrow_02"), keep, &m_chatFxLoad);
}

void ActorFxComponent::PlaceChatTips() {
  if (const auto& arrow = m_chatTipsInstance->m_GameObject)
    BaseUITools::SetPosition(arrow->transform(), GetOwner(), -1, -1, HeadIconType::Tip3D);
}

void ActorFxComponent::ShowAntiSkillFx(bool show) {
  // The catch-up test stands first, so the remembered state does not change then. After that the
  // exchange stores the wish and stops a repeated one. An instance once loaded is only switched on
  // and off, while hiding during the load cancels it.
  if (isCatchingUp() || std::exchange(m_isShowAntiFx, show) == show) return;
  if (m_antiSkillFx) return BrelmTools::SetActive(m_antiSkillFx->m_GameObject, show);
  if (!show) return m_antiSkillLoad.Cancel();
  const auto wear = [this](const Ptr<InstanceObject>& instance) {
    m_antiSkillFx = instance;
    m_OwnerActor->viewComponent->SetParent(instance->m_GameObject->transform(), "", /*isHorse=*/true);
  };
  LoadForModel(skillItem("fx_fangfanshouji"), wear, &m_antiSkillLoad);
}

void ActorFxComponent::PlayRunFx(int leftOrRight) {
  // No Load is passed, so every step gets its own puff, even while an earlier one is loading. The
  // foot is searched on arrival, and without it the instance goes straight back.
  LoadForModel(skillItem("fx_run_smoke"), [this, leftOrRight](const Ptr<InstanceObject>& instance) {
    const auto foot = BrelmUITools::GetTrans(ActorNode(), leftOrRight == 1 ? "bone_RF_R_Foot" : "bone_RF_L_Foot");
    if (!foot) return ResourceMgr::DestroyInstance(instance);
    BrelmTools::SetParent(instance->m_GameObject->transform(), foot);
    giveBackAfter(instance, kDustSeconds);
  });
}

void ActorFxComponent::PlayRideMountFx() {
  LoadForModel(skillItem("fx_shangxiazuoqi"), [this](const Ptr<InstanceObject>& instance) {
    // The puff is only set down where the actor stands at arrival. It gets no parent here, so it
    // stays behind when the actor moves on.
    instance->m_GameObject->transform()->setPosition(ActorNode()->position());
    giveBackAfter(instance, kMountPuffSeconds);
  });
}

// ---- The trail

void ActorFxComponent::InitGhost() {
  const SharedLogic::ForTheView onlySeen;
  // For other actors m_ghostEffect stays null, and every call about the trail then does nothing.
  if (!m_OwnerActor->m_isMyCard) return;
  if (!m_ghostEffect) m_ghostEffect = make<ActorGhostEffect>();
  m_ghostEffect->Init(GetOwner());
}

bool ActorFxComponent::ShowGhost(bool enable, int ghostType, float duration, float flowSpeed) {
  if (!m_ghostEffect) return false;
  int& wanting = m_ghostEffectCount[ghostType];
  // Two callers who enable bring this to 2, and the trail ends only when both have left. The floor
  // of 0 matters: after a surplus disable the count would be -1, the next enable would raise it to
  // 0, and the trail would end as soon as it began.
  wanting = std::max(wanting + (enable ? 1 : -1), 0);
  const auto type = static_cast<GhostType>(ghostType);
  if (enable) m_ghostEffect->Enable(type, duration, flowSpeed);
  if (wanting == 0) m_ghostEffect->End(type);
  return enable;
}

void ActorFxComponent::UpdateGhostWeaponRimLight(float time) {
  if (m_ghostEffect) m_ghostEffect->WeaponRimLight(true, time);
}

void ActorFxComponent::HideGhostByLayer(bool hide) {
  if (m_ghostEffect) m_ghostEffect->HideByLayer(hide);
}

void ActorFxComponent::InitHorseGhost(const Ptr<Transform>& mount, int mountID) {
  if (m_ghostEffect) m_ghostEffect->InitHorseGhost(mount, mountID);
}

}  // namespace brelm

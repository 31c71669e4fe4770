#include "view/effects/skills/CFXHandle.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/components/collision/ActorColliderHelper.h"
#include "actors/data/MonsterData.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/effects/ActorEffectController.h"
#include "ai/ActorBehaviorComponent.h"
#include "combat/damage/specials/ActorDriveComponent.h"
#include "combat/skills/CSkill.h"
#include "combat/skills/combos/ComboConditionChecker.h"
#include "combat/skills/entries/CFx.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "combat/summons/SummonCollider.h"
#include "combat/summons/SummonItem.h"
#include "combat/summons/SummonItemManager.h"
#include "core/events/EventSys.h"
#include "core/settings/ConstantsData.h"
#include "core/settings/LayerConstants.h"
#include "core/time/LockStep.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/base/Random.h"
#include "engine/base/SharedLogic.h"
#include "engine/effects/ParticleSystem.h"
#include "engine/render/Camera.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "lua/CacheLuaVariable.h"
#include "net/lockstep/LockStepNetMsgLogic.h"
#include "resources/ResourceMgr.h"
#include "resources/ResourcePathConst.h"
#include "resources/instances/InstanceObject.h"
#include "resources/instances/PrefabLoaderManager.h"
#include "view/camera/follow/FollowCamera.h"
#include "view/quality/QualitySys.h"

namespace brelm {
namespace {

using FxPosType = CFXHandle::FxPosType;

/// How far ahead of the actor an effect comes down that finds no target.
constexpr int kFxAheadConstant = 901175;
constexpr float kFxScatterRadius = 3;

struct LiveFxCount {
  int count = 0;
};

FxPosType positionOf(const CFx& fx) { return static_cast<FxPosType>(fx.m_position); }
std::string pathOf(const CFx& fx) { return ResourcePathConst::SKILL_ITEM_PATH + fx.m_fxName; }

/// Whether the player is to see this effect of that actor.
bool isWanted(const SceneActor& actor, const CFx& fx) {
  const SharedLogic::ForTheView onlySeen;
  if (positionOf(fx) == FxPosType::FPT_UI && !actor.m_isHero()) return false;
  if (CacheLuaVariable::GetMapTypeState(MapKind::ARENA) && !actor.m_isMyCard) return false;
  return fx.m_ignoreHideCtrl || actor.m_isHero() || CFXHandle::IsFlyBullet(fx) ||
         GameActorMgr::Instance()->CheckIsEnemy(&actor) || (actor.driveComponent && actor.driveComponent->m_isDriving);
}

// ---- Summons

std::optional<SummonAIType> summonKindOf(const CFx& fx) {
  switch (positionOf(fx)) {
    case FxPosType::FPT_Free:
      if (int kind = 0; parseNumber(fx.m_boneName, kind)) return static_cast<SummonAIType>(kind);
      return std::nullopt;
    case FxPosType::FPT_SelfFX:
      return SummonAIType::SuicideBomber;
    case FxPosType::FPT_RandomFXPos:
      return SummonAIType::RandomPosFX;
    case FxPosType::FPT_StoneThrowerFX:
      return SummonAIType::StoneThrowerFX;
    default:
      return std::nullopt;
  }
}

Ptr<SummonItem> summon(SceneActor& actor, const CFx& fx) {
  const std::optional<SummonAIType> kind = summonKindOf(fx);
  if (!kind) return nullptr;
  SummonConfig config;
  config.m_actor = &actor;
  config.m_skillNumber = fx.m_skillNumber;
  config.m_skillLevel = fx.m_skillLevel;
  config.m_skillID = fx.m_skillID;
  config.m_effectIndex = fx.m_fxIndex;
  config.m_lefeTime = fx.m_time.y - fx.m_time.x;
  config.m_lifeEndAfterActorDie = fx.m_isErase;
  if (positionOf(fx) != FxPosType::FPT_Free) config.m_fxIndex = fx.m_fxIndex;
  if (positionOf(fx) == FxPosType::FPT_StoneThrowerFX) {
    config.m_poisition = fx.m_position;
    config.m_boneName = fx.m_boneName;
  }
  return SummonItemManager::Instance()->AddSummonControll(*kind, config);
}

void giveSummonersShape(SummonItem& item, const SceneActor& actor) {
  const Ptr<MonsterData>& monster = actor.GetMonsterData();
  const auto* shape = monster ? ActorColliderHelper::Instance()->GetMonsterColliderInfo(monster->m_ID) : nullptr;
  if (!shape) return;
  const auto collider = make<SummonCollider>();
  collider->Init(item);
  collider->InitColliderByColliderExportInfo(shape);
}

/// The object that a client shows may be a variant for its quality, stretched by a bone, or not there at all.
void giveTemplatesShape(SummonItem& item, const CFx& fx) {
  const std::string path = pathOf(fx) + ResourcePathConst::FILE_SUFFIX_PREFAB;
  const auto collider = make<SummonCollider>();
  collider->Init(item);
  collider->AddShapesOf(PrefabLoaderManager::Instance()->LoadPrefab(path));
}

// ---- Placing

void putAtTarget(const SceneActor& actor, const Ptr<Transform>& node, bool isScattered) {
  const SceneActor* target = actor.behaviorComponent ? actor.behaviorComponent->GetCurTarget() : nullptr;
  if (!target) return actor.viewComponent->SetFoward(node, ConstantsData::GetValue(kFxAheadConstant));
  Vector3 place = target->GetViewPosition();
  if (isScattered) {
    const float distance = kFxScatterRadius * std::sqrt(Random::value());
    place += Rotation::euler(0, Random::range(0.f, 360.f), 0) * Vector3::forward * distance;
  }
  node->setParent(nullptr);
  node->setPosition(place);
}

void putIntoParentsPlace(Transform& node) {
  node.setLocalPosition(Vector3::zero);
  node.setLocalRotation(Rotation::identity);
}

void place(ActorFightLogicComponent& fightLogic, const CFx& fx, const Ptr<Transform>& node) {
  using enum FxPosType;
  const SceneActor& actor = *fightLogic.GetOwner();
  ActorDisplayComponent& view = *actor.viewComponent;
  const Ptr<CSkill> skill = fightLogic.CurSkill();
  const bool isHorse = skill && ComboConditionChecker::IsHorseSkill(skill->m_id);
  if (!CFXHandle::IsFlyBullet(fx)) {
    node->setParent(nullptr);
    view.SetParent(node, "", /*isHorse=*/false);
    BrelmTools::SetLayer(node->object(), fightLogic.skillEffectLayer(), /*setChildren=*/true);
  }
  switch (positionOf(fx)) {
    case FPT_None:
    case FPT_Self:
    case FPT_PreFxPos:
    case FPT_TrackTarget:
      node->setParent(nullptr);
      if (fx.m_origin != Vector3::zero) node->setPosition(fx.m_origin);
      return;
    case FPT_Follow:
      return view.SetParent(node, "", isHorse);
    case FPT_Bone:
      return view.SetParent(node, fx.m_boneName, isHorse);
    case FPT_StoneThrowerFX:
      return view.SetParent(node, fx.m_boneName, /*isHorse=*/false);
    case FPT_SkillLockTarget:
    case FPT_SkillRandomLockTarget:
      return putAtTarget(actor, node, positionOf(fx) == FPT_SkillRandomLockTarget);
    case FPT_Camera:
      if (const Ptr<Camera>& camera = FollowCamera::Shared().m_Camera) node->setParent(camera->transform());
      return putIntoParentsPlace(*node);
    case FPT_UI:
      EventSys::AddEventNow(EEventType::UI_Msg_SetFXParent, node);
      BrelmTools::SetLayer(node->object(), LayerConstants::BrelmUI(), /*setChildren=*/true);
      return putIntoParentsPlace(*node);
    default:
      return;
  }
}

void showParts(const SceneObject& effect, bool isInView) {
  for (const auto& mesh : effect.componentsInChildren<MeshRenderer>()) mesh->setEnabled(isInView);
  if (isInView) return;
  for (const auto& particles : effect.componentsInChildren<ParticleSystem>()) particles->stop();
}

void cancelLoad(CFx& fx) {
  if (const uint32_t load = std::exchange(fx.m_fxLoadID, 0))
    PrefabLoaderManager::Instance()->CancelAsyncInstanceCallBack(load);
}

}  // namespace

/// What a load is for.
struct CFXHandle::FxParam {
  LifePtr<ActorFightLogicComponent> componenet;
  Ptr<CFx> effecInfo;
  LifePtr<SummonItem> item;
};

bool CFXHandle::IsFlyBullet(const CFx& fx) {
  return positionOf(fx) >= FxPosType::FPT_Free && positionOf(fx) <= FxPosType::FPT_StoneThrowerFX;
}

bool CFXHandle::HasSameNameSkillFx(const List<Ptr<CFx>>& effects, std::string_view name) {
  return std::ranges::any_of(effects, [name](const Ptr<CFx>& fx) { return fx->m_fxName == name; });
}

int CFXHandle::m_fxCount() { return processState<LiveFxCount>().count; }
void CFXHandle::IncreaseFxCount() { ++processState<LiveFxCount>().count; }
void CFXHandle::DecreaseFxCount() { processState<LiveFxCount>().count = std::max(m_fxCount() - 1, 0); }

void CFXHandle::InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) {
  for (Ptr<CFx>& prototype : skill.m_cfx) {
    CFx& fx = TakeIdle(prototype);
    fx.Reset();
    fx.m_skillLevel = skill.m_level;
    if (fx.m_hitFx) fx.m_hitFx->m_skillSeq = skillSeq;
    Queue(fx, EffectType::CFXEffect, skillSeq, fightLogic);
  }
}

void CFXHandle::Execute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) {
  auto& fx = static_cast<CFx&>(info);
  SceneActor& actor = *fightLogic.GetOwner();
  fx.m_IsUpdate = true;
  const bool isShown = isWanted(actor, fx);
  if (!isShown && !LockStep::IsOn()) return;

  const Ptr<SummonItem> item = summon(actor, fx);
  if (positionOf(fx) == FxPosType::FPT_SelfFX) {
    if (item) giveSummonersShape(*item, actor);
    return;
  }
  if (item && LockStep::IsOn()) giveTemplatesShape(*item, fx);
  if (isShown && !(item && LockStepNetMsgLogic::IsInStartingPhase())) Load({&fightLogic, &fx, item});
}

void CFXHandle::Load(const FxParam& param) {
  const SharedLogic::ForTheView chance;
  CFx& fx = *param.effecInfo;
  SceneActor* actor = param.componenet->GetOwner();
  const InitializeInstanceCallback arrive = [param](const Ptr<InstanceObject>& instance, const Ptr<Object>&) {
    OnLoaded(param, instance);
  };
  cancelLoad(fx);
  if (LockStep::IsOn() && IsFlyBullet(fx))
    return ResourceMgr::CreateInstanceSyncInQualtiySet(actor, QualityType::ParticleQuality, pathOf(fx), arrive);
  fx.m_fxLoadID = ResourceMgr::CreateInstanceAsyncInQualtiySet(actor, QualityType::ParticleQuality, pathOf(fx), arrive);
}

void CFXHandle::OnLoaded(const FxParam& param, const Ptr<InstanceObject>& instance) {
  CFx& fx = *param.effecInfo;
  fx.m_fxLoadID = 0;
  if (!instance || !instance->m_GameObject) return;
  const SceneActor* actor = param.componenet ? param.componenet->GetOwner() : nullptr;
  const bool hasLostSummon = param.item.identity() && !param.item;
  if (!actor || !actor->viewComponent || hasLostSummon || fx.m_curPhase != BaseEffectInfo::Phase::Using)
    return ResourceMgr::DestroyInstance(instance);

  const Ptr<SceneObject> effect = instance->m_GameObject;
  if (param.item) param.item->SetInstanceObject(instance);
  fx.m_fxTrans = effect->transform();
  place(*param.componenet, fx, fx.m_fxTrans);
  effect->setActive(true);
  // Nobody else would end the object of a summon that did not come about.
  if (!param.item) InitAttackItemCrtl(instance, *param.componenet, fx);
  if (param.item && !LockStep::IsOn()) make<SummonCollider>()->Init(*param.item);
  if (IsFlyBullet(fx)) effect->setLayer(LayerConstants::Pet());
  showParts(*effect, actor->m_isInView());
}

void CFXHandle::InitAttackItemCrtl(const Ptr<InstanceObject>& instance, ActorFightLogicComponent& fightLogic, CFx& fx) {
  const auto controller = BrelmTools::GetOrAddComponent<ActorEffectController>(instance->m_GameObject);
  controller->Init({.owner = &fightLogic,
                    .instance = instance,
                    .destroyTime = fx.m_time.y - fx.m_time.x,
                    .clearMode = fx.m_isDisappear,
                    .skillSeq = fx.m_skillSeq,
                    .displayIndex = fx.m_fxIndex,
                    .lockSpeed = fx.m_isLookSpeed,
                    .eraseAfterDie = fx.m_isErase,
                    .ignoreDelayTime = fx.m_ignoreDelayTime});
  fightLogic.AddFxComponent(controller);
  // The object may end before the window does, and then serves somebody else.
  controller->DisbaleCallBack += [entry = Ptr<CFx>(&fx)](ActorEffectController* ended) {
    if (entry->m_fxTrans == ended->transform()) entry->m_fxTrans = nullptr;
  };
}

void CFXHandle::Update(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) {
  const auto& fx = static_cast<const CFx&>(info);
  if (positionOf(fx) == FxPosType::FPT_Self && fx.m_fxTrans)
    fx.m_fxTrans->setPosition(fightLogic.GetOwner()->GetViewPosition());
}

void CFXHandle::EndExecute(ActorFightLogicComponent&, BaseEffectInfo& info, bool) {
  auto& fx = static_cast<CFx&>(info);
  fx.m_fxTrans = nullptr;
  cancelLoad(fx);
}

}  // namespace brelm

#include "actors/presentation/ActorDisplayComponent.h"

#include "actors/GameActorMgr.h"
#include "actors/LockStepRoles.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorComponentEvents.h"
#include "actors/components/collision/ActorColliderComponent.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/creation/CreateActorParam.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/CardActor.h"
#include "actors/kinds/NPCActor.h"
#include "actors/presentation/ActorBubbleComponent.h"
#include "actors/presentation/ActorClickComponent.h"
#include "actors/presentation/ActorMountComponent.h"
#include "actors/presentation/ActorTaskGuideComponet.h"
#include "actors/presentation/ActorWeaponControllerComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "actors/presentation/effects/ActorFxComponent.h"
#include "actors/presentation/model/ActorMainModelComponent.h"
#include "actors/presentation/model/ActorShaderControllerComponent.h"
#include "actors/presentation/model/ActorTransformCacher.h"
#include "combat/damage/specials/ActorDriveComponent.h"
#include "combat/damage/specials/ActorSpecialAttrComponent.h"
#include "core/events/EventSys.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/animation/Animator.h"
#include "engine/physics/CharacterController.h"
#include "engine/scene/Clock.h"
#include "engine/scene/Transform.h"
#include "lua/CacheLuaVariable.h"
#include "lua/interface/WrapSys.h"
#include "net/lockstep/LockStepNetMsgLogic.h"
#include "schema/tables/models.h"
#include "schema/tables/monsters.h"
#include "schema/tables/npcs.h"
#include "ui/BrelmUITools.h"
#include "ui/events/WindowEventLister.h"
#include "view/lighting/CWeatherSys.h"
#include "view/lighting/SceneShaderController.h"
#include "view/lighting/props/LookRotateScript.h"
#include "view/materials/ShaderControllerDLL.h"
#include "view/shadows/FollowPlayerOffset.h"

namespace brelm {

namespace {

/// The children that get a new model before the display looks at it: the main model and the animation.
constexpr int PreInstIndex = 2, kAllChildren = INT32_MAX;
/// The other kind of monster, beside items, that carries no weapon.
constexpr auto kUnarmedMonsterType = static_cast<MonsterTypeEnum>(23);
constexpr float kMostHeadPitch = 15;
constexpr char kSeat[] = "P_mount01";

bool isMainCityMap() { return CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY); }

const char* textOfFlag(bool flag) { return flag ? "True" : "False"; }

void putInPlaceOf(Transform& node, const Ptr<Transform>& parent) {
  node.setParent(parent);
  node.setLocalPosition(Vector3::zero);
  node.setLocalRotation(Rotation::identity);
}

}  // namespace

// ---- Children

ActorDisplayComponent::ActorDisplayComponent()
    : m_mainModelComponent(AddInherentComponent<ActorMainModelComponent>()),
      m_animationComponent(AddInherentComponent<ActorAnimationComponent>()),
      m_shaderComponent(AddInherentComponent<ActorShaderControllerComponent>()),
      m_fxComponent(AddInherentComponent<ActorFxComponent>()) {}

template <class Child>
Ptr<Child> ActorDisplayComponent::AddChild() {
  const Ptr<Child> child = BaseSceneActor::GetActorComponentFromPool<Child>();
  AddActorComponent(child);
  return child;
}

template <class Interface, class Call>
void ActorDisplayComponent::TellChildren(int first, int end, Call call) {
  for (int i = first; i < std::min(end, m_childrenComponentList.count()); ++i) {
    if (auto* child = dynamic_cast<Interface*>(m_childrenComponentList[i].get())) std::invoke(call, *child);
  }
}

void ActorDisplayComponent::AddDynamicComponent(const Ptr<CreateActorParam>& data) {
  SceneActor* actor = GetOwner();
  if (!actor) return;
  switch (actor->GetSceneActorType()) {
    case ActorType::NPC:
      return AddNpcChildren(data);
    case ActorType::Player:
      return AddCardChildren();
    case ActorType::Effect:
      actor->weaponControllerComponent = m_weaponComponent = AddChild<ActorWeaponControllerComponent>();
      AddChild<ActorSpecialAttrComponent>();
      return;
    case ActorType::Drop:
      AddChild<ActorSpecialAttrComponent>();
      [[fallthrough]];
    case ActorType::Collection:
      actor->actorColliderComponent = AddChild<ActorColliderComponent>();
      return;
    default:
      return;
  }
}

void ActorDisplayComponent::AddNpcChildren(const Ptr<CreateActorParam>& data) {
  SceneActor& actor = *GetOwner();
  const auto param = as<CreateMonsterParam>(data);
  if (!param) Log::error("ActorDisplayComponent.AddDynamicComponent : params data1 is null.");
  if (const auto monster = param ? as<MonsterData>(param->m_creatureData) : nullptr) {
    if (monster->m_type != MonsterTypeEnum::Item && monster->m_type != kUnarmedMonsterType) {
      const auto& model = monster->resMonsterModelResourcesData;
      if (!model && monster->m_resMonster)
        Log::error(concat("=========>>>>>>>     ResMonsterModelResources == null  monster.monsterModelResourcesID = ",
                          monster->m_resMonster->monsterModelResourcesID, "     monsterId = ", monster->m_ID));
      if (!model) return;
      if (model->isMergedModel != 1)
        actor.weaponControllerComponent = m_weaponComponent = AddChild<ActorWeaponControllerComponent>();
    }
    if (monster->m_canDrive) actor.driveComponent = AddChild<ActorDriveComponent>();
  }
  if (param && param->m_npc && param->m_npc->clickState > 0) actor.clickComponent = AddChild<ActorClickComponent>();
  actor.bubbleComponent = AddChild<ActorBubbleComponent>();
  actor.actorColliderComponent = AddChild<ActorColliderComponent>();
  if (!isMainCityMap()) AddChild<ActorSpecialAttrComponent>();
}

void ActorDisplayComponent::AddCardChildren() {
  SceneActor& actor = *GetOwner();
  actor.weaponControllerComponent = m_weaponComponent = AddChild<ActorWeaponControllerComponent>();
  actor.mountComponent = m_mountComponent = AddChild<ActorMountComponent>();
  if (isMainCityMap() && !actor.m_isMyCard) actor.clickComponent = AddChild<ActorClickComponent>();
  if (!isMainCityMap() && actor.m_isMyCard) actor.taskGuideComponent = AddChild<ActorTaskGuideComponet>();
  actor.bubbleComponent = AddChild<ActorBubbleComponent>();
  actor.actorColliderComponent = AddChild<ActorColliderComponent>();
}

// ---- Life

void ActorDisplayComponent::Initialize() {
  m_rotationComp = m_OwnerActor->moveComponent->RotationComponent;
  m_positionComp = m_OwnerActor->moveComponent->PositionComponent;
  m_actorPosition = m_localEulerAngles = {};
  SceneActorCompositeComponent::Initialize();
}

void ActorDisplayComponent::UnInitialize() {
  EventSys::RemoveHander(this);
  m_isShow = m_forceHide = false;
  SceneActorCompositeComponent::UnInitialize();
  m_weaponComponent = nullptr;
  m_mountComponent = nullptr;
  m_rotationComp = nullptr;
  m_positionComp = nullptr;
  m_parent = nullptr;
}

void ActorDisplayComponent::Update(float deltaTime) {
  if (LockStepNetMsgLogic::IsInStartingPhase()) return;
  SyncTransformPositionAndRotation();
  UpdateHeadRotation(deltaTime);
  SceneActorCompositeComponent::Update(deltaTime);
  // The end of an animation may have been the actor's.
  if (!m_ActorTransform) return;
  if (_isOnMount) KeepRidingPose();
  if (const auto& scene = SceneShaderController::Instance(); scene && m_OwnerActor->m_isHero())
    scene->SetPlayerWorldPos(m_ActorTransform->position());
}

void ActorDisplayComponent::OnActorInSight() {
  SceneActorCompositeComponent::OnActorInSight();
  RevertDefaultLayer();
}

void ActorDisplayComponent::OnActorOutSight() {
  if (const auto& monster = m_OwnerActor->GetMonsterData();
      monster && monster->m_type != MonsterTypeEnum::InvincibleTrap)
    SetLayer(GetHideLayer());
  SceneActorCompositeComponent::OnActorOutSight();
}

// ---- The model comes, changes and goes

void ActorDisplayComponent::OnActorInst() {
  TellChildren<IActorInstComponent>(0, PreInstIndex, &IActorInstComponent::OnActorInst);
  m_ActorTransform = m_mainModelTransform = m_mainModelComponent->m_mainModelTrans;
  if (m_parent) m_ActorTransform->setParent(m_parent);
  InitLookRotateHandle();
  SyncPosition();
  SyncRotation();
  TellChildren<IActorInstComponent>(PreInstIndex, kAllChildren, &IActorInstComponent::OnActorInst);
  RefreshAfterInst();
}

void ActorDisplayComponent::OnActorAfterInst() {
  ApplyDefaultLayer();
  TellChildren<IActorInstComponent>(0, kAllChildren, &IActorInstComponent::OnActorAfterInst);
  if (!std::exchange(m_isRegisterEvents, true) && isMainCityMap()) {
    EventSys::AddHandler(EEventType::ChangeShadow, bind(this, &ActorDisplayComponent::OnChangeShadow));
    EventSys::AddHandler(EEventType::SetProjectorShadow, bind(this, &ActorDisplayComponent::OnProjectorShadow));
    EventSys::AddHandler(EEventType::Weather_Rain, bind(this, &ActorDisplayComponent::OnRain));
  }
  AppearHandle(!GetOwner()->IsShield());
}

void ActorDisplayComponent::OnActorUnInst() {
  if (LockStepRoles::IsHeroHere(m_OwnerActor)) FollowPlayerOffset::Shared().target = nullptr;
  if (GetOwner()->IsShield()) ShowRender(true);
  if (_isOnMount) RideMount(false, false);
  if (m_forceHide) SetActive(true);
  TellChildren<IActorInstComponent>(0, kAllChildren, &IActorInstComponent::OnActorUnInst);
  m_parent = m_lookRotateTrans = m_mainModelTransform = m_mountTransform = m_ActorTransform = nullptr;
  m_lastChangeLayerSerialID = 0;
  m_headPitch = {};
  m_isDriving = false;
}

void ActorDisplayComponent::OnBeforeLodChange(bool isNormal) {
  TellChildren<IActorLodChangeComponent>(0, kAllChildren, [=](auto& child) { child.OnBeforeLodChange(isNormal); });
}

void ActorDisplayComponent::OnLodChangeInst(bool isNormal) {
  const auto tell = [=](auto& child) { child.OnLodChangeInst(isNormal); };
  TellChildren<IActorLodChangeComponent>(0, PreInstIndex, tell);
  m_mainModelTransform = m_mainModelComponent->m_mainModelTrans;
  if (!_isOnMount) m_ActorTransform = m_mainModelTransform;
  InitLookRotateHandle();
  TellChildren<IActorLodChangeComponent>(PreInstIndex, kAllChildren, tell);
  RefreshAfterInst();
}

void ActorDisplayComponent::OnLodChangeInSight(bool isNormal) {
  TellChildren<IActorLodChangeComponent>(0, kAllChildren, [=](auto& child) { child.OnLodChangeInSight(isNormal); });
  ApplyDefaultLayer();
  HideActor(true);
}

void ActorDisplayComponent::RefreshAfterInst() {
  RefreshWeapon();
  ReloadShadow();
  if (m_OwnerActor->m_isHero()) FollowPlayerOffset::Shared().target = m_OwnerActor->gameObject();
}

void ActorDisplayComponent::RefreshWeapon() {
  if (m_weaponComponent) m_animationComponent->SetCurrentWeapon(m_weaponComponent->GetCurrentWeaponGameInstance());
}

void ActorDisplayComponent::ChangeWeapon() {
  if (m_weaponComponent) m_weaponComponent->ChangeWeapon();
  RefreshWeapon();
  // The new one is where the body is.
  HideActorByLayer(m_isShow);
}

/// NPCs who stay out in the rain of the present weather open their umbrellas.
void ActorDisplayComponent::OnRain(const Ptr<Object>& weather, const Ptr<Object>&) {
  const auto* npc = dynamic_cast<NPCActor*>(m_OwnerActor);
  const int kind = CWeatherSys::Instance()->m_lastType;
  if (!npc || !npc->resNpc || kind < 1 || kind > npc->resNpc->openTime.count()) return;
  const auto& isOut = npc->resNpc->openTime[kind - 1]->weather;
  if (isOut.count() >= 2 && isOut[1] == 1 && m_animationComponent->CheckHasAnimation("chengsan_start"))
    m_animationComponent->PlayRainAnimation(toInt64(weather) == 0);
}

// ---- Place

Ptr<CharacterController> ActorDisplayComponent::characterController() const {
  return _isOnMount && m_mountComponent ? m_mountComponent->m_MountCharacterController
                                        : m_mainModelComponent->m_mainCharacterController;
}

Ptr<Transform> ActorDisplayComponent::parent() {
  if (m_ActorTransform) m_parent = m_ActorTransform->parent();
  return m_parent;
}

void ActorDisplayComponent::SetParent(const Ptr<Transform>& parent) {
  m_parent = parent;
  if (m_ActorTransform) m_ActorTransform->setParent(parent);
}

void ActorDisplayComponent::SetActorParent(const Ptr<Transform>& parentNode, bool keepWorldPos) {
  if (m_mainModelTransform)
    keepWorldPos ? m_mainModelTransform->setParent(parentNode) : putInPlaceOf(*m_mainModelTransform, parentNode);
}

void ActorDisplayComponent::SetLocalPosition(const Vector3& position) {
  BrelmTools::SetLocalPosition(m_mainModelTransform, position);
}

Vector3 ActorDisplayComponent::ActorPosition() {
  if (m_actorPosition.frame != Clock::frameCount()) {
    const bool isCarried = (m_OwnerActor->m_isPendant || _isOnMount) && m_mainModelTransform;
    m_actorPosition = {isCarried ? m_mainModelTransform->position() : m_positionComp->GetPosition(),
                       Clock::frameCount()};
  }
  return m_actorPosition.value;
}

Vector3 ActorDisplayComponent::GetLocalEulerAngles() {
  if (m_localEulerAngles.frame != Clock::frameCount())
    m_localEulerAngles = {m_ActorTransform ? m_ActorTransform->localEulerAngles() : m_rotationComp->EulerAngle(),
                          Clock::frameCount()};
  return m_localEulerAngles.value;
}

void ActorDisplayComponent::SetLocalEulerAngles(const Vector3& degrees) {
  m_localEulerAngles.value = degrees;
  if (!m_ActorTransform) return;
  m_ActorTransform->setLocalEulerAngles(degrees);
  m_rotationComp->SetRotation(m_ActorTransform->rotation());
}

Vector3 ActorDisplayComponent::GetTransformPosition() {
  if (m_ActorTransform) return m_ActorTransform->position();
  const BaseSceneActor* actor = m_OwnerActor;
  Log::error(concat("=====>>>>>   GetTransformPosition  m_ActorTransform == null    actorIsNull = ", textOfFlag(!actor),
                    "    isDrop = ", textOfFlag(actor && actor->GetSceneActorType() == ActorType::Drop),
                    "    isPendant = ", textOfFlag(actor && actor->m_isPendant), "    isInView = ",
                    textOfFlag(actor && actor->m_isInView()), "    gbName = ", actor ? actor->GameObjectName() : ""));
  return m_positionComp ? m_positionComp->GetLogicPosition().vec3() : Vector3::zero;
}

Rotation ActorDisplayComponent::GetTransformRotation() {
  if (const auto& node = m_lookRotateTrans ? m_lookRotateTrans : m_ActorTransform) return node->rotation();
  return m_rotationComp ? m_rotationComp->GetLogicRotation() : Rotation::identity;
}

void ActorDisplayComponent::SyncTransformPositionAndRotation() {
  if (!m_ActorTransform) return;
  if (m_positionComp->m_isPosChanged) SyncPosition();
  if (m_rotationComp->m_isRotationChanged) SyncRotation();
  // From here on what carries him moves the model.
  if (m_OwnerActor->m_isPendant) m_OwnerActor->moveComponent->ResetPositionAndRotationChanged();
}

void ActorDisplayComponent::SyncPosition() { BrelmTools::SetPosition(m_ActorTransform, m_positionComp->GetPosition()); }

void ActorDisplayComponent::SyncRotation() {
  if (const auto& node = m_lookRotateTrans ? m_lookRotateTrans : m_ActorTransform)
    node->setRotation(m_rotationComp->GetRotation());
}

void ActorDisplayComponent::SetParent(const Ptr<Transform>& node, std::string_view boneName, bool isHorse) {
  const Ptr<Transform>& model = isHorse ? m_ActorTransform : m_mainModelTransform;
  if (!node || !model) return;
  const auto bone = BrelmUITools::GetTrans(model, boneName);
  putInPlaceOf(*node, bone ? bone : model);
}

void ActorDisplayComponent::SetFoward(const Ptr<Transform>& node, float distance) {
  if (!node || !m_mainModelTransform) return;
  putInPlaceOf(*node, nullptr);
  node->setPosition(m_mainModelTransform->position() + m_mainModelTransform->forward() * distance);
}

// ---- A turret

void ActorDisplayComponent::InitLookRotateHandle() {
  const auto marker = m_mainModelTransform->object()->componentInChildren<LookRotateScript>(true);
  m_lookRotateTrans = marker ? marker->transform() : nullptr;
  m_headPitch.head = BrelmUITools::GetTrans(m_lookRotateTrans, "bone_00");
}

void ActorDisplayComponent::UpdateHeadLookAtParams(const Vector3& point, float rotationSpeed) {
  if (!m_headPitch.head) return;
  m_headPitch.point = point;
  m_headPitch.speed = rotationSpeed;
  m_headPitch.step = HeadPitch::Step::NewTarget;
}

void ActorDisplayComponent::UpdateHeadRotation(float deltaTime) {
  auto& [step, head, point, speed, target] = m_headPitch;
  if (step == HeadPitch::Step::Idle || !head) return;
  if (std::exchange(step, HeadPitch::Step::Turning) == HeadPitch::Step::NewTarget) {
    const float distance = m_OwnerActor->moveComponent->GetDistanceToView(VInt3(point)).scalar();
    const float rise = std::atan2(point.y - head->position().y, distance) * 180 / std::numbers::pi_v<float>;
    target = Rotation::euler(std::clamp(-rise, -kMostHeadPitch, kMostHeadPitch), 0, 0);
  }
  head->setLocalRotation(std::isinf(speed) ? target
                                           : Rotation::rotateTowards(head->localRotation(), target, speed * deltaTime));
  if (head->localRotation() == target) step = HeadPitch::Step::Idle;
}

// ---- Riding

void ActorDisplayComponent::SetIsOnMount(bool isOnMount) {
  m_animationComponent->SyncIsOnMount(_isOnMount = isOnMount);
}

void ActorDisplayComponent::RideMount(bool on, bool playRideFx) {
  m_animationComponent->PlayIdle(true);
  if (playRideFx) m_fxComponent->PlayRideMountFx();
  SetIsOnMount(on);
  on ? RideOn() : RideOff();
  SyncPosition();
  SyncRotation();
  m_actorPosition.frame = m_localEulerAngles.frame = -1;
  m_animationComponent->PlayIdle();
  ReloadShadow();
  if (m_OwnerActor->m_isHero()) EventSys::AddEventNow(EEventType::UpdatePlayerName);
}

void ActorDisplayComponent::RideOn() {
  if (!m_mountComponent || !m_mountComponent->m_mountTrans || !m_mainModelTransform) return;
  m_ActorTransform = m_mountTransform = m_mountComponent->m_mountTrans;
  const Ptr<SceneObject> mount = m_mountTransform->object();
  m_mountTransform->setParent(m_mainModelTransform->parent());
  m_mountTransform->setLocalScale(Vector3::one);
  const auto seat = BrelmUITools::GetTrans(m_mountTransform, kSeat);
  if (!seat) Log::error(concat("The mount ", mount->name(), " has no node ", kSeat));
  putInPlaceOf(*m_mainModelTransform, seat ? seat : m_mountTransform);

  m_mainModelComponent->UpdateCharacterControllerOnMount(true);
  m_animationComponent->InitMountAnimator(mount->component<Animator>());
  // On the mount itself it would find the rider's spear first.
  const auto& mesh = m_mountComponent->MountRenderTrans();
  m_shaderComponent->SetMountShaderController(
      m_mainModelComponent->m_transCacher->m_mountShaderCtrl =
          mesh ? BrelmTools::GetOrAddComponent<ShaderControllerDLL>(mesh->object()) : nullptr);
  HideMountRender(m_OwnerActor->m_isInView());
  if (const auto& click = GetOwner()->clickComponent) click->RideOn(mount);
}

void ActorDisplayComponent::RideOff() {
  const Ptr<Transform> mount = std::exchange(m_mountTransform, nullptr);
  if (mount) WindowEventLister::Forget(mount->object());
  m_ActorTransform = m_mainModelTransform;
  if (m_mainModelTransform && mount) {
    const auto& root = m_OwnerActor->m_parentRoot;
    m_mainModelTransform->setParent(root ? root->transform() : nullptr);
    m_mainModelComponent->UpdateCharacterControllerOnMount(false);
    m_animationComponent->ClearMountAnimator();
    m_shaderComponent->SetMountShaderController(m_mainModelComponent->m_transCacher->m_mountShaderCtrl = nullptr);
  }
  if (const auto& attributes = GetOwner()->attributeComponent)
    attributes->m_moveData.SetMoveType(EMoveType::None, /*isNav=*/false);
}

/// Whatever has played meanwhile, a rider sits.
void ActorDisplayComponent::KeepRidingPose() {
  AnimationContext& body = *m_animationComponent->m_AnimationContext();
  if (!body.TAnimator() || body.IsPlaying("horse_run") || body.IsPlaying("horse_idle")) return;
  if (!body.CheckCurrentStateNameIsStartWith("horse")) return m_animationComponent->PlayIdle();
  if (!body.IsPlaying(body.m_currentStateName)) body.PlayAnimator(std::string(body.m_currentStateName));
}

void ActorDisplayComponent::HandleDrive(bool isDriving) {
  if (_isOnMount) WrapSys::RideOnMount();
  m_isDriving = isDriving;
}

}  // namespace brelm

#include "actors/equipment/WeaponGameInstance.h"

#include "actors/SceneActor.h"
#include "actors/equipment/WeaponAttach.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/ActorWeaponControllerComponent.h"
#include "actors/presentation/animation/AnimFrameEvent.h"
#include "actors/presentation/model/ActorLodController.h"
#include "battle/display/SceneActorShowCtrlSys.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "core/settings/LayerConstants.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/animation/Animator.h"
#include "engine/base/SharedLogic.h"
#include "engine/effects/SpringManager.h"
#include "engine/render/shapes/Renderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "lua/CacheLuaVariable.h"
#include "resources/instances/InstanceObject.h"
#include "resources/models/ModelWeaponLoader.h"
#include "ui/models/BrelmModelShowUtil.h"
#include "view/effects/SpringBoneSys.h"

namespace brelm {
namespace {

const HashedName kWeaponIdle = "idle", kWeaponDie = "die";

/// The new pose shows in this very frame.
void playAtOnce(Animator& animator, HashedName state) {
  if (!animator.object()->activeSelf()) return;
  animator.play(state);
  animator.update(0);
}

void startRibbons(Ptr<SpringBoneSys>& ribbons, const Ptr<Transform>& hand) {
  if (!hand || !hand->object()->componentInChildren<SpringManager>(true)) return;
  if (!ribbons) ribbons = make<SpringBoneSys>();
  ribbons->Init(hand->object());
  ribbons->SetEnable(ESpringManagerType::AllRibbon, true);
}

}  // namespace

WeaponGameInstance::WeaponGameInstance() = default;
WeaponGameInstance::~WeaponGameInstance() = default;

const WeaponAttach& WeaponGameInstance::Attachment() const {
  return m_weaponAttchHandle && m_isActive ? *m_weaponAttchHandle : *WeaponAttach::Default();
}

// ---- For each model

void WeaponGameInstance::Init(ActorWeaponControllerComponent* component, int weaponID, bool isNormal) {
  m_weaponComponent = component;
  const SceneActor* owner = component->GetOwner();
  const auto loader = owner ? as<ModelWeaponLoader>(owner->ModelLoader()) : nullptr;
  m_weaponAttchHandle = loader ? loader->weaponAttach() : WeaponAttach::Default();
  m_lowWeaponAttack = loader && isNormal && owner->CheckEnableLowModelShadow() ? loader->LodWeaponAttach() : nullptr;
  m_weaponID = weaponID;
}

void WeaponGameInstance::Active(SceneActor* actor) {
  m_actor = actor;
  m_isAnimRepteated = false;
  m_isActive = true;
  TakeOver();
  // It was asked for before he had a model, or of the last one.
  if (std::exchange(isSuperWeaponState, false)) ChangeSuperWeapon(true);
}

void WeaponGameInstance::TakeOver() {
  const SharedLogic::ForTheView onlySeen;
  const WeaponAttach& attachment = Attachment();
  if (const SceneActor* owner = m_weaponComponent ? m_weaponComponent->GetOwner() : nullptr) {
    const bool isHidden =
        owner->viewComponent && owner->viewComponent->rendererLayer() == ActorDisplayComponent::GetHideLayer();
    const int layer = isHidden            ? ActorDisplayComponent::GetHideLayer()
                      : owner->m_isMyCard ? LayerConstants::SafeArea()
                                          : LayerConstants::Weapon();
    BrelmTools::SetLayer(attachment.m_WeaponLeftGB(), layer, true);
    BrelmTools::SetLayer(attachment.m_WeaponRightGB(), layer, true);
    SetWeaponActiveState(false);
  }
  startRibbons(m_leftDySpringBoneSys, m_leftWrist());
  startRibbons(m_rightDySpringBoneSys, m_rightWrist());
  if (!m_actor) return;
  AnimFrameEvent::AddAnimFrameEventeComponent(m_actor->gameObject(), m_actor);
  // A crowded city cannot afford them.
  const bool areStill = CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY) && !m_actor->m_isHero();
  for (const Ptr<SpringBoneSys>& ribbons : {m_leftDySpringBoneSys, m_rightDySpringBoneSys}) {
    if (ribbons) ribbons->ForceStopUpdate(areStill);
  }
}

void WeaponGameInstance::UnActive() {
  if (m_weaponAttchHandle) m_weaponAttchHandle->ActiveWeapon(false);
}

void WeaponGameInstance::OnTargetUninit() {
  isSuperWeaponState = m_isChanging = false;
  if (!m_weaponAttchHandle) return;
  m_isActive = m_isAnimRepteated = false;
  m_actor = nullptr;
  m_weaponID = -1;
  m_currentAnimaName.clear();
  m_lowWeaponAttack = nullptr;
  std::exchange(m_weaponAttchHandle, nullptr)->OnTargetUninit();
}

Ptr<Transform> WeaponGameInstance::m_leftWrist() const { return Attachment().m_leftHandTrans(); }
Ptr<Transform> WeaponGameInstance::m_rightWrist() const { return Attachment().m_rightHandTrans(); }

const List<Ptr<ShaderControllerDLL>>& WeaponGameInstance::m_shaderControllers() const {
  return Attachment().m_shaderControllers;
}

// ---- The super weapon

int WeaponGameInstance::GetSuperWeaponID() const {
  return m_weaponAttchHandle ? m_weaponAttchHandle->GetSuperWeaponID() : 0;
}

void WeaponGameInstance::ChangeSuperWeapon(bool isSuperWeapon) {
  if (std::exchange(isSuperWeaponState, isSuperWeapon) == isSuperWeapon || !m_weaponAttchHandle) return;
  m_weaponAttchHandle->ChangeSuperWeapon(isSuperWeapon);
  if (m_lowWeaponAttack && m_actor && m_actor->CheckEnableLowModelShadow()) {
    m_lowWeaponAttack->ChangeSuperWeapon(isSuperWeapon);
    if (ActorLodController::IsEnableCSM()) {
      m_actor->ModelLoader()->CreateModelRendererList(m_actor->GetLowQualityModel());
      m_actor->UpdateLowAnimatorCullingMode();
    }
  }
  m_isChanging = m_weaponAttchHandle->IsLoading();
  TakeOver();
}

// ---- Looks

void WeaponGameInstance::SetWeaponActiveState(bool checkCarryFx) {
  const WeaponAttach& attachment = Attachment();
  if (!attachment.m_weaponStandalone || !m_weaponComponent) return;
  const auto hands = static_cast<DisappearType>(m_weaponComponent->disapperType);
  const auto show = [&](const WeaponAttach& one, bool withCarriedFx) {
    if (hands != DisappearType::RightWeapon) ShowWeapon(one.m_WeaponLeftGB(), withCarriedFx);
    if (hands != DisappearType::LeftWeapon) ShowWeapon(one.m_WeaponRightGB(), withCarriedFx);
  };
  show(attachment, checkCarryFx);
  if (m_lowWeaponAttack) show(*m_lowWeaponAttack, false);
  // A weapon that has come, or was switched off, has none of the looks that hold.
  const SceneActor* owner = m_weaponComponent->GetOwner();
  if (m_weaponComponent->IsShowWeapon() && owner && owner->buffComponent) owner->buffComponent->ShowLooks();
}

void WeaponGameInstance::ShowWeapon(const Ptr<SceneObject>& weapon, bool checkCarryFx) const {
  const SharedLogic::ForTheView onlySeen;
  if (!weapon) return;
  weapon->setActive(m_weaponComponent->IsShowWeapon());
  SceneActor* owner = m_weaponComponent->GetOwner();
  if (!weapon->activeSelf() || !owner) return;
  for (const Ptr<Renderer>& renderer : weapon->componentsInChildren<Renderer>())
    renderer->setEnabled(!owner->IsShield());
  if (checkCarryFx) SceneActorShowCtrlSys::Instance()->CheckEnableCarryFXEffect(owner, weapon);
}

void WeaponGameInstance::ShowRenderers(bool show) const {
  for (const Ptr<SceneObject>& weapon : {Attachment().m_WeaponLeftGB(), Attachment().m_WeaponRightGB()}) {
    if (!weapon) continue;
    for (const Ptr<Renderer>& renderer : weapon->componentsInChildren<Renderer>(true)) renderer->setEnabled(show);
  }
}

void WeaponGameInstance::ResetWeaponShow() {
  const auto reset = [](const WeaponAttach& attachment) {
    for (const Ptr<Transform>& hand : {attachment.m_leftHandTrans(), attachment.m_rightHandTrans()}) {
      if (hand) hand->setLocalScale(Vector3::one);
    }
  };
  reset(Attachment());
  if (m_lowWeaponAttack) reset(*m_lowWeaponAttack);
}

void WeaponGameInstance::ToggleModelShader(bool isUI, bool isShadow, bool setCharacterLight) {
  for (const Ptr<SceneObject>& weapon : {Attachment().m_WeaponLeftGB(), Attachment().m_WeaponRightGB()}) {
    if (weapon) BrelmModelShowUtil::ToggleModelUIShader(weapon, isUI, isShadow, setCharacterLight, false);
  }
}

void WeaponGameInstance::SetWeaponLayer(int targetLayer) {
  BrelmTools::SetLayer(Attachment().m_WeaponLeftGB(), targetLayer, false);
  BrelmTools::SetLayer(Attachment().m_WeaponRightGB(), targetLayer, false);
}

// ---- Animation

void WeaponGameInstance::WithTwins(int index, const Delegate<void(Animator&)>& play) const {
  for (const WeaponAttach* attachment : {&Attachment(), static_cast<const WeaponAttach*>(m_lowWeaponAttack.get())}) {
    if (!attachment || index >= attachment->m_weaponAnimatorList.count()) continue;
    if (const Ptr<Animator> animator = attachment->m_weaponAnimatorList[index]) play(*animator);
  }
}

void WeaponGameInstance::PlayerAnimator(const std::string& animatorName, float speed, bool isRepeated) {
  // Walking behind the guard changes direction all the time, and must not jerk.
  constexpr std::string_view kGuardWalk = "gedang_run";
  constexpr float kGuardWalkFade = 0.3f;
  const std::string before = std::exchange(m_currentAnimaName, animatorName);
  const bool isFaded = !animatorName.empty() &&
                       (before.find(kGuardWalk) != before.npos || animatorName.find(kGuardWalk) != animatorName.npos);
  const HashedName state = animatorName.empty() ? kWeaponIdle : HashedName(animatorName);
  for (int i = 0; i < Attachment().m_weaponAnimatorList.count(); ++i) {
    const Ptr<Animator> own = Attachment().m_weaponAnimatorList[i];
    if (!own || !own->object()->isActive()) continue;
    m_isAnimRepteated = isRepeated;
    if (!animatorName.empty() && animatorName == before) continue;
    WithTwins(i, [&](Animator& animator) {
      animator.speed = speed;
      isFaded ? animator.crossFade(state, kGuardWalkFade) : playAtOnce(animator, state);
    });
  }
}

void WeaponGameInstance::SetWeaponSpeed(VInt speed) {
  for (int i = 0; i < Attachment().m_weaponAnimatorList.count(); ++i)
    WithTwins(i, [speed](Animator& animator) { animator.speed = speed.scalar(); });
}

bool WeaponGameInstance::HasState(const std::string& stateName) const { return HasState(HashedName(stateName).hash()); }

bool WeaponGameInstance::HasState(int stateHash) const {
  return std::ranges::any_of(Attachment().m_weaponAnimatorList, [&](const Ptr<Animator>& animator) {
    return animator && animator->object()->activeSelf() && animator->hasState(stateHash);
  });
}

void WeaponGameInstance::Update() {
  constexpr float kAsGoodAsOver = 0.99f;
  if (m_isChanging && !m_weaponAttchHandle->IsLoading()) {
    m_isChanging = false;
    TakeOver();
  }
  if (m_isAnimRepteated) return;
  for (int i = 0; i < Attachment().m_weaponAnimatorList.count(); ++i) {
    const Ptr<Animator> own = Attachment().m_weaponAnimatorList[i];
    if (!own || !own->isActive() || !own->controller()) continue;
    const AnimatorStateInfo state = own->currentState();
    if (state.normalizedTime > kAsGoodAsOver && !state.isName(kWeaponIdle) && !state.isName(kWeaponDie))
      WithTwins(i, [](Animator& animator) { playAtOnce(animator, kWeaponIdle); });
  }
}

}  // namespace brelm

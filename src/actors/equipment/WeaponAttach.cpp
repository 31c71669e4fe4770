/*
 * Loads a model's weapons, their effects and their animator controller, and puts them into its
 * hands. The work goes in rounds: Begin cancels the round before, looks up the resource names and
 * calls StartLoadRes, where Load counts up one open step per request. Each arrival or failure
 * counts one down, and at zero Finish wires animators and effects and tells the callbacks. Weapons
 * and controllers are kept as parts of the model's instance, so a later round can reuse them,
 * while effects belong to the attachment. MonsterWeaponAttch adds the controller of the body to
 * the same round.
 */
#include "actors/equipment/WeaponAttach.h"

#include "actors/presentation/model/ActorTransformCacher.h"
#include "core/settings/LayerConstants.h"
#include "core/time/TimerSys.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "lua/CacheLuaVariable.h"
#include "resources/ResourceMgr.h"
#include "resources/instances/InstanceObject.h"
#include "resources/instances/PrefabLoaderManager.h"
#include "schema/tables/models.h"
#include "tables/TableHelper.h"
#include "ui/models/BrelmModelShowUtil.h"
#include "view/materials/ShaderControllerDLL.h"

namespace brelm {
namespace {

struct EmptyAttachment {
  Ptr<WeaponAttach> attachment = make<WeaponAttach>();
};

Ptr<AnimatorController> controllerHeldBy(const Ptr<SceneObject>& holder) {
  const Ptr<Animator> animator = holder ? holder->component<Animator>() : nullptr;
  return animator ? animator->controller() : nullptr;
}

}  // namespace

const Ptr<WeaponAttach>& WeaponAttach::Default() { return processState<EmptyAttachment>().attachment; }

WeaponAttach::WeaponAttach() = default;
WeaponAttach::~WeaponAttach() = default;

void WeaponAttach::AttachWeapon(const Ptr<InstanceObject>& instance, const WeaponCreateParam& param,
                                bool isHightPriotry, bool isUI, const FinishCallback& finishCB, bool Async,
                                MonsterAnimType animType, bool isCardActor) {
  lastParam = param;
  m_animType = animType;
  m_isHightPriotry = isHightPriotry;
  m_isUI = isUI;
  m_Async = Async;
  m_isCardActor = isCardActor;
  // What the hands held is a part of the earlier model.
  if (instance != m_instanceObject) m_left.weapon = m_right.weapon = m_weaponCtrlGb = nullptr;
  // With no model or no hand to fill, the finish callback still comes, at once, so that nobody
  // waits for it; the success callback does not.
  if (!instance || !FindHands(instance->m_GameObject)) {
    CancelAsyncLoaders();
    m_curGB = nullptr;
    if (finishCB) finishCB(param.m_loaderUniqueID);
    return;
  }
  m_finishCB = finishCB;
  m_instanceObject = instance;
  m_curGB = instance->m_GameObject;
  PreloadSuperWeapon();
  Begin(param);
}

bool WeaponAttach::FindHands(const Ptr<SceneObject>& model) {
  if (!model) return false;
  const Ptr<ActorTransformCacher> nodes = ActorTransformCacher::Of(model);
  // One standalone node is enough to switch both hands to that kind. A model with only
  // weaponNodeRight gets no left node, even if it has bone_RF_L_Weapon. Models without such nodes
  // load no weapons, and their bones serve only to hide what hangs there.
  m_weaponStandalone = nodes->weaponNodeLeft || nodes->weaponNodeRight;
  m_left.node = m_weaponStandalone ? nodes->weaponNodeLeft : nodes->bone_RF_L_Weapon;
  m_right.node = m_weaponStandalone ? nodes->weaponNodeRight : nodes->bone_RF_R_Weapon;
  return m_left.node || m_right.node;
}

// ---- Loading

WeaponResources WeaponAttach::FindResources(const WeaponCreateParam& param) const {
  return m_weaponStandalone ? MonsterWeaponRule::InitWithoutMonsterCtrl(param, m_animType, m_isCardActor, m_isUI)
                            : WeaponResources();
}

void WeaponAttach::Begin(const WeaponCreateParam& param) {
  // When everything arrives at once, Finish and its callbacks run inside this call and may drop
  // the last other reference.
  const Ptr<WeaponAttach> held = this;
  CancelAsyncLoaders();
  m_weaponAnimatorList.clear();
  m_shaderControllers.clear();
  m_names = FindResources(param);
  m_hasSteps = false;
  // The start is a step itself, so that what arrives at once cannot end the round before all has been asked for.
  m_openSteps = 1;
  StartLoadRes();
  // Takes back the step of the start. With two weapons that arrive at once the count goes 1, 2, 1,
  // 2, 1 and reaches 0 only here; with nothing to load it goes straight from 1 to 0.
  CountStep();
}

void WeaponAttach::StartLoadRes() {
  if (!m_weaponStandalone) return;
  const bool isLeftNew = LoadHand(m_left, m_names.LeftName, m_names.LeftEffectName);
  const bool isRightNew = LoadHand(m_right, m_names.RightName, m_names.RightEffectName);
  LoadController(isLeftNew || isRightNew);
}

void WeaponAttach::Load(const std::string& path, const Arrival& onArrival) {
  m_hasSteps = true;
  ++m_openSteps;
  const LifePtr<WeaponAttach> self = this;
  // An answer counts only in the round that asked for it. A late one would otherwise count down
  // the steps of the next round and put an old weapon into the hand, so a late instance is given
  // back and a late failure ignored.
  const auto isAwaited = [self, round = m_round] { return self && self->m_round == round && !self->m_isUnInit(); };
  const auto onLoaded = [=](const Ptr<InstanceObject>& instance, const Ptr<Object>&) {
    if (!isAwaited()) return ResourceMgr::DestroyInstance(instance);
    // Stored before the step is counted, because the last step runs Finish, which works on what
    // has been stored.
    onArrival(instance);
    self->CountStep();
  };
  const auto onFailed = [=](const std::string&, const Ptr<Object>&) {
    // A failure closes its step too; the round then ends without that part instead of waiting for
    // ever.
    if (isAwaited()) self->CountStep();
  };
  PrefabLoaderManager& loader = *PrefabLoaderManager::Instance();
  // Both ways end in the same two callbacks, so the counting need not know whether a load was
  // asynchronous.
  if (m_Async) {
    const JobPriority priority = m_isHightPriotry ? JobPriority::High : JobPriority::Normal;
    m_requests.add(loader.CreateInstanceAsync(path, onLoaded, RessStorgeType::RST_Use, nullptr, onFailed, priority));
  } else if (const Ptr<InstanceObject> instance = loader.CreateInstance(path, RessStorgeType::RST_Use)) {
    onLoaded(instance, nullptr);
  } else {
    onFailed(path, nullptr);
  }
}

bool WeaponAttach::LoadHand(Hand& hand, const std::string& weaponName, const std::string& effectName) {
  DropEffect(hand);
  if (!effectName.empty()) {
    // The effect may arrive before its weapon, so it is only kept here, and Finish hangs it on the
    // weapon. Holding the hand by reference is sound because it is a member of the attachment,
    // whose life Load checks first.
    Load(ResourceMgr::GetRessTypePath(RessType::RT_Weaponfx, effectName),
         [this, &hand](const Ptr<InstanceObject>& effect) {
           hand.effect = effect;
           WeaponEffectInstantiateHandle(effect->m_GameObject);
         });
  }

  const auto part = &hand == &m_left ? InstanceObjectParamsID::LeftWeapon : InstanceObjectParamsID::RightWeapon;
  // A weapon for a hand that the model lacks would lie about in the scene.
  if (weaponName.empty() || !hand.node) {
    m_instanceObject->ReleasePart(part);
    hand.weapon = nullptr;
    return false;
  }
  const std::string path = ResourceMgr::GetRessTypePath(RessType::RT_Weanpon, weaponName);
  if (m_instanceObject->HadPart(part, path)) {
    NoteStepDone();
    // A reused weapon is mounted again, since Begin has emptied m_shaderControllers and the UI
    // setting may have changed. The result is false because nothing new was asked for, which lets
    // LoadController keep its holder.
    Mount(hand, m_instanceObject->GetPart(part));
    return false;
  }
  Load(path, [this, &hand, part](const Ptr<InstanceObject>& weapon) {
    m_instanceObject->SetDependObject(part, weapon);
    Mount(hand, weapon->m_GameObject);
  });
  return true;
}

void WeaponAttach::LoadController(bool hasNewWeapon) {
  constexpr auto kPart = InstanceObjectParamsID::WeaponAnim;
  m_weaponCtrlGb = nullptr;
  if (m_names.WeaponCtrlName.empty()) return m_instanceObject->ReleasePart(kPart);
  const std::string path = ResourceMgr::GetRessTypePath(RessType::RT_WeaponAnimController, m_names.WeaponCtrlName);
  // The present holder is reused only when neither hand is waiting for a new weapon; otherwise it
  // is loaded afresh.
  if (!hasNewWeapon && m_instanceObject->HadPart(kPart, path)) {
    m_weaponCtrlGb = m_instanceObject->GetPart(kPart);
    return;
  }
  Load(path, [this](const Ptr<InstanceObject>& holder) {
    m_weaponCtrlGb = holder->m_GameObject;
    m_instanceObject->SetDependObject(kPart, holder);
  });
}

void WeaponAttach::Mount(Hand& hand, const Ptr<SceneObject>& weapon) {
  hand.weapon = weapon;
  SetWeaponParam(weapon, hand.node);
  BrelmModelShowUtil::DirectToggleUIShader(weapon, m_isUI, false);
}

void WeaponAttach::SetWeaponParam(const Ptr<SceneObject>& weapon, const Ptr<Transform>& node) {
  BrelmTools::SetParent(weapon->transform(), node);
  m_shaderControllers.add(BrelmTools::GetOrAddComponent<ShaderControllerDLL>(weapon));
  // A weapon that arrives after its model was moved to this layer has to follow it there.
  if (m_curGB->layer() == LayerConstants::HideActor()) BrelmTools::SetLayer(weapon, m_curGB->layer(), true);
}

// ---- The end of a round

void WeaponAttach::CountStep() {
  if (--m_openSteps == 0) Finish();
}

void WeaponAttach::Finish() {
  m_requests.clear();
  for (Hand* hand : {&m_left, &m_right}) {
    // Animators are wired only at the end of the round, because the controller may arrive after
    // the weapons.
    WireAnimators(*hand);
    if (!hand->weapon) DropEffect(*hand);
    if (hand->effect) BrelmTools::SetParent(hand->effect->m_GameObject->transform(), hand->weapon->transform());
  }
  // Whoever is told may release the attachment.
  const Ptr<WeaponAttach> held = this;
  // Copied first, because the finish callback may call Release, which clears both members. For the
  // same reason m_isUnInit is asked again before the success callback.
  const auto onFinish = m_finishCB;
  const auto onSuccess = m_hasSteps ? m_successCB : nullptr;
  if (onFinish) onFinish(lastParam->m_loaderUniqueID);
  if (onSuccess && !m_isUnInit()) onSuccess(m_left.weapon ? m_left.weapon : m_right.weapon);
}

void WeaponAttach::WireAnimators(const Hand& hand) {
  if (!hand.weapon) return;
  const Ptr<AnimatorController> controller = controllerHeldBy(m_weaponCtrlGb);
  for (const Ptr<Animator>& animator : hand.weapon->componentsInChildren<Animator>(!hand.weapon->isActive())) {
    // The loaded controller goes before the animator's own. Animators with neither are left out of
    // m_weaponAnimatorList.
    if (controller) {
      animator->setController(controller);
      PlayWeaponAnimatorDefaultAnim(*animator);
    } else if (animator->controller()) {
      // The class name in this call bypasses the override, so an animator with its own controller
      // starts with "idle" even in a show. The call above is virtual and lets MonsterWeaponAttch
      // leave that out.
      WeaponAttach::PlayWeaponAnimatorDefaultAnim(*animator);
    } else {
      continue;
    }
    m_weaponAnimatorList.add(animator);
  }
}

void WeaponAttach::PlayWeaponAnimatorDefaultAnim(Animator& animator) const { animator.play("idle"); }

// ---- The super weapon

int WeaponAttach::GetSuperWeaponID() const { return lastParam ? std::max(lastParam->m_superWeaponId, 0) : 0; }

// These loads stand outside the rounds: they are neither counted nor listed in m_requests, so no
// round waits for them and CancelAsyncLoaders does not stop them. warmUp holds nothing of the
// attachment and can outlive it.
void WeaponAttach::PreloadSuperWeapon() const {
  constexpr int kSuperWeaponTitle = 27;
  if (GetSuperWeaponID() == 0 || CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY)) return;
  const auto row = TableHelper::GetShowmodelItem(GetSuperWeaponID(), kSuperWeaponTitle);
  if (!row) return;
  // For one frame it is there, which readies all that it needs to be drawn.
  const auto warmUp = [](const Ptr<InstanceObject>& weapon, const Ptr<Object>&) {
    weapon->m_GameObject->setActive(true);
    TimerSys::Instance()->AddFrameEvtByLeftFrame([weapon](int) { ResourceMgr::DestroyInstance(weapon); }, 1);
  };
  for (const std::string& model : row->model) {
    const std::string name = MonsterWeaponRule::GetWeaponNameByQualitySet(model, false);
    PrefabLoaderManager::Instance()->CreateInstanceAsync(ResourceMgr::GetRessTypePath(RessType::RT_Weanpon, name),
                                                         warmUp, RessStorgeType::RST_ChangeScene);
  }
}

void WeaponAttach::ChangeSuperWeapon(bool isSuperWeapon) {
  if (m_isUnInit() || !m_weaponStandalone || (isSuperWeapon && GetSuperWeaponID() == 0)) return;
  // Works on a copy, so lastParam keeps the usual skin and the change can be undone. With skin 12
  // and super weapon 40, true starts a round with 40 and false one with 12 again. The callbacks
  // stay stored, so the finish callback is called once more when this round ends.
  WeaponCreateParam param = *lastParam;
  param.m_hideEffect = false;
  if (isSuperWeapon) param.m_weaponSkinId = param.m_superWeaponId;
  Begin(param);
}

// ---- Hiding and releasing

void WeaponAttach::ActiveWeapon(bool active) {
  for (const Ptr<Transform>& node : {m_left.node, m_right.node}) {
    if (!node) continue;
    // Takes whatever hangs from the hand nodes, not just hand.weapon. Effects hang below their
    // weapon and go with it.
    for (const Ptr<Transform>& held : node->children()) BrelmTools::SetActive(held, active);
  }
}

void WeaponAttach::DropEffect(Hand& hand) {
  if (hand.effect) ResourceMgr::DestroyInstance(std::exchange(hand.effect, nullptr));
}

void WeaponAttach::CancelAsyncLoaders() {
  // Raised as well as cancelling, so that Load recognises an answer that still gets through as
  // late.
  ++m_round;
  for (const uint32_t request : std::exchange(m_requests, {}))
    PrefabLoaderManager::Instance()->CancelAsyncInstanceCallBack(request);
}

void WeaponAttach::Release() {
  CancelAsyncLoaders();
  // The effects have to go before the hands are reset, which would lose their handles. Weapons are
  // not destroyed here, since they remain parts of the model's instance.
  DropEffect(m_left);
  DropEffect(m_right);
  m_left = m_right = {};
  m_curGB = m_weaponCtrlGb = nullptr;
  m_instanceObject = nullptr;
  m_weaponAnimatorList.clear();
  m_shaderControllers.clear();
  m_names = {};
  lastParam.reset();
  m_finishCB = nullptr;
  m_successCB = nullptr;
  m_openSteps = 0;
  m_hasSteps = false;
}

// ---- Outside battles

void MonsterWeaponAttch::AttachWeapon(const Ptr<SceneObject>& model, const WeaponCreateParam& param,
                                      bool isHightPriotry, bool isUI, const FinishCallback& finishCB, bool Async,
                                      MonsterAnimType animType, bool isCardActor, bool needMonsterCtrl,
                                      const Delegate<void(const Ptr<SceneObject>&)>& successCB) {
  // Attaches once until Release. A further call loads nothing, whatever its param says, and at
  // most reports that the first has finished.
  if (std::exchange(m_beAttach, true)) {
    if (IsFinished() && finishCB) finishCB(param.m_loaderUniqueID);
    return;
  }
  m_needMonsterCtrl = needMonsterCtrl;
  m_weaponID = param.m_weaponId;
  // Has to be set before the base call, which can finish the whole round before it returns. The
  // same holds for m_needMonsterCtrl, which FindResources reads.
  m_successCB = successCB;
  const Ptr<InstanceObject> instance = InstanceObject::Of(model);
  if (!instance) Log::error(concat("Weapon ", m_weaponID, " is not attached: the model is no instance of the pool"));
  WeaponAttach::AttachWeapon(instance, param, isHightPriotry, isUI, finishCB, Async, animType, isCardActor);
}

void MonsterWeaponAttch::Release() {
  WeaponAttach::Release();
  m_beAttach = false;
}

WeaponResources MonsterWeaponAttch::FindResources(const WeaponCreateParam& param) const {
  WeaponCreateParam shown = param;
  // The wish to hide the effect counts only together with the monster controller; without that it
  // is overruled.
  shown.m_hideEffect = m_needMonsterCtrl && param.m_hideEffect;
  WeaponResources names = WeaponAttach::FindResources(shown);
  names.isWeaponShowAnimator = m_needMonsterCtrl && m_animType == MonsterAnimType::InShow;
  if (m_needMonsterCtrl) names.MonsterCtrlName = MonsterWeaponRule::GetMonsterCtrlName(param.m_weaponId, m_animType);
  return names;
}

void MonsterWeaponAttch::StartLoadRes() {
  constexpr auto kPart = InstanceObjectParamsID::MonsterAnim;
  if (!m_names.MonsterCtrlName.empty()) {
    const std::string path = ResourceMgr::GetRessTypePath(RessType::RT_MonsterAnimController, m_names.MonsterCtrlName);
    if (m_instanceObject->HadPart(kPart, path)) {
      NoteStepDone();
    } else {
      Load(path, [this](const Ptr<InstanceObject>& holder) {
        const Ptr<AnimatorController> controller = controllerHeldBy(holder->m_GameObject);
        // A model without an animator skips this step, but the holder is still stored as a part,
        // so the same path need not be loaded again.
        if (controller && m_instanceObject->GetAnimator())
          m_instanceObject->InitAnimatorSetting()->setController(controller);
        m_instanceObject->SetDependObject(kPart, holder);
      });
    }
  }
  WeaponAttach::StartLoadRes();
}

void MonsterWeaponAttch::SetWeaponParam(const Ptr<SceneObject>& weapon, const Ptr<Transform>& node) {
  weapon->setActive(true);
  // Done before the base method, so that the layer of a hidden model has the last word over the UI
  // layer.
  if (m_isUI) BrelmTools::SetLayer(weapon, LayerConstants::UI(), true);
  WeaponAttach::SetWeaponParam(weapon, node);
}

void MonsterWeaponAttch::WeaponEffectInstantiateHandle(const Ptr<SceneObject>& effect) {
  if (m_isUI) BrelmTools::SetLayer(effect, LayerConstants::UI(), true);
}

void MonsterWeaponAttch::PlayWeaponAnimatorDefaultAnim(Animator& animator) const {
  // A show begins with its controller's own first state.
  if (!m_names.isWeaponShowAnimator) WeaponAttach::PlayWeaponAnimatorDefaultAnim(animator);
}

}  // namespace brelm

#include "actors/presentation/ActorMountComponent.h"

#include "actors/GameActorMgr.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorComponentEvents.h"
#include "actors/components/ActorController.h"
#include "actors/creation/CreateActorParam.h"
#include "actors/data/CreatureData.h"
#include "actors/equipment/MonoMountController.h"
#include "actors/equipment/MountSystem.h"
#include "actors/kinds/CardActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/animation/AnimFrameEvent.h"
#include "actors/presentation/effects/ActorFxComponent.h"
#include "actors/presentation/model/ActorMainModelComponent.h"
#include "actors/presentation/model/ActorTransformCacher.h"
#include "actors/states/MoveState.h"
#include "actors/states/StateEvents.h"
#include "battle/city/CRideNetSys.h"
#include "battle/display/SceneActorShowCtrlSys.h"
#include "combat/damage/NoPlayerDamageTrick.h"
#include "core/events/EventSys.h"
#include "core/settings/Constants.h"
#include "core/settings/ConstantsData.h"
#include "core/text/TextData.h"
#include "core/time/LockStep.h"
#include "core/time/TimerSys.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/physics/CharacterController.h"
#include "engine/scene/Transform.h"
#include "lua/CacheLuaVariable.h"
#include "lua/calls/CardCalls.h"
#include "lua/calls/WindowCalls.h"
#include "resources/ResourceMgr.h"
#include "resources/models/BaseModelLoader.h"
#include "schema/tables/mounts.h"
#include "tables/TableLoader.h"
#include "ui/models/BrelmModelShowUtil.h"
#include "view/audio/AudioButtonExpand.h"
#include "view/audio/AudioSys.h"

namespace brelm {

namespace {

constexpr int kSwitchRideCDID = 2000026, kNoMountTextID = 1012015, MOUNT_SPEED_ATTRID = 1012;
constexpr int kMountingSound = 0, kDismountingSound = 1;
constexpr float kDismountRetrySeconds = 0.5f;
constexpr VInt kUsualMountHeight = VInt::Raw(18000);

bool ridesInMainCity() { return CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY); }

Ptr<ResMountSpecies> speciesOf(int id) { return TableLoader::Instance()->GetEntry<ResMountSpeciesList>(id); }

}  // namespace

// ---- Life

void ActorMountComponent::Initialize() {
  m_mountID = -1;
  m_lastRideTime = -1;
  EventSys::AddHandler(EEventType::RideMountPowerEnd, bind(this, &ActorMountComponent::OnRideMountPowerEnd));
}

void ActorMountComponent::InitData(const Ptr<CreateActorParam>& data) {
  if (const auto card = as<CreateCardParam>(data); card && card->m_mountID > 0) {
    m_paramMountID = card->m_mountID;
    m_mountGenes = card->m_mountGenes;
  }
  if (!m_mountTrans) m_mountID = -1;
}

void ActorMountComponent::UnInitialize() {
  EventSys::RemoveHander(this);
  ClearRideTimer();
  m_paramMountID = -1;
  m_mountGenes.clear();
  m_savedSpeeds.reset();
  m_damageTrick = nullptr;
  SceneActorComponent::UnInitialize();
}

void ActorMountComponent::UpdateLogic(VInt deltaTime) {
  if (IsMounting() && m_damageTrick && !ridesInMainCity() && !LockStep::IsOn()) m_damageTrick->Update(deltaTime);
}

void ActorMountComponent::OnActorDestory() {
  RestoreSpeeds();
  if (IsMounting()) m_mountID = -1;
}

void ActorMountComponent::OnActorInst() { m_displayComp = m_OwnerActor->viewComponent.get(); }

void ActorMountComponent::OnActorAfterInst() { RideCurMount(); }

void ActorMountComponent::OnActorUnInst() {
  StopLoad();
  RemoveMountComponent();
  RestoreSpeeds();
  m_mountID = -1;
  m_displayComp = nullptr;
}

// ---- Questions

bool ActorMountComponent::IsCDing() const {
  const float pause = static_cast<float>(ConstantsData::GetIntValue(kSwitchRideCDID)) * Constants::VALUE_RATIO;
  return !IsMounting() && (GameActorMgr::m_fActorTime() - m_lastRideTime).scalar() < pause;
}

int ActorMountComponent::m_serverMountID() {
  return m_OwnerActor->m_isMyCard ? CRideNetSys::Instance()->m_curCanRideID() : m_paramMountID;
}

Ptr<ResHorse> ActorMountComponent::GetHorse() const {
  return IsMounting() ? TableLoader::Instance()->GetEntry<ResHorseList>(m_mountID) : nullptr;
}

bool ActorMountComponent::CanBumpDamage() {
  return GetOwner()->attributeComponent->m_moveData.m_moveType() == EMoveType::FullSpeedRun;
}

VInt ActorMountComponent::height() const {
  const auto& body = m_MountCharacterController;
  return body ? VInt(body->center.y + body->height * 0.5f) : kUsualMountHeight;
}

float ActorMountComponent::GetMountSpeedPercentByGenes(const List<int>& genes) {
  float sum = 0;
  for (const int id : genes) {
    const auto gene = TableLoader::Instance()->GetEntry<ResMountGeneList>(id);
    for (int i = 0; gene && i < gene->attrs.count(); ++i) {
      if (gene->attrs[i]->id == MOUNT_SPEED_ATTRID) sum += static_cast<float>(gene->attrs[i]->value);
    }
  }
  return sum > 0 ? sum : 1;
}

// ---- Getting on

void ActorMountComponent::RideMountHandle(const ActorRideMountEvent& evt) {
  const auto* card = dynamic_cast<CardActor*>(m_OwnerActor);
  if (!m_displayComp || (card && card->IsNuPao())) return;
  if (evt.m_mountID > 0 && !(evt.m_change && IsMounting())) return LoadMount(evt);
  StopLoad();
  if (IsMounting()) GetOff();
}

void ActorMountComponent::RideCurMount() {
  if (!ridesInMainCity()) return;
  ActorRideMountEvent again;
  again.m_mountID = m_OwnerActor->m_isHero() ? CRideNetSys::Instance()->m_curRideMountID : m_paramMountID;
  if (again.m_mountID <= 0) return;
  again.m_playEffect = false;
  again.m_change = true;
  again.m_geneList = m_mountGenes;
  again.m_suitId = MountSystem::GetSuitIdByGeneList(m_mountGenes);
  RideMountHandle(again);
}

void ActorMountComponent::LoadMount(const ActorRideMountEvent& evt) {
  StopLoad();
  if (m_OwnerActor->m_isHero()) m_lastRideTime = GameActorMgr::m_fActorTime();
  const bool isHeros = m_OwnerActor == GameActorMgr::Instance()->GetHero();
  if (!isHeros && evt.m_geneList.empty()) return;

  const auto isWanted = [self = LifePtr<ActorMountComponent>(this), load = m_loadNumber] {
    if (!self || self->m_loadNumber != load) return false;
    self->m_mountLoaderID = 0;
    return true;
  };
  // With a copy of the request: most are one shared object.
  const auto arrive = [=, this](const Ptr<SceneObject>& model) {
    isWanted() ? OnMountLoaded(model, evt, isHeros) : ResourceMgr::DestroyInstance(model);
  };
  // Who waits for a mount cannot move: the wait must end even when none comes.
  const auto fail = [=] {
    if (isWanted() && isHeros) CSCallLua::AddHintTips(TextData::GetText(kNoMountTextID));
  };
  const auto& mounts = MountSystem::Instance();
  m_mountLoaderID =
      isHeros ? mounts->GetFightMountModel(arrive, fail)
              : mounts->GetMountModelByGeneList(evt.m_suitId != 0 ? List<int>{evt.m_suitId} : evt.m_geneList, arrive,
                                                ridesInMainCity() ? RessType::RT_MountUIPrefab : RessType::RT_Mount,
                                                RessStorgeType::RST_Never, fail);
}

void ActorMountComponent::StopLoad() {
  ++m_loadNumber;
  if (m_mountLoaderID != 0) MountSystem::Instance()->StopLoadMount(std::exchange(m_mountLoaderID, 0), /*isUI=*/false);
}

void ActorMountComponent::OnMountLoaded(const Ptr<SceneObject>& model, const ActorRideMountEvent& evt, bool isHeros) {
  if (!model) return;
  BrelmModelShowUtil::ToggleModelUIShader(model, /*isUI=*/false, /*isShadow=*/false, /*setCharacterLight=*/false,
                                          /*bTraverseSubNode=*/true);
  if (isHeros) m_OwnerActor->TryChangeState(IdleEvent::Default());
  if (IsMounting()) RideOff(false);
  if (!isHeros) {
    const auto row = TableLoader::Instance()->GetEntry<ResMountList>(evt.m_mountID);
    return RideOn(evt, model, row ? row->type : 0, 0);
  }
  RideOn(evt, model, MountSystem::Instance()->FightMountType(), MountSystem::Instance()->FightMoountID());
  if (const auto& controller = GetOwner()->m_ActorController) controller->m_MoveDir = VInt3::zero;
  GetOwner()->attributeComponent->m_moveData.SetMoveType(EMoveType::None, /*isNav=*/false);
}

void ActorMountComponent::RideOn(const ActorRideMountEvent& evt, const Ptr<SceneObject>& model, int speciesID,
                                 int ownMountID) {
  const auto species = speciesOf(speciesID);
  if (!species || !m_displayComp) return ResourceMgr::DestroyInstance(model);
  const bool isHero = m_OwnerActor->m_isHero();
  m_mountID = speciesID;
  InitMountComponent(model);
  AnimFrameEvent::AddAnimFrameEventeComponent(model, m_OwnerActor, EnumAnimFrameEventType::Horse, speciesID);
  if (ownMountID > 0) m_displayComp->m_fxComponent->InitHorseGhost(m_mountTrans, ownMountID);
  m_displayComp->RideMount(true, isHero);
  if (evt.m_playEffect) PlaySound(species, kMountingSound);

  if (!m_damageTrick) m_damageTrick = make<NoPlayerDamageTrick>();
  m_damageTrick->Init(
      GetOwner(), species->damageID, VInt(species->damageDelta) * Constants::TIME_RATIO_VINT, species->hitQuality,
      evt.m_skillID, [this] { return CanBumpDamage(); }, nullptr);
  m_damageTrick->OnEnable();
  SceneActorShowCtrlSys::Instance()->CheckEnableCarryFXEffect(m_OwnerActor, model);
  TakeMountSpeeds(*species, ownMountID > 0);
  if (!isHero) return;
  EventSys::AddEventNow(EEventType::UI_Msg_rideSwithFinish, box(true));
  if (ridesInMainCity()) CRideNetSys::Instance()->SendRideEventToServer(MountSystem::Instance()->FightMoountID(), true);
}

void ActorMountComponent::InitMountComponent(const Ptr<SceneObject>& model) {
  m_mountTrans = model->transform();
  m_transCacher = ActorTransformCacher::Of(model);
  m_rendererTrans = m_transCacher->MeshRenderer;
  m_shadowTrans = m_transCacher->plane;
  m_effectNodes = m_mountTrans->children();
  m_effectNodes.removeIf([this](const Ptr<Transform>& node) {
    return node == m_transCacher->Root_node || node == m_rendererTrans || node == m_shadowTrans ||
           node->object()->name() == "P_mount01";
  });
  if ((m_MountCharacterController = model->component<CharacterController>())) {
    m_MountCharacterController->center.y = 1;
    m_MountCharacterController->setEnabled(ActorMainModelComponent::IsCharacterControllerEnable());
  }
  BrelmTools::SetActive(m_transCacher->GetTransform("SkillCollider"), !ridesInMainCity());
  BrelmTools::SetLocalPosition(m_shadowTrans, ActorMainModelComponent::ShadowLocalPosition);
  m_mountMonoController = BrelmTools::GetOrAddComponent<MonoMountController>(model);
  m_mountMonoController->AttachActor(GetOwner());
  m_OwnerActor->ModelLoader()->AddMountRenderer(m_rendererTrans);
}

// ---- Getting off

void ActorMountComponent::Dismount() { RideMountHandle({}); }

void ActorMountComponent::GetOff() {
  const bool isHero = m_OwnerActor->m_isHero();
  PlaySound(speciesOf(m_mountID), kDismountingSound);
  if (isHero && ridesInMainCity()) CRideNetSys::Instance()->SendRideEventToServer(m_mountID, false);
  RideOff(isHero);
  GetOwner()->attributeComponent->m_moveData.CheckSpeedUpSpeed();
  if (MoveState* way = MoveState::Of(GetOwner())) way->GoOnOnFoot();
  if (isHero) EventSys::AddEventNow(EEventType::UI_Msg_rideSwithFinish, box(false));
  ClearRideTimer();
}

void ActorMountComponent::RideOff(bool playRideFx) {
  if (m_displayComp) m_displayComp->RideMount(false, playRideFx);
  RemoveMountComponent();
  m_mountID = 0;
  RestoreSpeeds();
}

void ActorMountComponent::RemoveMountComponent() {
  m_OwnerActor->ModelLoader()->RemoveMountRenderer();
  if (const auto controller = std::exchange(m_mountMonoController, nullptr)) controller->DetachActor();
  if (m_mountTrans) {
    AnimFrameEvent::DisposeAnimFrameEvent(m_mountTrans->object());
    ResourceMgr::DestroyInstance(m_mountTrans->object());
  }
  m_mountTrans = m_shadowTrans = m_rendererTrans = nullptr;
  m_transCacher = nullptr;
  m_effectNodes.clear();
  m_MountCharacterController = nullptr;
}

void ActorMountComponent::OnRideMountPowerEnd(const Ptr<Object>& cardID, const Ptr<Object>&) {
  if (const auto* card = dynamic_cast<CardActor*>(m_OwnerActor); card && card->m_cardID == toInt64(cardID))
    DismountAfterSkill();
}

void ActorMountComponent::DismountAfterSkill() {
  ClearRideTimer();
  if (!GetOwner()->attributeComponent->m_isInHorseSkill) return Dismount();
  rideTimerId = TimerSys::Instance()->AddTimerEventByLeftTime(weakly(this, [this](int) { DismountAfterSkill(); }),
                                                              kDismountRetrySeconds);
}

void ActorMountComponent::ClearRideTimer() {
  if (rideTimerId != 0) TimerSys::Instance()->RemoveTimerEvt(std::exchange(rideTimerId, 0));
}

// ---- Speeds and sounds

void ActorMountComponent::TakeMountSpeeds(const ResMountSpecies& species, bool isOwn) {
  using enum CreatureAttributeType;
  const auto own = [this](CreatureAttributeType type) {
    return m_OwnerActor->GetCreatureData()->GetAttributeValue(type, CreatureAttributeValueType::Original);
  };
  if (!m_savedSpeeds) m_savedSpeeds = {own(MoveSpeed), own(NormalSpeed), own(FastSpeed)};
  const float factor = isOwn ? static_cast<float>(CSCallLua::GetMountSpeed(species.ID)) * Constants::VALUE_RATIO2
                             : GetMountSpeedPercentByGenes(m_mountGenes);
  GetOwner()->attributeComponent->m_moveData.CheckSpeedUpSpeed();
  SetSpeeds({VInt(species.speedOfRunIn) * Constants::VALUE_RATIO_VINT, VInt::One,
             VInt(Constants::VALUE_RATIO2 * (factor * static_cast<float>(species.speedOfRun)))});
}

void ActorMountComponent::SetSpeeds(const Speeds& speeds) {
  using enum CreatureAttributeType;
  const auto& creature = m_OwnerActor->GetCreatureData();
  if (!creature) return;
  for (const auto& [type, speed] :
       {std::pair(MoveSpeed, speeds.move), std::pair(NormalSpeed, speeds.normal), std::pair(FastSpeed, speeds.fast)})
    creature->SetValue(type, CreatureAttributeValueType::Original, speed);
}

void ActorMountComponent::RestoreSpeeds() {
  if (const auto own = std::exchange(m_savedSpeeds, std::nullopt)) SetSpeeds(*own);
}

void ActorMountComponent::PlaySound(const Ptr<ResMountSpecies>& species, int index) {
  if (!species || index >= species->sounds.count()) return;
  std::string sound = species->sounds[index];
  AudioButtonExpand::ActorMoveVoice(sound);
  AudioSys::Instance()->PlayEffect(sound, m_OwnerActor->GetPosition());
}

// ---- For the display

void ActorMountComponent::SetActorLayer(int meshLayer, int shadowLayer) {
  SetRendererLayer(meshLayer);
  SetShadowLayer(shadowLayer);
}

void ActorMountComponent::SetShadowLayer(int layer) {
  if (m_shadowTrans) m_shadowTrans->object()->setLayer(layer);
}

void ActorMountComponent::SetRendererLayer(int layer) {
  if (m_rendererTrans) m_rendererTrans->object()->setLayer(layer);
  for (const auto& node : m_effectNodes) BrelmTools::SetLayerRecursive(node, layer);
}

void ActorMountComponent::SetPlaneShadow(bool show) { BrelmTools::SetActive(m_shadowTrans, show); }

void ActorMountComponent::HideMountRender(bool active, int layer) {
  if (!m_transCacher) return;
  BrelmTools::SetActive(m_rendererTrans, active);
  BrelmTools::SetActive(m_transCacher->Root_node, active);
  SetRendererLayer(layer);
}

}  // namespace brelm

#include "combat/skills/team/SyncPeerlessSys.h"

#include "actors/GameActorMgr.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorController.h"
#include "actors/components/collision/ActorColliderComponent.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/components/movement/ActorPositionComponent.h"
#include "actors/components/movement/ActorRotationComponent.h"
#include "actors/containers/CacheActorContainer.h"
#include "actors/kinds/CardActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "actors/states/ActorStateType.h"
#include "ai/ActorBehaviorTools.h"
#include "battle/teams/BattleTeamMgr.h"
#include "combat/damage/reactions/DamageState.h"
#include "combat/damage/state/ActorRageComponent.h"
#include "combat/skills/CSkill.h"
#include "combat/skills/SkillKey.h"
#include "combat/skills/combos/ActorComboComponent.h"
#include "combat/skills/combos/CCombo.h"
#include "combat/skills/team/PeerlessFormation.h"
#include "combat/skills/team/PeerlessTeamEffects.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "core/events/EventArg.h"
#include "core/events/EventSys.h"
#include "core/settings/Constants.h"
#include "core/settings/ConstantsData.h"
#include "core/settings/LayerConstants.h"
#include "engine/scene/Clock.h"
#include "lua/CacheLuaVariable.h"
#include "map/MapDatas.h"

namespace brelm {

namespace {

constexpr int kJoiningDistance = 2007101, kCameraFlightTime = 2007141;
/// Seconds: of being pushed from walls at most, and from standing still to full speed.
constexpr float kMaxPushTime = 0.1f, kThawTime = 0.05f;
constexpr float kPushSpeed = 10, kLeastPush = 1;

bool CheckIsInLegalArea() {
  const CacheLuaVariable& map = CacheLuaVariable::Shared();
  return map.m_isMultiActorGame &&
         (map.m_isWorldBossBattleArea || !CacheLuaVariable::GetMapTypeState(MapKind::WORLDBOSS));
}

bool CheckIsInPeerlessSkillHardTime(const SceneActor& actor) {
  const Ptr<CCombo> combo = actor.comboComponent ? actor.comboComponent->CurrCCombo() : nullptr;
  return combo && (combo->m_triggerKey == SkillKey::Peerless || combo->m_triggerKey == SkillKey::Passive) &&
         (combo->DuringNoSkillHardTime() || combo->DuringSkillHardTime());
}

bool couldCastPeerless(const SceneActor& card) {
  const bool isHelpless =
      card.StateType == ActorStateType::UnControl || DamageState::FloatingOf(&card) || DamageState::IsCaught(&card);
  return card.RageComponent && card.RageComponent->GetRageProcess() >= 1 && !isHelpless &&
         !CheckIsInPeerlessSkillHardTime(card);
}

bool isInUnbreakableSkill(const SceneActor& card) {
  return card.attributeComponent->IsInNoInterruptSkill() || card.attributeComponent->IsInCombineSkill;
}

void ShowAroundActor() {
  const Ptr<GameActorMgr>& actors = GameActorMgr::InstanceIfExists();
  if (!actors || !actors->cacheActorContainer) return;
  for (const CacheActor& hidden :
       actors->cacheActorContainer->GetCacheActorListByCacheType(CacheActorType::SyncPeerless)) {
    if (hidden.m_actor) hidden.m_actor->DisplayForeHide(false);
  }
  actors->cacheActorContainer->RemoveCacheActorByCacheType(CacheActorType::SyncPeerless);
}

void HideAroundActor(const Vector3& centre, float radius) {
  ShowAroundActor();
  const MapDatas::Actors around = MapDatas::Instance()->QueryMapActors(VInt3(centre), VInt(radius));
  for (BaseSceneActor* one : around) {
    auto* actor = dynamic_cast<SceneActor*>(one);
    // Who is hidden already is not ours to show again.
    if (!actor || actor->GetSceneActorType() == ActorType::Player || actor->IsForceHide()) continue;
    GameActorMgr::Instance()->cacheActorContainer->AddCacheActor(
        {CacheActorType::SyncPeerless, actor->m_SerialID, actor});
    actor->DisplayForeHide(true);
  }
}

Vector3 GetDeltaMoveByCollisionDetection(const SceneActor& hero, float radius) {
  constexpr Vector3 kWays[] = {{0, 0, 1}, {1, 0, 1},  {-1, 0, 1},  {-1, 0, 0},
                               {1, 0, 0}, {0, 0, -1}, {-1, 0, -1}, {1, 0, -1}};
  const int layers = LayerConstants::BuildingNoneIngoreAndDoorLayerMask() | 1 << LayerConstants::SceneTrigger();
  Vector3 push;
  if (!hero.actorColliderComponent) return push;
  for (const Vector3& way : kWays) {
    for (const RaycastResultData* hit : hero.actorColliderComponent->GetRaycastTarget(VInt3(way), layers, VInt(radius)))
      push -= hit->m_dir.vec3().normalized() * std::max(radius - hit->m_hitDis.scalar(), kLeastPush);
  }
  return push * (kPushSpeed * Clock::delta());
}

void lineUp(SceneActor& card, const Vector3& place, const Vector3& forward) {
  card.moveComponent->PositionComponent->SetPostion(place, false);
  ActorBehaviorTools::SetIdleState(&card);
  card.moveComponent->RotationComponent->SetForword(forward);
  card.moveComponent->RotationComponent->LookDirection(forward, std::numeric_limits<float>::infinity());
}

/// The follow camera takes over in the middle of the skill's own animation.
void SetHeroCameraAnim(const SceneActor& hero) {
  const Ptr<CCombo> combo = hero.comboComponent ? hero.comboComponent->CurrCCombo() : nullptr;
  if (!combo || hero.StateType != ActorStateType::Skill) return;
  EventSys::AddEventNow(EEventType::SkillCameraAnim, box(combo->m_skill->m_cameraAnim),
                        box(hero.viewComponent->m_animationComponent->GetNormalizedTime().scalar()));
}

}  // namespace

void SyncPeerlessSys::Init() {
  m_myCardMaxDis = ConstantsData::GetThousandths(kJoiningDistance);
  m_cameraRotateMaxTime = ConstantsData::GetThousandths(kCameraFlightTime);
  m_effects = make<PeerlessTeamEffects>();
  EventSys::AddHandler(EEventType::UI_Msg_SetupFightChange, bind(this, &SyncPeerlessSys::OnSetupChange));
  EventSys::AddHandler(EEventType::BossComing, bind(this, &SyncPeerlessSys::OnBossComing));
}

void SyncPeerlessSys::Release() { EventSys::RemoveHander(this); }

void SyncPeerlessSys::OnSetupChange(const Ptr<Object>&, const Ptr<Object>&) {
  CacheLuaVariable::ResetSyncPeerlessSetup();
  ResetSyncPeerlessState();
}

void SyncPeerlessSys::OnBossComing(const Ptr<Object>& isComing, const Ptr<Object>&) {
  if (isTrue(isComing)) EndCameraRotate();
}

void SyncPeerlessSys::Update() {
  SceneActor* hero = m_isOpen() ? GameActorMgr::Instance()->GetHero() : nullptr;
  if (!hero) return;
  if (m_state == SyncPeerlessState::AdjustingMainPos && AdjustMainPos(*hero)) BeginCasting(*hero);
  if (m_state == SyncPeerlessState::Casting) UpdateCasting(*hero);
  const bool shows = CheckIsInLegalArea() && (CheckCanCastSyncPeerless() || m_state == SyncPeerlessState::Casting);
  m_effects->ShowLinks(shows ? TeamOf(*hero) : List<SceneActor*>());
}

// ---- Who joins

bool SyncPeerlessSys::m_isOpen() {
  const CacheLuaVariable& map = CacheLuaVariable::Shared();
  return map.m_isOpenSyncPeerless == 1 && map.m_isMultiActorGame && map.m_maxLinkNum > 1;
}

bool SyncPeerlessSys::CheckCanCastSyncPeerless() {
  const SceneActor* hero = m_isOpen() ? GameActorMgr::Instance()->GetHero() : nullptr;
  if (!hero || m_state != SyncPeerlessState::None || !CheckIsInLegalArea()) return false;
  if (hero->IsVehicle() || !hero->viewComponent || hero->viewComponent->m_isDriving ||
      hero->viewComponent->m_isOnMount())
    return false;
  if (hero->GetSceneActorType() != ActorType::Player || hero->IsDead() || isInUnbreakableSkill(*hero) ||
      !couldCastPeerless(*hero))
    return false;
  return GetCanCastSyncPeerlessCards(*hero);
}

bool SyncPeerlessSys::GetCanCastSyncPeerlessCards(const SceneActor& hero) {
  auto& joining = m_canCastSyncPeerlessCards;
  const auto distanceOf = [&](const SceneActor* card) {
    return Vector3::distance(card->GetPosition(), hero.GetPosition());
  };
  const List<CardActor*> team = BattleTeamMgr::Instance()->GetMultiActors();
  joining.clear();
  for (int i = 1; i < team.count(); ++i) {
    SceneActor* card = team[i];
    if (!card || distanceOf(card) > m_myCardMaxDis || !couldCastPeerless(*card)) continue;
    if (isInUnbreakableSkill(*card)) return false;
    if (card->IsDead()) continue;
    if (joining.count() < CacheLuaVariable::Shared().m_maxLinkNum - 1) {
      joining.add(card);
      continue;
    }
    std::stable_sort(joining.begin(), joining.end(),
                     [&](const SceneActor* a, const SceneActor* b) { return distanceOf(a) < distanceOf(b); });
    if (distanceOf(card) < distanceOf(joining.back())) joining.back() = card;
  }
  return !joining.empty();
}

List<SceneActor*> SyncPeerlessSys::JoiningCards() const {
  List<SceneActor*> cards;
  for (SceneActor* card : m_canCastSyncPeerlessCards) {
    if (card) cards.add(card);
  }
  return cards;
}

List<SceneActor*> SyncPeerlessSys::TeamOf(SceneActor& hero) const {
  List<SceneActor*> team = JoiningCards();
  team.insert(team.begin(), &hero);
  return team;
}

float SyncPeerlessSys::GetCameraRadius() {
  return PeerlessFormation(Instance()->m_canCastSyncPeerlessCards.count()).CameraRadius();
}

// ---- The attack

void SyncPeerlessSys::CastSyncPeerlessSkill() {
  if (!CheckCanCastSyncPeerless()) return;
  m_state = SyncPeerlessState::AdjustingMainPos;
  m_moveTimeCount = 0;
}

/// Tells whether the hero stands where it will cast.
bool SyncPeerlessSys::AdjustMainPos(SceneActor& hero) {
  const Vector3 push =
      GetDeltaMoveByCollisionDetection(hero, PeerlessFormation(m_canCastSyncPeerlessCards.count()).Radius());
  if (push == Vector3::zero) return true;
  hero.moveComponent->PositionComponent->ApplyMove(VInt3(push));
  return (m_moveTimeCount += Clock::delta()) >= kMaxPushTime;
}

void SyncPeerlessSys::BeginCasting(SceneActor& hero) {
  m_state = SyncPeerlessState::Casting;
  m_isSlowSate = m_isCameraRotating = true;
  m_slowStateTimeCount = m_cameraRotateTimeCount = 0;
  EnableAI(false);
  const List<SceneActor*> team = TeamOf(hero);
  const PeerlessFormation formation(m_canCastSyncPeerlessCards.count());
  for (int i = 1; i < team.count(); ++i) lineUp(*team[i], formation.PlaceOf(i - 1, hero), hero.GetViewForward());
  const Vector3 focus = formation.CameraFocus(hero);
  HideAroundActor(focus, formation.HideRadius());
  EventSys::AddEventNow(EEventType::CameraRotateForSyncPeerless, box(focus));

  for (const SceneActor* actor : team) {
    if (actor->m_ActorController) actor->m_ActorController->CastSkill(SkillKey::Peerless);
  }
  m_effects->ShowBoomFx(team);
  EventSys::AddEventNow(EEventType::UI_Msg_ShowSyncWindFx);
  m_effects->ShowFireFx(team);
  SetSlowTime(hero);
}

void SyncPeerlessSys::SetSlowTime(SceneActor& hero) {
  m_maxSlowTime = 0;
  for (SceneActor* actor : TeamOf(hero)) {
    const Ptr<CCombo> combo = actor->fightLogicComponent ? actor->fightLogicComponent->CurCombo() : nullptr;
    if (!combo || combo->m_triggerKey != SkillKey::Peerless) continue;
    const CSkill& skill = *combo->m_skill;
    const float end = skill.m_showTimeStart + skill.m_showTime + (actor == &hero ? 0 : skill.m_involvedtime);
    m_slowStates.add({actor, skill.m_showTimeStart, end});
    m_maxSlowTime = std::max(m_maxSlowTime, end + kThawTime);
  }
}

void SyncPeerlessSys::SetSlowSate() {
  m_slowStateTimeCount += Clock::delta();
  for (CardSlowState& slow : m_slowStates) {
    if (!slow.m_actor || !slow.m_actor->fightLogicComponent) continue;
    if (m_slowStateTimeCount > slow.m_slowEndTime) slow.m_recoverTimeCount += Clock::delta();
    const bool isYetToStop = m_slowStateTimeCount < slow.m_slowStartTime;
    slow.m_actor->fightLogicComponent->ChangeSpeed(isYetToStop ? 1 : clamp01(slow.m_recoverTimeCount / kThawTime));
  }
}

void SyncPeerlessSys::UpdateCasting(SceneActor& hero) {
  SetSlowSate();
  if (m_cameraRotateTimeCount < m_cameraRotateMaxTime) {
    m_cameraRotateTimeCount += Clock::delta();
    return;
  }
  if (std::exchange(m_isCameraRotating, false)) ShowAroundActor();
  if (m_slowStateTimeCount <= m_maxSlowTime) return;
  SetHeroCameraAnim(hero);
  Finish();
}

void SyncPeerlessSys::EndCameraRotate() {
  if (m_state == SyncPeerlessState::Casting) m_cameraRotateTimeCount = m_cameraRotateMaxTime;
}

void SyncPeerlessSys::EnableAI(bool enable) const {
  for (SceneActor* card : JoiningCards()) {
    card->SetAIEnable(enable);
    card->moveComponent->RotationComponent->SetRotaEnable(enable);
  }
}

void SyncPeerlessSys::Finish() {
  if (std::exchange(m_state, SyncPeerlessState::None) == SyncPeerlessState::Casting) EnableAI(true);
  m_isSlowSate = m_isCameraRotating = false;
  for (const CardSlowState& slow : std::exchange(m_slowStates, {})) {
    if (slow.m_actor && slow.m_actor->fightLogicComponent) slow.m_actor->fightLogicComponent->ChangeSpeed(1);
  }
  m_effects->ShowFireFx({});
}

void SyncPeerlessSys::ResetSyncPeerlessState() {
  Finish();
  m_effects->ShowLinks({});
  ShowAroundActor();
  m_canCastSyncPeerlessCards.clear();
}

}  // namespace brelm

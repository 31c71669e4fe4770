#include "view/input/FightInput.h"

#include "actors/GameActorMgr.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorController.h"
#include "actors/data/CreatureData.h"
#include "actors/equipment/WeaponGameInstance.h"
#include "actors/kinds/CardActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/ActorMountComponent.h"
#include "actors/presentation/ActorWeaponControllerComponent.h"
#include "actors/states/StateEvents.h"
#include "battle/compete/CompetePlay.h"
#include "battle/teams/BattleTeamMgr.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/damage/reactions/DamageState.h"
#include "combat/skills/SkillKey.h"
#include "combat/skills/combos/AttackComboMgr.h"
#include "combat/skills/team/SyncPeerlessSys.h"
#include "core/events/EventArg.h"
#include "core/events/EventSys.h"
#include "core/logging/FileLog.h"
#include "core/settings/Constants.h"
#include "core/states/GameState.h"
#include "core/text/TextData.h"
#include "core/time/LockStep.h"
#include "engine/device/Input.h"
#include "engine/scene/Clock.h"
#include "engine/scene/Transform.h"
#include "lua/CacheLuaVariable.h"
#include "lua/calls/WindowCalls.h"
#include "net/lockstep/LockStepManager.h"
#include "net/lockstep/LockStepNetMsgLogic.h"
#include "net/lockstep/actions/LockStepData.h"
#include "net/lockstep/actions/PlayerActions.h"
#include "sdk/account/CAccMgr.h"
#include "tools/LogUIMgr.h"
#include "view/camera/follow/FollowCamera.h"
#include "view/input/ThirdInputMgr.h"
#include "view/input/WidgetTouch.h"

namespace brelm {

namespace {

constexpr int kMountRestsText = 1012002;
/// Of silence: so strong that it forbids even guarding and rolling.
constexpr int kTotalSilence = 20;

/// Says so to the player.
bool refusesToRide(const SceneActor& actor, const std::string& key) {
  if (key != SkillKey::Ride || !actor.mountComponent || !actor.mountComponent->IsCDing()) return false;
  CSCallLua::AddHintTips(TextData::GetText(kMountRestsText));
  return true;
}

/// From the moment in which the one makes way until the other stands, neither takes a key. In a shared battle that
/// begins with the wish, as a key that is sent after it would arrive too early.
bool areCardsChanging(const SceneActor& hero) {
  return hero.attributeComponent->IsCallCardSkill ||
         (LockStep::IsOn() && !LockStepManager::Instance()->m_switchCard->m_isPushSwitch);
}

std::optional<Vector2> pressedPointer() {
  if (Input::isHeld(Key::MouseLeft)) return Input::mousePosition();
  if (Input::touches().empty()) return std::nullopt;
  const Touch& touch = Input::touches()[0];
  return touch.phase == TouchPhase::Began || touch.phase == TouchPhase::Moved ? std::optional(touch.position)
                                                                              : std::nullopt;
}

}  // namespace

void FightInput::Init() {
  InitJoystickFunction();
  using enum EEventType;
  using Handler = void (FightInput::*)(const Ptr<Object>&, const Ptr<Object>&);
  static constexpr std::pair<EEventType, Handler> kHandlers[] = {
      {UI_Msg_Attack, &FightInput::HandleSkill},
      {UI_Msg_ActorCastBlock, &FightInput::HandleDefenceBtnStateChange},
      {UI_Msg_ActorCastRollUp, &FightInput::HandleCastRollUp},
      {Msg_CheckAntiSkillBoxRadius, &FightInput::isCanAntiSkillBoxRadius},
      {GamePause, &FightInput::OnGamePause},
      {EnableControllerInput, &FightInput::OnEnableInput},
      {ResponseJoystickUp, &FightInput::OnResponseJoystickUp}};
  for (const auto& [event, handler] : kHandlers) EventSys::AddHandler(event, bind(this, handler));
}

void FightInput::Update() {
  SceneActor* hero = GameActorMgr::Instance()->GetHero();
  if (hero && hero->m_ActorController) m_playerController = hero->m_ActorController;
  if (!m_keyForCard.key.empty()) PlayKeyForCard();
  if (m_playerController && !m_isNoNeedInput) {
    HandleCastDefence();
    UpdateCheckEnableLockStepLog();
  } else if (hero && hero->StateType == ActorStateType::Compete && Input::wentUp(Key::J)) {
    CompetePlay::Instance()->AddPlayerValue();
  }
}

void FightInput::AttachController(ActorController* controller) { m_playerController = controller; }
void FightInput::DetachController() { m_playerController = nullptr; }
SceneActor* FightInput::ControlledActor() const {
  SceneActor* actor = m_playerController ? m_playerController->actor() : nullptr;
  // While his client catches up, an AI plays for the player on all others.
  return actor && LockStep::IsOn() && actor->UsingAI1() ? nullptr : actor;
}

// ---- The stick

void FightInput::InitJoystickFunction() {
  WidgetTouch::State& screen = WidgetTouch::Shared();
  ThirdInputMgr::State& devices = ThirdInputMgr::Shared();
  screen.On_JoystickMove = devices.On_JoystickMove = weakly(this, &FightInput::On_JoystickMove);
  screen.On_JoystickTouchUp = devices.On_JoystickTouchUp = weakly(this, &FightInput::On_JoystickTouchUp);
  screen.On_JoystickTap = weakly(this, &FightInput::On_JoystickTap);
}

void FightInput::RemoveJoyStickFunction() {
  WidgetTouch::State& screen = WidgetTouch::Shared();
  screen.On_JoystickMove = screen.On_JoystickTouchUp = screen.On_JoystickTap = nullptr;
}

Vector3 FightInput::GetMoveDir(const Vector2& offset) const {
  const Ptr<Transform>& camera = FollowCamera::Shared().m_currentTrans;
  if (!camera) return Vector3::zero;
  Vector3 way = camera->toWorldDirection({offset.x, 0, offset.y});
  way.y = 0;
  const SceneActor* actor = ControlledActor();
  const bool isConfused = actor && actor->attributeComponent && actor->attributeComponent->m_isChaos;
  return !m_playerController || isConfused ? -way.normalized() : way.normalized();
}

void FightInput::On_JoystickMove(bool, const Vector2& offset) {
  SceneActor* hero = GameActorMgr::Instance()->GetHero();
  if (m_isNoNeedInput || !hero || hero->StateType == ActorStateType::Dead) {
    m_inputMoveDir = VInt3::zero;
    return;
  }
  if (hero->attributeComponent->m_isAntiSkill() || GameState::GetLevelStateType() == ELevelStateType::Level_Pause)
    return;
  if (offset.x == 0 && offset.y == 0) return;
  SendTouchAlphaEvent(1, Vector3(offset));

  const VInt3 direction(GetMoveDir(offset));
  if (std::exchange(m_inputMoveDir, direction) == direction && hero->StateType == ActorStateType::Move) return;
  if (hero->IsVehicle()) return hero->HandleVehicleMove(offset, direction);
  if (!ControlledActor()) return;
  m_playerController->m_MoveDir = direction;
  if (offset != Vector2()) m_playerController->Move(direction, true);
}

void FightInput::On_JoystickTouchUp(bool, const Vector2&) {
  if (!responseTouchUp) return;
  m_inputMoveDir = VInt3::zero;
  SendTouchAlphaEvent(0, Vector3::zero);
  SceneActor* actor = ControlledActor();
  if (m_isNoNeedInput || !actor) return;
  const Ptr<ActorController> controller = m_playerController;
  if (actor->IsVehicle() || actor->StateType == ActorStateType::Move) {
    if (LockStep::IsOn())
      LockStepNetMsgLogic::SendClientAction(LockStepActionType::ePlayer_MoveDir, LockStepMoveDirData::Stop());
    actor->TryChangeState(IdleEvent::Default());
  }
  controller->m_MoveDir = VInt3::zero;
}

void FightInput::On_JoystickTap(bool, const Vector2&) {
  if (!m_isNoNeedInput) SendTouchAlphaEvent(0, Vector3::zero);
}

void FightInput::SendTouchAlphaEvent(int state, const Vector3& position) {
  if (std::exchange(touchAlpha, state) == 0 && state == 0) return;
  if (std::exchange(lastPos, position) != position)
    EventSys::AddEventNow(EEventType::UI_Msg_TouchAlpha, box(state), box(position));
}

// ---- Skills

bool FightInput::TakesSkills() const {
  return ControlledActor() && !(m_isNoNeedInput && FollowCamera::Shared().m_isFollowActor);
}

void FightInput::HandleSkill(const Ptr<Object>& isRelease, const Ptr<Object>& skillKey) {
  const std::string key = toText(skillKey);
  if (key.empty() || !TakesSkills()) return;
  if (const SceneActor& actor = *ControlledActor(); actor.m_isHero()) {
    // Whoever strikes on would keep away the card that he has called.
    const bool wouldKeepAway = key == SkillKey::SkillKeyA && BattleTeamMgr::Instance()->IsCardCalled();
    if (!isTrue(isRelease) && (wouldKeepAway || areCardsChanging(actor))) {
      m_keyForCard = {key, Clock::unscaledTime()};
      return;
    }
    if (refusesToRide(actor, key)) return;
    if (key == SkillKey::Ride) FileLog::Push("Player Ride");
    const Ptr<SyncPeerlessSys>& team = SyncPeerlessSys::Instance();
    if (key == SkillKey::Peerless && team->CheckCanCastSyncPeerless()) return team->CastSyncPeerlessSkill();
  }
  Ptr(m_playerController)->FightInputCastSkill(key, isTrue(isRelease), false);
}

void FightInput::PlayKeyForCard() {
  constexpr double kLongestWait = 1;
  const SceneActor* hero = GameActorMgr::Instance()->GetHero();
  const bool isStale = !hero || m_isNoNeedInput || Clock::unscaledTime() - m_keyForCard.pressed > kLongestWait;
  if (!isStale && (areCardsChanging(*hero) || BattleTeamMgr::Instance()->IsCardCalled())) return;
  const std::string key = std::exchange(m_keyForCard, {}).key;
  if (!isStale) HandleSkill(box(false), box(key));
}

void FightInput::LockStepSwitchCard(int cardIndex, const std::string& key) {
  if (key.empty() || !TakesSkills() || !ControlledActor()->m_isHero() || refusesToRide(*ControlledActor(), key)) return;
  m_playerController->LockStepCastSkill(cardIndex, key);
}

void FightInput::isCanAntiSkillBoxRadius(const Ptr<Object>& isOn, const Ptr<Object>&) {
  const SceneActor* actor = ControlledActor();
  if (!actor || !actor->attributeComponent || actor->attributeComponent->m_isAntiSkill() == isTrue(isOn)) return;
  if (!LockStep::IsOn()) return actor->attributeComponent->SetIsAntiSkill(isTrue(isOn));
  LockStepNetMsgLogic::SendClientAction(LockStepActionType::eplayer_AntiSkill, LockStepAntiData(isTrue(isOn)));
}

// ---- Rolling and guarding

bool FightInput::CheckCanCastRollUp() const {
  const SceneActor* actor = ControlledActor();
  return actor && actor->GetCreatureData() && actor->CurrentHP() > VInt::zero && actor->attributeComponent &&
         !actor->attributeComponent->m_actorStateSnapshot.CheckInControll(EActorControllState::C_Slience,
                                                                          kTotalSilence);
}

bool FightInput::PlayerIsFloatingOrRollUp() const {
  const SceneActor* actor = ControlledActor();
  const DamageState* hurt = actor ? DamageState::Of(actor) : nullptr;
  return hurt ? hurt->IsFloating() : actor && actor->StateType == ActorStateType::RollUp;
}

void FightInput::HandleCastRollUp(const Ptr<Object>&, const Ptr<Object>&) {
  if (!CheckCanCastRollUp()) return;
  SceneActor* actor = ControlledActor();
  m_playerController->CastRollUp(m_inputMoveDir);
  actor->HandleAutoCastCombo(false, 0);
}

void FightInput::HandleDefenceBtnStateChange(const Ptr<Object>& pressed, const Ptr<Object>&) {
  // A release always counts: the hero would else guard by itself once it can again.
  if (!isTrue(pressed)) m_defenceBtnPressed = false;
  if (!isTrue(pressed) || !CheckCanCastRollUp()) return;
  m_defenceBtnPressed = true;
  ControlledActor()->HandleAutoCastCombo(false, 0);
}

void FightInput::HandleCastDefence() {
  const SceneActor* actor = ControlledActor();
  if (!actor) return;
  const bool guards = actor->StateType == ActorStateType::Block;
  if ((!guards && !m_defenceBtnPressed) || CacheLuaVariable::GetMapTypeState(MapKind::ARENA)) return;
  if (m_defenceBtnPressed) {
    if (!actor->attributeComponent || (!guards && actor->attributeComponent->IsRecoveringBlock())) return;
    if (actor->isBuffState() || (actor->viewComponent && actor->viewComponent->m_isOnMount())) return;
    if (GameActorMgr::m_fActorTime() <= LockStepManager::Instance()->m_block->m_fNextBlockTime) return;
  }
  m_playerController->CastBlock(VInt3(m_inputMoveDir), m_defenceBtnPressed, true);
}

// ---- On and off

void FightInput::OnGamePause(const Ptr<Object>& paused, const Ptr<Object>&) {
  if (m_lock && !isTrue(paused)) return;
  m_defenceBtnPressed = false;
  m_isNoNeedInput = isTrue(paused);
  ReleaseStick();
}

void FightInput::OnEnableInput(const Ptr<Object>& enabled, const Ptr<Object>& lock) {
  if (!isTrue(enabled)) ReleaseStick();
  const bool wasOn = !std::exchange(m_isNoNeedInput, !isTrue(enabled));
  // Each card that comes switches the input on once more: the next one takes over a guard that is held.
  if (!wasOn || m_isNoNeedInput) m_defenceBtnPressed = false;
  m_lock = lock && (m_lock || toInt64(lock) == 0);
}

void FightInput::OnResponseJoystickUp(const Ptr<Object>& respond, const Ptr<Object>&) {
  responseTouchUp = isTrue(respond);
  ReleaseStick();
}

// ---- For developers

void FightInput::F12() {
  AttackComboMgr::Instance()->ReloadSkillTables();
  ActorBuffComponent::ReloadBuffTables();
  CSCallLua::AddHintTips("加载成功");
}

void FightInput::MainCityChangeSuperWapon(bool isSuper) {
  for (const SceneActor* actor : GameActorMgr::Instance()->GetAllActors()) {
    if (actor->GetSceneActorType() != ActorType::Player || !actor->viewComponent || !actor->weaponControllerComponent)
      continue;
    if (const auto& weapon = actor->weaponControllerComponent->GetCurrentWeaponGameInstance())
      weapon->ChangeSuperWeapon(isSuper);
  }
}

/// Within the company a five-pointed star, drawn in one stroke, switches the log of lockstep battles.
void FightInput::UpdateCheckEnableLockStepLog() {
  if (!LogUIMgr::IsIntrannet()) return;
  List<Vector2>& corners = m_enableLogCheckPosList;
  const std::optional<Vector2> pointer = pressedPointer();
  if (!pointer) {
    if (corners.count() == 6 && (corners[5] - corners[0]).lengthSquared() <= 20000) {
      Constants::SetENABLE_LOCKSTEP_LOG(!Constants::_ENABLE_LOCKSTEP_LOG());
      CSCallLua::AddHintTips(Constants::_ENABLE_LOCKSTEP_LOG() ? "开启帧同步日志" : "关闭帧同步日志");
    }
    return corners.clear();
  }
  if (corners.count() < 2) return corners.add(*pointer);

  Vector2& last = corners[corners.count() - 1];
  const Vector2 back = last - *pointer, stroke = last - corners[corners.count() - 2];
  const bool isShort = stroke.lengthSquared() <= 40000;
  if (!isShort && back.lengthSquared() <= 4000) return;
  const float cosine = Vector2::dot(back.normalized(), stroke.normalized());
  if (isShort || cosine <= -0.9f) {
    last = *pointer;
  } else if (cosine >= 0.55f && cosine <= 0.99f && back.y * stroke.x - back.x * stroke.y > 0) {
    corners.add(*pointer);
  } else {
    corners.clear();
  }
}

}  // namespace brelm

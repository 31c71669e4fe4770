#include "battle/triggers/kinds/FlowTriggers.h"
#include "actors/components/ActorController.h"
#include "battle/Fight.h"
#include "battle/flow/SceneBaseMonsterComponent.h"
#include "battle/statistics/CFightInfoSys.h"
#include "battle/triggers/SceneTriggerComponent.h"
#include "battle/triggers/kinds/staging/Staging.h"
#include "lua/calls/TeamPveCalls.h"
#include "map/props/ScenePropComponent.h"
#include "map/props/kinds/SceneMark.h"

namespace brelm {

namespace {

constexpr int kLayerSecondsConstant = 2022006;

void moveDungeonOn(bool toNextPass) {
  if (const Ptr<SceneBaseMonsterComponent> flow = Fight::Map().m_monsterComponent)
    toNextPass ? flow->NextPass() : flow->NextState();
}

}  // namespace

// ---- Countdowns to the next state

bool SceneNextStateTimerTrigger::Execute() {
  leftTime = Length();
  if (leftTime <= VInt::zero) {
    CountDownReached(true);
    return false;
  }
  m_curState = Fight::State() ? Fight::State()->Copy() : nullptr;
  Show(countDown = Fight::WholeSeconds(leftTime));
  return true;
}

void SceneNextStateTimerTrigger::Update(VInt deltaTime) {
  if (!Fight::State()) return;
  if (!Fight::State()->Equals(m_curState.get())) return CountDownReached(false);
  leftTime -= deltaTime;
  if (const int seconds = Fight::WholeSeconds(leftTime); seconds != countDown) Show(countDown = seconds);
  if (leftTime <= VInt::zero) CountDownReached(true);
}

void SceneNextStateTimerTrigger::Show(int seconds) const {
  if (Flag(1)) EventSys::AddEvent(EEventType::UI_Msg_NextWaveCountDown, box(seconds), box(Text(0)));
}

void SceneNextStateTimerTrigger::CountDownReached(bool isReached) {
  EventSys::AddEvent(EEventType::UI_Msg_NextWaveCountDown, box(0));
  if (isReached) moveDungeonOn(false);
  EndExecute();
}

VInt SlPVEStartNextLayerTrigger::Length() const { return VInt(ConstantsData::GetValue(kLayerSecondsConstant)); }

void SlPVEStartNextLayerTrigger::Show(int seconds) const {
  EventSys::AddEvent(EEventType::UI_Msg_SlTeamPVECountDown, box(seconds));
}

void SlPVEStartNextLayerTrigger::CountDownReached(bool isReached) {
  if (isReached) {
    EventSys::AddEvent(EEventType::CheckTimerNextMoster);
    if (CSCallLua::TeamPVEFightView_GetCurLayerCount() != 1) CSCallLua::TeamPVEFightView_SetCurBatch(1);
    CSCallLua::TeamPVEFightView_SetCanTriggerNextState(true);
    CSCallLua::TeamPVEFightView_SetCanBeginNextPass(false);
  }
  EndExecute();
}

// ---- The result

bool SceneFinishTrigger::Execute() {
  // The time limit of a dungeon that has been won runs out all the same, also while the victory is still to be
  // announced.
  const ELevelStateType level = Fight::Level();
  const bool isDefeat = Number(0) != 0;
  if (level == ELevelStateType::Level_CountDown || level == ELevelStateType::Level_Complete ||
      (isDefeat && Owner().AwaitsVictory()))
    return false;
  isStop = b_Pause = false;
  leftTime = Number(1);
  EventSys::AddEvent(EEventType::Dungeon_End_OpenAchieve);
  EventSys::AddEvent(EEventType::UI_Msg_SceneFinishStopFightTime, box(Number(0)));
  if (leftTime <= VInt::zero) {
    CountDownReached();
    return false;
  }
  CFightInfoSys::Instance()->saveGameEndTime();
  Fight::SetLevel(ELevelStateType::Level_CountDown);
  // Windows say these, each on its own client.
  if (!Fight::IsLockStep()) {
    Listen(EEventType::Stop_SceneFinishTimerCutdown, &SceneFinishTrigger::OnStop);
    Listen(EEventType::Pause_SceneFinishTimerCutdown, &SceneFinishTrigger::OnPause);
    Listen(EEventType::Continue_SceneFinishTimerCutdown, &SceneFinishTrigger::OnContinue);
  }
  countDown = Fight::WholeSeconds(leftTime);
  EventSys::AddEvent(EEventType::EnableSkillInput, box(false));
  EventSys::AddEvent(EEventType::UI_Msg_SceneFinishTimerCutdown, box(countDown));
  EventSys::AddEvent(EEventType::UI_Msg_SetUnLockAllTarget);
  if (Number(0) == 0) EventSys::AddEvent(EEventType::UI_Msg_VictoryCountdown);
  return true;
}

void SceneFinishTrigger::Update(VInt deltaTime) {
  if (!b_Pause) leftTime -= deltaTime;
  if (const int seconds = Fight::WholeSeconds(leftTime); seconds != countDown)
    EventSys::AddEvent(EEventType::UI_Msg_SceneFinishTimerCutdown, box(countDown = seconds));
  if (leftTime <= VInt::zero) CountDownReached();
}

void SceneFinishTrigger::CountDownReached() {
  if (!std::exchange(isStop, true)) EventSys::AddEvent(EEventType::SceneFinish, box(Number(0)));
  EndExecute();
}

bool StopMonsterDamageTrigger::Execute() {
  if (Flag(0)) {
    Fight::EnableAI(Flag(1));
    EventSys::AddEvent(EEventType::AIEnable, box(Flag(1)));
  } else if (Number(0) == 0) {
    Owner().NoteStop(*this);
    Fight::SetLevel(ELevelStateType::Level_WaitAccount);
    for (SceneActor* hero : Staging::Heroes()) {
      Fight::SetIgnoreDamage(hero, true);
      // What a player wants is not asked in a shared battle.
      if (Fight::IsLockStep())
        Fight::GoIdle(hero);
      else if (hero->m_ActorController)
        hero->m_ActorController->Move(VInt3::zero);
    }
  }
  return false;
}

// ---- The clock

bool AddTimeTrigger::Execute() {
  isStop = false;
  lastTime = Fight::Time();
  processState<Clock>().endTime = lastTime + VInt(Number(0));
  Show(Number(0));
  return true;
}

void AddTimeTrigger::Update(VInt deltaTime) {
  if (isStop || Fight::Time() - lastTime < deltaTime) return;
  lastTime = Fight::Time();
  const VInt left = processState<Clock>().endTime - lastTime;
  const int seconds = Fight::WholeSeconds(Number(0) > 0 ? left : -left);
  if (seconds == oldCD) return;
  isStop = seconds < 1;
  Show(seconds);
}

void AddTimeTrigger::Show(int seconds) {
  EventSys::AddEventNow(EEventType::FightTimeTrigger_UI, box(oldCD = seconds), box(Number(1)));
}

// ---- Moving at once

bool SceneNextStateTrigger::Execute() {
  if (isOnMap(MapKind::BAIHUA)) {
    EventSys::AddEvent(EEventType::FinshLastGuanKa, box(true));
    Listen(EEventType::EnterNextGuanKa, &SceneNextStateTrigger::OnStageScreenClosed);
    return m_isWaiting = true;
  }
  const bool hasScreen = Fight::Type() == FightType::TYPE_RakaiMettle || Fight::Type() == FightType::TYPE_Greatsecret;
  if (hasScreen) EventSys::AddEventNow(EEventType::FinshLastGuanKa, box(true));
  SetStateExecute();
  if (hasScreen) EventSys::AddEvent(EEventType::EnterNextGuanKa);
  return false;
}

void SceneNextStateTrigger::SetStateExecute() {
  const bool wasWaiting = m_isWaiting;
  Release();
  moveDungeonOn(Flag(0));
  if (wasWaiting) EndExecute();
}

void SceneNextStateTrigger::Release() {
  m_isWaiting = false;
  StopListening();
}

bool SceneEnmyNumTrigger::Execute() {
  moveDungeonOn(Flag(0));
  return false;
}

bool SceneSkipStateTrigger::Execute() {
  if (const Ptr<SceneBaseMonsterComponent> flow = Fight::Map().m_monsterComponent)
    flow->SkipState(Number(0), Number(1));
  return false;
}

bool SceneLevelNormalTrigger::Execute() {
  Fight::SetLevel(Flag(0) ? ELevelStateType::Level_Normal : ELevelStateType::Level_MonsterStandBy);
  return false;
}

bool SceneMonsterStandby::Execute() {
  Fight::SetLevel(ELevelStateType::Level_MonsterStandBy);
  return false;
}

bool SceneMarkEndTrigger::Execute() {
  for (const Ptr<SceneMark>& mark : Fight::Props<SceneMark>(PointType::PT_SceneMark)) {
    if (m_config->numParam.contains(mark->ID())) mark->End();
  }
  return false;
}

bool InitTimerTrigger::Execute() {
  Owner().After(static_cast<float>(m_config->condition[0]->NumParam[0]), [] { moveDungeonOn(false); });
  EventSys::AddEventNow(EEventType::CheckTimerNextMoster);
  return false;
}

}  // namespace brelm

#include "net/lockstep/LockStepNetMsgLogic.h"

#include <atomic>
#include <chrono>

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "core/events/EventSys.h"
#include "core/logging/FileLog.h"
#include "core/settings/BrApplication.h"
#include "core/time/ActorClock.h"
#include "engine/base/Log.h"
#include "engine/base/SharedLogic.h"
#include "engine/scene/Clock.h"
#include "math/random/RandomMgr.h"
#include "net/lockstep/LockStepEnterBattle.h"
#include "net/lockstep/LockStepManager.h"
#include "net/lockstep/LockStepNetMgr.h"
#include "net/lockstep/actions/LockStepAction.h"
#include "net/lockstep/actions/LockStepData.h"
#include "net/lockstep/actions/ServerActions.h"
#include "net/sockets/NetHelper.h"
#include "schema/enums/CS_CMD.h"
#include "schema/wire/battle.h"
#include "schema/wire/envelope.h"
#include "sdk/account/CAccMgr.h"

namespace brelm {
namespace {

/// So many frames may wait before the player's input is refused.
constexpr int kMostFramesBehind = 16;

bool isFrameMarker(const FrameSyncItem& item) {
  return item.action == static_cast<int>(LockStepActionType::eSerevr_Frame);
}

/// Milliseconds; the send thread writes one of them.
struct AttackTimes {
  static AttackTimes& Shared() { return processState<AttackTimes>(); }
  static int64_t Now() {
    return std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::steady_clock::now().time_since_epoch())
        .count();
  }

  int64_t m_BeginSendAttackTime = Now(), m_RecvAttackTime = Now();
  std::atomic<int64_t> m_SendAttackTime = Now();
  int64_t m_delayTime = 0, m_runDelay = 0, m_playDelay = 0, m_recvDelay = 0;
};

}  // namespace

// ---- For battle logic

bool LockStepNetMsgLogic::IsInStartingPhase() {
  return LockStep::IsOn() && InstanceIfExists() && InstanceIfExists()->m_isInStartingPhase;
}

bool LockStepNetMsgLogic::IsCatchingUp() {
  const auto& loop = InstanceIfExists();
  return loop && (loop->m_connectStage != LSConnectStage::Finish || GetCurServerFrame() < loop->m_startingPhaseFrame);
}

bool LockStepNetMsgLogic::IsChasingFrame() {
  const auto& loop = InstanceIfExists();
  return loop && loop->m_recvFrame > GetCurServerFrame() + kMostFramesBehind;
}

int LockStepNetMsgLogic::ConnectNumber() { return InstanceIfExists() ? InstanceIfExists()->m_connectNumber : 0; }

bool LockStepNetMsgLogic::CheckCanPreMove() { return !LockStepNetMgr::Instance()->CheckAutoReconnect(); }

// ---- Sending

bool LockStepNetMsgLogic::SendClientAction(LockStepActionType type, const LockStepData& data, bool recordLastAction) {
  const SharedLogic::ForTheView onlySent;
  if (!CheckCanPreMove()) return false;
  LockStepAction* action = LockStepManager::Instance()->GetAction(type);
  if (!action) {
    Log::error("SendClientAction is null ==" + nameOf(type));
    return false;
  }
  return SendClientAction(type, data.m_mid, action->GetActionString(data, type), recordLastAction);
}

bool LockStepNetMsgLogic::SendClientAction(LockStepActionType type, int64_t uid, const Ptr<CSPackageBody>& body,
                                           bool recordLastAction) {
  if (!SendClientAction(body)) return false;
  if (recordLastAction) LockStepManager::Instance()->SetActorLastActionRecord(uid, {uid, GetCurServerFrame(), type});
  return true;
}

bool LockStepNetMsgLogic::SendClientAction(const Ptr<CSPackageBody>& body) {
  const SharedLogic::ForTheView onlySent;
  if (!CheckCanPreMove()) return false;
  LockStepNetMgr::Instance()->SendUdpMsg(static_cast<int32_t>(CS_CMD::CS_AREA_CMD_FRAME_SYNC), body);
  return true;
}

// ---- Life

void LockStepNetMsgLogic::Init() {
  // After the channel has delivered.
  SetExecuteOrder(SystemModuleType::Updateable, -1);
}

void LockStepNetMsgLogic::Release() {
  LockStep::Current().frame = 0;
  LockStep::Current().hasSetActorTime = false;
}

void LockStepNetMsgLogic::InitFrame() {
  m_clientFPS = BrApplication::targetFrameRate();
  m_SCFPS = m_clientFPS > 0 ? static_cast<float>(m_serverFPS / m_clientFPS) : 0;
}

void LockStepNetMsgLogic::PreConnect() {
  if (!LockStepNetMgr::Instance()->IsReconnecting()) Clear();
  AwaitFirstMarker();
}

void LockStepNetMsgLogic::AwaitFirstMarker() {
  ++m_connectNumber;
  m_connectStage = LSConnectStage::UnSync;
  m_recvFrame = m_startingPhaseFrame = -1;
  m_recvIndex = 0;
}

void LockStepNetMsgLogic::Clear() {
  _Reset();
  LockStepManager::Instance()->Release();
}

void LockStepNetMsgLogic::_Reset() {
  AwaitFirstMarker();
  LockStep::Current().frame = m_curClientFrame = m_runFrame = 0;
  m_runIndex = -1;
  LockStep::Current().hasSetActorTime = false;
  m_isInStartingPhase = true;
  m_TempActions.clear();
  m_FrameItems.clear();
}

// ---- Receiving

void LockStepNetMsgLogic::OnRecvFrameSync(const Ptr<SCPackage>& msg) {
  if (!msg || !LockStep::IsOn() || !msg->body || !msg->body->frameSyncItem) return;
  if (!_OnRecv(msg->body->frameSyncItem)) return;
  _OnFrameSync(msg->body->frameSyncItem);
  _Tick();
}

/// Gives the item its place in the stream, and tells whether it may go into the queue now.
bool LockStepNetMsgLogic::_OnRecv(const Ptr<FrameSyncItem>& item) {
  item->index = m_recvIndex++;
  if (isFrameMarker(*item)) {
    m_recvIndex = 0;
    m_recvFrame = item->frame + 1;
    if (m_startingPhaseFrame < 0) m_startingPhaseFrame = m_recvFrame;
  } else {
    item->frame = m_recvFrame;
    if (m_recvFrame < 0) return false;
  }
  if (m_connectStage == LSConnectStage::Finish) return true;
  m_TempActions.push_back(item);
  return false;
}

/// Whatever lies behind the last item goes into the queue. A gap is told, but the battle does not wait for it.
void LockStepNetMsgLogic::_OnFrameSync(const Ptr<FrameSyncItem>& item) {
  if (std::pair(item->frame, item->index) <= std::pair(m_runFrame, m_runIndex)) return;
  if (m_runFrame <= 0 && item->frame > m_runFrame) FileLog::Push("next_frame:", item->frame);
  if (item->frame > m_runFrame + 1) {
    FileLog::PushF("[error]UDP lost frame: {0}[{1}] => {2}[{3}]", m_runFrame, m_runIndex, item->frame, item->index);
  } else if (item->index != (item->frame == m_runFrame ? m_runIndex + 1 : 0)) {
    FileLog::PushF("[error]UDP lost action: {0}[{1}] => {2}[{3}]", m_runFrame, m_runIndex, item->frame, item->index);
  }
  m_runFrame = item->frame;
  m_runIndex = item->index;
  m_FrameItems.push_back(item);
  if (item->action == 0) FileLog::PushTrace("action is 0");
}

// ---- Running

void LockStepNetMsgLogic::Update() {
  if (!LockStep::IsOn()) return;
  m_viewLogicDeltaTimeRatio = VInt(Clock::delta()) / m_fLockStepTime;
  m_curClientFrame = Clock::frameCount();
  m_currentCFReciveSvrFrameCount = 0;
  _Tick();
  LockStepManager::Instance()->UpdateView(Clock::frameCount());
}

void LockStepNetMsgLogic::_Tick() {
  if (!CheckCanPreMove()) return;
  if (m_connectStage == LSConnectStage::UnSync && m_recvFrame > 0 &&
      LockStepManager::Instance()->m_EnterMap->IsEnterFinish()) {
    m_connectStage = LSConnectStage::WaitSync;
    return _GetFrameState();
  }
  while (m_connectStage == LSConnectStage::Finish && !m_FrameItems.empty()) {
    const Ptr<FrameSyncItem> item = m_FrameItems.front();
    if (isFrameMarker(*item) && _WaitFrame(item->frame)) return;
    m_FrameItems.pop_front();
    isFrameMarker(*item) ? _OnNextFrame(item->frame + 1) : _NextAction(item);
  }
}

/// A rendered frame works off a fifteenth of the backlog, or at least a few frames.
bool LockStepNetMsgLogic::_WaitFrame(int frame) {
  if (GetCurServerFrame() == 0) return false;
  if (m_currentCFReciveSvrFrameCount >= std::max(MAX_SPEED_UP_RATE, (m_recvFrame - frame) * 2 / m_serverFPS))
    return true;
  ++m_currentCFReciveSvrFrameCount;
  return false;
}

void LockStepNetMsgLogic::_OnNextFrame(int frame) {
  if (frame <= GetCurServerFrame()) return;
  LockStep::Log("\n==========NextFrame frame:", frame);
  if (NetHelper::UDPLogEnable()) FileLog::Push("next_frame:", frame);
  LockStep::Current().frame = frame;
  if (IsInStartingPhase() && frame >= m_startingPhaseFrame) LeaveStartingPhase();
  RandomMgr::Instance()->OnUpdateFrame(frame);
  LockStepManager::Instance()->UpdateSystemLogic(m_fLockStepTime, frame);
  // Unless the battle was quit in this very frame.
  if (GetCurServerFrame() == frame && !std::exchange(LockStep::Current().hasSetActorTime, true)) {
    ActorClock::Set(m_fLockStepTime * frame);
  }
}

void LockStepNetMsgLogic::LeaveStartingPhase() {
  m_isInStartingPhase = false;
  EventSys::AddEventNow(EEventType::LockStepFollowCurrentFrame);
  const SceneActor* hero = GameActorMgr::Instance()->GetHero();
  if (!hero || !hero->IsInSight() || !hero->moveComponent) return;
  ActorMoveComponent& move = *hero->moveComponent;
  move.PositionComponent->SetPostion(move.GetLogicPosition().vec3(), false);
  move.SetForword(move.RotationComponent->GetLockStepForward().vec3());
}

void LockStepNetMsgLogic::_NextAction(const Ptr<FrameSyncItem>& item) {
  if (item->frame < GetCurServerFrame()) return;
  const auto& battle = LockStepManager::Instance();
  const auto type = static_cast<LockStepActionType>(item->action);
  item->rid = battle->PlayerIndex().valueOr(item->role_index, item->rid);
  if (LockStep::IsLogging()) {
    LockStep::Log("----------OnFrameAction act:", nameOf(type), " rid:", item->rid, " idx:", item->role_index);
  }
  if (applyServerAction(type, item->info.raw())) return;
  if (LockStepAction* action = battle->GetAction(type)) {
    const SharedLogic::Tick isShared;
    return action->RefreshAction({GetCurServerFrame(), item}, GetCurServerFrame());
  }
  FileLog::Push("[error] unknown action: ", nameOf(type), item->rid, int64_t{CAccMgr::Instance()->RID});
}

// ---- For developers

float LockStepNetMsgLogic::KeepCSFrame(float value) {
  if (std::exchange(m_lastGetCSFrame, Clock::frameCount()) != Clock::frameCount()) m_CSFrame = value;
  return m_CSFrame;
}

float LockStepNetMsgLogic::GetCSFrame() {
  return KeepCSFrame(static_cast<float>(Clock::frameCount() + 1 - m_curClientFrame) * m_SCFPS * Clock::delta() * 3);
}

float LockStepNetMsgLogic::GetCSFrame(int clientFPS) {
  return KeepCSFrame(static_cast<float>(Clock::frameCount() + 1 - m_curClientFrame) /
                     (static_cast<float>(clientFPS) / m_serverFPS));
}

void LockStepNetMsgLogic::BeginSendAttack() { AttackTimes::Shared().m_BeginSendAttackTime = AttackTimes::Now(); }

void LockStepNetMsgLogic::SendAttack() { AttackTimes::Shared().m_SendAttackTime = AttackTimes::Now(); }

void LockStepNetMsgLogic::OnRecvAttack() {
  AttackTimes& times = AttackTimes::Shared();
  times.m_RecvAttackTime = AttackTimes::Now();
  times.m_delayTime = times.m_RecvAttackTime - times.m_SendAttackTime;
}

void LockStepNetMsgLogic::OnRunAttack() {
  AttackTimes& times = AttackTimes::Shared();
  times.m_runDelay = AttackTimes::Now() - times.m_BeginSendAttackTime;
  times.m_recvDelay = AttackTimes::Now() - times.m_RecvAttackTime;
}

void LockStepNetMsgLogic::OnPlayAttack() {
  AttackTimes::Shared().m_playDelay = AttackTimes::Now() - AttackTimes::Shared().m_BeginSendAttackTime;
}

std::string LockStepNetMsgLogic::MakeDelay() { return concat("udp run:", AttackTimes::Shared().m_runDelay); }

}  // namespace brelm

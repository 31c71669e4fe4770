#include "core/time/TimerSys.h"

#include "actors/GameActorMgr.h"
#include "engine/base/Random.h"
#include "engine/scene/Clock.h"
#include "net/lockstep/LockStepManager.h"
#include "net/lockstep/LockStepNetMsgLogic.h"

namespace brelm {
namespace {

/// Seconds between two heartbeats.
constexpr double kHeartDeltaTime = 10;

/// One count for all kinds and for the whole process: a number never comes to mean another event.
int nextSeq() {
  struct Sequence {
    int last = 0;
  };
  return ++processState<Sequence>().last;
}

bool isLockStepRunning() {
  const auto& manager = LockStepManager::InstanceIfExists();
  return manager && manager->Stage == ENLockStepStage::Run;
}

int frameOf(bool isLockStepState) {
  return isLockStepState ? LockStepNetMsgLogic::GetCurServerFrame() : Clock::frameCount();
}

void call(const TimerSys::CallBack& callBack, int seq) {
  if (callBack) callBack(seq);
}

}  // namespace

int TimerSys::AddTimer(const CallBack& callBack, float interval, int repeatTime, bool ignoreTimeScale,
                       float changeRatio) {
  const bool isRealTime = ignoreTimeScale && !isLockStepRunning();
  const VInt destTime = isRealTime ? VInt(static_cast<float>(Clock::realTime()) + interval)
                                   : GameActorMgr::m_fActorTime() + VInt(interval);
  const int seq = nextSeq();
  m_timers.Add(seq, {callBack, destTime, VInt(interval), VInt(changeRatio), repeatTime, isRealTime});
  return seq;
}

int TimerSys::AddTimerEventByLeftTime(const CallBack& callBack, float leftTime, bool ignoreTimeScale) {
  return AddTimer(callBack, leftTime, 1, ignoreTimeScale, 1);
}

int TimerSys::AddTimerEventByDestTime(const CallBack& callBack, int destTime, bool ignoreTimeScale) {
  return AddTimerEventByLeftTime(callBack, static_cast<float>(destTime - GetCurrentDoubleTime()), ignoreTimeScale);
}

int TimerSys::AddRepeatTimerEvent(const CallBack& callBack, float interval, int repeatTime, bool fireImmeditely,
                                  bool ignoreTimeScale, float changeRatio) {
  if (fireImmeditely) {
    call(callBack, -1);
    --repeatTime;
  }
  return repeatTime == 0 ? 0 : AddTimer(callBack, interval, repeatTime, ignoreTimeScale, changeRatio);
}

int TimerSys::AddFrames(FrameEvent event) {
  event.m_isLockStepState = isLockStepRunning();
  event.m_destFrame += frameOf(event.m_isLockStepState);
  const int seq = nextSeq();
  m_frames.Add(seq, std::move(event));
  return seq;
}

int TimerSys::AddFrameEvtByLeftFrame(const CallBack& callBack, int leftFrame) {
  return AddFrames({.m_callBack = callBack, .m_destFrame = leftFrame, .m_repeateTime = 1});
}

int TimerSys::AddRepeatFrameEvent(const CallBack& callBack, int interval, int repeatTime, bool fireImmeditely,
                                  int lastFrame, const CallBack& cbe) {
  if (fireImmeditely) call(callBack, -1);
  const bool isOver = lastFrame != 0 ? Clock::frameCount() >= lastFrame : fireImmeditely && repeatTime == 1;
  if (isOver) {
    call(cbe, -1);
    return 0;
  }
  if (lastFrame == 0 && fireImmeditely) --repeatTime;
  return AddFrames({callBack, cbe, interval, lastFrame, interval, repeatTime, false});
}

int TimerSys::AddWaitUntilEvent(const CallBack& callback, const Predicate& waitUntil) {
  if (waitUntil()) {
    call(callback, -1);
    return 0;
  }
  const int seq = nextSeq();
  m_waits.Add(seq, {callback, waitUntil});
  return seq;
}

void TimerSys::UpdateLogic(VInt) {
  m_timers.Pass([this](int seq, TimerEvent& event) { return FireTimer(seq, event); });
  m_frames.Pass([this](int seq, FrameEvent& event) { return FireFrame(seq, event); });
  m_waits.Pass([this](int, WaitUntilEvent& event) { return FireWait(event); });
  UpdateCheckTime();
}

bool TimerSys::FireTimer(int seq, TimerEvent& event) {
  const VInt now = event.m_isRealTime ? VInt(static_cast<float>(Clock::realTime())) : GameActorMgr::m_fActorTime();
  if (now < event.m_destTime) return false;
  guard([&] { call(event.m_callBack, seq); });
  if (event.m_repeateTime > 0 && --event.m_repeateTime == 0) return true;
  // Counted from the time at which it was due: late passes cause no drift.
  event.m_interval *= event.m_changeRatio;
  event.m_destTime += event.m_interval;
  return false;
}

bool TimerSys::FireFrame(int seq, FrameEvent& event) {
  if (frameOf(event.m_isLockStepState) < event.m_destFrame) return false;
  guard([&] { call(event.m_callBack, seq); });
  const bool isCounted = event.m_lastFrame == 0;
  const bool isLastCall = isCounted && event.m_repeateTime >= 0 && --event.m_repeateTime <= 0;
  if (!isLastCall) event.m_destFrame += event.m_interval;
  if (!isLastCall && (isCounted || event.m_destFrame <= event.m_lastFrame)) return false;
  // It is over, also when the end callback fails.
  m_frames.Remove(seq);
  call(event.m_callBackEnd, isCounted ? -1 : seq);
  return false;
}

bool TimerSys::FireWait(WaitUntilEvent& event) {
  if (!event.m_waitUnitl()) return false;
  guard([&] { call(event.m_callBack, -1); });
  return true;
}

void TimerSys::UpdateCheckTime() {
  if (!m_beginSendHeart) return;
  const double now = GetCurrentDoubleTime(), last = m_lastCheckLegalTime;
  // The player may have set the device's clock back.
  if (now - last < kHeartDeltaTime && now >= last) return;
  SendHeartPackage();
  m_lastCheckLegalTime = GetCurrentDoubleTime();
}

void TimerSys::Init() {
  if (std::exchange(m_hasInit, true)) return;
  m_random5AMOffsetTime = Random::range(1, 11);
}

void TimerSys::Update() {
  FollowDevice();
  if (!isLockStepRunning()) UpdateLogic(VInt(Clock::delta()));
}

void TimerSys::Reset() {
  m_timers.Clear();
  m_beginSendHeart = false;
}

void TimerSys::Add5AMEvent() {
  const int generation = ++m_seq;
  const auto again = [this](int) { Add5AMEvent(); };
  AddTimerEventByDestTime(
      [this, generation, again](int) {
        // Another login has armed the event anew.
        if (m_seq == generation) AddTimerEventByLeftTime(again, 1, true);
      },
      GetUtcTime(false, 5, 0, m_random5AMOffsetTime), true);
}

}  // namespace brelm

#include "core/time/TimerSys.h"

#include "core/time/ActorClock.h"
#include "core/time/GameTime.h"
#include "core/time/LockStep.h"
#include "engine/base/Random.h"
#include "engine/base/SharedLogic.h"
#include "engine/scene/Clock.h"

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

int frameOf(bool isLockStepState) { return isLockStepState ? LockStep::ServerFrame() : Clock::frameCount(); }

VInt nowFor(const TimerSys::TimerEvent& event) {
  return event.IsRealTime() ? GameTime::ToLogic(Clock::realTime()) : ActorClock::Now();
}

void call(const TimerSys::CallBack& callBack, int seq) {
  if (callBack) callBack(seq);
}

}  // namespace

std::unique_ptr<TimerSys::TimerEvent> TimerSys::GetTimerEvent(const CallBack& callBack, float interval, int repeatTime,
                                                              bool ignoreTimeScale, float changeRatio) {
  auto event = m_timers.Get({.m_callBack = callBack,
                             .m_interval = VInt(interval),
                             .m_changeRatio = VInt(changeRatio),
                             .m_seq = nextSeq(),
                             .m_repeateTime = repeatTime,
                             .m_ignoreTimeScale = ignoreTimeScale,
                             .m_isLockStepState = LockStep::IsRunning()});
  event->m_destTime = nowFor(*event) + event->m_interval;
  return event;
}

std::unique_ptr<TimerSys::FrameEvent> TimerSys::GetFrameEvent(const CallBack& callBack, int destFrame, int interval,
                                                              int repeatTime, int lastFrame, const CallBack& cbe) {
  const bool isLockStepState = LockStep::IsRunning();
  return m_frames.Get({.m_callBack = callBack,
                       .m_callBackEnd = cbe,
                       .m_destFrame = destFrame + frameOf(isLockStepState),
                       .m_lastFrame = lastFrame,
                       .m_interval = interval,
                       .m_seq = nextSeq(),
                       .m_repeateTime = repeatTime,
                       .m_isLockStepState = isLockStepState});
}

std::unique_ptr<TimerSys::WaitUntilEvent> TimerSys::GetWaitUntilEvent(const CallBack& callback,
                                                                      const Predicate& waitUntil) {
  return m_waits.Get({callback, waitUntil, nextSeq(), LockStep::IsRunning()});
}

int TimerSys::AddTimerEventByLeftTime(const CallBack& callBack, float leftTime, bool ignoreTimeScale) {
  return AddTimerEvent(GetTimerEvent(callBack, leftTime, 1, ignoreTimeScale, 1));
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
  if (repeatTime == 0) return 0;
  return AddTimerEvent(GetTimerEvent(callBack, interval, repeatTime, ignoreTimeScale, changeRatio));
}

int TimerSys::AddFrameEvtByLeftFrame(const CallBack& callBack, int leftFrame) {
  return AddFrameEvent(GetFrameEvent(callBack, leftFrame, 0, 1, 0, nullptr));
}

int TimerSys::AddRepeatFrameEvent(const CallBack& callBack, int interval, int repeatTime, bool fireImmeditely,
                                  int lastFrame, const CallBack& cbe) {
  if (fireImmeditely) call(callBack, -1);
  const bool isOver = lastFrame != 0 ? frameOf(LockStep::IsRunning()) >= lastFrame : fireImmeditely && repeatTime == 1;
  if (isOver) {
    call(cbe, -1);
    return 0;
  }
  if (lastFrame == 0 && fireImmeditely) --repeatTime;
  return AddFrameEvent(GetFrameEvent(callBack, interval, interval, repeatTime, lastFrame, cbe));
}

int TimerSys::AddWaitUntilEvent(const CallBack& callback, const Predicate& waitUntil) {
  if (waitUntil()) {
    call(callback, -1);
    return 0;
  }
  return AddWaitUntilEvent(GetWaitUntilEvent(callback, waitUntil));
}

void TimerSys::UpdateLogic(VInt) {
  m_isBattleHeld = LockStep::IsInterrupted();
  const auto due = [this](auto fire) {
    return [this, fire](auto& event) {
      if (event.m_isLockStepState) return !m_isBattleHeld && (this->*fire)(event);
      // Made outside of the battle, it is no part of it.
      const SharedLogic::ForTheView ownAffair;
      return (this->*fire)(event);
    };
  };
  m_timers.Pass(due(&TimerSys::FireTimer));
  m_frames.Pass(due(&TimerSys::FireFrame));
  m_waits.Pass(due(&TimerSys::FireWait));
  UpdateCheckTime();
}

bool TimerSys::FireTimer(TimerEvent& event) {
  if (nowFor(event) < event.m_destTime) return false;
  guard([&] { call(event.m_callBack, event.m_seq); });
  if (event.m_repeateTime > 0 && --event.m_repeateTime == 0) return true;
  // Counted from the time at which it was due: late passes cause no drift.
  event.m_interval *= event.m_changeRatio;
  event.m_destTime += event.m_interval;
  return false;
}

bool TimerSys::FireFrame(FrameEvent& event) {
  // Nobody counts the frames of a battle that is over, and those of the next are others.
  if (event.m_isLockStepState && LockStep::Current().stage == ENLockStepStage::None) return true;
  if (frameOf(event.m_isLockStepState) < event.m_destFrame) return false;
  guard([&] { call(event.m_callBack, event.m_seq); });
  const bool isCounted = event.m_lastFrame == 0;
  const bool isLastCall = isCounted && event.m_repeateTime >= 0 && --event.m_repeateTime <= 0;
  if (!isLastCall) event.m_destFrame += event.m_interval;
  if (!isLastCall && (isCounted || event.m_destFrame <= event.m_lastFrame)) return false;
  // It is over, also when the end callback fails.
  m_frames.Remove(event.m_seq);
  call(event.m_callBackEnd, isCounted ? -1 : event.m_seq);
  return false;
}

bool TimerSys::FireWait(WaitUntilEvent& event) {
  if (!event.m_waitUnitl()) return false;
  guard([&] { call(event.m_callBack, -1); });
  return true;
}

void TimerSys::UpdateCheckTime() {
  if (!m_sendHeart) return;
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
  if (!LockStep::IsRunning()) UpdateLogic(VInt(Clock::delta()));
}

void TimerSys::Reset() {
  m_timers.Clear();
  m_sendHeart = nullptr;
}

void TimerSys::Add5AMEvent() {
  // Every login arms it anew.
  RemoveTimerEvt(m_5AMTimer);
  const auto renew = [this](int) { m_5AMTimer = AddTimerEventByLeftTime([this](int) { Add5AMEvent(); }, 1, true); };
  m_5AMTimer = AddTimerEventByDestTime(renew, GetUtcTime(false, 5, 0, m_random5AMOffsetTime), true);
}

}  // namespace brelm

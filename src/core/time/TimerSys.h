#pragma once
#include "core/systems/TCoreSystem.h"
#include "core/time/ServerDateText.h"
#include "core/time/TimedEvents.h"
#include "math/VInt.h"

namespace brelm {

struct CSHeartBeat;
struct SCPackage;

/// Calls back later: after a time, after a number of frames, or as soon as something is true. It also keeps the
/// server's clock right.
///
///   m_timer = TimerSys::Instance()->AddTimerEventByLeftTime(bind(this, &Door::Close), 2.5f);
///   TimerSys::Instance()->RemoveTimerEvt(m_timer);
///
/// Every event has a number of its own, which its callback receives; 0 stands for none. Immediate calls and those of
/// wait-until events receive -1. Times run on the game clock, which slows and stops with the game, unless told to
/// ignore the time scale; in a lockstep battle they always do, and frames are the server's.
///
/// Of the events due in one pass timers come first, then frame events, then wait-until events, each kind beginning
/// with the one added last. What is added during the pass of its kind waits for the next. An error in a callback is
/// logged and the event counts as called; one in a predicate or an end callback ends the pass. Main thread only.
class TimerSys : public TCoreSystem<TimerSys>, public IUpdateable, public IResetable, public ServerDateText {
 public:
  using CallBack = Delegate<void(int seq)>;
  using Predicate = Delegate<bool()>;

  // ---- Timers, in seconds

  int AddTimerEventByLeftTime(const CallBack& callBack, float leftTime, bool ignoreTimeScale = false);
  /// At that server time, in seconds since 1970.
  int AddTimerEventByDestTime(const CallBack& callBack, int destTime, bool ignoreTimeScale = false);
  /// So many times, for ever with a negative count, each interval `changeRatio` times as long as the one before. With
  /// `fireImmeditely` the first time is now. 0 when no call is left to wait for.
  int AddRepeatTimerEvent(const CallBack& callBack, float interval, int repeatTime, bool fireImmeditely = false,
                          bool ignoreTimeScale = false, float changeRatio = 1);
  void RemoveTimerEvt(int seq) { RemoveTimerEvtHandle(seq); }

  // ---- Frame events

  int AddFrameEvtByLeftFrame(const CallBack& callBack, int leftFrame);
  /// Up to the frame `lastFrame`, or, if that is 0, so many times (for ever with a negative count). `cbe` hears of the
  /// end. 0 when no call is left to wait for.
  int AddRepeatFrameEvent(const CallBack& callBack, int interval, int repeatTime, bool fireImmeditely = false,
                          int lastFrame = 0, const CallBack& cbe = nullptr);
  void RemoveFrameEvtByLeftFrame(int seq) { RemoveFrameEvtByLeftFrameHandle(seq); }

  // ---- Wait-until events

  /// Now, and then 0, if the predicate holds already. Otherwise it is asked once per pass.
  int AddWaitUntilEvent(const CallBack& callback, const Predicate& waitUntil);
  void RemoveWaitUntilEvent(int seq) { RemoveWaitUntilEventHandle(seq); }

  /// One pass over all kinds, and the heartbeat. Called every frame or, while a lockstep battle runs, by every tick of
  /// its logic.
  void UpdateLogic(VInt VnTime);

  /// Of all three kinds.
  int WaitingCount() const { return m_timers.Count() + m_frames.Count() + m_waits.Count(); }

  // ---- The records behind the numbers
  //
  // A record is taken from the pool with the next number, and then either added or recycled. A negative count repeats
  // for ever. `m_isLockStepState`: it was made in a running lockstep battle, and follows that battle's clock.

  struct TimerEvent {
    CallBack m_callBack;
    VInt m_destTime, m_interval, m_changeRatio;
    int m_seq = 0, m_repeateTime = 0;
    bool m_ignoreTimeScale = false, m_isLockStepState = false;

    bool IsRealTime() const { return m_ignoreTimeScale && !m_isLockStepState; }
  };
  struct FrameEvent {
    CallBack m_callBack, m_callBackEnd;
    int m_destFrame = 0, m_lastFrame = 0, m_interval = 0, m_seq = 0, m_repeateTime = 0;
    bool m_isLockStepState = false;
  };
  struct WaitUntilEvent {
    CallBack m_callBack;
    Predicate m_waitUnitl;
    int m_seq = 0;
    bool m_isLockStepState = false;
  };

  std::unique_ptr<TimerEvent> GetTimerEvent(const CallBack& callBack, float interval, int repeatTime,
                                            bool ignoreTimeScale, float changeRatio);
  /// `destFrame` counts from now.
  std::unique_ptr<FrameEvent> GetFrameEvent(const CallBack& callBack, int destFrame, int interval, int repeatTime,
                                            int lastFrame, const CallBack& cbe);
  std::unique_ptr<WaitUntilEvent> GetWaitUntilEvent(const CallBack& callback, const Predicate& waitUntil);

  int AddTimerEvent(std::unique_ptr<TimerEvent> event) { return m_timers.Add(std::move(event)); }
  int AddFrameEvent(std::unique_ptr<FrameEvent> event) { return m_frames.Add(std::move(event)); }
  int AddWaitUntilEvent(std::unique_ptr<WaitUntilEvent> event) { return m_waits.Add(std::move(event)); }

  void RecycleTimerEvent(std::unique_ptr<TimerEvent> event) { m_timers.Recycle(std::move(event)); }
  void RecycleFrameEvent(std::unique_ptr<FrameEvent> event) { m_frames.Recycle(std::move(event)); }
  void RecycleWaitUntilEvent(std::unique_ptr<WaitUntilEvent> event) { m_waits.Recycle(std::move(event)); }

  /// From now on the event is not called and not found, also within a pass.
  void RemoveTimerEvtHandle(int seq) { m_timers.Remove(seq); }
  void RemoveFrameEvtByLeftFrameHandle(int seq) { m_frames.Remove(seq); }
  void RemoveWaitUntilEventHandle(int seq) { m_waits.Remove(seq); }

  /// None for a number that is not scheduled. The record serves another event once this one is over.
  TimerEvent* GetTimerEventBySeq(int seq) { return m_timers.Find(seq); }
  FrameEvent* GetFrameEventBySeq(int seq) { return m_frames.Find(seq); }
  WaitUntilEvent* GetWaitUntilEventBySeq(int seq) { return m_waits.Find(seq); }

  // ---- The server's clock

  using HeartAnswer = Delegate<void(const Ptr<SCPackage>& msg)>;
  /// Sends a heartbeat and hands over its answer, or its failure.
  using HeartSender = Delegate<void(const HeartAnswer& answered, const HeartAnswer& failed)>;
  /// Begins to ask the server for its time every ten seconds, through whoever is linked with it.
  void BeginSendHeart(const HeartSender& sender) { m_sendHeart = sender; }
  void SendHeartPackage();
  /// The one heartbeat record of the process. Requests go out without it.
  static const Ptr<CSHeartBeat>& GetTimeHeart();
  /// The answer to a heartbeat that was sent at that local time, in milliseconds.
  void OnHeartbeat(const Ptr<SCPackage>& msg, double sendTime);
  /// The server refused it, or did not answer. It may tell the time all the same.
  void OnHeartbeatFailed(const Ptr<SCPackage>& msg);
  /// Half the time that the last heartbeat took, in milliseconds; -1 when it failed or there was none.
  int64_t NetDelayTime() const { return m_netDelayTime; }
  void SetDelayTime(int64_t delayTime);
  /// Keeps a timer armed for a few seconds past 05:00 server time, every day anew.
  void Add5AMEvent();

  // ---- Called by the system manager

  void Init() override;
  void Update() override;
  /// The player has logged out: timers are dropped, heartbeats stop.
  void Reset() override;

 private:
  /// A lockstep battle waits for its link, and its events with it.
  bool m_isBattleHeld = false;

  bool FireTimer(TimerEvent& event);
  bool FireFrame(FrameEvent& event);
  bool FireWait(WaitUntilEvent& event);
  void UpdateCheckTime();

  TimedEvents<TimerEvent> m_timers;
  TimedEvents<FrameEvent> m_frames;
  TimedEvents<WaitUntilEvent> m_waits;

  int m_5AMTimer = 0;
  int m_random5AMOffsetTime = 1;
  bool m_hasInit = false;
  HeartSender m_sendHeart;
  int64_t m_netDelayTime = -1;
  /// Server time of the last heartbeat, in seconds.
  double m_lastCheckLegalTime = 0;
};

}  // namespace brelm

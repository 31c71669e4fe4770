#pragma once
#include <deque>

#include "core/systems/TCoreSystem.h"
#include "core/time/LockStep.h"
#include "schema/enums/LockStepActionType.h"

namespace brelm {

struct CSPackageBody;
struct FrameDataSyncItem;
struct FrameSyncItem;
struct LockStepData;
struct SCPackage;

/// The frame loop of a lockstep battle. The server sends one stream to all clients: the actions of a frame, a marker,
/// the actions of the next. The marker of frame F runs the logic of frame F + 1; so actions are applied between two
/// frames, at the same place everywhere.
///
/// A client that joins or returns first fetches the frames that it has missed, and works them off a few per rendered
/// frame. Until one that joins has reached the first frame that came live, it is in the starting phase: the battle is
/// replayed unseen and unheard. Main thread only, but for `SendAttack`.
class LockStepNetMsgLogic : public TCoreSystem<LockStepNetMsgLogic>, public IUpdateable {
 public:
  /// The length of a logic frame in seconds.
  static constexpr VInt m_fLockStepTime = LockStep::FRAME_TIME;
  static constexpr int m_serverFPS = 30;
  /// So many frames may always run within one rendered frame.
  static constexpr int MAX_SPEED_UP_RATE = 8;

  // ---- For battle logic

  /// The frame whose logic ran last; 0 before the first.
  static int GetCurServerFrame() { return LockStep::ServerFrame(); }
  static bool IsInStartingPhase();
  /// The frames that were missed before the last connect have not all run yet. What they show is the past: nobody is to
  /// be told of it as news.
  static bool IsCatchingUp();
  /// More than 16 frames have come and not run yet.
  static bool IsChasingFrame();
  /// The channel works, so what the hero does ahead of the server will reach it.
  static bool CheckCanPreMove();

  /// Each tells whether the action is on its way: while the channel is unusable it is dropped.
  static bool SendClientAction(LockStepActionType type, const LockStepData& data, bool recordLastAction = true);
  static bool SendClientAction(LockStepActionType type, int64_t uid, const Ptr<CSPackageBody>& body,
                               bool recordLastAction);
  static bool SendClientAction(const Ptr<CSPackageBody>& body);
  /// Another after each connect. What went out before may never have arrived: news that is told once is told again.
  static int ConnectNumber();

  /// The rendered frame's time over the length of a logic frame.
  VInt m_viewLogicDeltaTimeRatio = VInt::One;

  // ---- For the channel

  void InitFrame();
  /// Before the channel connects. A reconnect keeps what has run and what waits.
  void PreConnect();
  void OnRecvFrameSync(const Ptr<SCPackage>& msg);
  /// Forgets the battle, and releases the LockStepManager.
  void Clear();

  // ---- For developers

  /// Runs the logic of that frame, as the marker before it does.
  void _OnNextFrame(int frame);
  float SCFPS() const { return m_SCFPS; }
  float GetCSFrame();
  float GetCSFrame(int clientFPS);
  /// Stations of the hero's attack, from the key to the screen. `SendAttack` comes from the channel's send thread.
  static void BeginSendAttack();
  static void SendAttack();
  static void OnRecvAttack();
  static void OnRunAttack();
  static void OnPlayAttack();
  static std::string MakeDelay();

  void Init() override;
  void Release() override;
  void Update() override;

 private:
  enum class LSConnectStage { UnSync, WaitSync, Finish };
  using Items = std::deque<Ptr<FrameSyncItem>>;
  using Frames = List<Ptr<FrameDataSyncItem>>;

  bool _OnRecv(const Ptr<FrameSyncItem>& item);
  void _OnFrameSync(const Ptr<FrameSyncItem>& item);
  void _Tick();
  bool _WaitFrame(int frame);
  void _NextAction(const Ptr<FrameSyncItem>& item);
  void _Reset();
  void AwaitFirstMarker();
  void LeaveStartingPhase();
  float KeepCSFrame(float value);

  void _GetFrameState();
  void OnFrameState(const Ptr<SCPackage>& msg, int64_t seq);
  void OnFrameStateFailed();
  /// Throws for bytes that are no run of frames.
  static Frames _UnPackStateFrames(std::string_view blob, int64_t seq);
  void _SyncFrameState(const Frames& frames);

  int m_clientFPS = 60;
  float m_SCFPS = 0;
  int m_curClientFrame = 0;
  bool m_isInStartingPhase = false;
  /// The first that came live on this link; -1 until a marker has told.
  int m_startingPhaseFrame = -1;
  LSConnectStage m_connectStage = LSConnectStage::UnSync;
  /// Counts connects, so that the reply to an earlier one's request is known as stale.
  int m_connectNumber = 0;

  /// Where the next item that arrives belongs; the frame is -1 until a marker has told.
  int m_recvFrame = -1, m_recvIndex = 0;
  /// Of the last item that went into the queue.
  int m_runFrame = 0, m_runIndex = -1;
  /// Frames run since the last update began.
  int m_currentCFReciveSvrFrameCount = 0;
  /// What has come live while the missed frames are being fetched.
  Items m_TempActions;
  Items m_FrameItems;

  int m_lastGetCSFrame = 0;
  float m_CSFrame = 0;
};

}  // namespace brelm

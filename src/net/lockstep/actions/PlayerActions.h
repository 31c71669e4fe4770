#pragma once
#include "math/VInt3.h"
#include "net/lockstep/actions/LockStepAction.h"

namespace brelm {

/// Where a player's card is and faces. It is the only way in which the logic position of such a card follows its
/// player.
class LockStepMoveDir : public LockStepAction {
 public:
  /// Degrees in one step of an angle code.
  static constexpr float ANGLE_SCALE = 2;
  /// -90 to 90 from +z towards +x; 185 for no direction.
  static int GetFaceAngleByDir(const Vector3& dir);
  static Vector3 GetFaceDirByAngle(int angle);

  Ptr<CSPackageBody> GetActionString(const LockStepData& info, LockStepActionType eType) override;
  void RefreshAction(const LockStepActionData& info, int frame) override;
  void Release() override;
  void UpdateLogic(int frame) override;

  /// Seconds that the last timed report of our own took to come back.
  float GetMoveRequestDelay() const { return m_moveRequestDelay; }
  /// Seconds since we sent the timed report, or since that player's last one came. Far below 0 after a stop.
  float GetCurrentMoveRequestDelay(int64_t rid) const;
  void CheckMoveRequestDelay(const LockStepActionData& info);
  /// By that player's last report, which all clients know.
  static bool IsMoving(int64_t rid);
  /// From the server's word for it until he stops or is stopped; his own client is ahead of that.
  bool IsSprinting(int64_t rid) const { return m_sprinters.contains(rid); }
  void BeginSprint(const CardActor& card);
  /// The others take this player for moving, and no stop is on its way to them.
  bool OwesStop(int64_t rid) const;

 private:
  static constexpr float DEFAULT_DELAY = 0.1f;

  bool m_isWaitingRequest = false;
  /// By its position the timed report is known again.
  int m_checkPosX = 0, m_checkPosZ = 0;
  int m_checkFaildCnt = 0;
  double m_checkRequestSendSec = 0;
  float m_moveRequestDelay = DEFAULT_DELAY;
  OrderedMap<int64_t, double> m_playerMoveDelay;
  OrderedSet<int64_t> m_movingPlayers, m_sprinters;
  /// The connect on which our last word was a stop; -1 if it was something else.
  int m_stopSentOn = -1;
};

class LockStepSkill : public LockStepAction {
 public:
  Ptr<CSPackageBody> GetActionString(const LockStepData& info, LockStepActionType eType) override;
  void RefreshAction(const LockStepActionData& info, int frame) override;
};

class LockStepRollUp : public LockStepAction {
 public:
  Ptr<CSPackageBody> GetActionString(const LockStepData& info, LockStepActionType eType) override;
  void RefreshAction(const LockStepActionData& info, int frame) override;
};

class LockStepBlock : public LockStepAction {
 public:
  Ptr<CSPackageBody> GetActionString(const LockStepData& info, LockStepActionType eType) override;
  void RefreshAction(const LockStepActionData& info, int frame) override;
  void Release() override { m_fNextBlockTime = VInt::zero; }

  /// The actor time until which the local player may not block again.
  VInt m_fNextBlockTime;
};

class LockStepAntiSkill : public LockStepAction {
 public:
  Ptr<CSPackageBody> GetActionString(const LockStepData& info, LockStepActionType eType) override;
  void RefreshAction(const LockStepActionData& info, int frame) override;
};

/// Every client reports every card's death; the first report counts.
class LockStepPlayerDead : public LockStepAction {
 public:
  Ptr<CSPackageBody> GetActionString(const LockStepData& info, LockStepActionType eType) override;
  void RefreshAction(const LockStepActionData& info, int frame) override;
  void Release() override { m_lastDeadFrameDic.clear(); }

 private:
  /// For each player, or each card of a player: the frame in which its last death was seen.
  OrderedMap<int64_t, int> m_lastDeadFrameDic;
};

class LockStepRevive : public LockStepAction {
 public:
  Ptr<CSPackageBody> GetActionString(const LockStepData& info, LockStepActionType eType) override;
  void RefreshAction(const LockStepActionData& info, int frame) override;
};

class LockStepSwitchCard : public LockStepAction {
 public:
  Ptr<CSPackageBody> GetActionString(const LockStepData& info, LockStepActionType eType) override;
  void RefreshAction(const LockStepActionData& info, int frame) override;
  void Release() override;
  /// A request that has led to nothing does not hold up the next for long.
  void UpdateView(int frame) override;

  /// No request is on its way, so one may be sent.
  bool m_isPushSwitch = true;

 private:
  int m_nSwitchBeginFrame = 0;
};

/// Small changes to one card; see LockStepMonsterGenerateData.
class LockStepMonsterGenerate : public LockStepAction {
 public:
  Ptr<CSPackageBody> GetActionString(const LockStepData& info, LockStepActionType eType) override;
  void RefreshAction(const LockStepActionData& info, int frame) override;
};

class LockStepSurrender : public LockStepAction {
 public:
  Ptr<CSPackageBody> GetActionString(const LockStepData& info, LockStepActionType eType) override;
  void RefreshAction(const LockStepActionData& info, int frame) override;
};

/// In internal builds the clients show each other a hash of the battle now and then. The first difference is reported.
class LockStepFrameHashCode : public LockStepAction {
 public:
  Ptr<CSPackageBody> GetActionString(const LockStepData& info, LockStepActionType eType) override;
  void RefreshAction(const LockStepActionData& info, int frame) override;
  void Release() override;

 private:
  /// The first hash of each frame: all others must equal it.
  OrderedMap<int, int64_t> m_frameHashDic;
  bool m_needCheck = true;
};

}  // namespace brelm

#pragma once
#include "math/VInt.h"

namespace brelm {

struct AreaDetailInfo;
struct SCPackage;

/// The clock of a PvP battle, its kill streaks, and the players' coming and going.
class LockStepBattleField : public Object {
 public:
  // Seconds. Total and left are -1 before the start.
  int BattleEndTime() const { return m_battleEndTime; }
  VInt BattleTotalTime() const { return m_battleTotalTime; }
  VInt BattleLeftTime() const { return m_battleLeftTime; }
  VInt BattlePassTime() const { return m_battleTotalTime - m_battleLeftTime; }
  /// Without the time for preparation.
  VInt BattleRealPassTime() const;

  void OnBattleStart(int seconds);
  /// Announces every whole second, and the end once.
  void UpdateLogic(VInt deltaTime);
  void ClearBattleData();

  /// A streak lasts until its player is killed.
  void HandleKillPush(int64_t killerRid, int64_t victimRid, const List<int>& assistCardIDs);

  void PlayerEnter(const Ptr<AreaDetailInfo>& info);
  void PlayerQuit(int64_t rid);
  void CreatePlayer();
  /// Opens every door of the scene.
  void DestroyPvpDoors();
  void HandleForceQuitPush(const Ptr<SCPackage>& msg);

 private:
  struct KillInfoData {
    VInt firstKillTime;
    List<int64_t> killedList;
    OrderedMap<int64_t, int> killedAndTimesDic;
  };

  int m_battleEndTime = 0;
  bool m_isBattleStarted = false;
  int m_lastSendEvtSec = -1;
  VInt m_battlePrepareTime;
  VInt m_battleTotalTime = VInt::negativeOne, m_battleLeftTime = VInt::negativeOne;
  OrderedMap<int64_t, KillInfoData> m_killerDic;
};

}  // namespace brelm

#pragma once
#include "battle/flow/SceneModeComponent.h"
#include "schema/enums/PvpCamp.h"

namespace brelm {

class CardActor;

/// The stronghold as the interface shows it.
struct StrongHoldUpdateData : Object {
  void Clear() { *this = {}; }

  int m_occupiesProgress = 0, m_holdOwner = 0, m_curHoldResource = 0;
  int m_bluePlayerEnterCnt = 0, m_redPlayerEnterCnt = 0;
};

struct BattlePVP3V3ScoreData {
  PvpCamp m_pvpCamp = PvpCamp::None;
  int m_killScore = 0, m_damageScore = 0, m_strongholdScore = 0;
  int64_t m_rid = 0;
  int64_t m_lastCalcScoreDamage = 0;
};

/// Two camps on a battlefield: the countdown before the fight, the queue of the dead, the stronghold and the scores.
///
/// The camp with more players inside holds the stronghold. It first fills the occupation bar, then gathers resource,
/// a step each second; 100 end the battle.
class SceneBattlePvPComponent : public SceneModeComponent {
 public:
  void Leave() override;
  void InitGameScene() override;
  void UpdateLogic(const VInt& deltaTime) override;

  int GetResourceScoreByCamp(PvpCamp camp) const;
  /// Null for a player whose cards have not come yet.
  const BattlePVP3V3ScoreData* GetPlayerScore(int64_t rid) const { return m_round.m_playerScoreDic.get(rid); }

 private:
  struct PlayerReviveData {
    int64_t m_rid;
    VInt m_leftTime;
  };
  struct StrongholdTeamOccupyData {
    int m_curResource = 0, m_lastCalcScoreResource = 0;
    bool m_haveShownNotify = false;
    /// The camp's cards inside, by unique id, with their players.
    OrderedMap<int64_t, int64_t> m_enterPlayers;
  };
  /// All that begins anew with a round.
  struct Round {
    int m_lastCountDownSec = -1, m_lastReviveCountDownSec = -1;
    List<PlayerReviveData> m_playerReviveWaitInfo;
    OrderedMap<int64_t, BattlePVP3V3ScoreData> m_playerScoreDic;
    StrongholdTeamOccupyData m_blueTeamStrongholdData, m_redTeamStrongholdData;
    PvpCamp m_holdOwner = PvpCamp::None;
    int m_occupiesProgress = 0;
    VInt m_updateStrongHoldTime;
  };

  void EnterLogic() override;
  /// The other players do not wait, so neither does this.
  bool WaitsForPreload() const override { return false; }
  void OnHandleGBKBattleInfoReset(EventArg, EventArg);
  void HandleSceneFinish(EventArg, EventArg) { CompleteLevel(); }

  void HandleBattleStart(EventArg, EventArg);
  void UpdateCountDown(VInt deltaTime);

  void HandlePlayerDeath(EventArg killer, EventArg fallen);
  void UpdateRevive(VInt deltaTime);

  StrongholdTeamOccupyData* StrongholdOf(PvpCamp camp);
  void OnPlayerEnterStronghold(EventArg card, EventArg isInside);
  void HandlePlayerQuit(EventArg rid, EventArg);
  void SetInStronghold(const CardActor& card, bool isInside);
  void RefreshHolder();
  void UpdateStrongholdResource(VInt deltaTime);
  void GatherResource(StrongholdTeamOccupyData& holder);
  void SendUpdateStronghold();

  void OnCreateTeamFightCards(EventArg rid, EventArg actors);
  void OnPlayerDamageChange(EventArg rid, EventArg total);
  void AddPlayerKillScore(int64_t rid);
  void AddPlayerDamageScore(int64_t rid, int64_t total);
  void AddPlayerStrongholdScore(PvpCamp camp, int resource);
  static void SendPlayerScore();

  int m_defaultDeathTime = 5, m_deathTimeAdd = 2;
  int m_resourceProgressAdd = 2, m_ocupiesProgressAdd = 20;
  int m_strongHoldScoreCoef = 5, m_killScoreCoef = 50, m_damageScoreCoef = 100;

  /// Counts down while it is above 0.
  VInt m_prepareTime = VInt::negativeOne;
  Round m_round;
  Ptr<StrongHoldUpdateData> m_strongHoldUpdateData = make<StrongHoldUpdateData>();
};

}  // namespace brelm

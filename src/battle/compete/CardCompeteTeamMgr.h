#pragma once
#include <optional>

#include "battle/compete/CardCompeteTeam.h"
#include "core/events/EventArg.h"
#include "core/systems/TSingleton.h"
#include "math/VInt.h"

namespace brelm_resource {
struct BossRoomItem;
}

namespace brelm {

class BaseSceneActor;
class CardActor;
class InstanceObject;
struct AreaBoxItem;

/// Two numbers for the scripts: a role id and its box, or an item and its count.
struct NumberPair : Object {
  NumberPair(int64_t x = 0, int64_t y = 0) : x(x), y(y) {}

  int64_t x, y;
};

/// The rules of a boss room. Every player fights the boss, attacks another player or follows one; who hits the boss
/// first owns it until he falls. After the fight each may pick up one box.
///
/// All of it happens in the logic tick and alike on every client. Only tips, colours and the lock target depend on who
/// the local player is. What cannot be done is ignored in silence.
class CardCompeteTeamMgr : public TSingleton<CardCompeteTeamMgr> {
 public:
  enum class RoomState { None = 0, Fight = 1, PickBox = 2, GameOver = 3 };

  void OnEnter();
  void UpdateLogic(VInt deltaTime);
  void OnLeave();
  /// A player has entered the room, also again.
  void OnCreateTeamFightCards(int64_t rid);
  /// A new team, which the room does not know yet.
  static Ptr<CardCompeteTeam> GetTeam(int64_t rid);
  static Ptr<CardCompeteTeam> GetTeam(SceneActor& boss);
  /// From nobody, and stacked so many times.
  static void AddBuffToTarget(SceneActor* actor, int buffId, int count = 0);

  // ---- What the local player wants; it comes back to all as one of the actions below

  void SendBossRoomOperation(int eType, int64_t opPlayer, int64_t targetPlayer);
  void SendBossRoomPickUpBox(int box_serial_id);
  void SendRebirthPlayer();

  void OnAttackAction(int64_t attacker, int64_t beAttacker);
  void OnCancelAttackAction(int64_t attacker, int64_t beAttacker);
  void OnCombineAction(int64_t opPlayer, int64_t beCombiner);
  void OnCancelCombineAction(int64_t opPlayer, int64_t beCombiner);
  void OnPlayerPickUpBoxAction(int64_t rid, int64_t boxID);
  /// The boxes that the server has for this room.
  void ReFillBoxItemDic(const List<Ptr<AreaBoxItem>>& dataList);

  // ---- For camps and AI

  /// None outside the fight and for a player who is out.
  SceneActor* GetTargetByRid(int64_t rid) const;
  SceneActor* GetTargetByActor(SceneActor* actor);
  /// The boss keeps its target while that goes on hitting it, and else draws another.
  SceneActor* GetCurrentTarget();
  bool CheckIsEnemy(SceneActor* actor, SceneActor* checkActor, bool bReverseCheck = false) const;
  /// Adds a player and those who follow him; for the boss its owner.
  List<SceneActor*>& GetTeamMemberByActor(SceneActor* actor, List<SceneActor*>& result) const;
  CardCompeteTeam* GetTeamByRid(int64_t rid) const;
  CardCompeteTeam* BossTeam() const { return m_room.bossTeam.get(); }
  CardCompeteTeam* BossOwner() const { return m_room._bossOwner; }

  // ---- For the scripts. Role id 0 is nobody.

  /// The local player's opponents come first.
  const List<int64_t>& GetAllPlayerRid() const { return m_room.allPlayers; }
  int64_t GetCurTargetRid(int64_t playerRid) const;
  int64_t GetCombineRid(int64_t playerRid) const;
  int64_t GetBossOwnerRid() const;
  /// 1 if the boss was killed, else 0; its owner; those who followed him.
  const List<int64_t>& GetResultData() const { return m_room.m_resultData; }
  bool CheckIsCombineTarget(int64_t rid, int64_t targetRid) const;
  bool IsEliminate(int64_t rid) const;
  bool HasPickedBox(int64_t rid) const { return m_room.m_PickBoxRecord.contains(rid); }
  int GetFightState() const { return static_cast<int>(m_room.m_roomState); }
  float GetOwnerBuffAdd() const;
  bool IsSameGuild(int64_t opRid, int64_t targetRid) const;
  bool IsMyLeader(int64_t rid) const;
  /// How often the local player's card has fallen.
  int RebirthCount() const { return m_room._rebirthCount; }

 private:
  struct Box {
    void RemoveEffect() const;

    int idx = 0;
    LifePtr<BaseSceneActor> actor;
    Ptr<InstanceObject> effect;
  };
  /// All that ends when the room is left. Boxes go by their key, room × 1000 + index.
  struct Room {
    RoomState m_roomState = RoomState::None;
    Ptr<brelm_resource::BossRoomItem> _currentBossRoomItem;
    int _killTimes = 0;
    Ptr<CardCompeteTeam> bossTeam;
    CardCompeteTeam* _bossOwner = nullptr;
    OrderedMap<int64_t, Ptr<CardCompeteTeam>> ridTeamMap;
    List<int64_t> allPlayers, m_outPlayers, m_resultData;
    int _rebirthCount = 0;
    bool _hasOperation = false;
    /// What is left of the present phase.
    VInt m_battleTotalTime = VInt::negativeOne;
    OrderedMap<int64_t, Box> m_boxDic;
    OrderedSet<int64_t> laidOutBoxes;
    OrderedMap<int64_t, Ptr<AreaBoxItem>> m_ServerPushBoxDic, m_PickBoxRecord;
    LifePtr<CardActor> bossTarget;
    VInt preAttackTime;
  };
  /// The two players of an action.
  struct Pair {
    CardCompeteTeam &own, &other;
  };

  /// None unless the fight is on and they are two players who are still in it.
  std::optional<Pair> PairOf(int64_t own, int64_t other) const;
  CardCompeteTeam* TeamOf(const Object* actor) const;
  void RemoveAllTarget(const CardCompeteTeam& target);
  void UpdateBossTarget(CardActor* attacker);
  void SetBossOwner(CardCompeteTeam* owner);
  void AddRoomBuff(SceneActor* actor) const;
  void SortPlayers();

  void OnPlayerCreated(EventArg rid, EventArg);
  void OnMonsterCreate(EventArg actor, EventArg);
  void OnBattleStart(EventArg seconds, EventArg totalTime);
  void OnActorAttacked(EventArg attacker, EventArg attacked);
  void OnCardActorFallDown(EventArg killer, EventArg fallen);
  void OnPlayerRebirth(EventArg card, EventArg);
  void OnSwitchCard(EventArg leaving, EventArg incoming);
  void OnPlayerDead(EventArg rid, EventArg);
  void OnPlayerOffline(EventArg rid, EventArg);
  void OnNpcDead(EventArg, EventArg);

  void ChangeRoomState(RoomState state, bool bossDead = false);
  void BattleOver(bool bossDead);
  void SetBossDead() const;
  void LayOutBoxes();
  void CreateBossRoomBox(int64_t key, const AreaBoxItem& pushed);
  void GameOver() const;

  Room m_room;
  int _playerEnterBuffId = 0, _ownerBuffId = 0;
  VInt _bossTargetDelta = 5, _pickBoxTime = 20;
  int m_canEnterPlayerCount = 10;
  int m_lastSendEvtSec = -1;
};

}  // namespace brelm

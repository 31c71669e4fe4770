#pragma once
#include "core/systems/TSingleton.h"
#include "core/time/LockStep.h"
#include "math/VInt.h"
#include "net/CNetDealerCB.h"
#include "schema/enums/LockStepActionType.h"

namespace brelm {

class LockStepAction;
class LockStepAntiSkill;
class LockStepBattleField;
class LockStepBlock;
class LockStepBossRoomAttack;
class LockStepBossRoomCancelAttack;
class LockStepBossRoomCancelCombine;
class LockStepBossRoomCombine;
class LockStepEnterBattle;
class LockStepFrameHashCode;
class LockStepLogFiles;
class LockStepMonsterDead;
class LockStepMonsterGenerate;
class LockStepMonsterTrap;
class LockStepMoveCamera;
class LockStepMoveDir;
class LockStepObjRefreshManager;
class LockStepPickUpBox;
class LockStepPlayerDead;
class LockStepRevive;
class LockStepRollUp;
class LockStepSkill;
class LockStepSurrender;
class LockStepSwitchCard;
class LockStepTrigger;
class SceneActor;

/// The last action that was sent about somebody.
struct LockStepActionRecord {
  int64_t m_uid = 0;
  int m_frame = 0;
  LockStepActionType m_actionType = LockStepActionType::eNone;
};

/// The battle that all its players' clients compute together: its actions, its clock, its collectibles, and the one
/// order in which all battle logic runs for a server frame (`UpdateSystemLogic`). Main thread only.
class LockStepManager : public TSingleton<LockStepManager> {
 public:
  /// In internal builds the clients exchange a hash of the battle this often.
  static constexpr int FRAMES_PER_HASH = 100;

  LockStepManager();
  ~LockStepManager() override;
  void Dispose() override;

  // ---- Frames

  /// Null for a type that clients do not send.
  LockStepAction* GetAction(LockStepActionType type) const;
  void UpdateActions(int frame);
  void UpdateSystemLogic(VInt deltaTime, int frame);
  /// Once per rendered frame.
  void UpdateView(int frameCount);
  /// The end of a battle. If the clients were found to differ, the log goes to the developers.
  void Release();
  void MarkSyncLost() { m_isSyncLost = true; }

  // ---- The area on the server

  void RegisterMsg();
  void RegisterHandleEvents() { m_cachePlayerHpList.clear(); }
  /// The server has closed an area; if it is ours, the battle is quit.
  void HandleClearLockStepConnect(const Ptr<SCPackage>& msg);
  void ExitLockStepArea(const NetMsgCallBack& callBack = nullptr);
  /// Role ids by the players' indices, which are all that their actions carry.
  OrderedMap<int, int64_t>& PlayerIndex() { return m_playerIndex; }

  // ---- The battle's log; see also LockStep::Log

  /// Only between entering a lockstep map and quitting its battle.
  void WriteFile(const std::string& fileName, const std::string& text);
  /// Nothing about a hero who fights by himself.
  void WriteFile(const std::string& fileName, const std::string& text, SceneActor* actor);
  void FlushFile();
  void AutoUploadDebugLog(const std::string& path);

  // ---- Deaths that the server decides

  void SetMonsterDeathByReceiveServerMsg(int64_t monsterID, int64_t killerRid);
  void SetActorDeath(SceneActor* actor, int64_t killerRid);
  bool isNeedServerCaulDead(int64_t actorID) const { return m_lgCaulDeadID.contains(actorID); }
  void AddNeedServerCaulDead(int64_t actorID);
  void ClearNeedServerList() { m_lgCaulDeadID.clear(); }
  SceneActor* GetKillerByDeadID(int64_t deadID) const;

  // ---- Odds and ends

  void SetActorLastActionRecord(int64_t uid, const LockStepActionRecord& record);
  LockStepActionRecord GetActorLastActionRecord(int64_t uid) const;
  float GetMoveRequestDelay() const;
  float GetCurrentMoveRequestDelay(int64_t rid) const;
  /// Whether the health differs enough from the last reported one; if so it counts as reported.
  bool CanSendHpToSer(int64_t rid, int hp, int cardID);
  void CachePlayerHP(int64_t rid, int hp, int cardID) { m_cachePlayerHpList[rid][cardID] = hp; }
  /// Seconds since the start, never 0.
  float GetEngineTime() const;
  bool CanMove() const { return true; }

  int m_areaType = 0, m_areaId = 0, m_voiceTeam = 0, m_createTime = 0;

  const Ptr<LockStepEnterBattle> m_EnterMap;
  const Ptr<LockStepBattleField> m_battleField;
  const Ptr<LockStepObjRefreshManager> m_objRefresh;

  Ptr<LockStepMoveDir> m_move;
  Ptr<LockStepSkill> m_skill;
  Ptr<LockStepRollUp> m_RollUp;
  Ptr<LockStepRevive> m_Revive;
  Ptr<LockStepPlayerDead> m_playerDead;
  Ptr<LockStepMonsterDead> m_monsterDead;
  Ptr<LockStepBlock> m_block;
  Ptr<LockStepSwitchCard> m_switchCard;
  Ptr<LockStepTrigger> m_trigger;
  Ptr<LockStepMonsterTrap> m_trap;
  Ptr<LockStepMonsterGenerate> m_monsterGenerate;
  Ptr<LockStepMoveCamera> m_cameraMove;
  Ptr<LockStepAntiSkill> m_antiSkill;
  Ptr<LockStepSurrender> m_surrender;
  Ptr<LockStepBossRoomAttack> m_bossRoomAttack;
  Ptr<LockStepBossRoomCancelAttack> m_bossRoomCancelAttack;
  Ptr<LockStepBossRoomCombine> m_bossRoomCombine;
  Ptr<LockStepBossRoomCancelCombine> m_bossRoomCancelCombine;
  Ptr<LockStepPickUpBox> m_lockStepPickUpBox;
  Ptr<LockStepFrameHashCode> m_frameHashCode;

 private:
  template <class T>
  void AddAction(LockStepActionType type, Ptr<T>& action);
  void SendFrameHashCode(int frame);

  OrderedMap<LockStepActionType, Ptr<LockStepAction>> m_actions;
  OrderedMap<int64_t, OrderedMap<int, int>> m_cachePlayerHpList;
  OrderedMap<int64_t, LockStepActionRecord> m_actorLastActionRecords;
  OrderedMap<int, int64_t> m_playerIndex;
  bool m_isSyncLost = false;
  const std::unique_ptr<LockStepLogFiles> m_logFiles;
  List<int64_t> m_lgCaulDeadID;
};

}  // namespace brelm

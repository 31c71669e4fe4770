#pragma once
#include "actors/components/SceneActorComponent.h"
#include "ai/AttackRing.h"
#include "ai/EAIStateType.h"
#include "ai/IUpdateManagerUpdateable.h"
#include "math/VInt3.h"

namespace engine {
class SceneObject;
}

namespace brelm {

class BrBehaviorTree;
class CCombo;
class CSkill;
class DropTriggerInterface;
class MonsterData;
struct HitEvent;
struct ReqMap;
struct ReqMapItem;

/// An enemy that the scan for a target has looked at.
struct TargetInfo {
  LifePtr<SceneActor> m_actor;
  /// From edge to edge, and the degrees by which it stands off the owner's facing.
  VInt m_distance = VInt::negativeOne, m_angle = VInt::negativeOne;
};

/// What one use of the pooled component changes; it is put back at once.
struct ActorBehaviorLife {
  /// Set when the actor comes into sight.
  SceneActor* m_sceneActor = nullptr;
  Ptr<MonsterData> m_md;
  VInt m_initTime;
  /// 0 is none.
  int AINumber = 0;
  /// The AI plays for somebody who has left a lockstep battle.
  bool OffLinePlayer = false;
  /// Whether the game let the AI act at its last tick.
  bool Runing = false;
  /// How many of the monsters in the ring around this actor have announced each move.
  int m_readyEnterMiddleAreaNum = 0, m_readyInAreaNum = 0, m_readyLeaveMiddleAreaNum = 0, m_readyLeaveInAreaNum = 0;

 protected:
  Ptr<SceneObject> m_AIBehavior;
  Ptr<BrBehaviorTree> m_aiAgent;
  BehaviorUpdateType m_updateType = BehaviorUpdateType::Low;
  /// Under which the manager knows this one: which id serves depends on the map, and that changes before actors go.
  int m_key = 0;
  bool m_isRegistered = false;
  bool m_enableAI = true, m_btloadSuc = false, m_isAutoBattle = false, m_inSight = false;
  bool m_needHandleThreat = false, m_forceCanBehavior = false, m_canUseNav = true;
  VInt m_stopNavTime = VInt::negativeOne;
  DropTriggerInterface* m_dropTriggerTask = nullptr;

  OrderedSet<int64_t> m_MiddleAreaActorIDSet, m_InAreaActorIDSet;

  LifePtr<SceneActor> m_SetAttackTarget, m_beHitTarget, m_lastRefreshTarget;
  List<TargetInfo> m_tempInfoList;
  int m_lastRefreshTargetFrame = -1;
  bool m_refreshSkillTarget = false;
};

/// Gives an actor its AI, and knows its target whether it has an AI or not.
///
///   in sight      registers with the BehaviorUpdateManager, unless a player steers the actor
///   started       chooses the AI number, loads that tree, takes an agent (BrBehaviorTree) from the pool
///   every pass    the agent's clock and watchers run; in its turn the tree is ticked, if the game lets it
///   out of sight  the agent goes back; the actor keeps its tree and goes on with it when it returns
///
/// What needs the agent does nothing while there is none.
class ActorBehaviorComponent : public SceneActorComponent, public IUpdateManagerUpdateable, public ActorBehaviorLife {
 public:
  ActorBehaviorComponent();
  ~ActorBehaviorComponent() override;

  /// Loads the trees of all monsters, NPCs and triggers of the map, so that no fight waits for one.
  static void PreloadAITree(const Ptr<ReqMap>& mapinfo);
  static void LoadMonsterAITree(int monsterID);
  static void PreLoadSceneTriggerAITree(const Ptr<ReqMapItem>& mapItem);

  /// Whether such a monster walks far by itself: on a path, behind somebody or along a route.
  static bool IsNeedNavPath(const Ptr<MonsterData>& md);
  bool IsNeedNavPath() const { return IsNeedNavPath(m_md); }

  // ---- As a component

  void Initialize() override;
  void OnActorInSight() override;
  void OnActorOutSight() override;
  void OnlyWhenActorDestory() override;
  void PreStore() override;
  void OnChangeCamp(int oldCamp) override;

  // ---- For the update manager and the agent

  /// Chooses, loads and starts the tree. False when the actor has no AI.
  bool InitBehavior();
  void UpdateFrameLogic(VInt deltaTime, VInt gameTime) override;
  bool UpdateManagerUpdate(VInt deltaTime) override;
  /// Lets the tree run, once it is there.
  void OnStartBehavior();

  // ---- The AI

  /// None until a tree has been loaded.
  BrBehaviorTree* AIAgent() const;
  bool IsAi() const { return static_cast<bool>(m_aiAgent); }
  /// Auto battle in a lockstep battle: it runs on its player's client alone, so no other actor may notice it.
  bool IsLocalPilot() const;
  bool EnableAI() const { return m_enableAI; }
  bool LoadSuc() const { return m_btloadSuc; }
  EAIStateType CurrentAIState() const;

  /// An AI that is switched off keeps its clock, but its tree stands still.
  void SetAIEnable(bool enableAI) { m_enableAI = enableAI; }
  void SetAIState(EAIStateType aiState);
  /// Both at once; `AS_None` leaves the state as it is.
  void HandleAIEvent(bool enableAI, EAIStateType aiState);
  /// Lets the AI act although the level's state would stop it.
  void HandleCanBehavior(bool canBehavior) { m_forceCanBehavior = canBehavior; }
  void HandleViewActive(bool active);
  void AddAISign(int sign, VInt stayTime);
  /// One of the owner's attacks has hit.
  void HandleHitSucEvnnt(SceneActor* attackedActor, int comboBegin);
  void HandleGiveUpTarget();
  /// Presses a skill key in the AI's name.
  void CastSkill(const std::string& skillKey, bool isRelease, bool isForce, const Ptr<Object>& data,
                 bool ingoreGameState);

  // ---- Another AI for the same actor, after the usual delay

  void UnInstallAI();
  /// The card has become the one that the player steers, or a follower.
  void MulitActorFightChangeAIBehavior();
  /// The card's player has left a lockstep battle, or is back.
  void LockStepPlayerOffLine();
  void LockStepPlayerOnLine();

  // ---- Targets

  /// The one set from outside, else the agent's, else the nearest enemy that the running skill can reach.
  SceneActor* GetCurTarget();
  /// The same for logic. The clients of a lockstep battle know neither another player's lock nor his auto battle, so
  /// his card's is always the nearest enemy.
  SceneActor* GetSharedTarget();
  /// Whom the player's card would aim at if he began that skill where he sees it now: logic has yet to hear of his last
  /// steps.
  SceneActor* GetTargetAhead(const CSkill& skill);
  /// None, or a dead actor, ends it; the agent then keeps the target that it has.
  void SetAttackTarget(SceneActor* targetActor);
  bool IsHaveAttackTarget() const;
  /// The one to stay with among those that the owner has hit.
  SceneActor* GetBeHitTarget();
  /// Chooses it: the highest quality, then the one most in front. No list forgets it.
  void SetBeHitTarget(const List<SceneActor*>* hitList);
  /// The nearest enemy; with `IsSkillCheck` only within ten units. Looked for once in a frame.
  SceneActor* RefreshTarget(bool IsSkillCheck);
  List<TargetInfo> GetCurTargetInfos() const { return m_tempInfoList; }
  /// The combo that the owner is casting, or none.
  Ptr<CCombo> GetCurrentSkill() const;

  // ---- The monsters that stand in the ring around this actor

  void AddActorToMiddleAreaActorList(BaseSceneActor* actor);
  /// Tells whether it was there.
  bool RemoveActorFromMiddleAreaActorList(BaseSceneActor* actor);
  bool MiddleAreaActorListContain(BaseSceneActor* actor) const;
  int MiddleAreaActorListCount() const { return m_MiddleAreaActorIDSet.count(); }
  void AddActorToInAreaActorList(BaseSceneActor* actor);
  bool RemoveActorFromInAreaActorList(BaseSceneActor* actor);
  bool InAreaActorListContain(BaseSceneActor* actor) const;
  int InAreaActorListCount() const { return m_InAreaActorIDSet.count(); }
  void HandleAILimitReadyStateChangeEvent(ChangeLimitStateType oldState, ChangeLimitStateType newState);

  // ---- Navigation

  bool CanUseNav() const { return m_canUseNav; }
  /// Not while the owner is on its way to about that place, nor for two seconds after a stop.
  bool CanStartAStar(const VInt3& pos);
  void OnStopAStarNav();

  // ---- Drops and traps

  /// The listener takes itself away before it goes.
  void SetDropTriggerTask(DropTriggerInterface* task) { m_dropTriggerTask = task; }
  DropTriggerInterface* DropTriggerTask() const { return m_dropTriggerTask; }
  void OnCollideActors(const List<SceneActor*>& collideActors);

 private:
  void OnActorInst();
  bool CheckIsOffLinePlayer();
  void Register(BehaviorUpdateType type);
  void ReleaseAgent(bool destroy);
  void StoreKeptTree();
  void ReleaseLimitInfo();
  void HandleAttacked(const HitEvent& event);

  void SetAINumber(const List<int>& numbers);
  int GetAINumberIndexByType() const;
  void LoadTreeAsync(bool elite);
  void LoadTreeSucCallBack();

  bool CanBehavior();
  bool IsHeldByLevelState() const;
  bool IsHeldByGameState() const;
  bool MustGotATarget() const;
  void SetIdleState();

  SceneActor* RefreshSkillTarget();
  SceneActor* FindNearestEnemy(bool IsSkillCheck);
  void CollectTargetInfos(bool IsSkillCheck, const VInt3& place, const VInt3& forward);
  List<TargetInfo> CheckSkillTarget();

  /// Counts the registrations that have ended, so that a tree which arrives late is known for it.
  int m_instancing = 0;
};

}  // namespace brelm

#pragma once
#include <array>
#include <optional>

#include "ai/AttackRing.h"
#include "ai/EAIStateType.h"
#include "ai/agent/BehaviorHitRecord.h"
#include "ai/agent/BehaviorLimitCircleInfo.h"
#include "ai/agent/BehaviorSign.h"
#include "ai/agent/BehaviorThreat.h"
#include "engine/scene/Component.h"
#include "engine/trees/TreeAgent.h"
#include "math/VInt3.h"

namespace engine {
class TreeTemplate;
}

namespace brelm {

class ActorBehaviorComponent;
class ActorMoveComponent;
class PatrolPosData;
enum class EMoveDirection;
enum class EMoveType;

/// The distances and times that a tree gives its agents, as variables of these names.
struct TreeSettings {
  /// Within the first a monster may attack, within the second it gets ready, within the third it takes notice.
  VInt m_CanAttackRadius, m_ReadyAttackRadius, m_NoticeRadius;
  /// The two bands of the ring around a hero.
  VInt InSideRadius, OutSideRadius;
  /// Who comes nearer than the scope without a place to attack steps back, for so long and not more often.
  VInt ForceBackScope, ForceMoveBackTime, ForceBackDeltaTime;
};

/// What the tasks of one tree share about their actor's fight. It begins anew with every binding: agents are pooled,
/// and which one an actor gets differs between clients.
struct AgentMemory {
  using TaskUpdate = Delegate<void()>;
  using AttackedCallBack = Delegate<void(VInt time)>;
  using OutSightCallBack = Delegate<void()>;

  /// The actors' clock, but slowed with the actor's skill. All times below are on it.
  VInt m_curTime;

  // ---- Activation
  bool m_activated = false;
  /// Another monster's shout did it: this one does not shout in turn.
  bool m_shouted = false;
  VInt m_activeTime;
  /// Home, and the state to go on with there.
  VInt3 m_activePos;
  EAIStateType m_stateBeforeActive = EAIStateType::AS_None;

  // ---- Attacks
  bool m_isRangeSkill = false;
  int m_curMeleeSkillIndex = -1, m_curRangeSkillIndex = -1;
  VInt m_skillInputBeginTime = VInt::negativeOne, m_skillInputEndTime = VInt::negativeOne;
  VInt m_attackEndTime = VInt::negativeOne;
  VInt m_lastAttackEndTime, m_lastRollUpTime;

  // ---- Walking
  bool m_needTrunRotation = false;
  VInt m_turnSpeedFactor = VInt::One;
  /// Until then the chase keeps to the navigation instead of the straight way.
  VInt m_navEndTime;
  /// The end of the present leg of a guided path; zero for none.
  VInt3 m_pathPos;
  Ptr<PatrolPosData> m_patrolPos;
  bool m_isWaiting = false, m_isPatrolForward = true;
  /// Serial id of the actor that has ended the patrol, or -1.
  int64_t m_lockPatrolTarget = -1;

  // ---- The formation; see MonsterQueueManager
  int m_queueIndex = 0, m_combineQueueIndex = 0, m_combinQueueId = 0;
  bool m_queueState = false;

  // ---- For tasks that watch between their ticks
  /// In every pass while the AI is switched on.
  TaskUpdate OnTaskUpdate;
  AttackedCallBack OnAttackedEvent;
  OutSightCallBack OutSightEvent;
};

/// The agent of one actor: what its behaviour tree runs on. It decides next to nothing by itself; the tasks read and
/// change what it keeps, and its four modules keep threat, signs, landed hits and the place in the ring.
class BrBehaviorTree : public Component, public TreeAgent, public TreeSettings, public AgentMemory {
 public:
  struct State {
    /// The settings of every tree that has been loaded, by AI number.
    OrderedMap<int, TreeSettings> m_treeVarDic;
    VInt m_minNavStopDis, m_npcTurnSpeed;
    /// Seconds after which a stalking monster that has woken hides its warning range.
    VInt m_hideWarnTime;
  };
  static State& Shared() { return processState<State>(); }
  static void InitStatic();
  static void SetSharedVariable(const TreeTemplate& source, int aiNumber);

  BrBehaviorTree();
  ~BrBehaviorTree() override;

  // ---- For the AI component

  void BaseInitBehavior(ActorBehaviorComponent& aIComponent);
  /// `destroy` is false when the actor stays and only changes its AI.
  void OnRelease(bool destroy);
  void UpdateLogic(VInt deltaTime, VInt gameTime, bool enableAI);
  /// Before each tick of the tree.
  void TickUpdate();
  void OnActorInSight();
  void OnActorOutSight();
  void OnActorUnInst();
  void UnInstallAI();
  void OnChangeCamp(int oldCamp);
  void onEnable() override;
  void onDestroy() override;

  // ---- What happens to the actor

  void HandleAttacked(SceneActor* attacker, VInt threatCoef, VInt damageValue, bool needHandleThreat);
  void HandleHitSuc(SceneActor* attacked, int combinBegin) { m_hitRecord.HandleHitSuc(attacked, combinBegin); }
  void AddSign(int sign, VInt stayTime) { m_sign.AddSign(sign, stayTime); }
  /// Wakes the monster up: it remembers where it stands and chases. Once, until a task calms it.
  void HandleActivate();
  void HandleShouted();
  /// A spy among the NPCs shows itself as an enemy.
  void HandleSpy();

  EAIStateType m_currentAiStateType() const { return m_life.state; }
  /// Who stops chasing ends its queue's march.
  void SetCurrentAiStateType(EAIStateType state);
  /// The same from outside the tree: it goes on from there, and can be woken again.
  void BeginAnewIn(EAIStateType state);

  // ---- The target

  SceneActor* m_target() const;
  SceneActor* GetCurTarget() const { return m_target(); }
  /// Another target means another ring, and no hits landed yet.
  void SetTarget(SceneActor* target);
  /// There is one, and it can be fought.
  bool TargetExist() const;
  /// In dungeons nobody but the hero fights what stands far above or below.
  bool CheckCanBeTarget(const SceneActor& other) const;
  void SetCardCompeteTarget();
  /// Between the centres, in raw units; and between the edges. Each is measured once in a frame.
  int64_t GetDisTanceToTargetSq();
  VInt GetDisTanceToTarget();
  /// So far from the actor towards the target.
  VInt3 GetForwardPos(VInt distance) const;

  // ---- From the monster's data

  bool IsFollowPlayer() const;
  VInt m_maxFollowDis() const { return FollowParam(0); }
  VInt m_maxFollowIdleDis() const { return FollowParam(1); }
  /// Within this an enemy wakes the monster up.
  VInt m_maxActiveDis();
  void SetMaxActiveDis(VInt distance);
  VInt m_attackInterval() const;
  /// The keys that the monster presses in turn, and the one pressed last.
  const List<std::string>& m_skillChain() const;
  int& m_curSkillIndex() { return m_isRangeSkill ? m_curRangeSkillIndex : m_curMeleeSkillIndex; }

  // ---- Walking

  /// Layers that stand in the way: all, scenery, actors, other monsters.
  static int m_colliderLayerMask() { return m_sceneColliderLayerMask() | m_navColliderLayerMask(); }
  static int m_sceneColliderLayerMask();
  static int m_navColliderLayerMask();
  static int m_enemyMoveLayerMask();
  /// Steps without turning.
  void MoveToForward();
  void MoveToBackward();
  void MoveToLeft();
  void MoveToRight();
  /// A factor of 0 or less is the agent's own.
  VInt GetRotateSpeed(VInt factor) const;

  // ---- Patrol

  const List<Ptr<PatrolPosData>>& m_patrolPosList();
  /// The monster ids whose approach ends the patrol.
  List<int> m_patrolToActiveId() const;
  /// Another route (0 keeps it), and with a list other ids that end it. The tree begins anew.
  void ResetPatrolGroup(int id, const List<std::string>* activeIds);
  /// Ends the patrol if this is the last point of a route that does not go round.
  bool SetPatrolEnd();

  // ---- The formation

  /// The leader thinks for this one.
  bool Pause() const;
  void InitQueueInfo();
  void ChangeQueueState(bool state);
  void ChangeQueueIndex(int index);
  void ChangeCombineQueueIndex(int index) { m_combineQueueIndex = index; }
  void SetCombineQueueInfo(int listIndex, int queueID);

  // ---- Modules

  BehaviorThreat& BehaviorThreatFunc() { return m_threat; }
  BehaviorSign& BehaviorSignFunc() { return m_sign; }
  BehaviorHitRecord& BehaviorHitRecordFunc() { return m_hitRecord; }
  brelm::BehaviorLimitCircleInfo& BehaviorLimitCircleInfo() { return m_ring; }
  bool CanEnterThreat() const { return m_threat.CanEnterThreat(); }
  AIPosType CurAIPosType() { return m_ring.m_curAIPosType(); }
  FightPosType CurFightPosType() { return m_ring.m_fightPosType(); }
  bool NeedLimitCircle() const { return m_ring.NeedLimitCircle; }

  // ---- Subscriptions; one that is there already is not added again

  void AddUpdateDelegate(const TaskUpdate& taskdelegate);
  void AddAttackedDelegate(const AttackedCallBack& taskdelegate);
  void AddOutSightDelegate(const OutSightCallBack& taskdelegate);

  // ---- Set while the agent is bound
  SceneActor* m_actor = nullptr;
  Ptr<MonsterData> m_monsterData;
  ActorBehaviorComponent* m_behaviorComponent = nullptr;

 private:
  /// A measure to the target, good for one frame.
  template <class T>
  struct Measured {
    T value{};
    int frame = -1;
    const SceneActor* target = nullptr;
  };
  /// As AgentMemory, but not for the tasks to touch.
  struct Life {
    EAIStateType state = EAIStateType::AS_None;
    LifePtr<SceneActor> target;
    Measured<int64_t> distanceSq;
    Measured<VInt> distance;
    std::optional<VInt> maxActiveDis;
    std::optional<List<Ptr<PatrolPosData>>> route;
  };

  std::array<BaseBehaviorFunction*, 4> Modules() { return {&m_threat, &m_sign, &m_hitRecord, &m_ring}; }
  void Forget();
  void Step(EMoveType type, EMoveDirection side);
  VInt FollowParam(int index) const;
  template <class T, class Measure>
  T Cached(Measured<T>& cache, Measure measure);

  Life m_life;
  BehaviorThreat m_threat;
  BehaviorSign m_sign;
  BehaviorHitRecord m_hitRecord;
  brelm::BehaviorLimitCircleInfo m_ring;
};

}  // namespace brelm

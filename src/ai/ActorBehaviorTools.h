#pragma once
#include <array>

#include "ai/AttackRing.h"
#include "ai/BehaviorKinds.h"
#include "math/VInt3.h"

namespace engine {
class SceneObject;
enum class TreeStatus;
}  // namespace engine

namespace brelm {

class BaseSceneActor;
class CAttackedInfo;
class CardActor;
class MonsterData;
class PatrolPosData;
class SceneActor;
enum class BuffTargetType;
enum class CampType;
enum class EMoveDirection;
enum class EMoveType;
enum class SceneNavType;

/// The toolbox of the AI, and of whoever else steers an actor that no player does: orders, measures, searches and
/// chance. Positions are those of the logic. Without its actor an order does nothing and a measure is 0.
class ActorBehaviorTools {
 public:
  using Actors = List<SceneActor*>;

  // ---- Straight moves. A place 500 units away or more is no order.

  static void MoveToTarget(SceneActor* actor, SceneActor* targetActor, VInt moveSpeed, EMoveType moveType);
  static void MoveToPos(SceneActor* actor, const VInt3& targetPos, EMoveType moveType);
  static void SetMoveState(SceneActor* actor, const VInt3& moveDir, EMoveType moveType, EMoveDirection moveDirType);

  // ---- Ways round obstacles

  /// On the navigation mesh, in lockstep battles on the grid, and straight where neither can be used. Only the mesh
  /// heeds `speedAdd` and `stopDis`.
  static void SetNavState(SceneActor* actor, const VInt3& targetPos, EMoveType moveType);
  static void SetNavState(SceneActor* actor, const VInt3& targetPos, EMoveType moveType, VInt speedAdd, VInt stopDis);
  /// To another actor; always running.
  static void SetNavState(SceneActor* actor, SceneActor* targetActor, EMoveType moveType);
  static void SetNavState(SceneActor* actor, SceneActor* targetActor, VInt speedAdd, VInt stopDis, EMoveType moveType);
  /// On the mesh in any case.
  static void SetNavState(SceneActor* actor, const VInt3& targetPos, EMoveType moveType, VInt speedAdd, VInt stopDis,
                          SceneNavType sceneNavType);
  /// On the grid. No way is no order.
  static void SetLogicNav(SceneActor* actor, const VInt3& pos, EMoveType moveType);
  /// Through all the places in turn.
  static void SetMutiPosNav(SceneActor* actor, const List<VInt3>& posList, VInt stopDis, EMoveType moveType);
  static bool CheckCanUseNav(SceneActor* actor, const VInt3& targetPos);
  static bool CheckNeedAStar();

  // ---- Standing and turning

  static void SetIdleState(SceneActor* actor) { SetIdleEvent(actor); }
  /// The hero of a lockstep battle tells the other players too.
  static void SetIdleEvent(SceneActor* actor);
  static bool CheckCanMoveByDir(SceneActor* actor, EMoveDirection dir, VInt dis, int layerMask);
  /// Not while the actor is being hit or dead.
  static void SetLookAtTarget(SceneActor* actor, SceneActor* target, VInt speed);
  static void LookAtTargetWithOffsetAngle(SceneActor* actor, SceneActor* target, VInt speed, VInt offsetAngle);
  static void LookAtPosWithOffsetAngle(SceneActor* actor, const VInt3& targetPos, VInt speed, VInt offsetAngle);

  // ---- Measures

  /// In raw units. Two actors on the very same spot count as infinitely far apart: nobody is its own nearest.
  static int64_t GetDistanceSqrL(SceneActor* actor, SceneActor* targetActor);
  /// Between the centres.
  static VInt GetDistance(SceneActor* actor, SceneActor* targetActor);
  /// Between the edges, at least 0.
  static VInt GetDisToTarget(SceneActor* actor, SceneActor* targetActor);
  /// Between the centres less the offset; may be negative.
  static VInt GetDisToTarget(SceneActor* actor, SceneActor* targetActor, float offset);
  static VInt GetDisToTargetDelActorsRadius(SceneActor* actor, SceneActor* targetActor, VInt dis);
  static VInt GetDisToTargetDelActorsRadiusByDisSq(SceneActor* actor, SceneActor* targetActor, int64_t dis);
  /// 1 when the target is straight ahead, 0 at the side, -1 behind.
  static VInt GetForwardDot(SceneActor* self, SceneActor* target);

  // ---- Searches. Of equal ones the first wins.

  static SceneActor* GetActorByMonsterID(int ID);
  static SceneActor* GetCollectionByID(int ID);
  static SceneActor* GetActorByGameObject(const Ptr<SceneObject>& obj);
  /// `id` is that of the buff or the monster, for the types that ask for one.
  static SceneActor* GetTargetByChooseType(SceneActor* actor, ChooseType type, int id);
  /// The hero; in a lockstep battle the first player's card of that camp.
  static CardActor* GetCurCampPlayer(CampType camp);
  /// The hero. All clients of a lockstep battle have to mean the same: there it is the nearest main card that lives.
  static SceneActor* GetHeroFor(SceneActor* actor);
  static SceneActor* GetClosestTarget(SceneActor* actor, const Actors& targetList);
  static SceneActor* GetHPHighst(const Actors& targetList);
  static SceneActor* GetHPLowest(const Actors& targetList);
  /// The actors in a shape. Rectangle: length and width. Sector: radius and whole degrees. Circle: radius, and how far
  /// ahead its centre lies. Lengths in thousandths.
  static List<BaseSceneActor*> GetScopeActors(const VInt3& pos, const VInt3& forward, ScopeType scopeType,
                                              std::array<int, 2> intParams);
  static List<BaseSceneActor*> GetRectangleActors(const VInt3& pos, const VInt3& forward, VInt length, VInt width);
  static List<BaseSceneActor*> GetSectorActors(const VInt3& pos, const VInt3& forward, VInt radius, VInt angle);

  // ---- Filters

  /// A vehicle counts as its driver.
  static bool CheckTargetTriggerType(SceneActor* actor, SceneActor* target, TriggerType type);
  static bool CheckBuffTargetType(BaseSceneActor* actor, BaseSceneActor* target, BuffTargetType type);
  static bool CheckContryType(SceneActor* actor, CountryType type);

  // ---- Numbers

  /// True for an operation that is none.
  static bool Compare(VInt compareA, VInt compareB, Operation operation);
  static TreeStatus GetTaskResult(bool result);
  /// Without the upper bound. Every choice of an AI is drawn here, so that the clients of a lockstep battle agree.
  static int GetRandom(SceneActor* actor, int min, int max);
  static VInt GetRandom(SceneActor* actor, VInt min, VInt max);

  /// The points of the monster's patrol; empty, and a line in the log, when its route is unknown.
  static List<Ptr<PatrolPosData>> GetPatrolList(SceneActor* actor, const Ptr<MonsterData>& md);

  // ---- Buffs, drops and skills

  static void AddBuff(SceneActor* actor, int buffID, SceneActor* sourceActor);
  static void RemoveBuff(SceneActor* actor, int buffID);
  static void ChangeBuff(SceneActor* actor, const Actors& targets, int buffID, bool isAdd);
  static void HandleChangeBuff(SceneActor* actor, const Actors& targets, int buffID, bool isAdd);
  /// The target has touched a drop or a trap: it gets the buffs, and the drop goes. Without a target it only goes.
  static void TriggerBuff(SceneActor* actor, SceneActor* target) { HandleTriggerDropBuff(actor, target); }
  static void HandleTriggerDropBuff(SceneActor* actor, SceneActor* target);
  /// The blow with which an actor falls that a buff has killed; all share the one record.
  static void SendBuffDeathDamage(SceneActor* attacker, SceneActor* attacked);
  static const Ptr<CAttackedInfo>& GetAttackInfo();
  static void PlayMonsterSkill(SceneActor* actor, const std::string& key, bool ingoreGameState);
  static bool CanUsePeerless(SceneActor* actor);

  // ---- Signals and teams

  static void SendAddSignEvent(BaseSceneActor* actor, int sign, VInt stayTime);
  static void SendChangeReadyLimitStateEvent(SceneActor* actor, ChangeLimitStateType oldState,
                                             ChangeLimitStateType newState);
  /// Puts the player's two other cards beside the hero, the one with the lower id into the first slot.
  static void ChangeFollowCardsState();
  static void ChangeFollowCardState(CardActor* card, bool minID);
  /// Pulls the end back to one radius before the first obstacle on the way.
  static void CheckRaycastCollider(VInt Radius, const VInt3& startPos, VInt3& endPos);
  /// Lets the AI play for somebody who has left a lockstep battle, or ends that.
  static void PlayerEnableOffLineHosting(int64_t rid, bool enable);
};

}  // namespace brelm

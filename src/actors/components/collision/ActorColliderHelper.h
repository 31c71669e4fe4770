#pragma once
#include <unordered_map>

#include "core/systems/TCoreSystem.h"
#include "math/VInt3.h"

namespace brelm {

class ActorColliderBase;
class ColliderExportInfo;

/// How two shapes stand to each other.
struct ActorCollisionPair {
  /// Two cards of one side in a lockstep battle: they let each other come closer.
  bool m_isPlayerToPlayer = false;
  /// From the other shape towards the one that moves; on the ground, of length 1.
  VInt3 m_normal;
  /// The gap between their outlines; below 0 they overlap.
  VInt m_collisionDis;
};

/// Where actors' shapes meet. One mover at a time is held against the others, in one of three passes:
///
///   PrepareSkillMoveBlock, AppendSkillMoveBlock ...                    may it make this move at all?
///   PrepareAvoidBlock, AppendAvoidBlock ..., GetAvoidBlockMoveDelta    how does the move bend around them?
///   PrepareShove, AppendShoveActor ..., GetShoveMoveDelta              how do they push it away?
///
/// A pair is worked out once per game frame, as if no shape moved within it. A missing shape is logged and left out.
class ActorColliderHelper : public TCoreSystem<ActorColliderHelper> {
 public:
  void Init() override;
  void Release() override { Clear(); }
  void Clear() { m_currentPairs.clear(); }

  /// As the models were exported; null for an id without a record.
  const ColliderExportInfo* GetMonsterColliderInfo(int monsterID) const;
  const ColliderExportInfo* GetBulletColliderInfo(int bulletID) const;

  void PrepareSkillMoveBlock(const ActorColliderBase* actorCollider, const VInt3& moveVec);
  /// Whether that shape is in the way.
  bool AppendSkillMoveBlock(const ActorColliderBase* otherCollider);

  void PrepareAvoidBlock(const ActorColliderBase* actorCollider, const VInt3& moveVec);
  void AppendAvoidBlock(const ActorColliderBase* otherCollider);
  VInt3 GetAvoidBlockMoveDelta();

  /// Players are pushed only by what they overlap, others also by what is near.
  void PrepareShove(const ActorColliderBase* actorCollider, bool isPlayer);
  /// Whether that shape pushes.
  bool AppendShoveActor(const ActorColliderBase* otherCollider);
  VInt3 GetShoveMoveDelta();

  void DisposeActorData() { m_actorCollider = nullptr; }
  /// With the current mover.
  ActorCollisionPair GetCollisionPair(const ActorColliderBase& otherCollider);
  bool CheckIsPVPFriendPlayer(const ActorColliderBase& otherCollider) const;

 private:
  void PrepareMove(const ActorColliderBase* actorCollider, const VInt3& moveVec);
  void CalculateAvoidBlock(const ActorCollisionPair& pair);
  bool CalculateShove(const ActorCollisionPair& pair);

  const ActorColliderBase* m_actorCollider = nullptr;
  /// By the ids of mover and other.
  std::unordered_map<uint64_t, ActorCollisionPair> m_currentPairs;
  int m_lastClearFrame = 0;

  VInt3 m_moveVec, m_moveForward, m_moveRight;
  VInt m_moveDis;

  /// It is pressed from both sides.
  bool m_isSideAgainst = false;
  bool m_haveFrontBlock = false;
  VInt m_rightOffsetCoef, m_moveCoef;

  bool m_isPlayer = false;
  VInt3 m_shoveVec;
  int m_shoveCnt = 0;

  OrderedMap<int, Ptr<ColliderExportInfo>> m_monsterColliderInfoDic, m_bulletColliderInfoDic;
};

}  // namespace brelm

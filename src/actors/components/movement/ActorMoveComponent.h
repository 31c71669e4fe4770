#pragma once
#include <optional>

#include "actors/components/SceneActorCompositeComponent.h"
#include "actors/components/movement/ActorPositionComponent.h"
#include "actors/components/movement/ActorRotationComponent.h"
#include "math/geometry/VRect.h"
#include "net/lockstep/CFrameData.h"

namespace brelm {

class ActorColliderBase;
class ActorController;
class MonsterData;

/// An actor's movement. Whoever moves it adds to one of two sums; the view's is applied once per rendered frame and the
/// logic's once per tick, after other actors have pushed and been walked around. Only placements set positions.
///
/// In a lockstep battle only cards move their view, ahead of the server, and the hero reports where that has led. On
/// other maps there is no logic sum.
class ActorMoveComponent : public SceneActorCompositeComponent {
 public:
  ActorMoveComponent();

  /// Places the actor and gives it its shapes.
  void InitData(const Ptr<CreateActorParam>& data) override;
  void UnInitialize() override;
  void OnActorInSight() override;
  void Update(float deltaTime) override;
  void UpdateLogic(VInt deltaTime) override;

  ActorRotationComponent* const RotationComponent;
  ActorPositionComponent* const PositionComponent;

  // ---- Placing

  Vector3 GetPosition() const { return PositionComponent->GetPosition(); }
  VInt3 GetLogicPosition() const { return PositionComponent->GetLogicPosition(); }
  void SetPostion(float x, float y, float z, bool syncLogicPosition);
  void SetRotation(const Vector3& euler, bool needSyncLogicRotation);
  void SetForword(const Vector3& forward) { RotationComponent->SetForword(forward); }
  /// To the ground under that place.
  void OnActorTransfer(const VInt3& pos);

  // ---- Moving

  /// Ignored during a clash.
  void AddDeltaPosition(const Vector3& delta);
  /// Only in a lockstep battle.
  void AddDeltaLogicPosition(const VInt3& delta);
  void ResetDeltaPosition() { m_DeltaPosition = Vector3::zero; }
  void ResetDeltaLogicPosition() { m_DeltaLogicPosition = VInt3::zero; }
  void UpdateForwardPosOnFly();

  // ---- Turning. The hero of a lockstep battle turns his view and leaves the logic to the server's frame.

  void RotateDirection(VInt3 dir, VInt rotationSpeed);
  void LookAt(const VInt3& pos, VInt rotationSpeed);
  /// The view alone, and the head.
  void LookAt(const Vector3& pos, float rotationSpeed);
  void LookAt(const Vector3& targetPos) { RotationComponent->LookAt(GetPosition(), targetPos); }

  // ---- Size and distances, on the ground

  VInt radius() const { return PositionComponent->m_radius; }
  void SetRadius(VInt radius) { PositionComponent->m_radius = radius; }
  /// The shape at the view position and, in lockstep battles only, the one at the logic position.
  ActorColliderBase* collider() const;
  ActorColliderBase* colliderLogic() const;
  ActorColliderBase* GetCollider(bool isLogic) const { return isLogic ? colliderLogic() : collider(); }
  /// Its shape blocks nobody.
  bool isTrigger() const { return m_isTrigger; }
  /// The logic height with that of a flight; the first as of this frame.
  VInt actuallyYPos() const { return m_actuallyYPos.ReturnValue(true); }
  VInt GetActuallyYPos() const;
  ActorController* m_actorController() const;

  /// From this actor's edge.
  VInt GetDistanceToView(const VInt3& position) const;
  /// From so far ahead of this actor to the other's edge; the largest VInt for nobody.
  VInt GetDistanceToView(BaseSceneActor* actor, VInt offsetDistance) const;
  /// The remaining distance is squared, and so it is compared with the stop distance.
  bool IsReachedDestination(const VInt3& destPos, VInt stopDistance, VInt& remainingDistance) const;
  /// The corners of a path over the navigation mesh; none unless it leads all the way.
  std::optional<List<Vector3>> CalculateNavPath(const Vector3& endPos) const;

  // ---- Keeping up with the model, the map and the other clients

  void SyncViewPositionAndRotation();
  void ResetPositionAndRotationChanged();
  void SyncViewAndUpdateY();
  void OnActorEnableCorrectHeight(bool enable) { PositionComponent->ActorEnableCorretHeight(enable, m_isMonsterJump); }
  void UpdateMapActor();
  void UpdateViewMapActor();
  void UpdateLogicMapActor();
  void UpdatePositionNeedSyncLockStepMove();
  /// At most some 15 times a second, and only after a change.
  void SendLockStepMove();

  /// A trigger of the scene lets the monster jump: it does not follow the ground.
  bool m_isMonsterJump = false;

 private:
  void InitColliderData(const MonsterData* monsterData, const Vector3& scale);
  void StoreColliders();
  VInt3 GetDeltaPosition(VInt deltaTime, VInt3 delta, bool isLogic);
  bool IsLockStepHero() const;
  void SendTurn(const VInt3& direction) const;

  Vector3 m_DeltaPosition;
  VInt3 m_DeltaLogicPosition;
  Ptr<ActorColliderBase> m_collider, m_colliderLogic;
  bool m_isTrigger = false;
  bool m_needSyncLockStepMove = false;
  double m_nextSendMoveTime = 0;
  CFrameData<VInt> m_actuallyYPos;
};

}  // namespace brelm

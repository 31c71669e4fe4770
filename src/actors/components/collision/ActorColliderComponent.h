#pragma once
#include "actors/components/SceneActorComponent.h"
#include "actors/components/collision/LowQualityRaycastTool.h"
#include "actors/components/movement/MoveTypes.h"
#include "actors/presentation/IActorInstComponent.h"

namespace brelm {

/// Its owner's place in the crowd. Every tick it finds the actors around, and among them those that block it: those
/// whose priority is above 0 and at least its own. It answers whether, and how, the owner can move between them. When
/// something is missing for that, it can.
class ActorColliderComponent : public SceneActorComponent, public IActorInstComponent, public IActorLodChangeComponent {
 public:
  enum class CollideType { None, Actor, Scene, ActorAndScene };
  using Hits = LowQualityRaycastTool::Hits;
  /// The priority of one who blocks nobody.
  static constexpr int NO_BLOCK = -1;

  void InitData(const Ptr<CreateActorParam>& data) override;
  void UpdateLogic(VInt) override { RefreshNearActors(); }
  void OnActorInSight() override;
  void OnActorOutSight() override;
  void OnActorInst() override;
  void OnActorUnInst() override { m_raycastTool.Release(); }
  void OnLodChangeInst(bool) override { OnActorInst(); }
  void Clear();

  /// The owner hears of it when others are around it than before, and when the hero comes or goes.
  void RefreshNearActors();
  bool IsTrigger() const { return m_isTrigger; }
  /// The owner may walk through that one.
  bool CheckCanCross(const SceneActor* target) const;

  // ---- Moving between actors

  bool CanMove(const VInt3& moveVec, bool isLogic) const;
  /// The move, bent around those who block it.
  VInt3 GetAvoidSceneBlockVec(const VInt3& moveVec, bool isLogic) const;

  // ---- Probing actors and scene

  /// Actors count if the mask has the layer of enemies, the scene if it has that of buildings.
  static CollideType CheckCollideType(int layerMask);
  bool CheckCanMoveByDir(EMoveDirection md, VInt collideDis, int layerMask) const;
  bool CheckCanMoveByDir(EMoveDirection md, VInt collideDis, CollideType type, bool isLogic) const;

  // ---- Probing with rays; see LowQualityRaycastTool

  /// The sides that are free.
  EMoveDirection CheckCanMoveLeftRight(VInt collideDis, int layerMask);
  bool CheckHasTargetByDir(const VInt3& dir, VInt dis, int layer) { return m_raycastTool.RaycastDir(dir, layer, dis); }
  bool CheckRaycastHitActor(EMoveDirection moveDir, VInt dis, int layer, int64_t serialID);
  static RayCastDir GetRaycastDirByMoveDir(EMoveDirection moveDir);
  /// A fan of 60 degrees, and one of 120.
  const Hits& GetRaycastTarget(EMoveDirection md, int layerMask, VInt dis);
  const Hits& GetRaycastTarget(const VInt3& dir, int layerMask, VInt dis);

  /// As of this tick.
  int BlockPriority = NO_BLOCK;

 private:
  int GetActorBlockPriority() const;
  bool CheckIsBlockMonster() const;
  void UpdateBlockPriority();
  bool CheckIsIgnoreBlock() const;
  bool FilterColliders();
  bool IsHemmedIn() const;

  bool m_isCollideHero = false;
  /// It never looks around.
  bool m_isNoNeedCollideType = false;
  bool m_isTrigger = false;
  int m_staticBlockPriority = NO_BLOCK;
  /// Of those around it, in their order.
  int64_t m_listHashCode = 0;
  /// Good only within the tick; those who block are asked for later too.
  List<SceneActor*> m_collideActors;
  List<LifePtr<SceneActor>> m_collideBlocks;
  LowQualityRaycastTool m_raycastTool;
};

}  // namespace brelm

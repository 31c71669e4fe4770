#pragma once
#include "math/VInt3.h"
#include "math/geometry/VRect.h"

namespace engine {
class Collider;
class Transform;
}  // namespace engine

namespace brelm {

class BaseSceneActor;
class ColliderExportInfo;

/// A trigger shape of battle logic that follows its owner, and knows from one game frame to the next who has entered,
/// stayed and left. Each frame:
///
///   shape->UpdatePosition(position, yaw);
///   for (actor : those within shape->GetBound()) if (shape->IsIntersectActor(actor, isStay)) …
///   for (id : shape->GetLastActors()) …
class ColliderData2D : public Object {
 public:
  /// The shape of a collider at or below the root.
  void InitColiderInfo(const Ptr<Transform>& root, const Ptr<Collider>& collider);
  virtual void InitColliderByExportData(const Ptr<ColliderExportInfo>& info, const Ptr<Transform>& root = nullptr);

  virtual VInt m_raidus() const = 0;
  virtual void UpdateLogic(VInt deltaTime) { m_lifeTime += deltaTime; }
  /// The yaw is in degrees, and counts in whole ones.
  void UpdatePosition(const VInt3& rootPos, VInt rootRotateY);
  const VRect& GetBound();
  const VInt3& OffsetVector() const { return m_offSetVector; }

  bool Touches(BaseSceneActor& actor) const { return InteralIntersectActor(actor); }
  /// The same, and notes it. `isStay`: it did in the frame before too.
  bool IsIntersectActor(BaseSceneActor* actor, bool& isStay);
  /// Serial ids of those who were inside a frame ago and have not been found in this one, in the order found then.
  const List<int64_t>& GetLastActors();
  /// Forgets who is inside.
  void Clear();

  /// The centre in the world.
  VInt3 m_checkPos;
  VInt m_lifeTime;

 protected:
  /// So far above its feet an actor can still be touched.
  static constexpr VInt kActorHeight = VInt::Two;

  virtual VRect CalculateBound() const = 0;
  /// Answers with the collider's centre in its own space.
  virtual Vector3 OnInit(const Collider& collider, const VInt3& scale) = 0;
  virtual void OnInitByExportData(const ColliderExportInfo& info) = 0;
  virtual void OnPositionChanged(VInt rootRotateY) = 0;
  virtual bool InteralIntersectActor(BaseSceneActor& actor) const = 0;

  /// Against the root, in degrees.
  VInt m_rotateY;

 private:
  void CheckSwithLastCollideActor();

  bool m_firstCheckPos = true, m_needCalcBound = true;
  int m_lastCheckFrame = 0;
  /// The centre in the root's space.
  VInt3 m_offSetVector;
  VRect m_bound;
  VInt3 m_lastCheckRootPos;
  VInt m_lastCheckRootRotate;
  List<int64_t> m_curCollideActor, m_lastCollideActor;
};

/// Of a sphere, or of a capsule, which reaches any height.
class ColliderCircleData2D : public ColliderData2D {
 public:
  VInt m_raidus() const override { return _raidus; }

 private:
  VRect CalculateBound() const override;
  Vector3 OnInit(const Collider& collider, const VInt3& scale) override;
  void OnInitByExportData(const ColliderExportInfo& info) override;
  void OnPositionChanged(VInt) override {}
  bool InteralIntersectActor(BaseSceneActor& actor) const override;

  VInt _raidus;
  bool m_checkYDiff = true;
};

/// Of a box.
class ColliderRectangleData2D : public ColliderData2D {
 public:
  VInt m_raidus() const override { return VInt::Max(m_halfSizeX, m_halfSizeZ); }

  /// Across, up and along.
  VInt m_halfSizeX, m_halfSizeY, m_halfSizeZ;
  /// In the root's space, and in the world.
  VInt3 m_forward, m_checkForward;

 private:
  VRect CalculateBound() const override;
  Vector3 OnInit(const Collider& collider, const VInt3& scale) override;
  void OnInitByExportData(const ColliderExportInfo& info) override;
  void OnPositionChanged(VInt rootRotateY) override { m_checkForward = m_forward.RotateY(rootRotateY.scalari()); }
  bool InteralIntersectActor(BaseSceneActor& actor) const override;
};

}  // namespace brelm

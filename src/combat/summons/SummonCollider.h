#pragma once
#include "math/VInt3.h"

namespace engine {
class SceneObject;
}

namespace brelm {

class ColliderData2D;
class ColliderExportInfo;
class SceneActor;
class SummonItem;
class VRect;

/// The circles and rectangles on the ground with which a summon touches its summoner's enemies. It reports every touch
/// at every test; whether that hurts again is the summon's business. The engine's physics has no part in it.
class SummonCollider : public Object {
 public:
  SummonCollider();
  ~SummonCollider() override;

  /// Becomes the item's collider until that ends. The first time it builds its shapes.
  void Init(SummonItem& item);
  /// More shapes, from the spheres, capsules and boxes of a model or a template, if there is one.
  void AddShapesOf(const Ptr<SceneObject>& model);
  /// One more shape, from an exported record, if there is one.
  void InitColliderByColliderExportInfo(const ColliderExportInfo* info);
  /// One test at each of the places that the item's AI names, turned by the yaw in degrees.
  void UpdateLogic(VInt yaw);
  void Clear();

 protected:
  /// From the spheres, capsules and boxes of the model, if that is there.
  virtual void InitColliider();

  SummonItem* m_summonItem = nullptr;

 private:
  VRect SearchRect(const List<VInt3>& positions, VInt yaw) const;

  bool m_hasInitCollider = false;
  List<Ptr<ColliderData2D>> m_colliders;
  List<SceneActor*> m_enemys;
  VInt m_maxRadius;
};

}  // namespace brelm

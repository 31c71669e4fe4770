#pragma once

#include "Ground.h"
#include "engine/base/Containers.h"
#include "engine/base/Ptr.h"

namespace engine {
class SceneObject;
class Transform;
}  // namespace engine

namespace brelm {

/// A health bar of equal segments, one for each point, that together fill a width.
class AbsoluteHpBar : public Object {
 public:
  /// `cell` is the template of a segment, with a sprite.
  AbsoluteHpBar(const Ptr<Transform>& parent, const Ptr<Transform>& cell, int width = 88);

  /// The parent's children serve as segments as far as they go; those left over are hidden.
  void InitMaxHp(int maxHp);
  void SetHp(int hp);
  /// Destroys the segments.
  void Clean();

 private:
  Ptr<Transform> m_hpParent, m_hpCell;
  float totalWidth;
  List<Ptr<SceneObject>> m_cellGoList;
};

}  // namespace brelm

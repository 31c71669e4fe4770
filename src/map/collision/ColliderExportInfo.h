#pragma once
#include "Ground.h"

namespace brelm {

enum class ActorColliderType { Unknow = 0, Sphere = 1, Capsule = 2, Box = 3 };

/// The logic shape of a monster or bullet, as the tools have exported it. Lengths and degrees are raw fixed-point
/// values.
class ColliderExportInfo : public Object {
 public:
  /// Length along z and offset upwards do not count.
  bool Equals(const Ptr<ColliderExportInfo>& other) const;

  ActorColliderType m_colliderType = ActorColliderType::Unknow;
  /// Sphere: the radius. Capsule: radius and length. Box: its whole size along x, y and z.
  int32_t m_param0 = 0, m_param1 = 0, m_param2 = 0;
  bool m_haveOffset = false;
  int32_t m_offsetX = 0, m_offsetY = 0, m_offsetZ = 0;
  bool m_haveRotateY = false;
  int32_t m_rotateY = 0;
  bool m_isTrigger = false;
};

}  // namespace brelm

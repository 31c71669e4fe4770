#pragma once
#include "Ground.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace engine {
class Transform;
}  // namespace engine

namespace brelm {

/// Stretches a repeated mesh from one node to another.
class RepeateConstructor : public Component {
 public:
  void Init(const Ptr<Transform>& from, const Ptr<Transform>& to, const Vector3& fromOffset, const Vector3& toOffset);
  void Release();

  Ptr<Transform> from, to;
};

}  // namespace brelm

#pragma once
#include "Ground.h"
#include "engine/scene/SceneObject.h"

namespace brelm {

/// One instance of an object template, lent by the pool.
class InstanceObject : public Object {
 public:
  Ptr<SceneObject> m_GameObject;
  /// Of the template that it was made from.
  std::string m_ResourcePrefabPath;

  /// Gives the instance back to its pool.
  virtual void Recycle();
};

}  // namespace brelm

#pragma once
#include "engine/scene/Component.h"
#include "resources/InstanceObject.h"

namespace brelm {

/// Marks an object that was made from a template.
class GBInstanceComponent : public Component {
 public:
  const Ptr<InstanceObject>& GetInstanceObj() const { return m_instanceObj; }
  void SetInstanceObj(const Ptr<InstanceObject>& instance) { m_instanceObj = instance; }

 private:
  Ptr<InstanceObject> m_instanceObj;
};

}  // namespace brelm

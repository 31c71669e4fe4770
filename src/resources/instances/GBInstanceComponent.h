#pragma once
#include "engine/scene/Component.h"
#include "resources/instances/InstanceObject.h"

namespace brelm {

/// Leads from an object that the pool has made to its record.
class GBInstanceComponent : public Component {
 public:
  static void AddGBInstanceComponent(const Ptr<InstanceObject>& instance);

  void Init(const Ptr<InstanceObject>& instance) { m_instanceObj = instance; }
  const Ptr<InstanceObject>& GetInstanceObj() const { return m_instanceObj; }

 private:
  Ptr<InstanceObject> m_instanceObj;
};

}  // namespace brelm

#pragma once
#include <memory>

#include "engine/scene/Component.h"
#include "engine/scene/TreeCopy.h"
#include "resources/instances/InstanceObject.h"

namespace brelm {

/// Leads from an object that the pool has made to its record, and knows how it was made.
class GBInstanceComponent : public Component {
 public:
  void Init(const Ptr<InstanceObject>& instance, std::unique_ptr<TreeCopy> copy) {
    m_instanceObj = instance;
    m_copy = std::move(copy);
  }
  static GBInstanceComponent& Of(const InstanceObject& instance) {
    return *instance.m_GameObject->component<GBInstanceComponent>();
  }
  const Ptr<InstanceObject>& GetInstanceObj() const { return m_instanceObj; }
  TreeCopy& Copy() const { return *m_copy; }

 private:
  Ptr<InstanceObject> m_instanceObj;
  std::unique_ptr<TreeCopy> m_copy;
};

}  // namespace brelm

#pragma once
#include <array>

#include "resources/instances/InstanceObject.h"

namespace brelm {

/// The parts of one model; see InstanceObject.
class InstanceObjectModelParams {
 public:
  Ptr<InstanceObject>& operator[](InstanceObjectParamsID id) { return m_instObjs.at(static_cast<size_t>(id)); }

 private:
  std::array<Ptr<InstanceObject>, static_cast<size_t>(InstanceObjectParamsID::Num)> m_instObjs;
};

}  // namespace brelm

#pragma once
#include "Ground.h"
#include "engine/scene/ComponentClass.h"

namespace brelm {

/// Numbers that a scene keeps at one of its objects.
class CMonoData : public Component {
 public:
  List<int32_t> m_intParams;
};

}  // namespace brelm

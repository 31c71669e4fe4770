#pragma once
#include "core/TCoreSystem.h"

namespace brelm {

/// The root of all that is drawn over the scene.
class BrelmUIManager : public TCoreSystem<BrelmUIManager> {
 public:
  bool m_InitDone = false;

  void Init() override;
};

}  // namespace brelm

#pragma once
#include "core/systems/TCoreSystem.h"

namespace brelm {

/// Lends out buffs.
class BuffDataMgr : public TCoreSystem<BuffDataMgr> {
 public:
  /// Empties the pools.
  void Clear();

  void Init() override;
};

}  // namespace brelm

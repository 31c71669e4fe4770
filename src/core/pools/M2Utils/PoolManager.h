#pragma once
#include "core/pools/GenericPool/PoolManager.h"

namespace brelm::M2Utils::Pool {

/// A registry of its own that tells the log which kind of pool it makes.
class PoolManager : public GenericPool::PoolManager {
 public:
  static PoolManager& Instance();
  Ptr<GenericPool::IObjectPool> CreateCommonPool(const GenericPool::PooledType& t) override;
};

}  // namespace brelm::M2Utils::Pool

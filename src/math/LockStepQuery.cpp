/*
 * Keeps one callback for the whole process and asks it anew on each call, so no answer is cached
 * here; installing again replaces it.
 */
#include "math/LockStepQuery.h"

namespace brelm {
namespace {

struct InstalledQuery {
  Delegate<bool()> isLockStepMap;
};

}  // namespace

void LockStepQuery::Install(Delegate<bool()> isLockStepMap) {
  processState<InstalledQuery>().isLockStepMap = std::move(isLockStepMap);
}

bool LockStepQuery::IsLockStepMap() {
  const auto& query = processState<InstalledQuery>().isLockStepMap;
  return query && query();
}

}  // namespace brelm

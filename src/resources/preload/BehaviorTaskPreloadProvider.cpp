/*
 * Walks the registered types and has the tree runtime fill its pool for each creatable kind of
 * TreeTask, every type under a guard of its own.
 */
#include "resources/preload/BehaviorTaskPreloadProvider.h"

#include "engine/base/TypeRegistry.h"
#include "engine/trees/TreeRuntime.h"
#include "engine/trees/TreeTask.h"

namespace brelm {

void BehaviorTaskPreloadProvider::Collect(PreloadResourceCollector&, const PreloadContext&, bool) {
  const TypeInfo* task = TypeRegistry::find<TreeTask>();
  if (!task) return;
  for (const TypeInfo* type : TypeRegistry::all()) {
    if (type->isA(*task) && type->canCreate()) guard([&] { TreeRuntime::get().fillTaskPool(*type, PreNum); });
  }
}

}  // namespace brelm

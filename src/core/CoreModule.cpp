#include "core/CoreModule.h"

#include "core/CMonoData.h"
#include "core/M2Utils/Pool/ScenePrefabObjectPool.h"

namespace brelm {

void registerCore() {
  registerComponent<CMonoData>("CMonoData").field("m_intParams", &CMonoData::m_intParams);
  registerComponent<M2Utils::Pool::ScenePrefabObjectPool>("M2Utils.Pool.ScenePrefabObjectPool")
      .field("Prefab", &M2Utils::Pool::ScenePrefabObjectPool::Prefab);
}

}  // namespace brelm

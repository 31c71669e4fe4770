#include "resources/instances/InstanceResource.h"

#include "resources/merging/CMergeRessSys.h"

namespace brelm {

void InstanceResource::UnLoad(bool changeScene) {
  const Ptr<SceneObject> prefab = std::exchange(m_Prefab, nullptr);
  if (m_mergeType == EnumMergeType::EMT_NONE) return;
  if (const auto& merger = CMergeRessSys::InstanceIfExists())
    merger->UnloadMergeRess(m_resPath, prefab, m_mergeType, changeScene);
  destroyNow(prefab);
}

}  // namespace brelm

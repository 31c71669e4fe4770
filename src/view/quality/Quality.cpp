#include "view/quality/Quality.h"

#include "core/systems/RegisterSystem.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/scene/ComponentClass.h"
#include "view/quality/DeviceQualityMgr.h"
#include "view/quality/DrawOctahedronSphere.h"
#include "view/quality/QualitySys.h"
#include "view/quality/RunScoreCheckQua.h"

namespace brelm {

void registerQuality() {
  RegisterSystem<QualitySys>();
  // The start-up calls it by name.
  TypeBuilder<DeviceQualityMgr>("DeviceQualityMgr")
      .staticProperty("Instance", &DeviceQualityMgr::Instance)
      .method("CheckQuality", &DeviceQualityMgr::CheckQuality);
  registerComponent<RunScoreCheckQua>("RunScoreCheckQua");
  registerComponent<DrawOctahedronSphere>("DrawOctahedronSphere")
      .needs<MeshRenderer>()
      .field("subdivisions", &DrawOctahedronSphere::subdivisions)
      .field("radius", &DrawOctahedronSphere::radius);
}

}  // namespace brelm

#include "view/View.h"

#include "core/systems/RegisterSystem.h"
#include "engine/base/TypeRegistry.h"
#include "view/audio/Audio.h"
#include "view/camera/Cameras.h"
#include "view/effects/ViewEffects.h"
#include "view/effects/small/SmallEffects.h"
#include "view/input/Inputs.h"
#include "view/lighting/CWeatherSys.h"
#include "view/lighting/rigs/LightRigs.h"
#include "view/materials/Materials.h"
#include "view/passes/Passes.h"
#include "view/post/PostEffects.h"
#include "view/quality/DeviceQualityMgr.h"
#include "view/quality/QualitySys.h"
#include "view/terrain/ImpostorSys.h"
#include "view/video/Videos.h"
#include "view/water/Waters.h"

namespace brelm {

void registerView() {
  RegisterSystem<ImpostorSys>();
  RegisterSystem<QualitySys>();
  RegisterSystem<CWeatherSys>();
  registerAudio();
  registerVideos();
  registerWaters();
  registerPasses();
  registerLightRigs();
  registerCameras();
  registerInput();
  registerMaterials();
  registerViewEffects();
  registerPostEffects();
  registerSmallEffects();
  TypeBuilder<DeviceQualityMgr>("DeviceQualityMgr")
      .staticProperty("Instance", &DeviceQualityMgr::Instance)
      .method("CheckQuality", &DeviceQualityMgr::CheckQuality);
}

}  // namespace brelm

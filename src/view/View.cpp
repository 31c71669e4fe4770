#include "view/View.h"

#include "core/systems/RegisterSystem.h"
#include "engine/base/TypeRegistry.h"
#include "view/audio/AudioSys.h"
#include "view/audio/BattleSoundCtrlSys.h"
#include "view/camera/Cameras.h"
#include "view/effects/ViewEffects.h"
#include "view/effects/small/SmallEffects.h"
#include "view/input/Inputs.h"
#include "view/lighting/Registration.h"
#include "view/materials/Materials.h"
#include "view/post/PostEffects.h"
#include "view/quality/Quality.h"
#include "view/shadows/Registration.h"
#include "view/terrain/Terrain.h"

namespace brelm {

void registerView() {
  RegisterSystem<AudioSys>();
  RegisterSystem<BattleSoundCtrlSys>();
  registerCameras();
  registerInput();
  registerQuality();
  registerLighting();
  registerShadows();
  registerTerrain();
  registerMaterials();
  registerViewEffects();
  registerPostEffects();
  registerSmallEffects();
}

}  // namespace brelm

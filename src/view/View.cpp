/*
 * Gathers the registrations of the view's areas behind one call, so that a caller needs the header
 * of no single area.
 */
#include "view/View.h"

#include "view/audio/Audio.h"
#include "view/camera/Cameras.h"
#include "view/effects/ViewEffects.h"
#include "view/effects/small/SmallEffects.h"
#include "view/input/Inputs.h"
#include "view/lighting/Registration.h"
#include "view/lighting/rigs/LightRigs.h"
#include "view/materials/Materials.h"
#include "view/passes/Passes.h"
#include "view/post/PostEffects.h"
#include "view/quality/Quality.h"
#include "view/shadows/Registration.h"
#include "view/terrain/Terrain.h"
#include "view/video/Videos.h"
#include "view/water/Waters.h"

namespace brelm {

// Runs the registrations one after another in the order written; nothing is returned or checked,
// and a new area needs its own line here.
void registerView() {
  registerAudio();
  registerVideos();
  registerWaters();
  registerPasses();
  registerLightRigs();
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

/*
 * Makes the shadow components known to the engine by name, together with the fields that can be
 * reached by name. `registerShadows` is the way in: it registers the cascades and the per-object
 * shadows itself, then calls the local function for the projector rigs. Only settings and
 * references are listed; what the components work out while running stays out.
 */
#include "view/shadows/Registration.h"

#include "engine/effects/Projector.h"
#include "engine/render/Camera.h"
#include "engine/render/lights/Light.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/SceneObject.h"
#include "view/shadows/CSM.h"
#include "view/shadows/FollowPlayerOffset.h"
#include "view/shadows/ShadowQualityController.h"
#include "view/shadows/Shadows.h"
#include "view/shadows/UIModelFollowOffset.h"
#include "view/shadows/UIModelShadowReceivers.h"
#include "view/shadows/UIModelShadowRender.h"

namespace brelm {
namespace {

void registerShadowRigs() {
  using Texture = ProjectedShadowTexture;
  // `mat`, `proj` and `cam` may stay empty, since `onWake` looks for what is missing.
  // `renderTexSize` is read in `onEnable`, so a new size takes effect when the component is next
  // enabled.
  registerComponent<Texture>("ProjectedShadowTexture")
      .field("renderTexSize", &Texture::renderTexSize)
      .field("xRotation", &Texture::xRotation)
      .field("yRotation", &Texture::yRotation)
      .field("mat", &Texture::mat)
      .field("proj", &Texture::proj)
      .field("cam", &Texture::cam);
  // The second type is the base class. This one adds no fields, as it differs from its base only
  // in `onFrame`.
  registerComponent<ShadowRender, Texture>("ShadowRender");
  registerComponent<UIModelShadowRender, Texture>("UIModelShadowRender")
      .field("shadowDarkness", &UIModelShadowRender::shadowDarkness)
      .field("shadowAlpha", &UIModelShadowRender::shadowAlpha)
      .field("blurRadius", &UIModelShadowRender::blurRadius);

  registerComponent<ShadowRigFollower>("ShadowRigFollower")
      .field("xOffset", &ShadowRigFollower::xOffset)
      .field("yOffset", &ShadowRigFollower::yOffset)
      .field("zOffset", &ShadowRigFollower::zOffset);
  registerComponent<FollowPlayerOffset, ShadowRigFollower>("FollowPlayerOffset")
      .field("yFollowSpeed", &FollowPlayerOffset::yFollowSpeed);
  registerComponent<UIModelFollowOffset, ShadowRigFollower>("UIModelFollowOffset");
  registerComponent<UIModelInfinitePlaneShadowReceiver, PlaneShadowReceiver>("UIModelInfinitePlaneShadowReceiver");
  registerComponent<UIModelMeshShadowReceiver, MeshShadowReceiver>("UIModelMeshShadowReceiver");
  // Has no fields: it asks for the quality setting when it starts.
  registerComponent<ShadowQualityController>("ShadowQualityController");
}

}  // namespace

void registerShadows() {
  // The tree and the sets of casters and terrains are shared state that `CreateQuadTree` fills, so
  // they are not fields here.
  registerComponent<CSM>("CSM")
      .field("enableShadow", &CSM::enableShadow)
      .field("shadowMapSize", &CSM::shadowMapSize)
      .field("shadowFadeRange", &CSM::shadowFadeRange)
      .field("shadowBias", &CSM::shadowBias)
      .field("shadowStrength", &CSM::shadowStrength)
      .field("mainlight", &CSM::mainlight);
  // Its `shadowMapSize` is a member apart from that of `CSM`.
  registerComponent<Shadows>("Shadows")
      .field("shadowLight", &Shadows::shadowLight)
      .field("softShadow", &Shadows::softShadow)
      .field("shadowMapSize", &Shadows::shadowMapSize)
      .field("perObjectShadowDepthBias", &Shadows::perObjectShadowDepthBias)
      .field("perObjectShadowSlopeScaleDepthBias", &Shadows::perObjectShadowSlopeScaleDepthBias)
      .field("userShadowSlopeBias", &Shadows::userShadowSlopeBias)
      .field("shadowMaxSlopeScaleDepthBias", &Shadows::shadowMaxSlopeScaleDepthBias);
  registerShadowRigs();
}

}  // namespace brelm

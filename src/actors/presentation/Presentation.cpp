#include "actors/presentation/Presentation.h"

#include "actors/presentation/animation/AnimFrameEvent.h"
#include "actors/presentation/animation/AnimatorMoveControllers.h"
#include "actors/presentation/effects/ActorEffectController.h"
#include "actors/presentation/effects/SampleFollowTarget.h"
#include "actors/presentation/model/ActorTransformCacher.h"
#include "engine/base/TypeRegistry.h"
#include "engine/effects/SpringManager.h"
#include "engine/render/shapes/Renderer.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/Transform.h"
#include "view/lighting/props/LookRotateScript.h"

namespace brelm {

void registerActorPresentation() {
  registerEnum<AnimationDriveMode>("AnimationDriveMode", {"Animator", "BoneBake"});
  using T = ActorTransformCacher;
  registerComponent<RendererCacher>("RendererCacher")
      .field("RendererComponent", &RendererCacher::RendererComponent)
      .method("RefreshCachedTrans", &RendererCacher::RefreshCachedTrans);
  registerComponent<WeaponTransformCacher, RendererCacher>("WeaponTransformCacher");
  registerComponent<T, RendererCacher>("ActorTransformCacher")
      .field("MeshRenderer", &T::MeshRenderer)
      .field("BakedMeshRenderer", &T::BakedMeshRenderer)
      .field("Root_node", &T::Root_node)
      .field("plane", &T::plane)
      .field("weaponNodeLeft", &T::weaponNodeLeft)
      .field("weaponNodeRight", &T::weaponNodeRight)
      .field("bone_RF_L_Weapon", &T::bone_RF_L_Weapon)
      .field("bone_RF_R_Weapon", &T::bone_RF_R_Weapon)
      .field("springMgrArray", &T::springMgrArray)
      .field("animMode", &T::animMode)
      .field("isTrigger", &T::isTrigger)
      .method("PlayAudio", &T::PlayAudio);
  registerComponent<LookRotateScript>("LookRotateScript");
  registerComponent<AnimFrameEvent>("AnimFrameEvent");
  registerComponent<ActorAnimatorMoveController>("ActorAnimatorMoveController");
  registerComponent<MonoChiBiAnimMoveController>("MonoChiBiAnimMoveController");
  registerComponent<ActorEffectController>("ActorEffectController");
  registerComponent<SampleFollowTarget>("SampleFollowTarget").method("PlayAudio", &SampleFollowTarget::PlayAudio);
}

}  // namespace brelm

#include "actors/presentation/Presentation.h"

#include "actors/presentation/ActorTransformCacher.h"
#include "actors/presentation/animation/AnimFrameEvent.h"
#include "actors/presentation/animation/AnimatorMoveControllers.h"
#include "actors/presentation/effects/ActorEffectController.h"
#include "actors/presentation/effects/SampleFollowTarget.h"
#include "engine/base/TypeRegistry.h"
#include "engine/effects/SpringManager.h"
#include "engine/render/Renderer.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/Transform.h"
#include "view/effects/LookRotateScript.h"

namespace brelm {

void registerActorPresentation() {
  registerEnum<AnimationDriveMode>("AnimationDriveMode", {"Animator", "BoneBake"});
  using T = ActorTransformCacher;
  registerComponent<RendererCacher>("RendererCacher").field("RendererComponent", &RendererCacher::RendererComponent).method("RefreshCachedTrans", &RendererCacher::RefreshCachedTrans);
  registerComponent<WeaponTransformCacher, RendererCacher>("WeaponTransformCacher");
  registerComponent<T, RendererCacher>("ActorTransformCacher")
      @V T MeshRenderer BakedMeshRenderer Root_node plane weaponNodeLeft weaponNodeRight bone_RF_L_Weapon bone_RF_R_Weapon springMgrArray animMode isTrigger
      @M T PlayAudio;
  registerComponent<LookRotateScript>("LookRotateScript");
  registerComponent<AnimFrameEvent>("AnimFrameEvent");
  registerComponent<ActorAnimatorMoveController>("ActorAnimatorMoveController");
  registerComponent<MonoChiBiAnimMoveController>("MonoChiBiAnimMoveController");
  registerComponent<ActorEffectController>("ActorEffectController");
  registerComponent<SampleFollowTarget>("SampleFollowTarget").method("PlayAudio", &SampleFollowTarget::PlayAudio);
}


}  // namespace brelm

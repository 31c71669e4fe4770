/*
 * Shows a mount without a rider. Stage, mount and shadow load together, and after one common wait
 * the coroutine sets camera, background and shadow, places the mount, initialises the stage's
 * lights and applies the pose. The pose is also used for mounts with riders.
 */
#include "ui/models/views/Brelm3DMountRenderer.h"

#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "ui/models/BrelmModelShowUtil.h"
#include "ui/models/ModelParts.h"
#include "ui/models/ResourcePathHelper.h"
#include "view/effects/SpringBoneSys.h"
#include "view/lighting/rigs/CharacterLightController.h"

namespace brelm {

// Puts the whole turn and scale on the stage's root and resets the mount inside it, so the two
// never add up. A rotation of (0, 30, 0) turns the mount by exactly 30 degrees, whatever its own
// rotation was. Without a mount the root is still posed.
void MountShow::Pose(const Ptr<SceneObject>& stage, const Ptr<SceneObject>& mount) const {
  const Ptr<Transform> root = ModelParts::NodeOf(stage, "prefabRoot");
  if (!root) return;
  root->setLocalEulerAngles(rotation);
  root->setLocalScale(scale);
  if (!mount) return;
  mount->transform()->setLocalRotation({});
  mount->transform()->setLocalScale(Vector3::one);
}

Brelm3DMountRenderer::Brelm3DMountRenderer() : m_springBoneSys(make<SpringBoneSys>()) {}
Brelm3DMountRenderer::~Brelm3DMountRenderer() = default;

void Brelm3DMountRenderer::CreateWithShadow(const Ptr<Transform>& textureTrans, const std::string& stageName,
                                            const MountShow& show, const ModelShadow& shadow,
                                            const Ptr<Transform>& bgTrans, const PartCallback& successCallBack) {
  StartCreateProcess(textureTrans, CreateAsync(textureTrans, stageName, show, shadow, bgTrans, successCallBack));
}

Routine Brelm3DMountRenderer::CreateAsync(Ptr<Transform> textureTrans, std::string stageName, MountShow show,
                                          ModelShadow shadow, Ptr<Transform> bgTrans, PartCallback successCallBack) {
  CreateStageAsync(textureTrans, ResourcePathHelper::GetStagePath(stageName));
  CreateMountAsync(show.genes);
  CreateShadowAsync(shadow);
  while (m_mainCreator->HasLoadingResource()) co_yield kNextPart;

  // Either can be null here, and the steps below check for it where they use the part directly.
  const Ptr<SceneObject> stage = Part(ResType::P_Stage), mount = Part(ResType::Mount);
  SetCamera(show.camera);
  InitStageBg(bgTrans);
  InitShadow(shadow, ModelParts::ShadowOfMount(mount), m_prefabRoot, ResType::Mount);
  if (mount) {
    // The ribbons begin softly where it has come to stand.
    m_springBoneSys->SetEnable(ESpringManagerType::Ribbon, /*smooth=*/false);
    // The move to the stage lies between the two SetEnable calls, the first with smooth off and
    // the second with it on. Moving the mount after the second would drag the ribbons along.
    mount->transform()->setParent(m_prefabRoot);
    mount->transform()->setLocalPosition({});
    m_springBoneSys->SetEnable(ESpringManagerType::Ribbon, /*smooth=*/true);
    m_springBoneSys->ForceStopUpdate(false);
  }
  // The controller sits on the stage object itself; a stage without one is shown with no further
  // light setup.
  if (const auto lights = stage ? stage->component<CharacterLightController>() : nullptr) lights->InitController();
  show.Pose(stage, mount);
  ShowStage(textureTrans);
  if (successCallBack) successCallBack(mount);
}

void Brelm3DMountRenderer::CreateMountAsync(const List<int>& genes) {
  ModelParts::LoadMount(*m_mainCreator, genes, [this](const Ptr<SceneObject>& mount, const Ptr<SceneObject>&) {
    BrelmModelShowUtil::DirectToggleUIShader(mount, /*isUI=*/true, /*isShadow=*/false);
    // Keeps clips from moving the mount off its place on the stage.
    if (const Ptr<Animator> animator = mount->component<Animator>()) animator->rootMotion = false;
    // Done as soon as the mount has loaded, so the springs know it before the coroutine switches
    // them on.
    m_springBoneSys->Init(mount);
  });
}

}  // namespace brelm

/*
 * Shows a hero on a mount, using the base class's loads for hero, weapon, flag and extras inside a
 * coroutine of its own. One load brings both stage and light controller. Hero and mount load side
 * by side and are joined by Saddle only when nothing is loading any more, after which pose,
 * animation and display follow.
 */
#include "ui/models/views/Brelm3DHeroWithMountRenderer.h"

#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/script/ScriptTable.h"
#include "ui/BrelmUITools.h"
#include "ui/models/ModelParts.h"
#include "ui/models/ResourcePathHelper.h"
#include "view/effects/SpringBoneSys.h"
#include "view/lighting/rigs/CharacterLightController.h"

namespace brelm {

void Brelm3DHeroWithMountRenderer::Create(const Ptr<Transform>& textureTrans, const HeroShow& rider,
                                          const MountShow& mount, const PartCallback& successCallback) {
  StartCreateProcess(textureTrans, CreateAsync(textureTrans, rider, mount, successCallback));
}

Routine Brelm3DHeroWithMountRenderer::CreateAsync(Ptr<Transform> textureTrans, HeroShow rider, MountShow show,
                                                  PartCallback successCallback) {
  const std::string tableModel = ConfigHelper::GetCharacterModelName(rider.monsterID);
  CreateStageAndLightAsync(textureTrans, ResourcePathHelper::GetStagePath(rider.stageName));
  CreateHeroAsync(rider, tableModel);
  CreateMountAsync(show.genes);
  CreateShadowAsync(rider.shadow);
  while (m_mainCreator->CheckIsLoading(ResType::Character)) co_yield kNextPart;

  const Ptr<SceneObject> hero = Part(ResType::Character);
  if (!hero) co_return;
  // A rider is always treated as in the city, which limits the weapon's callback to "horse_idle"
  // or "stand".
  CreateWeaponAsync(rider, MonsterAnimType::InCity);
  CarryOtherWidget(rider.otherParam,
                   [hero](const Ptr<SceneObject>& rakai) { ModelParts::AttachToSkeleton(hero, rakai); });
  CreateBattlePetAsync(rider.otherParam);
  while (m_mainCreator->HasLoadingResource()) co_yield kNextPart;
  if (!Part(ResType::Character)) co_return;

  const Ptr<SceneObject> mount = Part(ResType::Mount);
  // Comes before the pose and the self shadow, which both work on the finished arrangement of
  // stage, mount and hero.
  Saddle(hero, mount);
  InitStageBg(rider.bgTrans);
  SetCamera(show.camera);
  InitShadow(rider.shadow, ModelParts::ShadowOfMount(mount), m_prefabRoot, ResType::Mount);
  if (m_lightCtrl) {
    m_lightCtrl->InitController();
    ModelParts::AddSelfShadow(hero, *m_lightCtrl);
  }
  InitFlag(rider.flag);
  if (rider.dragable) {
    MakeDragable(textureTrans, rider);
    // The mount was given to the springs when it loaded; the hero is added here, and only if he
    // can be turned.
    m_springBoneSys->Init(hero);
    m_springBoneSys->SetEnable(ESpringManagerType::Ribbon, /*smooth=*/true);
  }
  show.Pose(Part(ResType::P_Stage), mount);
  ModelParts::AlwaysAnimate(hero);
  // Settles the animation once all parts are known. The weapon may have arrived before the mount,
  // in which case its callback chose "stand".
  m_mainCreator->PlayAnim(mount ? "horse_idle" : "stand");
  ShowStage(textureTrans);
  if (successCallback) successCallback(hero);
}

// Hangs the mount on the stage's "itemModel" and the hero on the mount's "P_mount01", so that he
// follows its movement. Without a mount he goes straight under "itemModel".
void Brelm3DHeroWithMountRenderer::Saddle(const Ptr<SceneObject>& hero, const Ptr<SceneObject>& mount) {
  const Ptr<Transform> place = BrelmUITools::GetTrans(m_prefabRoot, "itemModel");
  if (!mount) return ModelParts::PutUnder(hero, place);
  m_springBoneSys->SetEnable(ESpringManagerType::Ribbon, /*smooth=*/false);
  mount->transform()->setParent(place);
  mount->transform()->setLocalPosition({});
  ModelParts::PutUnder(hero, ModelParts::NodeOf(mount, "P_mount01"));
}

void Brelm3DHeroWithMountRenderer::CreateStageAndLightAsync(const Ptr<Transform>& textureTrans,
                                                            const std::string& path) {
  // Stays null when the stage has no controller, and CreateAsync then leaves out lighting and self
  // shadow.
  m_lightCtrl = nullptr;
  CreateStageAsync(textureTrans, path, [this](const Ptr<SceneObject>& stage) {
    m_lightCtrl = stage->component<CharacterLightController>();
  });
}

void Brelm3DHeroWithMountRenderer::CreateMountAsync(const List<int>& genes) {
  // The window shader goes on the body alone, while the springs are given the whole mount.
  ModelParts::LoadMount(*m_mainCreator, genes, [this](const Ptr<SceneObject>& mount, const Ptr<SceneObject>& body) {
    ModelParts::ShadeForWindow(body);
    m_springBoneSys->Init(mount);
  });
}

}  // namespace brelm

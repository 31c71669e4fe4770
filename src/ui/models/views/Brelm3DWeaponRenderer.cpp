/*
 * Shows one or two weapons with their effects on a stage inside a window. Create starts a
 * coroutine that requests the stage, the weapons and the effects together, waits until the creator
 * has nothing left to load, and then assembles them: each weapon under its holder, its effect
 * under the weapon, then shading, dragging, camera and light. Loading and assembly meet through
 * the resource types in one slot table, so a weapon and its effect must keep the same index in
 * both steps.
 */
#include "ui/models/views/Brelm3DWeaponRenderer.h"

#include <algorithm>

#include "core/tools/BrelmTools/Scene.h"
#include "engine/animation/Animator.h"
#include "engine/render/Camera.h"
#include "engine/render/shapes/SkinnedRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/Transform.h"
#include "engine/ui/UiTools.h"
#include "ui/BrelmUITools.h"
#include "ui/models/BrelmModelShowUtil.h"
#include "ui/models/ModelParts.h"
#include "ui/models/ResourcePathHelper.h"
#include "view/lighting/rigs/CharacterLightController.h"
#include "view/lighting/rigs/MultiLightsController.h"
#include "view/shadows/Shadows.h"

namespace brelm {

namespace {

struct WeaponSlot {
  ResType weapon, effect;
  const char* holder;
};
// The index matches that of modelNames and fxNames in WeaponShow, which hold two entries each. The
// load loops index this table without a check, so longer arrays there need more slots here.
constexpr WeaponSlot kWeaponSlots[] = {{ResType::Weapon1, ResType::WeaponFX1, "modelItem1"},
                                       {ResType::Weapon2, ResType::WeaponFX2, "modelItem2"}};

// Both weapons share one stage, so a single name that contains kalvoren, in lower case, is enough
// to choose it, even if it is the second one.
const char* stageFor(const WeaponShow& show) {
  const auto isKalvoren = [](const std::string& name) { return name.find("kalvoren") != std::string::npos; };
  return std::ranges::any_of(show.modelNames, isKalvoren) ? "weapon_ui_view_kalvoren_root" : "weapon_ui_view_root";
}

void showUnder(const Ptr<SceneObject>& object, const Ptr<Transform>& parent) {
  ModelParts::PutUnder(object, parent);
  object->setActive(true);
  BrelmModelShowUtil::DirectToggleUIShader(object, /*isUI=*/true, /*isShadow=*/false);
}

}  // namespace

void Brelm3DWeaponRenderer::Create(const Ptr<Transform>& textureTrans, const WeaponShow& show,
                                   const PartCallback& successCallback) {
  StartCreateProcess(textureTrans, CreateAsync(textureTrans, show, successCallback));
}

// The arguments are taken by value because the coroutine is suspended while resources load, and
// references could dangle by the time it resumes.
Routine Brelm3DWeaponRenderer::CreateAsync(Ptr<Transform> textureTrans, WeaponShow show, PartCallback successCallback) {
  constexpr float kFarPlane = 50;
  CreateStageAsync(textureTrans, ResourcePathHelper::GetStagePath(stageFor(show)));
  CreateWeaponAsync(show);
  CreateWeaponFXAsync(show);
  while (m_mainCreator->HasLoadingResource()) co_yield kNextPart;

  InitStageBg(show.bgTrans);
  m_prefabRoot->setLocalRotation({});
  for (const WeaponSlot& slot : kWeaponSlots) {
    const Ptr<SceneObject> weapon = Part(slot.weapon);
    // An effect hangs under its weapon, so a slot without a weapon drops its effect too, even if
    // that was loaded.
    if (!weapon) continue;
    InitWeapon(weapon, slot.holder, textureTrans);
    if (Part(slot.effect)) InitWeaponFX(Part(slot.effect), weapon->transform());
  }
  ModelParts::ShadeForWindow(m_prefabRoot->object());
  if (show.isDragable) SetInteractable(textureTrans, show);
  for (const Ptr<Shadows>& shadows : m_prefabRoot->object()->componentsInChildren<Shadows>(true))
    shadows->setEnabled(false);
  if (m_camera) m_camera->far = kFarPlane;
  ShowStage(textureTrans);
  BrelmTools::GetOrAddComponent<CharacterLightController>(Part(ResType::P_Stage))->InitController();
  if (successCallback) successCallback(Part(ResType::Weapon1));
}

void Brelm3DWeaponRenderer::CreateWeaponAsync(const WeaponShow& show) {
  for (size_t i = 0; i < show.modelNames.size(); ++i) {
    const std::string path = ResourcePathHelper::GetWeaponResourcePath(show.modelNames[i]);
    if (!path.empty()) LoadCommonResAsync(*m_mainCreator, kWeaponSlots[i].weapon, path, &WeaponInstanceHandler);
  }
}

void Brelm3DWeaponRenderer::CreateWeaponFXAsync(const WeaponShow& show) {
  for (size_t i = 0; i < show.fxNames.size(); ++i) {
    const std::string path = ResourcePathHelper::GetWeaponFXResourcePath(show.fxNames[i]);
    if (!path.empty()) LoadCommonResAsync(*m_mainCreator, kWeaponSlots[i].effect, path);
  }
}

void Brelm3DWeaponRenderer::WeaponInstanceHandler(const Ptr<SceneObject>& weapon) {
  if (const Ptr<Animator> animator = weapon->component<Animator>()) PlayWeaponAnimatorDefaultAnim(*animator);
}

void Brelm3DWeaponRenderer::PlayWeaponAnimatorDefaultAnim(Animator& animator) { animator.play("idle"); }

void Brelm3DWeaponRenderer::InitWeapon(const Ptr<SceneObject>& weapon, const char* itemName,
                                       const Ptr<Transform>& textureTrans) {
  Ptr<Transform> holder = BrelmUITools::GetTrans(textureTrans, itemName);
  if (holder) {
    // A holder that came with the stage may be inactive, and the weapon below it would then stay
    // hidden.
    UiTools::setActive(holder->object(), true);
  } else {
    holder = SceneObject::create(itemName, m_prefabRoot)->transform();
  }
  showUnder(weapon, holder);

  const Ptr<SkinnedRenderer> body = weapon->componentInChildren<SkinnedRenderer>(true);
  // The search goes up through the parents, so it must come after showUnder has put the weapon in
  // its holder.
  if (body && body->material() && !weapon->componentInParents<Shadows>())
    body->material()->disableKeyword("_SELFSHADOW");
  if (const auto lights = weapon->componentInChildren<MultiLightsController>(true)) lights->setEnabled(true);
}

void Brelm3DWeaponRenderer::InitWeaponFX(const Ptr<SceneObject>& effect, const Ptr<Transform>& weapon) {
  showUnder(effect, weapon);
}

void Brelm3DWeaponRenderer::SetInteractable(const Ptr<Transform>& textureTrans, const WeaponShow& show) {
  DragSetup setup;
  setup.dragBoxRoot = show.dragBoxRoot;
  setup.isScale = show.isScalable;
  // Judged by the name that was asked for, not by whether the second weapon was loaded.
  setup.needDouble = !show.modelNames[1].empty();
  setup.weaponId = show.weaponID;
  setup.viewId = show.viewID;
  SetCDragRotate(textureTrans, ModelType::Weapon, setup);
}

}  // namespace brelm

/*
 * Builds several characters side by side, each by a coroutine of its own that is started for its
 * binder. The coroutine loads the body first, then the weapon and the extras that need the body,
 * and joins all parts in Place once nothing is loading any more. Each binder has its own creator,
 * which holds the loaded parts by resource type; the spring bone systems are kept per creator.
 * Camera, stage and background are shared by the whole view, so a change made for one character
 * shows for the others as well.
 */
#include "ui/models/views/BrelmMulti3DUIRenderer.h"

#include "core/tools/BrelmTools/Scene.h"
#include "engine/animation/Animator.h"
#include "engine/render/Camera.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/scene/Transform.h"
#include "engine/script/ScriptTable.h"
#include "resources/ResourceMgr.h"
#include "resources/instances/InstanceObject.h"
#include "ui/models/ModelParts.h"
#include "ui/models/ResourcePathHelper.h"
#include "view/effects/SpringBoneSys.h"
#include "view/lighting/rigs/CharacterLightController.h"
#include "view/shadows/Shadows.h"

namespace brelm {

namespace {

// Riding matters only for InCity, which is the pose that AddCharacter gives to whoever has a
// mount. A pose that is not named here ends at idle.
const char* stateFor(MonsterAnimType pose, bool rides) {
  if (pose == MonsterAnimType::InCity) return rides ? "horse_idle" : "stand";
  if (pose == MonsterAnimType::InShow) return "switchdisplay";
  return pose == MonsterAnimType::InUI ? "showidle" : "idle";
}

}  // namespace

BrelmMulti3DUIRenderer::BrelmMulti3DUIRenderer() = default;
BrelmMulti3DUIRenderer::~BrelmMulti3DUIRenderer() = default;

// ---- The stage

void BrelmMulti3DUIRenderer::InitRootPos(const Ptr<Transform>& textureTrans) {
  // A widget without children leaves the earlier stage in use.
  if (!textureTrans || textureTrans->childCount() == 0) return;
  m_prefabRoot = textureTrans->child(0);
  HoldStage();
}

// It belongs to the window's template, which has given it its size.
void BrelmMulti3DUIRenderer::HoldStage() {
  if (m_prefabRoot) m_prefabRoot->setPosition(m_prefabRootPos);
}

void BrelmMulti3DUIRenderer::ReplaceCamera(const Ptr<Transform>& cameraTrans) {
  const Ptr<Camera> camera = cameraTrans ? cameraTrans->object()->component<Camera>() : nullptr;
  if (!camera) return;
  // The old camera's target is released and the background leaves that camera while m_camera still
  // points to it; after the assignment below the old one can no longer be reached from here.
  if (m_camera && m_camera->target) m_camera->target->release();
  m_background.LeaveCamera();
  m_camera = camera;
  camera->target = m_RenderTexture1;
  // Each layer number becomes one bit of the mask, so objects on other layers are not drawn by
  // this camera.
  camera->cullingMask = 1u << ModelLayers::kModel | 1u << ModelLayers::kFlag | 1u << ModelLayers::kBackdrop;
}

void BrelmMulti3DUIRenderer::onEnable() {
  for (const auto& [binder, creator] : m_creatorDic) creator->PlayAnim();
}

// ---- Characters

void BrelmMulti3DUIRenderer::AddCharacter(const Ptr<Transform>& binder, const std::string& modelPath,
                                          const List<int>& mountGeneList, const std::string& lightName, int weaponID,
                                          int weaponBasicID, int weaponLevel, bool hideEffect, int weaponSkin,
                                          MonsterAnimType pose, const PartCallback& successCallback,
                                          const Ptr<ScriptTable>& extras) {
  const WeaponCreateParam weapon{.m_weaponId = weaponID,
                                 .m_weaponBasicId = weaponBasicID,
                                 .m_level = weaponLevel,
                                 .m_weaponSkinId = weaponSkin,
                                 .m_hideEffect = hideEffect};
  // Genes override the requested pose: a list with one gene and InShow gives InCity, and the rider
  // then plays horse_idle instead of switchdisplay.
  const Character character{modelPath, lightName, mountGeneList, weapon,
                            mountGeneList.empty() ? pose : MonsterAnimType::InCity};
  StartCreateProcess(binder, CreateModelAsync(binder, character, successCallback, extras));
}

void BrelmMulti3DUIRenderer::RemoveCharacter(const Ptr<Transform>& binder) {
  // The local pointer keeps the creator alive until Interrupt has returned, whatever the
  // dictionaries let go of meanwhile.
  const Ptr<Creator> creator = m_creatorDic.valueOr(binder, nullptr);
  if (!creator) return;
  m_springBoneSysDic.remove(creator);
  creator->Interrupt();
}

// Binder, character, callback and extras are copied into the coroutine, because the caller's
// references may be gone when it resumes.
Routine BrelmMulti3DUIRenderer::CreateModelAsync(Ptr<Transform> binder, Character character,
                                                 PartCallback successCallback, Ptr<ScriptTable> extras) {
  // The creator holds this routine, so the routine does not hold the creator.
  Creator& creator = *GetCreator(binder);
  CreateCharacterAsync(&creator, character.modelName);
  if (character.Rides()) {
    ModelParts::LoadMount(creator, character.genes, [](const Ptr<SceneObject>&, const Ptr<SceneObject>& body) {
      ModelParts::ShadeForWindow(body);
    });
  }
  if (!character.lightName.empty())
    LoadCommonResAsync(creator, ResType::Light,
                       ResourceMgr::GetRessTypePath(RessType::RT_MonsterPrefab, character.lightName));
  // A rider gets no plane shadow of his own; Place switches on the one that belongs to the mount.
  if (!character.Rides()) LoadCommonResAsync(creator, ResType::CharacterShadow, BrelmUIModelConstants::PlaneShadowPath);
  while (creator.CheckIsLoading(ResType::Character)) co_yield kNextPart;

  // The weapon and the extras below read the character's instance, hence the separate wait for it.
  // If the body did not load, the routine ends here and the callback is not called.
  if (!creator.GetResInstance(ResType::Character)) co_return;
  CreateWeaponAsync(creator, character);
  CreateCharacterOtherWidgetsAsync(&creator, extras);
  while (creator.HasLoadingResource()) co_yield kNextPart;

  const Ptr<SceneObject> model = creator.GetResInstance(ResType::Character);
  // A rider without his mount is given up as well: nothing is placed and the callback stays
  // silent. A missing light, weapon or widget does not stop the character.
  if (!model || (character.Rides() && !creator.GetResInstance(ResType::Mount))) co_return;
  Place(binder, creator, character);
  if (binder) InitLayer(binder->object());
  ClearCreator(binder);
  if (successCallback) successCallback(model);
}

// Joins the loaded parts from the inside out. With mount and light the chain is binder, light,
// modelItem, mount, P_mount01, model; without either, the model hangs directly under the binder.
void BrelmMulti3DUIRenderer::Place(const Ptr<Transform>& binder, const Creator& creator, const Character& character) {
  constexpr float kShadowScale = 0.06f;
  const Ptr<SceneObject> model = creator.GetResInstance(ResType::Character),
                         mount = creator.GetResInstance(ResType::Mount);
  if (mount) {
    ModelParts::PutUnder(model, ModelParts::NodeOf(mount, "P_mount01"));
    BrelmTools::SetActive(ModelParts::ShadowOfMount(mount), true);
  } else if (const Ptr<SceneObject> shadow = creator.GetResInstance(ResType::CharacterShadow)) {
    ModelParts::PutUnder(shadow, model->transform());
    shadow->transform()->setLocalScale(Vector3::one * kShadowScale);
  }

  // The object whose light controller is used: the loaded light, or the binder itself when no
  // light was named. It stays null when neither applies, and the lighting step is then skipped.
  Ptr<SceneObject> lit;
  if (const Ptr<SceneObject> light = creator.GetResInstance(ResType::Light)) {
    ModelParts::PutUnder(mount ? mount : model, ModelParts::NodeOf(light, "modelItem"));
    ModelParts::PutUnder(light, binder);
    lit = light;
  } else if (character.lightName.empty() && binder) {
    ModelParts::PutUnder(mount ? mount : model, binder);
    lit = binder->object();
  }
  if (const auto lights = lit ? lit->component<CharacterLightController>() : nullptr) {
    lights->InitController();
    // The parents are searched for Shadows, so this has to follow the placement above; a model
    // that already stands below one gets no second self shadow.
    if (!model->componentInParents<Shadows>()) ModelParts::AddSelfShadow(model, *lights);
  }
  if (mount) ModelParts::AlwaysAnimate(model);
}

void BrelmMulti3DUIRenderer::CreateCharacterAsync(const Ptr<Creator>& creator, const std::string& name) {
  // The reference points into the dictionary, so the new system is stored there at once, and a
  // creator that is used again keeps its old one. The lambda below captures a copy of the pointer,
  // so the system outlives its entry if the character is removed during loading.
  Ptr<SpringBoneSys>& springs = m_springBoneSysDic[creator];
  if (!springs) springs = make<SpringBoneSys>();
  ModelParts::LoadCharacterAsync(
      *creator, ResType::Character, ResourcePathHelper::GetCharacterPath(name),
      [springs](const Ptr<SceneObject>& model) { ModelParts::PrepareCharacter(model, *springs); });
}

// ---- What they carry

void BrelmMulti3DUIRenderer::CreateWeaponAsync(Creator& creator, const Character& character) {
  // A basic id of 0 or more loads a weapon. Below 0 the hands are emptied, but the weapon id is
  // still used to choose the animation controller.
  if (character.weapon.m_weaponBasicId >= 0) return LoadWeaponAsync(creator, character);
  InstanceObject::Of(creator.GetResInstance(ResType::Character))->ReleaseWeapon();
  const std::string name = MonsterWeaponRule::GetMonsterCtrlName(
      character.weapon.m_weaponId, character.Rides() ? MonsterAnimType::InCity : MonsterAnimType::InUI);
  // Without a controller name the model keeps the controller that it has.
  if (name.empty()) return;
  ModelParts::LoadController(creator, ResourceMgr::GetRessTypePath(RessType::RT_MonsterAnimController, name),
                             character.Rides() ? "horse_idle" : "stand_empty");
}

void BrelmMulti3DUIRenderer::LoadWeaponAsync(Creator& creator, const Character& character) {
  // The creator is captured by reference, which does not keep it alive, so the callback is passed
  // on through weakly, tied to that creator.
  const auto onLoaded = [&creator, pose = character.pose, rides = character.Rides()](const Ptr<SceneObject>& weapon) {
    // Weapon and character play different states: for InShow on foot the weapon plays idle while
    // the character plays switchdisplay.
    ModelParts::PlayAtOnce(weapon, rides ? "horse_idle" : "idle");
    creator.LoadSuccess(ResType::CharacterWeapon, weapon);
    const Ptr<SceneObject> model = creator.GetResInstance(ResType::Character);
    if (model && model->component<Animator>()) creator.PlayAnim(stateFor(pose, rides));
  };
  ModelParts::LoadWeapon(creator, ResType::CharacterWeapon, creator.GetResInstance(ResType::Character),
                         character.weapon, character.pose, weakly(&creator, onLoaded));
}

void BrelmMulti3DUIRenderer::CreateCharacterOtherWidgetsAsync(const Ptr<Creator>& creator,
                                                              const Ptr<ScriptTable>& extras) {
  // Without extras the background keeps what an earlier character set. With them it is overwritten
  // for the whole view, and a missing forceFullScreenBg turns the flag off again.
  if (!extras) return;
  ModelParts::CreateCharacterHaloAsync(*creator, *extras);
  m_background.Take(extras);
  m_background.m_bForceFullScreenBg1 = extras->get<bool>("forceFullScreenBg", false);
  if (const std::string path = extras->get<std::string>("rakaiPath"); !path.empty()) {
    // The model is captured now, so the body must have been loaded before this method is called.
    LoadCommonResAsync(*creator, ResType::Widget2, path,
                       [model = creator->GetResInstance(ResType::Character)](const Ptr<SceneObject>& rakai) {
                         ModelParts::AttachToSkeleton(model, rakai);
                       });
  }
  // These two figures stand under roots named in the extras, not under the binder, and have a
  // resource type each so that they do not replace one another in the creator.
  CreateMonsterAsync(*creator, extras->get<std::string>("qCardModelName"),
                     extras->get<Ptr<Transform>>("qCardModelRoot"), ResType::Widget3);
  CreateMonsterAsync(*creator, extras->get<std::string>("battlePetName"), extras->get<Ptr<Transform>>("battlePetRoot"),
                     ResType::Widget4);
}

void BrelmMulti3DUIRenderer::CreateMonsterAsync(Creator& creator, const std::string& name, const Ptr<Transform>& root,
                                                ResType type) {
  // Both the name and the root are needed; with one of them missing nothing is requested.
  if (name.empty() || !root) return;
  ModelParts::LoadFigure(creator, type, name,
                         [root](const Ptr<SceneObject>& figure) { ModelParts::PutUnder(figure, root); });
}

}  // namespace brelm

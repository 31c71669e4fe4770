/*
 * Starts the loads of a model's parts and dresses each part when it comes. Apart from weapons,
 * each callback is wrapped by Creator::Arrival, so a part is dressed before the creator stores it
 * and steps the routine. The character has to be there first, because controller, halo and glow
 * are fastened to the instance that the creator holds. Nothing is kept here between calls; what
 * lasts lies in the creator or on the objects.
 */
#include "ui/models/ModelParts.h"

#include "actors/equipment/MountSystem.h"
#include "actors/equipment/WeaponAttach.h"
#include "actors/presentation/model/ActorTransformCacher.h"
#include "core/tools/BrelmTools/Rendering.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/animation/Animator.h"
#include "engine/render/lights/Light.h"
#include "engine/render/shapes/SkinnedRenderer.h"
#include "engine/scene/Transform.h"
#include "engine/script/ScriptTable.h"
#include "resources/ResourceMgr.h"
#include "resources/instances/InstanceObject.h"
#include "resources/loaders/AsyncLoaderBaseMgr.h"
#include "resources/loaders/ResLoaderManager.h"
#include "ui/BrelmUITools.h"
#include "ui/models/Brelm3DUIRendererMgr.h"
#include "ui/models/BrelmModelShowUtil.h"
#include "view/effects/SpringBoneSys.h"
#include "view/lighting/rigs/CharacterLightController.h"
#include "view/materials/ShaderControllerDLL.h"
#include "view/quality/QualitySys.h"
#include "view/shadows/Shadows.h"

namespace brelm {

// ---- Loads

void ModelParts::LoadCommon(Creator& creator, ResType type, const std::string& path, const Callback& onLoaded) {
  // The resource manager passes a second argument that the creator's callback does not take, so it
  // is dropped here.
  const ResourceMgr::ObjectParamCallback arrive =
      [arrival = creator.Arrival(type, onLoaded)](const Ptr<SceneObject>& part, const Ptr<Object>&) { arrival(part); };
  creator.SetLoaderID(type, ResourceMgr::CreateInstanceAsync(path, arrive, RessStorgeType::RST_Never));
}

void ModelParts::LoadCharacterAsync(Creator& creator, ResType type, const std::string& path, const Callback& onLoaded) {
  creator.SetLoaderID(type, ResourceMgr::CreateUIModelInstanceAsync(path, creator.Arrival(type, onLoaded)));
}

// The body is null for a mount without a "MeshRenderer" node; the callback still runs, and the
// steps that need the body are left out.
void ModelParts::LoadMount(Creator& creator, const List<int>& genes,
                           const Delegate<void(const Ptr<SceneObject>&, const Ptr<SceneObject>&)>& onLoaded) {
  const auto prepare = [onLoaded](const Ptr<SceneObject>& mount) {
    const Ptr<Transform> node = NodeOf(mount, "MeshRenderer");
    const Ptr<SceneObject> body = node ? node->object() : nullptr;
    if (body)
      BrelmTools::GetOrAddComponent<ActorTransformCacher>(body)->RendererComponent = body->component<SkinnedRenderer>();
    // The callback runs between the two steps: the cacher already knows the renderer, but the
    // mount system gets the body only afterwards.
    onLoaded(mount, body);
    if (body) MountSystem::Instance()->SetCurrentModelMeshRender(body);
  };
  creator.SetLoaderID(ResType::Mount, MountSystem::Instance()->GetMountModelByGeneList(
                                          genes, creator.Arrival(ResType::Mount, prepare), RessType::RT_MountUIPrefab,
                                          RessStorgeType::RST_Never));
}

void ModelParts::LoadWeapon(Creator& creator, ResType type, const Ptr<SceneObject>& character, WeaponCreateParam weapon,
                            MonsterAnimType pose, const Callback& onLoaded) {
  // The id is made here rather than returned by the load, because the weapon's parameters must
  // carry it and the creator must know it before AttachWeapon runs. A weapon that arrives inside
  // that call then finds its entry.
  const uint32_t id = AsyncLoadBaseCallBack::GenerateUniqueInstanceID();
  weapon.m_loaderUniqueID = static_cast<int32_t>(id);
  const auto attacher = make<MonsterWeaponAttch>();
  creator.AddWeaponAttacher(type, id, attacher);

  // With nothing to load the attacher finishes inside the call, and reports no weapon.
  const auto progress = make<Boxed<bool>>(false);
  attacher->AttachWeapon(
      character, weapon, /*isHightPriotry=*/true, /*isUI=*/true, [progress](int) { progress->value = true; },
      /*Async=*/true, pose, /*isCardActor=*/true, /*needMonsterCtrl=*/true, onLoaded);
  // Without this the routine would wait for a weapon that never comes. No step is taken here; the
  // caller just finds nothing loading for this type.
  if (progress->value) creator.ResetLoaderID(type);
}

void ModelParts::LoadController(Creator& creator, const std::string& path, const std::string& state) {
  // The reference to the creator holds good because the wrapping Arrival keeps the creator alive
  // as long as this callback.
  LoadCommon(creator, ResType::CharacterAnimator, path, [&creator, state](const Ptr<SceneObject>& holder) {
    const Ptr<InstanceObject> character = InstanceObject::Of(creator.GetResInstance(ResType::Character));
    // The holder is then tied to nobody, but the creator still stores it and can give it back.
    if (!character) return;
    if (const Ptr<Animator> loaded = holder->component<Animator>(); loaded && character->GetAnimator()) {
      BrelmTools::ReplaceAnimator(character->GetAnimator(), loaded->controller());
      // Played through the creator, so that the state is remembered and a later PlayAnim without a
      // name repeats it.
      creator.PlayAnim(state);
    }
    // This also happens when no controller was swapped. Creator asks for the same MonsterAnim part
    // when the holder is recycled, and releases it from the character.
    character->SetDependObject(InstanceObjectParamsID::MonsterAnim, holder);
  });
}

// Both names lead to monster prefabs; the one for low quality is used only if the plain one is not
// among the resources. The figure is placed before it is shaded and loses its shadow.
void ModelParts::LoadFigure(Creator& creator, ResType type, const std::string& name, const Callback& place) {
  const std::string coarse = QualitySys::GetModelNameByQuality(name, QualityLevel::Low);
  LoadCharacterAsync(creator, type, PathOrMonster(RessType::RT_MonsterPrefab, name, coarse),
                     [place](const Ptr<SceneObject>& figure) {
                       place(figure);
                       PrepareFigure(figure);
                     });
}

// Only the first path is checked. The second is returned whether or not there is a resource behind
// it.
std::string ModelParts::PathOrMonster(RessType type, const std::string& name, const std::string& otherName) {
  const std::string path = ResourceMgr::GetRessTypePath(type, name);
  if (ResLoaderManager::Instance()->ContaintsResources(path)) return path;
  return ResourceMgr::GetRessTypePath(RessType::RT_MonsterPrefab, otherName);
}

// An empty path ends it all, so a colour without a halo gives no glow.
void ModelParts::CreateCharacterHaloAsync(Creator& creator, const ScriptTable& extras) {
  const std::string path = extras.get<std::string>("haloPath");
  if (path.empty()) return;
  // Taken now and not when the halo arrives, so the halo goes to the character present at this
  // call.
  const Ptr<SceneObject> character = creator.GetResInstance(ResType::Character);
  LoadCommon(creator, ResType::Widget1, path,
             [character](const Ptr<SceneObject>& halo) { AttachToSkeleton(character, halo); });

  const auto channel = [&](const char* key) { return extras.get<float>(key, 0); };
  const Vector4 color(channel("haloColorX"), channel("haloColorY"), channel("haloColorZ"), channel("haloColorW"));
  // Missing channels count as 0 and the fourth does not decide: (0, 0, 0, 1) leaves the glow
  // alone, (0, 0.5, 0, 0) sets it. The glow does not wait for the halo.
  if (color.x > 0 || color.y > 0 || color.z > 0) SetGlow(character, color);
}

// ---- Dressing

Ptr<Transform> ModelParts::NodeOf(const Ptr<SceneObject>& object, std::string_view name) {
  return object ? BrelmUITools::GetTrans(object->transform(), name) : nullptr;
}

Ptr<Transform> ModelParts::ShadowOfMount(const Ptr<SceneObject>& mount) {
  // The mount's direct child is tried first, and the search through the tree is only the way out
  // when there is none.
  const Ptr<Transform> own = mount ? mount->transform()->find("plane") : nullptr;
  return own ? own : NodeOf(mount, "plane");
}

void ModelParts::PutUnder(const Ptr<SceneObject>& object, const Ptr<Transform>& parent) {
  if (object) BrelmTools::SetParent(object->transform(), parent);
}

void ModelParts::AttachToSkeleton(const Ptr<SceneObject>& character, const Ptr<SceneObject>& widget) {
  const Ptr<Transform> root = character ? ActorTransformCacher::Of(character)->Root_node : nullptr;
  const Ptr<Transform> bone = root ? root->find("bone_RF_Skeleton") : nullptr;
  // Without that bone the widget stays where it was loaded, and its owner is still the creator.
  if (!bone) return;
  widget->transform()->setParent(bone);
  // Position and scale are relative to the parent, so they are set after the change of parent. The
  // rotation is left as it is.
  widget->transform()->setLocalPosition({});
  widget->transform()->setLocalScale(Vector3::one);
}

void ModelParts::ShadeForWindow(const Ptr<SceneObject>& model, bool wholeTree) {
  BrelmModelShowUtil::ToggleModelUIShader(model, /*isUI=*/true, /*isShadow=*/false, /*setCharacterLight=*/true,
                                          wholeTree);
}

void ModelParts::PrepareCharacter(const Ptr<SceneObject>& character, SpringBoneSys& springs) {
  BrelmTools::SetActive(NodeOf(character, "plane"), false);
  // Its renderer is found through this, which not every template brings along.
  ActorTransformCacher::Of(character);
  ShadeForWindow(character);
  springs.Init(character);
}

void ModelParts::PrepareFigure(const Ptr<SceneObject>& figure) {
  ActorTransformCacher::Of(figure);
  ShadeForWindow(figure, /*wholeTree=*/true);
  BrelmModelShowUtil::EnableModelShadow(figure, /*bEnable=*/false, /*setLight=*/true);
}

void ModelParts::AddSelfShadow(const Ptr<SceneObject>& character, const CharacterLightController& lights) {
  const Ptr<SkinnedRenderer> body = character ? character->componentInChildren<SkinnedRenderer>(true) : nullptr;
  if (!body) return;
  // A second call finds the component already there and only hands it the current light.
  const Ptr<Shadows> shadows = BrelmTools::GetOrAddComponent<Shadows>(body->object());
  shadows->isUIActor = true;
  shadows->shadowLight = lights.m_thirdLight;
}

void ModelParts::AlwaysAnimate(const Ptr<SceneObject>& character) {
  if (const Ptr<InstanceObject> instance = InstanceObject::Of(character)) instance->SetAnimatorCullingModeToAlways();
}

void ModelParts::PlayAtOnce(const Ptr<SceneObject>& model, const std::string& state) {
  const Ptr<Animator> animator = model ? model->component<Animator>() : nullptr;
  if (!animator) return;
  animator->play(state);
  // A step of no time puts the model into the new state within this call, so that it is not seen
  // in its old pose first.
  animator->update(0);
}

void ModelParts::SetGlow(const Ptr<SceneObject>& character, const Vector4& color) {
  // The cacher is only looked up here, not added. A character from a template without one gets its
  // glow only after PrepareCharacter.
  const Ptr<ActorTransformCacher> nodes = character ? character->component<ActorTransformCacher>() : nullptr;
  const Ptr<Transform> body = nodes ? nodes->CachedMeshRendererTrans() : nullptr;
  if (!body) return;
  Brelm3DUIRendererMgr::SetGlow(body->object()->component<ShaderControllerDLL>(), /*enable=*/1, color, /*texture=*/0,
                                /*exponent=*/5, /*intensity=*/2.77f, /*opacity=*/1);
}

}  // namespace brelm

/*
 * Decides which renderers count for the shadow cascades and keeps that choice in the state that
 * `Shared` returns. `CreateQuadTree` sizes a tree to the scene and hands the renderers to
 * `InsertRenders`, which files them in the tree and in the sets of terrains and casters.
 * `CullDynamicObjects` refills `dynRenders` from the actors in view, or from the scripted scene
 * while that is active. `CullingWithCamera` reads the same tree and the terrain set, but writes
 * its result to the caller's lists. Objects can be added or removed singly only while a tree
 * exists.
 */
#include "actors/BaseSceneActor.h"
#include "actors/GameActorMgr.h"
#include "actors/containers/ActorViewLists.h"
#include "core/settings/LayerConstants.h"
#include "engine/render/Camera.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "view/shaders/ShaderConstant.h"
#include "view/shaders/ShaderKeywords.h"
#include "view/shadows/CSM.h"
#include "view/shadows/ObjData.h"
#include "view/shadows/QuadTree.h"
#include "view/shadows/ShadowTools.h"

namespace brelm {

// Which renderers take part in the cascades: the standing ones once, the moving ones at each update.

namespace {

// A Caster goes into `shadowCasters` and a Terrain into `terrains`. A Bystander enters neither
// set, yet it still gets a record in the tree and the keyword for receiving.
enum class CascadeRole { Caster, Terrain, Bystander };
struct AdmittedShader {
  std::string_view name;
  CascadeRole role;
};
constexpr AdmittedShader incShaders[] = {
    {"trvn/SceneElements", CascadeRole::Caster},
    {"trvn/SceneElementsAlpha", CascadeRole::Bystander},
    {ShaderConstant::CharactorRoughnessShader, CascadeRole::Caster},
    {"trvn/CharactorStandardRoughnessAlpha", CascadeRole::Caster},
    {"trvn/RealTime/Grass", CascadeRole::Caster},
    {ShaderConstant::RealterrainShader, CascadeRole::Terrain},
    {ShaderConstant::Blendterrain3Shader, CascadeRole::Terrain},
    {ShaderConstant::Blendterrain4Shader, CascadeRole::Terrain},
};

// The search begins at the node itself and the nearest group wins. It looks at ten nodes at most,
// so a group nine parents up is found and one ten parents up is not.
Ptr<LodGroup> GetComponentInParent(Ptr<Transform> node) {
  constexpr int kMostLevels = 10;
  for (int level = 0; node && level < kMostLevels; ++level, node = Ptr<Transform>(node->parent())) {
    if (const auto group = node->object()->component<LodGroup>()) return group;
  }
  return nullptr;
}

void EnableRecvShadowKeyword(const Renderer& renderer) {
  // The keyword goes on the shared material, so it holds for everything that draws with that
  // material.
  if (renderer.receivesShadows) renderer.sharedMaterial()->enableKeyword("_RECEIVE_SHADOWS");
}

bool isScriptedSceneOn() { return CSM::Shared().CGRoot && CSM::Shared().CGRoot->isActive(); }

template <class Visit>
void forActorsInView(Visit visit) {
  const auto& actors = GameActorMgr::InstanceIfExists();
  if (!actors) return;
  for (const List<BaseSceneActor*>& list : actors->GetInViewActors()) {
    for (BaseSceneActor* actor : list) {
      if (actor) visit(*actor);
    }
  }
}

}  // namespace

// ---- What stands

void CSM::CreateQuadTree(const Ptr<SceneObject>& root) {
  if (!root) return;
  const List<Ptr<Renderer>> renderers = root->componentsInChildren<Renderer>(true);
  Bounds whole;
  for (const Ptr<Renderer>& renderer : renderers) {
    if (!ShadowTools::CastsOrReceives(*renderer)) continue;
    // Extents of zero mean that no box has been taken yet. Without this step the box would stretch
    // to the origin: a first renderer from 10 to 20 would give 0 to 20.
    if (whole.extents == Vector3::zero) whole = renderer->bounds();
    whole.encapsulate(renderer->bounds());
  }
  // Each step halves a node's sides on the ground, so five steps give leaves 1/32 as wide as the
  // scene: 20 units in a scene of 640.
  constexpr int kDepth = 5;
  Shared().tree = make<QuadTree>(whole, kDepth);
  // Both sets must be emptied before `InsertRenders`, which fills them again for the new tree.
  Shared().terrains.clear();
  Shared().shadowCasters.clear();
  InsertRenders(renderers);
}

// Needs a tree, which both callers see to. A renderer whose shader is not in the list, or that
// neither casts nor receives, is passed over entirely.
void CSM::InsertRenders(const List<Ptr<Renderer>>& renderers) {
  State& scene = Shared();
  OrderedSet<Ptr<LodGroup>> seenGroups;
  for (const Ptr<Renderer>& renderer : renderers) {
    const Ptr<Material> material = renderer->sharedMaterial();
    const auto* shader = std::ranges::find(incShaders, ShadowTools::ShaderName(material), &AdmittedShader::name);
    if (!ShadowTools::CastsOrReceives(*renderer) || shader == std::end(incShaders)) continue;
    EnableRecvShadowKeyword(*renderer);
    if (shader->role == CascadeRole::Terrain) scene.terrains.add(renderer);
    if (shader->role == CascadeRole::Caster) scene.shadowCasters.add(renderer);

    // One record stands for a whole group with all its levels, so the group is inserted at the
    // first of its renderers that gets here and `seenGroups` holds back the rest.
    const Ptr<LodGroup> group = GetComponentInParent(renderer->transform());
    if (!group) {
      scene.tree->InsertObj(make<ObjData>(renderer));
    } else if (seenGroups.add(group)) {
      scene.tree->InsertObj(make<ObjData>(group));
    }
  }
}

void CSM::InsertGameObject(const Ptr<SceneObject>& go) {
  if (Shared().tree && go) InsertRenders(go->componentsInChildren<Renderer>(true));
}

void CSM::RemoveGameObject(const Ptr<SceneObject>& go) {
  // The record is only marked as removed and keeps its place in the tree, where `Cull` passes over
  // it.
  if (Shared().tree && go) Shared().tree->RemoveObj(go);
}

void CSM::ReleaseQuadTree(bool collectGarbage) {
  // From here on, inserting and removing do nothing until `CreateQuadTree` runs again. The two
  // sets outlive the tree unless the caller asks for them to be emptied too.
  Shared().tree = nullptr;
  if (!collectGarbage) return;
  Shared().terrains.clear();
  Shared().shadowCasters.clear();
}

// ---- What moves

int CSM::GetCharMaterialId(const List<Ptr<Material>>& materials) {
  static constexpr std::string_view kShaders[] = {
      "Morva2/Character_Low_Quality", ShaderConstant::CharactorRoughnessShader, "trvn/CharactorStandardRoughnessAlpha"};
  // The caller takes a negative result for no match, and keeps any other in `casterSubmeshId`.
  return ShadowTools::FindMaterial(materials, kShaders);
}

void CSM::CullDynamicObjects(const Frustum& frustum) {
  dynRenders.clear();
  casterSubmeshId.clear();
  // A scripted scene replaces the actors altogether. Its renderers count as a normal model, so the
  // test for the hidden layer does not apply to them.
  if (isScriptedSceneOn()) return CullRenderList(Shared().CGRoot->componentsInChildren<Renderer>(), true, frustum);

  // Tests the layer's bit in the camera's mask. With a mask of 0x500, layer 10 gives 1 and layer 9
  // gives 0. The `& 31` keeps the shift within the width of the mask.
  const auto sees = [&](int layer) { return (camera->cullingMask >> (layer & 31) & 1) != 0; };
  const bool seesPlayers = sees(LayerConstants::SafeArea()) || sees(LayerConstants::Player());
  const bool seesNpcs = sees(LayerConstants::Enemy());
  forActorsInView([&](const BaseSceneActor& actor) {
    const ActorType type = actor.GetSceneActorType();
    // Only players and NPCs depend on the camera's layers; actors of other types go on to the list
    // as long as they are not hidden by force.
    if (actor.IsForceHide() || (type == ActorType::Player && !seesPlayers) || (type == ActorType::NPC && !seesNpcs))
      return;
    CullRenderList(actor.GetCSMRendererList(), actor.IsNormalModel(), frustum);
  });
}

void CSM::CullRenderList(const List<Ptr<Renderer>>& renderers, bool isNormalModel, const Frustum& frustum) {
  for (const Ptr<Renderer>& renderer : renderers) {
    if (!renderer || !renderer->isActive() || !renderer->sharedMaterial()) continue;
    if (!isNormalModel && renderer->object()->layer() == LayerConstants::HideActor()) continue;
    if (frustum.Excludes(renderer->bounds())) continue;
    // This must come before the test of `shadowCasters` below: a match on a character shader is
    // what admits an actor's renderer that `InsertRenders` never saw. One without a match passes
    // only if it is in the set already.
    if (const int material = GetCharMaterialId(renderer->sharedMaterials()); material >= 0) {
      Shared().shadowCasters.add(renderer);
      casterSubmeshId[renderer] = material;
    }
    if (!Shared().shadowCasters.contains(renderer)) continue;
    renderer->shadowMode = Renderer::ShadowMode::On;
    dynRenders.add(renderer);
  }
}

// ---- For the depth pass

void CSM::CullingWithCamera(const Ptr<Camera>& camera, List<Ptr<Renderer>>& staticObjects,
                            List<Ptr<Renderer>>& dynamicObjects, float distance, bool cullStaticObjects) {
  staticObjects.clear();
  dynamicObjects.clear();
  const Frustum view = Frustum::ExtractFrustumPlanes(camera->projection() * camera->worldToCamera());
  if (cullStaticObjects && Shared().tree) {
    // The tree tests the box a record had when it was made, and that box may span several
    // renderers. Each renderer is therefore tested again with its present bounds.
    for (const ObjData* record : Shared().tree->Cull(view)) {
      for (const Ptr<Renderer>& renderer : record->GetCulingRenderers()) {
        if (renderer && !Shared().terrains.contains(renderer) && !view.Excludes(renderer->bounds()))
          staticObjects.add(renderer);
      }
    }
  }
  // In a scripted scene the static list is still filled, but the dynamic one stays empty.
  if (isScriptedSceneOn()) return;
  forActorsInView([&](const BaseSceneActor& actor) {
    const ActorType type = actor.GetSceneActorType();
    if ((type != ActorType::Player && type != ActorType::NPC) || !actor.gameObject()) return;
    // One renderer speaks for the actor. It must be active, have the SSSS keyword on, lie in the
    // view, and its actor must be nearer to the camera than `distance`.
    const auto renderer = actor.gameObject()->componentInChildren<Renderer>();
    const Ptr<Material> material = renderer && renderer->isActive() ? renderer->sharedMaterial() : nullptr;
    if (material && material->isKeywordEnabled(ShaderKeywords::SSSS_On) &&
        Vector3::distance(actor.GetPosition(), camera->transform()->position()) < distance &&
        !view.Excludes(renderer->bounds()))
      dynamicObjects.add(renderer);
  });
}

}  // namespace brelm

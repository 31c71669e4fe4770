// What BaseModelLoader keeps beside the model itself: its ornaments, and the list of its renderers.
#include "actors/SceneActor.h"
#include "actors/creation/CreateActorParam.h"
#include "actors/presentation/model/ActorLodController.h"
#include "core/settings/LayerConstants.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/render/shapes/SkinnedRenderer.h"
#include "resources/instances/PrefabLoaderManager.h"
#include "resources/models/BaseModelLoader.h"

namespace brelm {
namespace {

/// The node at the path, with whatever is missing on the way made new.
Ptr<Transform> CreateParentNode(Ptr<Transform> node, const std::string& path) {
  // For "Root/Hat" on a model that has Root but no Hat, Root is reused and only Hat is created
  // beneath it. The next name is then looked up under the node just found or made.
  for (const std::string& name : splitText(path, "/", false)) {
    const Ptr<Transform> child = node->find(name);
    node = child ? child : SceneObject::create(name, node)->transform();
  }
  return node;
}

}  // namespace

// An ornament's wish and its state. It is idle, loading (loaderId is set) or present
// (instanceObject is set), and StartLoadAppearance acts only on an idle one.
struct BaseModelLoader::AppearanceResourceData : Object {
  Ptr<SceneObject> object() const { return instanceObject ? instanceObject->m_GameObject : nullptr; }

  std::string resPath, placeNode;
  /// Of its request, while that is under way.
  uint32_t loaderId = 0;
  Ptr<InstanceObject> instanceObject;
};

// ---- Ornaments

void BaseModelLoader::AddAppearance(int id, const std::string& resPath, const std::string& placeNode) {
  // An id holds one ornament. The former one is cancelled and recycled first, because its record,
  // the only way to its instance, is about to be replaced.
  ClearAppearance(id);
  const auto data = make<AppearanceResourceData>();
  data->resPath = resPath;
  data->placeNode = placeNode;
  m_appearanceResourceDatas[id] = data;
  // Before the actor has a model the record merely waits; StartLoadAllAppearance starts it later.
  if (m_actor->gameObject()) StartLoadAppearance(data);
}

void BaseModelLoader::CreateOtherParamModel() {
  if (!m_data) return;
  for (const CreateCardModelHotFixParam& part : m_data->m_otherParamsCsharpData) {
    // Incomplete parts are skipped, so they do not clear an ornament already stored under the same
    // id.
    if (part.id > 0 && !part.resPath.empty() && !part.placeNode.empty())
      AddAppearance(part.id, part.resPath, part.placeNode);
  }
}

void BaseModelLoader::StartLoadAllAppearance() {
  for (const auto& [id, data] : m_appearanceResourceDatas) StartLoadAppearance(data);
}

void BaseModelLoader::StartLoadAppearance(const Ptr<AppearanceResourceData>& data) {
  // These checks make repeated calls harmless: a cleared record, a running request and a present
  // instance are all left alone.
  if (data->resPath.empty() || data->loaderId != 0 || data->instanceObject) return;
  // The callback holds the loader and the record, so both outlive the request even if the map
  // drops the record meanwhile.
  const auto arrived = [self = Ptr(this), data](const Ptr<InstanceObject>& instance, const Ptr<Object>&) {
    data->loaderId = 0;
    data->instanceObject = instance;
    self->ShowAppearance(*data);
  };
  // Path and node stay in the record after a failure, so the next StartLoadAllAppearance tries
  // again.
  const auto failed = [data](const std::string&, const Ptr<Object>&) { data->loaderId = 0; };
  data->loaderId = PrefabLoaderManager::Instance()->CreateInstanceAsync(data->resPath, arrived,
                                                                        RessStorgeType::RST_Never, nullptr, failed);
}

void BaseModelLoader::ShowAppearance(AppearanceResourceData& data) {
  const Ptr<SceneObject> model = m_actor->gameObject();
  // The model may have gone while the ornament was loading. The instance is given back, but the
  // path remains for a later start.
  if (!model) return ClearAppearance(data);
  if (data.object()) data.instanceObject->SetGoParent(CreateParentNode(model->transform(), data.placeNode));
}

void BaseModelLoader::ShowAppearanceByLodChange() {
  // After a switch of detail the actor has another object, so each ornament moves to the node of
  // the same path there, which is created if needed.
  for (const auto& [id, data] : m_appearanceResourceDatas) ShowAppearance(*data);
}

void BaseModelLoader::SetAllAppearanceParentNull() {
  for (const auto& [id, data] : m_appearanceResourceDatas) {
    // Only the tie to the model is cut. The instance stays in its record, and ShowAppearance can
    // hang it on the next model.
    if (const Ptr<SceneObject> object = data->object()) object->transform()->setParent(nullptr);
  }
}

void BaseModelLoader::SetAppearanceLayer(int meshRendererLayer) {
  for (const auto& [id, data] : m_appearanceResourceDatas)
    BrelmTools::SetLayer(data->object(), meshRendererLayer, true);
}

void BaseModelLoader::ClearAppearance(AppearanceResourceData& data) {
  const Ptr<PrefabLoaderManager> prefabs = PrefabLoaderManager::Instance();
  // The fields are emptied as their values are handed over, so clearing twice cannot recycle the
  // same instance again.
  prefabs->CancelAsyncInstanceCallBack(std::exchange(data.loaderId, 0));
  prefabs->RecycleInstance(std::exchange(data.instanceObject, nullptr));
}

void BaseModelLoader::ClearAppearance(int id) {
  const Ptr<AppearanceResourceData> data = m_appearanceResourceDatas.valueOr(id, nullptr);
  if (!data) return;
  ClearAppearance(*data);
  // The record remains in the map, and its empty path makes StartLoadAllAppearance pass over it.
  data->resPath.clear();
  data->placeNode.clear();
}

void BaseModelLoader::ClearAllAppearance() {
  // The map is emptied before the loop, so the walk runs over a private copy that no change to the
  // member can disturb.
  for (const auto& [id, data] : std::exchange(m_appearanceResourceDatas, {})) ClearAppearance(*data);
}

// ---- Renderers

void BaseModelLoader::CreateModelRendererList(const Ptr<InstanceObject>& instance,
                                              const Ptr<InstanceObject>& lowInstance) {
  // The low model supplies the renderers only when it exists and the actor lets it cast the
  // shadow; otherwise the normal one does.
  const Ptr<InstanceObject>& caster = lowInstance && m_actor->CheckEnableLowModelShadow() ? lowInstance : instance;
  caster ? CreateModelRendererList(caster->m_GameObject) : rendererList.clear();
}

void BaseModelLoader::CreateModelRendererList(const Ptr<SceneObject>& gameObject) {
  CreateModelRendererListHandle(gameObject);
  m_actor->UpdateLowAnimatorCullingMode();
}

void BaseModelLoader::CreateModelRendererListHandle(const Ptr<SceneObject>& gameObject) {
  rendererList = m_bodyRenderers =
      gameObject ? gameObject->componentsInChildren<Renderer>(true) : List<Ptr<Renderer>>();
  // The list has just been rebuilt from the model alone, so the mount's renderer has to be added
  // again.
  if (m_mountRenderer.raw()) rendererList.add(m_mountRenderer);
}

void BaseModelLoader::AddMountRenderer(const Ptr<Transform>& transform) {
  if (!ActorLodController::IsEnableCSM()) return;
  // The former mount leaves the list first, so at most one mount is in it. A null transform
  // therefore just removes the mount.
  RemoveMountRenderer();
  if (transform) m_mountRenderer = transform->object()->component<Renderer>();
  if (m_mountRenderer) rendererList.add(m_mountRenderer);
}

void BaseModelLoader::RemoveMountRenderer() {
  if (const Ptr<Renderer> mount = std::exchange(m_mountRenderer, nullptr); mount.raw()) rendererList.remove(mount);
}

void BaseModelLoader::SetRendererUpdateWhenOffscreen(const List<Ptr<Renderer>>& renderers, bool flag) {
  for (const Ptr<Renderer>& renderer : renderers) {
    // Other kinds of renderer lack this setting and are passed over.
    if (const Ptr<SkinnedRenderer> skinned = as<SkinnedRenderer>(renderer)) skinned->updatesWhenUnseen = flag;
  }
}

}  // namespace brelm

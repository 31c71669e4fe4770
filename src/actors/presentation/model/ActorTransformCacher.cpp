#include "actors/presentation/model/ActorTransformCacher.h"

#include "core/tools/BrelmTools/Scene.h"
#include "engine/effects/SpringManager.h"
#include "engine/physics/Collider.h"
#include "engine/render/shapes/Renderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace brelm {

namespace {

struct NodeSlot {
  std::string_view name;
  Ptr<Transform> ActorTransformCacher::* node;
};
constexpr NodeSlot kNodeSlots[] = {
    {"MeshRenderer", &ActorTransformCacher::MeshRenderer},
    {"BakedMeshRenderer", &ActorTransformCacher::BakedMeshRenderer},
    {"Root_node", &ActorTransformCacher::Root_node},
    {"plane", &ActorTransformCacher::plane},
    {"weaponNodeLeft", &ActorTransformCacher::weaponNodeLeft},
    {"weaponNodeRight", &ActorTransformCacher::weaponNodeRight},
    {"bone_RF_L_Weapon", &ActorTransformCacher::bone_RF_L_Weapon},
    {"bone_RF_R_Weapon", &ActorTransformCacher::bone_RF_R_Weapon},
};

}  // namespace

Ptr<ActorTransformCacher> ActorTransformCacher::Of(const Ptr<SceneObject>& model) {
  if (auto own = model->component<ActorTransformCacher>()) return own;
  const auto added = model->addComponent<ActorTransformCacher>();
  added->RefreshCachedTrans();
  return added;
}

void ActorTransformCacher::RefreshCachedTrans() {
  for (const NodeSlot& slot : kNodeSlots) {
    if (const auto found = GetTrans(transform(), slot.name)) this->*slot.node = found;
  }
  auto renderers =
      MeshRenderer ? MeshRenderer->object()->components<Renderer>() : object()->componentsInChildren<Renderer>(true);
  renderers.removeIf([](const auto& renderer) { return renderer->object()->name() == "plane_ui"; });
  if (!renderers.empty()) RendererComponent = renderers.front();
  springMgrArray = object()->componentsInChildren<SpringManager>(true);
  isTrigger =
      std::ranges::all_of(object()->components<Collider>(), [](const auto& collider) { return collider->isTrigger; });
}

void ActorTransformCacher::InitCachedTrans() {
  ToggleMeshRenderer(Shared().EnableDebugAnimMode ? Shared().ForceAnimMode : animMode, true);
}

void ActorTransformCacher::Clear() {
  m_cachedTransDic.clear();
  m_curAnimMode = AnimationDriveMode::Animator;
  cachedRenderer = cachedBakedRenderer = nullptr;
}

// ---- Nodes

Ptr<Transform> ActorTransformCacher::GetTransform(std::string_view name, std::string_view excludePath, int findDepth) {
  return GetTransform(transform(), name, excludePath, findDepth);
}

Ptr<Transform> ActorTransformCacher::GetTransform(const Ptr<Transform>& findRoot, std::string_view name,
                                                  std::string_view excludePath, int findDepth) {
  const Ptr<Transform>& root = findRoot ? findRoot : transform();
  const auto [entry, isNew] =
      m_cachedTransDic.try_emplace({root->object()->instanceId(), GetTransformKey(name, excludePath, findDepth)});
  Ptr<Transform>& node = entry->second;
  // A node that was found and is destroyed since is no miss.
  if (!isNew && (node || !node.identity())) return node;

  const auto slot = std::ranges::find(kNodeSlots, name, &NodeSlot::name);
  if (root != transform() || slot == std::end(kNodeSlots)) return node = GetTrans(root, name, excludePath, findDepth);
  Ptr<Transform>& named = this->*slot->node;
  if (!named) named = GetTrans(root, name, excludePath, findDepth);
  return node = named;
}

Ptr<Transform> ActorTransformCacher::GetTrans(const Ptr<Transform>& parent, std::string_view name,
                                              std::string_view excludePath, int findDepth) {
  if (!parent || name.empty()) return parent;
  bool hasExcluded = excludePath.empty();
  std::vector<const Transform*> level{parent.get()}, next;
  for (int depth = 1; !level.empty(); ++depth, level = std::exchange(next, {})) {
    for (const Transform* node : level) {
      if (auto found = node->find(name)) return found;
      for (int i = 0; (findDepth < 1 || depth <= findDepth) && i < node->childCount(); ++i) {
        const Ptr<Transform>& child = node->child(i);
        if (!child || (!hasExcluded && (hasExcluded = child->object()->name() == excludePath))) continue;
        next.push_back(child.get());
      }
    }
  }
  return nullptr;
}

std::string ActorTransformCacher::GetTransformKey(std::string_view name, std::string_view excludePath, int findDepth) {
  std::string key(name);
  if (!excludePath.empty()) key.append("-").append(excludePath);
  if (findDepth >= 1) key += concat("*", findDepth);
  return key;
}

// ---- Renderers and sounds

void ActorTransformCacher::ToggleMeshRenderer(AnimationDriveMode mode, bool force) {
  if (!IsBoneBaked() || (!force && mode == m_curAnimMode)) return;
  m_curAnimMode = mode;
  const Ptr<Transform>&shown = CachedMeshRendererTrans(), &hidden = ShowsBaked() ? MeshRenderer : BakedMeshRenderer;
  BrelmTools::SetActive(shown, true);
  if (shown && hidden) shown->object()->setLayer(hidden->object()->layer());
  BrelmTools::SetActive(hidden, false);
}

Ptr<Renderer> ActorTransformCacher::CachedMeshRenderer() {
  Ptr<Renderer>& renderer = ShowsBaked() ? cachedBakedRenderer : cachedRenderer;
  if (!renderer && CachedMeshRendererTrans()) renderer = CachedMeshRendererTrans()->object()->component<Renderer>();
  return renderer;
}

void ActorTransformCacher::PlayAudio(const std::string& sound) {
  if (const auto callback = animFramePlayAudioCallback) callback(sound);
}

}  // namespace brelm

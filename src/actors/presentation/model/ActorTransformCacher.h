#pragma once
#include <map>
#include "actors/presentation/model/AnimationDriveMode.h"
#include "actors/presentation/model/RendererCacher.h"

namespace engine {
class SceneObject;
class SpringManager;
}  // namespace engine

namespace brelm {

/// On the root of an actor's model: knows its nodes by name, so that nobody searches the model twice.
class ActorTransformCacher : public RendererCacher {
 public:
  /// For developers: every baked model plays this way.
  struct State {
    bool EnableDebugAnimMode = false;
    AnimationDriveMode ForceAnimMode = AnimationDriveMode::Animator;
  };
  static State& Shared() { return processState<State>(); }

  /// The model's own, added and filled if it has none.
  static Ptr<ActorTransformCacher> Of(const Ptr<SceneObject>& model);

  void RefreshCachedTrans() override;
  void InitCachedTrans() override;
  /// Forgets what was looked up; for a model that goes back to its pool.
  void Clear();

  // ---- Nodes by name, or by a path of names. Hits and misses are remembered.

  Ptr<Transform> GetTransform(std::string_view name, std::string_view excludePath = {}, int findDepth = 0);
  Ptr<Transform> GetTransform(const Ptr<Transform>& findRoot, std::string_view name, std::string_view excludePath = {},
                              int findDepth = 0);
  /// The search itself, level by level. The first node named `excludePath` is not searched. Depth 1 reaches the
  /// grandchildren, 0 everything. The empty name is the parent.
  static Ptr<Transform> GetTrans(const Ptr<Transform>& parent, std::string_view name, std::string_view excludePath = {},
                                 int findDepth = 0);
  static std::string GetTransformKey(std::string_view name, std::string_view excludePath, int findDepth);

  // ---- A baked model has two renderers, of which one is shown

  bool IsBoneBaked() const { return animMode == AnimationDriveMode::BoneBake; }
  void ToggleMeshRenderer(AnimationDriveMode mode, bool force);
  const Ptr<Transform>& CachedRootNodeTrans() const { return ShowsBaked() ? BakedMeshRenderer : Root_node; }
  const Ptr<Transform>& CachedMeshRendererTrans() const { return ShowsBaked() ? BakedMeshRenderer : MeshRenderer; }
  Ptr<Renderer> CachedMeshRenderer();

  // ---- Sounds that clips call for

  void SetAnimFramePlayAudioCallback(Delegate<void(const std::string&)> callback) {
    animFramePlayAudioCallback = std::move(callback);
  }
  void ClearAnimFrameEvents() { animFramePlayAudioCallback = nullptr; }
  void PlayAudio(const std::string& sound);
  void onDestroy() override { ClearAnimFrameEvents(); }

  // Each bears the name of its node. `plane` is the flat shadow, `Root_node` the top of the skeleton.
  Ptr<Transform> MeshRenderer, BakedMeshRenderer, Root_node, plane;
  Ptr<Transform> weaponNodeLeft, weaponNodeRight, bone_RF_L_Weapon, bone_RF_R_Weapon;
  List<Ptr<SpringManager>> springMgrArray;
  /// What the model was made for, and what it shows.
  AnimationDriveMode animMode = AnimationDriveMode::Animator, m_curAnimMode = AnimationDriveMode::Animator;
  /// No collider of the root is solid.
  bool isTrigger = false;

 private:
  bool ShowsBaked() const { return m_curAnimMode == AnimationDriveMode::BoneBake; }

  /// By the id of the object that the search began at, and the key. A miss is kept as an empty reference.
  std::map<std::pair<int, std::string>, Ptr<Transform>> m_cachedTransDic;
  Ptr<Renderer> cachedRenderer, cachedBakedRenderer;
  Delegate<void(const std::string&)> animFramePlayAudioCallback;
};

}  // namespace brelm

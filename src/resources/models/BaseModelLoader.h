#pragma once
#include "resources/ResourceTypes.h"
#include "resources/instances/InstanceObject.h"
#include "resources/models/LoaderParams.h"
#include "resources/models/SceneActorPrefabInfo.h"

namespace engine {
class Renderer;
}

namespace brelm {

class ActorLodController;
class BaseSceneActor;
class CreateActorParam;
class SceneActor;
struct ActorInstanceCallbackParam;

/// Turns what an actor was made from into its model. Each actor owns one, of its kind.
///
/// A model is ready after a chain of steps: the main instance, in derived loaders its controller and its weapons, and
/// perhaps the low model with the same again. Each step may end inside its call or frames later, and the actor may be
/// gone or somebody else by then. Every load therefore belongs to a generation; dropping the model or loading anew
/// begins the next, and whatever arrives for an older one goes straight back to the pool.
class BaseModelLoader : public Object {
 public:
  using ActorAction = Delegate<void(BaseSceneActor* actor)>;
  using Param = Ptr<ActorInstanceCallbackParam>;

  explicit BaseModelLoader(SceneActor* actor) : m_actor(actor) {}

  // ---- Set by the actor before it loads

  Ptr<CreateActorParam> m_data;
  /// The model that the actor is to show.
  uint32_t m_CurrentPrefabID = 0;
  /// The model that it was last asked about.
  uint32_t LastID() const { return m_lastID; }
  /// Travels with each load; called by the actor's side once the model shows.
  ActorAction m_createInstanceEndCallBack;
  /// Their parameter is the load's ActorInstanceCallbackParam.
  InitializeInstanceCallback m_initializeInstanceCallback;
  InitializeInstanceFailCallback m_initializeInstanceFailCallback;

  /// The model that was sent for last; 0 since it was dropped.
  uint32_t m_LoadingPrefabID = 0;

  // ---- The main model

  /// A dynamic load waits in the registry's queue before it is shown, except in lockstep battles.
  void StartLoadModel(bool isDynamic, const Ptr<SceneObject>& parentRoot, bool isHero);
  /// Its turn in that queue has come. False when the loader has moved on.
  bool InitializeMainInstanceCompleteHandle(int loaderUniqueID, bool isSync);
  /// Gives the model the controller and weapons of the new `m_data`. False when that needs another template: the actor
  /// then has to be made anew.
  bool ChangeCtrlAndWeapon(const ActorAction& createInstanceCB, bool isHero,
                           const Ptr<ActorLodController>& lodController);
  /// Sends for the templates of an actor that is about to come into sight, once. True while it has no model yet; the
  /// flag is set when a load was started.
  bool PrefetchResource(bool& isGotoNextFrame);
  /// The actor drops its model.
  virtual void NotifyUnInst();
  /// After that, when it ends.
  void NotifyDestory();

  /// The template of a model. `param` is what the kind of loader makes its models from; none when there is no such
  /// model.
  virtual Ptr<SceneActorPrefabInfo> GetSceneActorPrefabInfo(uint32_t id, const Ptr<Object>& param,
                                                            bool needCheckQualtiySet, bool isHero) = 0;
  virtual Ptr<SceneActorPrefabInfo> GetCurrentSceneActorPrefabInfoInQualtiySet();
  const Ptr<SceneActorPrefabInfo>& LastPrefab() const { return m_lastPrefab; }

  // ---- The other level of detail

  /// The low model that comes with the first load, or the one that the actor is to switch to.
  void StartLoadLodModel(const std::string& resourcePath, bool isNormal, bool isSync, bool isBeforeInst);
  /// Cancels its load too.
  void ClearLodLoader();
  virtual void ClearLod() {}
  /// The actor is about to show the other model.
  virtual void ExchangeLodModel() { SetAllAppearanceParentNull(); }
  /// Known from a change of the model on.
  const Ptr<ActorLodController>& lodController() const { return m_lodController; }

  // ---- Ornaments: further templates on nodes of the model. They wait for the model and go with it.

  /// Takes the place of an earlier one of that id. Nodes that the path lacks are made.
  void AddAppearance(int id, const std::string& resPath, const std::string& placeNode);
  void ClearAppearance(int id);
  void ClearAllAppearance();
  void StartLoadAllAppearance();
  void ShowAppearanceByLodChange();
  void SetAllAppearanceParentNull();
  void SetAppearanceLayer(int meshRendererLayer);
  /// Adds those that `m_data` lists.
  void CreateOtherParamModel();

  // ---- What casts the actor's shadow

  /// Of the body, and last that of the mount.
  List<Ptr<Renderer>> rendererList;
  void CreateModelRendererList(const Ptr<InstanceObject>& instance, const Ptr<InstanceObject>& lowInstance);
  void CreateModelRendererList(const Ptr<SceneObject>& gameObject);
  /// Leaves the culling of the low model alone.
  void CreateModelRendererListHandle(const Ptr<SceneObject>& gameObject);
  void AddMountRenderer(const Ptr<Transform>& transform);
  void RemoveMountRenderer();
  void SetLowModelRendererUpdateWhenOffscreen(bool flag) { SetRendererUpdateWhenOffscreen(m_bodyRenderers, flag); }
  static void SetRendererUpdateWhenOffscreen(const List<Ptr<Renderer>>& renderers, bool flag);

 protected:
  // ---- What each kind decides

  /// Begins a new generation. Kinds add their builder.
  virtual Param CreateActorInstanceCallbackParam();
  /// The same with the template.
  Param GetActorInstanceCallbackParam();
  /// Sends for the main instance of a load that has a template.
  virtual void LoadModelHandle(bool isDynamic, const Param& actorParam);
  virtual bool PrefetchResourceHandle(const std::string& resPath);

  // ---- The steps into which derived loaders put their own

  virtual void ExecuteInitializeMainInstanceCompleteHandle(const Ptr<InstanceObject>& instance, const Param& param,
                                                           bool isSync);
  virtual void OnChangeModelComplete(const Ptr<InstanceObject>& instance, const Param& param,
                                     const Ptr<InstanceObject>& lowInstance);
  virtual void OnLodModelCreateComplete(const Ptr<InstanceObject>& instance, const LodLoaderParam& param, bool isSync);

  // ---- The ends of the three chains

  void InitalizeModelCompleteHandle(const Ptr<InstanceObject>& instance, const Param& param, bool isSync);
  void ChangeCtrlAndWeaponCompleteHandle(const Param& param);
  void LodModelCreateCompleteHandle(const Ptr<InstanceObject>& instance, const LodLoaderParam& param);

  // ---- Answers to the request for the main instance

  void OnAsyncLoadMainModelComplete(const Ptr<InstanceObject>& instance, const Ptr<Object>& param);
  void OnSyncLoadMainModelComplete(const Ptr<InstanceObject>& instance, const Ptr<Object>& param);
  void OnLoadMainModelCompleteFrameHandle(const Ptr<InstanceObject>& instance, const Ptr<Object>& param);
  void OnLoadMainModelFail(const std::string& resourcePath, const Ptr<Object>& param);

  // ---- Tools

  /// An instance for a step of this generation; `arrived` gets none when it cannot be made.
  void Request(const std::string& path, RessStorgeType storeType, bool isSync, const InstanceAction& arrived);
  /// Notes a request that is under way. One that was over inside its call must not hide that of the step after it.
  void Await(uint32_t requestId);
  bool IsSameLoaderUniqueID(int loaderUniqueID) const { return loaderUniqueID == m_loaderUniqueID; }
  static void SetInstanceLayerToHideActor(const Ptr<InstanceObject>& instance);

  /// The main instance between two steps, with its load.
  struct Parked {
    Ptr<InstanceObject> instance;
    Param param;
  };
  /// One that an earlier load has left there goes back to the pool.
  void Park(const Ptr<InstanceObject>& instance, const Param& param);
  Parked TakeParked() { return std::exchange(m_parked, {}); }

  SceneActor* const m_actor;
  bool m_isHero = false;
  Parked m_parked;
  /// The last answer of `GetSceneActorPrefabInfo`, and what was asked.
  Ptr<SceneActorPrefabInfo> m_lastPrefab;
  uint32_t m_lastID = 0;
  bool m_lastQualtiySet = false;
  /// Whether that answer will do again; notes the question when not.
  bool IsAskedAgain(uint32_t id, bool needCheckQualtiySet);

 private:
  struct AppearanceResourceData;

  /// The load, if the answer is for the present one. A stale instance goes back.
  Param AcceptMainModel(const Ptr<InstanceObject>& instance, const Ptr<Object>& param);
  void LodModelLoadCompleteHandle(const Ptr<InstanceObject>& lodInstance);
  void InvokeInitializeInstanceCallBack(const Ptr<InstanceObject>& instance, const Param& param,
                                        const Ptr<InstanceObject>& lowInstance);
  void CancelCurrentAsyncLoader();

  void StartLoadAppearance(const Ptr<AppearanceResourceData>& data);
  void ShowAppearance(AppearanceResourceData& data);
  static void ClearAppearance(AppearanceResourceData& data);

  Ptr<SceneObject> m_parentRoot;
  /// The generation.
  int m_loaderUniqueID = 0;
  uint32_t m_currentAsyncLoaderID = 0;
  bool m_hadPrefetch = false;
  /// What is parked waits in the registry's queue.
  bool m_waitsForTurn = false;
  Ptr<ActorLodController> m_lodController;
  OrderedMap<int, Ptr<AppearanceResourceData>> m_appearanceResourceDatas;
  List<Ptr<Renderer>> m_bodyRenderers;
  Ptr<Renderer> m_mountRenderer;
};

}  // namespace brelm

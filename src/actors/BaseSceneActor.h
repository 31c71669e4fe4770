#pragma once
#include "Ground.h"
#include "actors/ActorEventBus.h"
#include "actors/ActorType.h"
#include "engine/base/LocalFact.h"
#include "engine/math/Rotation.h"
#include "math/VInt3.h"

namespace engine {
class TreeInstance;
class Renderer;
class SceneObject;
class Transform;
}  // namespace engine

namespace brelm {

class ActorComponent;
class ActorDisplayComponent;
class ActorLodController;
class ActorMoveComponent;
class ActorStateMachineComponent;
class AnimationContext;
class BaseModelLoader;
class BaseSceneActor;
class CreatureData;
class InstanceObject;
class MonsterData;
struct AddFxEvent;
struct AddHitFxEvent;
struct CreateActorParam;
struct CustomMaterialEvent;
struct HighLightEvent;
struct IStateEvent;
struct ReqMapItem;
struct SceneActorPrefabInfo;

/// All that one use of a pooled actor object changes. It is put back at once when the object leaves its pool: events
/// that were queued for a destroyed actor can still read who it was.
struct ActorLife {
  static constexpr uint8_t INIT_IN_VIEW_FLAG = 0, ADD_READY_VIEW_FLAG = 1, ADD_IN_VIEW_FLAG = 2, CAMP_EMPTY = 0;

  // ---- Who it is
  std::string name;
  /// The key of the registry. The role id for a player's leading card; from -2 downwards for what the client makes.
  int64_t m_SerialID = 0;
  /// The same on all clients of a lockstep battle, and the order of its logic.
  int64_t m_uniqueID = 0;
  uint32_t m_roleID = 0;
  /// The point of the map that placed it, if one did.
  Ptr<ReqMapItem> m_reqMapItem;
  std::string guildName, guildBadge;
  /// The player's position in the guild.
  int positionID = 0;
  bool m_isEnemy = false, m_isBoss = false;
  /// One of the local player's own cards.
  LocalFact<bool> m_isMyCard;
  /// Carried by a moving platform.
  bool m_isPendant = false;
  bool m_IsAuthorizedActor = true;
  Ptr<TreeInstance> m_behaviorTree;

  // ---- Kept by the containers: bit k is set while the actor is in the list, or the enemy list, of camp k
  uint8_t m_campFlag = CAMP_EMPTY, m_attackedCampFlag = CAMP_EMPTY;

  // ---- Kept by the show rules
  uint8_t m_inViewListFlag = INIT_IN_VIEW_FLAG;
  ActorViewType viewType = ActorViewType::NotInSight;
  /// They may drop the model when the actor leaves sight.
  bool canRemoveFromView = true;
  /// They prefetch the model while it is out of sight.
  bool m_NeedRefreshScene = true;
  bool m_needRefreshView = true;
  float m_LastRefreshSceneTime = 0;
  /// The squared distance to the hero, and whether it has come nearer (1) or gone away (-1) since the last look.
  float m_DistHeroSq = 0;
  VInt m_DistHeroSqLogic;
  int m_DistHeroSign = 0;

  /// The id of the model in use, 0 for none.
  uint32_t m_LoadedPrefabID = 0;
  /// The scene root under which the model goes.
  Ptr<SceneObject> m_parentRoot;

 protected:
  Ptr<CreateActorParam> _actorParam;
  Ptr<CreatureData> m_creatureData;
  Ptr<MonsterData> m_monsterData;
  mutable std::string m_gameObjectName;
  int m_LV = 0;
  EnumActorState m_state = EnumActorState::EAS_HasDestory;
  ActorControllerType _m_controllerType = ActorControllerType::NPC_CONTROLLER;
  bool _m_isInview = false, m_isInSight = false, m_forceHide = false;
  bool m_isLoadedModel = false, m_isDynamicInitComplete = false;
  /// Time that has passed and was not yet handed to the components.
  VInt m_LowFreqCurrentTime, m_LogicLowFreqCurrentTime;
  /// The part of it from before there was a display, whose components begin at 0.
  VInt m_timeBeforeDisplay;
  /// -1 until it is first needed.
  int m_lowFreqFrameMask = -1;
  /// The view rotation while there is no move component.
  Rotation m_rotation;
};

/// Everything that stands on a map: a pooled bag of components with a model.
///
/// An actor has two sides. The standing components are made with the object and serve every use of it. The display side
/// (moving, fighting, being seen) is taken from pools when the actor comes into sight, and may be dropped and set up
/// again while the actor stays registered:
///
///   created:    InitializeActorComponents, PreInitData, NotifyCreate         event ActorCreate
///   in sight:   NotifyInSight, DynamicInit: display side, the model loads    event ActorInSight
///   in view:    NotifyInst: the model is there                               event ActorInst
///   far away:   NotifyOutSight, StoreDisplayActorComponent                   event ActorOutSight
///   destroyed:  NotifyDestory, and back to the pool                          event ActorDestroy
///
/// GameActorMgrHelper creates and destroys actors. They travel as plain pointers and are kept as `LifePtr`.
class BaseSceneActor : public Object, public ActorLife {
 public:
  using Components = List<Ptr<ActorComponent>>;
  using ActorCallback = Delegate<void(BaseSceneActor*)>;
  using InstanceCallback = Delegate<void(const Ptr<InstanceObject>&, const Ptr<Object>& param)>;
  using InstanceFailCallback = Delegate<void(const std::string& error, const Ptr<Object>& param)>;

  /// Within this squared distance to the hero a shown actor is updated in every frame.
  static constexpr float ms_alwayUpdateAreaSqr = 9;

  // ---- Identity and data
  virtual ActorType GetSceneActorType() const = 0;
  virtual EnumActorViewType ActorViewEnumType() const { return EnumActorViewType::Monster; }
  /// The actor under local control.
  virtual bool m_isHero() const { return false; }
  virtual bool m_isPlayer() const { return m_isHero(); }
  /// This client drives it.
  virtual bool IsAuthorizedActor() const { return m_IsAuthorizedActor; }
  bool IsRobot() const;
  /// "Guard_42"; it stays as it was first asked for.
  const std::string& GameObjectName() const;
  int LV() const { return m_LV; }
  /// Thousands are dropped.
  void SetLV(int level) { m_LV = level % 1000; }
  ActorControllerType ControllerType() const { return _m_controllerType; }
  void RegisterController(ActorControllerType type) { _m_controllerType = type; }
  EnumActorState GetState() const { return m_state; }
  void SetState(EnumActorState state) { m_state = state; }
  /// Each of the three may be none.
  const Ptr<CreatureData>& GetCreatureData() const { return m_creatureData; }
  const Ptr<MonsterData>& GetMonsterData() const { return m_monsterData; }
  const Ptr<CreateActorParam>& GetCreateActorParamData() const { return _actorParam; }
  void UpdateData(const Ptr<CreateActorParam>& param);
  /// The model loader gets them too.
  void SetData(const Ptr<CreateActorParam>& param);
  bool Equals(const BaseSceneActor* other) const { return other && other->m_SerialID == m_SerialID; }
  int32_t GetHashCode() const { return static_cast<int32_t>(m_SerialID); }
  /// A seed that differs from actor to actor and from frame to frame.
  int32_t GetFrameRandom() const;

  // ---- Place. Without a display side the create parameters hold it.
  Vector3 GetPosition() const;
  Vector3 GetViewPosition() const { return GetPosition(); }
  VInt3 GetLogicPosition() const;
  /// Leaves the logic position alone.
  void SetPosition(const Vector3& position);
  void SetLogicPosition(const VInt3& pos, bool needSyncViewPosition);
  Rotation GetRotation() const;
  void SetViewRotation(const Rotation& rotation);
  Vector3 GetViewForward() const;
  Vector3 GetViewUp() const;
  Vector3 GetViewRight() const;
  VInt3 GetLogicForward() const;
  VInt3 GetLogicRight() const;
  VInt3 GetLogicEulerAngel() const;
  Vector3 GetViewEulerAngel() const;
  void SetViewEulerAngel(const Vector3& degrees);
  Vector3 GetViewLocalEulerAngel() const;
  void SetViewLocalEulerAngel(const Vector3& degrees);
  float GetViewEulerAngelY() const { return GetViewEulerAngel().y; }
  VInt GetViewRadius() const;
  void OnActorEnableCorrectHeight(bool enable);

  // ---- Components. Both lists are sorted by update priority, equal ones in the order of their coming.
  /// There only while the display side is.
  Ptr<ActorMoveComponent> moveComponent;
  Ptr<ActorDisplayComponent> viewComponent;
  Ptr<ActorStateMachineComponent> StateMachineComponent;

  void AddActorComponent(const Ptr<ActorComponent>& component);
  void AddDispayActorComponent(const Ptr<ActorComponent>& component);
  /// The last T of the standing list, else of the display list, else none. It is neither uninitialised nor stored.
  template <class T>
  Ptr<T> RemoveActorComponent() {
    return static_cast<T*>(
        RemoveComponentWhere([](ActorComponent* one) -> bool { return dynamic_cast<T*>(one); }).raw());
  }
  const Components& GetActorComponents() const { return m_ActorComponentList; }
  const Components& GetDisplayActorComponents() const { return m_displayActorComponentList; }
  /// A class without a pool is made anew.
  template <class T>
  static Ptr<T> GetActorComponentFromPool() {
    return static_cast<T*>(FetchComponent(typeid(T), &CreateActorComponent<T>).raw());
  }
  /// Ends the component's life; one of a pooled class gets `PreStore` and goes back.
  static void StoreActorComponent(const Ptr<ActorComponent>& component);

  // ---- The actor's own event bus
  template <class Event>
  void RegisterComponentEvent(const Delegate<void(const Event&)>& handler, bool isDynamic = true) {
    m_ActorComponentEventRouter.Register(handler, isDynamic);
  }
  template <class Event>
  void UnRegisterComponentEvent(const Delegate<void(const Event&)>& handler) {
    m_ActorComponentEventRouter.UnRegister(handler);
  }
  template <class Event>
  void SendActorComponentEvent(const Event& event) {
    m_ActorComponentEventRouter.Send(event);
  }
  void ClearAllActorComponentEvents();
  void ClearAllActorComponentDynamicEvents();

  // ---- Life
  /// Once for each object.
  void Init();
  void InitializeActorComponents();
  /// Binds the create parameters and starts the standing components.
  virtual void PreInitData(const Ptr<CreateActorParam>& param);
  /// New parameters for a live actor. Observers see it destroyed and created; its components and model stay.
  void InitData(const Ptr<CreateActorParam>& param);
  void NotifyCreate();
  /// Sets up the display side and starts to load the model, each unless it was done. A dynamic load waits its turn
  /// among the few models that are shown in a frame.
  void DynamicInit(bool isDynamic);
  bool IsDynamicInitComplete() const { return m_isDynamicInitComplete; }
  /// The model has come; it is about to go; it has been replaced.
  virtual void NotifyInst();
  virtual void NotifyUnInst();
  void NotifyAfterChangePrefab();
  /// Drops the display side. The next one begins where this one stood.
  void StoreDisplayActorComponent();
  virtual void NotifyDestory();
  /// The object is like a new one.
  virtual void ResetLife();
  /// The object is not needed any more. It lets go of its parts, which may be holding on to it.
  virtual void Dismantle();
  void OnChangeCamp(int oldCamp);
  /// Any map but the main city.
  static bool IsInFightScene();

  // ---- Sight and view
  bool ActorIsInViewList() const { return m_inViewListFlag >= ADD_IN_VIEW_FLAG; }
  void AddInViewFlag() { m_inViewListFlag |= ADD_IN_VIEW_FLAG; }
  void RemoveInViewFlag() { m_inViewListFlag &= ~ADD_IN_VIEW_FLAG; }
  bool ActorIsInReadyList() const { return m_inViewListFlag & ADD_READY_VIEW_FLAG; }
  void AddInReadyFlag() { m_inViewListFlag |= ADD_READY_VIEW_FLAG; }
  void RemoveInReadyFlag() { m_inViewListFlag &= ~ADD_READY_VIEW_FLAG; }
  /// Its model exists, drawn or not.
  bool m_isInView() const {
    SharedLogic::check("whose model is there");
    return _m_isInview;
  }
  void SetIsInView(bool isInView);
  /// The show rules have admitted it.
  bool IsInSight() const { return m_isInSight; }
  /// In view or, since models load at different times on different devices, in sight on lockstep maps.
  bool CanExecuteLogic() const;
  /// Neither guards against repetition.
  void NotifyInSight();
  virtual void NotifyOutSight();
  /// Stays shown behind the viewer.
  virtual bool IsShowInBack() const { return false; }
  /// Whether the show rules may drop the model and keep the actor.
  bool CanDestoryOnlyGb(bool checkSight) const {
    return canRemoveFromView && (!checkSight || viewType == ActorViewType::NotInSight);
  }
  bool IsNeedNavPath() const;
  /// The actor's own sight radius; 0 for none.
  virtual float DisplayRange() const { return 0; }
  /// Both store the squared distance on the ground.
  VInt RefreshLogicDistHeroSqLogic(const VInt3& heroPos);
  float RefreshLogicDistHeroSq(const VInt3& heroPos) { return RefreshLogicDistHeroSqLogic(heroPos).scalar(); }
  virtual int RefreshDistSign(const Vector3& /*heroPos*/) { return 0; }

  // ---- Updates. Far, hidden and unseen actors skip frames and get the time later; the result tells whether it ran.
  bool UpdatSceneActor(bool needUpdate, bool needUpdateLogic, VInt time);
  bool UpdateLockStepSceneActor(bool needUpdate, bool needUpdateLogic, VInt time);
  virtual bool NeedFrameUpdate() const { return false; }
  virtual void UpateStateMachine(bool needUpdate, bool needUpdateLogic, VInt time) = 0;
  virtual void TryChangeState(const IStateEvent& evt) = 0;
  virtual void UpdateShowHpBar() = 0;

  // ---- The model
  Ptr<InstanceObject> m_ActorInstance;
  const Ptr<BaseModelLoader>& ModelLoader() const { return m_modelLoader; }
  /// None without a model.
  Ptr<SceneObject> gameObject() const;
  uint32_t m_CurrentPrefabID() const;
  void SetLoaderCallBack(const ActorCallback& onEnd, const InstanceCallback& onInstance,
                         const InstanceFailCallback& onFail);
  void StartLoadModel(bool isDynamic);
  /// Whether the loader can change the present model into that of the parameters.
  bool ChangeModel(const ActorCallback& onEnd, const Ptr<CreateActorParam>& param);
  bool PrefetchResource(bool& isGotoNextFrame);
  Ptr<SceneActorPrefabInfo> GetSceneActorPrefabInfo(uint32_t id, const Ptr<CreateActorParam>& data,
                                                    bool needCheckQualtiySet, bool isHero) const;
  Ptr<SceneActorPrefabInfo> GetCurrentSceneActorPrefabInfoInQualtiySet() const;
  /// False when the loader has begun another load since.
  bool InitializeInstanceCompleteHandle(int loaderUniqueID, bool isSync);
  void SetActorInstanceByInst(const Ptr<InstanceObject>& instance);
  virtual void SetActorGameObjectParent(const Ptr<Transform>& parentNode);
  const List<Ptr<Renderer>>& GetCSMRendererList() const;
  void SetPlayerAnimationContext(AnimationContext& context);

  // ---- The coarse model. Only cards and NPCs have a controller for one; the others always show their normal model.
  Ptr<ActorLodController> m_lodController;
  void InitLowQualityModel(const Ptr<Transform>& parentNode);
  void SetPlayerAnimationContextLowModelComponent(AnimationContext& context);
  void UpdateLowAnimatorCullingMode();
  bool CheckNeedLodModel() const;
  /// The coarse model stays beside the normal one, to cast the shadow.
  bool CheckEnableLowModelShadow() const;
  Ptr<SceneObject> GetLowQualityModel() const;
  Ptr<InstanceObject> GetLowQualityInstanceObject() const;
  void SetLodLowModel(const Ptr<InstanceObject>& instance);
  bool IsNormalModel() const;
  void UpdateLod();
  bool StartLoadLodModel(bool isSync);
  void NotifyLodChange(const Ptr<InstanceObject>& instance, bool isNormal);

  // ---- Hiding
  bool IsForceHide() const { return m_forceHide; }
  /// Holds over the show rules, and stops the animators.
  void SetAcotrForceHide(bool forceHide);
  void SetActorForceHideHandle(bool forceHide);
  /// The same for a scripted scene: animators go on.
  void DisplayForeHide(bool forceHide);
  void DisableAnimator(bool forceHide);
  /// For the show rules.
  void SetActorHide(bool isShow);

  // ---- To the display component and its children; nothing happens while there is no model
  void HandleAddFx(const AddFxEvent& event);
  void HandleRemoveFx(const std::string& key);
  void HandleAddHitFx(const AddHitFxEvent& event);
  void HandleShowSkillFx(bool isShow);
  void OnActorFadeEvent(bool isFadeIn, float fadeTime);
  void OnWeaponFadeEvent(bool isFadeIn, float fadeTime);
  void OnStopActorWeaponFadeEvent();
  void OnActorHitShake(const Vector3& direction);
  void HandleHightLightEvent(const HighLightEvent& event);
  void HandleRemoveHighLightEvent(int causeType, int bodyPartMask, int causeBuffId);
  /// Only the player's own cards leave ghosts.
  void HandleShowGhost(bool enable, int ghostType, float duration, float flowSpeed);
  void HanleHideGhostByLayer(bool hide);
  void SetFrozenEffect(bool enable);
  void SetGhostLightEffect(bool enable);
  void OnCustomMaterialEvent(const CustomMaterialEvent& event);
  void OnActorParticialHit(float weight, float speed, int hitPos);
  void ChangeDisplayDriveState(bool isDriving);
  void AppearHandle(bool isShow);

  /// The hero touches the actor; the hero sets out for home.
  virtual void HandleCollisionHero(bool /*enter*/) {}
  virtual void HandleHeroGobackHomeCity(bool /*enter*/) {}

 protected:
  BaseSceneActor();
  ~BaseSceneActor() override;

  // ---- What a class of actors consists of, in the order of the calls
  virtual void InitAddActorComponent() {}
  /// Makes the model loader.
  virtual void InitOthersParam() {}
  virtual void InitActorComponentData(const Ptr<CreateActorParam>& param);
  virtual void AllSceneDisplayAddActorComponent() {}
  virtual void FightDisplayAddActorComponent() {}
  virtual void AddDisplayActorComponentWithData() {}
  virtual void DisplayInitData(const Ptr<CreateActorParam>& param);
  virtual void BeforeOnStartLogicHandle(const Ptr<CreateActorParam>& /*param*/) {}
  /// Gives the display components back and forgets the handles to them.
  virtual void StoreDisplayActorComponentHandle();

  template <class T>
  Ptr<T> AddStanding() {
    const Ptr<T> component = make<T>();
    AddActorComponent(component);
    return component;
  }
  template <class T>
  Ptr<T> AddDisplay() {
    const Ptr<T> component = GetActorComponentFromPool<T>();
    AddDispayActorComponent(component);
    return component;
  }

  virtual void Update(float /*fTime*/) {}
  virtual void BaseSceneActorInSightHandle();
  virtual void OnActorInSight();
  virtual void OnActorOutSight();
  virtual void ModelChangeInSightHandle() {}
  /// The layer of the model while it is shown; it begins hidden.
  void InitViewLayer(int defaultLayer);

  Ptr<BaseModelLoader> m_modelLoader;

 private:
  /// What one update asks of the components.
  struct Step;

  template <class T>
  static Ptr<ActorComponent> CreateActorComponent() {
    return make<T>();
  }
  static Ptr<ActorComponent> FetchComponent(const std::type_info& type, Ptr<ActorComponent> (*create)());
  Ptr<ActorComponent> RemoveComponentWhere(bool (*isWanted)(ActorComponent*));
  void AddSorted(Components& list, const Ptr<ActorComponent>& component);
  /// Both end early when one of the components brings about the end of the actor or of its display side.
  template <class Operation>
  void Tell(const Components& list, Operation operation);
  void UpdateList(const Components& list, const Step& step);
  /// An error of one component is logged, and the others still hear of the end.
  void TellOfEnd(const Components& list, void (ActorComponent::*operation)());

  void UpdateComponent(const Step& step);
  void UpdateComponentOnLockStep(const Step& step);
  void UpdateShowHpBarAndLod();
  int LowFreqFrameMask(bool isLockStep);
  void ModelChangeInstHandle(const Ptr<InstanceObject>& instance, bool isNormal);
  /// The display component while there is a model.
  ActorDisplayComponent* ShownDisplay() const;

  Components m_ActorComponentList, m_displayActorComponentList;
  ActorEventBus m_ActorComponentEventRouter;
};

}  // namespace brelm

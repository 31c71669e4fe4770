#pragma once
#include "actors/components/SceneActorCompositeComponent.h"
#include "actors/presentation/IActorInstComponent.h"
#include "engine/math/Rotation.h"

namespace engine {
class CharacterController;
class Transform;
}  // namespace engine

namespace brelm {

class ActorAnimationComponent;
class ActorFxComponent;
class ActorMainModelComponent;
class ActorMountComponent;
class ActorPositionComponent;
class ActorRotationComponent;
class ActorShaderControllerComponent;
class ActorWeaponControllerComponent;
class MonsterData;
struct HighLightEvent;

/// All that is seen of an actor. It always has a model, animations, lights and effects as children; by its kind the
/// actor gets weapons, a mount, bubbles and more. The display tells them when the model comes, changes and goes, and
/// makes the model follow the actor every frame.
///
/// Actors are hidden by moving their renderers to a layer that no camera draws: their objects stay active. Several
/// operations that are called "Hide…" take whether to show.
class ActorDisplayComponent : public SceneActorCompositeComponent,
                              public IActorInstComponent,
                              public IActorLodChangeComponent {
 public:
  ActorDisplayComponent();

  // ---- Life

  void Initialize() override;
  void UnInitialize() override;
  void AddDynamicComponent(const Ptr<CreateActorParam>& data) override;
  void Update(float deltaTime) override;
  void OnActorInSight() override;
  void OnActorOutSight() override;
  void OnActorInst() override;
  void OnActorAfterInst() override;
  void OnActorUnInst() override;
  void OnBeforeLodChange(bool isNormal) override;
  void OnLodChangeInst(bool isNormal) override;
  void OnLodChangeInSight(bool isNormal) override;

  // ---- Place

  /// What follows the actor: the mount while he rides, else his model. None without a model.
  const Ptr<Transform>& ActorTransform() const { return m_ActorTransform; }
  const Ptr<Transform>& m_mountTrans() const { return m_mountTransform; }
  Ptr<CharacterController> characterController() const;
  /// While the actor is on the ground; nothing takes him off it.
  bool canDragCamera() const { return true; }

  /// Of `ActorTransform`; one that is set before the model is there waits for it.
  Ptr<Transform> parent();
  void SetParent(const Ptr<Transform>& parent);
  /// Puts the model itself below the node.
  void SetActorParent(const Ptr<Transform>& parentNode, bool keepWorldPos);
  void SetLocalPosition(const Vector3& position);

  // Both are worked out once a frame.
  Vector3 ActorPosition();
  Vector3 GetLocalEulerAngles();
  void SetLocalEulerAngles(const Vector3& degrees);

  /// Without a model these are the logic's.
  Vector3 GetTransformPosition();
  Rotation GetTransformRotation();
  /// The model takes over what has changed of the actor's place and turn.
  void SyncTransformPositionAndRotation();

  /// Hangs the node on a bone, or without one on the model; with `isHorse` the mount counts as the model.
  void SetParent(const Ptr<Transform>& node, std::string_view boneName, bool isHorse);
  /// Puts the node in front of the model, free of any parent.
  void SetFoward(const Ptr<Transform>& node, float distance);
  /// A model with a turret tilts it towards the point, by 15 degrees at most. An infinite speed means at once.
  void UpdateHeadLookAtParams(const Vector3& point, float rotationSpeed);

  // ---- Layers

  int layer();
  /// Of the model's and the mount's own objects, which colliders are found by.
  void SetLayer(int layer);
  /// Of what is drawn.
  int rendererLayer() const;
  void SetRendererLayer(int layer);
  void InitDefaultLayer(int layer) { m_DefaultLayer = layer; }
  static int GetHideLayer();
  /// The present layer, or the default one while the actor is hidden.
  int GetDisplayLayer();
  void RevertDefaultLayer();
  /// Only who has changed the layer last may revert it.
  void HandleChangeLayer(int64_t serialID, int replaceLayer, bool isDefault, bool isRevert);
  void SetActorLayerToDefault();
  void SetActorLayerToHide();

  // ---- Showing

  /// The model, its shadow, lights and animator.
  void HideActor(bool show);
  /// The model alone.
  void HideActorByLayer(bool show);
  /// Switches the renderers themselves.
  void ShowRender(bool show);
  void AppearHandle(bool show);
  void HideMountRender(bool active);
  void SetActive(bool active);
  void ForceHideSetActive(bool forceHide);
  void UpdateModelSpringBoneShowState();

  // ---- The flat shadow under the actor

  void SetPlaneShadow(bool show);
  /// As the quality settings want it.
  void ReloadShadow();
  void HideActorShadow(bool show);
  void SetShadowPositionAndReload();
  /// The flat shadow, or else the one that is cast.
  void HideShadow(bool hidePlane);
  void ShowShadow();

  // ---- Weapons, mounts and vehicles

  void ChangeWeapon();
  void ShowWeaponShadow(int layer);
  /// For the mount component, when riding begins and ends.
  void RideMount(bool on, bool playRideFx);
  bool m_isOnMount() const { return _isOnMount; }
  void SetIsOnMount(bool isOnMount);
  /// A rider gets off first.
  void HandleDrive(bool isDriving);

  // ---- Lights and trails

  void HandleHightLightEvent(const HighLightEvent& evt);
  /// A buff removes only the light that it has set; other causes remove all.
  void HandleRemoveHighLightEvent(int causeType, int bodyPartMask, int causeBuffId);
  void HandleShowGhost(bool enable, int ghostType, float duration, float flowSpeed);
  void HandleHideGhostByLayer(bool hide);

  const Ptr<ActorMainModelComponent> m_mainModelComponent;
  const Ptr<ActorAnimationComponent> m_animationComponent;
  const Ptr<ActorShaderControllerComponent> m_shaderComponent;
  const Ptr<ActorFxComponent> m_fxComponent;
  /// None for actors that have no such.
  Ptr<ActorWeaponControllerComponent> m_weaponComponent;
  Ptr<ActorMountComponent> m_mountComponent;

  Ptr<Transform> m_mainModelTransform;
  bool m_isShow = false, m_forceHide = false, m_isDriving = false;

 private:
  /// A value with the frame that it is good for.
  struct OfFrame {
    Vector3 value;
    int frame = -1;
  };
  struct HeadPitch {
    enum class Step { Idle, NewTarget, Turning } step = Step::Idle;
    Ptr<Transform> head;
    Vector3 point;
    float speed = 0;
    Rotation target;
  };

  template <class Child>
  Ptr<Child> AddChild();
  void AddNpcChildren(const Ptr<CreateActorParam>& data);
  void AddCardChildren();
  template <class Interface, class Call>
  void TellChildren(int first, int end, Call call);

  void InitLookRotateHandle();
  void RefreshAfterInst();
  void RefreshWeapon();
  void ApplyDefaultLayer();
  void SyncPosition();
  void SyncRotation();
  void UpdateHeadRotation(float deltaTime);
  void KeepRidingPose();
  void RideOn();
  void RideOff();
  void SetActorLayers(int rendererLayer, int shadowLayer, bool isShown);
  void HandleHitLight(const HighLightEvent& evt, bool body, bool weapon);
  void HandleBlockLight(const HighLightEvent& evt, bool body, bool weapon);
  void OnRain(const Ptr<Object>& weather, const Ptr<Object>&);
  void OnChangeShadow(const Ptr<Object>&, const Ptr<Object>&) { ReloadShadow(); }
  void OnProjectorShadow(const Ptr<Object>&, const Ptr<Object>&);

  ActorRotationComponent* m_rotationComp = nullptr;
  ActorPositionComponent* m_positionComp = nullptr;
  Ptr<Transform> m_ActorTransform, m_mountTransform, m_parent;
  /// The part of the model that turns, if not all of it does.
  Ptr<Transform> m_lookRotateTrans;
  HeadPitch m_headPitch;
  OfFrame m_actorPosition, m_localEulerAngles;
  int m_DefaultLayer = -1, m_layer = -1;
  int64_t m_lastChangeLayerSerialID = 0;
  bool _isOnMount = false;
};

}  // namespace brelm

#pragma once
#include <optional>

#include "actors/components/SceneActorComponent.h"
#include "actors/presentation/IActorInstComponent.h"

namespace engine {
class CharacterController;
class SceneObject;
class Transform;
}  // namespace engine

namespace brelm_resource {
struct ResHorse;
struct ResMountSpecies;
}  // namespace brelm_resource

namespace brelm {

class ActorDisplayComponent;
class ActorTransformCacher;
class MonoMountController;
class NoPlayerDamageTrick;
struct ActorRideMountEvent;

/// Lets an actor ride: loads the mount, has the display seat him, gives him the mount's speeds for the time, and
/// tramples what is in the way of a full gallop.
class ActorMountComponent : public SceneActorComponent, public IActorInstComponent {
 public:
  void Initialize() override;
  void UnInitialize() override;
  void InitData(const Ptr<CreateActorParam>& data) override;
  void UpdateLogic(VInt deltaTime) override;
  void OnActorDestory() override;
  void OnActorInst() override;
  void OnActorAfterInst() override;
  void OnActorUnInst() override;

  /// Mounts, or with a mount id of 0 or less dismounts. So does a request to change, for one who rides.
  void RideMountHandle(const ActorRideMountEvent& evt);
  void Dismount();
  /// In the main city: sits up on what he rides there by the server's word, if he does.
  void RideCurMount();
  /// Takes the mount away and gives the rider his own speeds back, without sound or word to anybody.
  void RideOff(bool playRideFx);

  bool IsMounting() const { return m_mountID > 0; }
  /// The hero has got off too short a while after getting on.
  bool IsCDing() const;
  bool bLoadingMountModel() const { return m_mountLoaderID != 0; }
  /// The mount that the actor would ride.
  int m_serverMountID();
  Ptr<brelm_resource::ResHorse> GetHorse() const;
  bool CanBumpDamage();
  VInt height() const;
  /// The sum of what the genes give; 1 when that is nothing.
  static float GetMountSpeedPercentByGenes(const List<int>& genes);

  // ---- For the display

  const Ptr<Transform>& MountRenderTrans() const { return m_rendererTrans; }
  void SetActorLayer(int meshLayer, int shadowLayer);
  void SetShadowLayer(int layer);
  void SetRendererLayer(int layer);
  void SetPlaneShadow(bool show);
  void HideMountRender(bool active, int layer);

  /// The species that is ridden; 0 after a ride, -1 before the first.
  int m_mountID = -1;
  int mountRideTime = 0;
  Ptr<Transform> m_mountTrans;
  Ptr<CharacterController> m_MountCharacterController;

 private:
  struct Speeds {
    VInt move, normal, fast;
  };

  void LoadMount(const ActorRideMountEvent& evt);
  void StopLoad();
  void OnMountLoaded(const Ptr<SceneObject>& model, const ActorRideMountEvent& evt, bool isHeros);
  void RideOn(const ActorRideMountEvent& evt, const Ptr<SceneObject>& model, int speciesID, int ownMountID);
  void GetOff();
  void InitMountComponent(const Ptr<SceneObject>& model);
  void RemoveMountComponent();
  void TakeMountSpeeds(const brelm_resource::ResMountSpecies& species, bool isOwn);
  void SetSpeeds(const Speeds& speeds);
  void RestoreSpeeds();
  void PlaySound(const Ptr<brelm_resource::ResMountSpecies>& species, int index);
  void OnRideMountPowerEnd(const Ptr<Object>& cardID, const Ptr<Object>&);
  void DismountAfterSkill();
  void ClearRideTimer();

  ActorDisplayComponent* m_displayComp = nullptr;
  int m_paramMountID = -1;
  List<int> m_mountGenes;
  /// The rider's own, while he has a mount's.
  std::optional<Speeds> m_savedSpeeds;
  VInt m_lastRideTime = -1;
  int rideTimerId = 0;
  uint32_t m_mountLoaderID = 0;
  /// Counts the loads: only the last one is wanted.
  uint32_t m_loadNumber = 0;
  Ptr<NoPlayerDamageTrick> m_damageTrick;
  Ptr<ActorTransformCacher> m_transCacher;
  Ptr<Transform> m_shadowTrans, m_rendererTrans;
  List<Ptr<Transform>> m_effectNodes;
  Ptr<MonoMountController> m_mountMonoController;
};

}  // namespace brelm

#pragma once
#include "combat/damage/state/ActorCreatureComponent.h"
#include "combat/damage/state/GuideArrow.h"
#include "engine/math/Vector3.h"
#include "math/VInt.h"
#include "schema/enums/PointType.h"

namespace brelm {

class HurtInfo;
class SceneActor;
struct CreateActorParam;

/// The life of a hero card: its health for the interface, who helped to kill it, and what belongs to the player's own
/// card: the ambience, the boss's bar, the guide arrow.
class ActorDealForHeroComponent : public ActorCreatureComponent {
 public:
  /// Shows the arrow towards that point, or towards the boss when the type is that of monsters; or takes it away.
  void HandleArrowEvent(bool destroy, PointType type, const Vector3& destination);
  /// Within so many thousandths of a unit; 0 while the card navigates.
  int GetNearEnemyCount(int distance);

  void HandleCountKillMsg(SceneActor* killer, const Ptr<HurtInfo>& hurt) override;
  void HandleDeath() override;

  void Initialize() override;
  void UnInitialize() override;
  void InitData(const Ptr<CreateActorParam>& data) override;
  void Update(float deltaTime) override;

  /// No ambience meanwhile.
  bool IsFightLoading = false;

 protected:
  void OnUpdateHurt(SceneActor* attacker, const Ptr<HurtInfo>& hurt) override;

 private:
  /// Takes the bar of a boss away whom the hero leaves behind.
  void CheckBossBar();
  /// The boss aimed at, if he is too far away for his bar.
  SceneActor* FarTargetBoss() const;
  void HandleChangeToFullSpeed(const Ptr<Object>&, const Ptr<Object>&);
  void LoadingEnder(const Ptr<Object>&, const Ptr<Object>&) { IsFightLoading = true; }
  void LoadingLeave(const Ptr<Object>&, const Ptr<Object>&) { IsFightLoading = false; }
  void HideArrow(const Ptr<Object>&, const Ptr<Object>&) { m_arrow.m_CantShowArrow = true; }
  void ShowArrow(const Ptr<Object>&, const Ptr<Object>&) { m_arrow.m_CantShowArrow = false; }
  void UpdateArrow();

  /// When each attacker, by its serial id, struck last.
  OrderedMap<int64_t, VInt> m_getHurtTimeDic;
  double _lastRuningTime = 0;
  GuideArrow m_arrow;
  /// Whose bar was taken away last, until he is near again.
  LifePtr<SceneActor> m_farBoss;
};

}  // namespace brelm

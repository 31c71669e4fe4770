#pragma once
#include "actors/components/SceneActorComponent.h"
#include "math/VInt.h"

namespace brelm {

class CreatureData;
class SceneActor;

/// What an attacker's own damage does to it: leech heals, and rebound hurts. Both are gathered while the blows of an
/// attack land and applied together a moment later, so that there is one number for each.
class ActorDamageDeriveComponent : public SceneActorComponent {
 public:
  /// Blows of an older sequence than the one being gathered are ignored.
  void HandleDamageDeriveEvent(int dmgSeq, int damageID, int64_t damage, SceneActor* victim);
  /// A new attack begins: what was gathered is applied.
  void HandlePlayAttackEvent() { OnDamageDerive(); }

  void UpdateLogic(VInt deltaTime) override;
  void OnActorInSight() override;
  void OnActorDestory() override;

 private:
  /// By damage id; each has its own cap.
  using Amounts = OrderedMap<int, VInt>;

  void Gather(Amounts& amounts, int damageID, VInt amount);
  void OnDamageDerive();
  void ApplyLeech();
  void ApplyRebound();

  Ptr<CreatureData> m_creatureData;
  Amounts m_leechHPDic, m_reboundDmgDic;
  LifePtr<SceneActor> m_lastSourceActor;
  bool m_hasDmgDerive = false;
  int m_curDmgSeq = -1;
  VInt m_nextCalcResultTime;
};

}  // namespace brelm

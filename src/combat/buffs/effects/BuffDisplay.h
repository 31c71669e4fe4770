#pragma once
#include <string>

#include "combat/buffs/BuffKinds.h"
#include "combat/buffs/CBuffFx.h"
#include "engine/math/Vector3.h"
#include "math/VInt.h"
#include "records/Record.h"

namespace engine {
class Transform;
}  // namespace engine

namespace brelm_resource {
struct ResBuff;
}  // namespace brelm_resource

namespace brelm {

class ActorEffectController;
class BaseBuff;
class InstanceObject;
class SceneActor;
struct BuffFxCacheData;
struct CBuffFx;

/// All that one effect of a buff shows: effects and lines on the actors, lights on the model, effects and a tint on the
/// screen, and its sound. Nothing here changes the battle.
class BuffDisplay : public Object {
 public:
  BuffDisplay(BaseBuff& effect, const ResBuff& buff);

  bool HasFx() const { return !m_fx->m_buffFxList.empty(); }
  const List<Ptr<ActorEffectController>>& EffectList() const { return m_effectList; }

  /// For a new carrier.
  void Reset();
  /// What is asked for again with every execution, and its end: the screen's effects and the model's lights.
  /// It goes on while another effect of the carrier shows it, unless the carrier himself is no longer shown.
  void HandleUIFx(bool show, bool isKeptByOthers = true) const;
  void HandleSpecialEffectType(bool isBegin);
  /// Effects and sound, unless this run has had them.
  void UpdateBuffEffectState();
  void ResumeEffect();
  /// A weapon that has come, or was switched off, has none of the model's looks.
  void ResumeWeaponLook();
  /// Of the actor clock.
  void SetStartTime(VInt time) const;
  /// Gives up the effects that would stay for ever.
  void HandelEndEffect();

  /// The hero's screen takes the colour of the row for a while.
  void UpdateTint();
  void EndTint();

 private:
  enum class Tint { Waiting, On, Finished };
  struct Anchor {
    LifePtr<Transform> node;
    Vector3 offset;
  };
  using Arrival = Delegate<void(const Ptr<InstanceObject>&)>;

  void SwitchLook(bool isBegin);
  /// Those of the carrier's other effects that are at work.
  template <class Use>
  void ForOthers(Use use) const;
  /// A client that catches up with a battle shows only what stays.
  bool IsSkipped() const;
  void ShowFX();
  void ShowFxItem(const CBuffFx& fx);
  void ShowConnectFxItem(const CBuffFx& fx);
  Anchor GetFxDisplayParam(BuffDisplayPos position, const std::string& boneName, const SceneActor* actor) const;
  bool CheckHasAddFx(const Transform& parent, const CBuffFx& fx);
  bool CheckHasAddConnectFx(const Anchor& from, const Anchor& to, VInt time) const;
  void CreateFx(const CBuffFx& fx, const Arrival& arrive);
  Ptr<ActorEffectController> Control(const Ptr<InstanceObject>& instance, VInt time, bool eraseAfterDie);
  void AddActorEffect(const Ptr<ActorEffectController>& effect);
  void RemoveActorEffect(ActorEffectController* effect);
  void TellTint(bool isOn) const;

  BaseBuff& m_effect;
  const Ptr<BuffFxCacheData> m_fx;
  const std::string m_soundEffect;
  /// How far ahead of the actor the effects stand.
  const float m_areaCenterType;
  List<Ptr<ActorEffectController>> m_effectList;
  bool m_isInitBuffFx = false;
  Tint m_tint = Tint::Waiting;
  /// Trails are counted.
  int m_trails = 0;
};

}  // namespace brelm

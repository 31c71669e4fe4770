#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"
#include "math/VInt.h"

namespace engine {
class Animator;
class ParticleSystem;
class Tween;
class WeaponTrail;
}  // namespace engine

namespace brelm {

class ActorComponent;
class BrelmDelayDeathFx;
class BrelmDelayShowFx;
class InstanceObject;
class SceneActor;

/// What an effect is to be; name what differs.
struct ActorEffectSetup {
  /// Hears of the end if it is an IActorDisableEffect.
  ActorComponent* owner = nullptr;
  Ptr<InstanceObject> instance = nullptr;
  /// Seconds of the effect's own clock; below 0 it never ends by itself.
  VInt destroyTime = -1;
  /// With 3 the end of a skill leaves it alone.
  int clearMode = 0;
  int skillSeq = 0;
  int displayIndex = -1;
  /// Called once, when its time is over.
  Delegate<void()> endCallback = nullptr;
  bool lockSpeed = false;
  /// It runs by frames even while the fight logic holds it.
  bool behit = false;
  /// The owner's unless given.
  SceneActor* actor = nullptr;
  /// It ends with its actor, and with `dependActor`.
  bool eraseAfterDie = false;
  /// Parts that come or go after a delay do so at once.
  bool ignoreDelayTime = false;
  SceneActor* dependActor = nullptr;
};

/// On the root of every effect of an actor: gives it a clock and an end, one speed and one pause for all that moves in
/// it, and takes it back to its pool, where it ends itself.
class ActorEffectController : public Component {
 public:
  using DisbaleActorCallBack = Delegate<void(ActorEffectController*)>;

  void Init(const ActorEffectSetup& setup);

  /// Ends it; with `notify` the owner hears of that.
  void DisableSelf(bool notify);
  void SetUnActiveParticle() { DisableSelf(false); }
  VInt destroyTime() const { return m_life.setup.destroyTime; }
  /// A time that is over ends it at once.
  void SetDestroyTime(VInt time);
  float runTime() const { return m_life.runTime.scalar(); }

  /// For the fight logic, while it holds the effect: it then steps the clock with `UpdateTime`. All others run by
  /// frames.
  void SetSteppedByTicks(bool stepped) { m_life.isSteppedByTicks = stepped; }
  void UpdateTime(VInt tick);

  /// A locked speed changes only with `init`.
  void SetSpeed(VInt speed, bool init = false);
  void PauseFX() { SetPaused(true); }
  void ResumeFX() { SetPaused(false); }
  void SetWeaponTrails(bool active);
  /// Tells the actor's baked model whether the joint that the effect hangs on is needed.
  void RefreshBakedJoint(bool add);

  int SkillSeq() const { return m_life.setup.skillSeq; }
  bool CanClear() const;
  static bool CheckLegal(const Ptr<Object>&) { return true; }

  void onEnable() override { InitComponents(); }
  void onDisable() override;
  void onFrame() override;
  void onDestroy() override;

  /// Those who want to hear of the end add themselves; all are dropped then.
  DisbaleActorCallBack DisbaleCallBack;
  /// Of the actors' clock.
  VInt m_startTime;
  int m_displayIndex = -1;
  /// How many buffs share it; theirs to count.
  int m_buffReUseNum = 0;

 private:
  struct Life {
    /// Without its pointers, which may end before the effect does: see below.
    ActorEffectSetup setup;
    LifePtr<ActorComponent> owner;
    LifePtr<SceneActor> actor, dependActor;
    bool hasActor = false, hasDependActor = false;
    VInt runTime, lastTime;
    bool isRunning = false, isSteppedByTicks = false, isPaused = false;
  };

  void InitComponents();
  void SetPaused(bool pause);
  void Advance(VInt time);
  void DisableWhenTimeEnd();
  bool HasLostActor() const;
  void StopCounting();
  template <class Use>
  void ForDelayedParts(Use use) const;

  Life m_life;
  VInt m_speed = VInt::One;
  bool m_hasInitComponents = false, m_isCounted = false;
  List<Ptr<ParticleSystem>> m_particleSystemList;
  List<Ptr<Animator>> m_animatorList;
  List<Ptr<Tween>> m_uiTweeners;
  List<Ptr<WeaponTrail>> weaponTraiList;
  List<Ptr<BrelmDelayShowFx>> m_delayShowFxList;
  List<Ptr<BrelmDelayDeathFx>> m_delayDeathFxList;
};

}  // namespace brelm

#pragma once
#include "actors/presentation/effects/GhostInstance.h"
#include "actors/presentation/effects/GhostType.h"

namespace brelm {

class SceneActor;

/// The after-images of the player's hero, and of his mount. A trail of a higher type interrupts a lower one, which goes
/// on afterwards with what is left of its time.
class ActorGhostEffect : public Object {
 public:
  static constexpr int ACTOR_GHOST_COUNT = 3;

  /// Builds the ghosts from the hero's present model; they stay until `Destory`.
  void Init(SceneActor* hero);
  void InitHorseGhost(const Ptr<Transform>& mount, int mountID);
  void Destory();

  /// A duration of -1 has no end. Under a trail of the same type only the duration counts; under one of a higher type
  /// it waits for that to end.
  void Enable(GhostType type, float duration, float followSpeed);
  /// Nobody wants trails of the type any more, neither the one that is seen nor those that were interrupted.
  void End(GhostType type);
  void HideByLayer(bool hide) { m_ghostInstance.HideByLayer(hide); }
  /// The ghosts' weapons glow for so many seconds.
  void WeaponRimLight(bool enable, float time);

 private:
  struct GhostParam;
  /// A trail that was interrupted at `m_cacheTime`.
  struct GhostEffectCache {
    float m_lastTime;
    double m_cacheTime;
    float m_followSpeed;
    GhostType m_type;
  };

  void Update();
  void Disable();
  void Interrupt(const GhostEffectCache& trail);
  void OnEnableSwitch(GhostType type, float duration, float followSpeed);
  void SetGhostMatCheckType();
  void PaintWeapons(const GhostParam& look);
  const GhostParam& TypeLook() const;

  LifePtr<SceneActor> m_actor;
  bool m_init = false;
  GhostInstance m_ghostInstance, m_horseGhostInstance;
  int m_curHorseID = -1;
  GhostType m_type = GhostType::None;
  /// The seconds that are left, or -1.
  float m_ghostLastTime = -1;
  float m_curFollowSpeed = 0;
  /// When the weapons stop glowing, or -1.
  double m_weaponRimLightTime = -1;
  List<GhostEffectCache> m_effectStack;
};

}  // namespace brelm

#pragma once
#include "Ground.h"
#include "combat/damage/records/DamageKinds.h"
#include "engine/base/Containers.h"
#include "engine/base/Delegate.h"
#include "records/Record.h"

namespace engine {
class Animator;
}

namespace brelm_resource {
struct ResProgramAniConfig;
}

namespace brelm {

class BasePAni;
class SceneActor;

/// Poses and turns from a table row, played on an actor that is being held. Once anything of it has begun, only `End`
/// ends it.
class CProgramAni : public Object {
 public:
  struct KeyEvent {
    Delegate<bool(CProgramAni*)> m_checkFunc;
    Delegate<void(CProgramAni*)> m_excuteFunc;
  };

  void Attach(SceneActor* actor, const Ptr<ResProgramAniConfig>& config);
  /// With its first update.
  void Play(float speed, BeHitPos hitPos);
  void Update();
  /// A pose that was frozen moves again.
  void End();
  bool isEnd() const { return m_beStart && m_isEnd; }
  /// The action runs once, as soon as the check holds: now, or in an update.
  void AddEvent(const Delegate<bool(CProgramAni*)>& check, const Delegate<void(CProgramAni*)>& execute);

 private:
  void StartDue(List<Ptr<BasePAni>>& waiting, double time);

  /// The poses and the turns that wait, by their starts, and all that have begun.
  List<Ptr<BasePAni>> m_pAniList, m_tAniList, m_playingAniList;
  List<KeyEvent> m_evtList;
  Ptr<Animator> m_animator;
  BeHitPos m_hitPos = BeHitPos::None;
  float m_speed = 1;
  bool m_beStart = false, m_isEnd = false;
};

}  // namespace brelm

#pragma once
#include "combat/damage/records/DamageKinds.h"
#include "records/Record.h"

namespace brelm_resource {
struct ResProgramAniConfig;
}  // namespace brelm_resource

namespace brelm {

class SceneActor;

/// Poses and turns from a table row, played on an actor that is being held.
class CProgramAni : public Object {
 public:
  void Attach(SceneActor* actor, const Ptr<ResProgramAniConfig>& config);
  void Play(BeHitPos hitPos, float speed);
  void Update();
  void End();
  bool isEnd() const { return m_isEnd; }

 private:
  bool m_isEnd = false;
};

}  // namespace brelm

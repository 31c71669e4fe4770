#pragma once
#include "Ground.h"
#include "engine/math/Vector3.h"

namespace brelm {

class ActorMainModelComponent;

/// Shakes what is drawn of an actor to and fro for a moment, less and less.
class ActorHitShakeEffect : public Object {
 public:
  /// Also during a shake, which then begins anew. The model stops it before it goes.
  void Init(ActorMainModelComponent* model, const Vector3& direction);
  void Stop();

 private:
  void Step();

  ActorMainModelComponent* m_mainModelComp = nullptr;
  Vector3 m_hitShakeDir;
  VInt m_hitShakeStartTime;
};

}  // namespace brelm

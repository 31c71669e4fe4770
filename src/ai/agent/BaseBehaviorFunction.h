#pragma once
#include "math/VInt.h"

namespace brelm {

class BrBehaviorTree;
class MonsterData;
class SceneActor;

/// A part of an agent that keeps something from tick to tick. It is bound and released with its agent, and hears of
/// the actor's life.
class BaseBehaviorFunction {
 public:
  virtual void Init(BrBehaviorTree& agent);
  /// Before each tick of the tree.
  virtual void Update() {}
  virtual void OnActorInst() {}
  virtual void OnActorInSight() {}
  virtual void OnActorOutSight() {}
  virtual void OnActorUnInst() {}
  /// The actor stays, its AI goes.
  virtual void UnInstallAI() { OnActorUnInst(); }
  virtual void OnChangeCamp(int /*oldCamp*/) {}
  virtual void Release();

 protected:
  ~BaseBehaviorFunction() = default;

  SceneActor* m_actor = nullptr;
  Ptr<MonsterData> m_md;
  BrBehaviorTree* m_bTree = nullptr;
};

}  // namespace brelm

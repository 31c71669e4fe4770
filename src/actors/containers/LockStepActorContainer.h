#pragma once
#include "actors/containers/BaseActorContainer.h"

namespace brelm {

/// The actors of a lockstep battle by their unique ids, which is how its actions name them.
class LockStepActorContainer final : public BaseActorContainer {
 public:
  /// Only on lockstep maps; the first of an id stays.
  void AddFrameActor(BaseSceneActor* actor);
  /// On any map: the battle may be over before its actors are.
  void RemoveFrameActor(const BaseSceneActor* actor);
  /// The hero is always found.
  BaseSceneActor* GetLockStepActorByUniqueID(int64_t uniqueID) const;
  bool CheckHaveMonsterId(int id) const { return m_frameActors.contains(id); }

  void Dispose() override { m_frameActors.clear(); }

 private:
  OrderedMap<int64_t, BaseSceneActor*> m_frameActors;
};

}  // namespace brelm

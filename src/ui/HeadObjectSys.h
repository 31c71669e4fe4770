#pragma once
#include "core/systems/TCoreSystem.h"

namespace engine {
class Transform;
}

namespace brelm {

class SceneActor;

/// A sign over an actor's head.
enum class HeadTipEnum {
  None = 0,
  TaskCanAccept = 1,
  TaskAccepted = 2,
  TaskFinished = 3,
  TaskCommited = 4,
  Branch_TaskCanAccept = 5,
  Branch_TaskAccepted = 6,
  Branch_TaskFinished = 7,
  Branch_TaskCommited = 8,
  TaskMax = 10,
  CardStation = 11,
  BuildingCollect = 15,
  BuildingCanUp = 16,
};

/// Names, bars and bubbles over the heads of actors.
class HeadObjectSys : public TCoreSystem<HeadObjectSys> {
 public:
  /// The follow camera is switched off.
  bool SelfLateUpdate = false;

  void PreLoadHeadNames();
  void ClearHeadNames();
  void AddOrUpdateHeadTip(SceneActor* actor, HeadTipEnum headTip);
  void RemoveActorTipEnum(SceneActor* actor);
  void SetHeadTipsState(SceneActor* actor, bool show);
  /// What all names hang on.
  Ptr<Transform> m_nameRoot();

  void Init() override;
};

}  // namespace brelm

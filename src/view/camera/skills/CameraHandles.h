#pragma once
#include "combat/skills/timeline/BaseEffectHandle.h"
#include "schema/enums/EEventType.h"

namespace brelm {

class SceneActor;

/// The handles of what skills ask of the camera. They only raise events, and only for the hero: the entries of others
/// run their windows to no effect.
class CameraEffectHandle : public BaseEffectHandle {
 public:
  EffectExecuteType GetEffectExecuteType() const final { return EffectExecuteType::View; }

 protected:
  /// Raises the event with the length of the window and the distance.
  static void AskForOffset(ActorFightLogicComponent& fightLogic, EEventType event, const BaseEffectInfo& info,
                           float distance);
};

class ZoomCameraHandle : public CameraEffectHandle {
 public:
  void InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) override;
  void Execute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) override;
};

class TranslateCameraHandle : public CameraEffectHandle {
 public:
  void InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) override;
  void Execute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) override;
};

class UpCameraHandle : public CameraEffectHandle {
 public:
  void InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) override;
  void Execute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) override;
};

class RotateCameraHandle : public CameraEffectHandle {
 public:
  void InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) override;
  void Execute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) override;
};

class RadialBlurHandle : public CameraEffectHandle {
 public:
  void InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) override;
  void Execute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) override;
};

/// Shakes at the start of the window, or at each frame with hits, as often as the attacks in the window can hit. A
/// skill that is cut short, anybody's, stops all shakes.
class ShakeCameraHandle : public CameraEffectHandle {
 public:
  void InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) override;
  void Execute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) override;
  void Update(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) override;
  void EndExecute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info, bool isForceStop) override;
};

/// Cut shots; lockstep maps have none.
class MoveCameraHandle : public CameraEffectHandle {
 public:
  void InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) override;
  void Execute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) override;
  void EndExecute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info, bool isForceStop) override;
  /// Whether no wall that stops the camera is near the actor's front. Only the first shot, with index 0, needs room.
  static bool PeerlessRayHitUnTransparentObject(SceneActor* actor, int index);
};

}  // namespace brelm

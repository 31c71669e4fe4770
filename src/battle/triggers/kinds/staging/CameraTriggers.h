#pragma once
#include <optional>

#include "battle/triggers/BaseSceneTrigger.h"
#include "engine/math/Rotation.h"

namespace engine {
class Transform;
}

namespace brelm {

class SceneActor;
enum class ELevelStateType;

// Triggers that take the camera away from the player.

/// Glides the camera to an object of the scene, and with another row back again. Until then the player has neither
/// camera nor interface. One move owns the camera; a second that comes meanwhile ends at once.
///
/// Numbers: the mode; 1 to take the input too; 1 to stand on the target's left rather than the hero's side; 1 or 2 to
/// announce the start or the end; millimetres by which it starts further back. Texts: the child, the tag, and
/// "1,,id_id" to let only these monsters act or "2,seconds" to end that.
class DungeonMoveMainCameraTrigger : public BaseSceneTrigger {
 public:
  /// A visit is over: nothing is left to return to.
  static void OnRelease() { Shared() = {}; }

 private:
  enum Mode { kReturn = -1, kLookAt = 0, kTurn = 1 };
  struct State {
    Ptr<Transform> m_mainCameraGBTrans;
    /// Where the last move to a target began, and where it was pulled back to; zero for none.
    Vector3 m_lastPos, m_returnEndPos;
    Rotation m_lastQua;
    float m_lastFieldView = 0;
    /// That of the crossbow's own camera, if the move began there.
    std::optional<float> m_fireCameraFiedView;
    /// That of the level before the first hold.
    ELevelStateType m_lastState{};
    List<LifePtr<SceneActor>> m_canBechaiorActors;
    /// The owner.
    const BaseSceneTrigger* trigger = nullptr;
  };
  static State& Shared() { return processState<State>(); }

  bool Execute() override;
  void Update(VInt deltaTime) override;
  /// Tells whether a glide has begun.
  bool Begin();
  bool LookAtTarget();
  bool TurnToTarget() const;
  bool Return();
  Ptr<Transform> GetTargetTrans() const;
  void SetStrParamState() const;
  void HoldHeroes() const;
  /// Announces a move and pulls the camera back along the way it looks.
  void Start(const Vector3& look) const;
  /// True once it is there.
  bool Glide() const;
  void OnEndUpdate();

  Vector3 m_targetPos;
  Rotation m_quaternion;
  VInt m_updateTime;
  bool m_glides = false;
};

/// Plays a shot, once no combined skill is running. Numbers: 0 on the rig and back, 1 on the rig for good, 10 on the
/// follow camera unless the second number is 1. Text: the shot.
class CameraPlayAnimTrigger : public BaseSceneTrigger {
  bool Execute() override;
  void Update(VInt deltaTime) override;
  void SkipTrigger() override;
  Ptr<Object> MoveParams() const;

  bool m_isWaitCombineSkill = false;
};

/// An effect before the lens. Number: its milliseconds. Text: its name.
class CameraFxTrigger : public BaseSceneTrigger {
  bool Execute() override;
};
/// Hangs the rig under an object, or the hero. Texts: the tag and the child.
class CameraSetParentTrigger : public BaseSceneTrigger {
  bool Execute() override;
};

}  // namespace brelm

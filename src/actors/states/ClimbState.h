#pragma once
#include "actors/states/TraversalState.h"
#include "engine/math/Vector3.h"

namespace brelm {

class SceneClimbPoint;

/// A card climbs along the path of a climb point, beginning at the end that is nearer, and steps off at the other.
class ClimbState : public TraversalState {
 public:
  int GetStateType() const override { return ActorStateType::Climb; }
  void EnterState(BaseState* preState, const IStateEvent& evt) override;
  void LeaveState(BaseState* nextState) override;
  bool IsStateEnded(VInt deltaTime) override;
  void Update(float deltaTime) override;

 private:
  struct Climb {
    Ptr<SceneClimbPoint> m_curClimbArea;
    /// In the order in which they are passed; `m_isForward` when that is the map's.
    List<Vector3> m_ClimbPoints;
    bool m_isForward = true, m_isUp = true;
    /// The point that was passed last.
    int m_curClimbPointIndex = 0;
    float m_speed = 0;
    bool m_climbStop = false, m_climbFinished = false;
    /// The end animation has begun, so idle means that the climb is over.
    bool m_isEndState = false;
    bool m_isClimbAnimEnd = false;
  };

  void TakePath();
  void StepOn();
  Vector3 Segment() const;
  void ReachNextPoint();
  void PlayEnd();
  void UpdateAnimation();
  void Finish();
  void SetFollowerPosition();
  std::string AnimationName(std::string_view phase) const;
  Vector3 LookDir() const;

  Climb m_climb;
};

}  // namespace brelm

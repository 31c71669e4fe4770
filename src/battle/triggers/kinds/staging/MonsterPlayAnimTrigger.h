#pragma once
#include "battle/triggers/BaseSceneTrigger.h"
#include "engine/math/Vector3.h"

namespace brelm {

class SceneActor;

/// One monster's flight. All AI is off until it lands.
class MonsterJumpCurve {
 public:
  /// The animations are those of take-off, flight and landing.
  MonsterJumpCurve(SceneActor* actor, const Vector3& from, const Vector3& to, float seconds,
                   std::vector<std::string> animations);

  void Update(float deltaTime);
  void Land();
  bool isAnimCurveEnd() const { return !m_actor; }

 private:
  LifePtr<SceneActor> m_actor;
  Vector3 m_vecForward, m_VecActorPos;
  float m_fAnimTimes, m_fVerticalSpeed, m_fHorizonSpeed;
  VInt m_fAnimBeginTime;
  float m_fAnimTotleDis = 0;
  std::string m_landing;
};

/// All monsters of an id play an animation, and it ends with the first of them. Or they jump, and it never ends.
///
/// Numbers: the seconds of a jump, the monster, hundredths of a second before the jump, 1 if the camera goes along.
/// Texts: the animation or those of the jump, and for a jump its start and its end.
class MonsterPlayAnimTrigger : public BaseSceneTrigger {
  bool Prepare() override;
  bool Execute() override;
  void Update(VInt deltaTime) override;
  void EndExecute() override;
  bool IsJump() const { return !Text(1).empty() && !Text(2).empty(); }
  void PlayInPlace(const List<int>& serialIDs);
  static void LeaveToLogic(SceneActor& monster);
  void BeginJump(const List<int>& serialIDs);
  void UpdateJumps(VInt deltaTime);

  std::string m_playAnim;
  List<LifePtr<SceneActor>> m_playAnimActors;
  VInt m_playsSince;
  List<MonsterJumpCurve> m_JumpCurve;
};

}  // namespace brelm

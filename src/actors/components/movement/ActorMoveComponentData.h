#pragma once
#include "actors/components/movement/MoveTypes.h"
#include "math/VInt.h"

namespace brelm {

class SceneActor;

/// How fast an actor moves. The move type decides on a factor, which goes into the creature's attributes. A card's run
/// turns into a full-speed run after a while; a rider who leaves one coasts to a stop.
class ActorMoveComponentData {
 public:
  /// Forgets the last life.
  void Init(SceneActor* actor);

  EMoveType m_moveType() const { return _m_moveType; }
  /// A run never replaces a full-speed run.
  bool CanCover(EMoveType mt) const { return _m_moveType != EMoveType::FullSpeedRun || mt != EMoveType::Run; }
  /// The same type is entered again when the actor has mounted or dismounted since.
  void SetMoveType(EMoveType mt, bool isNav);
  void TransitToFullSpeedRun(EMoveType preType = EMoveType::Run, bool isNav = false);
  /// Takes the time of the run-up anew: on foot, or that of the mount.
  void CheckSpeedUpSpeed();
  /// Every tick: the run-up, or the coasting.
  void UpdaetSpeed(VInt deltaTime);

  /// Computed once per frame.
  VInt GetMoveSpeed();
  /// As of the last change of type; it runs out while the actor coasts.
  VInt CurrentMoveSpeed() const { return m_currentMoveSpeed; }
  bool TransitToStop() const { return m_transitToStop; }

  VInt m_currentSpeedAdd() const { return _m_currentSpeedAdd; }
  /// Scaled by the vigilance.
  void SetCurrentSpeedAdd(VInt factor) { _m_currentSpeedAdd = factor * m_vigilantSpeedScale; }
  /// Writes the factor into the creature's attributes; at least -1.
  void SetSpeedAdd(VInt add);
  /// Counts from the next change of type.
  void VigilantSpeedScale(VInt scale) { m_vigilantSpeedScale = scale; }
  /// The hero's follows his attributes.
  VInt m_aniSpeed() const;
  void SetAniSpeed(VInt speed) { _m_aniSpeed = speed; }
  float GetMoveAnimSpeedAdd() const;

  VInt m_vigilantSpeedScale = VInt::One;

 private:
  bool IsOnMount() const;
  void SetFactors(VInt speed, VInt animation);
  void TransitToNone(EMoveType preType);
  void TransitToRun(bool isNav);
  void TransitToOther();
  bool NeedTransitToStop(EMoveType preType) const;
  void UpdateSpeedUp(VInt deltaTime);
  void UpdateSpeedDown(VInt deltaTime);

  SceneActor* m_actor = nullptr;
  EMoveType _m_moveType = EMoveType::None;
  VInt _m_aniSpeed = VInt::One, _m_currentSpeedAdd = VInt::One;
  bool m_lastmoveIsNav = false;
  /// As of the last change of type.
  bool m_isOnRide = false;

  VInt m_speedUpTime, m_enterRunTime;
  bool m_transitToStop = false;
  VInt m_currentMoveSpeed, m_slowDownSpeed;

  int m_moveSpeedCheckFrame = -1;
  VInt m_moveSpeed;
};

}  // namespace brelm

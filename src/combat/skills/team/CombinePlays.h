#pragma once
#include "Ground.h"
#include "engine/math/Rotation.h"
#include "records/Record.h"

namespace brelm_resource {
struct ResCombineSkill;
}  // namespace brelm_resource

namespace brelm {

class CombineSkillCastInstance;
class SceneActor;

/// One timed action of a combine skill. A play serves all casts of its skill; one whose card is not in the cast does
/// nothing. Times are seconds from the start of the cast.
class CombineBaseSkillPlay : public Object {
 public:
  virtual void Enter(CombineSkillCastInstance&) {}
  virtual void Leave(CombineSkillCastInstance&) {}

  const float m_startTime, m_endTime;

 protected:
  CombineBaseSkillPlay(uint32_t role, float start, float duration)
      : m_startTime(start), m_endTime(start + duration), m_actorID(role) {}
  const uint32_t m_actorID;
};

/// Only those who fight are seen, on maps that allow it.
class CombineHideScenePlay : public CombineBaseSkillPlay {
 public:
  static constexpr char TRIGGER_TAG_NAME[] = "HideSceneTrigger";
  explicit CombineHideScenePlay(float hideTime) : CombineBaseSkillPlay(0, 0, hideTime) {}
  void Enter(CombineSkillCastInstance& cast) override;
  void Leave(CombineSkillCastInstance& cast) override;

 private:
  bool m_needExecute = true;
};

/// The card comes in beside the one that acts, clear of walls.
class CombineCardApearPlay : public CombineBaseSkillPlay {
 public:
  explicit CombineCardApearPlay(const ResCombineSkill& step);
  void Enter(CombineSkillCastInstance& cast) override;

  /// From that place, the nearest one with so much room before and behind, and to the left and right.
  static Vector3 GetFarawayWallPosition(const Vector3& position, const Vector3& forward, float radius);

 private:
  Vector3 GetBornPosition(const SceneActor& current, float radius) const;

  const Vector3 m_apearPosition;
  const Rotation m_apearRotate;
  const float m_fadeInTime, m_apearRadius;
  const bool m_needForceHeight;
};

class CombineCardDisApearPlay : public CombineBaseSkillPlay {
 public:
  /// It fades.
  explicit CombineCardDisApearPlay(const ResCombineSkill& step);
  /// At once.
  CombineCardDisApearPlay(uint32_t role, float time) : CombineBaseSkillPlay(role, time, 0) {}
  void Enter(CombineSkillCastInstance& cast) override;
  void Leave(CombineSkillCastInstance& cast) override;

 private:
  const float m_fadeOutTime = 0;
  const bool m_needForceHeight = false;
};

/// Lasts until the skill lets its caster go.
class CombineCastSkillPlay : public CombineBaseSkillPlay {
 public:
  explicit CombineCastSkillPlay(const ResCombineSkill& step);
  void Enter(CombineSkillCastInstance& cast) override;

 private:
  const int m_skillID;
};

/// The card becomes the one that acts: the player's control and the camera go to it.
class CombineSwitchCardPlay : public CombineBaseSkillPlay {
 public:
  explicit CombineSwitchCardPlay(const ResCombineSkill& step);
  void Enter(CombineSkillCastInstance& cast) override;

 private:
  const float m_cameraMoveTime;
  /// A position and Euler angles.
  const List<Vector3> m_moveCameraParams;
};

/// A window that presents the cards with these models.
class CombineShowWindowPlay : public CombineBaseSkillPlay {
 public:
  CombineShowWindowPlay(std::string windowName, List<uint32_t> models)
      : CombineBaseSkillPlay(0, 0, 2.1f), m_windowName(std::move(windowName)), m_params(std::move(models)) {}
  void Enter(CombineSkillCastInstance& cast) override;
  void Leave(CombineSkillCastInstance& cast) override;

 private:
  const std::string m_windowName;
  const List<uint32_t> m_params;
  bool m_isOpened = false;
};

}  // namespace brelm

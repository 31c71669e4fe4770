#pragma once
#include <optional>

#include "actors/components/SceneActorComponent.h"
#include "actors/presentation/IActorInstComponent.h"
#include "actors/presentation/TaskGuideEvent.h"
#include "engine/math/Vector3.h"

namespace engine {
class SceneObject;
}

namespace brelm {

/// Shows the player where to go: an arrow under the hero and, when he takes longer than expected, a ribbon along the
/// way in its place. Nothing is shown while there is something else to do.
class ActorTaskGuideComponet : public SceneActorComponent, public IActorInstComponent {
 public:
  using TaskGuideType = TaskGuideEvent::TaskGuideType;

  void InitData(const Ptr<CreateActorParam>& data) override;
  void UnInitialize() override;
  void Update(float deltaTime) override;
  void OnActorOutSight() override;
  void OnActorUnInst() override;

  /// Sets a goal, or takes it away. The type says which of the parameters counts; `paramStr` holds ids with commas
  /// between them. `isKeepNavPos` keeps the ids from before.
  void HandleTaskGuide(bool isEnable, bool isKeepNavPos, TaskGuideType type, const Vector3& paramVec, int paramInt,
                       const std::string& paramStr);
  /// The guide gives way to an arrow that points at a boss.
  void HandleArrowBoss(bool destroyArrow, SceneActor* targetActor) {
    m_guide.isArrowBoss = targetActor && !destroyArrow;
  }
  void HandleShowTaskGuid(const Ptr<Object>& isVisible, const Ptr<Object>&);

  bool EnableGuide() const { return m_guide.hasGoal; }
  /// Zero for none.
  const Vector3& NavEndPos() const { return m_guide.endPos; }
  /// -1 for none.
  int NavEndPosID() const { return m_guide.endPosID; }
  void SetNavEndPosID(int id);
  bool NavArrowEnable() const { return m_guide.showsArrow; }

 private:
  struct Guide {
    bool hasGoal = false, isVisible = true, isArrowBoss = false, showsArrow = false;
    std::optional<Vector3> direction;
    Vector3 endPos;
    int endPosID = -1;
    List<int> endIDs;
    /// The way, with where it was found and when it is due again.
    List<Vector3> path;
    Vector3 startPos;
    double nextFindPathSec = 0;
    /// The point of it that the arrow aims at.
    int aim = 0;
  };

  void ChangeGoalIDs(bool add, const List<int>& ids);
  Vector3 GetClosestEndPosition();
  static std::optional<Vector3> GetNavPositionByNavID(int id);
  bool IsSteered();
  bool CheckCanShowTaskGuide();
  bool HasManyEnemiesNear();
  bool CheckRecalculateNavgatePathPoint();
  bool CheckAndShowNavgateLine(bool isNewPath);
  void ShowNavArrow(bool show);
  void SetNavArrowActive(bool active);
  Vector3 GetNextPathPointPosition();
  void CheckInitFxItem();
  void FxItemInitCallback(const Ptr<SceneObject>& arrow);

  Guide m_guide;
  Ptr<SceneObject> m_arrow;
  bool m_isLoadingFxItem = false;
};

}  // namespace brelm

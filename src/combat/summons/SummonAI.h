#pragma once
#include "combat/summons/SummonConfig.h"
#include "engine/math/Rotation.h"

namespace engine {
class SceneObject;
}

namespace brelm {

class ActorMoveComponent;
class CAttackedInfo;
class SummonItem;

/// What a summon does: where it is, how long it lasts and what its hits are. The logic counts in fixed point on the
/// actors' clock; the model only follows.
class SummonAI : public Object {
 public:
  /// Kinds that sweep their path test a place for each such part of a step.
  static constexpr VInt FRAME_SPLIT_LIMIT = VInt::Raw(170);

  SummonAI();
  ~SummonAI() override;

  /// Begins a life.
  void BaseInit(SummonItem& item, const SummonConfig& config);
  /// The model has arrived.
  virtual void SetTarget(const Ptr<SceneObject>& target);
  /// Every frame. Outside lockstep battles it runs the logic, and this one does no more.
  virtual void Update(float deltaTime);
  virtual void UpdateLogic(VInt deltaTime, int frame) = 0;
  /// A life ends with these two.
  virtual void ReSet();
  virtual void OnDestroy() {}

  /// What a hit of this summon is; none when the summoner is gone or the skill has no such attack.
  virtual Ptr<CAttackedInfo> GetAtttedInfo();
  /// The places at which this step's hits count.
  virtual const List<VInt3>& GetFramePosList();
  /// Of the model, unless the kind knows better; zero without one.
  virtual VInt3 GetForward() const;
  Vector3 GetPosition() const;
  Rotation GetRotation() const;

  // ---- Time. A negative duration is endless.

  void InitDuration(int milliseconds);
  void InitDuration(VInt seconds);
  VInt m_lifeTime() const;
  bool IsTimeUp() const;
  bool IsEndless() const { return m_duration == VInt::MaxValue || m_duration < VInt::zero; }
  /// It lasts as long again from now on.
  void RefreshLifeTime();

  // ---- The summoner

  /// None once it is gone.
  SceneActor* m_actor() const;
  ActorMoveComponent* m_view() const;
  struct Pose {
    VInt3 position, forward, right, euler;
    Vector3 viewPosition;
  };
  /// How it stands now, or stood as the last step of this summon began.
  Pose SummonerPose() const;
  /// Begins each step, on all clients of a shared battle alike. Questions do not count, as each draws at its own pace.
  void FollowSummoner() { m_pose = SummonerPose(); }
  int64_t SummonerID() const { return m_summonerID; }

  SummonConfig m_config;
  SummonItem* m_item = nullptr;
  Ptr<SceneObject> m_target;
  VInt3 m_logicPos, m_lastLogicPos;
  VInt m_duration, m_startTime;

 protected:
  /// The kind's own beginning. The time runs from now and lasts as the request says, unless this sets it otherwise.
  virtual void Init() = 0;

  List<VInt3> m_tempFramePosList;

 private:
  VInt m_refreshedAt;
  Pose m_pose;
  int64_t m_summonerID = 0;
};

}  // namespace brelm

#pragma once
#include <array>
#include <optional>

#include "combat/summons/SummonAI.h"
#include "records/Record.h"

namespace engine {
class TrailRenderer;
class Transform;
}  // namespace engine

namespace brelm_resource {
struct ResBulletEffect;
struct ResSkillDisplay;
}  // namespace brelm_resource

namespace brelm {

class ActorEffectController;
class CCombo;
class FlyBullet;
class HitSet;

/// What one life of a bullet knows. AIs are pooled, so all of it begins anew at once.
struct BulletFlight {
  /// Each has a damage entry of its own.
  enum Status { Flying, Hit, End };

  // ---- The row, in units and seconds
  Ptr<ResBulletEffect> m_bulletEffect;
  Ptr<ResSkillDisplay> m_resSkillDisplay;
  /// In the frames of the shooter and of the target.
  VInt3 m_launchOffset, m_hitPosOffset;
  /// Upwards and sideways, in degrees.
  std::array<int, 2> m_launchAngle{};
  VInt m_speed, m_gravity;
  /// The path moves, or turns, with the shooter.
  bool m_followPosition = false, m_followRotation = false;
  /// Each entry hurts an actor only once.
  bool m_attackmutex = false;

  // ---- The shot
  VInt m_initTime;
  VInt3 m_startActorPos, m_startEulerAngel;
  VInt3 m_startPos, m_endPos;
  LifePtr<SceneActor> m_targetActor;
  bool m_hadTarget = false;
  /// When the combo that has shot it began, or -1.
  int m_comboFrame = -1;
  /// By status; none for one that does no damage.
  std::array<Ptr<CAttackedInfo>, 3> m_attinfos;

  // ---- The flight
  bool m_isLogicInit = false, m_isStop = false;
  Status m_bulletStatus = Flying;
  /// Where it heads, and the same over the ground.
  VInt3 m_forward, m_moveDir;
  VInt m_startVSpeed;
  /// When the flying damage was last repeated; none before the first touch.
  std::optional<VInt> m_attackTime;
  /// When the stopped bullet goes: after its last queued hit.
  std::optional<VInt> m_endTimeAfterFx;

  // ---- What is seen
  Ptr<Transform> m_flyFxTrans;
  Ptr<TrailRenderer> m_trailRender;
  bool m_hasWarned = false;
  LifePtr<ActorEffectController> m_warningInstance;
};

/// The life of a bullet; how it moves is left to the kinds.
///
///   shot     chooses its target, its start, its aim and its three damage entries
///   waiting  hidden, for the row's delay
///   flying   the collider opens; a touch starts the flying damage, or is the hit that stops it
///   stopped  by a hit or by its time; it stays until its queued hits have been dealt
class FlyBulletAI : public SummonAI, public BulletFlight {
 public:
  FlyBulletAI();
  ~FlyBulletAI() override;

  void SetTarget(const Ptr<SceneObject>& target) override;
  void Update(float deltaTime) override;
  void UpdateLogic(VInt deltaTime, int frame) override;
  void ReSet() override;
  Ptr<CAttackedInfo> GetAtttedInfo() override;
  VInt3 GetForward() const override { return m_forward; }
  const List<VInt3>& GetFramePosList() override { return m_tempFramePosList; }

  int BulletID() const { return m_config.m_bulletID; }
  SceneActor* TargetActor() const;
  /// The combo that the actor is in the middle of, if any.
  static Ptr<CCombo> PlayingComboOf(const SceneActor& actor);

  // ---- For the bullet

  /// What its row lets stop it.
  bool DisappearsAtActors() const;
  bool DisappearsAtGround() const;
  /// The flying damage, now and again at its interval.
  void StartAttack();
  /// The hit: the bullet vanishes in its effect.
  void OnCollideDisapear(bool collideActor);

 protected:
  // ---- What the kinds change

  void Init() override;
  virtual void InitData();
  virtual void SetTargetAndEndPos();
  virtual void InitStartPos();
  /// The flight begins. A kind that cannot fly ends the bullet here.
  virtual void InitLogic();
  virtual void UpdateBulletPos(VInt deltaTime) = 0;
  virtual VInt3 GetNormalOffsetEndPos(const VInt3& offset) const { return m_startPos + offset; }
  /// Where the marker lies that warns of the bullet; none for no marker.
  virtual std::optional<Vector3> InitWarningPos() { return std::nullopt; }

  // ---- What they use

  /// The shooter's, or those of the bullet whose place this one took.
  VInt3 ReferencePosition();
  VInt3 ReferenceForward();
  /// Aims at the target as it stands now.
  void SetEndPos();
  /// A point of the path in the world, which follows the shooter as the row says.
  VInt3 GetOffsetEndPos(const VInt3& offset, bool rotateWithStartAngel);
  /// The same without the turn.
  VInt3 GetOffsetFollowPosition(const VInt3& offset);
  /// Goes to the path's place at the present flight time. Hits count there, and at places on the way from the last
  /// step, so that a fast bullet passes nobody.
  template <class Path>
  void MoveAlong(VInt deltaTime, Path placeAt) {
    const VInt now = m_lifeTime();
    m_lastLogicPos = std::exchange(m_logicPos, placeAt(now));
    m_tempFramePosList.clear();
    for (VInt time = now - FRAME_SPLIT_LIMIT; time > now - deltaTime; time -= FRAME_SPLIT_LIMIT)
      AddSplitPos(placeAt(time));
    m_tempFramePosList.add(m_logicPos);
  }
  void AddSplitPos(const VInt3& pos);
  bool FacesItsWay() const;
  /// The end damage and the end effect.
  void OnTimeUp();
  void AddDisappearFx();
  /// Without damage or effect.
  void EndAtOnce();

 private:
  List<SceneActor*> InitTargetList();
  SceneActor* InitTargetActor(const List<SceneActor*>& candidates) const;
  void InitAttackedInfo();
  List<Ptr<CAttackedInfo>> ComboAttacks();
  Ptr<HitSet> SharedHitSet(Status status) const;
  void ClearAttackedInfo();
  void UpdateDamage(bool lifeEndAfterThisDamage);
  VInt AddDamage(const Ptr<CAttackedInfo>& info, const VInt3& damagePos);
  void Move(VInt deltaTime);
  std::optional<VInt3> CheckRayHitGroundOrBuilding() const;
  bool IsStoppedByWalls() const;
  void InitTargetLogic();
  void UpdateWarning();

  /// By status, also of one without damage: others may share it.
  std::array<Ptr<HitSet>, 3> m_hitSets;
};

}  // namespace brelm

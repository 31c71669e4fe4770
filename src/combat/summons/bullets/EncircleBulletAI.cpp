#include "combat/summons/bullets/EncircleBulletAI.h"

#include "core/time/ActorClock.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "net/lockstep/LockStepNetMsgLogic.h"
#include "schema/tables/bullets.h"

namespace brelm {
namespace {

VInt3 tangentAt(const VInt3& outwards) { return {outwards.z, VInt::zero, -outwards.x}; }

}  // namespace

void EncircleBulletAI::InitData() {
  FlyBulletAI::InitData();
  m_orbit = {.radius = m_launchOffset.z};
}

void EncircleBulletAI::InitStartPos() {
  m_orbit.startDir = SummonerPose().forward.RotateY(m_launchAngle[0]);
  m_logicPos = m_startPos = m_startActorPos + m_orbit.startDir * m_orbit.radius;
  m_forward = tangentAt(m_orbit.startDir);
}

void EncircleBulletAI::InitLogic() {
  if (m_orbit.radius == VInt::zero) return EndAtOnce();
  FlyBulletAI::InitLogic();
}

VInt3 EncircleBulletAI::GetDirByLifeTime(VInt lifeTime) {
  const VInt circumference = VInt::Two * VInt::PI * m_orbit.radius;
  const int travelled = (lifeTime * m_speed / circumference * 360).scalari();
  const int degrees = m_bulletEffect->bulletRotation == 1 ? travelled : -travelled;
  if (m_followRotation) return SummonerPose().forward.RotateY(degrees + m_launchAngle[0]);
  return m_orbit.startDir.RotateY(degrees);
}

void EncircleBulletAI::UpdateBulletPos(VInt deltaTime) {
  const VInt3 centre = m_followPosition ? SummonerPose().position : m_startActorPos;
  MoveAlong(deltaTime, [&](VInt time) { return centre + GetDirByLifeTime(time) * m_orbit.radius; });
  m_forward = tangentAt(GetDirByLifeTime(m_lifeTime()));
  m_orbit.hasMoved = true;
}

void EncircleBulletAI::Update(float deltaTime) {
  SummonAI::Update(deltaTime);
  if (!m_target || LockStepNetMsgLogic::IsInStartingPhase()) return;
  const Ptr<Transform>& model = m_target->transform();
  const Pose shooter = SummonerPose();
  const float radius = m_orbit.radius.scalar();

  const Vector3 wanted = m_logicPos.vec3() - shooter.position.vec3() + shooter.viewPosition;
  if (m_orbit.hasMoved && (model->position() - wanted).lengthSquared() > radius) {
    m_orbit.viewTime = 0;
    m_orbit.syncTime = ActorClock::Now();
    model->setPosition(wanted);
    if (FacesItsWay()) model->setForward(m_forward.vec3());
    return;
  }
  m_orbit.viewTime += deltaTime;
  const VInt3 outwards = GetDirByLifeTime(m_orbit.syncTime - m_startTime + m_orbit.viewTime);
  model->setPosition(shooter.viewPosition + outwards.vec3() * radius);
  if (FacesItsWay()) model->setForward(tangentAt(outwards).vec3());
}

}  // namespace brelm

#include "actors/states/JumpCurve.h"

#include <cmath>

#include "actors/SceneActor.h"
#include "actors/components/movement/ActorMoveComponent.h"

namespace brelm {
namespace {

constexpr float kJumpSpeedFactor = 3.5f;
/// The apex is so far above the landing point or, if the take-off is higher than that, above the take-off.
constexpr float kApexOverLanding = 2, kApexOverTakeOff = 1;
constexpr float kLandingDistance = 0.5f;

}  // namespace

void Parabola::InitByHeight(float x1, float z1, float x2, float z2, float apex, float baseHeight) {
  m_x = x1;
  m_z = z1;
  halfLen = GetTwoPointDistance(x1, z1, x2, z2) / 2;
  pMul2 = halfLen * halfLen / apex;
  height = apex + baseHeight;
}

float Parabola::GetRadius(float distance, float landingHeight, float apexHeight, float baseHeight, bool isFront) {
  const float rise = landingHeight - baseHeight, apex = apexHeight - baseHeight;
  const float root = std::sqrt(apex * (apex - rise));
  // In this form the root of the quadratic holds for a level jump too.
  return distance * apex / (isFront && rise > 0 ? apex - root : apex + root);
}

void JumpCurve::Init(SceneActor* actor, const Vector3& endPoint, float speed) {
  m_actor = actor;
  Init(actor->GetLogicPosition().vec3(), endPoint,
       speed != 0 ? speed : actor->GetMoveSpeed().scalar() * kJumpSpeedFactor);
}

void JumpCurve::Init(const Vector3& startPoint, const Vector3& endPoint, float speed) {
  m_pos = m_startPoint = startPoint;
  m_endPoint = endPoint;
  m_speed = speed;
  m_moveTime = 0;
  m_isLanding = m_jumpEnd = false;
  InitParabola();
}

void JumpCurve::InitParabola() {
  const Vector2 way{m_endPoint.x - m_startPoint.x, m_endPoint.z - m_startPoint.z};
  m_moveMaxDis = way.length();
  m_moveDir = way.normalized();
  float apex = m_endPoint.y + kApexOverLanding;
  if (m_startPoint.y >= apex) apex = m_startPoint.y + kApexOverTakeOff;
  const Vector2 span = m_moveDir * (2 * Parabola::GetRadius(m_moveMaxDis, m_endPoint.y, apex, m_startPoint.y, false));
  m_parabola.InitByHeight(m_startPoint.x, m_startPoint.z, m_startPoint.x + span.x, m_startPoint.z + span.y,
                          apex - m_startPoint.y, m_startPoint.y);
}

void JumpCurve::Update(float deltaTime) {
  m_moveTime += deltaTime;
  // A jump without a way to go, or the speed to go it, is over at once.
  const bool flies = m_speed > 0 && m_moveDir != Vector2::zero;
  const float flown = flies ? std::min(m_moveMaxDis, m_moveTime * m_speed) : m_moveMaxDis;
  m_isLanding = m_moveMaxDis - flown <= kLandingDistance;
  m_jumpEnd = flown >= m_moveMaxDis;
  m_pos = m_jumpEnd ? m_endPoint
                    : Vector3{m_startPoint.x + flown * m_moveDir.x, m_parabola.GetYValueByDis(flown),
                              m_startPoint.z + flown * m_moveDir.y};
  if (m_actor) m_actor->moveComponent->PositionComponent->SetPostion(m_pos, true);
}

}  // namespace brelm

#include "combat/summons/StoneThrowerFX.h"

#include <numbers>

#include "actors/SceneActor.h"
#include "actors/equipment/Vehicles.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/model/ActorMainModelComponent.h"
#include "ai/ActorBehaviorComponent.h"
#include "combat/damage/AttackInfoHandle.h"
#include "combat/damage/records/CAttackedInfo.h"
#include "combat/damage/specials/ActorDriveComponent.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "core/settings/ConstantsData.h"
#include "core/time/LockStep.h"
#include "core/time/TimerSys.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/math/Trigonometry.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "map/MapDatas.h"
#include "math/IntMath.h"

namespace brelm {
namespace {

/// Whole radians.
constexpr int kStoneAngleConstant = 2030000;
constexpr VInt kStoneGravity = VInt::Raw(98000), kStoneWait = VInt::Raw(2500);
/// Each way, for a throw that cannot reach its aim or has none.
constexpr VInt kStoneFallbackSpeed = 8;
/// On lockstep maps, where no bone may be asked.
constexpr VInt kStoneLaunchHeight = 4;
constexpr float kStoneExplosionSeconds = 1;

}  // namespace

StoneThrowerFXAI::StoneThrowerFXAI() = default;
StoneThrowerFXAI::~StoneThrowerFXAI() = default;

void StoneThrowerFXAI::Init() {
  m_targetPos = Aim();
  m_startPos = LaunchPosition();
  m_startForward = m_targetPos - m_startPos;
  m_startForward.y = VInt::zero;
  m_startForward.Normalize();
  m_updateTime = VInt::zero;
  m_start = m_item->m_needUpdateCollider = false;
}

VInt3 StoneThrowerFXAI::Aim() const {
  const SceneActor& thrower = *m_actor();
  if (SceneActor* target = thrower.behaviorComponent ? thrower.behaviorComponent->GetSharedTarget() : nullptr)
    return target->GetLogicPosition();
  const Ptr<VehicleTouShiChe> catapult =
      thrower.IsVehicle() ? as<VehicleTouShiChe>(thrower.driveComponent->m_vehicle) : nullptr;
  return catapult ? VInt3(catapult->m_aimPoint()) : VInt3::zero;
}

VInt3 StoneThrowerFXAI::LaunchPosition() const {
  const SceneActor& thrower = *m_actor();
  if (LockStep::IsOn()) return thrower.GetLogicPosition() + VInt3::up * kStoneLaunchHeight;
  const bool isAtBone = m_config.m_poisition == SummonConfig::kAtBone && !m_config.m_boneName.empty();
  if (isAtBone && thrower.viewComponent && thrower.viewComponent->m_mainModelComponent) {
    if (const Ptr<Transform> bone = thrower.viewComponent->m_mainModelComponent->GetTrans(m_config.m_boneName))
      return VInt3(bone->position());
  }
  return thrower.GetLogicPosition();
}

void StoneThrowerFXAI::Launch() {
  m_logicPos = m_startPos;
  const VInt3 way = m_targetPos - m_startPos;
  const VInt distance = way.magnitude2D();
  const SinCos angle = sinCosOfDegrees(ConstantsData::GetIntValue(kStoneAngleConstant) * 180 / std::numbers::pi);
  const VInt sine(static_cast<float>(angle.sin)), cosine(static_cast<float>(angle.cos));
  const VInt divisor = VInt::Two * (cosine * cosine * way.y - sine * cosine * distance);
  const VInt squaredSpeed = divisor == VInt::zero ? VInt::zero : -kStoneGravity * distance * distance / divisor;
  if (squaredSpeed <= VInt::zero || m_targetPos == VInt3::zero) {
    m_SpeedX = m_SpeedY = kStoneFallbackSpeed;
  } else {
    const VInt speed = VInt::Raw(int64_t{IntMath::Sqrt(squaredSpeed.i)} * 100);
    m_SpeedY = speed * sine;
    m_SpeedX = speed * cosine;
  }
  m_start = m_item->m_needUpdateCollider = true;
}

void StoneThrowerFXAI::UpdateLogic(VInt deltaTime, int) {
  auto& stone = static_cast<StoneThrowerFX&>(*m_item);
  if (IsTimeUp()) return stone.BaseLiefEnd(true);
  if (stone.m_hasTrigger) return;
  m_updateTime += deltaTime;
  if (!m_start && m_updateTime < kStoneWait) return;
  if (!m_start) Launch();

  const VInt before = std::exchange(m_SpeedY, m_SpeedY - kStoneGravity * deltaTime);
  m_logicPos += m_startForward * m_SpeedX * deltaTime;
  m_logicPos.y += (m_SpeedY + before) * deltaTime * 0.5f;
  if (MapDatas::CheckHitGround(m_logicPos)) stone.TriggerDamage();
}

void StoneThrowerFXAI::SetTarget(const Ptr<SceneObject>& target) {
  SummonAI::SetTarget(target);
  if (!target) return;
  m_boomTrans = target->transform()->find("boom");
  BrelmTools::SetActive(m_boomTrans, static_cast<StoneThrowerFX&>(*m_item).m_hasTrigger);
}

void StoneThrowerFXAI::Update(float deltaTime) {
  SummonAI::Update(deltaTime);
  if (!m_start || !m_target) return;
  // Until now it has lain in the thrower's sling.
  if (m_target->transform()->parent()) m_target->transform()->setParent(nullptr);
  m_target->transform()->setPosition(m_logicPos.vec3());
  if (m_boomTrans) m_boomTrans->setPosition(m_logicPos.vec3());
}

void StoneThrowerFXAI::ReSet() {
  SummonAI::ReSet();
  m_boomTrans = nullptr;
}

// ---- The stone

void StoneThrowerFX::OnCollideActor(SceneActor* actor, bool) {
  if (actor != SummonActor()) TriggerDamage();
}

void StoneThrowerFX::TriggerDamage() {
  if (std::exchange(m_hasTrigger, true)) return;
  BrelmTools::SetActive(static_cast<StoneThrowerFXAI&>(*m_ai).m_boomTrans, true);
  if (const Ptr<CAttackedInfo> attack = m_ai->GetAtttedInfo())
    AttackInfoHandle::UpdateSkillDamage(attack, SummonActor()->fightLogicComponent.get(), nullptr, false);
  TimerSys::Instance()->AddTimerEventByLeftTime(weakly(this, [this](int) { BaseLiefEnd(true); }),
                                                kStoneExplosionSeconds, true);
}

}  // namespace brelm

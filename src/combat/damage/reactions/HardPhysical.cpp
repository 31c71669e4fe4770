#include "combat/damage/reactions/HardPhysical.h"

#include "combat/damage/records/Thousandths.h"
#include "core/settings/ConstantsData.h"
#include "engine/math/Curve.h"
#include "math/VInt.h"

namespace brelm {
namespace {

struct StaggerPhysics {
  const VInt m_fYGravity = ConstantsData::GetThousandthsVInt(2008011);
  /// The friction of the ground.
  const VInt m_fHGravity = ConstantsData::GetThousandthsVInt(2008003);
  const VInt m_fAllMaxHeight = ConstantsData::GetThousandthsVInt(2008058);
};

}  // namespace

void HardPhysical::InitHardCurveData(const Curve& curve) {
  const StaggerPhysics& physics = processState<StaggerPhysics>();
  m_verticalSpeed = curve.verticalSpeed;
  m_yAddSpeed = curve.verticalFix;
  m_height = curve.startHeight;
  m_fMaXHeight = VInt::Min(curve.maxHeight, physics.m_fAllMaxHeight);
  m_horizonSpeed = curve.horizonSpeed;
  // A push along the ground begins by cancelling the friction, which then sets in step by step.
  m_hAddSpeed = curve.verticalSpeed == VInt::zero ? physics.m_fHGravity : curve.horizonFix;
  m_hAddSpeedFixStep = curve.horizonFixStep;
  m_horizonDis = VInt::zero;
  m_fMaxHorize = curve.maxHorizon;
  m_updateSpeed = VInt::One;
  m_ignoreFall = false;
}

void HardPhysical::Update(VInt deltaTime) {
  const VInt height = m_height, distance = m_horizonDis;
  if (m_horizonSpeed != VInt::zero || m_verticalSpeed != VInt::zero || m_height > VInt::zero) {
    const VInt time = deltaTime * m_updateSpeed;
    UpdateHeight(time);
    UpdateDistance(time, height <= VInt::Num0_01);
  }
  m_deltaHeight = m_height - height;
  m_deltaHorizonDis = m_horizonDis - distance;
}

void HardPhysical::UpdateHeight(VInt time) {
  if (m_verticalSpeed > VInt::zero && m_height < m_fMaXHeight) {
    m_height = VInt::Min(m_height + m_verticalSpeed * time, m_fMaXHeight);
    m_verticalSpeed -= m_yAddSpeed * time;
  } else if (m_verticalSpeed <= VInt::zero && m_height > VInt::zero) {
    m_height += m_verticalSpeed * time;
    if (!m_ignoreFall) m_verticalSpeed -= processState<StaggerPhysics>().m_fYGravity * time;
  } else {
    m_verticalSpeed = VInt::zero;
  }
  m_height = VInt::Max(m_height, VInt::zero);
}

void HardPhysical::UpdateDistance(VInt time, bool wasGrounded) {
  if (m_horizonSpeed > VInt::zero) {
    if (m_horizonDis < m_fMaxHorize) {
      m_horizonDis = VInt::Min(m_horizonDis + m_horizonSpeed * time, m_fMaxHorize);
    } else {
      m_horizonSpeed = VInt::zero;
    }
    m_hAddSpeed -= m_hAddSpeedFixStep * time;
    if (wasGrounded && m_verticalSpeed <= VInt::zero) {
      m_horizonSpeed += (m_hAddSpeed - processState<StaggerPhysics>().m_fHGravity) * time;
    } else {
      m_horizonSpeed -= m_hAddSpeed * time;
    }
  }
  m_horizonSpeed = VInt::Max(m_horizonSpeed, VInt::zero);
}

void HardPhysical::AddSpeed(VInt up, VInt horizontal) {
  m_verticalSpeed += up;
  m_horizonSpeed += horizontal;
}

void HardPhysical::UpdateSpeed(VInt vertical, VInt horizontal, bool ignoresHitMove) {
  if (!ignoresHitMove) m_verticalSpeed = vertical;
  m_horizonSpeed = horizontal;
}

void HardPhysical::AddGAndGroundF(VInt g, VInt hf, VInt fix) {
  m_yAddSpeed += g;
  m_hAddSpeed += hf;
  m_hAddSpeedFixStep += fix;
}

}  // namespace brelm

/*
 * Moves a bullet along the measured path of its row by distance, at a speed that changes from
 * stretch to stretch. InitData has the path measured and takes the first stretch's speed. Each
 * step then asks for the place that much further on, notes the places in between, and last lets
 * UpdateSpeed choose the next stretch, a pause or the end.
 */
#include "combat/summons/bullets/BezierBulletAI.h"

#include "combat/damage/records/Thousandths.h"
#include "combat/summons/bullets/BulletBezierMgr.h"
#include "core/settings/Constants.h"
#include "core/time/ActorClock.h"
#include "core/time/LockStep.h"
#include "schema/tables/bullets.h"

namespace brelm {

void BezierBulletAI::InitData() {
  FlyBulletAI::InitData();
  m_progress = {};
  BulletBezierMgr::Instance()->InitBulletPathByID(BulletID(), m_bulletEffect->pathposition);
  if (!m_bulletEffect->ratio.empty()) m_speed = FromThousandthsAsFloat(m_bulletEffect->ratio[0]->speed);
}

void BezierBulletAI::UpdateBulletPos(VInt deltaTime) {
  if (ActorClock::Now() < m_progress.nextStartMoveTime) return;
  // The places in between are sampled from the old progress, which the next lines overwrite.
  const Progress before = m_progress;
  const auto sample =
      BulletBezierMgr::Instance()->GetCurPosInfo(BulletID(), m_speed * deltaTime + before.length, before.posIndex);
  m_progress.posIndex = sample.m_index;
  m_progress.length = sample.m_length;
  m_lastLogicPos = std::exchange(m_logicPos, GetOffsetEndPos(sample.m_pos, false));
  SetBezierFrameSplitPos(deltaTime, before);
  m_forward = (m_logicPos - m_lastLogicPos).normalized();
  UpdateSpeed(sample.m_ratio);
}

void BezierBulletAI::SetBezierFrameSplitPos(VInt deltaTime, const Progress& before) {
  m_tempFramePosList.clear();
  int index = before.posIndex;
  // A step of 2.5 limits notes the places at 1 and 2 limits, and then the end.
  for (VInt time = FRAME_SPLIT_LIMIT; time < deltaTime; time += FRAME_SPLIT_LIMIT) {
    const auto sample = BulletBezierMgr::Instance()->GetCurPosInfo(BulletID(), m_speed * time + before.length, index);
    index = sample.m_index;
    AddSplitPos(GetOffsetEndPos(sample.m_pos, false));
  }
  m_tempFramePosList.add(m_logicPos);

  if (!LockStep::IsLogging()) return;
  std::string places;
  for (const VInt3& pos : m_tempFramePosList) places += pos.ToString() + "  ";
  LockStep::Log(" SetBezierPos posList:", places);
}

void BezierBulletAI::UpdateSpeed(VInt ratio) {
  const auto& stretches = m_bulletEffect->ratio;
  // Without stretches, or in the last one, only the end of the path matters.
  if (m_progress.ratioIndex + 1 >= stretches.count()) {
    if (ratio >= VInt::One) OnTimeUp();
    return;
  }
  const RatioInfo &present = *stretches[m_progress.ratioIndex], &next = *stretches[m_progress.ratioIndex + 1];
  if (ratio < FromThousandthsAsFloat(present.end)) return;
  const VInt value = VInt(next.speed) * Constants::VALUE_RATIO;
  if (next.end == present.end) {
    // A speed of 300 pauses for 0.3. m_speed stays as it was, so the first step after the pause
    // still uses it.
    m_progress.nextStartMoveTime = value + ActorClock::Now();
  } else {
    m_speed = value;
  }
  ++m_progress.ratioIndex;
}

}  // namespace brelm

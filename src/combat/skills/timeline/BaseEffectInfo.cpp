/*
 * Keeps the time of a timeline entry: Init puts its run time at 0, Update moves it on, and
 * CompareTo sorts entries by their start on the actor clock.
 */
#include "combat/skills/timeline/BaseEffectInfo.h"

#include "actors/BaseSceneActor.h"
#include "core/time/TimeScaleSys.h"

namespace brelm {

BaseEffectInfo::BaseEffectInfo(const BaseEffectInfo& other) : Object(), m_type(other.m_type) { other.Clone(*this); }

void BaseEffectInfo::Clone(BaseEffectInfo& target) const {
  target.m_skillSeq = m_skillSeq;
  target.m_SkillStartPlayTime = m_SkillStartPlayTime;
  target.m_time = m_time;
  target.m_IsUpdate = m_IsUpdate;
}

int BaseEffectInfo::CompareTo(const BaseEffectInfo* other) const {
  if (!other) return -1;
  if (StartTime() == other->StartTime()) return static_cast<int>(m_type) - static_cast<int>(other->m_type);
  return (StartTime() - other->StartTime()).v();
}

void BaseEffectInfo::Reset() {
  m_interruptPos = m_interruptForward = VInt3::zero;
  RunTime = m_SkillStartPlayTime = VInt::zero;
  m_curPhase = Phase::Queueing;
  m_IsUpdate = false;
}

void BaseEffectInfo::Init() {
  RunTime = VInt::zero;
  // Which entry a cast gets depends on what each player's cache holds: its last play must not matter.
  m_updatedFrame = -1;
}

void BaseEffectInfo::Update(VInt deltaTime) {
  // A zero step, as in a hit stop, returns before the frame is marked, so a real step in the same
  // frame still counts.
  if (deltaTime == VInt::zero) return;
  const int frame = TimeScaleSys::FrameCount();
  if (std::exchange(m_updatedFrame, frame) != frame) RunTime += deltaTime;
}

void BaseEffectInfo::Interrupt(BaseSceneActor* actor) {
  // A position other than zero means a stop was already recorded, and the first one is kept.
  if (!actor || m_interruptPos != VInt3::zero) return;
  m_interruptPos = actor->GetLogicPosition();
  m_interruptForward = actor->GetLogicForward();
}

}  // namespace brelm

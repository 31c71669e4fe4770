#include "combat/summons/SummonAI.h"

#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "combat/damage/records/CAttackedInfo.h"
#include "combat/damage/records/CDamageInfo.h"
#include "combat/damage/records/TableLists.h"
#include "combat/damage/records/Thousandths.h"
#include "core/time/ActorClock.h"
#include "core/time/LockStep.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "schema/tables/skill_display.h"
#include "schema/tables/skills.h"
#include "tables/TableHelper.h"

namespace brelm {

SummonAI::SummonAI() = default;
SummonAI::~SummonAI() = default;

void SummonAI::BaseInit(SummonItem& item, const SummonConfig& config) {
  m_config = config;
  m_item = &item;
  m_summonerID = m_actor()->m_SerialID;
  FollowSummoner();
  m_startTime = m_refreshedAt = ActorClock::Now();
  InitDuration(config.m_lefeTime);
  Init();
}

void SummonAI::SetTarget(const Ptr<SceneObject>& target) { m_target = target; }

void SummonAI::Update(float deltaTime) {
  if (!LockStep::IsOn()) UpdateLogic(VInt(deltaTime), LockStep::Frame());
}

void SummonAI::ReSet() {
  m_tempFramePosList.clear();
  m_target = nullptr;
  m_logicPos = m_lastLogicPos = VInt3::zero;
}

Ptr<CAttackedInfo> SummonAI::GetAtttedInfo() {
  SceneActor* summoner = m_actor();
  const Ptr<ResSkill> skill = TableHelper::GetResSkill(m_config.m_skillID);
  const Ptr<ResSkillDisplay> display = TableHelper::GetResSkillDisplay(m_config.m_skillID);
  const int index = m_config.m_fxIndex;
  if (!summoner || !skill || !display || index < 0 || index >= display->Attack.count()) return nullptr;

  const ResAttackInfo& row = *display->Attack[index];
  const auto info = make<CAttackedInfo>();
  info->m_attackedInfoid = row.ID;
  info->m_skillId = m_config.m_skillID;
  info->m_DamageIndex = index;
  info->m_attInfo = make<CDamageInfo>(row.ID, m_config.m_skillLevel);
  info->m_time = VInt2(VInt(ElementOrZero(row.Time, 0)), VInt(ElementOrZero(row.Time, 1))) * Constants::TIME_RATIO;
  info->m_repeatTime = row.RepeatTime;
  info->m_damageType = skill->DamageType;
  info->m_attacker = summoner->attributeComponent.get();
  info->m_FxShowPosition = m_logicPos;
  info->Init();
  return info;
}

const List<VInt3>& SummonAI::GetFramePosList() {
  m_tempFramePosList.assign(1, m_logicPos);
  return m_tempFramePosList;
}

// It turns the collider. On lockstep maps one client has no model, and another has it on a moving bone.
VInt3 SummonAI::GetForward() const {
  return m_target && !LockStep::IsOn() ? VInt3(m_target->transform()->forward()) : VInt3::zero;
}

Vector3 SummonAI::GetPosition() const { return m_target ? m_target->transform()->position() : Vector3(); }
Rotation SummonAI::GetRotation() const { return m_target ? m_target->transform()->rotation() : Rotation(); }

// ---- Time

void SummonAI::InitDuration(int milliseconds) {
  m_duration = milliseconds < 0 ? VInt::MaxValue : FromThousandthsAsFloat(milliseconds);
}

void SummonAI::InitDuration(VInt seconds) { m_duration = seconds < VInt::zero ? VInt::MaxValue : seconds; }

VInt SummonAI::m_lifeTime() const { return ActorClock::Now() - m_startTime; }

bool SummonAI::IsTimeUp() const {
  // A shot may wait before it flies, and be renewed before or after that.
  return ActorClock::Now() - VInt::Max(m_startTime, m_refreshedAt) > m_duration;
}

void SummonAI::RefreshLifeTime() { m_refreshedAt = ActorClock::Now(); }

// ---- The summoner

SceneActor* SummonAI::m_actor() const { return m_config.m_actor.get(); }

ActorMoveComponent* SummonAI::m_view() const { return m_actor() ? m_actor()->moveComponent.get() : nullptr; }

SummonAI::Pose SummonAI::SummonerPose() const {
  const SceneActor* summoner = m_actor();
  if (!summoner) return m_pose;
  return {summoner->GetLogicPosition(), summoner->GetLogicForward(), summoner->GetLogicRight(),
          summoner->GetLogicEulerAngel(), summoner->GetPosition()};
}

}  // namespace brelm

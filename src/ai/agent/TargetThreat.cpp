#include "ai/agent/TargetThreat.h"

#include "actors/SceneActor.h"
#include "actors/data/MonsterData.h"
#include "ai/AiConstants.h"
#include "ai/AiWorld.h"
#include "ai/agent/BrBehaviorTree.h"
#include "core/time/LockStep.h"

namespace brelm {
namespace {

/// Which camp is the green one differs between the clients of a lockstep battle: there it must not matter.
bool isPlayersAlly(const SceneActor& actor) { return !LockStep::IsOn() && actor.attrCompCamp() == CampType::GreenCamp; }

int baseThreatOf(const SceneActor& source) {
  using enum AiConstant;
  const Ptr<MonsterData>& md = source.GetMonsterData();
  if (!md) return 0;
  if (source.GetSceneActorType() == ActorType::Player) return AiTuning::Whole(CardThreat);
  if (md->m_type == MonsterTypeEnum::Item) {
    if (md->m_quality < 1 || md->m_quality > Constants::BOSS_MIN_QUALITY) return 0;
    return AiTuning::Whole(static_cast<AiConstant>(static_cast<int>(NeutralThreat) - (md->m_quality - 1)));
  }
  if (isPlayersAlly(source)) return AiTuning::Whole(NpcThreat);
  if (md->m_quality >= Constants::BOSS_MIN_QUALITY) return AiTuning::Whole(BossThreat);
  return AiTuning::Whole(md->m_quality >= Constants::ELITE_MIN_QULITY ? EliteThreat : MonsterThreat);
}

}  // namespace

TargetThreat::TargetThreat(SceneActor& source, SceneActor& owner)
    : m_actor(&source),
      m_base(baseThreatOf(source)),
      m_needCheckDis(isPlayersAlly(owner) && source.GetMonsterData() &&
                     AiWorld::QualityOf(source) < Constants::ELITE_MIN_QULITY) {}

bool TargetThreat::IsNormalMonster(SceneActor& actor) {
  if (actor.GetSceneActorType() == ActorType::Player) return false;
  return isPlayersAlly(actor) || AiWorld::QualityOf(actor) < Constants::ELITE_MIN_QULITY;
}

VInt TargetThreat::GetNormalMonsterDefaultThreatValue(SceneActor& actor) {
  return AiTuning::Whole(isPlayersAlly(actor) ? AiConstant::NpcThreat : AiConstant::MonsterThreat);
}

void TargetThreat::Raise(VInt value) {
  m_expiring = {value + (m_expiring ? m_expiring->m_threatValue : VInt::zero),
                AiWorld::Now() + AiTuning::Thousandths(AiConstant::ThreatStayTime)};
}

void TargetThreat::AddDamageThreatInfo(VInt damageValue, VInt threatCoef) {
  Raise(damageValue * threatCoef * AiTuning::Thousandths(AiConstant::DamageThreatFactor));
}

void TargetThreat::AddThreatValue(VInt value) {
  if (m_threatSum() + value > m_base) {
    Raise(value);
  } else if (m_expiring) {
    m_expiring->m_threatValue = VInt::zero;
  }
}

bool TargetThreat::Update(BrBehaviorTree& agent) {
  const bool isLeftBehind = m_needCheckDis && m_actor.get() == agent.m_target() &&
                            agent.GetDisTanceToTarget() > AiTuning::Thousandths(AiConstant::ThreatResetDistance);
  if (!isLeftBehind && !(m_expiring && AiWorld::Now() >= m_expiring->m_endTime)) return false;
  Clear();
  return true;
}

}  // namespace brelm

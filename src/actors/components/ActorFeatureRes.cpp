#include "actors/components/ActorFeatureRes.h"

#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/data/MonsterData.h"
#include "combat/buffs/ActorBuffAddEvent.h"

namespace brelm {
namespace {

// What changes the gauge.
constexpr int kByTime = 1, kByAttack = 2, kByAttacked = 4, kBySkill = 8;
// When the buff comes and goes.
constexpr int kAddWhenFull = 0x1, kRemoveWhenEmpty = 0x8000, kRemoveWhenNotFull = 0x10000;

/// By the type of the feature.
constexpr std::pair<int, int> ms_resUpdatePolicy[] = {
    {0, 0},
    {kByTime, kAddWhenFull},
    {kByTime, kAddWhenFull | kRemoveWhenNotFull},
    {kByTime, kAddWhenFull | kRemoveWhenNotFull},
    {kByTime, kAddWhenFull | kRemoveWhenNotFull},
};

}  // namespace

void ActorFeatureRes::Init(const ActorAttributeComponent& attributes) {
  m_actor = attributes.GetOwner();
  m_monsterData = m_actor ? attributes.monsterData : nullptr;
  IsValid = m_actor;
  SetFeatureType(0, 0);
}

void ActorFeatureRes::Dispose() { *this = {}; }

void ActorFeatureRes::SetFeatureType(int type, int buffID) {
  const bool isKnown = m_monsterData && type >= 0 && type < std::ssize(ms_resUpdatePolicy);
  CurrentType = isKnown ? type : 0;
  std::tie(m_resUpdatePolicy, m_buffAddPolicy) = ms_resUpdatePolicy[CurrentType];
  const int oldBuffID = std::exchange(m_featureBuffID, isKnown ? buffID : 0);
  if (isKnown) {
    m_monsterData->SetFeatureResCurrent(m_monsterData->m_featureResMax());
    m_isResFull = false;
  }
  m_isResEmpty = true;
  if (oldBuffID > 0 && m_actor) m_actor->HanleRemoveBuff(oldBuffID);
}

void ActorFeatureRes::OnValueChange(VInt change) {
  if (!IsValid || !m_monsterData) return;
  if ((m_isResFull && change >= VInt::zero) || (m_isResEmpty && change <= VInt::zero)) return;

  const VInt maximum = m_monsterData->m_featureResMax(), value = m_monsterData->m_featureResCurrent() + change;
  const bool isFull = value >= maximum, isEmpty = value <= VInt::zero;
  m_monsterData->SetFeatureResCurrent(isFull ? maximum : isEmpty ? VInt::zero : value);

  const bool wasFull = std::exchange(m_isResFull, isFull), wasEmpty = std::exchange(m_isResEmpty, isEmpty);
  if (isFull && !wasFull) {
    if (m_buffAddPolicy & kAddWhenFull) m_buffAddState = BuffAction::Add;
  } else if (wasFull && !isFull) {
    if (m_buffAddPolicy & kRemoveWhenNotFull) m_buffAddState = BuffAction::Remove;
  } else if (isEmpty && !wasEmpty) {
    if (m_buffAddPolicy & kRemoveWhenEmpty) m_buffAddState = BuffAction::Remove;
  }
}

void ActorFeatureRes::OnUpdate(VInt deltaTime) {
  if (!IsValid) return;
  if (!m_isResFull && (m_resUpdatePolicy & kByTime)) OnValueChange(m_monsterData->m_featureResRestore() * deltaTime);

  if (m_buffAddState == BuffAction::Remove) m_actor->HanleRemoveBuff(m_featureBuffID);
  if (m_buffAddState == BuffAction::Add)
    m_actor->HandleAddTargetBuff({.m_targetActor = m_actor, .m_buffId = m_featureBuffID});
  m_buffAddState = BuffAction::None;
}

void ActorFeatureRes::OnAttack(VInt change) {
  if (m_resUpdatePolicy & kByAttack) OnValueChange(change);
}

void ActorFeatureRes::OnAttacked(VInt change) {
  if (m_resUpdatePolicy & kByAttacked) OnValueChange(change);
}

void ActorFeatureRes::OnSkillCast(VInt change) {
  if (m_resUpdatePolicy & kBySkill) OnValueChange(change);
}

}  // namespace brelm

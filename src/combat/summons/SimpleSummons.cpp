#include "combat/summons/SimpleSummons.h"

#include "combat/damage/AttackInfoHandle.h"
#include "combat/damage/records/CAttackedInfo.h"
#include "engine/physics/BoxCollider.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "lua/CacheLuaVariable.h"
#include "map/MapPoint.h"
#include "map/props/ScenePropComponent.h"
#include "map/props/kinds/SceneCollider.h"
#include "math/random/RandomMgr.h"

namespace brelm {
namespace {

Ptr<SceneProp> areaOfSkill(int skillID) {
  const Ptr<ScenePropComponent> props = CacheLuaVariable::Shared().m_propComponent;
  if (!props) return nullptr;
  if (Ptr<SceneProp> known = props->GetSkilAreaByID(skillID)) return known;
  const ScenePropComponent::Props* areas = props->GetPropList(PointType::SceneTriggerCollider);
  if (!areas) return nullptr;
  for (const Ptr<SceneProp>& area : *areas) {
    if (area->reqItem()->m_id != skillID) continue;
    props->AddSkillArea(skillID, area);
    return area;
  }
  return nullptr;
}

const Ptr<CAttackedInfo>& singleAttackOf(const SummonItem& item) {
  return static_cast<const SingleAttackSummonAI&>(*item.m_ai).m_attInfo;
}

}  // namespace

SingleAttackSummonAI::SingleAttackSummonAI() = default;
SingleAttackSummonAI::~SingleAttackSummonAI() = default;

void SingleAttackSummonAI::Init() { m_attInfo = GetAtttedInfo(); }

void SingleAttackSummonAI::ReSet() {
  SummonAI::ReSet();
  m_attInfo = nullptr;
}

// ---- The bomber

void SuicideBomberAI::UpdateLogic(VInt, int) {
  if (IsTimeUp()) return m_item->BaseLiefEnd(false);
  m_logicPos = SummonerPose().position;
}

void SuicideBomber::OnCollideActor(SceneActor* actor, bool isStay) {
  const Ptr<CAttackedInfo> attack = singleAttackOf(*this);
  if (!attack) return;
  if (!attack->m_repeatMutex) attack->m_DefenserCreatureDataList->Clear();
  AttackInfoHandle::HandleAttackDamage(attack, SummonActor(), actor, m_ai->m_logicPos, isStay);
}

// ---- Somewhere in an area

void RandomPosFXAI::Init() {
  SingleAttackSummonAI::Init();
  SetPosition();
  m_item->m_needUpdateCollider = false;
}

void RandomPosFXAI::SetPosition() {
  const Ptr<SceneCollider> area = as<SceneCollider>(areaOfSkill(m_config.m_skillID));
  const Ptr<BoxCollider> box = area ? area->Collider() : nullptr;
  if (!box) return;
  const VInt3 scale(area->scale());
  const VInt depth = VInt(box->size.z) * scale.z, width = VInt(box->size.x) * scale.x;
  constexpr VInt half = VInt::Raw(5000);
  const VInt along = RandomMgr::Instance()->GetRandom(-half, half, true);
  const VInt across = RandomMgr::Instance()->GetRandom(-half, half, true);
  m_logicPos = VInt3(area->position()) + VInt3(area->forward()) * depth * along + VInt3(area->right()) * width * across;
}

void RandomPosFXAI::SetTarget(const Ptr<SceneObject>& target) {
  SummonAI::SetTarget(target);
  if (m_attInfo && target) target->transform()->setPosition(m_logicPos.vec3());
}

void RandomPosFXAI::UpdateLogic(VInt, int) {
  if (IsTimeUp()) return m_item->BaseLiefEnd(true);
  if (m_attInfo)
    m_item->m_needUpdateCollider = m_attInfo->m_time.x <= m_lifeTime() && m_lifeTime() <= m_attInfo->m_time.y;
}

void RandomPosFX::OnCollideActor(SceneActor* actor, bool isStay) {
  AttackInfoHandle::HandleAttackDamage(singleAttackOf(*this), SummonActor(), actor, m_ai->m_logicPos, isStay);
}

}  // namespace brelm

#include "combat/damage/state/ActorRageComponent.h"

#include <algorithm>
#include <utility>

#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/creation/CreateActorParam.h"
#include "actors/data/CreatureData.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/CardActor.h"
#include "combat/damage/DamageEvents.h"
#include "combat/damage/FightRecords.h"
#include "combat/damage/Fighter.h"
#include "combat/damage/records/CDamageInfo.h"
#include "combat/damage/records/Thousandths.h"
#include "combat/skills/team/CombineSkillMgr.h"
#include "core/events/EventSys.h"
#include "core/settings/ConstantsData.h"
#include "core/time/LockStep.h"
#include "lua/CacheLuaVariable.h"
#include "math/VInt.h"
#include "schema/enums/EEventType.h"
#include "schema/enums/FightInfoKey.h"
#include "schema/enums/MapKind.h"

namespace brelm {
namespace {

struct RageTuning {
  VInt stage{ConstantsData::GetValue(EnumConstants::EC_MaxRageValue)};
  VInt ms_PVPRageGetRatio{ConstantsData::GetValue(EnumConstants::EC_PlayerPeerless)};
  VInt ms_combineSkillRageGetRatio = ConstantsData::GetThousandthsVInt(150002);
};

}  // namespace

VInt ActorRageComponent::ms_stageRageValue() { return processState<RageTuning>().stage; }

void ActorRageComponent::Initialize() {
  m_frameAddRage = VInt::zero;
  GetOwner()->RegisterComponentEvent<HitEvent>(bind(this, &ActorRageComponent::HandleAttackOrAttackedRage));
}

void ActorRageComponent::InitData(const Ptr<CreateActorParam>&) {
  const bool isCard = Fighter::AsCard(GetOwner());
  m_needSendUIMsg = isCard || CacheLuaVariable::GetMapTypeState(MapKind::ARENA);
  Attach(GetOwner()->GetCreatureData());
  ClearRage();
}

void ActorRageComponent::Attach(const Ptr<CreatureData>& data) {
  using enum CreatureAttributeType;
  const VInt bonus = Fighter::AsCard(GetOwner()) ? processState<RageTuning>().ms_PVPRageGetRatio : VInt::zero;
  // The data may outlive this component, and come back to another.
  if (m_actorData) m_actorData->MinusAttrValue(PeerlessAttackGetFix, CreatureAttributeValueType::BuffEffect, bonus);
  m_actorData = data;
  if (m_actorData) m_actorData->AddAttrValue(PeerlessAttackGetFix, CreatureAttributeValueType::BuffEffect, bonus);
}

void ActorRageComponent::Update(float) {
  if (!LockStep::IsOn()) TellGain();
}

/// The clients of a shared battle count what each card has gained, and must come to the same.
void ActorRageComponent::UpdateLogic(VInt) {
  if (LockStep::IsOn()) TellGain();
}

void ActorRageComponent::TellGain() {
  if (m_frameAddRage == VInt::zero) return;
  EventSys::AddEventNow(EEventType::UI_Msg_UpdatePlayerRage, GetOwner(),
                        box(std::exchange(m_frameAddRage, VInt::zero).scalari()));
  EventSys::AddEventNow(EEventType::ActorCurPeerless, box(GetRageProcess()));
}

VInt ActorRageComponent::GetValue() const { return m_actorData ? m_actorData->m_currentPeerless() : VInt::zero; }

float ActorRageComponent::GetRageProcess() const {
  return m_actorData ? (GetValue() / ms_stageRageValue()).scalar() : 0;
}

void ActorRageComponent::SetValue(VInt value) {
  if (!m_actorData) return;
  AddUI_Msg_UpdatePlayerRageEvent(value - GetValue());
  m_actorData->SetCurrentPeerless(value);
}

void ActorRageComponent::ClearRage() {
  if (m_actorData) m_actorData->SetCurrentPeerless(VInt::zero);
}

void ActorRageComponent::AddRageValue(VInt value, SceneActor*) {
  if (!m_actorData) return;
  const bool isGain = value > VInt::zero;
  SetValue(isGain ? VInt::Min(GetValue() + value, m_actorData->m_maxPeerless())
                  : VInt::Max(GetValue() + value, VInt::zero));
  if (const CardActor* card = Fighter::AsCard(GetOwner()))
    FightRecords::RecordSeries(isGain ? FightInfoKey::MilitaryHealMPCount : FightInfoKey::MilitaryDamageMPCount, *card,
                               value.scalar());
}

void ActorRageComponent::EnsureStageRageInStep(float step) {
  if (step > GetRageProcess()) SetValue(VInt(std::min<float>(step, m_rageCount)) * ms_stageRageValue());
}

void ActorRageComponent::AddUI_Msg_UpdatePlayerRageEvent(VInt delta) {
  if (m_needSendUIMsg) m_frameAddRage += delta;
}

void ActorRageComponent::HandleAttackOrAttackedRage(const HitEvent& hit) {
  SceneActor* owner = GetOwner();
  if (!m_actorData || !Fighter::AsCard(owner) || !hit.sceneActor || hit.damageValue <= VInt::zero || !hit.dmgInfo)
    return;
  const MonsterData* other = hit.sceneActor->GetMonsterData().get();
  if (!other || owner->attributeComponent->IsInPeerless || owner->attributeComponent->IsInCombineSkill) return;

  const VInt bonus = VInt::One + m_actorData->m_peerlessObtainAddRatio();
  const VInt gain = hit.isHitOrHited ? hit.dmgInfo->m_skillAngerBase *
                                           (bonus * (VInt::One + other->m_peerlessAttackAddFix() * VInt::Num0_0001))
                                     : m_actorData->m_peerlessAttackedAdd() * bonus;
  if (gain != VInt::zero) AddRageValue(gain, hit.sceneActor);
  if (gain > VInt::zero && !LockStep::IsOn() && owner->m_isMyCard)
    CombineSkillMgr::Instance()->ChangeCombineSkillRage(
        std::max(1, (gain * processState<RageTuning>().ms_combineSkillRageGetRatio).scalari()), false);
}

}  // namespace brelm

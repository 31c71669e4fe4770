#include "combat/buffs/effects/HoldingEffects.h"

#include <optional>
#include <utility>

#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorStateSnapshot.h"
#include "actors/components/EActorControllState.h"
#include "actors/data/CreatureData.h"
#include "actors/data/MonsterTypeEnum.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "actors/presentation/model/ActorMainModelComponent.h"
#include "actors/states/ActorStateType.h"
#include "actors/states/StateEvents.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/buffs/BuffSelector.h"
#include "combat/buffs/SharedHolds.h"
#include "combat/buffs/effects/BaseBuff.h"
#include "combat/buffs/effects/BuffScreen.h"
#include "combat/damage/Fighter.h"
#include "core/events/EventSys.h"
#include "core/settings/Constants.h"
#include "engine/scene/Transform.h"
#include "math/VInt.h"
#include "schema/enums/EEventType.h"
#include "schema/tables/buffs.h"

namespace brelm {
namespace {

/// Other buffs of the same row hold under the same level.
int countHolds(ActorStateSnapshot snapshot, EActorControllState control, int level) {
  int count = 0;
  for (; snapshot.CheckInControll(control, level); ++count) snapshot.CleanControll(control, level);
  return count;
}

}  // namespace

void HoldingEffect::InitBuffData(SceneActor* actor, SceneActor* sourceActor, int nValue) {
  BaseBuff::InitBuffData(actor, sourceActor, nValue);
  m_holdCount = 0;
}

void HoldingEffect::LoseStacks() {
  // Those that have come at once hold as one.
  for (int lost = -m_needExecuteStackCount(); lost > 0 && m_holdCount > 1; --lost) {
    --m_holdCount;
    LetGo();
  }
}

void HoldingEffect::EndExecute() {
  for (int left = std::exchange(m_holdCount, 0); left > 0; --left) LetGo();
}

bool HoldingEffect::TakeShared(HeldValue value, VInt present) const {
  return m_component() && m_component()->Holds().Take(value, present);
}

std::optional<VInt> HoldingEffect::LetGoShared(HeldValue value) const {
  return m_component() ? m_component()->Holds().LetGo(value) : std::nullopt;
}

void HoldingEffect::SetControl(EActorControllState control, bool isHeld) const {
  ActorStateSnapshot& controls = Attributes()->m_actorStateSnapshot;
  isHeld ? controls.AddControll(control, m_BuffEffectId()) : controls.CleanControll(control, m_BuffEffectId());
}

// ---- Controls

bool BuffDizziness::Hold() {
  const auto holds = [this] {
    return Attributes() ? countHolds(Attributes()->m_actorStateSnapshot, Control(), m_BuffEffectId()) : 0;
  };
  const int before = holds();
  UnControlEvent event;
  event.m_isfirstEnter = true;
  event.m_uncontrolType = Control();
  event.m_sourceActor = m_sourceActor;
  event.m_effectID = m_BuffEffectId();
  if (Control() == EActorControllState::C_Dizziness) event.m_effectValue = m_effectValue;
  m_targetCreature->TryChangeState(event);
  m_isShowFx = holds() > 0;
  return holds() > before;
}

bool BuffFreezing::Hold() {
  SetControl(EActorControllState::C_Freezing, true);
  Creature()->SetIsSlowed(true);
  return true;
}

void BuffFreezing::LetGo() {
  SetControl(EActorControllState::C_Freezing, false);
  if (Fighter::IsUnder(m_targetCreature, EActorControllState::C_Freezing)) return;
  Creature()->SetIsSlowed(false);
  // Only a run is shown slower. Whatever else plays has a speed of its own, on which a stagger's end may depend.
  if (m_targetCreature->viewComponent && m_targetCreature->StateType == ActorStateType::Move)
    m_targetCreature->viewComponent->m_animationComponent->SetAnimatorSpeed(VInt::One, /*isLogic=*/false);
}

bool BuffSilence::Hold() {
  Attributes()->m_actorStateSnapshot.AddControll(EActorControllState::C_Slience, m_effectTypeValue);
  const auto show = [key = m_effectTypeValue](bool isSilent) {
    EventSys::AddEventNow(EEventType::UI_Msg_Silence, box(key), box(isSilent));
  };
  BuffScreen::Shared().Show(*this, {concat("silence ", m_effectTypeValue), "", /*isOnlyHeros=*/true, show});
  return true;
}

void BuffSilence::LetGo() {
  Attributes()->m_actorStateSnapshot.CleanControll(EActorControllState::C_Slience, m_effectTypeValue);
}

bool BuffChaos::Hold() {
  if (TakeShared(HeldValue::Chaos)) Attributes()->m_isChaos = true;
  SetControl(EActorControllState::C_Chaos, true);
  return true;
}

void BuffChaos::LetGo() {
  if (LetGoShared(HeldValue::Chaos)) Attributes()->m_isChaos = false;
  SetControl(EActorControllState::C_Chaos, false);
}

bool BuffDefenseBreak::Hold() {
  if (TakeShared(HeldValue::ArmourBreak)) Attributes()->m_superArmorBreak = true;
  return true;
}

void BuffDefenseBreak::LetGo() {
  if (LetGoShared(HeldValue::ArmourBreak)) Attributes()->m_superArmorBreak = false;
}

// ---- Protections

bool BuffInvincible::Hold() {
  SetControl(EActorControllState::C_Invincible, true);
  return true;
}

bool BuffImmune::Hold() {
  ActorBuffComponent* buffs = m_component();
  if (!buffs) return false;
  const BuffSelector refused = BuffSelector::OfImmunity(m_effectTypeValue);
  buffs->RemoveBuffs(refused);
  buffs->AddImmune(refused);
  return true;
}

void BuffImmune::LetGo() {
  if (m_component()) m_component()->RemoveImmune(BuffSelector::OfImmunity(m_effectTypeValue));
}

bool BuffSuperArmor::Hold() {
  Attributes()->SetLargeSuperArmor(true);
  return true;
}

void BuffSuperArmor::LetGo() { Attributes()->SetLargeSuperArmor(false); }

bool BuffNearDeath::Hold() {
  if (TakeShared(HeldValue::NearDeath)) Attributes()->m_isNearDeath = true;
  return true;
}

void BuffNearDeath::LetGo() {
  if (LetGoShared(HeldValue::NearDeath)) Attributes()->m_isNearDeath = false;
}

// ---- Advantages

bool BuffWild::Hold() {
  if (TakeShared(HeldValue::Wild)) Attributes()->m_isWild = true;
  return true;
}

void BuffWild::LetGo() {
  if (LetGoShared(HeldValue::Wild)) Attributes()->m_isWild = false;
}

bool BuffZoom::Hold() {
  const ActorDisplayComponent* view = m_targetCreature->viewComponent.get();
  if (view && TakeShared(HeldValue::Size)) view->m_mainModelComponent->SetZoom(1 + m_effectValue.scalar());
  return view;
}

void BuffZoom::LetGo() {
  const ActorDisplayComponent* view = m_targetCreature->viewComponent.get();
  if (LetGoShared(HeldValue::Size) && view) view->m_mainModelComponent->SetZoom(1);
}

bool BuffAddBuffByAttacked::Hold() {
  Attributes()->m_addBuffToAttackEnemy.add({m_effectValue, m_effectTypeValue});
  return true;
}

void BuffAddBuffByAttacked::LetGo() { Attributes()->m_addBuffToAttackEnemy.remove({m_effectValue, m_effectTypeValue}); }

bool BuffCoolingReduction::Hold() {
  if (Row().effecttext.empty() || m_effectValueList.empty() ||
      Fighter::IsOfType(m_targetCreature, {MonsterTypeEnum::StoneThrower, MonsterTypeEnum::Ballista}))
    return false;
  Change(-m_effectValue);
  return true;
}

void BuffCoolingReduction::Change(VInt amount) const {
  m_targetCreature->AddComboCD(Row().effecttext[0], IsRatio() ? amount : amount * Constants::VALUE_RATIO, !IsRatio(),
                               IsRatio());
}

}  // namespace brelm

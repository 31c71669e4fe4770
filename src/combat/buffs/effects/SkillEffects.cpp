#include "combat/buffs/effects/SkillEffects.h"

#include <utility>

#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorController.h"
#include "actors/equipment/WeaponGameInstance.h"
#include "actors/kinds/CardActor.h"
#include "actors/presentation/ActorWeaponControllerComponent.h"
#include "ai/ActorBehaviorComponent.h"
#include "ai/agent/BehaviorThreat.h"
#include "ai/agent/BrBehaviorTree.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/buffs/BuffAddData.h"
#include "combat/buffs/SharedHolds.h"
#include "combat/buffs/effects/BuffScreen.h"
#include "combat/damage/Fighter.h"
#include "combat/skills/adjustments/SkillAdjustData.h"
#include "core/events/EventSys.h"
#include "core/settings/Constants.h"
#include "engine/scene/SceneObject.h"
#include "lua/CSCallLua.h"
#include "math/VInt.h"
#include "net/lockstep/LockStepNetMsgLogic.h"
#include "schema/enums/EEventType.h"
#include "schema/tables/buffs.h"
#include "schema/tables/damage.h"
#include "schema/tables/shared_records.h"
#include "schema/tables/skills.h"
#include "tables/TableLoader.h"
#include "view/camera/skills/CameraEntries.h"
#include "view/lighting/SceneShaderController.h"

namespace brelm {
namespace {

enum class WeaponCode { SuperForTheTime = -1, Super = -2, Normal = -3, FadeOut = -4 };

void switchWeapon(SceneActor& actor, bool toSuper) {
  if (!actor.weaponControllerComponent) return;
  actor.OnStopActorWeaponFadeEvent();
  actor.weaponControllerComponent->GetCurrentWeaponGameInstance()->ChangeSuperWeapon(toSuper);
  actor.OnWeaponFadeEvent(true, 1);
}

void fadeWeaponOut(SceneActor& actor) {
  if (actor.weaponControllerComponent) actor.OnWeaponFadeEvent(false, 2);
}

}  // namespace

// ---- Skills

bool BuffCastSkill::Hold() {
  switch (WeaponCode{m_effectTypeValue}) {
    case WeaponCode::SuperForTheTime:
      return BuffChangeSuperWeapon::Hold();
    case WeaponCode::Super:
    case WeaponCode::Normal:
      switchWeapon(*m_targetCreature, WeaponCode{m_effectTypeValue} == WeaponCode::Super);
      return false;
    case WeaponCode::FadeOut:
      fadeWeaponOut(*m_targetCreature);
      return false;
  }
  if (m_targetCreature->m_ActorController)
    m_targetCreature->m_ActorController->CastSkillByID(m_effectTypeValue, false, nullptr, TypeParam(1) == 1);
  return false;
}

void BuffSkillCDReduce::Execute() {
  if (!Row().effecttext.empty() && !m_effectValueList.empty())
    m_targetCreature->ReduceSkillCD(Row().effecttext[0], m_effectValue * Constants::VALUE_RATIO_VINT);
}

Ptr<SkillAdjustData> BuffSkillAdjust::Adjustments() const {
  return Fighter::AsCard(m_targetCreature) ? Attributes()->m_skillAdjustData() : nullptr;
}

void BuffSkillAdjust::Execute() {
  const Ptr<SkillAdjustData> adjustments = Adjustments();
  if (!adjustments) return;
  m_appliedCount += m_needExecuteStackCount();
  adjustments->AddAdjust(m_effectTypeValue, m_effectValue.scalari(), m_needExecuteStackCount(), m_nValue);
  if (m_component()) m_component()->AddInEffectAdjustBuff(this);
}

void BuffSkillAdjust::LoseStacks() {
  const int lost = -m_needExecuteStackCount();
  if (!Adjustments()) return;
  m_appliedCount -= lost;
  Adjustments()->RemoveAdjust(m_effectTypeValue, m_effectValue.scalari(), lost);
}

void BuffSkillAdjust::EndExecute() {
  const int count = std::exchange(m_appliedCount, 0);
  if (Adjustments() && count > 0) Adjustments()->RemoveAdjust(m_effectTypeValue, m_effectValue.scalari(), count);
  if (m_component()) m_component()->RemoveInEffectAdjustBuff(this);
}

void BuffSkillAdjust::Release() {
  m_appliedCount = 0;
  BaseBuff::Release();
}

List<NestedBuff> BuffSkillAdjust::NestedBuffs() const {
  constexpr int kOfSkills = 1;
  const auto buffsOf = [id = RowNumber()]<class Table>() {
    const auto row = TableLoader::Instance()->GetEntry<Table>(id);
    return row ? row->Buff : List<Ptr<ResBuffAdd>>();
  };
  List<NestedBuff> nested;
  for (const BuffAddData& added :
       BuffAddData::FromRows(m_effectTypeValue == kOfSkills ? buffsOf.operator()<ResSkillDisplayAdjustList>()
                                                            : buffsOf.operator()<ResDamageAdjustList>()))
    nested.push_back({added.m_id, NestedBuff::kForACrowd});
  return nested;
}

// ---- Weapon, mount, threat

bool BuffChangeSuperWeapon::Hold() {
  if (TakeShared(HeldValue::SuperWeapon)) switchWeapon(*m_targetCreature, true);
  return true;
}

void BuffChangeSuperWeapon::LetGo() {
  if (LetGoShared(HeldValue::SuperWeapon)) switchWeapon(*m_targetCreature, false);
}

void BuffWeaponFadeOut::Execute() { fadeWeaponOut(*m_targetCreature); }

void BuffChangeRideAttribute::Execute() {
  if (const CardActor* card = Fighter::AsCard(m_targetCreature))
    CSCallLua::MountRideAttributeChange({VInt(card->m_cardID), VInt(m_effectTypeValue), VInt(TypeParam(1)),
                                         VInt(Row().effectChangeType), m_effectValue});
}

void BuffChangeThreat::Execute() {
  BrBehaviorTree* agent =
      m_targetCreature->behaviorComponent ? m_targetCreature->behaviorComponent->AIAgent() : nullptr;
  if (agent && m_sourceActor)
    agent->BehaviorThreatFunc().ChangeThreatByBuff(m_sourceActor, m_effectValue.scalari(), m_effectTypeValue);
}

// ---- The screen

void BuffScreenEffect::Execute() {
  if (LockStepNetMsgLogic::IsInStartingPhase()) return;
  BuffScreen::Shared().Show(*this, {concat("screen ", Row().screentype), concat(m_BuffEffectId()),
                                    /*isOnlyHeros=*/false, [this](bool isOn) { Show(isOn); }});
}

void BuffScreenEffect::Show(bool isOn) const {
  switch (ScreenEffectType{Row().screentype}) {
    case ScreenEffectType::GrayEffect:
      return ShowGray(isOn);
    case ScreenEffectType::CorrectEffect:
      return ShowCorrection(isOn);
    case ScreenEffectType::CameraRadialBlur:
      return ShowBlur(isOn);
  }
}

float BuffScreenEffect::Part(int index, float whole) const {
  return static_cast<float>(Row().screenValue[index]) / whole;
}

void BuffScreenEffect::ShowGray(bool isOn) const {
  if (Row().screenValue.count() >= 4)
    SceneShaderController::EnableGrayEffect(isOn, {Part(0, 255), Part(1, 255), Part(2, 255), Part(3)});
}

void BuffScreenEffect::ShowCorrection(bool isOn) const {
  if (Row().screenValue.count() < (isOn ? 4 : 5)) return;
  // Red, green, blue, the time to get there, and whether it is the way back.
  EventSys::AddEvent(EEventType::ScreenCorrectEffect,
                     box(isOn ? List<float>{Part(0), Part(1), Part(2), Part(3), 0} : List<float>{1, 1, 1, Part(4), 1}));
}

void BuffScreenEffect::ShowBlur(bool isOn) const {
  constexpr int kBuildUpMs = 100;
  const List<int>& values = Row().screenValue;
  if (!isOn)
    return EventSys::AddEventNow(EEventType::RadialBlur, box(RadialBlurType::reduce), make<CameraRadialBlur>());
  if (values.count() < 2 || !m_targetCreature->gameObject()) return;
  EventSys::AddEventNow(
      EEventType::RadialBlur, box(RadialBlurType::enhance),
      make<CameraRadialBlur>(0, kBuildUpMs, values[1], values[0], m_targetCreature->gameObject()->transform()));
}

}  // namespace brelm

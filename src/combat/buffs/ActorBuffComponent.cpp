#include "combat/buffs/ActorBuffComponent.h"

#include <algorithm>
#include <initializer_list>
#include <ranges>
#include <string>
#include <string_view>
#include <utility>

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorComponentEvents.h"
#include "actors/components/SceneActorComponent.h"
#include "actors/creation/CreateActorParam.h"
#include "actors/data/MonsterData.h"
#include "actors/data/MonsterTypeEnum.h"
#include "actors/kinds/CardActor.h"
#include "actors/kinds/NPCActor.h"
#include "battle/teams/BattleTeamMgr.h"
#include "combat/buffs/ActorBuffAddEvent.h"
#include "combat/buffs/Buff.h"
#include "combat/buffs/BuffDataMgr.h"
#include "combat/buffs/BuffEvents.h"
#include "combat/buffs/BuffKinds.h"
#include "combat/buffs/BuffSelector.h"
#include "combat/buffs/effects/BaseBuff.h"
#include "combat/buffs/effects/BuffDisplay.h"
#include "combat/buffs/effects/BuffScreen.h"
#include "combat/damage/Fighter.h"
#include "core/events/EventSys.h"
#include "core/settings/Constants.h"
#include "core/settings/ConstantsData.h"
#include "core/settings/IGameStart.h"
#include "core/start/GameRoot.h"
#include "core/time/LockStep.h"
#include "core/time/TimerSys.h"
#include "core/tools/BrelmTools/Diagnostics.h"
#include "engine/script/ScriptTable.h"
#include "lua/CSCallLua.h"
#include "lua/CacheLuaVariable.h"
#include "math/VInt.h"
#include "net/lockstep/LockStepNetMsgLogic.h"
#include "net/lockstep/actions/LockStepData.h"
#include "records/RecordClass.h"
#include "schema/enums/BuffEffectType.h"
#include "schema/enums/CreatureAttributeType.h"
#include "schema/enums/EEventType.h"
#include "schema/enums/LockStepActionType.h"
#include "schema/enums/MapKind.h"
#include "schema/tables/buffs.h"
#include "schema/wire/shared_cards.h"
#include "tables/TableHelper.h"
#include "tables/TableLoader.h"

namespace brelm {
namespace {

constexpr int kArenaBuff = 9999;

struct BuffLog {
  std::string text;
};

bool isPeacefulMap() { return CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY) && !LockStep::IsOn(); }

bool waitsFor(const Buff& buff, TriggerBuffType type) {
  return std::ranges::any_of(buff.Row().condition,
                             [type](const auto& one) { return TriggerBuffType{one->type} == type; });
}

}  // namespace

// ---- The actor's life

void ActorBuffComponent::Initialize() {
  if (Fighter::AsCard(GetOwner()))
    EventSys::AddHandler(EEventType::SwitchCardSuccess, bind(this, &ActorBuffComponent::OnSwitchActor));
  GetOwner()->RegisterComponentEvent<ActorShieldBrokenEvent>(bind(this, &ActorBuffComponent::OnShieldBroken));
  m_holds = {};
  m_DicExSkillFormual.clear();
  m_masks.Dirty();
  m_isBirthBuffWorked = m_isNeedUpdate = m_isNeedLogAttrib = m_isClosing = false;
}

void ActorBuffComponent::UnInitialize() {
  SceneActorComponent::UnInitialize();
  if (Fighter::AsCard(GetOwner())) EventSys::RemoveHander(this);
  m_isClosing = true;
  ClearAllBuff();
}

void ActorBuffComponent::InitData(const Ptr<CreateActorParam>&) {
  if (isPeacefulMap()) return;
  m_isBirthBuffWorked = false;
  m_isNeedUpdate = !Fighter::IsOfType(GetOwner(), {MonsterTypeEnum::SceneBlock});
}

void ActorBuffComponent::OnStartLogic() {
  ShowBuffs();
  SendBirthBuff(GetOwner()->GetMonsterData());
  m_isNeedLogAttrib = true;
}

void ActorBuffComponent::ShowBuffs() {
  for (const Ptr<Buff>& buff : walk(m_buffList)) buff->ResumeEffect();
}

void ActorBuffComponent::ShowLooks() {
  for (const Ptr<Buff>& buff : walk(m_buffList)) {
    for (const Ptr<BaseBuff>& effect : buff->m_buffEffectList()) {
      if (effect->IsApplied()) effect->Display().ShowOnModel();
    }
  }
}

void ActorBuffComponent::OnActorInSight() { BuffScreen::Shared().FollowCarriers(); }
void ActorBuffComponent::OnActorOutSight() { BuffScreen::Shared().FollowCarriers(); }

void ActorBuffComponent::SendBirthBuff(const Ptr<MonsterData>& monsterData) {
  if (isPeacefulMap() || !monsterData || m_isBirthBuffWorked) return;
  SceneActor* owner = GetOwner();
  for (const Ptr<BuffItem>& item : monsterData->m_birthBuffId) {
    m_DicExSkillFormual[item->id] = item->value;
    AddBirthBuff(*item);
  }
  AddCardBonusBuffs();
  m_isBirthBuffWorked = !monsterData->m_birthBuffId.empty();

  if (Fighter::AsNpc(owner) && owner->isNotNeedHard()) {
    AddImmune({BuffSelector::By::Type, KnownBuffType::Stun});
    AddImmune({BuffSelector::By::Type, KnownBuffType::Frozen});
    return;
  }
  const VInt armour = monsterData->m_maxPABodyValue();
  const bool isArmoured =
      armour < VInt::zero || (armour > VInt::zero && monsterData->m_currentPABodyValue() > VInt::zero);
  if (isArmoured && !(Fighter::AsCard(owner) && monsterData->m_isCardCombo))
    AddToOwner(ConstantsData::GetIntValue(EnumConstants::SuperArmor_Buff));
  if (CacheLuaVariable::GetMapTypeState(MapKind::ARENA)) AddToOwner(kArenaBuff);
}

void ActorBuffComponent::ResetBirthBuff() {
  ClearAllBuff();
  m_isBirthBuffWorked = false;
  SendBirthBuff(GetOwner()->GetMonsterData());
}

void ActorBuffComponent::RestoreBirthBuffs() {
  if (!m_isBirthBuffWorked) return;
  for (const Ptr<BuffItem>& item : walk(GetOwner()->GetMonsterData()->m_birthBuffId)) {
    if (!Constains(item->id)) AddBirthBuff(*item);
  }
}

void ActorBuffComponent::AddBirthBuff(const BuffItem& item) {
  SceneActor* owner = GetOwner();
  HandleAddTargetBuff(
      {.m_targetActor = owner, .m_sourceActor = owner, .m_buffId = item.id, .m_nFormulaValue = item.value});
}

void ActorBuffComponent::AddToOwner(int buffId) {
  HandleAddTargetBuff({.m_targetActor = GetOwner(), .m_buffId = buffId});
}

void ActorBuffComponent::AddCardBonusBuffs() {
  // These scripts know the cards of their own player alone. In a shared battle the server's record brings the buffs.
  if (LockStep::IsOn()) return;
  const CardActor* card = Fighter::AsCard(GetOwner());
  const Ptr<ScriptTable> ids = card ? CSCallLua::CardSkillSys_GetExSkillBuffList(card->m_cardID) : nullptr;
  if (ids) ids->each([this](const Value&, const Value& id) { AddToOwner(Convert<int>::from(id)); });
}

void ActorBuffComponent::HandleSwitchBuff(SceneActor* incoming) {
  const AtWork working(*this);
  List<ActorBuffAddEvent> carried;
  List<int> leaving;
  for (const Ptr<Buff>& buff : walk(m_buffList)) {
    const BuffSwitchMode mode{buff->Row().changetype};
    if (mode == BuffSwitchMode::Move && !buff->IsOver()) {
      carried.add({.m_targetActor = incoming,
                   .m_sourceActor = buff->m_sourceActor,
                   .m_buffId = buff->m_id,
                   .m_isTriggerRun = !buff->m_isTriggerBuff(),
                   .m_startTime = buff->m_startTime(),
                   .m_buffStackCount = buff->m_buffStackCount() - 1});
    } else if (mode == BuffSwitchMode::StayUnseen && !LockStep::IsOn() &&
               GetOwner() == GameActorMgr::Instance()->GetHero()) {
      EventSys::AddEventNow(EEventType::UI_Msg_RemoveBuff, buff->m_baseData, GetOwner());
    } else if (mode == BuffSwitchMode::End && waitsFor(*buff, TriggerBuffType::BuffEnd)) {
      buff->Expire();
      UpdateAtOnce(*buff);
    }
    if (mode == BuffSwitchMode::Move || mode == BuffSwitchMode::End) leaving.add(buff->m_id);
  }
  for (const ActorBuffAddEvent& add : carried) {
    if (incoming && incoming->buffComponent) incoming->buffComponent->TakeOver(add);
  }
  for (const int id : leaving) RemoveBuffByID(id);
}

void ActorBuffComponent::HandleDeath() {
  const AtWork working(*this);
  SendTriggerEvent(TriggerBuffType::Death);
  // The dead have no tick in which these could notice.
  for (const Ptr<Buff>& buff : walk(m_buffList)) {
    if (waitsFor(*buff, TriggerBuffType::Death)) UpdateAtOnce(*buff);
  }
  // One of them may have revived their carrier, who has begun anew.
  if (GetOwner()->IsDead()) ClearAllBuff();
}

// ---- The tick

void ActorBuffComponent::UpdateLogic(VInt) {
  if (!m_isNeedUpdate || !GetOwner()->IsInSight() || Fighter::Health(GetOwner()) <= 0) return;
  CheckLogAttribute();
  if (m_buffList.empty()) return;

  const AtWork working(*this);
  m_firedBuffs.clear();
  for (int i = m_buffList.count() - 1; i >= 0; --i) UpdateBuff(Ptr<Buff>(m_buffList[i]));
  for (const auto& [buff, stacks] : m_firedBuffs | std::views::reverse) buff->TriggerBuff(stacks);
}

void ActorBuffComponent::UpdateBuff(const Ptr<Buff>& buff) {
  if (buff->m_isEnd()) return RemoveBuff(buff);
  const int firedStacks = buff->Update();
  if (buff->IsAreaReached() && Fighter::IsHero(GetOwner())) ReportArea(*buff);
  if (firedStacks > 0) m_firedBuffs.push_back({buff, firedStacks});
}

void ActorBuffComponent::UpdateAtOnce(Buff& buff) {
  if (const int firedStacks = buff.Update(); firedStacks > 0) buff.TriggerBuff(firedStacks);
}

void ActorBuffComponent::ReportArea(Buff& buff) {
  const CardActor* card = Fighter::AsCard(GetOwner());
  // A former report may still come with a missed frame.
  if (!card || LockStepNetMsgLogic::IsCatchingUp() || buff.m_areaReportedOn == LockStepNetMsgLogic::ConnectNumber())
    return;
  const int64_t rid = BattleTeamMgr::Instance()->GetPlayerRIDByCard(card->m_SerialID);
  if (LockStepNetMsgLogic::SendClientAction(
          LockStepActionType::eMonster_Generate,
          LockStepMonsterGenerateData::BuffAreaReached(rid, card->m_cardID, buff.m_id)))
    buff.m_areaReportedOn = LockStepNetMsgLogic::ConnectNumber();
}

void ActorBuffComponent::ConfirmArea(int id) {
  for (const Ptr<Buff>& buff : m_buffList) {
    if (buff->m_id == id && buff->ConfirmArea()) return;
  }
}

void ActorBuffComponent::SendTriggerEvent(TriggerBuffType type, std::initializer_list<int> parameters,
                                          SceneActor* other) {
  if (!GetOwner() || !GetOwner()->IsInSight()) return;
  const BuffTriggerEvent event(type, {parameters.begin(), parameters.size()}, other);
  GetOwner()->SendActorComponentEvent(event);
  if (!other) return;
  const AtWork working(*this);
  for (const Ptr<Buff>& buff : walk(m_buffList)) {
    for (const Ptr<BaseBuff>& effect : buff->m_buffEffectList()) effect->OnTriggerEvent(event);
  }
}

void ActorBuffComponent::OnShieldBroken(const ActorShieldBrokenEvent& event) {
  const AtWork working(*this);
  for (const Ptr<Buff>& buff : walk(m_buffList)) {
    for (const Ptr<BaseBuff>& effect : buff->m_buffEffectList()) effect->OnShieldBroken(event);
  }
}

// ---- Removing

ActorBuffComponent::AtWork::AtWork(ActorBuffComponent& container) : m_container(&container) { ++container.m_workDepth; }

ActorBuffComponent::AtWork::~AtWork() {
  if (--m_container->m_workDepth == 0) guard([this] { m_container->FlushRemovals(); });
}

void ActorBuffComponent::RemoveBuff(const Ptr<Buff>& buff) {
  if (buff->IsRemoved() || !m_buffList.contains(buff)) return;
  const AtWork working(*this);
  m_readyRemoveBuffs.add(buff);
  buff->Remove();
}

void ActorBuffComponent::RemoveBuff(int index) { RemoveBuff(Ptr<Buff>(m_buffList[index])); }

void ActorBuffComponent::FlushRemovals() {
  while (!m_readyRemoveBuffs.empty()) {
    const Ptr<Buff> buff = m_readyRemoveBuffs.back();
    m_readyRemoveBuffs.pop_back();
    m_buffList.remove(buff);
    m_buffBaseDataList.remove(buff->m_baseData);
    BuffDataMgr::Instance()->StoreBuff(buff);
  }
}

template <class Test>
void ActorBuffComponent::RemoveStacks(int stackCount, Test matches) {
  const AtWork working(*this);
  for (int i = m_buffList.count() - 1; i >= 0; --i) {
    const Ptr<Buff> buff = m_buffList[i];
    if (!matches(buff)) continue;
    if (stackCount >= 1) buff->AddBuffStackCount(-stackCount);
    if (stackCount < 1 || buff->m_buffStackCount() < 1) RemoveBuff(buff);
  }
}

void ActorBuffComponent::RemoveBuffs(const BuffSelector& buffs, SceneActor* source, int stackCount) {
  const List<Ptr<Buff>> meant = stackCount >= 1 ? GetBuffs(buffs) : List<Ptr<Buff>>();
  RemoveStacks(stackCount, [&](const Ptr<Buff>& buff) {
    return (stackCount >= 1 ? meant.contains(buff) : buffs.Matches(*buff)) &&
           (!source || buff->m_sourceActor.get() == source);
  });
}

void ActorBuffComponent::ClearAllBuff() {
  const bool wasClearing = std::exchange(m_isClearing, true);
  RemoveStacks(kAllStacks, [](const Ptr<Buff>&) { return true; });
  m_isClearing = wasClearing;
  ClearImmunity();
  m_shareBuffCDDic.clear();
  m_buffCDDic.clear();
  m_inEffectAdjustBuffList.clear();
}

// ---- Asking

bool ActorBuffComponent::Constains(int id) const {
  return std::ranges::any_of(m_buffList, [id](const Ptr<Buff>& buff) { return buff->m_id == id && !buff->m_isEnd(); });
}

Ptr<Buff> ActorBuffComponent::GetBuffById(int id) const {
  const List<Ptr<Buff>> found = GetAllBuffById(id);
  return found.empty() ? nullptr : found[0];
}

List<Ptr<Buff>> ActorBuffComponent::GetBuffs(const BuffSelector& buffs) const {
  List<Ptr<Buff>> working, waiting;
  for (const Ptr<Buff>& buff : m_buffList) {
    if (buffs.Matches(*buff) && !buff->m_isEnd()) (buff->OnlyHandsOn() ? waiting : working).add(buff);
  }
  return working.empty() ? waiting : working;
}

template <class Test>
Ptr<BaseBuff> ActorBuffComponent::FirstEffectWhere(Test matches) const {
  for (const Ptr<Buff>& buff : m_buffList) {
    if (buff->m_isEnd()) continue;
    for (const Ptr<BaseBuff>& effect : buff->m_buffEffectList()) {
      if (effect->IsApplied() && matches(*effect)) return effect;
    }
  }
  return nullptr;
}

Ptr<BaseBuff> ActorBuffComponent::GetValidBuff(BuffEffectType kind) const {
  return FirstEffectWhere([kind](const BaseBuff& effect) { return effect.m_effectValueType() == kind; });
}

Ptr<BaseBuff> ActorBuffComponent::GetValidBuffByType(const std::type_info& type) const {
  return FirstEffectWhere([&type](const BaseBuff& effect) { return typeid(effect) == type; });
}

ActorBuffComponent::Masks ActorBuffComponent::GatherMasks() const {
  Masks masks;
  for (const Ptr<Buff>& buff : m_buffList) {
    if (!buff->IsEffectExecuted()) continue;
    masks.ids.add(buff->m_id);
    masks.types.insert(masks.types.end(), buff->m_buffTypeList().begin(), buff->m_buffTypeList().end());
    if (buff->m_buffKind() != Buff::kNoKind) masks.kinds |= static_cast<int32_t>(1u << (buff->m_buffKind() & 31));
  }
  return masks;
}

void ActorBuffComponent::AddInEffectAdjustBuff(const Ptr<BaseBuff>& effect) {
  const auto isOfSameBuff = [&effect](const Ptr<BaseBuff>& other) { return other->m_buffSeq() == effect->m_buffSeq(); };
  if (std::ranges::none_of(m_inEffectAdjustBuffList, isOfSameBuff)) m_inEffectAdjustBuffList.add(effect);
}

int ActorBuffComponent::GetExSkillBuffFormualValue(int id) const {
  if (m_DicExSkillFormual.contains(id)) return m_DicExSkillFormual.at(id);
  for (const auto& [key, value] : m_DicExSkillFormual) {
    const Ptr<ResBuffEffect> effect = TableHelper::GetResBuffEffect(key);
    if (effect && !effect->effectType.empty() && effect->effectType[0] == id) return value;
  }
  return 0;
}

List<SceneActor*> ActorBuffComponent::GetHeroActorsByCountryIndex(int countryIndex) {
  SceneActor* hero = GameActorMgr::Instance()->GetHero();
  if (hero && GameActorMgr::Instance()->GetHeroCountryIndex() == countryIndex) return {hero};
  return {};
}

// ---- For developers

void ActorBuffComponent::CheckLogAttribute() {
  if (std::exchange(m_isNeedLogAttrib, false) && Constants::GameStart_Instance().IsWriteBattleData())
    TimerSys::Instance()->AddTimerEventByLeftTime(weakly(this, &ActorBuffComponent::LogAttributes), 1, true);
}

void ActorBuffComponent::LogAttributes(int) {
  using enum CreatureAttributeType;
  const MonsterData* data = GetOwner() ? GetOwner()->GetMonsterData().get() : nullptr;
  if (!data) return;
  const CardActor* card = Fighter::AsCard(GetOwner());
  std::string line =
      concat(card ? card->Rid() : 0, "  ", data->m_ID, "  ", data->m_name, "  ", data->m_currentHP(), "  ");
  for (const auto type : {PhysicalAttack, Defense, Crit, CritResist, CritDmg, CritDmgResist, Penetration})
    line += concat(data->GetTotal(type), "  ");
  BrelmTools::WriteFile("RoleAttributeData.json", line + "\n");
}

void ActorBuffComponent::AppendLog(std::string_view text) {
  processState<BuffLog>().text += concat(text, text.ends_with('\n') ? "" : " ");
}
void ActorBuffComponent::AppendLog(int64_t number) { AppendLog(concat(number)); }
void ActorBuffComponent::AppendLineLog(std::string_view text) { AppendLog(concat(text, "\n")); }
std::string ActorBuffComponent::GetLogStr() { return std::exchange(processState<BuffLog>().text, {}); }
void ActorBuffComponent::WriteLog(const std::string& text) { BrelmTools::WriteFile("BuffData.json", text); }

void ActorBuffComponent::ReloadBuffTables() {
  const auto reload = []<class Table>() {
    TableLoader::Instance()->UnloadTable<Table>();
    TableLoader::Instance()->GetTable<Table>();
  };
  reload.operator()<ResBuffList>();
  reload.operator()<ResBuffEffectList>();
  reload.operator()<ResBuffFxList>();
  TableHelper::ClearCache();
}

}  // namespace brelm

#include "combat/skills/combos/ActorAutoCastComboComponent.h"

#include "actors/components/ActorController.h"
#include "actors/kinds/CardActor.h"
#include "actors/states/ActorStateType.h"
#include "combat/skills/SkillKey.h"
#include "combat/skills/combos/ActorComboComponent.h"
#include "core/events/EventSys.h"
#include "lua/calls/CardCalls.h"
#include "net/lockstep/LockStepNetMsgLogic.h"

namespace brelm {

namespace {

constexpr int StartCastMask = ActorStateType::Idle | ActorStateType::Move;

}  // namespace

void ActorAutoCastComboComponent::InitData(const Ptr<CreateActorParam>&) {
  OnActorDestory();
  const auto* card = dynamic_cast<const CardActor*>(GetOwner());
  if (!card) return;
  const auto has = [card](int site) { return CSCallLua::CardSkillSys_GetSkillLevelBySite(card->m_cardID, site) > 0; };

  // Site n is the n-th blow; the finisher behind it and that one's extra skill lie so many sites on.
  constexpr int kBlows = 5, kToFinisher = 7, kToExtra = 13;
  OrderedMap<std::string, std::string> blows;
  std::string chain;
  for (int blow = 1; blow <= kBlows && has(blow); ++blow) {
    blows[chain] = SkillKey::SkillKeyA;
    chain += SkillKey::SkillKeyA;
    if (!has(blow + kToFinisher)) continue;
    auto& keys = m_comboKeyMapList.emplace_back(blows);
    keys[chain] = SkillKey::SkillKeyB;
    if (has(blow + kToExtra) && CSCallLua::CardSkillSys_CheckIsEXSkill(card->m_cardID, blow + kToExtra)) {
      keys[chain + SkillKey::SkillKeyB] = SkillKey::SkillKeyB;
      m_exComboIdx = blow - 1;
    }
  }
}

void ActorAutoCastComboComponent::OnActorDestory() {
  m_comboKeyMapList.clear();
  m_exComboIdx = -1;
  m_comboIdx = m_keysToCome = 0;
  m_isCastingCombo = m_isKeyUnderWay = false;
}

void ActorAutoCastComboComponent::HandleAutoCastCombo(bool start, int comboIdx) {
  if (!start) {
    m_isCastingCombo = false;
    return Tell(false);
  }
  if (comboIdx < 0 || comboIdx >= GetComboCount() || !(m_isCastingCombo || GetOwner()->StateType & StartCastMask))
    return;
  m_comboIdx = comboIdx;
  m_keysToCome = 0;
  m_isCastingCombo = true;
  TryCastSkill();
  // A chain that could not take over has said so already, and the windows must not hear the opposite last.
  if (m_isCastingCombo) Tell(true);
}

void ActorAutoCastComboComponent::Update(float) {
  if (!m_isCastingCombo) return;
  // Until its key has arrived the card may still stand. One that a lost link has swallowed never does.
  const bool waits = m_isKeyUnderWay && LockStepNetMsgLogic::CheckCanPreMove();
  const int allowed = waits ? ActorStateType::Skill | StartCastMask : ActorStateType::Skill;
  if (GetOwner()->StateType & ~allowed) return HandleAutoCastCombo(false, 0);
  if (!waits) TryCastSkill();
}

void ActorAutoCastComboComponent::TryCastSkill() {
  SceneActor* owner = GetOwner();
  const Ptr<ActorComboComponent> combos = owner->comboComponent;
  if (!combos || !owner->m_ActorController) return HandleAutoCastCombo(false, 0);
  const std::string chain = combos->m_curComboKeyInputChain();
  const std::string* next = m_comboKeyMapList[m_comboIdx].get(chain);
  // A key that was under way for too long has begun a chain of its own.
  if (!next || std::ssize(chain) < m_keysToCome) return HandleAutoCastCombo(false, 0);
  const std::string key = *next;
  if (!combos->CheckSkillKeyInput(key)) return;
  owner->m_ActorController->CastSkill(key);
  if (m_isKeyUnderWay) m_keysToCome = static_cast<int>(chain.size()) + 1;
}

void ActorAutoCastComboComponent::Tell(bool started) const {
  EventSys::AddEvent(EEventType::UI_Msg_AutoCastCombo, box(started), box(m_comboIdx + 1));
}

}  // namespace brelm

#include "combat/skills/combos/ComboConditionChecker.h"

#include "actors/kinds/CardActor.h"
#include "battle/teams/BattleTeamMgr.h"
#include "combat/skills/combos/ComboState.h"
#include "combat/skills/team/CombineSkillMgr.h"
#include "combat/skills/team/SyncPeerlessSys.h"
#include "lua/CacheLuaVariable.h"
#include "schema/tables/skills.h"
#include "tables/TableHelper.h"

namespace brelm {

namespace {

/// What a row can say about riding.
constexpr int kOnFoot = 0, kRiding = 1, kEitherWay = 2;

int FirstNumber(const ResComboCondition& condition) { return condition.intParam.empty() ? 0 : condition.intParam[0]; }

bool FollowsCombo(const ResComboCondition& condition, const ComboState& state) {
  int32_t id = 0;
  return parseNumber(condition.strParam, id) && state.m_PerComboID == ComboState::RowID{id, FirstNumber(condition)};
}

bool TeamShowsModel(int model) {
  const List<CardActor*> cards = BattleTeamMgr::Instance()->GetFightCards();
  return std::any_of(cards.begin(), cards.end(),
                     [model](CardActor* card) { return card->m_CurrentPrefabID() == static_cast<uint32_t>(model); });
}

bool HasAllBuffs(const List<int32_t>& buffs, const ComboState& state) {
  bool namesAny = false;
  for (const int buff : buffs) {
    if (buff == 0) continue;
    if (!state.IsConstainsBuff(buff)) return false;
    namesAny = true;
  }
  return namesAny;
}

}  // namespace

bool ComboConditionChecker::Check(const ResComboCondition& condition, const ComboState& state) {
  using Type = ComboConditionType;
  const int number = FirstNumber(condition);
  switch (condition.type) {
    case Type::InputKeyChain:
      return condition.strParam == state.m_skillKeyInputChain;
    case Type::PreComboID:
      return FollowsCombo(condition, state);
    case Type::MoveSpeedState:
      return static_cast<EMoveType>(number) == state.m_ActorMoveType();
    case Type::WeaponState:
      return false;
    case Type::IfRide:
      return number == kEitherWay || number == (state.m_actorOnMount() ? kRiding : kOnFoot);
    case Type::TeamActor:
      return state.m_actorIsHero() && TeamShowsModel(number);
    case Type::SkillUnlock:
      return state.IsSkillActive(number);
    case Type::CoolDown:
      return !state.IsComboInCD(condition.strParam);
    case Type::AttributeValue:
      return state.IsAttributeValueEnough(condition.intParam);
    case Type::SpecifiedCard:
      return number == state.m_cardID();
    case Type::IsSyncPeerless:
      return SyncPeerlessSys::Instance()->m_isCastingSysncPeerless() ||
             SyncPeerlessSys::Instance()->CheckCanCastSyncPeerless();
    case Type::CombineSkillRage:
      return !CacheLuaVariable::Shared().m_isLockStepServer &&
             CombineSkillMgr::Instance()->GetCurrentCombineSkillRage() >= number;
    case Type::ContainsBuff:
      return HasAllBuffs(condition.intParam, state);
    default:
      return true;
  }
}

bool ComboConditionChecker::Check(const List<Ptr<ResComboCondition>>& conditions, const ComboState& state) {
  bool speaksOfRiding = false;
  for (const Ptr<ResComboCondition>& condition : conditions) {
    if (!Check(*condition, state)) return false;
    speaksOfRiding |= condition->type == ComboConditionType::IfRide;
  }
  return speaksOfRiding || !state.m_actorOnMount();
}

bool ComboConditionChecker::IsHorseSkill(const List<Ptr<ResComboCondition>>& conditions) {
  return std::any_of(conditions.begin(), conditions.end(), [](const Ptr<ResComboCondition>& condition) {
    return condition->type == ComboConditionType::IfRide && FirstNumber(*condition) == kRiding;
  });
}

bool ComboConditionChecker::IsHorseSkill(int skillID) {
  const Ptr<ResSkill> row = TableHelper::GetResSkill(skillID);
  return row && row->mountMode == 1;
}

}  // namespace brelm

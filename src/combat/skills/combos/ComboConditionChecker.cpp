/*
 * Decides whether a row of the combo table may be played in a given ComboState. Each condition
 * type has one checker in a shared registry, and a row passes when all its conditions do. Some
 * types also count when the row does not name them, and then their DefaultCheck speaks for the
 * row. The checkers hold no data of their own and judge by the condition, the state and a few team
 * systems.
 */
#include "combat/skills/combos/ComboConditionChecker.h"

#include <algorithm>
#include <map>

#include "actors/kinds/CardActor.h"
#include "combat/skills/combos/ComboState.h"
#include "combat/skills/team/CombineSkillMgr.h"
#include "combat/skills/team/SyncPeerlessSys.h"
#include "core/time/LockStep.h"
#include "schema/tables/skills.h"
#include "tables/TableHelper.h"

namespace brelm {

namespace {

/// What a row can say about riding.
constexpr int kOnFoot = 0, kRiding = 1, kEitherWay = 2;

// A condition without numbers reads as 0, so a riding condition left empty means on foot.
int firstNumber(const ResComboCondition& condition) { return condition.intParam.empty() ? 0 : condition.intParam[0]; }

template <int kType>
struct ConditionOfType : ComboConditionCheckerInterface {
  int ConditionType() const override { return kType; }
};

struct SkillKeyCountCondition : ConditionOfType<ComboConditionType::InputKeyChain> {
  bool Check(const ResComboCondition& condition, const ComboState& state) const override {
    // The whole chain must be equal, not just its end: a row that wants "AB" does not pass after
    // "AAB".
    return condition.strParam == state.m_skillKeyInputChain;
  }
};

struct PreComboCondition : ConditionOfType<ComboConditionType::PreComboID> {
  bool Check(const ResComboCondition& condition, const ComboState& state) const override {
    int32_t id = 0;
    // The row that came before is named in two parts: its id as text, the second number in the
    // first integer. Text "1203" with 2 matches only the pair 1203 and 2, and text that is no
    // number fails.
    return parseNumber(condition.strParam, id) && state.m_PerComboID == ComboState::RowID{id, firstNumber(condition)};
  }
};

struct MoveSpeedStateCondition : ConditionOfType<ComboConditionType::MoveSpeedState> {
  bool Check(const ResComboCondition& condition, const ComboState& state) const override {
    return static_cast<EMoveType>(firstNumber(condition)) == state.m_ActorMoveType();
  }
};

struct WeaponStateCondition : ConditionOfType<ComboConditionType::WeaponState> {
  bool Check(const ResComboCondition&, const ComboState&) const override { return false; }
};

struct IfRideCondition : ConditionOfType<ComboConditionType::IfRide> {
  bool Check(const ResComboCondition& condition, const ComboState& state) const override {
    const int wanted = firstNumber(condition);
    return wanted == kEitherWay || wanted == (state.m_actorOnMount() ? kRiding : kOnFoot);
  }
  // Has this type tested for rows that say nothing about riding. By the default below such a row
  // passes on foot and fails on a mount.
  bool IsAllways() const override { return true; }
  bool DefaultCheck(const ComboState& state) const override { return !state.m_actorOnMount(); }
};

struct TeamActorCondition : ConditionOfType<ComboConditionType::TeamActor> {
  bool Check(const ResComboCondition& condition, const ComboState& state) const override {
    const auto model = static_cast<uint32_t>(firstNumber(condition));
    // One card of the team that shows the model is enough.
    const auto showsIt = [model](CardActor* card) { return card->m_CurrentPrefabID() == model; };
    return std::ranges::any_of(state.Team(), showsIt);
  }
};

struct SkillUnlockCondition : ConditionOfType<ComboConditionType::SkillUnlock> {
  bool Check(const ResComboCondition& condition, const ComboState& state) const override {
    return state.IsSkillActive(firstNumber(condition));
  }
};

struct SkillCoolDownCondition : ConditionOfType<ComboConditionType::CoolDown> {
  bool Check(const ResComboCondition& condition, const ComboState& state) const override {
    // The key comes from the condition, so a row can depend on the cooldown of a key other than
    // its own.
    return !state.IsComboInCD(condition.strParam);
  }
};

struct AttributeValueCondition : ConditionOfType<ComboConditionType::AttributeValue> {
  bool Check(const ResComboCondition& condition, const ComboState& state) const override {
    return state.IsAttributeValueEnough(condition.intParam);
  }
  bool DefaultCheck(const ComboState&) const override { return false; }
};

struct SpecifiedCardCondition : ConditionOfType<ComboConditionType::SpecifiedCard> {
  bool Check(const ResComboCondition& condition, const ComboState& state) const override {
    return firstNumber(condition) == state.m_cardID();
  }
  bool DefaultCheck(const ComboState&) const override { return false; }
};

struct IsSyncPeerlessCondition : ConditionOfType<ComboConditionType::IsSyncPeerless> {
  bool Check(const ResComboCondition&, const ComboState&) const override {
    // A cast that is already running counts too, so the row still passes once the cast has begun,
    // even if a new one could not start.
    return SyncPeerlessSys::Instance()->m_isCastingSysncPeerless() ||
           SyncPeerlessSys::Instance()->CheckCanCastSyncPeerless();
  }
  bool DefaultCheck(const ComboState&) const override { return false; }
};

struct CombineSkillRageCondition : ConditionOfType<ComboConditionType::CombineSkillRage> {
  bool Check(const ResComboCondition& condition, const ComboState&) const override {
    // On lockstep maps such a row fails whatever the rage, and the manager is not even asked.
    return !LockStep::IsOn() && CombineSkillMgr::Instance()->GetCurrentCombineSkillRage() >= firstNumber(condition);
  }
};

struct ContainsBuffCondition : ConditionOfType<ComboConditionType::ContainsBuff> {
  bool Check(const ResComboCondition& condition, const ComboState& state) const override {
    bool namesAny = false;
    for (const int buff : condition.intParam) {
      // Zeros are empty places. The list 101, 0, 205 needs both buffs 101 and 205, while a list
      // that is empty or all zeros names no buff and fails.
      if (buff == 0) continue;
      if (!state.IsConstainsBuff(buff)) return false;
      namesAny = true;
    }
    return namesAny;
  }
  bool DefaultCheck(const ComboState&) const override { return false; }
};

struct ComboConditionRegistry {
  ComboConditionRegistry() {
    Init<SkillKeyCountCondition, PreComboCondition, MoveSpeedStateCondition, WeaponStateCondition, IfRideCondition,
         TeamActorCondition, SkillUnlockCondition, SkillCoolDownCondition, AttributeValueCondition,
         SpecifiedCardCondition, IsSyncPeerlessCondition, CombineSkillRageCondition, ContainsBuffCondition>();
  }
  static ComboConditionRegistry& Shared() { return processState<ComboConditionRegistry>(); }

  template <class... Checkers>
  void Init() {
    (Add(std::make_unique<Checkers>()), ...);
  }

  void Add(std::unique_ptr<ComboConditionCheckerInterface> checker) {
    // Read before the checker is moved away in the next statement.
    const int type = checker->ConditionType();
    // The first checker of a type stays, and a later one for the same type is dropped. Testing
    // isNew also keeps a type from entering the list below twice.
    const auto [entry, isNew] = m_conditions.try_emplace(type, std::move(checker));
    if (isNew && entry->second->IsAllways()) m_allWaysCondition.add(type);
  }

  std::map<int, std::unique_ptr<ComboConditionCheckerInterface>> m_conditions;
  List<int> m_allWaysCondition;
};

}  // namespace

void ComboConditionChecker::AddConditionChecker(std::unique_ptr<ComboConditionCheckerInterface> checker) {
  ComboConditionRegistry::Shared().Add(std::move(checker));
}

bool ComboConditionChecker::Check(const ResComboCondition& condition, const ComboState& state) {
  const auto& checkers = ComboConditionRegistry::Shared().m_conditions;
  const auto checker = checkers.find(condition.type);
  // A type without a checker does not block the row, so a checker must be added before its
  // conditions have any effect.
  return checker == checkers.end() || checker->second->Check(condition, state);
}

bool ComboConditionChecker::Check(const List<Ptr<ResComboCondition>>& conditions, const ComboState& state) {
  // The first condition that fails ends the test. An empty list gets through here and depends on
  // the defaults below alone.
  for (const Ptr<ResComboCondition>& condition : conditions) {
    if (!Check(*condition, state)) return false;
  }
  const ComboConditionRegistry& registry = ComboConditionRegistry::Shared();
  return std::ranges::all_of(registry.m_allWaysCondition, [&](int type) {
    // A type that the row names was judged above with the row's own numbers and must skip its
    // default. Otherwise a row for riders, with the number 1, would pass the loop on a mount and
    // then be refused by the default, which wants the actor on foot.
    const bool isNamed = std::ranges::any_of(conditions, [type](const auto& one) { return one->type == type; });
    return isNamed || registry.m_conditions.at(type)->DefaultCheck(state);
  });
}

bool ComboConditionChecker::IsHorseSkill(const List<Ptr<ResComboCondition>>& conditions) {
  return std::any_of(conditions.begin(), conditions.end(), [](const Ptr<ResComboCondition>& condition) {
    // Only rows that demand a mount count; one that allows either way, with the number 2, does
    // not.
    return condition->type == ComboConditionType::IfRide && firstNumber(*condition) == kRiding;
  });
}

bool ComboConditionChecker::IsHorseSkill(int skillID) {
  const Ptr<ResSkill> row = TableHelper::GetResSkill(skillID);
  // This form asks the skill table instead of the conditions, and a skill without a row is no
  // horse skill.
  return row && row->mountMode == 1;
}

}  // namespace brelm

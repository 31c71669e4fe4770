// Rules that speak of "the hero" must not tell the local player's card from another's in a lockstep battle.
#include <gtest/gtest.h>

#include "actors/components/ActorAttributeComponent.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/CardActor.h"
#include "actors/states/ActorStateType.h"
#include "battle/Fight.h"
#include "combat/damage/ActorAttackedComponent.h"
#include "combat/damage/DamageTrigger.h"
#include "combat/damage/records/CAttackedInfo.h"
#include "combat/damage/records/CDamageInfo.h"
#include "combat/damage/records/HurtInfo.h"
#include "net/lockstep/LockStepStage.h"

namespace brelm {
namespace {

TEST(EveryClientAlike, BlowsTreatBothPlayersTheSame) {
  LockStepStage duel;
  duel.enterDuel();
  duel.server.relays = false;
  const auto tickUntil = [&](const auto& test) {
    for (int ticks = 0; ticks < 200 && !test(); ++ticks) duel.tick();
    return test();
  };
  const auto areReady = [&] {
    return Fight::Level() == ELevelStateType::Level_Normal && duel.hero()->StateType == ActorStateType::Idle &&
           duel.other()->StateType == ActorStateType::Idle;
  };
  const std::pair<CardActor*, CardActor*> pairs[] = {{duel.hero(), duel.other()}, {duel.other(), duel.hero()}};

  for (const auto& [attacker, victim] : pairs) {
    SCOPED_TRACE(attacker->m_isHero() ? "the hero strikes" : "the other player strikes");
    ASSERT_TRUE(tickUntil(areReady));
    MonsterData& data = *victim->GetMonsterData();
    data.m_openExempt = true;
    data.m_exemptType = 2;
    data.m_exemptInts = {-1};
    EXPECT_TRUE(ActorAttackedComponent::CanExemptDamge(attacker, victim));

    // The server relays nothing: a key that went round by it would never be cast.
    const Ptr<CAttackedInfo> entry = CAttackedInfo::OfDamageRow(10101, attacker->attributeComponent.get());
    const DamageInfoTrigger castsB{0, DamageTriggerType::TriggerComboKey, "B", 0, ""};
    DamageTrigger::Instance()->TriggerEffect(1, castsB, attacker, {victim}, ActorAttackedComponent::GetHurtInfo(entry));
    EXPECT_TRUE(tickUntil([&] { return attacker->StateType == ActorStateType::Skill; }));
  }
}

}  // namespace
}  // namespace brelm

#include "combat/damage/FightRecords.h"

#include <string>
#include <utility>

#include "actors/SceneActor.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/CardActor.h"
#include "battle/statistics/CFightInfoSys.h"
#include "battle/statistics/FightInfoReportHelper.h"
#include "combat/damage/Blow.h"
#include "combat/damage/Fighter.h"
#include "combat/damage/records/SkillNumber.h"
#include "core/events/EventSys.h"
#include "math/VInt.h"
#include "net/lockstep/LockStepNetMsgLogic.h"
#include "schema/enums/EEventType.h"
#include "schema/enums/FightInfoKey.h"
#include "ui/hud/DamagePopupInfo.h"

namespace brelm {

namespace FightRecords {
namespace {

FightInfoReportHelper& Report() { return *FightInfoReportHelper::Instance(); }

/// The keys of one subject follow each other in the report.
template <class Key>
constexpr Key after(Key key, int steps) {
  return static_cast<Key>(static_cast<int>(key) + steps);
}

/// Greatest, least, total.
void recordBattleSeries(FightInfoKey maxKey, int damage) {
  Report().UpdateForMaxValue(maxKey, damage);
  Report().UpdateForMinValue(after(maxKey, 1), damage);
  Report().AddReportDataValue(after(maxKey, 2), damage);
}

void recordExtremes(const ReportKey& maxKey, const ReportKey& minKey, int card, int damage) {
  Report().UpdateCardForMaxValue(maxKey, card, damage);
  Report().UpdateCardForMinValue(minKey, card, damage);
}

/// `maxKey` is followed by the least, and then by both for critical blows.
template <class Key, class Name>
void recordSkillBlow(Key countKey, Key maxKey, Key totalKey, Name name, int card, const Blow& blow) {
  const Key greatest = after(maxKey, blow.IsCrit() ? 2 : 0);
  recordExtremes(name(greatest), name(after(greatest, 1)), card, blow.applied);
  Report().AddReportCardDataValue(name(countKey), card, 1);
  Report().AddReportCardDataValue(name(totalKey), card, blow.applied);
}

void recordBySkillNumber(int card, const Blow& blow) {
  using Special = FightInfoSpecialKey;
  const auto numbered = [&](Special count, Special max, Special total, int suffix) {
    recordSkillBlow(
        count, max, total, [suffix](Special key) { return ReportKey(key, suffix); }, card, blow);
  };
  const auto plain = [&](FightInfoKey count, FightInfoKey total) {
    recordSkillBlow(
        count, after(count, 1), total, [](FightInfoKey key) { return ReportKey(key); }, card, blow);
  };
  const int number = blow.hurt->m_skillNumber();
  if (SkillNumber::IsNormal(number)) {
    numbered(Special::MilitaryATKCount, Special::MilitaryATKMax, Special::MilitaryATKTotal, number);
  } else if (SkillNumber::IsSkill(number)) {
    numbered(Special::MilitarySkillHitCount, Special::MilitarySkillMax, Special::MilitarySkillDPS,
             number - SkillNumber::FirstSkill + 1);
  } else if (number == SkillNumber::Extra) {
    plain(FightInfoKey::MilitarySkillEXHitCount, FightInfoKey::MilitarySkillEXDPS);
  } else if (number == SkillNumber::Peerless) {
    plain(FightInfoKey::MilitarySkillMMHitCount, FightInfoKey::MilitarySkillMMDPS);
  } else if (SkillNumber::IsFetter(number)) {
    plain(FightInfoKey::MilitarySkillFetterHitCount, FightInfoKey::MilitarySkillFetterDPS);
  }
}

void recordOwnBlow(const Blow& blow) {
  const CardActor* attacker = Fighter::AsCard(blow.attacker);
  const int card = attacker ? attacker->m_cardID : 0;
  Report().AddReportCardDataValue(FightInfoKey::MilitaryDpsCount, card, 1);
  if (blow.applied == 0) return Report().AddReportCardDataValue(FightInfoKey::MilitaryAtkMissTotal, card, 1);

  if (blow.IsCrit()) Report().AddReportCardDataValue(FightInfoKey::MilitaryPlayerCritCount, card, 1);
  const FightInfoKey greatest = blow.IsCrit() ? FightInfoKey::MilitaryDamage2Max : FightInfoKey::MilitaryDamage1Max;
  recordExtremes(greatest, after(greatest, 1), card, blow.applied);
  recordBySkillNumber(card, blow);
  Report().AddReportCardDataValue(FightInfoKey::MilitaryDpsTotal, card, blow.applied);
}

/// The report keeps these by the victim's monster id, in the place of a card's.
void recordByMonster(const Blow& blow, bool byEnemy) {
  const Ptr<MonsterData>& monster = blow.victim->GetMonsterData();
  const int id = monster ? monster->m_ID : 0;
  if (byEnemy) {
    Report().UpdateCardForMaxValue(FightInfoKey::BOSSDamageMax, id, blow.applied);
    if (blow.applied == 0) Report().AddReportDataValue(FightInfoKey::MonsterMissCount, 1);
  }
  if (Fighter::IsEnemyBoss(blow.victim)) {
    recordExtremes(FightInfoKey::BOSSDamageMax, FightInfoKey::BOSSDamageMin, id, blow.applied);
    Report().AddReportDataValue(FightInfoKey::BOSSDamageTotal, blow.applied);
  }
}

}  // namespace

void RecordBlow(const Blow& blow) {
  const int damage = blow.applied;
  const bool byEnemy = blow.attacker && blow.attacker->m_isEnemy;
  if (damage != 0 && byEnemy) recordBattleSeries(FightInfoKey::MonsterAttackMax, damage);
  if (damage != 0 && blow.victim->m_isEnemy) recordBattleSeries(FightInfoKey::MonsterDamageMax, damage);
  if (const CardActor* card = Fighter::AsMyCard(blow.victim)) {
    Report().AddReportCardDataValue(FightInfoKey::MilitaryBeHitCount, card->m_cardID, 1);
    if (damage == 0) Report().AddReportCardDataValue(FightInfoKey::MilitaryBeHitExemptionCount, card->m_cardID, 1);
  }
  if (Fighter::IsMine(blow.attacker)) recordOwnBlow(blow);
  recordByMonster(blow, byEnemy);
  if (!Fighter::IsEnemyBoss(blow.attacker)) return;
  damage != 0 ? recordBattleSeries(FightInfoKey::BOSSAttackMax, damage)
              : Report().AddReportDataValue(FightInfoKey::BOSSMissCount, 1);
}

void RecordHealthLoss(SceneActor* attacker, SceneActor* victim, int64_t trueDamage, int damageCoef) {
  const CardActor *by = Fighter::AsCard(attacker), *of = Fighter::AsCard(victim);
  CFightInfoSys& info = *CFightInfoSys::Instance();
  if (by) info.AddPlayerCardDamage(by->Rid(), by->m_cardID, trueDamage, damageCoef);
  if (of) info.AddPlayerCardGetDamage(of->Rid(), of->m_cardID, trueDamage, damageCoef);
  if (by && of) info.AddPlayerCardAttackPlayerDamage(by->Rid(), by->m_cardID, of->Rid(), of->m_cardID, trueDamage);
}

void RecordHealing(SceneActor* source, SceneActor* healed, int64_t healing) {
  const CardActor *by = Fighter::AsCard(source), *of = Fighter::AsCard(healed);
  if (!of) return;
  CFightInfoSys& info = *CFightInfoSys::Instance();
  info.AddPlayerCardHealing(of->Rid(), of->m_cardID, healing);
  if (by) info.AddPlayerCardHealForOther1(by->Rid(), by->m_cardID, of->Rid(), of->m_cardID, healing);
}

void RecordSeries(FightInfoKey countKey, const CardActor& card, double value) {
  Report().AddReportCardDataValue(countKey, card.m_cardID, 1);
  Report().UpdateCardForMaxValue(after(countKey, 1), card.m_cardID, value);
  Report().UpdateCardForMinValue(after(countKey, 2), card.m_cardID, value);
  Report().AddReportCardDataValue(after(countKey, 3), card.m_cardID, value);
}

void RecordSpell(FightInfoKey countKey, const CardActor& card, VInt seconds) {
  Report().AddReportCardDataValue(countKey, card.m_cardID, 1);
  Report().UpdateCardForMaxValue(after(countKey, 1), card.m_cardID, seconds.scalar());
}

void TellCardHealth(SceneActor* actor) {
  if (Fighter::AsCard(actor))
    EventSys::AddEventNow(EEventType::UI_Msg_UpdatePlayerHP, actor, box(actor->HPRatio().scalar()));
}

Ptr<DamagePopupInfo> BuffPopup(int64_t value, bool heals) {
  const auto popup = make<DamagePopupInfo>();
  popup->mDamage = static_cast<int>(value);
  popup->m_addBlood = heals;
  popup->m_buffer = true;
  return popup;
}

Ptr<DamagePopupInfo> TextPopup(std::string text) {
  const auto popup = BuffPopup(0, true);
  popup->m_tipStr = std::move(text);
  return popup;
}

void PopUp(SceneActor* actor, const Ptr<DamagePopupInfo>& popup) {
  if (!LockStepNetMsgLogic::IsInStartingPhase())
    EventSys::AddEventNow(EEventType::UI_Msg_UpdateDamagePopup, actor, popup);
}

}  // namespace FightRecords

}  // namespace brelm

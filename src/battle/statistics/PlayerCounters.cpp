// What CFightInfoSys counts for each player and card.
#include "battle/Fight.h"
#include "battle/statistics/CFightInfoSys.h"
#include "battle/statistics/KillInfo.h"
#include "battle/teams/BattleTeamMgr.h"
#include "combat/skills/SkillKey.h"
#include "combat/skills/combos/CCombo.h"
#include "engine/base/SharedLogic.h"
#include "net/lockstep/LockStepBattleField.h"
#include "net/lockstep/LockStepManager.h"

namespace brelm {

namespace {

using CardRecord = CPlayerCardFightData;
using PlayerRecord = CPlayerFightData;

// Compared with a combo's `m_skillBeigin` in `HandleSkillPlay`.
constexpr int kGuardSkillBegin = 60;
// Damage and skill stretches must be longer than this to count: 100 is dropped, 101 is added in
// full.
constexpr int64_t kShortestStretch = 100;

// A single kill is no streak: 0 and 1 give 0, 2 gives 2.
int streakOf(int kills) { return kills < 2 ? 0 : kills; }

// Takes the player first, as the rest of this code does, while BattleTeamMgr wants the card first.
CardActor* cardOf(int64_t rid, int cardID) { return BattleTeamMgr::Instance()->GetCardByCardID(cardID, rid); }

// Expresses an amount of health as a multiple of the card's maximum: 1500 against a maximum of
// 1000 gives 1.5. A missing card, missing creature data or a maximum of 0 gives 0, which also
// avoids the division by zero.
float inLivesOf(const CardActor* card, int64_t health) {
  const double life = card && card->GetCreatureData() ? card->GetCreatureData()->m_maxHP().scalarD() : 0;
  return life > 0 ? static_cast<float>(static_cast<double>(health) / life) : 0;
}

}  // namespace

// ---- Events

void CFightInfoSys::ObserveCards() {
  using enum EEventType;
  /// For events that bring a card and a number.
  const auto on = [this](EEventType event, auto count) {
    // `count` is captured by value because the handler outlives this method. Events whose first
    // argument is no card are ignored, and a missing number counts as 0.
    EventSys::AddHandler(event, weakly(this, [count](EventArg actor, EventArg number) {
                           if (const auto* card = argAs<CardActor>(actor))
                             count(card->Rid(), card->m_cardID, argNumber(number).value_or(0));
                         }));
  };
  // The event's own number is ignored; each event counts as one block.
  on(BlockSuccess, [this](int64_t rid, int card, int64_t) { AddPlayerCardBlockSucCount(rid, card, 1); });
  on(OnPlayerCardEndSKill, bind(this, &CFightInfoSys::AddPlayerCardEffectiveSkillTime));
  on(OnPlayerCardEndDamage, bind(this, &CFightInfoSys::AddPlayerCardInDamageTime));
  on(OnPlayerCardEndFight, bind(this, &CFightInfoSys::AddPlayerCardFightTime));
  on(UI_Msg_UpdatePlayerRage, [this](int64_t rid, int card, int64_t gain) {
    // Losses of rage are skipped, so the record is the sum of gains and not a balance.
    if (gain > 0) AddPlayerCardAddRageValue(rid, card, static_cast<int>(gain));
  });
  on(OnPVPBattleCollect, [this](int64_t rid, int card, int64_t) { AddPlayerCollectCount(rid, card, 1); });
  // Switching cards ends the running streak but leaves the best one.
  on(SwitchCardSuccess, [this](int64_t rid, int card, int64_t) { ResetPlayerCardCurMultiKill(rid, card); });

  EventSys::AddHandler(SkillPlay, bind(this, &CFightInfoSys::HandleSkillPlay));
  EventSys::AddHandler(KillComboAdd, bind(this, &CFightInfoSys::HandleActorDead));
  EventSys::AddHandler(OnPlayerKillPlayer, bind(this, &CFightInfoSys::HandlePlayerKillAdd));
}

// Passive skills and actors without an attribute component are ignored. Casts are recorded for
// cards only, under the combo's `m_skillBeigin`, whereas the guard count below accepts any scene
// actor that gets this far.
void CFightInfoSys::HandleSkillPlay(EventArg actor, EventArg combo) {
  const auto* caster = argAs<SceneActor>(actor);
  const auto* played = argAs<CCombo>(combo);
  if (!played || !caster || !caster->attributeComponent || played->m_triggerKey == SkillKey::Passive) return;
  if (const auto* card = argAs<CardActor>(actor))
    AddPlayerCardCastSkillCount(card->Rid(), card->m_cardID, played->m_skillBeigin);
  if (played->m_skillBeigin == kGuardSkillBegin) HandlePassGuardCount();
}

// Counts a kill for whichever player's card made it, provided the victim has monster data. The
// quality count and the level's kill count are kept for the local player alone.
void CFightInfoSys::HandleActorDead(EventArg dead, EventArg killer) {
  const auto* victim = argAs<SceneActor>(dead);
  const auto* card = argAs<CardActor>(killer);
  if (!victim || !victim->GetMonsterData() || !card) return;
  AddPlayerKillCount(card->Rid(), card->m_cardID, 1);
  // Lives until the method returns, so it spans the local player's counting below but not
  // `AddPlayerKillCount` above.
  const SharedLogic::ForTheView onlyCounted;
  if (card->Rid() != Fight::LocalRid()) return;

  const MonsterData& monster = *victim->GetMonsterData();
  AddPlayerKillMonsterQualityCount(monster.m_quality);
  // In this battle type a monster without the settlement mark has already been counted by quality,
  // but does not add to the finish count or request the event.
  if (m_gameType == FightType::TYPE_RogueLikeBattle && !monster.m_SettlementMonster) return;
  ++m_level.finish.m_killMonsterCount;
  m_level.m_needSendKillMonsterEvent = true;
}

// Both actors must still exist, or nothing is counted, assists included. The counts are kept in
// every kind of battle; only the push at the end depends on lockstep.
void CFightInfoSys::HandlePlayerKillAdd(EventArg info, EventArg) {
  const auto* kill = argAs<PlayerKillInfo>(info);
  if (!kill || !kill->m_killerActor || !kill->m_deadActor) return;
  const int64_t killerRid = kill->m_killerActor->Rid(), deadRid = kill->m_deadActor->Rid();
  AddPlayerKillCardCount(killerRid, kill->m_killerActor->m_cardID, 1);
  AddPlayerDeathCount(deadRid, kill->m_deadActor->m_cardID, 1);

  // The notice names one card of each player who has helped.
  OrderedSet<int64_t> helpers;
  List<int> helpingCards;
  // Every listing earns an assist, but each player is named once, by the first card met. If player
  // 7 has cards 101 and 102 in the damage list and 101 again in the buff list, three assists are
  // counted and only 101 goes into `helpingCards`.
  const auto credit = [&](const List<LifePtr<CardActor>>& cards, auto add) {
    for (const CardActor* card : cards) {
      // The lists hold life pointers, so a helper may be gone by now.
      if (!card) continue;
      (this->*add)(card->Rid(), card->m_cardID, 1);
      if (helpers.add(card->Rid())) helpingCards.add(card->m_cardID);
    }
  };
  // Damage helpers go first, so a player who helped in both ways is named by a card that dealt
  // damage.
  credit(kill->m_damageAssistActor, &CFightInfoSys::AddPlayerCardDamageAssistKillCount);
  credit(kill->m_buffAssistActor, &CFightInfoSys::AddPlayerCardBuffAssistKillCount);
  if (!Fight::IsLockStep()) return;
  if (const auto& field = LockStepManager::Instance()->m_battleField)
    field->HandleKillPush(killerRid, deadRid, helpingCards);
}

// ---- Records

PlayerRecord* CFightInfoSys::GetPlayerFightData(int64_t rid, bool bCreate) {
  // Without `bCreate` an unknown player gives null; with it an empty record is made, and the
  // result is never null.
  return bCreate ? &m_level.m_playerFightData[rid] : m_level.m_playerFightData.get(rid);
}

// `bCreate` applies to both levels, so a missing player is created along with the card.
CardRecord* CFightInfoSys::GetPlayerCardFightData(int64_t rid, int cardID, bool bCreate) {
  PlayerRecord* player = GetPlayerFightData(rid, bCreate);
  if (!player) return nullptr;
  return bCreate ? &player->m_cardFightData[cardID] : player->m_cardFightData.get(cardID);
}

// Falls back to a shared empty record, so that questions about an unknown player read default
// values without adding a record. `Card` does the same.
const PlayerRecord& CFightInfoSys::Player(int64_t rid) const {
  const PlayerRecord* player = m_level.m_playerFightData.get(rid);
  return player ? *player : m_nobody;
}

const CardRecord& CFightInfoSys::Card(int64_t rid, int cardID) const {
  const CardRecord* card = Player(rid).m_cardFightData.get(cardID);
  return card ? *card : m_noCard;
}

// Raises a card's value and its player's total together, which keeps the total in step with the
// cards. Both members must have the same type T. `std::type_identity_t` keeps `amount` out of the
// deduction, so an int can be added to a wider field. The card is returned for callers that have
// more to change on it.
template <class T>
CardRecord& CFightInfoSys::Add(int64_t rid, int cardID, T CardRecord::* own, T PlayerRecord::* total,
                               std::type_identity_t<T> amount) {
  PlayerRecord& player = m_level.m_playerFightData[rid];
  CardRecord& card = player.m_cardFightData[cardID];
  player.*total += amount;
  card.*own += amount;
  return card;
}

// ---- Adding

void CFightInfoSys::AddPlayerKillCount(int64_t rid, int cardID, int addNum) {
  Add(rid, cardID, &CardRecord::m_killCount, &PlayerRecord::m_totalKillCount, addNum);
}

// The running streak grows with each kill and the best one remembers its peak. Three kills, a
// death and two more kills leave a running streak of 2 and a best of 3.
void CFightInfoSys::AddPlayerKillCardCount(int64_t rid, int cardID, int addNum) {
  CardRecord& card = Add(rid, cardID, &CardRecord::m_killCardCount, &PlayerRecord::m_totalKillCardCount, addNum);
  card.m_curMultiKill += addNum;
  card.m_maxMultiKill = std::max(card.m_maxMultiKill, card.m_curMultiKill);
}

void CFightInfoSys::AddPlayerDeathCount(int64_t rid, int cardID, int addNum) {
  Add(rid, cardID, &CardRecord::m_deathCount, &PlayerRecord::m_totalDeathCount, addNum).m_curMultiKill = 0;
}

void CFightInfoSys::ResetPlayerCardCurMultiKill(int64_t rid, int cardID) {
  // Does not create a record, since a card without one has no streak to end.
  if (CardRecord* card = GetPlayerCardFightData(rid, cardID, false)) card->m_curMultiKill = 0;
}

void CFightInfoSys::AddPlayerCardDamageAssistKillCount(int64_t rid, int cardID, int addNum) {
  Add(rid, cardID, &CardRecord::m_damageAssistKill, &PlayerRecord::m_totalDamageAssistKillCount, addNum);
}

void CFightInfoSys::AddPlayerCardBuffAssistKillCount(int64_t rid, int cardID, int addNum) {
  Add(rid, cardID, &CardRecord::m_buffAssistKill, &PlayerRecord::m_totalBuffAssistKillCount, addNum);
}

// Collecting is counted for the player only; the card is ignored.
void CFightInfoSys::AddPlayerCollectCount(int64_t rid, int, int addNum) {
  GetPlayerFightData(rid, true)->m_collectCount += addNum;
}

void CFightInfoSys::AddPlayerDestroyBuildingCount(int64_t rid, int addNum) {
  GetPlayerFightData(rid, true)->m_destroyBuildingCount += addNum;
}

void CFightInfoSys::AddPlayerDestroyBuildingData(int64_t rid, int guildCityID) {
  ++GetPlayerFightData(rid, true)->m_destroyBuildingData[guildCityID];
}

void CFightInfoSys::AddPlayerCardDamage(int64_t rid, int cardID, int64_t trueDamage, int damageCoef) {
  Add(rid, cardID, &CardRecord::m_trueDamage, &PlayerRecord::m_totalTrueDamage, trueDamage);
  Add(rid, cardID, &CardRecord::m_damageCoef, &PlayerRecord::m_totalDamageCoef, damageCoef);
  // Marks both the player and the level as changed. This comes before the event, so that a
  // listener finds the sums and marks up to date.
  GetPlayerFightData(rid, true)->m_needSendDamageEvent = m_level.m_needSendUpdateDamageEvent = true;
  EventSys::AddEventNow(EEventType::PlayerDamageUpdate);
}

// Unlike damage dealt, damage taken sets no marks and sends no event.
void CFightInfoSys::AddPlayerCardGetDamage(int64_t rid, int cardID, int64_t trueDamage, int damageCoef) {
  Add(rid, cardID, &CardRecord::m_getTrueDamage, &PlayerRecord::m_totalGetTrueDamage, trueDamage);
  Add(rid, cardID, &CardRecord::m_getDamageCoef, &PlayerRecord::m_totalGetDamageCoef, damageCoef);
}

void CFightInfoSys::AddPlayerCardAttackPlayerDamage(int64_t rid, int cardID, int64_t enemyRid, int enemyCardID,
                                                    int64_t trueDamage) {
  // Stored with the attacker under the victim's key. `GivenInLives` reads it from this side, and
  // `ReceivedInLives` searches all records for the victim's key.
  Record(rid, cardID).m_attackPlayerDamage[CardRecord::PairKey(enemyRid, enemyCardID)] += trueDamage;
}

void CFightInfoSys::AddPlayerCardHealing(int64_t rid, int cardID, int64_t healing) {
  Add(rid, cardID, &CardRecord::m_healing, &PlayerRecord::m_totalHealing, healing);
}

void CFightInfoSys::AddPlayerCardHealForOther1(int64_t rid, int cardID, int64_t targetRid, int targetCardID,
                                               int64_t healing) {
  Record(rid, cardID).m_playerHealValue1[CardRecord::PairKey(targetRid, targetCardID)] += healing;
}

// Has no minimum length, unlike the two methods that follow.
void CFightInfoSys::AddPlayerCardFightTime(int64_t rid, int cardID, int64_t fightTime) {
  Record(rid, cardID).m_fightTime += fightTime;
}

void CFightInfoSys::AddPlayerCardInDamageTime(int64_t rid, int cardID, int64_t fightTime) {
  if (fightTime > kShortestStretch) Record(rid, cardID).m_inDamageTime += fightTime;
}

void CFightInfoSys::AddPlayerCardEffectiveSkillTime(int64_t rid, int cardID, int64_t fightTime) {
  if (fightTime > kShortestStretch) Record(rid, cardID).m_effectiveSkillTime += fightTime;
}

void CFightInfoSys::AddPlayerCardAddRageValue(int64_t rid, int cardID, int value) {
  Record(rid, cardID).m_rageAdd += value;
}

void CFightInfoSys::AddPlayerCardBlockSucCount(int64_t rid, int cardID, int value) {
  Record(rid, cardID).m_blockSucCount += value;
}

void CFightInfoSys::AddPlayerCardCastSkillCount(int64_t rid, int cardID, int beginID) {
  ++Record(rid, cardID).m_castSkillCount[beginID];
}

// ---- Asking

int CFightInfoSys::Thousandths(int64_t coefficient) {
  // Clamped before the cast, because a larger quotient would not fit an int: 3000000000 gives
  // 2147483647.
  return static_cast<int>(std::clamp<int64_t>(coefficient / VIntConst::PrecisionDiv1000, INT32_MIN, INT32_MAX));
}

// Takes the best single card and does not add cards up: best streaks of 3 and 2 give 3, while 1
// and 1 give 0.
int CFightInfoSys::GetPlayerMaxMultiKill(int64_t rid) const {
  int best = 0;
  for (const auto& [cardID, card] : Player(rid).m_cardFightData) best = std::max(best, card.m_maxMultiKill);
  return streakOf(best);
}

int CFightInfoSys::GetPlayerCardMaxMultiKill(int64_t rid, int cardID) const {
  return streakOf(Card(rid, cardID).m_maxMultiKill);
}

int64_t CFightInfoSys::GetPlayerCardFightTime(int64_t rid, int cardID) const {
  const CardActor* card = cardOf(rid, cardID);
  // The handler adds to the recorded time only when a card's fight ends, so a card still in sight
  // has its time in sight added: 40000 recorded and 5000 in sight give 45000.
  return Card(rid, cardID).m_fightTime + (card && card->IsInSight() ? Fight::MillisecondsInSight(*card) : 0);
}

int CFightInfoSys::GetPlayerCardCastSkillCountByBegin(int64_t rid, int cardID, int beginID) const {
  return Card(rid, cardID).m_castSkillCount.valueOr(beginID, 0);
}

// Builds new objects on each call, so changing them does not touch the record. An unknown card
// gives an empty list.
List<Ptr<SkillReportData>> CFightInfoSys::GetPlayerCardCastSkillCountData(int64_t rid, int cardID) const {
  List<Ptr<SkillReportData>> result;
  for (const auto& [beginID, count] : Card(rid, cardID).m_castSkillCount) {
    result.add(make<SkillReportData>());
    result.back()->m_beginID = beginID;
    result.back()->m_count = count;
  }
  return result;
}

// Measures each amount against the receiving card's maximum health before summing. Giving 500 to a
// card with 1000 and 500 to one with 2000 makes 0.5 + 0.25 = 0.75. Only cards found in the teams
// now are included. `amounts` selects damage or healing.
float CFightInfoSys::GivenInLives(int64_t rid, int cardID, AmountsByCard amounts) const {
  const auto& given = Card(rid, cardID).*amounts;
  float lives = 0;
  for (const auto& [otherRid, team] : BattleTeamMgr::Instance()->GetAllPlayerInfo()) {
    for (const CardActor* other : team->AllCards()) {
      if (other) lives += inLivesOf(other, given.valueOr(CardRecord::PairKey(otherRid, other->m_cardID), 0));
    }
  }
  return lives;
}

// The mirror of `GivenInLives`: it looks through every recorded card, the receiver's own included,
// for amounts under this card's key. All are measured against this card's maximum health, so 300
// and 200 against 1000 give 0.5. If the card cannot be found, the result is 0.
float CFightInfoSys::ReceivedInLives(int64_t rid, int cardID, AmountsByCard amounts) const {
  const CardActor* card = cardOf(rid, cardID);
  float lives = 0;
  for (const auto& [otherRid, player] : m_level.m_playerFightData) {
    for (const auto& [otherID, other] : player.m_cardFightData)
      lives += inLivesOf(card, (other.*amounts).valueOr(CardRecord::PairKey(rid, cardID), 0));
  }
  return lives;
}

float CFightInfoSys::GetPlayerCardAttackPlayerDamage(int64_t rid, int cardID) const {
  return GivenInLives(rid, cardID, &CardRecord::m_attackPlayerDamage);
}

float CFightInfoSys::GetPlayerCardGetDamageByPlayer(int64_t rid, int cardID) const {
  return ReceivedInLives(rid, cardID, &CardRecord::m_attackPlayerDamage);
}

float CFightInfoSys::GetCardHealingValueForPlayer1(int64_t rid, int cardID) const {
  return GivenInLives(rid, cardID, &CardRecord::m_playerHealValue1);
}

float CFightInfoSys::GetCardHealingValueFromPlayer1(int64_t rid, int cardID) const {
  return ReceivedInLives(rid, cardID, &CardRecord::m_playerHealValue1);
}

// Measures all healing against the healer's own maximum health, not that of the cards healed as
// `GetCardHealingValueForPlayer1` does.
float CFightInfoSys::GetPlayerCardHealing(int64_t rid, int cardID) const {
  // A card without a record is an ordinary case and gives 0 without a log entry.
  if (!Player(rid).m_cardFightData.contains(cardID)) return 0;
  const CardActor* card = cardOf(rid, cardID);
  // Only logs; `inLivesOf` accepts the null card and returns 0.
  if (!card) Log::error(concat("CFightInfoSys::GetPlayerCardHealing() 找不到玩家武将 rid:", rid, " cardID:", cardID));
  return inLivesOf(card, Card(rid, cardID).m_healing);
}

}  // namespace brelm

/*
 * Keeps one player's fight, assist and special cards and carries out the change of the main card.
 * A switch has two steps: `SetWillSwitchCard` notes the card, the options and the pose of the
 * present main card, and later `OnSwitchCard` or `OnMulitActorFightSwitchCard` reorders the
 * line-up, starts the cooldown and ends in `EndSwitch`. The normal reordering reads `MainCard` as
 * the leaving card, so that is replaced last.
 */
#include "battle/teams/BattleTeam.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/creation/CardCreateHelper.h"
#include "actors/kinds/NPCActor.h"
#include "battle/Fight.h"
#include "core/settings/ConstantsData.h"

namespace brelm {

namespace {

constexpr int kSwitchCooldownConstant = 2008019;
/// The tactic gauge belongs to the player, so it passes from card to card: its size, its filling and its rate.
constexpr int kTacticAttributes[] = {58, 60, 62};

int indexOfCard(const BattleTeam::Cards& cards, int cardID) {
  for (int i = 0; i < cards.count(); ++i) {
    if (cards[i] && cards[i]->m_cardID == cardID) return i;
  }
  return -1;
}

CardActor* findCard(const BattleTeam::Cards& cards, int cardID) {
  const int index = indexOfCard(cards, cardID);
  return index < 0 ? nullptr : static_cast<CardActor*>(cards[index]);
}

}  // namespace

// ---- The lists

const BattleTeam::Cards& BattleTeam::AllCards() {
  // Kept until the assist or special cards are set anew; in between `AddFightCard` and
  // `DropFightCards` edit it in place.
  if (!m_allCards) {
    m_allCards = m_fightCards;
    m_allCards->addRange(m_assistCards);
    m_allCards->addRange(m_specialCards);
  }
  return *m_allCards;
}

List<int> BattleTeam::FightCardsID() const {
  List<int> ids;
  for (const CardActor* card : m_fightCards) {
    if (card) ids.add(card->m_cardID);
  }
  return ids;
}

// Serial ids are only added, so a card that has left the lists still leads `GetTeamDataByCard` to
// its team.
void BattleTeam::Remember(const Cards& cards) {
  for (const CardActor* card : cards) {
    if (card) m_cardSerialSet.add(card->m_SerialID);
  }
}

void BattleTeam::SetFightCards(Cards cards) {
  m_fightCards = std::move(cards);
  MainCard = m_fightCards.empty() ? nullptr : static_cast<CardActor*>(m_fightCards[0]);
  Remember(m_fightCards);
}

void BattleTeam::SetAssistCards(Cards cards) {
  m_assistCards = std::move(cards);
  Remember(m_assistCards);
  m_allCards.reset();
}

void BattleTeam::SetSpecialCards(Cards cards) {
  m_specialCards = std::move(cards);
  Remember(m_specialCards);
  m_allCards.reset();
}

void BattleTeam::AddFightCard(CardActor* card) {
  if (!card) return;
  AllCards();
  m_cardSerialSet.add(card->m_SerialID);
  for (Cards* cards : {&m_fightCards, &*m_allCards}) {
    if (!cards->contains(card)) cards->add(card);
  }
}

void BattleTeam::ReSetFightCards(const List<CardActor*>& cards) {
  for (CardActor* card : cards) AddFightCard(card);
}

void BattleTeam::DropFightCards(const List<CardActor*>& gone) {
  // Must run before the line-up is emptied: cards that are not in `gone` then stay in the joint
  // list, and `GetCard` still finds them.
  AllCards();
  for (CardActor* card : gone) m_allCards->remove(card);
  m_fightCards.clear();
}

CardActor* BattleTeam::GetCard(int cardID) { return findCard(AllCards(), cardID); }

CardActor* BattleTeam::GetSpecialCard(int cardID) const { return findCard(m_specialCards, cardID); }

int BattleTeam::GetCardIdx(int cardID) const { return indexOfCard(m_fightCards, cardID); }

// ---- Switching

void BattleTeam::SetWillSwitchCard(int cardID, const SwitchOptions& options) {
  m_willSwitchCardID = cardID;
  m_switch = options;
  const CardActor* main = MainCard;
  if (!main) return;
  // The pose is noted now, because the main card is parked before the new one takes its place.
  const bool atBirth = options.returnToBornPos;
  m_switchCardLogicPos = atBirth ? main->m_bornPosition : main->GetLogicPosition();
  m_switchCardLogicAngleY = atBirth ? main->m_bornRotation.y : main->GetLogicEulerAngel().y;
  m_switchCardViewPos = atBirth ? m_switchCardLogicPos.vec3() : main->GetViewPosition();
  m_switchCardViewAngleY = atBirth ? m_switchCardLogicAngleY.scalar() : main->GetViewEulerAngelY();
}

CardActor* BattleTeam::GetWillSwitchCard() {
  return m_switch.isSpecial ? GetSpecialCard(m_willSwitchCardID) : GetCard(m_willSwitchCardID);
}

void BattleTeam::StartCooldown(const CardActor& leaving) {
  // A card that replaces itself gets no cooldown, unless it is revived.
  if (leaving.m_cardID != m_willSwitchCardID || m_switch.isRevive)
    SetSwitchCD(leaving.m_cardID, Fight::Time() + ConstantsData::GetThousandthsVInt(kSwitchCooldownConstant));
}

void BattleTeam::OnSwitchCard() {
  CardActor *leaving = MainCard, *incoming = GetWillSwitchCard();
  if (!leaving || !incoming) return OnNormalSwitch(nullptr);
  // Parking comes before placing: when a card replaces itself, the later placement wins and it
  // does not stay at the inactive spot.
  leaving->SetLogicPosition(VInt3(CardCreateHelper::GetInactiveCardPos()), true);
  StartCooldown(*leaving);

  incoming->SetPosition(m_switchCardViewPos);
  incoming->SetViewLocalEulerAngel({0, m_switchCardViewAngleY, 0});
  incoming->SetLogicPosition(m_switchCardLogicPos, false);
  incoming->moveComponent->RotationComponent->SetLockStepForward(m_switchCardLogicAngleY);

  m_switch.isSpecial ? OnSpeicalSwitch(*incoming) : OnNormalSwitch(incoming);
  if (const auto &from = leaving->GetCreatureData(), &to = incoming->GetCreatureData(); from && to) {
    for (const int attribute : kTacticAttributes) {
      const auto type = static_cast<CreatureAttributeType>(attribute);
      to->SetValueOnly(type, CreatureAttributeValueType::Total, from->GetTotal(type));
    }
  }
  EndSwitch(incoming);
}

void BattleTeam::OnMulitActorFightSwitchCard() {
  CardActor* incoming = GetWillSwitchCard();
  if (MainCard) StartCooldown(*MainCard);
  OnNormalSwitch(incoming);
  EventSys::AddEvent(EEventType::MultiActorSwitchCard);
  EndSwitch(incoming);
}

void BattleTeam::EndSwitch(CardActor* incoming) {
  MainCard = incoming;
  m_willSwitchCardID = 0;
  m_switch.isSpecial = false;
}

void BattleTeam::OnSpeicalSwitch(CardActor& incoming) {
  // Copied first, because `SetFightCards` overwrites the line-up. `SetSpecialCards` then drops the
  // joint list, so the next query rebuilds it from the exchanged lists.
  Cards former = m_fightCards;
  SetFightCards(m_specialCards);
  SetSpecialCards(std::move(former));
  if (const int index = GetCardIdx(incoming.m_cardID); index > 0) std::swap(m_fightCards[0], m_fightCards[index]);
}

void BattleTeam::OnNormalSwitch(CardActor* incoming) {
  if (!incoming) return Log::error("OnNormalSwitch error: willCard is null");
  const bool isPractice = isOnMap(MapKind::FREE_PRACTICE);
  // In free practice the new card may come from outside the line-up; it is added so that the
  // search below finds it.
  if (isPractice && incoming->m_cardID == m_willSwitchCardID) AddFightCard(incoming);
  const int index = m_fightCards.indexOf(incoming);
  if (index < 0)
    return Log::error(concat("BattleTeam::OnSwitchCard() FightActors中找不到切换武将 cardID:", incoming->m_cardID));

  CardActor* leaving = MainCard;
  if (Fight::HasHealth(leaving) || isPractice) {
    m_fightCards[0] = incoming;
    // [A, B, C] with a switch to C becomes [C, B, A]. After a reset the old main card A is no part
    // of the new line-up: [C, D] with a switch to C must stay so, while writing A back to index 0
    // would push C out.
    if (!std::exchange(m_switch.isAfterReset, false)) m_fightCards[index] = leaving;
  } else if (index > 0) {
    // With A dead, [A, B, C, N] and a switch to C gives [A, B, N], then [C, B, N]. If N is the
    // crossbow, A goes in at 2: [C, B, A, N].
    m_fightCards.removeAt(index);
    m_fightCards[0] = incoming;
    // The crossbow stays last, even behind the dead.
    const CardActor* last = m_fightCards.back();
    // With a count of one the last card is the incoming one, which must stay in front.
    const bool endsWithCrossbow = m_fightCards.count() > 1 && last && last->IsNuPao();
    m_fightCards.insertAt(m_fightCards.count() - endsWithCrossbow, leaving);
  }
}

void BattleTeam::SetCardToBornPos() {
  CardActor* main = MainCard;
  if (!main || !main->viewComponent) return;
  main->SetViewLocalEulerAngel({0, main->m_bornRotation.y.scalar(), 0});
  main->moveComponent->RotationComponent->SetLockStepForward(main->m_bornRotation.y);
  main->SetLogicPosition(main->m_bornPosition, true);
}

}  // namespace brelm

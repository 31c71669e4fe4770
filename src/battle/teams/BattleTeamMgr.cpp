/*
 * Holds a team for each player's role id, fills it from the creation events and answers which
 * cards are whose. The event for fight cards makes the team; those for assist cards, special cards
 * and pets only fill one that exists. Queries over all players share scratch lists and one card
 * order, so their results are short-lived. The rest changes what stands in the scene: line-ups are
 * exchanged, further cards join the main card, and pets come and go. Whoever leaves that way is
 * taken out of sight, while a player who quits has his cards destroyed.
 */
#include "battle/teams/BattleTeamMgr.h"
#include "actors/creation/CardCreateHelper.h"
#include "actors/kinds/NPCActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/animation/AnimFrameEvent.h"
#include "ai/ActorBehaviorTools.h"
#include "battle/Fight.h"
#include "battle/teams/BattleContextMgr.h"
#include "core/time/TimerSys.h"

namespace brelm {

namespace {

constexpr int kLineUpSpacing = 2;

BattleTeam::Cards cardsIn(EventArg actors) {
  BattleTeam::Cards cards;
  for (const auto& actor : argList<Ptr<Object>>(actors).value_or(List<Ptr<Object>>()))
    cards.add(argAs<CardActor>(actor));
  return cards;
}

// Gives a separate list of raw pointers, so callers may change the team's own lists while they
// walk it.
List<CardActor*> present(const BattleTeam::Cards& cards) {
  List<CardActor*> found;
  for (CardActor* card : cards) {
    if (card) found.add(card);
  }
  return found;
}

/// All clients of a battle order by the low 32 bits of the difference. Role ids make that wrap, so it is no strict
/// order and no library sort may be given it.
void insertByUniqueID(List<CardActor*>& cards, CardActor* card) {
  // Searches from the back, so equal ids keep their order of arrival. Id 5 lands behind
  // 4294967299: the difference 4294967294 is -2 as a signed 32-bit number, so the loop stops at
  // once. As the order can run in a circle, the result also depends on which card arrives first.
  int at = cards.count();
  while (at > 0 && static_cast<int32_t>(uint64_t(cards[at - 1]->m_uniqueID) - uint64_t(card->m_uniqueID)) > 0) --at;
  cards.insertAt(at, card);
}

// Moves the pet far away, hides it and stops its AI. The actor lives on, and `SetCardPetInScenes`
// undoes these steps.
void parkPet(NPCActor& pet) {
  pet.SetLogicPosition(VInt3(Vector3(10000, 0, 10000)), true);
  pet.SetAcotrForceHide(true);
  pet.NotifyOutSight();
  pet.HandleAIEvent(false);
  EventSys::AddEvent(EEventType::ActorOutSight, &pet);
  Fight::ShowHeadBar(&pet, true);
}

}  // namespace

void BattleTeamMgr::Init() {
  // Two of the events lead to `OnLoadingFinished`; a second run passes over the cards that are
  // already in sight.
  const std::pair<EEventType, void (BattleTeamMgr::*)(EventArg, EventArg)> handlers[] = {
      {EEventType::OnCreateTeamFightActors, &BattleTeamMgr::OnCreateTeamFightActors},
      {EEventType::OnCreateTeamAssistAcotrs, &BattleTeamMgr::OnCreateTeamAssistActors},
      {EEventType::OnCreateTeamSpecialAcotrs, &BattleTeamMgr::OnCreateTeamSpecialActors},
      {EEventType::OnCreateTeamPetAcotrs, &BattleTeamMgr::OnCreateTeamPetActors},
      {EEventType::SwitchCardLeaveBattleFinish, &BattleTeamMgr::OnSwitchCardLeaveBattleFinish},
      {EEventType::OnPlayerQuit, &BattleTeamMgr::OnPlayerQuit},
      {EEventType::EnterDungeonWaitBattle, &BattleTeamMgr::OnLoadingFinished},
      {EEventType::SceneTrigger_InitSceneOver, &BattleTeamMgr::OnLoadingFinished},
  };
  for (const auto& [event, handler] : handlers) EventSys::AddHandler(event, bind(this, handler));
}

void BattleTeamMgr::Release() {
  Clear();
  EventSys::RemoveHander(this);
}

void BattleTeamMgr::Clear() {
  m_playerTeamMap.clear();
  m_moreCardActorDics.clear();
  // Both scratch lists hold raw pointers, which must not outlive the battle.
  ms_tmpActorList.clear();
  ms_tmpCardList.clear();
  m_teamLeader = 0;
  m_waitingCardAttribRequest = false;
  ++m_lineUp;
}

// ---- Events

void BattleTeamMgr::OnCreateTeamFightActors(EventArg rid, EventArg actors) {
  const auto player = argNumber(rid);
  if (!player) return;
  GetTeamData(*player, true)->SetFightCards(cardsIn(actors));
  EventSys::AddEventNow(EEventType::OnBattlePlayerEnterOrLeave, box(*player), box(true));
}

void BattleTeamMgr::OnCreateTeamAssistActors(EventArg rid, EventArg actors) {
  if (BattleTeam* team = TeamOf(argNumber(rid).value_or(-1))) team->SetAssistCards(cardsIn(actors));
}

void BattleTeamMgr::OnCreateTeamSpecialActors(EventArg rid, EventArg actors) {
  if (BattleTeam* team = TeamOf(argNumber(rid).value_or(-1))) team->SetSpecialCards(cardsIn(actors));
}

void BattleTeamMgr::OnCreateTeamPetActors(EventArg rid, EventArg pets) {
  BattleTeam* team = TeamOf(argNumber(rid).value_or(-1));
  if (!team) return;
  // Cleared before the argument is checked, so an event without a collection leaves the player
  // with no pets.
  team->Pets.clear();
  if (!argAs<ValueCollection>(pets)) return;
  for (const auto& [cardID, pet] : Convert<OrderedMap<int, Ptr<Object>>>::from(pets))
    team->Pets[cardID] = argAs<NPCActor>(pet);
}

void BattleTeamMgr::OnSwitchCardLeaveBattleFinish(EventArg serialID, EventArg) {
  if (const auto leaving = argNumber(serialID)) SwitchCardEnterBattle(*leaving);
}

void BattleTeamMgr::OnPlayerQuit(EventArg rid, EventArg) {
  // Held by a `Ptr`, because the removal below may drop the last other reference and `Rid` is
  // still read after it.
  const Ptr<BattleTeam> team = GetTeamData(argNumber(rid).value_or(-1));
  if (!team) return;
  for (const CardActor* card : present(team->AllCards())) Fight::Creator().Destroy(card->m_SerialID);
  m_playerTeamMap.remove(team->Rid);
  EventSys::AddEventNow(EEventType::OnBattlePlayerEnterOrLeave, box(team->Rid), box(false));
}

void BattleTeamMgr::OnLoadingFinished(EventArg, EventArg) {
  if (Fight::Map().m_isInSaftyArea) return;
  if (!Fight::Map().m_isPeakednessPVP) {
    if (Fight::Map().m_isMultiActorGame) MultiActorFightInScenes(Fight::LocalRid(), false);
    return;
  }
  // Here every player's line-up enters, not only the local one. The loop walks over a copy, so
  // that a change of teams on the way cannot disturb it.
  for (const auto& [rid, team] : OrderedMap(m_playerTeamMap)) MultiActorFightInScenes(rid, false);
}

// ---- One player

BattleTeam* BattleTeamMgr::TeamOf(int64_t rid) const {
  const Ptr<BattleTeam>* team = m_playerTeamMap.get(rid);
  return team ? team->raw() : nullptr;
}

// An id below `firstOther` stands for the local player: with 1, both 0 and -1 do. An id from there
// on that has no team gives null, not the local team.
BattleTeam* BattleTeamMgr::TeamOrLocal(int64_t rid, int64_t firstOther) const {
  return TeamOf(rid < firstOther ? Fight::LocalRid() : rid);
}

Ptr<BattleTeam> BattleTeamMgr::GetTeamData(int64_t rid, bool create) {
  if (create && !m_playerTeamMap.contains(rid)) m_playerTeamMap[rid] = make<BattleTeam>(rid);
  return TeamOf(rid);
}

Ptr<BattleTeam> BattleTeamMgr::GetTeamDataByCard(int64_t serialID) const {
  for (const auto& [rid, team] : m_playerTeamMap) {
    if (team->CheckHasCard(serialID)) return team;
  }
  return nullptr;
}

int64_t BattleTeamMgr::GetPlayerRIDByCard(int64_t serialID) const {
  const auto team = GetTeamDataByCard(serialID);
  return team ? team->Rid : -1;
}

bool BattleTeamMgr::CheckIsMainCard(int64_t serialID) const {
  const auto team = GetTeamDataByCard(serialID);
  return team && team->MainCard && team->MainCard->m_SerialID == serialID;
}

CardActor* BattleTeamMgr::GetMainCard(int64_t rid) const {
  const BattleTeam* team = TeamOrLocal(rid);
  return team ? static_cast<CardActor*>(team->MainCard) : nullptr;
}

CardActor* BattleTeamMgr::GetCardByIdx(int index, int64_t rid) const {
  const BattleTeam* team = TeamOrLocal(rid);
  if (!team || index < 0 || index >= team->FightCards().count()) return nullptr;
  return team->FightCards()[index];
}

CardActor* BattleTeamMgr::GetCardByCardID(int cardID, int64_t rid) const {
  BattleTeam* team = TeamOrLocal(rid);
  return team ? team->GetCard(cardID) : nullptr;
}

int BattleTeamMgr::GetCardIdx(int64_t rid, int cardID) const {
  const BattleTeam* team = TeamOf(rid);
  return team ? team->GetCardIdx(cardID) : -1;
}

CardActor* BattleTeamMgr::GetWillSwitchCard(int64_t rid) const {
  BattleTeam* team = TeamOrLocal(rid, 1);
  return team ? team->GetWillSwitchCard() : nullptr;
}

List<CardActor*> BattleTeamMgr::GetAllCards(int64_t rid) const {
  BattleTeam* team = TeamOrLocal(rid, 1);
  return team ? present(team->AllCards()) : List<CardActor*>();
}

List<CardActor*> BattleTeamMgr::GetFightCards(int64_t rid) const {
  const BattleTeam* team = TeamOrLocal(rid);
  return team ? present(team->FightCards()) : List<CardActor*>();
}

List<CardActor*> BattleTeamMgr::GetAssistCards(int64_t rid) const {
  const BattleTeam* team = TeamOrLocal(rid);
  return team ? present(team->AssistCards()) : List<CardActor*>();
}

List<int> BattleTeamMgr::GetFightCardIDList(int64_t rid) const {
  const BattleTeam* team = TeamOrLocal(rid);
  return team ? team->FightCardsID() : List<int>();
}

List<CardActor*> BattleTeamMgr::GetMultiActors() const {
  return Fight::Map().m_isMultiActorGame ? GetFightCards() : List<CardActor*>();
}

NPCActor* BattleTeamMgr::GetCardPet(int cardID, int64_t rid) const {
  const BattleTeam* team = TeamOrLocal(rid);
  const auto* pet = team ? team->Pets.get(cardID) : nullptr;
  return pet ? static_cast<NPCActor*>(*pet) : nullptr;
}

bool BattleTeamMgr::CheckIsPlayerCardDeadAll(int64_t rid) const {
  const BattleTeam* team = TeamOf(rid);
  // Only the line-up counts, so living assist or special cards make no difference. A player
  // without a team or with an empty line-up counts as all dead.
  return !team || std::ranges::none_of(team->FightCards(), [](const CardActor* card) { return Fight::IsAlive(card); });
}

// ---- All players

template <class Select>
const List<CardActor*>& BattleTeamMgr::CollectCards(Select select) {
  // The list is shared: the next query of this kind overwrites it, so a caller who needs two
  // results has to copy the first. `take` leaves out entries whose actor has gone.
  ms_tmpCardList.clear();
  const auto take = [this](CardActor* card) {
    if (card) insertByUniqueID(ms_tmpCardList, card);
  };
  for (const auto& [rid, team] : m_playerTeamMap) select(*team, take);
  return ms_tmpCardList;
}

const List<BaseSceneActor*>& BattleTeamMgr::GetAllPlayerMainActors() {
  // The other shared list stays as it is: its reader may be asking.
  List<CardActor*> kept = std::exchange(ms_tmpCardList, {});
  const List<CardActor*>& cards = GetAllPlayerMainCards();
  // Has to be copied before the old list is put back, since `cards` refers to `ms_tmpCardList`
  // itself.
  ms_tmpActorList.assign(cards.begin(), cards.end());
  ms_tmpCardList = std::move(kept);
  return ms_tmpActorList;
}

const List<CardActor*>& BattleTeamMgr::GetAllPlayerMainCards() {
  return CollectCards([](const BattleTeam& team, auto take) { take(team.MainCard); });
}

const List<CardActor*>& BattleTeamMgr::GetAllPlayerFightCards() {
  return CollectCards([](const BattleTeam& team, auto take) {
    for (CardActor* card : team.FightCards()) take(card);
  });
}

const List<CardActor*>& BattleTeamMgr::GetCampPlayerMainCards(CampType camp) {
  if (isOnMap(MapKind::CARDCOMPETE)) return GetAllPlayerMainCards();
  return CollectCards([camp](const BattleTeam& team, auto take) {
    if (team.MainCard && team.MainCard->attrCompCamp() == camp) take(team.MainCard);
  });
}

// The player's own main card is included. Without one there is no camp to compare, and the answer
// is the emptied shared list.
const List<CardActor*>& BattleTeamMgr::GetTeammateMainCards(int64_t rid) {
  if (const CardActor* main = GetMainCard(rid)) return GetCampPlayerMainCards(main->attrCompCamp());
  ms_tmpCardList.clear();
  return ms_tmpCardList;
}

const List<CardActor*>& BattleTeamMgr::GetCampPlayerFightCards(CampType camp) {
  return CollectCards([camp](const BattleTeam& team, auto take) {
    for (CardActor* card : team.FightCards()) {
      // Ends the walk over this team only; the other teams are still asked. An entry whose actor
      // has gone passes this test and is dropped by `take`.
      if (card && card->attrCompCamp() != camp) return;
      take(card);
    }
  });
}

// Picks the lowest role id that is not offline: of 30, 10 and 20 with 10 offline it is 20. With
// nobody left it gives 0.
int64_t BattleTeamMgr::ElectLeader() const {
  std::optional<int64_t> leader;
  for (const auto& [rid, team] : m_playerTeamMap) {
    if (!BattleContextMgr::Instance()->CheckIsOffLine(rid) && (!leader || rid < *leader)) leader = rid;
  }
  return leader.value_or(0);
}

int64_t BattleTeamMgr::TeamLeader() {
  // 0 means that nobody is chosen, so while everyone is offline each call tries again. A leader
  // once chosen is kept here, even when a player with a lower id comes back.
  if (m_teamLeader == 0) m_teamLeader = ElectLeader();
  return m_teamLeader;
}

void BattleTeamMgr::OnPlayerOffline(int64_t rid) {
  // `ElectLeader` asks `BattleContextMgr` who is offline, so the player must be recorded there
  // before this call, or he could be elected again.
  if (rid == m_teamLeader) m_teamLeader = ElectLeader();
}

// ---- Changing a team

void BattleTeamMgr::AddCardMonterActor(int64_t rid, BaseSceneActor* actor) {
  auto* card = dynamic_cast<CardActor*>(actor);
  if (!card) return;
  // A card id that the team already has, be it among the assist or special cards, is not added
  // again.
  if (const auto team = GetTeamData(rid, true); !team->GetCard(card->m_cardID)) team->AddFightCard(card);
}

void BattleTeamMgr::ChangeCardSkill(int64_t rid, int beginID) {
  const BattleTeam* team = TeamOf(rid);
  if (team && team->MainCard && team->MainCard->GetMonsterData())
    team->MainCard->GetMonsterData()->ChangeSkillNew(team->MainCard->m_cardID, beginID);
}

void BattleTeamMgr::SetMainCardToBornPos(int64_t rid) {
  if (BattleTeam* team = TeamOf(rid)) team->SetCardToBornPos();
}

void BattleTeamMgr::AddMoreCardActorTeam(int64_t, int index, const List<SceneActor*>& actors) {
  m_moreCardActorDics[index].assign(actors.begin(), actors.end());
}

void BattleTeamMgr::SwitchMoreCardActorTeam(int64_t rid, int index, bool isMultiActor) {
  List<CardActor*> prepared;
  for (SceneActor* actor : m_moreCardActorDics.valueOr(index, {})) {
    if (auto* card = dynamic_cast<CardActor*>(actor)) prepared.add(card);
  }
  if (prepared.empty()) return;

  const Ptr<BattleTeam> team = GetTeamData(rid, true);
  List<CardActor*> gone = present(team->FightCards());
  // Only cards that stand in the scene are sent away and leave the joint list; the others stay
  // known to `GetCard`.
  gone.removeIf([](const CardActor* card) { return !card->IsInSight(); });
  for (CardActor* card : gone) {
    card->NotifyOutSight();
    card->ActorEnter(false);
    if (!card->m_isHero()) card->SetLogicPosition(VInt3(CardCreateHelper::GetInactiveCardPos()), true);
  }
  team->DropFightCards(gone);
  // The dead leave without their parting skill.
  if (team->MainCard) team->MainCard->StateType = ActorStateType::Dead;

  // Noted before the filter below, which may remove this very card when the team knows it already.
  const int firstID = prepared[0]->m_cardID;
  prepared.removeIf([&](const CardActor* card) { return team->GetCard(card->m_cardID); });
  team->ReSetFightCards(prepared);
  // The new cards must be in the line-up by now, as the switch looks for its card there.
  // `isAfterReset` keeps the old main card from being written into the new line-up.
  SwitchCardLeaveBattle(rid, firstID, {.isAfterReset = true});
  if (isMultiActor) MultiActorFightInScenes(rid, true);
}

void BattleTeamMgr::MultiActorFightInScenes(int64_t rid, bool resetForceHide) {
  const bool isPeak = Fight::Map().m_isPeakednessPVP;
  const Ptr<BattleTeam> team = GetTeamData(rid);
  if (!team || !(isPeak || Fight::Map().m_isMultiActorGame)) return;
  const CardActor* main = team->MainCard;
  List<CardActor*> others = present(team->FightCards());
  others.removeIf([main](const CardActor* card) { return card == main || (!Fight::IsLockStep() && card->m_isHero()); });
  int highestID = 0;
  // The dead and those already in sight count too, so the result does not depend on who enters
  // now. Of 101, 150 and 205, only 205 later passes false to `ChangeFollowCardState`.
  for (const CardActor* card : others) highestID = std::max(highestID, card->m_cardID);

  for (CardActor* card : others) {
    if (card->IsInSight() || !Fight::HasHealth(card)) continue;
    Fight::SetInvincible(card, false);
    if (resetForceHide) card->SetAcotrForceHide(false);
    card->NotifyInSight();
    card->ActorEnter(true);
    card->HandleAIEvent(true);
    if (const auto model = card->gameObject()) AnimFrameEvent::AddAnimFrameEventeComponent(model, card);
    if (!isPeak) {
      ActorBehaviorTools::ChangeFollowCardState(card, card->m_cardID < highestID);
    } else if (main) {
      // The side follows the place in the line-up, not the loop, so a skipped card does not shift
      // the rest: index 1 stands at -2, index 2 at +2. `VInt3::right` is a fixed axis, whichever
      // way the main card faces.
      const VInt aside = team->FightCards().indexOf(card) % 2 == 0 ? kLineUpSpacing : -kLineUpSpacing;
      card->SetLogicPosition(main->GetLogicPosition() + VInt3::right * aside, true);
    }
    EventSys::AddEvent(EEventType::ActorInSight, card);
    Fight::ShowHeadBar(card, true);
  }
}

void BattleTeamMgr::SetCardPetInScenes(int64_t rid, int cardID, const VInt3& position, const VInt3& direction,
                                       const List<int>&, const List<std::string>& strParams) {
  NPCActor* pet = GetCardPet(cardID, rid);
  if (!pet || !Fight::HasHealth(GetMainCard(rid))) return;
  Fight::SetInvincible(pet, false);
  // Placed before it is shown, so that it comes into sight at its new spot.
  Fight::Place(*pet, position, direction);
  if (pet->m_isInView() && pet->viewComponent) pet->viewComponent->SyncTransformPositionAndRotation();
  pet->SetAcotrForceHide(false);
  pet->NotifyInSight();
  pet->HandleAIEvent(true);
  if (!strParams.empty()) pet->CastSkill(strParams[0]);
  EventSys::AddEvent(EEventType::ActorInSight, pet);
  Fight::ShowHeadBar(pet, true);
}

void BattleTeamMgr::SetCardPetOutScenes(int64_t rid, int cardID, const List<int>& intParams,
                                        const List<std::string>& strParams) {
  NPCActor* pet = GetCardPet(cardID, rid);
  if (!pet || !pet->IsInSight()) return;
  // Without a second entry in both lists the pet is parked at once. Otherwise `strParams[1]` names
  // a parting skill and `intParams[1]` gives the delay in thousandths: 1500 becomes 1.5 for the
  // timer, and the pet stays in the scene until then.
  if (intParams.count() < 2 || strParams.count() < 2) return parkPet(*pet);
  pet->CastSkill(strParams[1]);
  TimerSys::Instance()->AddTimerEventByLeftTime(weakly(pet, [pet](int) { parkPet(*pet); }), intParams[1] * 0.001f);
}

}  // namespace brelm

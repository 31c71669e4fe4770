#include "battle/teams/SpecialBattleContext.h"
#include "actors/creation/CardCreateHelper.h"
#include "actors/data/CCard.h"
#include "battle/Fight.h"
#include "map/SceneDataCenter.h"
#include "schema/tables/maps.h"
#include "schema/wire/shared_cards.h"

namespace brelm {

namespace {

constexpr int kWarmWineMap = 1010202;

Ptr<cardItem> lendCard(List<Ptr<cardItem>>& cards, List<int>& cardIDs, int id, int level) {
  const CardTeamType team = Fight::Map().m_currentTeamType;
  const auto card = make<cardItem>();
  card->id = id;
  card->level = level;
  card->m_cardData = CardCreateHelper::GetCard(team, id);
  card->m_teamType = static_cast<int>(team);
  cards.add(card);
  cardIDs.add(id);
  SpecialBattleContext::Shared().CardID = id;
  return card;
}

}  // namespace

void SpecialBattleContext::SetSpecificCardInBattle(List<Ptr<cardItem>>& cards, List<int>& cardIDs) {
  const auto scenario = Fight::Actors().sceneDataCenter->GetCurrentMapResScenario();
  if (!scenario) return;
  if (Fight::Map().m_currentMapTableId == kWarmWineMap)
    return SetSpecificCardInBattle_WenJiuZhanMorrek(cards, cardIDs, scenario->monsterlevel);
  List<int> heroes;
  for (const auto& exchange : scenario->exchange) heroes.add(exchange->Hero);
  AddSpecificCardInBattle(cards, cardIDs, heroes, scenario->monsterlevel);
}

void SpecialBattleContext::SetSpecificCardInBattle_WenJiuZhanMorrek(List<Ptr<cardItem>>& cards, List<int>& cardIDs,
                                                                    int level) {
  lendCard(cards, cardIDs, static_cast<int>(ConstantsData::GetValue(EnumConstants::WarmWine_GuestCard)), level);
}

void SpecialBattleContext::AddSpecificCardInBattle(List<Ptr<cardItem>>& cards, List<int>& cardIDs,
                                                   const List<int>& targetIDs, int level) {
  for (const int id : targetIDs) {
    const Ptr<cardItem> card = lendCard(cards, cardIDs, id, level);
    if (card->m_cardData) card->c1 = card->m_cardData->m_c1;
  }
}

}  // namespace brelm

#pragma once
#include "Ground.h"

namespace brelm {

struct cardItem;

/// The cards that a scenario lends to the player.
struct SpecialBattleContext {
  static SpecialBattleContext& Shared() { return processState<SpecialBattleContext>(); }

  /// Appends them to the player's cards, and their ids to the other list.
  static void SetSpecificCardInBattle(List<Ptr<cardItem>>& cards, List<int>& cardIDs);
  static void SetSpecificCardInBattle_WenJiuZhanMorrek(List<Ptr<cardItem>>& cards, List<int>& cardIDs, int level);
  static void AddSpecificCardInBattle(List<Ptr<cardItem>>& cards, List<int>& cardIDs, const List<int>& targetIDs,
                                      int level);

  /// These two are set by the scripts.
  bool IsValid = false;
  int BattleId = 0;
  /// The card that was added last.
  int CardID = 0;
};

}  // namespace brelm

#pragma once
#include "engine/math/Vector3.h"
#include "records/Record.h"
#include "schema/enums/PvpCamp.h"

namespace brelm_resource {
struct ResCardState;
}

namespace brelm {

class CCard;
struct cardItem;
enum class CardTeamType;

/// What has to be found out about a card before its actor is made.
class CardCreateHelper {
 public:
  /// The attributes of such a team are asked of the server.
  static bool CheckIsUseServerAttr(CardTeamType type);
  static bool CheckIsMyTeam(CardTeamType type);
  /// From wherever such a team has its cards; none when it has no such card.
  static Ptr<CCard> GetCard(CardTeamType type, int cardID);

  /// The monster id of the card, or that of its robot when asked for and in arenas; -1 for an unknown card.
  static int GetCardPrefabID(const cardItem& card, bool useBot);
  static int GetCardPrefabID(const Ptr<CCard>& card, bool useBot);
  static int GetCardPrefabID(int cardID, bool useBot);
  static int GetCardPrefabID(const ResCardState& resCard, bool useBot);
  /// 0 for an unknown card.
  static int GetCardRoleID(int cardID);
  /// Arenas show the card's name, all other maps the player's.
  static std::string GetCardName(const std::string& playerName, const Ptr<CCard>& cardData);

  /// Where cards wait that are not in the battle.
  static constexpr Vector3 GetInactiveCardPos(bool /*isTeamMate*/ = true) { return {10000, 10000, 1000}; }
  static PvpCamp GetPvpCamp(int64_t rid);
  static bool CheckIsTeamMate(PvpCamp camp);
};

}  // namespace brelm

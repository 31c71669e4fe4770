#pragma once
#include <optional>

#include "math/VInt3.h"

namespace brelm {

class CardActor;
class NPCActor;

/// One player's cards in a battle, and the switch between them that is under way. BattleTeamMgr drives it.
class BattleTeam : public Object {
 public:
  /// An entry is none when its actor has gone.
  using Cards = List<LifePtr<CardActor>>;

  /// What kind of switch begins.
  struct SwitchOptions {
    bool isSpecial = false;
    /// The new card appears where the old one was born, not where it stands.
    bool returnToBornPos = false;
    bool isRevive = false;
    /// The whole line-up has just been replaced.
    bool isAfterReset = false;
  };

  explicit BattleTeam(int64_t rid) : Rid(rid) {}

  const int64_t Rid;
  /// The card in play, as a rule the first of the line-up.
  LifePtr<CardActor> MainCard;
  /// By card id.
  OrderedMap<int, LifePtr<NPCActor>> Pets;

  // ---- The lists

  const Cards& FightCards() const { return m_fightCards; }
  const Cards& AssistCards() const { return m_assistCards; }
  const Cards& SpecialCards() const { return m_specialCards; }
  /// The three together, as they were when it was first asked for.
  const Cards& AllCards();
  List<int> FightCardsID() const;

  /// The first becomes the main card.
  void SetFightCards(Cards cards);
  void SetAssistCards(Cards cards);
  void SetSpecialCards(Cards cards);
  void AddFightCard(CardActor* card);
  void ReSetFightCards(const List<CardActor*>& cards);
  /// Empties the line-up; those of it that are named leave the list of all cards too.
  void DropFightCards(const List<CardActor*>& gone);

  CardActor* GetCard(int cardID);
  CardActor* GetSpecialCard(int cardID) const;
  /// Its place in the line-up, or -1.
  int GetCardIdx(int cardID) const;
  /// Whether the actor has ever belonged to the team.
  bool CheckHasCard(int64_t serialID) const { return m_cardSerialSet.contains(serialID); }

  // ---- Switching

  /// The actor time from which the card may come in again.
  VInt GetSwitchCD(int cardID) const { return m_nextSwitchSec.valueOr(cardID, VInt::zero); }
  void SetSwitchCD(int cardID, VInt time) { m_nextSwitchSec[cardID] = time; }

  /// The card that the player has called in the middle of a blow, and that comes after it; else 0.
  int CalledCardID = 0;

  void SetWillSwitchCard(int cardID, const SwitchOptions& options);
  CardActor* GetWillSwitchCard();
  bool IsRevive() const { return m_switch.isRevive; }
  /// Parks the main card and puts the new one in its place.
  void OnSwitchCard();
  /// Both cards stay where they are.
  void OnMulitActorFightSwitchCard();
  void SetCardToBornPos();

 private:
  void Remember(const Cards& cards);
  void StartCooldown(const CardActor& leaving);
  void OnSpeicalSwitch(CardActor& incoming);
  void OnNormalSwitch(CardActor* incoming);
  void EndSwitch(CardActor* incoming);

  Cards m_fightCards, m_assistCards, m_specialCards;
  std::optional<Cards> m_allCards;
  OrderedSet<int64_t> m_cardSerialSet;
  OrderedMap<int, VInt> m_nextSwitchSec;

  /// 0 between switches.
  int m_willSwitchCardID = 0;
  SwitchOptions m_switch;
  Vector3 m_switchCardViewPos;
  float m_switchCardViewAngleY = 0;
  VInt3 m_switchCardLogicPos;
  VInt m_switchCardLogicAngleY;
};

}  // namespace brelm

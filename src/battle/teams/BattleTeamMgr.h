#pragma once
#include "battle/teams/BattleTeam.h"
#include "core/events/EventArg.h"
#include "core/systems/TCoreSystem.h"
#include "schema/enums/CardTeamType.h"

namespace brelm {

class BaseSceneActor;
class SceneActor;
enum class CampType;

/// The teams of all players of the battle: who has which cards, which one is in play, and how they are switched and
/// revived.
///
/// Teams are built from the events that announce a player's actors. Those carry the role id and a list of actors (for
/// pets a map by card id) as scripts can read it: `toValue(actors).object()`.
///
/// Where a role id has a default, any negative one stands for the local player. A player without a team has no cards.
class BattleTeamMgr : public TCoreSystem<BattleTeamMgr>, public IUpdateable {
 public:
  static constexpr int64_t kLocalPlayer = -1;

  void Init() override;
  void Update() override;
  void Release() override;
  void Clear();

  // ---- One player

  Ptr<BattleTeam> GetTeamData(int64_t rid, bool create = false);
  Ptr<BattleTeam> GetTeamDataByCard(int64_t serialID) const;
  /// -1 when the card is nobody's.
  int64_t GetPlayerRIDByCard(int64_t serialID) const;
  bool CheckIsMainCard(int64_t serialID) const;
  CardActor* GetMainCard(int64_t rid = kLocalPlayer) const;
  CardActor* GetCardByIdx(int index, int64_t rid = kLocalPlayer) const;
  CardActor* GetCardByCardID(int cardID, int64_t rid = kLocalPlayer) const;
  int GetCardIdx(int64_t rid, int cardID) const;
  /// For these two 0 is the local player as well.
  CardActor* GetWillSwitchCard(int64_t rid = kLocalPlayer) const;
  List<CardActor*> GetAllCards(int64_t rid = kLocalPlayer) const;
  /// Without those that have gone.
  List<CardActor*> GetFightCards(int64_t rid = kLocalPlayer) const;
  List<CardActor*> GetAssistCards(int64_t rid = kLocalPlayer) const;
  List<int> GetFightCardIDList(int64_t rid = kLocalPlayer) const;
  /// The local player's fight cards where several are on the field at once, else none.
  List<CardActor*> GetMultiActors() const;
  NPCActor* GetCardPet(int cardID, int64_t rid = kLocalPlayer) const;
  bool CardHasPet(int cardID, int64_t rid = kLocalPlayer) const { return GetCardPet(cardID, rid); }
  bool CheckIsPlayerCardDeadAll(int64_t rid) const;

  // ---- All players, by unique id. The lists are shared: the next of these calls refills them.

  const List<BaseSceneActor*>& GetAllPlayerMainActors();
  const List<CardActor*>& GetAllPlayerMainCards();
  const List<CardActor*>& GetAllPlayerFightCards();
  /// In a boss room every main card.
  const List<CardActor*>& GetCampPlayerMainCards(CampType camp);
  const List<CardActor*>& GetTeammateMainCards(int64_t rid = kLocalPlayer);
  const List<CardActor*>& GetCampPlayerFightCards(CampType camp);
  const OrderedMap<int64_t, Ptr<BattleTeam>>& GetAllPlayerInfo() const { return m_playerTeamMap; }

  /// The smallest role id of those who are online, or 0; he stays it until he goes offline.
  int64_t TeamLeader();
  void OnPlayerOffline(int64_t rid);

  // ---- Changing a team

  /// A card that comes during the battle, unless the player has one of its id.
  void AddCardMonterActor(int64_t rid, BaseSceneActor* actor);
  void ChangeCardSkill(int64_t rid, int beginID);
  void SetMainCardToBornPos(int64_t rid);
  /// Keeps a line-up ready under a number, and puts it in place of the present one.
  void AddMoreCardActorTeam(int64_t rid, int index, const List<SceneActor*>& actors);
  void SwitchMoreCardActorTeam(int64_t rid, int index, bool isMultiActor);
  /// Brings the player's other fight cards onto the field, on maps where several fight at once.
  void MultiActorFightInScenes(int64_t rid, bool resetForceHide);
  /// The pet casts the first text as it comes. Given two numbers and two texts it casts the second text before it goes,
  /// the second number of milliseconds later.
  void SetCardPetInScenes(int64_t rid, int cardID, const VInt3& position, const VInt3& direction,
                          const List<int>& intParams, const List<std::string>& strParams);
  void SetCardPetOutScenes(int64_t rid, int cardID, const List<int>& intParams, const List<std::string>& strParams);

  // ---- Switching. It ends when the leaving card has played its skill, at once if that is dead.

  bool CheckCanSwitchCard(int64_t rid, int cardID, bool ignoreCD, bool notInTeam = false);
  bool CheckCanSwitchSpecialCard(int64_t rid, int cardID) const;
  /// Seconds until the card may come in; 0 or less when it may.
  VInt GetSwitchCardCD(int cardID, int64_t rid = kLocalPlayer) const;
  void ClearSwitchCD(int64_t rid, int cardID);
  /// On lockstep maps it only sends the input, which comes back to all players as `TrySwitchCardByIdx`.
  bool TrySwitchCard(int64_t rid, int cardID, bool ignoreCD = false);
  /// The same by the local player's hand, who need not wait: nobody comes in the middle of a blow that the main card
  /// strikes or suffers, so a card that he calls then comes after it. On lockstep maps he calls in vain.
  bool CallCard(int cardID);
  bool IsCardCalled() const;
  bool TrySwitchCardByIdx(int64_t rid, int index, bool ignoreCD);
  /// The main card has fallen. Whoever was called comes first, be he rested or not.
  bool TrySwitchNextCard(int64_t rid);
  bool TrySwitchToSpecialCard(int64_t rid, int cardID);
  /// Also to a card that the player does not have yet; the server is asked for it first.
  bool TrySwitchCardForce(CardTeamType teamType, int64_t rid, int cardID, bool ignoreCD);
  /// Fetches the cards that the card's combined skill needs, one after the other.
  void CreateCombineRelationCard(int cardID, int64_t rid, CardTeamType teamType);
  /// When the local main card is down, the camera follows the first card that lives.
  void TrySwitchCameraFollowTarget1();
  void SwitchCardLeaveBattle(int64_t rid, int cardID, const BattleTeam::SwitchOptions& options = {});
  void SwitchCardEnterBattle(int64_t leavingSerialID);
  void MultiActorFightSwitchCard(int64_t rid, int cardID);

  // ---- Reviving

  /// These two send the lockstep action; the first only for the local player's own role id.
  void RequestRevivePlayerCard(int64_t rid, int index, const Vector3& position, const Vector3& forward);
  void StartLockStepReviveCard(int index, const Vector3& position, const Vector3& forward);
  /// Health below 1: with all its health, where the main card stands.
  void StartReviveCard(int64_t rid, int index, int64_t maxHP, VInt3 position, VInt3 forward);
  /// Type 1 revives a card drawn by lot, any other heals all and revives the first. Role id 0 is the local player too.
  void StartReviveCardByType(int64_t rid, int64_t type);

 private:
  BattleTeam* TeamOf(int64_t rid) const;
  /// The same with the local player for a role id below `firstOther`.
  BattleTeam* TeamOrLocal(int64_t rid, int64_t firstOther = 0) const;
  int64_t ElectLeader() const;
  template <class Select>
  const List<CardActor*>& CollectCards(Select select);

  void OnCreateTeamFightActors(EventArg rid, EventArg actors);
  void OnCreateTeamAssistActors(EventArg rid, EventArg actors);
  void OnCreateTeamSpecialActors(EventArg rid, EventArg actors);
  void OnCreateTeamPetActors(EventArg rid, EventArg pets);
  void OnSwitchCardLeaveBattleFinish(EventArg serialID, EventArg);
  void OnPlayerQuit(EventArg rid, EventArg);
  void OnLoadingFinished(EventArg, EventArg);

  static bool ComesAfterBlow(BattleTeam& team, int cardID);
  static bool UnInTeamCanSwitch(int cardID, bool ignoreCD, const BattleTeam& team);
  void BeginSwitch(int64_t rid, int cardID);
  /// Asks the server for the card, creates it and goes on.
  void FetchCard(CardTeamType teamType, int64_t rid, int cardID, const Delegate<void()>& then);
  void FetchMissingCards(CardTeamType teamType, int64_t rid, const List<int>& cardIDs, int from);

  OrderedMap<int64_t, Ptr<BattleTeam>> m_playerTeamMap;
  OrderedMap<int, List<LifePtr<SceneActor>>> m_moreCardActorDics;
  int64_t m_teamLeader = 0;
  List<BaseSceneActor*> ms_tmpActorList;
  List<CardActor*> ms_tmpCardList;
  bool m_waitingCardAttribRequest = false;
  /// Counts the calls of `Clear`: what was begun for earlier line-ups is dropped.
  int m_lineUp = 0;
};

}  // namespace brelm

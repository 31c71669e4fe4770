#pragma once
#include <optional>

#include "core/events/EventArg.h"
#include "core/systems/TCoreSystem.h"
#include "math/VInt.h"
#include "schema/enums/CardTeamType.h"

namespace brelm {

struct AreaDetailInfo;
struct cardItem;
struct CardAttrInfoMsg;
struct ReqMapItem;

/// What the battle knows of its players before and beside their actors: their data as the server or the scripts gave
/// it, who is offline, and what follows when a card falls. It also says how strong the map's monsters are.
///
/// A player is stored and queued by `AddPlayerNetData`, and gets his actors with the next `CreatePlayers`.
class BattleContextMgr : public TCoreSystem<BattleContextMgr> {
 public:
  using Callback = Delegate<void()>;
  static constexpr VInt OFFLINE_HOSTING_ENABLE_SEC = 30;

  void Init() override;
  void Release() override;
  void Clear();

  // ---- Players

  /// Without fight ids those of the data count. Data of a known player only replaces what was stored.
  void AddPlayerNetData(const Ptr<AreaDetailInfo>& info, const std::optional<List<int>>& fightIDs = std::nullopt,
                        const List<int>& assistIDs = {}, const List<int>& specialIDs = {});
  /// The card that enters first, then the others.
  static List<int> GetTeamIDListFromAreaDetailInfo(const Ptr<AreaDetailInfo>& info);
  /// In the order of their role ids.
  void CreatePlayers();
  /// Adds a card's actor to a player who is in the battle already.
  void CreateNewCardMonster(CardTeamType teamType, int64_t rid, int cardID);

  Ptr<AreaDetailInfo> GetPlayerNetData(int64_t rid) const;
  List<int> GetAssistTeamIDs(int64_t rid) const;
  Ptr<cardItem> GetCardServerAttribute(int64_t rid, int cardID) const;
  std::string GetPlayerOpenID(int64_t rid);
  /// 0 when nobody has it.
  int64_t GetRidByOpenID(const std::string& openID);
  int GetPvpCamp(int64_t rid) const;

  // ---- Attributes of cards. An answer that comes after `Clear` is dropped, and nobody is called.

  /// Asks the server for the local player's cards and stores him. `onFailure` hears of a refusal or an empty answer.
  void RequestSelfCardAttribute(const List<int>& fightIDs, const List<int>& assistIDs, int playID,
                                const Callback& callback, const Callback& onFailure = nullptr);
  /// The same question, only so that the server renews what it checks his damage against. The cards stay as they are.
  void RefreshDamageCheck(const List<int>& fightIDs, const List<int>& assistIDs, int playID);
  /// Adds one card to the local player's data.
  void RequestSingleSelfCardAttribute(int cardID, int playID, const Callback& callback,
                                      const Callback& onFailure = nullptr);
  /// Stores a player with the cards that the scripts know.
  void RequestCardAttributeFromLua(int64_t rid, CardTeamType teamType, bool isOtherPlayer);
  static void RefreshPlayerAttributeByNetData(const Ptr<AreaDetailInfo>& info);
  /// None when there is no such card.
  static Ptr<cardItem> CreateNewCardItem(CardTeamType teamType, int cardID);
  /// Appends the cards that the scenario lends and answers with their ids.
  static List<int> AddSpecialCardsAttribute(List<Ptr<cardItem>>& cards);

  // ---- Triggers that a lockstep battle has run

  bool IsSceneTriggerExecuted(int id) const { return m_executedTriggers.contains(id); }
  void AddExecutedTriggerID(int id) { m_executedTriggers.add(id); }
  void SetExecutedTriggers(const List<int>& ids);
  const List<int>& GetExecutedTriggers() const { return m_executedTriggers; }

  // ---- Monsters

  /// By the mode of the battle. Some modes also give the point, which may be none, another monster.
  void GetMonsterLevelAndDifficult(const Ptr<ReqMapItem>& item, int& level, int& difficult) const;

  // ---- Players who are offline. In the mystery realm the AI plays for them after half a minute.

  /// Every logic tick.
  void UpdateLogic(VInt deltaTime);
  bool CheckIsOffLine(int64_t rid) const { return m_offlinePlayers.contains(rid); }
  bool CheckIsOffLineHostingPlayer(int64_t rid) const { return m_offlineHostingPlayers.contains(rid); }
  List<int64_t> GetCurOfflineHostingPlayers() const;
  void OnPlayerEnableOfflineHosting(int64_t rid, bool enable);
  void HandleOfflineHostingRevive(int64_t rid, bool onDeath);
  static bool IsNeedAutoRevive();
  static int GetLeftReviveTime(int64_t rid);

 private:
  struct PlayerCreateData {
    const std::string& GetOpenID();

    Ptr<AreaDetailInfo> m_areaDetailInfo;
    List<int> m_fightTeamIDs, m_assistTeamIDs, m_specialTeamIDs;
    std::string m_openID;
  };
  struct AttributeRequest;

  static AttributeRequest RequestForSelf(const List<int>& fightIDs, const List<int>& assistIDs, int playID);
  void Send(const AttributeRequest& request);
  void StoreSelf(const CardAttrInfoMsg& answer, const List<int>& fightIDs, const List<int>& assistIDs);

  void OnActorDead(EventArg killer, EventArg fallen);
  void OnPlayerDead(EventArg fallen, EventArg);
  void OnPlayerQuit(EventArg rid, EventArg);
  void OnPlayerOnline(EventArg rid, EventArg);
  void OnPlayerOffline(EventArg rid, EventArg);

  OrderedMap<int64_t, PlayerCreateData> m_playerCreateDataMap;
  List<int64_t> m_newPlayers;
  OrderedSet<int64_t> m_createdPlayers;
  List<int> m_executedTriggers;
  /// With the actor time of the last report.
  OrderedMap<int64_t, VInt> m_offlinePlayers;
  OrderedSet<int64_t> m_offlineHostingPlayers;
  /// Their card fell before the AI took over.
  OrderedSet<int64_t> m_waitForRevivePlayers;
  /// Counts the calls of `Clear`.
  int m_battle = 0;
};

}  // namespace brelm

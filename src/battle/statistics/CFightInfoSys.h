#pragma once
#include "battle/FightType.h"
#include "battle/statistics/PlayerFightData.h"
#include "core/events/EventArg.h"
#include "core/systems/TCoreSystem.h"
#include "math/VInt.h"

namespace engine {
class ScriptTable;
}

namespace brelm {

class BaseSceneActor;
class FightLockTargetHelper;
class SceneActor;
class DamageInfo;
enum class DamageType;

/// Everything that is counted during a battle: for each player and card, for the local player's way through the
/// level, and for each pass. It also refills the tactic gauges and sends pets away when their time is over.
///
/// Whatever adds makes the record that it needs; whatever asks answers 0 where there is none.
class CFightInfoSys : public TCoreSystem<CFightInfoSys>, public IUpdateable, public IResetable {
 public:
  /// The local player's way through the level.
  struct CFinishLevelData {
    /// On the actor clock; 0 until then.
    float m_gameStartTime = 0, m_gameEndTime = 0;
    int m_killMonsterCount = 0, m_chainCombo = 0, m_playerBeHitTime = 0;
    VInt m_noComboAddTime;
  };

  CFightInfoSys();
  ~CFightInfoSys() override;

  void Init() override;
  void Release() override;
  void Update() override;
  void UpdateLogic(const VInt& deltaTime);
  /// Forgets everything.
  void Reset() override;
  /// The end of a visit, also of one that is followed by another to the same map: only the kind of the battle stays.
  void Clear();
  void resetFinishLevelData();

  // ---- The level

  FightType getFightType() const { return m_gameType; }
  void setFightType(FightType type) { m_gameType = type; }
  void resetFightType() { m_gameType = FightType::TYPE_None; }
  /// The fight begins.
  void FightInitOver();
  void saveGameEndTime();
  /// The hero has dealt or taken a blow.
  void HandelHeroFight();
  /// When a player last hit somebody, on the actor clock.
  VInt m_lastFightTime;
  /// Its last countdown runs, or its result is awaited.
  bool CheckDungeonIsFinish() const;
  const CFinishLevelData& m_finishLevelData() const { return m_level.finish; }
  void SetGameStartTime(float time) { m_level.finish.m_gameStartTime = time; }
  int GetPlayerBeHitTimes() const { return m_level.finish.m_playerBeHitTime; }

  /// A chain breaks when it has not grown for a while. A hit in the wild state counts three times.
  void ComboAdd(bool beHit, bool isTriple);
  void PlayerComboAdd(int64_t serialID, bool isTriple);
  int GetPlayerChainCombo(int64_t serialID) const;

  bool CheckSceneMarkTriggerByID(int ID) const { return m_battle.m_sceneMarkTriggerTable.contains(ID); }
  /// The first hit on each kind of monster is announced.
  void CountMonsterHit(int monsterID);
  /// What the hero has suffered is summed by its source.
  void HandleAddDamageInfo(const DamageInfo& info);
  int GetDamageValueToHero(DamageType damageType, int actorID) const;
  /// In the mystery realm only.
  void RecordPlayerLastHitTarget(BaseSceneActor* attacker, BaseSceneActor* attacked);
  int64_t GetPlayerLastHitTarget(int64_t rid) const { return m_battle.m_playerLastHitTarget.valueOr(rid, 0); }
  void AddPlayerKillMonsterQualityCount(int quality) { ++m_battle.m_playerkillMonsterQualityNum[quality]; }
  /// 0 or less: all qualities.
  int GetPlayerKillMonsterQualityCount(int quality) const;

  // ---- The current pass

  void HandlePassCastSkillTimes(int skillBeigin);
  int GetPassCastSkillTimes(int skillBeigin) const;
  /// Only the hero's count.
  void HandlePassDamageBlockSuccessTimes(BaseSceneActor* sceneActor, int damageID);
  /// 0: all damages.
  int GetPassDamageBlockSuccessTimes(int damageID) const;
  void HandlePassGuardCount();
  int GetPassGuardCount() const;

  // ---- Players and cards: adding

  /// Null when there is none and none is wanted.
  CPlayerFightData* GetPlayerFightData(int64_t rid, bool bCreate);
  CPlayerCardFightData* GetPlayerCardFightData(int64_t rid, int cardID, bool bCreate);

  void AddPlayerKillCount(int64_t rid, int cardID, int addNum);
  void AddPlayerKillCardCount(int64_t rid, int cardID, int addNum);
  void AddPlayerDeathCount(int64_t rid, int cardID, int addNum);
  void ResetPlayerCardCurMultiKill(int64_t rid, int cardID);
  void AddPlayerCardDamageAssistKillCount(int64_t rid, int cardID, int addNum);
  void AddPlayerCardBuffAssistKillCount(int64_t rid, int cardID, int addNum);
  void AddPlayerCollectCount(int64_t rid, int cardID, int addNum);
  void AddPlayerDestroyBuildingCount(int64_t rid, int addNum);
  void AddPlayerDestroyBuildingData(int64_t rid, int guildCityID);
  void AddPlayerCardDamage(int64_t rid, int cardID, int64_t trueDamage, int damageCoef);
  void AddPlayerCardGetDamage(int64_t rid, int cardID, int64_t trueDamage, int damageCoef);
  void AddPlayerCardAttackPlayerDamage(int64_t rid, int cardID, int64_t enemyRid, int enemyCardID, int64_t trueDamage);
  void AddPlayerCardHealing(int64_t rid, int cardID, int64_t healing);
  void AddPlayerCardHealForOther1(int64_t rid, int cardID, int64_t targetRid, int targetCardID, int64_t healing);
  /// Milliseconds. For the last two a tenth of a second or less does not count.
  void AddPlayerCardFightTime(int64_t rid, int cardID, int64_t fightTime);
  void AddPlayerCardInDamageTime(int64_t rid, int cardID, int64_t fightTime);
  void AddPlayerCardEffectiveSkillTime(int64_t rid, int cardID, int64_t fightTime);
  void AddPlayerCardAddRageValue(int64_t rid, int cardID, int value);
  void AddPlayerCardBlockSucCount(int64_t rid, int cardID, int value);
  void AddPlayerCardCastSkillCount(int64_t rid, int cardID, int beginID);

  // ---- Players: asking

  int GetPlayerKillCount(int64_t rid) const { return Player(rid).m_totalKillCount; }
  int GetPlayerKillCardCount(int64_t rid) const { return Player(rid).m_totalKillCardCount; }
  /// A single kill is no streak: 0.
  int GetPlayerMaxMultiKill(int64_t rid) const;
  int GetPlayerDeathCount(int64_t rid) const { return Player(rid).m_totalDeathCount; }
  int GetPlayerDamageAssistKillCount(int64_t rid) const { return Player(rid).m_totalDamageAssistKillCount; }
  int GetPlayerBuffAssistKillCount(int64_t rid) const { return Player(rid).m_totalBuffAssistKillCount; }
  int64_t GetPlayerTrueDamage(int64_t rid) const { return Player(rid).m_totalTrueDamage; }
  int64_t GetPlayerGetTrueDamage(int64_t rid) const { return Player(rid).m_totalGetTrueDamage; }
  /// Coefficients are answered in thousandths.
  int GetPlayerDamageCoef(int64_t rid) const { return Thousandths(Player(rid).m_totalDamageCoef); }
  int GetPlayerGetDamageCoef(int64_t rid) const { return Thousandths(Player(rid).m_totalGetDamageCoef); }
  int GetPlayerCollectCount(int64_t rid) const { return Player(rid).m_collectCount; }
  int GetPlayerDestroyBuildingCount(int64_t rid) const { return Player(rid).m_destroyBuildingCount; }
  const OrderedMap<int, int>& GetPlayerDestroyBuildingData(int64_t rid) const {
    return Player(rid).m_destroyBuildingData;
  }

  // ---- Cards: asking

  int GetPlayerCardKillCount(int64_t rid, int cardID) const { return Card(rid, cardID).m_killCount; }
  int GetPlayerCardKillCardCount(int64_t rid, int cardID) const { return Card(rid, cardID).m_killCardCount; }
  int GetPlayerCardMaxMultiKill(int64_t rid, int cardID) const;
  int GetPlayerCardDeathCount(int64_t rid, int cardID) const { return Card(rid, cardID).m_deathCount; }
  int GetPlayerCardDamageAssistKillCount(int64_t rid, int cardID) const { return Card(rid, cardID).m_damageAssistKill; }
  int GetPlayerCardBuffAssistKillCount(int64_t rid, int cardID) const { return Card(rid, cardID).m_buffAssistKill; }
  int64_t GetPlayerCardTrueDamage(int64_t rid, int cardID) const { return Card(rid, cardID).m_trueDamage; }
  int64_t GetPlayerCardGetTrueDamage(int64_t rid, int cardID) const { return Card(rid, cardID).m_getTrueDamage; }
  int GetPlayerCardDamageCoef(int64_t rid, int cardID) const { return Thousandths(Card(rid, cardID).m_damageCoef); }
  int GetPlayerCardGetDamageCoef(int64_t rid, int cardID) const {
    return Thousandths(Card(rid, cardID).m_getDamageCoef);
  }
  /// With the present stay, if the card is on the field.
  int64_t GetPlayerCardFightTime(int64_t rid, int cardID) const;
  int64_t GetPlayerCardInDamageTime(int64_t rid, int cardID) const { return Card(rid, cardID).m_inDamageTime; }
  int64_t GetPlayerCardEffectiveSkillTime(int64_t rid, int cardID) const {
    return Card(rid, cardID).m_effectiveSkillTime;
  }
  int GetPlayerCardAddRageValue(int64_t rid, int cardID) const { return Card(rid, cardID).m_rageAdd; }
  int GetPlayerCardBlockSucCount(int64_t rid, int cardID) const { return Card(rid, cardID).m_blockSucCount; }
  int GetPlayerCardCastSkillCountByBegin(int64_t rid, int cardID, int beginID) const;
  List<Ptr<SkillReportData>> GetPlayerCardCastSkillCountData(int64_t rid, int cardID) const;

  // These count in lives: each amount is divided by the greatest health of the card that lost or got it.
  float GetPlayerCardAttackPlayerDamage(int64_t rid, int cardID) const;
  float GetPlayerCardGetDamageByPlayer(int64_t rid, int cardID) const;
  float GetPlayerCardHealing(int64_t rid, int cardID) const;
  float GetCardHealingValueFromPlayer1(int64_t rid, int cardID) const;
  float GetCardHealingValueForPlayer1(int64_t rid, int cardID) const;

  // ---- Tactic skills (key "Q"), equipment skills (key "R") and pets

  void HandleCastSkill1(BaseSceneActor* actor, std::string_view skillKey, int comboID);
  void HandleCastEquipmentSkill(BaseSceneActor* actor, std::string_view skillKey, int comboID);
  /// "card,combo,casts;" for each of the local player's cards that has cast it.
  std::string GetTacticSkillCastTimes1() const;
  std::string GetEquipmentSkillCastTimes() const;
  /// Fill the table for the interface. Card 0 of player 0 is the hero.
  void GetTacticInfoByCardID1(int cardID, int64_t rid, const Ptr<ScriptTable>& tb) const;
  void GetEquipementSkillByCardID1(int cardID, int64_t rid, const Ptr<ScriptTable>& tb) const;
  /// What the combo takes from the tactic gauge, by its conditions of that type.
  static VInt GetComboConsumeByAttrType1(int comboId, int comboIndex, int attributeType);
  /// After its stay the pet casts the key, and after the time to leave it is removed.
  void AddPetActor1(int64_t serailID, VInt stayTime, VInt leaveTime, const std::string& leaveSkillKey);

  // ---- Lock targets, see FightLockTargetHelper

  SceneActor* GetNextLockTarget(bool lockTargetDistanceFirst, bool lockTargetReleaseMode);
  void ClearChooseTargetList();
  bool JudgeIsInOutOfFight(SceneActor* actor, bool isLocked) const;
  void SetLockTarget(SceneActor* actor, bool isLock);

 private:
  struct PlayerChainCombo {
    int m_chainCombo = 0;
    VInt m_noComboAddTime;
  };
  struct PetStay {
    /// -1 once the skill has been cast.
    VInt leaveSkillTime;
    VInt removalTime;
    std::string leaveSkillKey;
  };
  using Counts = OrderedMap<int, int>;
  using AmountsByCard = OrderedMap<int64_t, int64_t> CPlayerCardFightData::*;

  /// What `resetFinishLevelData` forgets.
  struct Level {
    CFinishLevelData finish;
    OrderedMap<int64_t, CPlayerFightData> m_playerFightData;
    OrderedMap<int64_t, PlayerChainCombo> m_playerChainComboDic;
    OrderedSet<int> m_countedMonsterHitSet;
    Counts m_tacticSkillTimes1, m_equipmentSkillTimesl;
    OrderedMap<int64_t, PetStay> pets;
    bool m_isShowPlayUI = true, m_isPlayingMovie = false;
    // However often something changes between two ticks, the interface hears of it once.
    bool m_needSendComboAddEvent = false, m_needSendBeHitComboAddEvent = false;
    bool m_needSendKillMonsterEvent = false, m_needSendUpdateDamageEvent = false;
  };
  /// What stays until the end of the visit.
  struct Battle {
    OrderedMap<int, Counts> m_passCastSkillTimes, m_passDamageBlockSuccTimes;
    Counts m_passGuardCount;
    OrderedMap<int, Counts> m_hurtDic;
    Counts m_playerkillMonsterQualityNum;
    OrderedSet<int> m_sceneMarkTriggerTable;
    OrderedMap<int64_t, int64_t> m_playerLastHitTarget;
  };

  static int Thousandths(int64_t coefficient);
  /// The record, or an empty one.
  const CPlayerFightData& Player(int64_t rid) const;
  const CPlayerCardFightData& Card(int64_t rid, int cardID) const;
  template <class T>
  CPlayerCardFightData& Add(int64_t rid, int cardID, T CPlayerCardFightData::* own, T CPlayerFightData::* total,
                            std::type_identity_t<T> amount);
  CPlayerCardFightData& Record(int64_t rid, int cardID) { return *GetPlayerCardFightData(rid, cardID, true); }
  float GivenInLives(int64_t rid, int cardID, AmountsByCard amounts) const;
  float ReceivedInLives(int64_t rid, int cardID, AmountsByCard amounts) const;

  void ObserveCards();
  void ObserveLevel();
  void HandleSkillPlay(EventArg actor, EventArg combo);
  void HandleActorDead(EventArg dead, EventArg killer);
  void HandlePlayerKillAdd(EventArg info, EventArg);
  void HandleSceneMarkButtonTrigger(EventArg mark, EventArg);
  void HandlePlayerQuit(EventArg rid, EventArg);

  void Step(VInt deltaTime, bool refillsGauges);
  void CheckChainComb(VInt deltaTime);
  void UpdateSendEvent();
  void UpdateTacTicSkillValue1(VInt deltaTime);
  void UpdatePetActor1();

  FightType m_gameType = FightType::TYPE_None;
  VInt m_chainCombDur;
  Level m_level;
  Battle m_battle;
  const CPlayerFightData m_nobody{};
  const CPlayerCardFightData m_noCard{};
  Ptr<FightLockTargetHelper> m_lockTargetHelper;
};

}  // namespace brelm

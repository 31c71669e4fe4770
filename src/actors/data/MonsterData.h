#pragma once
#include "actors/data/CreatureData.h"
#include "actors/data/MonsterTypeEnum.h"
#include "engine/math/Vector3.h"
#include "records/Record.h"

namespace engine {
class ScriptTable;
}
namespace brelm_resource {
struct BirthEffect;
struct ChatBubble;
struct ResCardMonsterModel;
struct ResDropItem;
struct ResMonster;
struct ResMonsterAttr;
struct ResMonsterBattle;
struct ResMonsterModelResources;
struct ResMonsterOutput;
struct ResMonsterSounds;
}  // namespace brelm_resource

namespace brelm {

class ActiveSkillData;
class CCard;
class SkillAdjustData;
struct AttributeTypeMapData;
struct BuffItem;
struct cardItem;
struct CardWeaponInfo;
struct ExskillData;
struct FightAttr;
struct petItem;
struct ReqMapItem;
enum class CardTeamType;
enum class PropertyTypeEnum;
enum class TriggerType;

/// How a monster fights: what a stand-in takes over from the monster that it replaces, besides the attributes.
struct MonsterConduct {
  int m_quality = 0, m_modelQuality = 0;
  MonsterTypeEnum m_type = MonsterTypeEnum::None;
  /// Team 1 is on the player's side.
  int m_team = 0, m_army = 0, m_faction = 0;
  bool m_SettlementMonster = false;
  int m_PABodyPoolID = 0;
  std::string m_deadVoise;

  // ---- For the AI. Distances in units, times in seconds.
  /// Its behaviour trees: its own, as a follower, and when it plays for its player.
  List<int> m_aiNumber;
  int m_followAINumber = 0, m_hostingAINummber = 0;
  int m_lockType = 0;
  bool m_followType = false;
  List<int> m_followParam;
  VInt m_visionField, m_outOfFightDis, m_displayRange, m_maxVigilantDis, m_minVigilantDis;
  VInt m_attackInterval, m_initAttackDistance, m_minAttackDistance, m_maxAttackDistance;
  List<std::string> m_nearSkillOrder, m_farSkillOrder;
  int m_APMInitialvalue = 0, m_APMVincrements = 0;
  VInt m_APMfightposition, m_forceTrigger;

  // ---- Of cards
  Ptr<CardWeaponInfo> m_weaponInfo;
  /// The skills of its first and of its changed skill set.
  int m_skillOld = 0, m_skillNew = 0;
};

/// The creature data of every monster, NPC, hero card and pet: the attributes, and all that its rows and its point of
/// the map say about it. Each constructor stands for one source of the attributes.
class MonsterData : public CreatureData, public MonsterConduct {
 public:
  using FightAttrs = List<Ptr<FightAttr>>;

  MonsterData();
  /// A monster of the tables.
  MonsterData(int id, int level, int fubenDiffcult = 1);
  /// The same at a point of the map.
  MonsterData(int id, int level, const Ptr<ReqMapItem>& mapItem, int fubenDiffcult, bool isCard = false);
  /// A card as the scripts know it. Without a record they are asked for one; with `useTemplate` it is of level 1 and
  /// has the attributes of the tables.
  MonsterData(int id, int level, bool isCard, int cardID, bool useTemplate, CardTeamType teamType,
              const Ptr<CCard>& card = nullptr);
  /// A card or a pet as the server sends it. `overallAttrs` is nullptr when the server sent none.
  MonsterData(int id, const cardItem& card, const FightAttrs* overallAttrs);
  MonsterData(int id, const petItem& pet);
  ~MonsterData() override;

  /// False when its monster row or its attribute row is missing: nothing can be made of it then.
  bool m_hasInit = false;
  bool m_isInitByNetData = false;
  int m_ID = 0;
  int m_fubenDiffcult = 1;

  // ---- Its rows; all but the first two may be none
  Ptr<ResMonster> m_resMonster;
  Ptr<ResMonsterAttr> resMonsterAttrData;
  Ptr<ResMonsterSounds> resMonsterSoundData;
  Ptr<ResMonsterModelResources> resMonsterModelResourcesData;
  Ptr<ResMonsterOutput> resMonsterOutputData;
  Ptr<ResMonsterBattle> resMonsterBattleData;

  // ---- How it looks
  std::string m_modelPath, m_skin, m_title, m_head, m_cardicon;
  bool m_isReplaceSkin = false;
  VInt m_modelScale = VInt::One;
  int m_weaponID = 0, m_impostorID = 0, m_destroyIcon = 0;
  Vector3 m_hpbarOffset;
  List<Ptr<BirthEffect>> m_birthEffect;
  std::string m_deathEffect, m_disappearEffect;
  List<Ptr<ChatBubble>> m_chatBubble;
  bool bPlayedDeadVoide = false;

  // ---- How it moves and reacts
  int m_reaction = 0, m_patrolType = 0, m_pathType = 0, m_aiRenovate = 0;
  List<int> m_reactParam, m_patrolParam, m_pathParam;
  int m_attackType = 0, m_attackNum = 0, m_affix = 0, m_nisGravity = 0;
  VInt m_AvoidRadius, m_trapAiDuration;
  float m_buildingAttackRate = 0;
  bool m_isTriggerQTE = false, m_isCardCombo = false, m_isIgnoreHeight = false;

  // ---- How it takes hits
  /// It can be hurt.
  bool m_hurtType = false;
  bool m_isIngoreHard = false, m_ignoreFloatingHard = false, m_ignoreCatchHard = false, canShake = false;
  List<int> m_triggerBuffIdList;
  List<Ptr<BuffItem>> m_birthBuffId;

  // ---- What it leaves, or what it is as a drop
  List<int> m_dropTrapIdList;
  List<Ptr<ResDropItem>> m_dropItem;
  int m_rateDrop = 0;
  /// Seconds until it fades and until it is gone; milliseconds until it can be taken.
  int m_dropStartTime = 0, m_dropEndTime = 0, m_dropAnimTime = 0;
  TriggerType m_collectType{};

  // ---- From its point of the map
  VInt m_readyAttackRadius, m_chaseField;
  bool m_willChat = false, m_isEnterChatMonster = false, m_ifPlayShowAni = false, m_needAudio = false;
  bool m_isLastBoss = false, m_slinkMonster = false, m_isPhantom = false;
  int m_collectTypeId = 0, m_collectBreakTimes = 0, m_miniMapGroup = 0, m_queueID = 0, m_camp = 0;
  bool m_openExempt = false;
  int m_exemptType = 0;
  List<int> m_exemptInts, m_birthBuffInts;
  bool m_canDrive = false, m_isInvincible = false;
  VehicleType m_vehicle = VehicleType::None;
  DriverType m_controller = DriverType::None;
  int m_controllerAI = 0;
  float m_showControlTipDis = 0;

  // ---- Of cards; none for monsters
  Ptr<SkillAdjustData> m_skillAdjustData;
  Ptr<ActiveSkillData> m_activeSkillData;
  List<Ptr<ExskillData>> m_exskills;
  /// Its place in the team.
  int m_position = 0;

  void SetMapItemData(const ReqMapItem& mapItem);
  /// Takes over the other's attributes and conduct, and begins at full health.
  void CopyFromData(const MonsterData& other);

  // ---- Base values, by source; each may be applied again to one who is fighting
  void SetAttributeDefaultValue(bool isCard);
  /// Whole units, from a table of tables with "value" by the server's ids.
  void SetAttributeByLua(const ScriptTable& attributes);
  /// From the attribute row: all that it has a column for, times the model row of the card's level.
  void SetAttributeByConfig(const ResCardMonsterModel& model);
  /// Only those that no server and no script gives; without and with that factor.
  void SetLocalAttribute();
  void SetCardLocalAttribute1(const ResCardMonsterModel& model);
  /// A later value of an attribute replaces an earlier one. Either list may be nullptr.
  void SetServerAttributeData(const FightAttrs* actorAttrs, const FightAttrs* overallAttrs);
  void AddAttributeByPropertyDictionary(const OrderedMap<PropertyTypeEnum, VInt>& properties);
  /// What the scripts say that the player adds to all his cards.
  void AddPlayerProperty();

  void ChangeSkillNew(int cardID, int begin);
  VInt GetFightPower() const;
  /// Seconds that it lies on the ground as a drop.
  float GetDropEndTime() const;
  bool NeedAsyncLoad() const { return m_displayRange < VInt(4); }

  /// The keys of a comma-separated text.
  static const List<std::string>& SetSkillOrder(const std::string& text);
  /// Appends each number times the factor.
  static void GetFloatListValue(const List<int>& numbers, VInt factor, List<VInt>& values);

 private:
  /// What a card may bring instead of the values of its monster row; below 1 the row holds.
  struct AiOverrides {
    int number = -1, view = -1, outOfFight = -1;
  };

  // Attributes, by source
  bool FindRows(int id);
  void InitMonster(int id, int level, int difficulty);
  void InitCard(int id, int level, int cardID, int difficulty, bool useTemplate, CardTeamType teamType,
                Ptr<CCard> card);
  void TakeCardRecord(int cardID, const CCard& card, const ResCardMonsterModel* model);
  void ApplyTableValue(const AttributeTypeMapData& attribute, const ResCardMonsterModel* model);

  // What all sources share
  void InitDataCommon(int id, int level, AiOverrides ai, int64_t fight, int difficulty);
  void FillCurrentValues();
  void ReadAi(AiOverrides ai);
  void ReadLook();
  void ReadOutput();
  void ReadBattle();
  void ReadHealthBarOffset();
};

}  // namespace brelm

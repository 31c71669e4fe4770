#include "actors/data/MonsterData.h"

#include <unordered_map>

#include "core/settings/Constants.h"
#include "core/settings/ConstantsData.h"
#include "schema/map/map_file.h"
#include "schema/tables/monsters.h"
#include "schema/tables/skills.h"
#include "schema/wire/shared_cards.h"
#include "tables/GenericTableHelper.h"
#include "tables/TableHelper.h"

// What a monster takes from its rows and its point of the map, whatever its attributes come from.

namespace brelm {
namespace {

struct SkillOrderCache {
  std::unordered_map<std::string, List<std::string>> byText;
};

template <class Table>
Ptr<RowOf<Table>> monsterRowOf(int id) {
  return GenericTableHelper<RowOf<Table>, Table>::GetTableItem(id);
}

/// Through a float, as all clients do it.
VInt unitsOfThousandths(auto thousandths) { return VInt(static_cast<float>(thousandths) * Constants::VALUE_RATIO); }

}  // namespace

MonsterData::MonsterData() = default;
MonsterData::~MonsterData() = default;

void MonsterData::SetMapItemData(const ReqMapItem& mapItem) {
  m_readyAttackRadius = VInt(mapItem.m_areaRedius);
  m_visionField = VInt(mapItem.m_visionField);
  m_chaseField = VInt(mapItem.m_chaseField);
  m_willChat = mapItem.m_willChat == 1;
  m_isEnterChatMonster = mapItem.m_isEnterChatMonster;
  m_ifPlayShowAni = mapItem.m_ifPlayShowAni;
  m_needAudio = mapItem.m_needAudio;
  m_collectTypeId = mapItem.m_collectTypeId;
  m_collectBreakTimes = mapItem.m_collectBreakTimes;
  m_isLastBoss = mapItem.m_isLastBoss;
  m_miniMapGroup = m_queueID = mapItem.m_miniMapGroup;
  m_camp = mapItem.m_camp;
  m_slinkMonster = mapItem.SlinkMonster;
  m_isPhantom = mapItem.m_isPhantom;
  if (m_isPhantom) m_hurtType = false;
  m_openExempt = mapItem.m_openExempt;
  m_exemptType = mapItem.m_exemptType;
  m_exemptInts = mapItem.m_exemptInts;
  m_birthBuffInts = mapItem.m_birthBuffInts;
  m_canDrive = mapItem.m_canDrive;
  m_vehicle = static_cast<VehicleType>(mapItem.m_vehicle);
  m_controller = static_cast<DriverType>(mapItem.m_controller);
  m_controllerAI = mapItem.m_controllerAI;
  m_showControlTipDis = mapItem.m_showControlTipDis;
  m_isInvincible = mapItem.m_isInvincible;
}

void MonsterData::InitDataCommon(int id, int level, AiOverrides ai, int64_t fight, int difficulty) {
  const ResMonster& row = *m_resMonster;
  m_ID = id;
  m_level = level % 1000;
  m_fight = fight;
  m_fubenDiffcult = difficulty;
  m_name = row.name.str();
  m_quality = row.quality;
  m_team = row.team;
  m_weaponID = row.weaponID;
  m_hurtType = row.hurtType == 0 && !m_isPhantom;
  m_displayRange = VInt(row.Displayrange);
  m_attackNum = row.attacknum;
  m_affix = row.affix;
  m_triggerBuffIdList = row.BuffId;
  m_dropTrapIdList = row.dropTrapId;
  for (const int buff : m_birthBuffInts) m_birthBuffId.add(make<BuffItem>(buff, 0));
  for (const int buff : row.birthbuff) {
    if (buff > 0) m_birthBuffId.add(make<BuffItem>(buff, 0));
  }

  m_modelQuality = resMonsterAttrData->modelQuality;
  m_buildingAttackRate = static_cast<float>(resMonsterAttrData->buildingAttackRate);
  SetAbsoluteMaxHp(resMonsterAttrData->absoluteHp);
  SetAbsoluteHp(m_absoluteMaxHp());
  FillCurrentValues();

  ReadAi(ai);
  ReadLook();
  ReadOutput();
  ReadBattle();
  ReadHealthBarOffset();
  m_hasInit = true;
}

void MonsterData::FillCurrentValues() {
  SetCurrentHP(m_maxHP().scalarL());
  SetBlockValue(m_maxBlockValue());
  SetFeatureResCurrent(m_featureResMax());
  SetCurrentPABodyValue(m_maxPABodyValue());
}

void MonsterData::ReadAi(AiOverrides ai) {
  const ResMonster& row = *m_resMonster;
  // A vehicle that waits for a player has no AI.
  if (m_controller == DriverType::None || m_controller == DriverType::AI) {
    const int number = ai.number < 1 && m_controller == DriverType::AI ? m_controllerAI : ai.number;
    m_aiNumber = number > 0 ? List<int>{number} : row.aiNumber;
  }
  m_followAINumber = row.FollowaiNumber;
  m_hostingAINummber = row.hostingAInumber;
  m_aiRenovate = row.aiRenovate;
  m_lockType = row.LockType;

  m_visionField = (ai.view > 0 ? ai.view : row.Aiview) / 1000;
  m_outOfFightDis = unitsOfThousandths(ai.outOfFight > 0 ? ai.outOfFight : row.outoffight);
  m_maxVigilantDis = row.maxVigilantDis;
  m_minVigilantDis = row.minVigilantDis;
  m_APMInitialvalue = row.APMInitialvalue;
  m_APMVincrements = row.APMVincrements;
  m_APMfightposition = VInt(row.APMfightposition) * Constants::VALUE_RATIO_VINT;
  m_forceTrigger = VInt(row.Forcetrigger) * Constants::VALUE_RATIO_VINT;

  m_followType = row.followType == 1;
  m_followParam = row.followParam;
  m_patrolType = row.patrolType;
  m_patrolParam = row.patrolParam;
  m_pathType = row.pathType;
  m_pathParam = row.pathparam;
  m_reaction = row.reaction;
  m_reactParam = row.reactParam;
}

void MonsterData::ReadLook() {
  if (const auto effects = monsterRowOf<ResMonsterEfficiencyList>(m_resMonster->efficiencyID)) {
    m_birthEffect = effects->birthEffect;
    m_deathEffect = effects->deathEffect.str();
    m_disappearEffect = effects->disappearEffect.str();
  }
  if (const auto bubbles = monsterRowOf<ResMonsterBubbleList>(m_resMonster->monsterBubbleID))
    m_chatBubble = bubbles->chat;
  resMonsterSoundData = monsterRowOf<ResMonsterSoundsList>(m_resMonster->soundsID);
  if (resMonsterSoundData) m_deadVoise = resMonsterSoundData->deadvoise.str();

  resMonsterModelResourcesData = monsterRowOf<ResMonsterModelResourcesList>(m_resMonster->monsterModelResourcesID);
  if (!resMonsterModelResourcesData) {
    m_modelScale = VInt::zero;
    return;
  }
  const ResMonsterModelResources& model = *resMonsterModelResourcesData;
  m_modelPath = model.modelPath.str();
  m_modelScale = model.modelScale != 0 ? unitsOfThousandths(model.modelScale) : VInt::One;
  m_skin = model.skin.str();
  m_isReplaceSkin = model.isReplaceSkin == 1;
  m_head = model.head.str();
  m_cardicon = model.cardicon.str();
  m_title = model.title.str();
  m_type = static_cast<MonsterTypeEnum>(model.type);
  m_shape = model.shape;
  m_army = model.army;
  m_faction = model.faction;
}

void MonsterData::ReadOutput() {
  resMonsterOutputData = monsterRowOf<ResMonsterOutputList>(m_resMonster->monsterOutputID);
  if (!resMonsterOutputData) return;
  const ResMonsterOutput& output = *resMonsterOutputData;
  m_rateDrop = output.rateDrop;
  m_collectType = static_cast<TriggerType>(output.dropCollectType);
  m_dropStartTime = output.disappearStartTime;
  m_dropEndTime = output.disappearEndTime;
  m_dropAnimTime = output.banPickTime;
  m_dropItem = output.dropItem;
}

void MonsterData::ReadBattle() {
  resMonsterBattleData = monsterRowOf<ResMonsterBattleList>(m_resMonster->monsterBattleID);
  m_isIgnoreHeight = !resMonsterBattleData || resMonsterBattleData->isIgnoreHeigh == 1;
  if (!resMonsterBattleData && m_resMonster->monsterBattleID != 0)
    TableHelper::WarnOfMissing(concat("Monster ", m_resMonster->ID, " does not fight: ResMonsterBattleList has no row ",
                                      m_resMonster->monsterBattleID));
  if (!resMonsterBattleData) return;
  const ResMonsterBattle& battle = *resMonsterBattleData;
  m_attackInterval = unitsOfThousandths(battle.attackInterval);
  m_initAttackDistance = unitsOfThousandths(battle.initialAttackDistance);
  m_minAttackDistance = unitsOfThousandths(battle.minAttackDistance);
  m_maxAttackDistance = unitsOfThousandths(battle.maxAttackDistance);
  m_AvoidRadius = unitsOfThousandths(battle.AvoidRadius);
  m_trapAiDuration = unitsOfThousandths(battle.TrapAiDuration);
  m_nearSkillOrder = SetSkillOrder(battle.nearSkillOrder);
  m_farSkillOrder = SetSkillOrder(battle.farSkillOrder);
  m_attackType = battle.attacktype;
  m_nisGravity = battle.isGravity;
  m_destroyIcon = battle.destroyicon;
  m_impostorID = battle.ImpostorID;
  m_PABodyPoolID = battle.PAbodypoolID;
  m_isTriggerQTE = battle.isTriggerQTE == 1;
  m_isCardCombo = battle.cardCombo == 1;
  m_SettlementMonster = battle.SettlementMonster == 1;
  m_isIngoreHard = battle.ingoreHard == 1;
  m_ignoreFloatingHard = battle.IgnoreFloatingHard == 1;
  m_ignoreCatchHard = battle.IgnoreCatchHard == 1;
  canShake = battle.HitShake == 1;
}

void MonsterData::ReadHealthBarOffset() {
  const std::string& text = m_resMonster->healthbarOffset;
  if (text.empty()) return;
  const std::vector<std::string> parts = splitText(text, ",");
  int32_t x = 0, y = 0, z = 0;
  if (parts.size() < 3 || !parseNumber(parts[0], x) || !parseNumber(parts[1], y) || !parseNumber(parts[2], z))
    return Log::error(concat("The healthbarOffset of monster ", m_ID, " is not three numbers: ", text));
  m_hpbarOffset = Vector3(static_cast<float>(x), static_cast<float>(y), static_cast<float>(z)) * Constants::VALUE_RATIO;
}

void MonsterData::ChangeSkillNew(int cardID, int begin) {
  if (const auto skill = TableHelper::GetResSkillDetail(cardID, begin)) m_skillNew = skill->skillID;
}

float MonsterData::GetDropEndTime() const {
  return m_dropEndTime >= 1 ? static_cast<float>(m_dropEndTime) : ConstantsData::GetValue(EnumConstants::Drop_MaxTime);
}

const List<std::string>& MonsterData::SetSkillOrder(const std::string& text) {
  const auto [entry, isNew] = processState<SkillOrderCache>().byText.try_emplace(text);
  if (isNew) entry->second.addRange(splitText(text, ",", false));
  return entry->second;
}

void MonsterData::GetFloatListValue(const List<int>& numbers, VInt factor, List<VInt>& values) {
  for (const int number : numbers) values.add(VInt(number) * factor);
}

}  // namespace brelm

#include "actors/data/CCard.h"
#include "actors/data/MonsterCreatureTemplateMgr.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/CardActor.h"
#include "combat/skills/ActiveSkillData.h"
#include "combat/skills/adjustments/SkillAdjustData.h"
#include "engine/script/ScriptTable.h"
#include "lua/calls/CardCalls.h"
#include "map/MapTools.h"
#include "schema/tables/attributes.h"
#include "schema/tables/monsters.h"
#include "schema/tables/skills.h"
#include "schema/wire/shared_cards.h"
#include "tables/GenericTableHelper.h"
#include "tables/TableHelper.h"

// Where the attributes of monster data come from: the tables, the scripts, the server, or another monster.

namespace brelm {
namespace {

/// A pet is shown wherever its hero is.
constexpr int kPetDisplayRange = 40000;

const MonsterCreatureTemplateMgr& catalogue() { return *MonsterCreatureTemplateMgr::Instance(); }

Ptr<ResCardMonsterModel> cardModelOfLevel(int level) {
  return TableLoader::Instance()->GetEntry<ResCardMonsterModelList>(level);
}

}  // namespace

MonsterData::MonsterData(int id, int level, int fubenDiffcult) { InitMonster(id, level, fubenDiffcult); }

MonsterData::MonsterData(int id, int level, const Ptr<ReqMapItem>& mapItem, int fubenDiffcult, bool isCard) {
  if (mapItem) SetMapItemData(*mapItem);
  if (isCard) {
    InitCard(id, level, 0, fubenDiffcult, false, CardTeamType::MainTeam, nullptr);
  } else {
    InitMonster(id, level, fubenDiffcult);
  }
}

MonsterData::MonsterData(int id, int level, bool isCard, int cardID, bool useTemplate, CardTeamType teamType,
                         const Ptr<CCard>& card) {
  if (useTemplate) level = 1;
  if (isCard) {
    InitCard(id, level, cardID, 1, useTemplate, teamType, card);
  } else {
    InitMonster(id, level, 1);
  }
}

MonsterData::MonsterData(int id, const cardItem& card, const FightAttrs* overallAttrs) {
  m_isInitByNetData = true;
  m_activeSkillData = make<ActiveSkillData>();
  m_activeSkillData->Init(card.id, card.active_skill);
  if (const auto skill = TableHelper::GetResSkillDetail(card.id, CCard::m_ChangeIDBegin())) m_skillOld = skill->skillID;
  ChangeSkillNew(card.id, card.c1);
  if (!FindRows(id)) return;

  m_skillAdjustData = make<SkillAdjustData>();
  m_skillAdjustData->Init(card.id, card.skill_adjust, card.damage_adjust);
  SetAttributeDefaultValue(true);
  SetServerAttributeData(&card.attrs, overallAttrs);
  const Ptr<ResCardMonsterModel> model = cardModelOfLevel(card.level);
  model ? SetCardLocalAttribute1(*model) : SetLocalAttribute();
  // Somebody who is only seen, not fought, comes without attributes and must not be dead.
  if (!overallAttrs && m_maxHP() == VInt::zero) SetMaxHP(VInt::One);

  m_weaponInfo = card.weapon_info;
  InitDataCommon(id, card.level, {card.aiNumber, card.aiView, card.aiOutOfFight}, card.fight, 1);
  m_birthBuffId = card.buffs;
  m_exskills = card.exskills;
  m_position = card.position;
}

MonsterData::MonsterData(int id, const petItem& pet) {
  if (!FindRows(id)) return;
  SetAttributeDefaultValue(true);
  SetServerAttributeData(&pet.attrs, nullptr);
  SetLocalAttribute();
  if (pet.attrs.empty() && m_maxHP() == VInt::zero) SetMaxHP(VInt::One);
  InitDataCommon(id, pet.level, {}, 0, 1);
  m_birthBuffId = pet.buffs;
  m_displayRange = kPetDisplayRange;
}

bool MonsterData::FindRows(int id) {
  // Also when the rows are missing, so that the log can name it.
  m_ID = id;
  m_resMonster = TableHelper::GetResMonster(id);
  if (!m_resMonster) return false;
  resMonsterAttrData =
      GenericTableHelper<ResMonsterAttr, ResMonsterAttrList>::GetTableItem(m_resMonster->monsterAttrID);
  return resMonsterAttrData != nullptr;
}

void MonsterData::InitMonster(int id, int level, int difficulty) {
  if (!FindRows(id)) return;
  const Ptr<MonsterCreatureTemplate> values =
      MonsterCreatureTemplateMgr::Instance()->GetMonsterCreatureTemplate(*resMonsterAttrData, level, difficulty);
  for (int row = 0; row < kAttributeCount; ++row) {
    const auto type = static_cast<Type>(row);
    SetValueOnly(type, ValueType::Original, values->GetAttributeValue(type));
    SetValueOnly(type, ValueType::Total, values->GetAttributeValue(type));
  }
  InitDataCommon(id, level, {}, values->fightPower, difficulty);
}

void MonsterData::InitCard(int id, int level, int cardID, int difficulty, bool useTemplate, CardTeamType teamType,
                           Ptr<CCard> card) {
  if (!FindRows(id)) return;
  SetAttributeDefaultValue(true);
  m_activeSkillData = make<ActiveSkillData>();
  m_activeSkillData->Init(cardID, card);
  m_skillAdjustData = make<SkillAdjustData>();
  if (useTemplate || cardID == CardActor::kNuPaoCardID) {
    card = nullptr;
  } else if (!card) {
    card = teamType == CardTeamType::ArenaEnemyTeam ? MapTools::GetEnemyCCardByID(cardID)
                                                    : CSCallLua::CardSys_GetCardByID(cardID);
  }

  const Ptr<ResCardMonsterModel> model = cardModelOfLevel(level);
  AiOverrides ai;
  if (card) {
    TakeCardRecord(cardID, *card, model.get());
    ai = {card->m_aiNumber, card->m_aiView, card->m_aiOutOfFight};
  } else if (model) {
    SetAttributeByConfig(*model);
  }
  if (teamType == CardTeamType::MainTeam) AddPlayerProperty();
  InitDataCommon(id, level, ai, GetFightPower().scalarL(), difficulty);
  if (card && card->m_buffs) m_birthBuffId = *card->m_buffs;
}

void MonsterData::TakeCardRecord(int cardID, const CCard& card, const ResCardMonsterModel* model) {
  m_skillOld = card.m_skillOld;
  m_skillNew = card.m_skillNew;
  if (card.m_skillAdjust) {
    m_skillAdjustData->Init(cardID, *card.m_skillAdjust, card.m_damageAdjust);
  } else {
    m_skillAdjustData->Init(CSCallLua::CardSkillSys_GetSkillAdjust(cardID));
  }
  if (card.m_Attributes && card.m_Attributes->count() > 0) {
    SetAttributeByLua(*card.m_Attributes);
    SetLocalAttribute();
  } else if (model) {
    SetAttributeByConfig(*model);
  }
}

void MonsterData::SetAttributeDefaultValue(bool isCard) {
  for (const auto* attribute : catalogue().GetAttributeDefaultValue()) {
    SetValue(attribute->m_attribType, ValueType::Original,
             isCard ? attribute->m_cardDefaultValue : attribute->m_monsterDefaultValue);
  }
}

void MonsterData::SetServerAttributeData(const FightAttrs* actorAttrs, const FightAttrs* overallAttrs) {
  for (const FightAttrs* list : {actorAttrs, overallAttrs}) {
    if (!list) continue;
    for (const Ptr<FightAttr>& given : *list) {
      if (const auto* attribute = catalogue().GetAttributeTypeMapData(given->id))
        SetValue(attribute->m_attribType, ValueType::Original, attribute->m_serverAttribRatio * given->val);
    }
  }
}

void MonsterData::SetAttributeByLua(const ScriptTable& attributes) {
  for (const auto& [serverID, attribute] : catalogue().GetAttributeIDToDataMap()) {
    if (!attribute->m_isPrewarAttrib) continue;
    if (const auto given = as<ScriptTable>(boxed(attributes.get(serverID))))
      SetValue(attribute->m_attribType, ValueType::Original, VInt(given->get<int64_t>("value", 0)));
  }
}

void MonsterData::SetLocalAttribute() {
  for (const auto* attribute : catalogue().GetLocalInitAttribList()) ApplyTableValue(*attribute, nullptr);
}

void MonsterData::SetCardLocalAttribute1(const ResCardMonsterModel& model) {
  for (const auto* attribute : catalogue().GetLocalInitAttribList()) ApplyTableValue(*attribute, &model);
}

void MonsterData::SetAttributeByConfig(const ResCardMonsterModel& model) {
  for (const auto& [serverID, attribute] : catalogue().GetAttributeIDToDataMap()) {
    if (attribute->m_isPrewarAttrib) ApplyTableValue(*attribute, &model);
  }
}

void MonsterData::ApplyTableValue(const AttributeTypeMapData& attribute, const ResCardMonsterModel* model) {
  const VInt base = GetAttributeValue(attribute.m_attribType, ValueType::Original);
  SetValue(attribute.m_attribType, ValueType::Original, attribute.ApplyTableValue(base, *resMonsterAttrData, model));
}

void MonsterData::AddAttributeByPropertyDictionary(const OrderedMap<PropertyTypeEnum, VInt>& properties) {
  for (const auto& [property, value] : properties) {
    if (const auto* attribute = catalogue().GetAttributeTypeMapData(static_cast<int>(property)))
      AddAttrValue(attribute->m_attribType, ValueType::Original, value);
  }
}

void MonsterData::AddPlayerProperty() { AddAttributeByPropertyDictionary(CSCallLua::CS2LUA_GetPlayerProerpties()); }

void MonsterData::CopyFromData(const MonsterData& other) {
  // Current values have no base value: copying works them out as 0.
  const int32_t absoluteMax = m_absoluteMaxHp(), absolute = m_absoluteHp();
  for (const AttributeTypeMapData& attribute : catalogue().GetAllAttribList()) {
    SetValue(attribute.m_attribType, ValueType::Original,
             other.GetAttributeValue(attribute.m_attribType, ValueType::Original));
  }
  SetAbsoluteMaxHp(absoluteMax);
  SetAbsoluteHp(absolute);
  FillCurrentValues();
  static_cast<MonsterConduct&>(*this) = other;
  m_shape = other.m_shape;
}

VInt MonsterData::GetFightPower() const {
  return catalogue().GetFightPower([this](Type type) { return GetAttributeValue(type, ValueType::Original); });
}

}  // namespace brelm

// What CFightInfoSys does for tactic skills, equipment skills and summoned pets.
#include "actors/components/ActorController.h"
#include "actors/creation/CreateActorParam.h"
#include "actors/data/MonsterCreatureTemplateMgr.h"
#include "battle/Fight.h"
#include "battle/statistics/CFightInfoSys.h"
#include "battle/teams/BattleTeamMgr.h"
#include "combat/skills/SkillKey.h"
#include "combat/skills/combos/ActorComboComponent.h"
#include "combat/skills/combos/ComboConditionChecker.h"
#include "engine/base/SharedLogic.h"
#include "engine/script/ScriptTable.h"
#include "schema/tables/skills.h"
#include "tables/TableHelper.h"

namespace brelm {

namespace {

// The gauge value grows by the rate and is held between zero and the maximum; the value's id also
// tells which combo condition is the price of the tactic skill.
constexpr CreatureAttributeType kGaugeMax{58}, kGaugeValue{60}, kGaugeRate{62};

/// One of the two skills that a card has beside its own.
struct ExtraSkill {
  const char* key;
  // A pointer to the list inside the card's creation data, so the same methods serve both skills;
  // the list's first id is the combo.
  List<int> CreateCardParam::* combos;

  // Counts by card id and ignores casts under another key, by other players' actors, or by an
  // actor of mine that is no card.
  void CountCast(BaseSceneActor* actor, std::string_view castKey, OrderedMap<int, int>& casts) const {
    const SharedLogic::ForTheView onlyCounted;
    if (!actor || !actor->m_isMyCard || castKey != key) return;
    if (const auto* card = dynamic_cast<CardActor*>(actor)) ++casts[card->m_cardID];
  }

  /// -1 when the card has no such skill; none when it is no card of a team.
  std::optional<int> ComboOf(const CardActor* card) const {
    const auto param = card ? as<CreateCardParam>(card->GetCreateActorParamData()) : nullptr;
    if (!param) return std::nullopt;
    const List<int>& ids = (*param).*combos;
    return ids.empty() ? -1 : ids.front();
  }

  // Card 12 with combo 340, cast three times, gives "12,340,3;". A card without the skill shows -1
  // as its combo, and one the team no longer finds is left out.
  std::string CastsAsText(const OrderedMap<int, int>& casts) const {
    std::string text;
    for (const auto& [cardID, count] : casts) {
      if (const auto combo = ComboOf(BattleTeamMgr::Instance()->GetCardByCardID(cardID)))
        text += concat(cardID, ',', *combo, ',', count, ';');
    }
    return text;
  }

  /// Writes combo and cooldown, and answers with the card; null when nothing was written.
  CardActor* Describe(int cardID, int64_t rid, ScriptTable& table) const {
    // Only when both ids are zero is the hero meant; one of them being set is enough to look the
    // card up.
    CardActor* card = cardID != 0 || rid != 0 ? BattleTeamMgr::Instance()->GetCardByCardID(cardID, rid)
                                              : Fight::Actors().GetHeroPlayer();
    const auto combo = ComboOf(card);
    // Everything is checked before the first write, so null means an untouched table. The monster
    // data is not used here, but the tactic query reads the gauge from it without asking again.
    if (!combo || !card->GetMonsterData()) return nullptr;
    const auto& skills = card->comboComponent;
    table.set("comboID", *combo);
    // Time left below zero is reported as zero, and a card without a combo component reports zero
    // for both times.
    table.set("cdLeft", skills ? VInt::Max(skills->GetComboCDLeft(key), VInt::zero).scalari() : 0);
    table.set("cd", skills ? skills->GetComboCD(key).scalari() : 0);
    return card;
  }
};

constexpr ExtraSkill kTacticSkill{SkillKey::Tactic, &CreateCardParam::m_tacticsCombos1};
constexpr ExtraSkill kEquipmentSkill{SkillKey::Equipment, &CreateCardParam::m_equipmentCombosl};

}  // namespace

// With a value of 90, a rate of 5, a step of 2 and a maximum of 95, the sum of 100 is cut to 95. A
// negative rate would drain the gauge no further than zero.
void CFightInfoSys::UpdateTacTicSkillValue1(VInt deltaTime) {
  for (const CardActor* card : BattleTeamMgr::Instance()->GetAllPlayerMainCards()) {
    const Ptr<CreatureData>& data = card->GetCreatureData();
    if (!data) continue;
    const VInt value = data->GetTotal(kGaugeValue) + data->GetTotal(kGaugeRate) * deltaTime;
    // The result goes into the total itself because the next step reads that total as its starting
    // point.
    data->SetAttrValue(kGaugeValue, CreatureAttributeValueType::Total,
                       VInt::Clamp(value, VInt::zero, data->GetTotal(kGaugeMax)));
  }
}

void CFightInfoSys::HandleCastSkill1(BaseSceneActor* actor, std::string_view skillKey, int) {
  kTacticSkill.CountCast(actor, skillKey, m_level.m_tacticSkillTimes1);
}

void CFightInfoSys::HandleCastEquipmentSkill(BaseSceneActor* actor, std::string_view skillKey, int) {
  kEquipmentSkill.CountCast(actor, skillKey, m_level.m_equipmentSkillTimesl);
}

std::string CFightInfoSys::GetTacticSkillCastTimes1() const {
  return kTacticSkill.CastsAsText(m_level.m_tacticSkillTimes1);
}

std::string CFightInfoSys::GetEquipmentSkillCastTimes() const {
  return kEquipmentSkill.CastsAsText(m_level.m_equipmentSkillTimesl);
}

void CFightInfoSys::GetTacticInfoByCardID1(int cardID, int64_t rid, const Ptr<ScriptTable>& tb) const {
  // A card that comes back has monster data and a combo, which is why both are used below without
  // a check.
  const CardActor* card = kTacticSkill.Describe(cardID, rid, *tb);
  if (!card) return;
  const int costType = static_cast<int>(ComboConditionType::AttributeValue);
  tb->set("maxValue", card->GetMonsterData()->GetTotal(kGaugeMax).scalari());
  tb->set("curValue", card->GetMonsterData()->GetTotal(kGaugeValue).scalari());
  // The price is that of the combo's first step. Where the table has no row for the combo, it is
  // zero.
  tb->set("consume", GetComboConsumeByAttrType1(*kTacticSkill.ComboOf(card), 1, costType).scalari());
}

void CFightInfoSys::GetEquipementSkillByCardID1(int cardID, int64_t rid, const Ptr<ScriptTable>& tb) const {
  kEquipmentSkill.Describe(cardID, rid, *tb);
}

// The first fitting condition decides. Its first parameter names an attribute and its second is
// the price: {7, 300} costs 300 if attribute 7 maps to the gauge value. Without a fitting
// condition the price is zero.
VInt CFightInfoSys::GetComboConsumeByAttrType1(int comboId, int comboIndex, int attributeType) {
  const auto row = TableHelper::GetResCombo(comboId, comboIndex);
  if (!row) return VInt::zero;
  for (const auto& condition : row->condition) {
    if (condition->type != attributeType || condition->intParam.count() < 2) continue;
    const auto* attribute = MonsterCreatureTemplateMgr::Instance()->GetAttributeTypeMapData(condition->intParam[0]);
    if (attribute && GetAttributeSpecialType(attribute->m_attribType) == kGaugeValue) return condition->intParam[1];
  }
  return VInt::zero;
}

// ---- Pets

void CFightInfoSys::AddPetActor1(int64_t serailID, VInt stayTime, VInt leaveTime, const std::string& leaveSkillKey) {
  // Both times are kept as points in battle time: at 100, a stay of 10 and a leave of 2 give the
  // leave skill at 110 and the removal at 112. Adding the same id again replaces its times.
  const VInt endOfStay = Fight::Time() + stayTime;
  m_level.pets[serailID] = {endOfStay, endOfStay + leaveTime, leaveSkillKey};
}

void CFightInfoSys::UpdatePetActor1() {
  const VInt now = Fight::Time();
  for (auto& [serialID, stay] : m_level.pets) {
    // Removal is tested first, so a pet whose two times have both passed by this update goes
    // without casting its leave skill.
    if (now >= stay.removalTime) {
      Fight::Creator().Destroy(serialID);
      m_level.pets.remove(serialID);
    } else if (stay.leaveSkillTime > VInt::zero && now >= stay.leaveSkillTime) {
      // The negative time marks the skill as dealt with, since only times above zero are
      // considered; otherwise it would be cast on every update until the removal.
      stay.leaveSkillTime = VInt::negativeOne;
      const SceneActor* pet = Fight::ActorByID(serialID);
      if (pet && pet->m_ActorController) pet->m_ActorController->CastSkill(stay.leaveSkillKey, false, true);
    }
  }
}

}  // namespace brelm

/*
 * Lets scripts read the hero's skills, cooldowns, rage and guard, and cast combos or change the
 * rage. Calls first settle whom they concern: hero() for the player's actor, ownCard for a card by
 * its number, heroAutoCast for the driver when the hero is a vehicle. Where that actor or one of
 * its components is missing, most queries answer with a neutral value such as 0, -1 or false, so
 * scripts need not ask first whether a hero is there. registerWrapSkills is the way in and adds
 * the names in three groups.
 */
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorController.h"
#include "actors/data/MonsterCreatureTemplateMgr.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/CardActor.h"
#include "actors/states/ActorStateType.h"
#include "battle/display/SceneActorShowCtrlSys.h"
#include "battle/teams/BattleTeamMgr.h"
#include "combat/damage/reactions/DamageState.h"
#include "combat/damage/reactions/HitFloating.h"
#include "combat/damage/specials/ActorDriveComponent.h"
#include "combat/damage/state/ActorPABodyComponent.h"
#include "combat/damage/state/ActorRageComponent.h"
#include "combat/skills/ActiveSkillData.h"
#include "combat/skills/CSkill.h"
#include "combat/skills/ExSkillFormulaMgr.h"
#include "combat/skills/combos/ActorAutoCastComboComponent.h"
#include "combat/skills/combos/ActorComboComponent.h"
#include "combat/skills/combos/ComboConditionChecker.h"
#include "combat/skills/team/CombineSkillMgr.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "lua/interface/Families.h"
#include "lua/interface/battle/Hero.h"
#include "schema/tables/skills.h"
#include "tables/TableHelper.h"
#include "ui/BrelmUITools.h"
#include "ui/windows/ViewChores.h"

/// What the battle window shows of the hero's skills, gauges and guard, and the few ways to drive them.
namespace brelm {
namespace {

// Null is a normal answer for a card that can't be found, so callers test the result before use.
CardActor* ownCard(int cardID) { return BattleTeamMgr::Instance()->GetCardByCardID(cardID); }

// ---- Skills and combos

ActorComboComponent* heroCombos() { return hero() ? hero()->comboComponent.get() : nullptr; }

// Auto-cast combos belong to whoever does the fighting: for a driven vehicle that is its driver,
// not the vehicle itself.
ActorAutoCastComboComponent* heroAutoCast() {
  SceneActor* caster = hero();
  // The step to the driver may leave caster null, which is why it is tested a second time in the
  // return.
  if (caster && caster->IsVehicle() && caster->driveComponent->m_isDriving)
    caster = caster->driveComponent->m_driverActor;
  return caster ? caster->autoCastComboComponent.get() : nullptr;
}

int GetHeroSkillLevel(int site) {
  if (!hero()) return 0;
  const Ptr<ActiveSkillData>& skills = hero()->GetMonsterData()->m_activeSkillData;
  // The two fallbacks differ: no hero gives level 0, but a hero without active skill data counts
  // as level 1.
  return skills ? skills->GetSkillLevelBySite(site) : 1;
}

bool GetCardSkillIsActiveByBeginID(int cardID, int beginID) {
  const CardActor* card = ownCard(cardID);
  const MonsterData* data = card ? card->GetMonsterData().get() : nullptr;
  // A skill counts as active from level 1 on; a missing card, missing monster data or missing
  // skill data gives false like level 0.
  return data && data->m_activeSkillData && data->m_activeSkillData->GetSkillLevelByBegin(beginID) > 0;
}

// The answer -1 covers both an actor that is casting nothing and one that lacks the components for
// it.
int GetCSkillId(const Ptr<SceneActor>& actor) {
  // Both components have to be present, although only the fight logic is asked for the skill.
  const bool canCast = actor->attributeComponent && actor->fightLogicComponent;
  const Ptr<CSkill> skill = canCast ? actor->fightLogicComponent->CurSkill() : nullptr;
  return skill ? skill->m_id : -1;
}

Value GetActorAllSkillInfo(const Ptr<SceneActor>& actor, const std::string& key) {
  const auto rows = actor->comboComponent ? actor->comboComponent->GetComboListByKey(key) : List<Ptr<ResCombo>>();
  // An actor without combos and a key without rows both give an empty Value instead of an empty
  // list, so the script has one case to test.
  return rows.empty() ? Value() : toValue(rows);
}

void ActorCastSkillCombo(SceneActor* actor, const Ptr<ResCombo>& row, bool isRelease) {
  if (actor && actor->comboComponent) actor->comboComponent->ForceToPlayCombo(row, isRelease);
}

/// Scripts count from 1.
void AutoCastHeroCombo(int comboNumber) {
  // Number 3 becomes index 2. GetHeroEXComboIdx hands out its index as it stands, with no 1 added,
  // so mind the difference when passing one to the other.
  if (hero()) hero()->HandleAutoCastCombo(/*isStart=*/true, comboNumber - 1);
}

void HandleSkillByCardID(int cardID, bool isRelease, const std::string& key) {
  const CardActor* card = ownCard(cardID);
  // The card's rage process has to reach 1. At 0.9 the call is dropped, and the script gets no
  // sign of it.
  if (card && card->GetRageProcess() >= 1 && card->m_ActorController)
    card->m_ActorController->CastSkill(key, isRelease);
}

// The match is exact, so 'a' is not 'A'. A letter without an entry falls through to the empty name
// at the end; a new key needs its own pair in the table.
const char* iconOfKey(char key) {
  constexpr std::pair<char, const char*> kIcons[] = {
      {'A', "skillIcon_fuben_newpugong"}, {'B', "skillIcon_fuben_newxugong"}, {'D', "skillIcon_skillnewkalvoren"},
      {'G', "skillIcon_skill_newgedang"}, {'N', "skillIcon_skill_shanbi"},    {'O', "skillIcon_skill_EX"}};
  for (const auto& [known, icon] : kIcons) {
    if (known == key) return icon;
  }
  return "";
}

/// The hint of a combo: an icon for each key, in a centred row.
void SetCombo(const Ptr<Transform>& row, const std::string& keys) {
  constexpr float kSpacing = 50;
  // The lambda borrows keys by reference, so it must not be kept beyond this call.
  const auto showKey = [&](int index, const Ptr<Transform>& item) {
    BrelmUITools::LoadUISpriteNew(BrelmUITools::GetTrans(item, "icon"), iconOfKey(keys[index]), "skillIcon");
  };
  // The keys "AAB" make three items: 0 and 1 get the icon of 'A', 2 gets that of 'B'. An empty
  // text asks for a row of 0 items.
  ViewChores::SetItemsCentered(row, kSpacing, static_cast<int>(keys.size()), /*dir=*/0, showKey);
}

void registerCombos(WrapBuilder& wrapSys) {
  using Key = const std::string&;
  // Without combos the full cooldown reads 0 but the time left reads negative one, so a missing
  // hero isn't taken for a cooldown that has run out.
  wrapSys
      .function(
          "GetHeroSkillCD", +[](Key chain) { return heroCombos() ? heroCombos()->GetComboCD(chain).scalar() : 0.f; })
      .function(
          "GetHeroSkillCDLeft",
          +[](Key chain) { return heroCombos() ? heroCombos()->GetComboCDLeft(chain) : VInt::negativeOne; })
      .function("GetHeroSkillLevel", &GetHeroSkillLevel)
      .function("GetCardSkillIsActiveByBeginID", &GetCardSkillIsActiveByBeginID)
      .function("ChangeCardSkill", forwarded<&BattleTeamMgr::ChangeCardSkill>)
      .function("GetCSkillId", &GetCSkillId)
      .function("GetActorAllSkillInfo", &GetActorAllSkillInfo)
      .function("ActorCastSkillCombo", &ActorCastSkillCombo)
      .function(
          "GetHeroAutoCastComboCount", +[] { return heroAutoCast() ? heroAutoCast()->GetComboCount() : 0; })
      .function(
          "GetHeroEXComboIdx", +[] { return heroAutoCast() ? heroAutoCast()->m_exComboIdx : -1; })
      .function("AutoCastHeroCombo", &AutoCastHeroCombo)
      .function("HandleSkillByCardID", &HandleSkillByCardID)
      .function("SetCombo", &SetCombo)
      .function(
          "GetExSkillValue",
          +[](int id, int x) { return ExSkillFormulaMgr::GetExSkillFormulaValue(id, x, VInt::zero).scalar(); });
}

// ---- Rage

float RageProgressOf(SceneActor* actor) {
  // A missing actor and a missing gauge both read as 0, the same as an empty gauge.
  return actor && actor->RageComponent ? actor->RageComponent->GetRageProcess() : 0;
}
void AddRageComponentValue(const Ptr<SceneActor>& actor, int value) {
  if (actor->RageComponent) actor->RageComponent->AddRageValue(value);
}
void ClearActorRage(int cardID) {
  CardActor* card = ownCard(cardID);
  if (!card) return;
  card->HandleClearRage();
  // Sent after the clearing, so that a handler which looks at the card finds the new state; the
  // boxed 0 carries the new value along.
  EventSys::AddEventNow(EEventType::UI_Msg_UpdatePlayerRage, card, box(0));
}
void EnsureStageRageInStep(float step) {
  // A hero has to exist here, unlike in most neighbours; a hero without a rage gauge is passed
  // over.
  if (const auto& rage = required(hero()).RageComponent) rage->EnsureStageRageInStep(step);
}
bool CheckCanCastCombineSkill() {
  const Ptr<BattleTeamMgr> teams = BattleTeamMgr::Instance();
  // Without team data for the own player the answer is true and the manager isn't asked. The check
  // leaves rage out, so true doesn't mean that there is enough of it.
  return !teams->GetTeamData(ownRid()) || CombineSkillMgr::Instance()->CanCastCombineSkill(
                                              heroPlayer(), teams->GetAllCards(), /*checkRageEnough=*/false);
}

void registerRage(WrapBuilder& wrapSys) {
  // The first two names share one function. Even GetHeroRageProgress takes its actor from the
  // script and doesn't look up the hero.
  wrapSys.function("GetHeroRageProgress", &RageProgressOf)
      .function("GetRageProcess", &RageProgressOf)
      .function("AddRageComponentValue", &AddRageComponentValue)
      .function("ClearActorRage", &ClearActorRage)
      .function("EnsureStageRageInStep", &EnsureStageRageInStep)
      .function("CheckCanCastCombineSkill", &CheckCanCastCombineSkill)
      .function("GetCurrentCombineSkillRage", forwarded<&CombineSkillMgr::GetCurrentCombineSkillRage>)
      .function("GetCurrentCombineSkillRageProgress", forwarded<&CombineSkillMgr::GetCurrentCombineSkillRageProgress>)
      .function("SetCombineSkillRage", forwarded<&CombineSkillMgr::SetCombineSkillRage>)
      .function("FillCombineValue", forwarded<&CombineSkillMgr::FillCombineValue>)
      .function("HeroIsInCombineSkill", +[] { return heroAttributes() && heroAttributes()->IsInCombineSkill; });
}

// ---- Guard, dodge and armour

int GetHeroCurrentBlockValue() {
  return hero() && hero()->GetCreatureData() ? hero()->GetCreatureData()->m_blockValue().scalari() : 0;
}

// Reads the price of a dodge from the conditions of its combo row: the first condition on the
// block attribute decides. If its parameters are {id, 30} and id maps to MaxBlockValue, the result
// is 30.
int GetDodgeSkillNeedBlockValue() {
  constexpr int kDodgeCombo = 104;
  const Ptr<ResCombo> dodge = TableHelper::GetResCombo(kDodgeCombo, 1);
  if (!dodge) return 0;
  for (const auto& condition : dodge->condition) {
    // The first parameter names the attribute and the second the amount, so a condition with fewer
    // than two can't be read and is skipped.
    if (condition->type != ComboConditionType::AttributeValue || condition->intParam.count() < 2) continue;
    const auto* attribute = MonsterCreatureTemplateMgr::Instance()->GetAttributeTypeMapData(condition->intParam[0]);
    if (attribute && attribute->m_attribType == CreatureAttributeType::MaxBlockValue) return condition->intParam[1];
  }
  // A dodge without such a condition costs 0, the same answer as for a missing row.
  return 0;
}

void SetOutPressBlockSuc(bool isSuccess) {
  // The flag lies on the hero's attributes, where isSuccessBlock reads it back. Without a hero the
  // write is dropped and the read gives false.
  if (heroAttributes()) heroAttributes()->m_isBlockSuccess = isSuccess;
}
bool CheckSlienceInControll(int level) {
  return heroAttributes() &&
         heroAttributes()->m_actorStateSnapshot.CheckInControll(EActorControllState::C_Slience, level);
}

bool CheckCanGuideSkill() {
  const CardActor* card = heroPlayer();
  if (SceneActorShowCtrlSys::Instance()->GetIsBossComingState() || !card) return false;
  // Only a controller that is there and has its input disabled refuses; a card without a
  // controller passes this step.
  if (card->m_ActorController && card->m_ActorController->m_disableInput) return false;
  return !heroAttributes()->m_actorStateSnapshot.CheckInControll(EActorControllState::C_BuffUnControl) &&
         card->StateType != ActorStateType::Skill && card->StateType != ActorStateType::Damage;
}

// The pointer itself is the answer for isHitFloating: null means that the hero isn't floating.
// CheckCanRollUp goes on to ask the object.
const HitFloating* heroFloating() { return heroPlayer() ? DamageState::FloatingOf(heroPlayer()) : nullptr; }

bool GetActorIsInSurperArmor(const Ptr<SceneActor>& attacker, const Ptr<SceneActor>& defender, int damageLevel) {
  const auto &attack = attacker->attributeComponent, &defence = defender->attributeComponent;
  // The comparison is strict: if the damage level and the attacker's bonus add up to 50, a defence
  // of 51 holds but one of 50 doesn't. Missing attributes on either side give false.
  return attack && defence && VInt(damageLevel) + attack->m_superArmorBreakAdd() < defence->m_totalSuperArmorDefense();
}

Value GetActorPABodyStarIDs(SceneActor* actor) {
  return actor && actor->PABodyComponent ? toValue(actor->PABodyComponent->GetStarIDs()) : Value();
}
Ptr<PABodyStateInfo> GetCurStateInfo(SceneActor* actor) {
  // Monster data has to be present as well, although only the body component is asked.
  return actor && actor->PABodyComponent && actor->GetMonsterData() ? actor->PABodyComponent->GetCurStateInfo()
                                                                    : nullptr;
}

void registerDefence(WrapBuilder& wrapSys) {
  wrapSys.function("GetHeroCurrentBlockValue", &GetHeroCurrentBlockValue)
      .function("GetDodgeSkillNeedBlockValue", &GetDodgeSkillNeedBlockValue)
      .function(
          "isSuccessBlock", +[] { return heroAttributes() && heroAttributes()->m_isBlockSuccess; })
      .function("SetOutPressBlockSuc", &SetOutPressBlockSuc)
      .function(
          "CanEnterAntiSkill", +[] { return heroAttributes() && heroAttributes()->m_canEnterAntiSkil; })
      .function("CheckSlienceInControll", &CheckSlienceInControll)
      .function("CheckCanGuideSkill", &CheckCanGuideSkill)
      .function(
          "CheckCanRollUp", +[] { return heroFloating() && heroFloating()->CanRollUp(); })
      .function(
          "isHitFloating", +[] { return heroFloating() != nullptr; })
      .function("GetActorIsInSurperArmor", &GetActorIsInSurperArmor)
      .function("GetActorPABodyStarIDs", &GetActorPABodyStarIDs)
      .function("GetCurStateInfo", &GetCurStateInfo);
}

}  // namespace

void registerWrapSkills(WrapBuilder& wrapSys) {
  registerCombos(wrapSys);
  registerRage(wrapSys);
  registerDefence(wrapSys);
}

}  // namespace brelm

/*
 * Turns questions about cards, teams, skills, weapons and mounts into calls of script functions,
 * and the answers into C++ values. Ask takes the script system, the function, the value to return
 * without an answer, and then the arguments. AskTable gives a table or null, which Fields reads by
 * name, and Tell expects nothing back. The type in angle brackets spells out the call: arguments
 * first, result last, while a leading ltb has no argument of its own at the call. Nothing is
 * cached here.
 */
#include "lua/calls/CardCalls.h"

#include "actors/data/CCard.h"
#include "actors/equipment/WeaponCreateParam.h"
#include "lua/calls/Ask.h"
#include "math/VInt.h"

namespace brelm::CSCallLua {
namespace {

// How many genes GetFightMountData reads, and so the length of the list it hands out.
constexpr int kMountGenes = 6;
// Fills the place of a gene that the scripts leave out, so that later genes keep their positions.
constexpr int kDefaultGene = 101101;

// A missing table becomes a null card rather than an empty record, so callers have to check for
// null.
Ptr<CCard> makeCard(const Ptr<ScriptTable>& table) { return table ? make<CCard>(table) : nullptr; }

}  // namespace

// ---- Cards

Ptr<CCard> CardSys_GetCardByID(int cardId) { return makeCard(AskTable<ltb_i_o>("CardSys", "GetCardByID", cardId)); }
// Reads one field straight from the card's table, which saves building a CCard for a single
// number.
int CardSys_GetCardC1SkillID(int cardId) { return Fields(AskTable<ltb_i_o>("CardSys", "GetCardByID", cardId))["c1"]; }
int CardSys_GetCardIdByMonsterId(int monsterId) {
  // Monster 0 is answered here with 0; the scripts are not called for it.
  return monsterId ? Ask<i_i>("CardSys", "GetCardIdByMonsterId", 0, monsterId) : 0;
}
int CardSys_GetCurHeroLevelByID(int cardId) {
  return cardId ? Ask<i_i>("CardSys", "GetCurHeroLevelByID", 0, cardId) : 0;
}

// ---- Teams

List<Ptr<CCard>> CardSys_GetCardTeam(CardTeamType team) {
  List<Ptr<CCard>> cards;
  // The enum crosses to the scripts as its number, so CardTeamType and the scripts have to number
  // the teams alike.
  const Fields result(AskTable<ltb_i_o>("TacticalSystem", "GetTacticalByTeamType", static_cast<int>(team)));
  // An empty list can therefore mean an empty team or no answer; callers cannot tell which.
  if (!result) return cards;
  // The bound is MaxTeamNum from the system's own table, not a count in the answer.
  EachTable(result.Table("m_memList"), Fields(SystemTable("TacticalSystem"))["MaxTeamNum"],
            [&](const Ptr<ScriptTable>& card) { cards.add(make<CCard>(card)); });
  return cards;
}
CardTeamType TacticalSystem_GetCurTeamType() {
  return static_cast<CardTeamType>(
      Ask<v_i>("TacticalSystem", "GetCurTeamType", static_cast<int>(CardTeamType::MainTeam)));
}
List<int> PlayTeamMgr_GetTeamCardIDList(CardTeamType team) {
  // CountedList may give none; value_or turns that into an empty list, so callers can loop over
  // the result without a check.
  return CountedList(AskTable<ltb_i_o>("PlayTeamMgr", "GetCurTeam", static_cast<int>(team))).value_or(List<int>());
}
// The -1 is cast to the enum only to pass through the function above, which turns it back into an
// int. The scripts receive -1 in place of a team's number.
List<int> PlayTeamMgr_GetCurTeamCardIDList() { return PlayTeamMgr_GetTeamCardIDList(static_cast<CardTeamType>(-1)); }
CardTeamType PlayTeamMgr_GetCurPlayId() {
  // MainTeam is the fallback and -1 the argument. Both are plain ints here, so exchanging them
  // would still compile.
  return static_cast<CardTeamType>(
      Ask<ltb_i_i>("PlayTeamMgr", "GetCurPlayId", static_cast<int>(CardTeamType::MainTeam), -1));
}

// ---- Skills of two heroes together

List<int> TacticalSystem_GetAssistCardsForCombine(CardTeamType team) {
  return CountedList(AskTable<ltb_i_o>("TacticalSystem", "GetCardIdListForCombine", static_cast<int>(team)))
      .value_or(List<int>());
}
bool CheckNeedShowCombineIcon(int cardId) {
  return Ask<ltb_i_b>("TacticalSystem", "IfCombineSkillNeedShow", false, cardId);
}
int GetCombineSkillIDByCardID(int cardId) {
  return Ask<ltb_i_i>("TacticalSystem", "GetCombineSkillIDByCardID", 0, cardId);
}

// ---- Skills

int CardSkillSys_GetSkillLevel(int cardId, int firstSkill) {
  // Takes the card and a first skill, whereas the next function takes the card and a slot. All are
  // ints, so the compiler does not notice a mix-up.
  return cardId ? Ask<i_i_i>("CardSkillSys", "GetSkillLevel", 0, cardId, firstSkill) : 0;
}
int CardSkillSys_GetSkillLevelBySite(int cardId, int slot) {
  return cardId ? Ask<i_i_i>("CardSkillSys", "GetSkillLevelBySite", 0, cardId, slot) : 0;
}
bool CardSkillSys_CheckIsEXSkill(int cardId, int slot) {
  // For card 0 the && stops before the call, and the answer is false.
  return cardId && Ask<i_i_b>("CardSkillSys", "CheckIsEXSkillBySite", false, cardId, slot);
}
Ptr<ScriptTable> CardSkillSys_GetSkillAdjust(int cardId) {
  return cardId ? AskTable<i_o>("CardSkillSys", "GetSkillAdjust", cardId) : nullptr;
}
Ptr<ScriptTable> CardSkillSys_GetExSkillBuffList(int cardId) {
  return cardId ? AskTable<i_o>("CardSkillSys", "GetExSkillBuffList", cardId) : nullptr;
}

// ---- Weapons

int WeaponSys_GetWeaponDataBySeq(int sequence) {
  return Ask<ltb_i_i>("WeaponSys", "GetWeaponbasicIDBySeq", 0, sequence);
}
WeaponCreateParam WeaponSys_GetWeaponInfoBySeq(int sequence) {
  const Ptr<ScriptTable> weapon = AskTable<ltb_i_o>("WeaponSys", "GetWeaponInfoBySeq", sequence);
  // The basic id and the level must both be there, or the caller gets a default record instead of
  // half a weapon. A table with weaponBasicId but no weaponLevel thus counts as no weapon. Skin
  // and super weapon are not required.
  if (!weapon || !weapon->has("weaponBasicId") || !weapon->has("weaponLevel")) return {};
  const Fields fields(weapon);
  // Designated initializers have to follow the order in which WeaponCreateParam declares its
  // members.
  return {.m_weaponBasicId = fields["weaponBasicId"],
          .m_level = fields["weaponLevel"],
          .m_weaponSkinId = fields["weaponSkin"],
          .m_superWeaponId = fields["superWeapon"]};
}
int WeaponSys_GetLimitCardWeaponID(int cardId) { return Ask<ltb_i_i>("WeaponSys", "GetLimitCardWeaponID", 0, cardId); }
Ptr<ScriptTable> WeaponSys_GetWeaponBySeq(int sequence) {
  return AskTable<ltb_i_o>("WeaponSys", "GetBagWeaponSpecialSkillBySeq", sequence);
}

// ---- Properties and mounts

OrderedMap<PropertyTypeEnum, VInt> CS2LUA_GetPlayerProerpties() {
  OrderedMap<PropertyTypeEnum, VInt> properties;
  const Fields fields(AskTable<ltb_o>("PlayerPropertySystem", "GetPlayerProerpties"));
  // Without this return the loop would add an entry for each type even when there is no answer.
  if (!fields) return properties;
  // Walks the enum by number, both ends included, and uses the same number as the key in the
  // script table. A property numbered outside HP to BLOCKRESTORE is not fetched.
  for (int type = static_cast<int>(PropertyTypeEnum::HP); type <= static_cast<int>(PropertyTypeEnum::BLOCKRESTORE);
       ++type) {
    // The named float decides what the field is converted to before the VInt is made from it.
    const float value = fields[type];
    properties[static_cast<PropertyTypeEnum>(type)] = VInt(value);
  }
  return properties;
}

int GetMountSpeed(int mountId) { return Ask<i_i>("MountsSystem", "GetMountSpeedByID", 0, mountId); }
int GetMountAttrValue(int attributeType) {
  return Ask<i_i>("MountsSystem", "GetFightMountAttrValue", 0, attributeType);
}
// The gene list has three outcomes: none when the scripts or the function are missing, an empty
// list when the function names no genes, and otherwise six entries.
LuaMonuntData GetFightMountData(int cardId) {
  const Ptr<CLuaSystemManager>& lua = CLuaSystemManager::InstanceIfExists();
  // Looks the function up before calling it, because AskTable's null alone would not tell a
  // missing function from an empty answer.
  if (!lua || !lua->GetLuaSysFunction<ltb_i_o>("MountsSystem", "GetFightMountDataForCS")) return {};
  const Fields fields(AskTable<ltb_i_o>("MountsSystem", "GetFightMountDataForCS", cardId));
  LuaMonuntData mount{.mountID = fields["mountID"],
                      .excelID = fields["excelID"],
                      .speciesID = fields["speciesID"],
                      .geneList = List<int>(),
                      .suitGene = fields["suitGene"]};
  if (const Ptr<ScriptTable> genes = fields.Table("geneList")) {
    // Script lists start at 1, hence 1 to 6. If only places 1 and 3 are filled, the result is the
    // first gene, 101101, the third gene, and then 101101 three times.
    for (int i = 1; i <= kMountGenes; ++i) mount.geneList->add(genes->get(i, kDefaultGene));
  }
  return mount;
}
void MountRideAttributeChange(const List<VInt>& changes) {
  // The whole list crosses as one object, which is the single o in the signature.
  Tell<ltb_o_v>("MountsSystem", "RideAtributeChange", toValue(changes).object());
}

// ---- Practice and the rest

Ptr<CCard> FreePractice_GetSelfTeamCardByID(int cardId) {
  return makeCard(AskTable<ltb_i_o>("FreePracticeSys", "GetSelfCardInfoByID", cardId));
}
Ptr<CCard> FreePractice_GetEnemyTeamCardByID(int cardId) {
  return makeCard(AskTable<ltb_i_o>("FreePracticeSys", "GetEnemyCardInfoByID", cardId));
}
int64_t FreePractice_GetEnemyRid() { return Ask<v_l>("FreePracticeSys", "GetEnemyRid", 0); }

int DropSys_GetDropNumByID(int dropId) { return Ask<i_i>("DropSys", "GetDropNumByID", -1, dropId); }
int RakaiMettleSys_GetBattleParam(const std::string& key) {
  return Ask<s_i>("RakaiMettleSys", "CS_GetBattleParam", -1, key);
}

}  // namespace brelm::CSCallLua

#pragma once
#include <optional>
#include <string>

#include "Ground.h"
#include "schema/enums/CardTeamType.h"
#include "schema/enums/PropertyTypeEnum.h"

namespace engine {
class ScriptTable;
}

namespace brelm {

class CCard;
class VInt;
struct WeaponCreateParam;

/// The player's heroes with their teams, skills, weapons and mounts. Card 0 is no card: it has no level and no skills.
namespace CSCallLua {

// ---- Cards. Each is a new record that the caller may keep or change.
/// None also while no game runs.
Ptr<CCard> CardSys_GetCardByID(int cardId);
/// The first skill of the card.
int CardSys_GetCardC1SkillID(int cardId);
int CardSys_GetCardIdByMonsterId(int monsterId);
int CardSys_GetCurHeroLevelByID(int cardId);

// ---- Teams
List<Ptr<CCard>> CardSys_GetCardTeam(CardTeamType team);
CardTeamType TacticalSystem_GetCurTeamType();
List<int> PlayTeamMgr_GetTeamCardIDList(CardTeamType team);
List<int> PlayTeamMgr_GetCurTeamCardIDList();
CardTeamType PlayTeamMgr_GetCurPlayId();

// ---- Skills of two heroes together
List<int> TacticalSystem_GetAssistCardsForCombine(CardTeamType team);
bool CheckNeedShowCombineIcon(int cardId);
int GetCombineSkillIDByCardID(int cardId);

// ---- Skills
int CardSkillSys_GetSkillLevel(int cardId, int firstSkill);
int CardSkillSys_GetSkillLevelBySite(int cardId, int slot);
/// The slot holds an extra skill.
bool CardSkillSys_CheckIsEXSkill(int cardId, int slot);
Ptr<ScriptTable> CardSkillSys_GetSkillAdjust(int cardId);
Ptr<ScriptTable> CardSkillSys_GetExSkillBuffList(int cardId);

// ---- Weapons, by their sequence numbers in the bag
/// The basic id.
int WeaponSys_GetWeaponDataBySeq(int sequence);
WeaponCreateParam WeaponSys_GetWeaponInfoBySeq(int sequence);
/// The weapon of a card that cannot carry another.
int WeaponSys_GetLimitCardWeaponID(int cardId);
/// Its special skills.
Ptr<ScriptTable> WeaponSys_GetWeaponBySeq(int sequence);

// ---- The player's own properties; either all of them or, without an answer, none
OrderedMap<PropertyTypeEnum, VInt> CS2LUA_GetPlayerProerpties();

// ---- Mounts
struct LuaMonuntData {
  int mountID = 0;
  /// Its row in the table of mounts.
  int excelID = 0;
  int speciesID = 0;
  /// Always six, unless the scripts name no genes at all.
  std::optional<List<int>> geneList;
  int suitGene = 0;
};
int GetMountSpeed(int mountId);
int GetMountAttrValue(int attributeType);
LuaMonuntData GetFightMountData(int cardId);
void MountRideAttributeChange(const List<VInt>& changes);

// ---- Practice against another player's team
Ptr<CCard> FreePractice_GetSelfTeamCardByID(int cardId);
Ptr<CCard> FreePractice_GetEnemyTeamCardByID(int cardId);
int64_t FreePractice_GetEnemyRid();

// ---- -1 where the scripts cannot say
int DropSys_GetDropNumByID(int dropId);
int RakaiMettleSys_GetBattleParam(const std::string& key);

}  // namespace CSCallLua
}  // namespace brelm

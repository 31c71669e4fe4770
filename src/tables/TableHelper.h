#pragma once
#include <string>
#include <string_view>

#include "records/Record.h"

namespace brelm_resource {
struct ResBeHitDir;
struct ResBuff;
struct ResBuffEffect;
struct ResCombo;
struct ResDamage;
struct ResExSkillFormula;
struct ResImpostor;
struct ResLevelFunction;
struct ResMonster;
struct ResMonsterModel;
struct ResSkill;
struct ResSkillDetail;
struct ResSkillDisplay;
struct ResSkillLevelUp;
struct ResWeapon;
struct ShowmodelItem;
}  // namespace brelm_resource

namespace brelm {

/// Rows of the tables that battles read most, or none. Each getter remembers its last answer: asking again costs a
/// comparison. Main thread only.
class TableHelper {
 public:
  static Ptr<ResDamage> GetResDamage(int damageID);
  static Ptr<ResSkillLevelUp> GetResSkillLevelUp(int level);
  static Ptr<ResSkill> GetResSkill(int skillID);
  static Ptr<ResSkillDisplay> GetResSkillDisplay(int skillID);
  static Ptr<ResExSkillFormula> GetResExSkillFormula(int ExSkillID);
  static Ptr<ResSkillDetail> GetResSkillDetail(int cardId, int begin);
  static Ptr<ResBeHitDir> GetResBeHitDir(int bear, int skillDir);
  static Ptr<ResMonster> GetResMonster(int id);
  static Ptr<ResWeapon> GetResWeapon(int id);
  static Ptr<ResImpostor> GetResImpostor(int id);
  static Ptr<ResMonsterModel> GetResMonsterModel(int level, int modelQuality, int difficult);
  static Ptr<ResBuff> GetResBuff(int id);
  static Ptr<ResBuffEffect> GetResBuffEffect(int id);
  static Ptr<ResCombo> GetResCombo(int id, int comboIndex);
  static Ptr<ShowmodelItem> GetShowmodelItem(int weaponId, int title);

  /// Attacker and victim alternate within one damage: their levels have an entry each, and a third is the attack's.
  static Ptr<ResLevelFunction> GetResLevelFunction(int level);
  static Ptr<ResLevelFunction> GetAttackResLevelFunction(int level);

  /// The name of a position in its colour. Empty when there is no such position.
  static std::string GetPositionName(int positionID);

  /// What the GPU table says about a device. A score of 0 and a quality of -1 when it says nothing.
  static void GetDeviceCapacity(std::string_view gpuName, std::string_view gpuModel, std::string_view deviceModel,
                                int cpuFrequency, float& gpuScore, int& forceQuality);

  /// Forgets the rows of skills, damage and buffs, for a developer who loads those tables anew.
  static void ClearCache();

  /// Tells who makes content of a row that is named and not there, once.
  static void WarnOfMissing(const std::string& what);
};

}  // namespace brelm

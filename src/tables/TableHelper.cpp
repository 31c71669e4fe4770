/*
 * Answers each getter from a small cache in process-wide state and goes to TableLoader only when
 * the key differs from the remembered one. Most caches are a LastRow, which empties itself when
 * the loader's generation changes. The level rows and the position name are kept by hand in
 * `Levels`, so they are reached through levels(), which makes the same check.
 */
#include "tables/TableHelper.h"

#include "core/text/TextData.h"
#include "schema/tables/attributes.h"
#include "schema/tables/buffs.h"
#include "schema/tables/damage.h"
#include "schema/tables/models.h"
#include "schema/tables/monsters.h"
#include "schema/tables/skill_display.h"
#include "schema/tables/skills.h"
#include "schema/tables/texts.h"
#include "schema/tables/weapons.h"
#include "tables/LastRow.h"

namespace brelm {
namespace {

constexpr int kPositionNameFrame = 11041820;

template <class Table>
using LastById = LastRow<Table, int, int>;

struct LevelRow {
  int level = -1;
  Ptr<ResLevelFunction> row;
};

struct PositionName {
  int id = 0;
  std::string text;
};

/// The caches that have no table of their own to clear them.
struct Levels {
  // Taken anew whenever a `Levels` is built, so the reset in levels() also brings the number up to
  // date.
  uint32_t generation = TableLoader::Generation();
  LevelRow last, before, attack;
  PositionName position;
};

struct Caches {
  // The initial key counts as already asked: id -1 gives no row at once, without a look into the
  // table. With keys of several numbers this holds only when all of them match.
  LastById<ResDamageList> m_lastResDamage{-1};
  LastById<ResSkillLevelUpList> m_lastResSkillLevelUp{-1};
  LastById<ResSkillList> m_lastResSkill{-1};
  LastById<ResSkillDisplayList> m_lastResSkillDisplay{-1};
  LastById<ResExSkillFormulaList> m_lastResExSkillFormula{-1};
  LastRow<ResSkillDetailList, ResSkillDetailID, int, int> m_lastResSkillDetail{-1, -1};
  LastRow<ResBeHitDirList, ResBeHitDirID, int, int> m_lastResBeHitDir{-1, -1};
  LastById<ResMonsterList> m_lastResMonster{-1};
  LastById<ResWeaponList> m_lastResWeapon{-1};
  LastById<ResImpostorList> m_lastResImpostor{-1};
  LastRow<ResMonsterModelList, ResMosterModelID, int, int, int> m_lastResMonsterModel{-1, -1, -1};
  LastById<ResBuffList> m_lastResBuff{-1};
  LastById<ResBuffEffectList> m_lastResBuffEffect{-1};
  LastRow<ResComBoList, ResComboID, int, int> m_lastResCombo{-1, -1};
  // Weapon 0 with title 0 is nobody's.
  LastRow<ResShowmodelList, ShowmodelID, int, int> m_lastShowmodelItem{0, 0};
};

struct Warnings {
  OrderedSet<std::string> told;
};

Caches& caches() { return processState<Caches>(); }

// A reference from here must not be kept beyond the call, as a later call may reset what it refers
// to.
Levels& levels() {
  auto& levels = processState<Levels>();
  if (levels.generation != TableLoader::Generation()) levels = {};
  return levels;
}

Ptr<ResLevelFunction> levelRow(int level) { return TableLoader::Instance()->GetEntry<ResLevelFunctionList>(level); }

// An empty part is found in every text, so an empty `GPUName` or `DeviceModel` in a row rules out
// no device.
bool contains(std::string_view text, std::string_view part) { return text.find(part) != text.npos; }

}  // namespace

Ptr<ResDamage> TableHelper::GetResDamage(int damageID) { return caches().m_lastResDamage.get(damageID); }
Ptr<ResSkillLevelUp> TableHelper::GetResSkillLevelUp(int level) { return caches().m_lastResSkillLevelUp.get(level); }
Ptr<ResSkill> TableHelper::GetResSkill(int skillID) { return caches().m_lastResSkill.get(skillID); }
Ptr<ResSkillDisplay> TableHelper::GetResSkillDisplay(int skillID) {
  return caches().m_lastResSkillDisplay.get(skillID);
}
Ptr<ResExSkillFormula> TableHelper::GetResExSkillFormula(int ExSkillID) {
  return caches().m_lastResExSkillFormula.get(ExSkillID);
}
// Ids below 1 are turned away before the cache, so they do not push out the row it remembers.
Ptr<ResSkillDetail> TableHelper::GetResSkillDetail(int cardId, int begin) {
  return cardId < 1 ? nullptr : caches().m_lastResSkillDetail.get(cardId, begin);
}
Ptr<ResBeHitDir> TableHelper::GetResBeHitDir(int bear, int skillDir) {
  return caches().m_lastResBeHitDir.get(bear, skillDir);
}
Ptr<ResMonster> TableHelper::GetResMonster(int id) { return caches().m_lastResMonster.get(id); }
Ptr<ResWeapon> TableHelper::GetResWeapon(int id) { return caches().m_lastResWeapon.get(id); }
Ptr<ResImpostor> TableHelper::GetResImpostor(int id) { return caches().m_lastResImpostor.get(id); }
// The key begins with the quality, not the level as the parameters do. All three are int, so the
// compiler would not notice a mix-up.
Ptr<ResMonsterModel> TableHelper::GetResMonsterModel(int level, int modelQuality, int difficult) {
  return caches().m_lastResMonsterModel.get(modelQuality, level, difficult);
}
Ptr<ResBuff> TableHelper::GetResBuff(int id) { return caches().m_lastResBuff.get(id); }
Ptr<ResBuffEffect> TableHelper::GetResBuffEffect(int id) { return caches().m_lastResBuffEffect.get(id); }
Ptr<ResCombo> TableHelper::GetResCombo(int id, int comboIndex) { return caches().m_lastResCombo.get(id, comboIndex); }
Ptr<ShowmodelItem> TableHelper::GetShowmodelItem(int weaponId, int title) {
  return caches().m_lastShowmodelItem.get(weaponId, title);
}

// Asked for 10, 12, 10: the first call loads 10 into `last`; the second swaps it to `before` and
// loads 12; the third swaps 10 back and loads nothing. A third level overwrites the older of the
// two, since the swap has just brought that one to the front.
Ptr<ResLevelFunction> TableHelper::GetResLevelFunction(int level) {
  auto& [generation, last, before, attack, position] = levels();
  if (level == last.level) return last.row;
  std::swap(last, before);
  if (level != last.level) last = {level, levelRow(level)};
  return last.row;
}

// Borrows the row from `last` when the level is the same, but never moves the other two entries,
// so the alternation there is not disturbed.
Ptr<ResLevelFunction> TableHelper::GetAttackResLevelFunction(int level) {
  auto& [generation, last, before, attack, position] = levels();
  if (level != attack.level) attack = {level, level == last.level ? last.row : levelRow(level)};
  return attack.row;
}

// Id 0 gives the empty text of the fresh entry without a lookup. An id with no row leaves the
// entry alone and is looked up again next time.
std::string TableHelper::GetPositionName(int positionID) {
  PositionName& last = levels().position;
  if (positionID == last.id) return last.text;
  const auto row = TableLoader::Instance()->GetEntry<ResPositionList>(PositionID(positionID, 1));
  if (!row) return {};
  last = {positionID, row->colorCode + TextData::GetText(kPositionNameFrame, {row->positonName})};
  return last.text;
}

// Both results are set before the first return, so the caller can read them in any case. The first
// row that fits wins, which makes the order of the table matter.
void TableHelper::GetDeviceCapacity(std::string_view gpuName, std::string_view gpuModel, std::string_view deviceModel,
                                    int cpuFrequency, float& gpuScore, int& forceQuality) {
  gpuScore = 0;
  forceQuality = -1;
  if (gpuName.empty() || gpuModel.empty()) return;
  for (const auto& row : TableLoader::Instance()->GetTable<ResGpuCapabilityList>()) {
    // A row with a frequency above 0 is matched by that number alone, and its `DeviceModel` is
    // then ignored.
    const bool isProcessor = row->CPUFreq > 0 ? row->CPUFreq == cpuFrequency : contains(deviceModel, row->DeviceModel);
    if (!isProcessor || !contains(gpuName, row->GPUName) || row->GPUModel != gpuModel) continue;
    gpuScore = row->GPUScore;
    if (row->ForceDeviceQuality > 0) forceQuality = row->ForceDeviceQuality;
    return;
  }
}

void TableHelper::WarnOfMissing(const std::string& what) {
  if (processState<Warnings>().told.add(what)) Log::warning(what);
}

// Puts the keys back to their initial values, so the next get with a real id asks TableLoader
// again. The loader's own tables stay as they are.
void TableHelper::ClearCache() {
  Caches& all = caches();
  all.m_lastResDamage.clear();
  all.m_lastResSkillLevelUp.clear();
  all.m_lastResSkill.clear();
  all.m_lastResSkillDisplay.clear();
  all.m_lastResExSkillFormula.clear();
  all.m_lastResBeHitDir.clear();
  all.m_lastResBuff.clear();
  all.m_lastResBuffEffect.clear();
  all.m_lastResCombo.clear();
  levels().before = levels().attack = {};
}

}  // namespace brelm

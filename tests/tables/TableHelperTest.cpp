/*
 * Checks the helpers that sit on top of the table loader: which answers they remember, how a
 * monster's property is found by name, and how a device is matched to a row of capabilities. The
 * cache tests compare pointers, not contents. A row read again from its file is a new object, so
 * an equal pointer proves that the answer came from memory.
 */
#include "tables/TableHelper.h"

#include "TableFixture.h"
#include "schema/tables/attributes.h"
#include "schema/tables/damage.h"
#include "schema/tables/models.h"
#include "schema/tables/monsters.h"
#include "tables/GenericTableHelper.h"
#include "tables/MonsterProperty.h"

using namespace brelm;

namespace {

class TableHelperTest : public TableFixture {
 protected:
  template <class Table>
  void writeRow(int id) {
    const auto row = make<RowOf<Table>>();
    row->ID = id;
    writeTable<Table>(std::string(Table::kType.name()), {row});
  }
};

TEST_F(TableHelperTest, RemembersTheLastAnswerUntilItsTablesAreReleased) {
  EXPECT_FALSE(TableHelper::GetResDamage(7));
  const size_t errors = TestStage::takeErrors().size();
  EXPECT_GT(errors, 0u);
  EXPECT_FALSE(TableHelper::GetResDamage(7));
  EXPECT_EQ(TestStage::takeErrors().size(), 0u) << "what is not there is remembered too";
  writeRow<ResDamageList>(7);
  writeRow<ResMonsterList>(7);
  writeRow<ResMonsterAttrList>(7);
  // The miss for row 7 is remembered, so without this the damage row just written would not be
  // found.
  TableHelper::ClearCache();
  const auto damage = TableHelper::GetResDamage(7);
  const auto monster = TableHelper::GetResMonster(7);
  const auto attributes = GenericTableHelper<ResMonsterAttr, ResMonsterAttrList>::GetTableItem(7);
  ASSERT_TRUE(damage && monster && attributes);
  // Unloading empties the loader but not the helpers, whose pointers keep their rows alive.
  // ClearCache then forgets the damage row and not the monster; Release makes the helpers forget
  // the monster and the generic rows as well.
  TableLoader::Instance()->UnLoadAllTable();
  EXPECT_EQ(TableHelper::GetResDamage(7), damage);
  TableHelper::ClearCache();
  EXPECT_FALSE(TableHelper::GetResDamage(7) == damage);
  EXPECT_EQ(TableHelper::GetResMonster(7), monster);
  TableLoader::Instance()->Release();
  EXPECT_FALSE(TableHelper::GetResMonster(7) == monster);
  EXPECT_FALSE((GenericTableHelper<ResMonsterAttr, ResMonsterAttrList>::GetTableItem(7) == attributes));
}

TEST_F(TableHelperTest, KeepsTwoLevelsAndTheOneOfTheAttack) {
  const auto one = make<ResLevelFunction>(), two = make<ResLevelFunction>();
  one->ID = 1;
  two->ID = 2;
  writeTable<ResLevelFunctionList>("ResLevelFunctionList", {one, two});
  const auto first = TableHelper::GetResLevelFunction(1), second = TableHelper::GetResLevelFunction(2);
  TableLoader::Instance()->UnLoadAllTable();
  EXPECT_EQ(TableHelper::GetResLevelFunction(1), first);
  EXPECT_EQ(TableHelper::GetResLevelFunction(2), second);
  // This is the first question for the attack's level, and the tables are already unloaded.
  // Getting the same object shows that it was found among the remembered levels.
  EXPECT_EQ(TableHelper::GetAttackResLevelFunction(2), second);
}

TEST(MonsterProperty, IsTheMemberOfTheAttributesName) {
  const auto attributes = make<ResMonsterAttr>();
  // 2^40 does not fit 32 bits, so the value must pass through 64 bits uncut. A property without a
  // matching member in the record gives 0, as the last two checks show.
  attributes->maxHP = int64_t{1} << 40;
  attributes->attack = 7;
  EXPECT_EQ(GetProperty(*attributes, MonsterDataPropertyHelper::maxHP), int64_t{1} << 40);
  EXPECT_EQ(GetProperty(*attributes, MonsterDataPropertyHelper(2)), 7);
  EXPECT_EQ(GetProperty(*attributes, MonsterDataPropertyHelper(59)), 0);
  EXPECT_EQ(GetProperty(*make<ResMonsterModel>(), MonsterDataPropertyHelper::anger), 0);
}

TEST_F(TableHelperTest, KnowsWhatDevicesCanDo) {
  const auto row = [](const char* name, const char* model, const char* device, int frequency, float score,
                      int quality) {
    const auto gpu = make<ResGpuCapability>();
    static int id = 0;
    gpu->ID = ++id;
    gpu->GPUName = name;
    gpu->GPUModel = model;
    gpu->DeviceModel = device;
    gpu->CPUFreq = frequency;
    gpu->GPUScore = score;
    gpu->ForceDeviceQuality = quality;
    return gpu;
  };
  // Names match by containment: ADRENO holds ADR, and MY PHONE 2 holds PHONE. The second case, at
  // 2000, misses the first row's 2800 and takes the second row with its forced quality of 3. OTHER
  // is left with the row that has no GPU name.
  writeTable<ResGpuCapabilityList>(
      "ResGpuCapabilityList",
      {row("ADR", "630", "", 2800, 1, 0), row("ADR", "630", "PHONE", 0, 2, 3), row("", "630", "", 0, 3, 0)});
  struct Case {
    const char *name, *model, *device;
    int frequency;
    float score;
    int quality;
  };
  const Case cases[] = {{"ADRENO", "630", "X", 2800, 1, -1},
                        {"ADRENO", "630", "MY PHONE 2", 2000, 2, 3},
                        {"OTHER", "630", "X", 0, 3, -1},
                        {"ADRENO", "", "X", 2800, 0, -1}};
  for (const Case& one : cases) {
    // Neither start value is an expected result, so a call that leaves an output untouched fails,
    // even where nothing matches.
    float score = -1;
    int quality = 9;
    TableHelper::GetDeviceCapacity(one.name, one.model, one.device, one.frequency, score, quality);
    EXPECT_EQ(score, one.score) << one.device;
    EXPECT_EQ(quality, one.quality) << one.device;
  }
}

}  // namespace

/*
 * Checks how the loader finds a row in a table split over several files, what it does with missing
 * or damaged parts, and when it lets tables go. An id is turned into a part by the rules, the part
 * is read on first use, and its rows join those already loaded. Tests that change a file have to
 * unload the table or rely on a failed part being tried again, since a part that loaded well is
 * kept.
 */
#include "tables/TableLoader.h"

#include <gmock/gmock.h>

#include <thread>

#include "TableFixture.h"
#include "core/tools/M2Util.h"
#include "engine/base/Threads.h"
#include "schema/tables/damage.h"
#include "schema/tables/monsters.h"
#include "schema/tables/texts.h"

using namespace brelm;
using testing::ElementsAre;

namespace {

class TableLoaderTest : public TableFixture {
 protected:
  static Ptr<ResText> text(int id, const char* content) {
    const auto row = make<ResText>();
    row->ID = id;
    row->text = content;
    return row;
  }
  void splitTexts() {
    // The first range belongs to the plain name and the next ones to _s1 and _s2, so id 10 is
    // looked up in ResTextList_s1. A bound may also be written as text, like the "10" here.
    writeRules(R"([{"headName": "ResTextList", "idList": [[1, 9], ["10", 19], [20, 29]]}])");
    writeTable<ResTextList>("ResTextList", {text(1, "one"), text(2, "two"), text(1, "ONE")});
    writeTable<ResTextList>("ResTextList_s1", {text(10, "ten")});
    writeTable<ResTextList>("ResTextList_s2", {text(20, "twenty")});
  }
  Ptr<TableLoader> loader() { return TableLoader::Instance(); }
  std::string textOf(int id) {
    const auto row = loader()->GetEntry<ResTextList>(id);
    return row ? row->text.str() : "-";
  }
};

TEST_F(TableLoaderTest, LoadsOnlyThePartThatHoldsTheRow) {
  splitTexts();
  EXPECT_EQ(textOf(10), "ten");
  // Asking by name shows just what is loaded so far, here the one row of _s1. The typed GetTable
  // further down brings in the remaining parts first.
  EXPECT_EQ(loader()->GetTable("ResTextList")->rows().size(), 1u);
  EXPECT_EQ(textOf(1), "ONE") << "the later of two rows counts";
  EXPECT_EQ(textOf(99), "-");
  // With the file gone, another read would leave an error in the log. Id 3 lies in the part
  // already read, so the miss is answered from memory.
  removeFile("Table/ResTextList.bytes");
  EXPECT_EQ(textOf(3), "-") << "no part is read twice";
  EXPECT_EQ(TestStage::takeErrors(), std::vector<std::string>());
  std::string all;
  for (const auto& row : loader()->GetTable<ResTextList>()) all += row->text + " ";
  EXPECT_EQ(all, "ONE two ten twenty ") << "in the order of the parts, not of their loading";
}

TEST_F(TableLoaderTest, TriesAFailedPartAgain) {
  splitTexts();
  // These bytes do not decode, so the table comes back with three rows: ONE, two and twenty. The
  // next lookup reports a missing file instead of bad contents, which shows that the part was read
  // again.
  writeFile("Table/ResTextList_s1.bytes", "\x0a\x7f");
  EXPECT_EQ(loader()->GetTable<ResTextList>().count(), 3);
  EXPECT_EQ(TestStage::takeErrors().back(), "InitCSharpTable has error:ResTextList_s1");
  removeFile("Table/ResTextList_s1.bytes");
  EXPECT_EQ(textOf(10), "-");
  EXPECT_EQ(TestStage::takeErrors().at(0), "Table/ResTextList_s1.bytes  load failed");
  splitTexts();
  EXPECT_EQ(textOf(10), "ten");
}

TEST_F(TableLoaderTest, SurvivesDamagedFiles) {
  writeTable<ResTextList>("ResTextList", {text(1, "one"), text(2, "two"), text(3, "three")});
  const std::string path = package + "/Table/ResTextList.bytes", good = FileStore::read(path);
  uint32_t random = 1;
  // A fixed seed makes each run damage the same bytes, so a failure can be repeated. The division
  // keeps the upper 16 bits, and the limit must not be zero.
  const auto below = [&](size_t limit) { return (random = random * 1664525 + 1013904223) / 65536 % limit; };
  for (int i = 0; i < 120; ++i) {
    std::string bytes = good;
    // The mask lies between 1 and 255, never 0, so the chosen byte really changes. Each third
    // round also cuts the file, possibly down to nothing.
    bytes[below(bytes.size())] ^= static_cast<char>(1 + below(255));
    if (i % 3 == 0) bytes.resize(below(bytes.size()));
    FileStore::write(path, bytes);
    // Without unloading, a part that loaded well in an earlier round would be kept and the damaged
    // file not read. The row is not checked, as damage may or may not leave it readable; the
    // loader just has to get through.
    loader()->UnloadTable<ResTextList>();
    loader()->GetEntry<ResTextList>(2);
  }
  FileStore::write(path, good);
  loader()->UnloadTable<ResTextList>();
  EXPECT_EQ(textOf(2), "two");
}

TEST_F(TableLoaderTest, FindsRowsByNumberKeyAndText) {
  const auto row = make<ResBeHitDir>();
  row->ID = make<ResBeHitDirID>(3, 1002);
  writeTable<ResBeHitDirList>("ResBeHitDirList", {row});
  EXPECT_TRUE(loader()->GetEntry<ResBeHitDirList>(ResBeHitDirID(3, 1002)));
  EXPECT_FALSE(loader()->GetEntry<ResBeHitDirList>(ResBeHitDirID(4, 2))) << "the hash alone is not enough";
  writeTable<ResTextList>("ResTextList", {text(5, "five")});
  EXPECT_TRUE(loader()->GetEntry(int64_t{5}, "ResTextList"));
  const auto introduction = make<LoadingIntroductionItem>();
  introduction->ID = "zhao";
  writeTable<ResLoadingIntroductionList>("ResLoadingIntroductionList", {introduction});
  EXPECT_TRUE(loader()->GetEntry<ResLoadingIntroductionList>("zhao"));
  EXPECT_FALSE(loader()->GetEntry<ResLoadingIntroductionList>("yun"));
  writeTable<ResLocationList>("ResLocationList_en", {make<ResLocationText>()});
  EXPECT_TRUE(loader()->GetEntry(0, "ResLocationList_en")) << "a language's variant has the container of its table";
  EXPECT_FALSE(loader()->GetEntry(0, "ResNothingList"));
  EXPECT_EQ(TestStage::takeErrors().back(), "GetTable Null, tableName is :ResNothingList language is :0");
}

TEST_F(TableLoaderTest, KeepsHandedOutRowsAfterUnloading) {
  splitTexts();
  // Rows and tables are shared pointers, so unloading takes away the loader's hold and not the
  // caller's. A later lookup builds a new object, and the two copies no longer have anything in
  // common.
  const auto row = loader()->GetEntry<ResTextList>(10);
  const auto rows = loader()->GetTable<ResTextList>();
  loader()->UnloadTable<ResTextList>();
  EXPECT_EQ(row->text, "ten");
  EXPECT_EQ(rows.find(20)->text, "twenty");
  EXPECT_FALSE(loader()->GetEntry<ResTextList>(10) == row);
}

TEST_F(TableLoaderTest, DropsAllTablesWhenMemoryRunsShort) {
  // Memory is reported short from the start, yet the tables stay until more than 100 are loaded.
  // The loop therefore expects silence at 100 and the script's clearing at 101.
  M2Util::Shared().IsMemoryNotEnoughFunc = [] { return true; };
  TableLoader::ForLua().m_luaClearHandle = [] { TestStage::note("Clear"); };
  int loaded = 0;
  for (const RecordClass* type : RecordClass::all()) {
    if (!type->name().starts_with("Res") || !type->name().ends_with("List") || !type->field("list")) continue;
    writeFile(concat("Table/", type->name(), ".bytes"), "");
    loader()->GetTable(type->name());
    if (++loaded == 100) {
      EXPECT_EQ(TestStage::takeCalls(), "");
    }
    if (loaded == 101) break;
  }
  EXPECT_EQ(TestStage::takeCalls(), "Clear");
  EXPECT_EQ(TestStage::takeErrors().back(), "UnLoadAllTable");
}

TEST_F(TableLoaderTest, AnswersTwoThreadsAndCallsScriptsOnTheMainThreadOnly) {
  MainThread::claim();
  splitTexts();
  TableLoader::ForLua().m_luaClearHandle = [] { TestStage::note(MainThread::isCurrent() ? "main" : "other"); };
  {
    Worker worker("other", [&](const Worker&) {
      for (int i = 0; i < 300; ++i) {
        EXPECT_EQ(textOf(10), "ten");
        // Runs for i = 0, 100 and 200, which gives the three notes expected at the end. The other
        // thread keeps reading meanwhile and must get its rows whether or not they were just
        // dropped.
        if (i % 100 == 0) loader()->UnLoadAllTable();
      }
    });
    for (int i = 0; i < 300; ++i) EXPECT_EQ(textOf(i % 2 ? 20 : 10), i % 2 ? "twenty" : "ten");
  }
  // Nothing may have reached the scripts yet: the unloads came from the worker, so their calls
  // wait until the main thread runs what was posted to it.
  EXPECT_EQ(TestStage::takeCalls(), "");
  MainThread::runPosted();
  EXPECT_EQ(TestStage::takeCalls(), "main main main");
}

TEST_F(TableLoaderTest, HandsPartsOfTablesToTheScripts) {
  splitTexts();
  // Comes before this test sets a handler and must pass without one.
  loader()->LoadFullConfigForLua("ResTextList");
  TableLoader::ForLua().m_callDecodeFuncHandle = [](const std::string& bytes, const std::string& table,
                                                    const std::string& part) {
    TestStage::note(concat(table, "/", part, ":", decode<ResTextList>(bytes)->list.count()));
  };
  loader()->LoadFullConfigForLua("ResTextList");
  // The first part counts 3 because the scripts get the file's own rows, with both rows of id 1.
  // The bytes arrive decrypted, or decode could not read them.
  EXPECT_EQ(TestStage::takeCalls(),
            "ResTextList/ResTextList:3 ResTextList/ResTextList_s1:1 ResTextList/ResTextList_s2:1");
}

TEST_F(TableLoaderTest, PutsTheShaderBundleBack) {
  const std::string bundle = FileStore::folder(FileStore::Folder::Persistent) + "/AssetBundle/shader_0_0_1.brelmab";
  FileStore::write(bundle + "bak", "backup");
  loader()->InitConfigRule(true);
  EXPECT_EQ(FileStore::read(bundle), "backup");
  // Now the bundle is in place, so the backup must not overwrite it and is just deleted. In the
  // first round there was no bundle, and the backup took its place.
  FileStore::write(bundle + "bak", "older");
  loader()->InitConfigRule(true);
  EXPECT_EQ(FileStore::read(bundle), "backup");
  EXPECT_FALSE(FileStore::isFile(bundle + "bak"));
}

TEST(SplitRules, NameTheParts) {
  const auto rules =
      SplitRules::parse(R"([{"headName": "ResMonsterList", "idList": [[1, 299], [300, 599], [600, 899]]}])");
  // Both ends of a range belong to it: 300 and 599 give _s1. Ids outside all ranges, like 950 and
  // -1, fall back to the plain table name, as does a table without rules.
  const std::pair<double, const char*> cases[] = {{42, "ResMonsterList"},     {300, "ResMonsterList_s1"},
                                                  {599, "ResMonsterList_s1"}, {700, "ResMonsterList_s2"},
                                                  {950, "ResMonsterList"},    {-1, "ResMonsterList"}};
  for (const auto& [id, part] : cases) EXPECT_EQ(rules.partOf("ResMonsterList", id), part) << id;
  EXPECT_THAT(rules.partsOf("ResBuffList"), ElementsAre("ResBuffList"));
  EXPECT_EQ(TableLoader::GetStructNameByFullName("ResMonsterList_s3"), "ResMonsterList");
}

}  // namespace

/*
 * Packs tables written as YAML or JSON, reads them through the loader, unpacks them and checks
 * that nothing changes or gets lost on the way. The tests write their sources below one cache
 * folder, and the refused tables are checked by their exact message with file and line. The round
 * trip needs its order: load, delete the sources, unpack in their place, then pack again.
 */
#include "tables/TablePacker.h"

#include "TableFixture.h"
#include "schema/tables/damage.h"
#include "schema/tables/texts.h"

using namespace brelm;

namespace {

class TablePackerTest : public TableFixture {
 protected:
  void writeSource(const std::string& name, const std::string& text) { FileStore::write(sources + "/" + name, text); }
  std::string failureOf(const std::string& text) {
    writeSource("ResBeHitDirList.yaml", text);
    try {
      TablePacker::Pack(sources, package);
      return "none";
    } catch (const FormatError& error) {
      // The folder is cut out, so the expected messages do not depend on where the cache lies.
      return replaceText(error.what(), sources + "/", "");
    }
  }
  const std::string sources = FileStore::folder(FileStore::Folder::Cache) + "/tables";
};

TEST_F(TablePackerTest, WritesWhatTheLoaderReadsAndBack) {
  // Splits the texts by ID: 1 and 3 fall into the first part, 10 into the second.
  writeSource("ConfigRule.json", R"([{"headName": "ResTextList", "idList": [[1, 9], [10, 19]]}])");
  // Row 10 stands before row 3 and has a bare number as its text; unpacked, the rows are sorted by
  // ID and the number is a quoted string.
  writeSource("ResTextList.yaml", "- {ID: 1, text: \"say \\\"one\\\"\"}\n- ID: 10\n  text: 10\n- {ID: 3, text: ''}\n");
  writeSource("ResBeHitDirList.json", R"([{"ID": {"ID": 3, "skillDir": 1002}}])");
  TablePacker::Pack(sources, package);
  const auto loader = TableLoader::Instance();
  loader->InitConfigRule(true);
  EXPECT_EQ(loader->GetEntry<ResTextList>(10)->text, "10");
  EXPECT_EQ(loader->GetTable("ResTextList")->rows().size(), 1u) << "only the second part is needed";
  EXPECT_EQ(loader->GetEntry<ResTextList>(1)->text, "say \"one\"");
  EXPECT_TRUE(loader->GetEntry<ResBeHitDirList>(ResBeHitDirID(3, 1002)));

  // Otherwise the comparison below could read the file written by hand.
  FileStore::remove(sources);
  TablePacker::Unpack(package, sources);
  EXPECT_EQ(FileStore::read(sources + "/ResTextList.yaml"),
            "- {\"ID\":1,\"text\":\"say \\\"one\\\"\"}\n- {\"ID\":3,\"text\":\"\"}\n- {\"ID\":10,\"text\":\"10\"}\n");
  const std::string file = package + "/Table/ResTextList_s1.bytes", before = FileStore::read(file);
  TablePacker::Pack(sources, package);
  EXPECT_EQ(FileStore::read(file), before);
}

TEST_F(TablePackerTest, RefusesWhatDoesNotFitTheSchema) {
  // A skillDir left out counts as 0, so the first case holds the same ID twice. 3000000000 is a
  // number, but above 2147483647, the largest 32-bit int.
  const std::pair<const char*, const char*> cases[] = {
      {"- {ID: {ID: 1}}\n- {ID: {ID: 1, skillDir: 0}}",
       "ResBeHitDirList.yaml:2: the ID of this row is that of ResBeHitDirList.yaml:1"},
      {"- ID: {ID: 1}\n  colour: red", "ResBeHitDirList.yaml:2: ResBeHitDir has no member \"colour\""},
      {"- {ID: {ID: one}}", "ResBeHitDirList.yaml:1: \"one\" is not of type int"},
      {"- {ID: {ID: 3000000000}}", "ResBeHitDirList.yaml:1: \"3000000000\" is not of type int"},
      {"- {}", "ResBeHitDirList.yaml:1: a row without an ID"},
      {"ID: 1", "ResBeHitDirList.yaml:1: a list of rows is wanted here"},
  };
  for (const auto& [text, failure] : cases) EXPECT_EQ(failureOf(text), failure);
}

TEST_F(TablePackerTest, LosesNothingThatTheSchemaDoesNotKnow) {
  writeFile("Table/ResTextList.bytes", "\x0a\5\x08\1\xf8\1\1");
  EXPECT_THROW(TablePacker::Unpack(package, sources), FormatError);
}

TEST_F(TablePackerTest, RefusesADoubledKeyAcrossFilesAndOfPlainRecords) {
  writeSource("ResShopList/a.yaml", "- {ID: {id: 1, idx: 1}}");
  writeSource("ResShopList/b.yaml", "- {ID: {id: 1, idx: 2}}\n- {ID: {id: 1, idx: 1}}");
  // The empty list adds no row, so the failure comes from the two shop files, which count as one
  // table.
  EXPECT_EQ(failureOf("[]"), "ResShopList/b.yaml:2: the ID of this row is that of ResShopList/a.yaml:1");
}

}  // namespace

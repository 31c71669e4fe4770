#include "core/files/FilePathTool.h"

#include <gmock/gmock.h>

#include "core/files/GlobalCrypto.h"
#include "core/files/JsonMgr.h"
#include "engine/data/ZipArchive.h"
#include "engine/device/DeviceFacts.h"
#include "engine/device/FileStore.h"
#include "engine/scene/Routine.h"
#include "engine/testing/TestStage.h"
#include "schema/wire/account.h"

using namespace brelm;

namespace {

struct FilePathToolTest : testing::Test {
  TestStage stage;
  const std::string cache = FilePathTool::CachePath(), package = FilePathTool::StreamPath();
};

TEST_F(FilePathToolTest, PrefersTheWritableCopy) {
  EXPECT_EQ(FilePathTool::GetRealPath("a.json"), package + "/a.json");
  EXPECT_FALSE(FilePathTool::ReadFile(package + "/a.json"));
  EXPECT_EQ(TestStage::takeLog().back().text, "ReadFileStream Read file failed! " + package + "/a.json");
  ASSERT_TRUE(FilePathTool::SaveFileString(cache + "/a.json", "text"));
  EXPECT_EQ(FilePathTool::ReadFile(FilePathTool::GetRealPath("/a.json", false)), "text");

  FileStore::write(package + "/MapFile/x.mapFile", "");
  EXPECT_EQ(FilePathTool::GetMapfilePath("x"), package + "/MapFile/x.mapFile");
  FileStore::write(cache + "/StreammingPkg/MapFile/x.mapFile", "");
  EXPECT_EQ(FilePathTool::GetMapfilePath("x"), cache + "/StreammingPkg/MapFile/x.mapFile");
}

TEST_F(FilePathToolTest, FindsScriptsAndTellsWhetherTheyAreEnciphered) {
  bool needCry = false;
  EXPECT_EQ(FilePathTool::LuaPath("ui.main.lua", needCry), package + "/Lua/ui/main.lua");
  EXPECT_TRUE(needCry);
  DeviceFacts::current().platform = Platform::WindowsEditor;
  EXPECT_EQ(FilePathTool::LuaPath("ui.main", needCry),
            FileStore::folder(FileStore::Folder::Project) + "/Morva/Script/Lua/ui/main.lua");
  EXPECT_FALSE(needCry);
  FileStore::write(cache + "/Lua/ui/main.lua", "");
  EXPECT_EQ(FilePathTool::LuaPath("ui.main", needCry), cache + "/Lua/ui/main.lua");
  EXPECT_TRUE(needCry);
}

TEST_F(FilePathToolTest, VerifiesDigestsInUpperCase) {
  FileStore::write(cache + "/x", "abc");
  EXPECT_EQ(FilePathTool::GetMD5("abc"), "900150983cd24fb0d6963f7d28e17f72");
  EXPECT_TRUE(FilePathTool::VerifyMD5(cache + "/x", "900150983CD24FB0D6963F7D28E17F72"));
  EXPECT_FALSE(FilePathTool::VerifyMD5(cache + "/x", "900150983cd24fb0d6963f7d28e17f72"));
}

TEST_F(FilePathToolTest, NamesSizesInTheLargestUnitThatTheyExceed) {
  EXPECT_EQ(FilePathTool::ChangeUnit(1024), 1024);
  EXPECT_EQ(FilePathTool::ChangeUnit(1025), 1);
  EXPECT_FLOAT_EQ(FilePathTool::ChangeUnit(1.5f * (1 << 30)), 1.5f);
  EXPECT_EQ(FilePathTool::GetStrUnit(1025), "[NO LABEL]11014602");
}

TEST_F(FilePathToolTest, KeepsRecordsInAFrame) {
  const auto record = make<SCKickoff>();
  record->why_id = 7;
  EXPECT_FALSE(FilePathTool::LoadFile<SCKickoff>("x"));
  EXPECT_FALSE(FilePathTool::SaveFile("x", nullptr));
  ASSERT_TRUE(FilePathTool::SaveFile("x", record));
  EXPECT_EQ(FilePathTool::LoadFile<SCKickoff>("x")->why_id, 7);
  const std::string good = FileStore::read(cache + "/x");
  for (const std::string& bad :
       {std::string(), good.substr(0, good.size() - 1), std::string("\x11\x11\x11\x11\xFF\x11\x11\x11\x11")}) {
    FileStore::write(cache + "/x", bad);
    EXPECT_FALSE(FilePathTool::LoadFile<SCKickoff>("x"));
  }
}

TEST_F(FilePathToolTest, PacksAndUnpacksFoldersButNeverOutside) {
  FileStore::write(cache + "/log/deep/b", "2");
  FilePathTool::FastZipCompress(cache + "/log");
  FileStore::remove(cache + "/log");
  FilePathTool::FastZipUnCompress(cache + "/log.zip");
  EXPECT_EQ(FileStore::read(cache + "/log/deep/b"), "2");
  ZipWriter hostile;
  hostile.add("../../evil", "x");
  hostile.save(cache + "/bad.zip");
  EXPECT_THROW(FilePathTool::FastZipUnCompress(cache + "/bad.zip"), FormatError);
}

TEST_F(FilePathToolTest, DownloadsAndTellsOfFailures) {
  FileStore::write(cache + "/x", "abc");
  std::string received;
  const auto keep = [&](const std::string& text) { received = text; };
  const auto run = [&](Routine download) {
    while (download.step()) stage.frame();
    return std::exchange(received, "");
  };
  EXPECT_EQ(run(FilePathTool::WWWDownloadText("file://" + cache + "/x", keep, nullptr)), "abc");
  EXPECT_NE(run(FilePathTool::WWWDownloadText("file://" + cache + "/none", nullptr, keep)), "");
  EXPECT_EQ(run(FilePathTool::WWWDownloadBytes("file://" + cache + "/none", keep, nullptr)), "");
}

TEST_F(FilePathToolTest, ReadsEncipheredJson) {
  GlobalCrypto::InitCry("00112233445566778899aabbccddeeff");
  const auto encipher = [](const std::string& text) { return GlobalCrypto::Encrypte(GlobalCrypto::Compress(text)); };
  FileStore::write(package + "/Json/Resources/a.json", encipher(R"({"flag": "True", "count": "x", "id": 7})"));
  const Json json = JsonMgr::GetResourceJsonByFileName("a.json");
  bool flag = false;
  int number = 1;
  EXPECT_TRUE(JsonMgr::TryGetJsonBool(json, "flag", flag) && flag);
  EXPECT_TRUE(JsonMgr::TryGetJsonInt(json, "id", number) && number == 7);
  EXPECT_FALSE(JsonMgr::TryGetJsonInt(json, "count", number));
  EXPECT_EQ(number, 0);
  EXPECT_TRUE(JsonMgr::TryGetJsonBool(json, "id", flag) && !flag);
  EXPECT_EQ(JsonMgr::GetStrValue(json, "none"), "");
  EXPECT_FALSE(JsonMgr::JsonDataContainsKey(json["id"], "x"));
  FileStore::write(cache + "/Json/b.json", "plain text");
  EXPECT_THROW(JsonMgr::GetJsonObByFileName("b.json"), FormatError);
  EXPECT_THROW(JsonMgr::GetJsonObByFileName("none.json"), IoError);

  FileStore::write(package + "/Json/b.json", encipher(R"({"id": 8})"));
  TestStage::takeLog();
  EXPECT_EQ(JsonMgr::GetStrValue(JsonMgr::GetJsonObByFileName("b.json"), "id"), "8") << "the cache's is damaged";
  EXPECT_THAT(TestStage::takeErrors(), testing::ElementsAre(testing::HasSubstr("b.json is damaged")));
}

}  // namespace

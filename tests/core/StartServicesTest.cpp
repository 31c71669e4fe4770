/*
 * Covers what happens around the start of the client: the choice of the splash video, the patches
 * and switches read from the writable folder, and the diagnostic helpers. The start tests write
 * their files first and then open the scene or call start(), because the files are read on the way
 * up. Their results show in notes, logged errors and shared constants. The diagnostics tests call
 * BrelmTools directly and look at the text, archives and tables it returns.
 */
#include <gmock/gmock.h>

#include "actors/SceneActor.h"
#include "client/ClientStage.h"
#include "core/settings/Constants.h"
#include "core/start/GameInitializeMgr.h"
#include "core/start/SplashManager.h"
#include "core/tools/BrelmTools/Diagnostics.h"
#include "engine/data/ZipArchive.h"
#include "engine/device/CodePatches.h"
#include "engine/device/Preferences.h"
#include "engine/script/ScriptTable.h"
#include "lua/TextTables.h"

using namespace brelm;
using testing::IsEmpty;
using testing::SizeIs;
using testing::StartsWith;

/// Called in the way of a lockstep battle. Not nameless: only names that other programs could see are in a stack.
namespace stacktest {
struct Door {
  // Without noinline the function could merge into its caller, and its name would be gone from the
  // stack that the test expects.
  [[gnu::noinline]] static std::string open(bool force) {
    const std::string stack = BrelmTools::GetStackInfo(7, force);
    return stack;
  }
};
struct LockStepNetMsgLogic {
  // Adding an empty string leaves work to do after the call, so it cannot become a tail call that
  // gives up this frame.
  [[gnu::noinline]] static std::string tick(bool force) { return Door::open(force) + ""; }
};
}  // namespace stacktest

namespace {

TEST(SplashManager, ChoosesTheVideoByTheScreen) {
  EXPECT_STREQ(SplashManager::VideoFor(1920, 1080), "Splash.mp4");
  // 2048 / 1536 is 1.33 and gets the tablet video, while 1.78 and 2.22 get the common one.
  EXPECT_STREQ(SplashManager::VideoFor(2048, 1536), "Splash_Tablet.mp4");
  EXPECT_STREQ(SplashManager::VideoFor(2400, 1080), "Splash.mp4");
}

TEST(GameStart, RunsOnlyListedPatches) {
  ClientStage client;
  CodePatches::setHandler([](const std::string& bytes) {
    TestStage::note(bytes);
    return true;
  });
  FileStore::write(client.writable + "/Lua/Kelvar.patch.bytes", "good");
  FileStore::write(client.writable + "/Lua/Kelvar-firstpass.patch.bytes", "foreign");
  // Both entries carry the same value although the two files differ, so one of them cannot match:
  // good runs, and foreign leaves one logged error.
  FileStore::write(client.writable + "/assets_md5.json",
                   R"({"Lua/Kelvar.patch.bytes": "4_755f85c2723bb39381c7379a604160d8",
                       "Lua/Kelvar-firstpass.patch.bytes": "4_755f85c2723bb39381c7379a604160d8"})");
  Preferences::set("CAN_QORV_UPDATE_1_7_0", 1);
  SceneSet::open("GameRoot");
  client.stage.frame();
  EXPECT_EQ(TestStage::takeCalls(), "good");
  EXPECT_THAT(TestStage::takeErrors(), SizeIs(1));
}

TEST(GameStart, ReadsTheLockstepSwitches) {
  ClientStage client;
  // Cleared beforehand, so that a true at the end could come only from the file's last field.
  Constants::Shared().ENABLE_ASYNC_ACTOR_DEATH = false;
  FileStore::write(client.writable + "/lockStepDebug.cfg", "0,1,1\n");
  ASSERT_TRUE(client.start());
  EXPECT_TRUE(Constants::Shared().ENABLE_STACK_INFO);
  EXPECT_FALSE(Constants::Shared().ENABLE_ASYNC_ACTOR_DEATH) << "\"1\" and a line feed is not \"1\"";
}

// ---- Diagnostics

TEST(Diagnostics, TheStackEndsAtTheBattlesClock) {
  const TestStage stage;
  // The walk stops at LockStepNetMsgLogic and leaves that frame out, so Door::open is the one line
  // listed.
  EXPECT_EQ(stacktest::LockStepNetMsgLogic::tick(true), "\n\tDoor::open() line=0");
  EXPECT_EQ(stacktest::LockStepNetMsgLogic::tick(false), "");
  EXPECT_EQ(BrelmTools::GetStackInfo(0, true), "");
}

TEST(Diagnostics, PacksOneFile) {
  const TestStage stage;
  // The dot in the folder's name checks that the ending is cut from the file name alone.
  const std::string folder = FileStore::folder(FileStore::Folder::Cache) + "/a.b";
  FileStore::write(folder + "/log.txt", "line");
  EXPECT_EQ(BrelmTools::ZipCompressFile(folder + "/log.txt", "", 9), folder + "/log.zip");
  EXPECT_EQ(BrelmTools::ZipCompressFile(folder + "/log.txt", "up", 9), folder + "/up.zip");
  EXPECT_EQ(ZipArchive::open(folder + "/up.zip").read("log.txt"), "line");
  FileStore::write(folder + "/empty", "");
  EXPECT_TRUE(BrelmTools::ZipCompressFile(folder + "/empty", "", 9).isMissing());
  // These are log.txt, log.zip, up.zip and empty. The empty file gives a missing string and no
  // archive.
  EXPECT_EQ(FileStore::list(folder).count(), 4);
}

TEST(Diagnostics, TurnsDictionariesIntoTablesAndBack) {
  ClientStage client;
  ASSERT_TRUE(client.start());
  const OrderedMap<std::string, std::string> texts = {{"a", "1"}, {"b", ""}};
  const Ptr<ScriptTable> table = BrelmTools::DictToLuaTB(texts);
  table->set(7, 8);
  const auto back = BrelmTools::LuaTBToDict(table);
  EXPECT_EQ(back.count(), 3);
  EXPECT_EQ(back.at("a"), "1");
  EXPECT_EQ(back.at("7"), "8");
  // A script table keeps the number 7 and the text 7 as two keys. Both turn into the same
  // dictionary key, which is refused rather than overwritten.
  table->set("7", "x");
  EXPECT_THROW(BrelmTools::LuaTBToDict(table), InvalidArgument);
  EXPECT_TRUE(BrelmTools::LuaTBToDict(nullptr).empty());
}

}  // namespace

/*
 * Exercises CLuaSys against script files that the cases write themselves. The fixture writes a
 * GameManager, starts the stage and keeps the system; a case then writes modules, loads them
 * through that system and reads the outcome back by running small chunks in the same environment.
 * That environment is the shared state: loaded modules and globals stay until RestartLuaEnv drops
 * them, and Init has to follow before chunks run again.
 */
#include <gmock/gmock.h>

#include "core/logging/DebugBr.h"
#include "core/text/LocationManager.h"
#include "engine/script/ScriptEnvironment.h"
#include "lua/LuaStage.h"
#include "lua/LuaStringBuffer.h"
#include "tools/LogUIMgr.h"

using namespace brelm;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

struct CLuaSysTest : testing::Test, LuaStage {
  CLuaSysTest() {
    write("GameManager", "GameManager = {}");
    start();
    lua = CLuaSys::Instance();
  }
  // The chunk is pasted in as the arguments of pcall, so a caller writes a function, a comma and
  // its arguments: "require, 'Damaged'" becomes pcall(require, 'Damaged'). On failure pcall gives
  // false and then the message, and select(2, ...) keeps the message.
  std::string errorOf(const std::string& chunk) { return run("return select(2, pcall(" + chunk + "))").text(); }

  Ptr<CLuaSys> lua;
};

TEST_F(CLuaSysTest, LoadsModulesFromTheCacheBeforeThePackage) {
  write("ui.Shop", "return 'package'");
  EXPECT_EQ(lua->GetRequireFile("ui.Shop").text(), "package");
  // The cache copy appears after the first load, so the loaded module still answers
  // GetRequireFile, while DoFile goes to the disk and meets the cache copy before that of the
  // package.
  write("ui.Shop", "return 'cache'", FilePathTool::CachePath());
  EXPECT_EQ(lua->GetRequireFile("ui.Shop").text(), "package") << "a module is loaded once";
  EXPECT_EQ(lua->DoFile("ui.Shop.lua").text(), "cache") << "a run reads the file anew";
  LogUIMgr::IsIntrannet() = true;
  lua->LoadFile("ui.Shop.lua");
  EXPECT_THAT(lua->GetLuaFileCache(), ElementsAre("ui/Shop"));
}

TEST_F(CLuaSysTest, TellsOfFilesThatCannotBeReadAndGoesOn) {
  DebugBr::IsDebugOut() = true;
  EXPECT_THROW(lua->RequireFile("Missing"), ScriptError);
  EXPECT_THAT(TestStage::takeErrors(),
              Contains(HasSubstr("load lua file name:" + FilePathTool::StreamPath() + "/Lua/Missing.lua Error")));
  EXPECT_THROW(lua->DoFile("Missing"), IoError);
  // Plain text written past the stage's own write is found but cannot be decoded, which is logged
  // as an error of its own, although require reports the module as not found.
  FileStore::write(FilePathTool::StreamPath() + "/Lua/Damaged.lua", "return 1");
  EXPECT_THAT(errorOf("require, 'Damaged'"), HasSubstr("module 'Damaged' not found"));
  EXPECT_THAT(TestStage::takeErrors(),
              Contains(HasSubstr("lua file decrypte error:" + FilePathTool::StreamPath() + "/Lua/Damaged.lua\nex:")));
  EXPECT_EQ(run("return 2 + 2").integer(), 4);
}

TEST_F(CLuaSysTest, NamesChunksByTheLastPieceOfTheirModule) {
  EXPECT_EQ(CLuaSys::GetChunkName("chunk"), "");
  EXPECT_EQ(CLuaSys::GetChunkName("GameManager"), "GameManager.lua");
  write("LuaSys.Broken", "\nerror('boom')");
  try {
    lua->DoFile("LuaSys.Broken");
    // Without this, a DoFile that threw nothing would pass unnoticed.
    FAIL();
  } catch (const ScriptError& error) {
    EXPECT_STREQ(error.what(), "Broken.lua:2: boom");
  }
}

TEST_F(CLuaSysTest, KeepsScriptsInformedOfTheLanguage) {
  EXPECT_EQ(run("return LOCATION_TABLE.LANGUAGE.ENGLISH").integer(), 2);
  EXPECT_EQ(run("return LOCATION_TABLE.language_dic[2]").text(), "ResLocationList_en");
  EXPECT_EQ(run("return LOCATION_TABLE.CURRENT_LANGUAGE").integer(), 1);
  LocationManager::ChangeLanguage(3);
  EXPECT_EQ(run("return LOCATION_TABLE.CURRENT_LANGUAGE").integer(), 3);
  const uint32_t references = lua->referenceCount();
  lua->Release();
  EXPECT_LT(lua->referenceCount(), references) << "the registry of languages has let the system go";
  // The language belongs to LocationManager, not to the fixture, so it goes back to the 1 that
  // this case expects at its beginning.
  LocationManager::ChangeLanguage(1);
}

TEST_F(CLuaSysTest, FindsWindowsWhereTheScriptsSay) {
  write("Window.Bag", "return {name = 'bag'}");
  write("Window.shop.Shop", "return {name = 'shop'}");
  const Value bag = lua->RequireWindowFile("Bag");
  EXPECT_EQ(lua->RequireWindowFile("Bag"), bag);
  // Until this function exists the window name is used as it stands (Window.Bag); now Shop becomes
  // shop.Shop and so the module Window.shop.Shop.
  run("function GameManager.GetUIWindowPath(name) return 'shop.' .. name end");
  EXPECT_EQ(as<ScriptTable>(lua->RequireWindowFile("Shop").object())->get<std::string>("name"), "shop");
}

TEST_F(CLuaSysTest, ReleasesWhatNobodyHoldsAboutOnceASecond) {
  const auto held = [&] { return run("local n = 0 for _ in pairs(watched) do n = n + 1 end return n").integer(); };
  // Keys of watched are weak, so counting them tells how many tables from give are still held
  // somewhere. The one made here is dropped at once; the next is handed to C++.
  run("watched = setmetatable({}, {__mode = 'k'}) function give() local t = {} watched[t] = true return t end give()");
  run("return give()");
  const auto frame = [&](double seconds) {
    Clock::advance(seconds);
    stage.frame(0);
    lua->Update();
    // A full collection is needed before counting, since a table that C++ has let go stays in
    // watched until Lua collects it.
    run("collectgarbage()");
  };
  // The clock stands at 0.8 seconds after two frames, too early for the release, and at 1.2 after
  // the third.
  frame(0.4);
  frame(0.4);
  EXPECT_EQ(held(), 1);
  frame(0.4);
  EXPECT_EQ(held(), 0);
}

TEST_F(CLuaSysTest, GivesNoneAfterTheRestart) {
  const auto function = lua->GetLuaFunctionGlobalPath<int()>("GameManager.Count");
  run("function GameManager.Count() return 7 end");
  const auto count = lua->GetLuaFunctionGlobalPath<int()>("GameManager.Count");
  EXPECT_TRUE(!function && count() == 7);
  lua->RestartLuaEnv();
  // A delegate that outlives its environment answers with the default of its result type, here 0
  // instead of 7.
  EXPECT_EQ(count(), 0);
  EXPECT_TRUE(!lua->LuaEnv() && !lua->Global() && !lua->GetGlobalTablePath("GameManager"));
  // Runs while there is no environment, and must pass without an exception.
  lua->LuaFullGC();
  lua->Init();
  EXPECT_EQ(run("return 1").integer(), 1);
}

TEST_F(CLuaSysTest, TakesBytesOfScriptsAsTheyAre) {
  EXPECT_EQ(LuaStringBuffer().Length(), 0);
  // The zero byte sits in the middle, so a conversion that stopped at a terminator would give a
  // length of 1.
  const auto buffer = Convert<LuaStringBuffer>::from(run("return 'a\\0b'"));
  EXPECT_EQ(buffer.Length(), 3);
}

}  // namespace

/*
 * Sets up the script systems on a test stage, with modules stored in the package folder. The
 * constructor sets the key and registers the Lua classes; a test then writes its modules with
 * write() or writeSample(), calls start(), and runs chunks with run().
 */
#pragma once
#include <filesystem>

#include "HouseRoot.h"
#include "core/files/FilePathTool.h"
#include "core/files/GlobalCrypto.h"
#include "core/settings/Constants.h"
#include "core/systems/SystemManager.h"
#include "engine/device/FileStore.h"
#include "engine/scene/Clock.h"
#include "engine/script/ScriptError.h"
#include "engine/testing/TestStage.h"
#include "lua/CLuaSystemManager.h"
#include "lua/Lua.h"

namespace brelm {

/// A stage with the systems of the scripts. Scripts lie enciphered in the package, as a player's do.
struct LuaStage {
  struct Start : Object, IGameStart {
    bool RunWithEnLua() const override { return true; }
  };

  LuaStage() {
    GlobalCrypto::InitCry("00112233445566778899aabbccddeeff");
    // Makes the game start report that it runs with enciphered Lua, which fits the form in which
    // write() stores modules.
    Constants::SetGameStart(make<Start>());
    registerLua();
  }
  ~LuaStage() {
    // The check keeps the destructor from creating the system in a test that never started it.
    if (CLuaSys::InstanceIfExists()) CLuaSys::Instance()->Release();
  }

  static void write(const std::string& module, std::string_view text,
                    const std::string& folder = FilePathTool::StreamPath()) {
    // Text is compressed first and then encrypted. Dots in a module name become folders, so "a.b"
    // lies at /Lua/a/b.lua.
    FileStore::write(concat(folder, "/Lua/", replaceText(module, ".", "/"), ".lua"),
                     GlobalCrypto::Encrypte(GlobalCrypto::Compress(text)));
  }
  /// The scripts of the sample game.
  static void writeSample() {
    // The copied scripts need the key of their package, which replaces the constructor's; modules
    // written after this call use it as well.
    GlobalCrypto::InitCry(trimText(FileStore::read(HOUSE_BUILD "/package/DATA_KEY")));
    std::filesystem::create_directories(FilePathTool::StreamPath());
    std::filesystem::copy(HOUSE_BUILD "/package/Lua", FilePathTool::StreamPath() + "/Lua",
                          std::filesystem::copy_options::recursive);
  }

  /// Creates and initialises the two systems of the scripts.
  static void start() {
    SystemManager& manager = *SystemManager::Instance();
    manager.LoadingSystem(SysInitOption::GameInit);
    manager.ModifySystemModuleExecuteOrder();
    manager.OnInit(SysInitOption::GameInit);
  }
  static Value run(const std::string& chunk) { return CLuaSys::Instance()->DoString(chunk); }

  // As a member it is built before the constructor's body and destroyed after the destructor's, so
  // both run while the stage exists.
  TestStage stage;
};

}  // namespace brelm

#pragma once
#include <chrono>
#include <filesystem>
#include <thread>

#include "HouseRoot.h"
#include "client/Errands.h"
#include "client/Modules.h"
#include "client/StoredQuality.h"
#include "core/files/GlobalCrypto.h"
#include "core/start/GameStart.h"
#include "core/states/GameStateMgr.h"
#include "core/systems/SystemManager.h"
#include "engine/device/FileStore.h"
#include "engine/scene/Engine.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Scene.h"
#include "engine/testing/TestStage.h"
#include "standin/StandIn.h"
#include "tables/TablePacker.h"
#include "update/RestartMgr.h"

namespace brelm {

/// The whole client on the sample game, as it is before its first scene.
struct ClientStage {
  enum class Splash { Skipped, Shown };

  ClientStage(Splash splash = Splash::Skipped) {
    package = FileStore::folder(FileStore::Folder::Package);
    writable = FileStore::folder(FileStore::Folder::Persistent);
    std::filesystem::copy(HOUSE_BUILD "/package", package, std::filesystem::copy_options::recursive);
    GlobalCrypto::InitCry(trimText(FileStore::read(package + "/DATA_KEY")));
    Layers::load(FileStore::read(package + "/layers.txt"));
    registerModules();
    storeHighQuality();
    storeDeviceRating();
    if (splash == Splash::Skipped) GameStart::SkipSplash();
  }
  /// The program quits before its state goes: threads may still be at work.
  ~ClientStage() {
    Engine::quit();
    stage.frame();
    // Services and scripts hold each other. As at a restart, their release ends that; what leaks then is a fault.
    SystemManager::Instance()->ReleaseMgrs();
  }

  /// Rows for this test alone, written as in content/Table. One that has the key of a sample row replaces it. Before
  /// the table is first read.
  void addRows(const std::string& table, const std::string& rows) {
    TablePacker::PackWith(HOUSE_ROOT "/content/Table", table, addedRows[table] += rows + "\n", package);
  }
  /// A script for this test alone, or in place of one of the sample game: "Window.Bag".
  void addScript(const std::string& module, const std::string& text) const {
    FileStore::write(concat(package, "/Lua/", replaceText(module, ".", "/"), ".lua"),
                     GlobalCrypto::Encrypte(GlobalCrypto::Compress(text)));
  }

  /// Runs until the player can log in. Tells whether it came to that.
  bool start() {
    SceneSet::open("GameRoot");
    return runToLogin();
  }
  bool runToLogin() {
    // Downloads take their own time.
    for (int frame = 0; frame < 10'000; ++frame) {
      awaitErrands();
      stage.frame();
      if (state() == EGameStateType::LoginState && !RestartMgr::Restarting()) return true;
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return false;
  }
  static EGameStateType state() {
    const auto& states = GameStateMgr::InstanceIfExists();
    return states ? states->GetCurStateType() : EGameStateType::StateNone;
  }

  /// Every start asks it for updates.
  standin::StandIn standIn;
  TestStage stage;
  std::string package, writable;
  OrderedMap<std::string, std::string> addedRows;
};

}  // namespace brelm

#pragma once
#include <chrono>
#include <thread>

#include "HouseRoot.h"
#include "client/ContentPacker.h"
#include "client/Modules.h"
#include "core/states/GameStateMgr.h"
#include "engine/device/FileStore.h"
#include "engine/scene/Engine.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Scene.h"
#include "engine/testing/TestStage.h"

namespace brelm {

/// The whole client on the sample game, as it is before its first scene.
struct ClientStage {
  ClientStage() {
    package = FileStore::folder(FileStore::Folder::Package);
    writable = FileStore::folder(FileStore::Folder::Persistent);
    ContentPacker::Pack(HOUSE_ROOT "/content", package);
    Layers::load(FileStore::read(package + "/layers.txt"));
    registerModules();
  }
  /// The program quits before its state goes: threads may still be at work.
  ~ClientStage() {
    Engine::quit();
    stage.frame();
  }

  /// Runs until the player can log in. Tells whether it came to that.
  bool start() {
    SceneSet::open("GameRoot");
    return runToLogin();
  }
  bool runToLogin() {
    // The loading thread takes its own time.
    for (int frame = 0; frame < 1000; ++frame) {
      stage.frame();
      if (state() == EGameStateType::LoginState) return true;
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return false;
  }
  static EGameStateType state() {
    const auto& states = GameStateMgr::InstanceIfExists();
    return states ? states->GetCurStateType() : EGameStateType::StateNone;
  }

  TestStage stage;
  std::string package, writable;
};

}  // namespace brelm

#pragma once

#include "client/ClientStage.h"
#include "engine/scene/Transform.h"
#include "engine/ui/text/UiLabel.h"
#include "ui/BrelmUITools.h"
#include "update/Version.h"
#include "update/launcher/VerUpdateUIEventListener.h"

namespace brelm {

/// The whole client before its start, and a player at the launcher's windows.
struct UpdateStage : ClientStage {
  using ClientStage::ClientStage;
  /// The failures that a test has brought about are in the log.
  ~UpdateStage() { TestStage::takeLog(); }

  standin::UpdateService& service() { return standIn.Updates(); }
  std::string cached(const std::string& path) const { return FileStore::tryRead(writable + path).value_or("missing"); }
  static std::string version() { return Version::Instance()->GetVersion(VersionType::Resource); }

  /// Tells whether the test came to hold; downloads take their own time.
  template <class Test>
  bool await(Test test) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
    while (std::chrono::steady_clock::now() < end) {
      stage.frame();
      if (test()) return true;
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return false;
  }
  bool awaitView(const std::string& view) {
    return await([&] { return SceneObject::find(view) != nullptr; });
  }

  /// Of a view that is shown.
  static Ptr<SceneObject> part(const std::string& view, const std::string& name) {
    return BrelmUITools::GetTrans(SceneObject::find(view)->transform(), name)->object();
  }
  static std::string label(const std::string& view, const std::string& name) {
    return part(view, name)->component<UiLabel>()->text();
  }
  /// As soon as the view is there.
  void answer(const std::string& view, const std::string& button) {
    ASSERT_TRUE(awaitView(view)) << view;
    part(view, button)->component<VerUpdateUIEventListener>()->onClick();
  }
};

}  // namespace brelm

#include "update/launcher/Launcher.h"

#include "core/files/JsonMgr.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/assets/AssetStore.h"
#include "engine/assets/Template.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "ui/BrelmUITools.h"
#include "update/SmallPkgManager.h"
#include "update/launcher/SmallPkgDownloadUIWindow.h"
#include "update/launcher/SmallPkgDownloadWindow.h"
#include "update/launcher/VerUpdateCheckPlayUIWindow.h"
#include "update/launcher/VerUpdateSplashWindow.h"
#include "update/launcher/VerUpdateUIEventListener.h"
#include "update/launcher/VerUpdateUILauncher.h"
#include "update/launcher/VerUpdateUITexture.h"
#include "update/launcher/VerUpdateUIWindow.h"
#include "update/launcher/VersionUpdateWindow.h"

namespace brelm {
namespace {

Ptr<SceneObject> createBelow(const Ptr<Transform>& parent, const std::string& name) {
  const Ptr<Template> plan = AssetStore::load<Template>("VerUpdate/" + name);
  if (!plan) throw IoError("The package has no template VerUpdate/" + name);
  return plan->create(parent);
}

}  // namespace

void Launcher::Register() {
  VerUpdateUIEventListener::Register();
  VersionUpdateWindow::Register();
  registerComponent<SmallPkgDownloadWindow, BrWindow>("SmallPkgDownloadWindow");
  registerComponent<VerUpdateUITexture, UiTexture>("VerUpdateUITexture");
  registerComponent<VerUpdateFixexdUITexture, UiTexture>("VerUpdateFixexdUITexture");
  registerComponent<VerUpdateUILauncher>("VerUpdateUILauncher")
      .method("DestroyAllUIs", &VerUpdateUILauncher::DestroyAllUIs);
}

void Launcher::InitUpdateJsons() {
  Shared().strLoadingIntroduction = JsonMgr::GetJsonStrByFileName("ResLoadingIntroductionList.json");
  Shared().strLoadingIntroductionText = JsonMgr::GetJsonStrByFileName("ResLoadingIntroductionTextList.json");
}

void Launcher::LoadVerUpdateRoot() {
  State& state = Shared();
  if (state.verUpdateUIRoot) return;
  // Only an update can mend a file that is damaged, so that must not hold it up.
  guard(&Launcher::InitUpdateJsons);
  const Ptr<SceneObject> start = SceneObject::find("_GameRoot");
  state.verUpdateUIRoot = createBelow(start ? start->transform() : nullptr, "verUpdateUIRoot");
  const Ptr<Transform> windowRoot = BrelmUITools::GetTrans(state.verUpdateUIRoot->transform(), "window_root");
  state.verUpdateUILauncher = windowRoot->object()->addComponent<VerUpdateUILauncher>();
}

Ptr<SceneObject> Launcher::Open(const std::string& name) {
  LoadVerUpdateRoot();
  return createBelow(Shared().verUpdateUILauncher->transform(), name);
}

void Launcher::LoadVerUpdateSplashWindow(const Ptr<SplashParameter>& parameter) {
  constexpr char kName[] = "VerUpdateSplashWindow";
  const Ptr<SceneObject> gamesRoot = SceneObject::find("_GameRoot/UIRoot/window_root");
  const Ptr<SceneObject> window = gamesRoot ? createBelow(gamesRoot->transform(), kName) : Open(kName);
  // Each root's camera sees its own layer alone.
  if (gamesRoot) BrelmTools::SetLayerRecursive(window->transform(), gamesRoot->layer());
  window->addComponent<VerUpdateSplashWindow>()->InitParams(parameter);
}

void Launcher::OpenVerUpdateUIWindow() {
  Shared().verUpdateWindow = Open("VerUpdateUIWindow")->addComponent<VerUpdateUIWindow>();
}
void Launcher::OpenSmallPkgDownloadUIWindow() {
  Open("SmallPkgDownloadUIWindow")->addComponent<SmallPkgDownloadUIWindow>();
}
void Launcher::OpenCheckCanPlayUIWindow() {
  Open("VerUpdateCheckPlayUIWindow")->addComponent<VerUpdateCheckPlayUIWindow>();
}

void Launcher::CloseVerUpdateUIWindow() {
  if (const Ptr<VerUpdateUIWindow> window = std::exchange(Shared().verUpdateWindow, nullptr)) destroy(window->object());
  if (SmallPkgManager::IsFullPkg()) CloseRoot();
}

void Launcher::CloseSmallPkgDownloadUIWindow() { CloseRoot(); }

void Launcher::CloseRoot() {
  if (const auto script = std::exchange(Shared().verUpdateUILauncher, nullptr)) guard([&] { script->DestroyAllUIs(); });
  if (const Ptr<SceneObject> root = std::exchange(Shared().verUpdateUIRoot, nullptr)) destroy(root);
}

}  // namespace brelm

#include "update/launcher/Launcher.h"

#include "engine/assets/AssetStore.h"
#include "engine/assets/Template.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "ui/BrelmUITools.h"
#include "update/SmallPkgManager.h"
#include "update/launcher/SmallPkgDownloadUIWindow.h"
#include "update/launcher/VerUpdateCheckPlayUIWindow.h"
#include "update/launcher/VerUpdateUIWindow.h"

namespace brelm {
namespace {

Ptr<SceneObject> createBelow(const Ptr<Transform>& parent, const std::string& name) {
  const Ptr<Template> plan = AssetStore::load<Template>("VerUpdate/" + name);
  if (!plan) throw IoError("The package has no template VerUpdate/" + name);
  return plan->create(parent);
}

}  // namespace

Ptr<SceneObject> Launcher::Open(const std::string& name) {
  Ptr<SceneObject>& root = Shared().verUpdateUIRoot;
  if (!root) {
    const Ptr<SceneObject> start = SceneObject::find("_GameRoot");
    root = createBelow(start ? start->transform() : nullptr, "verUpdateUIRoot");
  }
  return createBelow(BrelmUITools::GetTrans(root->transform(), "window_root"), name);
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
  if (const Ptr<SceneObject> root = std::exchange(Shared().verUpdateUIRoot, nullptr)) destroy(root);
}

}  // namespace brelm

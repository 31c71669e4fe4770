/*
 * Gives a component path lookups and small view helpers that start at its own transform, so no
 * root has to be attached beforehand. Clicks reach their handler through a listener component on
 * the button's object.
 */
#include "update/launcher/LauncherWindow.h"

#include "core/tools/BrelmTools/Scene.h"
#include "engine/scene/Transform.h"
#include "engine/ui/controls/UiProgressBar.h"
#include "engine/ui/text/UiLabel.h"
#include "ui/BrelmUITools.h"

namespace brelm {

Ptr<SceneObject> LauncherWindow::Find(std::string_view path) const {
  Ptr<Transform> found = transform();
  for (const std::string& name : splitText(path, "/")) found = BrelmUITools::GetTrans(found, name);
  if (!found) throw KeyMissing(concat(object()->name(), " has no object ", path));
  return found->object();
}

void LauncherWindow::Show(std::string_view path, bool isShown) const { Find(path)->setActive(isShown); }
void LauncherWindow::SetLabel(std::string_view path, const std::string& text) const {
  Find(path)->component<UiLabel>()->setText(text);
}
void LauncherWindow::SetSlider(std::string_view path, float value) const {
  Find(path)->component<UiProgressBar>()->setValue(value);
}

void LauncherWindow::RegisterOnClick(std::string_view path, const Delegate<void()>& handler) const {
  // Reuses a listener that is already there: it has a single handler slot, so a new registration
  // overwrites the old one instead of both answering.
  BrelmTools::GetOrAddComponent<VerUpdateUIEventListener>(Find(path))->clicked = handler;
}

}  // namespace brelm

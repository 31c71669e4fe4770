/*
 * Resolves slash-separated paths below one attached root and shows, labels, fills or wires the
 * objects found. Attach has to come first, since each lookup starts at its root. Clicks take one
 * of two ways: outside the framework a listener on the object runs the handler, while inside it
 * the handler waits in a map until Click looks it up.
 */
#include "update/launcher/LauncherViews.h"

#include "core/tools/BrelmTools/Scene.h"
#include "engine/scene/Transform.h"
#include "engine/ui/controls/UiProgressBar.h"
#include "engine/ui/text/UiLabel.h"
#include "ui/BrelmUITools.h"
#include "ui/lists/VariableScrollView.h"
#include "update/launcher/VerUpdateUIEventListener.h"

namespace brelm {

void LauncherViews::Attach(Transform& root, Home home) {
  m_root = &root;
  m_home = home;
}

Ptr<SceneObject> LauncherViews::Find(std::string_view path) const {
  if (!m_root) throw InvalidOperation("the launcher's window has not been created yet");
  Ptr<Transform> found = m_root;
  for (const std::string& name : splitText(path, "/")) found = BrelmUITools::GetTrans(found, name);
  if (!found) throw KeyMissing(concat(m_root->object()->name(), " has no object ", path));
  return found->object();
}

void LauncherViews::Show(std::string_view path, bool isShown) const { Find(path)->setActive(isShown); }

void LauncherViews::SetLabel(std::string_view path, const std::string& text) const {
  Find(path)->component<UiLabel>()->setText(text);
}

void LauncherViews::SetSlider(std::string_view path, float value) const {
  Find(path)->component<UiProgressBar>()->setValue(value);
}

void LauncherViews::ShowStory(const std::string& text) const {
  const auto list = BrelmTools::GetOrAddComponent<VariableScrollView>(Find("update_story/ScrollRoot/StoryScrollView"));
  // Copies the text, so the list can still fill the item after the caller's string is gone.
  const auto fill = [text](const Ptr<Transform>& item, int) {
    item->object()->setActive(true);
    BrelmUITools::GetTrans(item, "RuleText")->object()->component<UiLabel>()->setText(text);
  };
  // Skipped once the list has a scroll view, so a later story can reuse the same list.
  if (!list->GetScrollView()) list->Init(ViewDirection::Vertical);
  list->RefreshAll();
  list->AddScrollItem(Find("update_story/StoryItem")->transform(), fill, 1);
}

void LauncherViews::RegisterOnClick(std::string_view path, const Delegate<void()>& handler) {
  // The key is the object rather than its path, because a click brings only the object.
  if (IsInFramework()) return void(m_buttons[Find(path)] = handler);
  // The button is a part of the window, so it is not clicked after the window's end.
  VerUpdateUIEventListener::RegisterOnClick(Find(path), nullptr, [handler](const auto&, const auto&) { handler(); });
}

void LauncherViews::Click(const Ptr<SceneObject>& button) {
  // The handler is copied out first, so it may replace its own entry while it runs.
  if (const auto handler = m_buttons.valueOr(button, nullptr)) handler();
}

}  // namespace brelm

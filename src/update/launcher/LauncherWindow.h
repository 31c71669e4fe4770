#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/touch/UiEventReceiver.h"

namespace brelm {

/// Hands the clicks on its object on.
class VerUpdateUIEventListener : public Component, public UiEventReceiver {
 public:
  void onClick() override {
    if (const auto handler = clicked) handler();
  }
  void onDestroy() override { clicked = nullptr; }

  Delegate<void()> clicked;
};

/// What the launcher's windows do with the objects of their templates. A path is names with slashes between them, each
/// found anywhere below the one before; an object that is not there throws KeyMissing.
class LauncherWindow : public Component {
 public:
  Ptr<SceneObject> Find(std::string_view path) const;

 protected:
  void Show(std::string_view path, bool isShown = true) const;
  void SetLabel(std::string_view path, const std::string& text) const;
  /// Of a total of nothing, nothing is done.
  static float Fraction(int64_t part, int64_t total) { return total > 0 ? static_cast<float>(part) / total : 0; }
  void SetSlider(std::string_view path, float value) const;
  /// In place of what it did before.
  void RegisterOnClick(std::string_view path, const Delegate<void()>& handler) const;
};

}  // namespace brelm

#pragma once
#include <string>
#include <string_view>

#include "Ground.h"

namespace engine {
class SceneObject;
class Transform;
}  // namespace engine

namespace brelm {

/// What the launcher's windows do with the objects of their templates. A path is names with slashes between them, each
/// found anywhere below the one before; an object that is not there throws KeyMissing.
///
/// It is the part that a plain component shares with its twin in the window framework, so it is no component itself.
class LauncherViews {
 public:
  Ptr<SceneObject> Find(std::string_view path) const;

 protected:
  /// Before the framework exists, buttons get listeners of their own. In it, their clicks come through `Click`.
  enum class Home { Launcher, Framework };

  /// First of all. The root is the window's own.
  void Attach(Transform& root, Home home = Home::Launcher);
  bool IsInFramework() const { return m_home == Home::Framework; }

  void Show(std::string_view path, bool isShown = true) const;
  void SetLabel(std::string_view path, const std::string& text) const;
  /// Of a total of nothing, nothing is done.
  static float Fraction(int64_t part, int64_t total) { return total > 0 ? static_cast<float>(part) / total : 0; }
  void SetSlider(std::string_view path, float value) const;
  /// Makes the text the one item of the story's list.
  void ShowStory(const std::string& text) const;

  /// In place of what it did before.
  void RegisterOnClick(std::string_view path, const Delegate<void()>& handler);
  /// Nothing for an object without a handler.
  void Click(const Ptr<SceneObject>& button);

 private:
  Transform* m_root = nullptr;
  Home m_home = Home::Launcher;
  OrderedMap<Ptr<SceneObject>, Delegate<void()>> m_buttons;
};

}  // namespace brelm

#pragma once
#include "Ground.h"

namespace engine {
class SceneObject;
class Transform;
class TweenPosition;
}  // namespace engine

namespace brelm {

class UIEventData;

/// A button of which one in a group is chosen, with the two children that show whether it is.
struct TabBtnGroup {
  enum class Mark { None, Selected, Unselected };
  using NameRule = Mark (*)(const std::string& childName);
  using Click = Delegate<void(const Ptr<SceneObject>& clicked, const Ptr<UIEventData>& data)>;

  /// Of several children that are the same mark the last one counts.
  static TabBtnGroup Of(const Ptr<Transform>& button, NameRule rule);
  bool HasBothMarks() const { return m_selectTrans && m_unselectTrans; }
  /// Shows the one mark and, unless told to leave it, hides the other.
  void Show(bool isChosen, bool switchesUnselected = true) const;
  /// For every event trigger in the button.
  void RegisterClicks(const Click& click) const;

  Ptr<Transform> m_button, m_selectTrans, m_unselectTrans;
  int index = 0;
};

/// The highlight that slides to the chosen button.
namespace SelectBox {

/// Makes the tween wait for `Slide`, whatever its window does.
void Tame(TweenPosition& tween);
/// The box belongs to the button from now on, and its tween leads there from where it is; without callbacks.
void Aim(TweenPosition& tween, const Ptr<Transform>& button);
void Slide(TweenPosition& tween, const Delegate<void()>& onArrival);
/// The seconds of a slide where the template does not say.
inline constexpr float kDuration = 0.33f;

}  // namespace SelectBox

}  // namespace brelm

#pragma once
#include "engine/scene/Component.h"
#include "engine/scene/EndsEvenUnwoken.h"
#include "ui/widgets/tabs/TabBtnGroup.h"

namespace brelm {

/// A tab bar over buttons that a template has laid out:
///
///   tabs
///     selectedBox       optional: slides to the chosen button
///     tab1              the number at the end of the name counts, from 1; it has an event trigger, or a child has
///       selected
///       unselected
class BrelmBtnTab : public Component, public EndsEvenUnwoken {
 public:
  /// The first button is shown as chosen. Both are functions of a script: `clickCB` gets the place of the chosen one
  /// among the buttons, `InitCB` each button and its place among the children, both from 1. Clicks within `interval`
  /// seconds of the last are dropped. Without `needHide` the unselected marks always stay.
  void InitBtnTab(const Ptr<Transform>& parentNode, const Ptr<Object>& clickCB, const Ptr<Object>& InitCB,
                  float interval, bool needHide);
  /// A function that gets the number of a button, and may refuse it.
  void SetCheckClickItem(const Ptr<Object>& check);
  /// Chooses the button of that number, also when it is the chosen one.
  void SetSelORUnSel(int curIndex, bool isImmediately);
  /// While this is off, a choice does nothing.
  void RefreshView(bool refreshes) { m_bRefreshView = refreshes; }
  void Reset() {}
  /// The digits at the end of the name; 0 without any.
  static int GetIndexByName(std::string_view name);

  void onDestroy() override;

 private:
  void AddTabBtn(const Ptr<Transform>& root, const Ptr<Object>& InitCB);
  void InitSelectedTab();
  void ClickIsNull(const Ptr<SceneObject>& clicked, const Ptr<UIEventData>& data);

  Delegate<void(int place)> m_callBack;
  Delegate<bool(int number)> m_checkClickItem;
  List<TabBtnGroup> m_tabBtnLs;
  Ptr<TweenPosition> m_selectedTween;
  double m_lastClickTime = 0;
  float m_interval = 0.15f;
  bool m_bRefreshView = true, m_needHide = false;
};

}  // namespace brelm

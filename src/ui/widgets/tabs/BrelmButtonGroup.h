#pragma once
#include "ui/widgets/tabs/TabBtnGroup.h"

namespace brelm {

/// Any buttons of which one is chosen. Their marks have "select" and "unSelect" in their names. The owner tells the
/// group of clicks; a button that is added again gets its new marks.
class BrelmButtonGroup : public Object {
 public:
  BrelmButtonGroup() = default;
  /// With `autoAddChild` the children are the buttons, whether they have marks or not.
  BrelmButtonGroup(const Ptr<Transform>& rootTrans, bool autoAddChild, bool includDisable);

  /// Only one with both marks.
  void AddItem(const Ptr<Transform>& button);
  /// The button is the parent of the two, if they have the same.
  void AddItem(const Ptr<Transform>& selectTrans, const Ptr<Transform>& unselectTrans);
  /// False, and nothing happens, for the chosen one unless it is forced.
  bool ClickButton(const Ptr<Transform>& button, bool forceClick = false);
  /// Only switches its marks.
  void SetButton(const Ptr<Transform>& button, bool select) const;
  const Ptr<Transform>& GetLastClick() const { return m_lastClickButton; }

 private:
  OrderedMap<Ptr<Transform>, TabBtnGroup> m_buttonGroupDic;
  Ptr<Transform> m_lastClickButton;
};

}  // namespace brelm

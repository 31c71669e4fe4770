#pragma once
#include "ui/widgets/tabs/TabBtnGroup.h"

namespace brelm {

/// A plain tab bar over the first children of a node that have the marks "select" and "unselect". Each one's name ends
/// in the digit of its place, from 0.
class BtnTab : public Object {
 public:
  BtnTab(const Ptr<Transform>& parentNode, const Delegate<void(int place)>& clickCB);
  /// Nothing for the one that is chosen already.
  void SetSelORUnSel(int curIndex);
  /// The next choice counts, whichever it is.
  void Reset() { m_curSelectIndex = -1; }

 private:
  void AddTabBtn(const Ptr<Transform>& root);
  void ClickIsNull(const Ptr<SceneObject>& clicked, const Ptr<UIEventData>& data);

  Delegate<void(int)> m_callBack;
  List<TabBtnGroup> m_tabBtnLs;
  int m_curSelectIndex = -1;
};

}  // namespace brelm

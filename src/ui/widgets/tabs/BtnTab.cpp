#include "ui/widgets/tabs/BtnTab.h"

#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace brelm {

namespace {

TabBtnGroup::Mark markOfPlainTab(const std::string& childName) {
  const std::string name = lowerText(childName);
  if (name.find("unselect") != std::string::npos) return TabBtnGroup::Mark::Unselected;
  return name == "select" ? TabBtnGroup::Mark::Selected : TabBtnGroup::Mark::None;
}

}  // namespace

BtnTab::BtnTab(const Ptr<Transform>& parentNode, const Delegate<void(int)>& clickCB) : m_callBack(clickCB) {
  AddTabBtn(parentNode);
}

void BtnTab::AddTabBtn(const Ptr<Transform>& root) {
  if (!root) return Log::error("[RootTrans is Null]");
  for (const auto& child : root->children()) {
    const TabBtnGroup button = TabBtnGroup::Of(child, &markOfPlainTab);
    if (!button.HasBothMarks()) return;
    button.RegisterClicks(engine::bind(this, &BtnTab::ClickIsNull));
    m_tabBtnLs.add(button);
  }
}

void BtnTab::ClickIsNull(const Ptr<SceneObject>& clicked, const Ptr<UIEventData>&) {
  const char last = clicked && !clicked->name().empty() ? clicked->name().back() : ' ';
  if (last >= '0' && last <= '9') SetSelORUnSel(last - '0');
}

void BtnTab::SetSelORUnSel(int curIndex) {
  if (curIndex == m_curSelectIndex) return;
  for (int i = 0; i < m_tabBtnLs.count(); ++i) {
    if (i == curIndex) {
      if (m_callBack) m_callBack(i);
      m_curSelectIndex = i;
    }
    m_tabBtnLs[i].Show(i == curIndex);
  }
}

}  // namespace brelm

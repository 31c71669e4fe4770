#include "ui/widgets/tabs/BrelmButtonGroup.h"

#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/UiTools.h"

namespace brelm {

namespace {

TabBtnGroup::Mark markOfGroupButton(const std::string& name) {
  if (name.find("unSelect") != std::string::npos) return TabBtnGroup::Mark::Unselected;
  return name.find("select") != std::string::npos ? TabBtnGroup::Mark::Selected : TabBtnGroup::Mark::None;
}

}  // namespace

BrelmButtonGroup::BrelmButtonGroup(const Ptr<Transform>& rootTrans, bool autoAddChild, bool includDisable) {
  if (!rootTrans) Log::error("[RootTrans is Null]");
  if (!rootTrans || !autoAddChild) return;
  for (const auto& child : rootTrans->children()) {
    if (includDisable || child->object()->activeSelf())
      m_buttonGroupDic[child] = TabBtnGroup::Of(child, &markOfGroupButton);
  }
}

void BrelmButtonGroup::AddItem(const Ptr<Transform>& button) {
  const TabBtnGroup marks = TabBtnGroup::Of(button, &markOfGroupButton);
  AddItem(marks.m_selectTrans, marks.m_unselectTrans);
}

void BrelmButtonGroup::AddItem(const Ptr<Transform>& selectTrans, const Ptr<Transform>& unselectTrans) {
  if (!selectTrans || !unselectTrans) return;
  const Ptr<Transform>& button = selectTrans->parent();
  if (button && button == unselectTrans->parent()) m_buttonGroupDic[button] = {button, selectTrans, unselectTrans};
}

bool BrelmButtonGroup::ClickButton(const Ptr<Transform>& button, bool forceClick) {
  if (button == m_lastClickButton && !forceClick) return false;
  SetButton(button, true);
  for (const auto& [other, marks] : m_buttonGroupDic) {
    if (other != button) SetButton(other, false);
  }
  m_lastClickButton = button;
  return true;
}

void BrelmButtonGroup::SetButton(const Ptr<Transform>& button, bool select) const {
  const TabBtnGroup marks = m_buttonGroupDic.valueOr(button, {});
  if (marks.m_selectTrans) UiTools::setActive(marks.m_selectTrans->object(), select);
  if (marks.m_unselectTrans) UiTools::setActive(marks.m_unselectTrans->object(), !select);
}

}  // namespace brelm

#include "ui/widgets/tabs/BrelmDropDown.h"

#include <optional>

#include "engine/ui/layout/UiScrollView.h"
#include "engine/ui/text/UiLabel.h"
#include "engine/ui/tweens/UiSpringPanel.h"
#include "ui/BrelmUITools.h"
#include "ui/events/WindowEventLister.h"
#include "ui/windows/BaseUIViewComponent.h"

namespace brelm {

namespace {

/// What stands behind the first underscore of its name, up to the next.
std::optional<int> numberOfDropItem(const Ptr<Transform>& item) {
  const auto parts = splitText(item->object()->name(), "_");
  int32_t number = 0;
  return parts.size() > 1 && parseNumber(parts[1], number) ? std::optional(number) : std::nullopt;
}

void showAlone(const Ptr<Transform>& node, bool isShown) { BaseUIViewComponent::SetActive(node, isShown, false); }

/// With its children, but never with the mark of the choice.
void showDropEntry(const Ptr<Transform>& entry, bool isShown) {
  if (!entry) return;
  showAlone(entry, isShown);
  for (const auto& child : entry->children()) showAlone(child, isShown && child->object()->name() != "selected");
}

void copyLabel(const Ptr<Transform>& item, std::string_view path, const Ptr<Transform>& to) {
  if (const auto from = BrelmUITools::GetComponentInChild<UiLabel>(item, path))
    BaseUIViewComponent::SetLabel(to, from->text());
}

}  // namespace

// ---- Setting up

void BrelmDropDown::InitDropDown(const CallBack& callBack, const ShowCallBack& showListCallback) {
  dropAwake();
  m_callBack = callBack;
  m_showListCallback = showListCallback;
  for (const auto& entry : transList) {
    if (!entry || entry->object()->name().find("btn_") == std::string::npos) continue;
    if (const auto number = numberOfDropItem(entry)) btnList.add(*number, entry);
    RegisterBtnClick(entry);
  }
  SetActiveButton(false);
}

void BrelmDropDown::dropAwake() {
  dropListRootTrans = transform()->find("dropList");
  if (dropListRootTrans) {
    transList.addRange(dropListRootTrans->children());
    startPos = dropListRootTrans->localPosition();
  }
  transList.addRange(transform()->children());
  selectTrans = BrelmUITools::GetTrans(transform(), "selected");
  arrow_down = BrelmUITools::GetTrans(selectTrans, "arrow_down");
  arrow_up = BrelmUITools::GetTrans(selectTrans, "arrow_on");
  selectlabel = BrelmUITools::GetTrans(selectTrans, "label");
  otherTransRoot = BrelmUITools::GetTrans(transform(), "otherTranRoot");
  WindowEventLister::Instance()->RegisterOnClick(selectTrans->object(), weakly(this, &BrelmDropDown::OnHeaderClick));
}

void BrelmDropDown::RegisterBtnClick(const Ptr<Transform>& button) {
  const Ptr<Transform> mark = BrelmUITools::GetTrans(button, "unselected");
  if (!mark) return;
  if (!firstSelect) firstSelect = mark;
  WindowEventLister::Instance()->RegisterOnClick(mark->object(), weakly(this, &BrelmDropDown::OnItemClick));
}

void BrelmDropDown::AddOneBtn(const Ptr<Transform>& button) {
  if (!dropListRootTrans) return;
  const auto number = numberOfDropItem(button);
  if (!number || !btnList.add(*number, button)) return;
  transList.add(button);
  RegisterBtnClick(button);
}

void BrelmDropDown::RemoveOneBtn() {
  const int number = btnList.count();
  if (!dropListRootTrans || !btnList.contains(number)) return;
  const Ptr<Transform> button = btnList.at(number);
  btnList.remove(number);
  transList.remove(button);
  if (button) destroy(button->object());
}

void BrelmDropDown::Clear() {
  for (int number = 1; number <= btnList.count(); ++number) {
    if (const auto button = btnList.valueOr(number, nullptr)) destroyNow(button->object());
  }
  btnList.clear();
  // What holds the items and stands beside them opens and closes with those that come next.
  transList.removeIf([&](const Ptr<Transform>& entry) { return !entry || entry->parent() != transform(); });
}

void BrelmDropDown::onDestroy() {
  m_callBack = nullptr;
  m_showListCallback = nullptr;
}

// ---- Opening and closing

void BrelmDropDown::SetActiveButton(bool isShow) {
  isButtonShow = isShow;
  if (activeBtnNum < 1) {
    for (const auto& entry : walk(transList)) showDropEntry(entry, isShow);
  } else {
    BrelmUITools::SetActive(otherTransRoot, isShow);
    BrelmUITools::SetActive(dropListRootTrans, isShow);
    for (int number = 1; number <= btnList.count(); ++number) {
      const Ptr<Transform> button = btnList.valueOr(number, nullptr);
      number > activeBtnNum ? showAlone(button, false) : showDropEntry(button, isShow);
    }
  }
  BaseUIViewComponent::SetActive(selectTrans, true);
  BaseUIViewComponent::SetActive(arrow_down, isShow);
  BaseUIViewComponent::SetActive(arrow_up, !isShow);
}

void BrelmDropDown::OnHeaderClick(const Ptr<SceneObject>&, const Ptr<UIEventData>&) {
  SetActiveButton(!isButtonShow);
  BaseUIViewComponent::SetActive(lastSelect, true);
  BaseUIViewComponent::SetActive(lastUnSelect, false);
  if (m_showListCallback) m_showListCallback(isButtonShow);
}

void BrelmDropDown::ReturnToTop() {
  constexpr float kStrength = 8;
  if (dropListRootTrans) UiSpring::begin<UiSpringPanel>(dropListRootTrans->object(), startPos, kStrength);
}

// ---- Choosing

void BrelmDropDown::OnItemClick(const Ptr<SceneObject>& mark, const Ptr<UIEventData>&) {
  const Ptr<Transform> button = mark->transform()->parent();
  if (const int number = numberOfDropItem(button).value_or(0); number > 0) ClickButton(number, button);
}

void BrelmDropDown::ClickFirstButton() {
  if (firstSelect) ClickButton(1, Ptr(firstSelect->parent()));
}

void BrelmDropDown::ClickButton(int index, const Ptr<Transform>& button) {
  Unmark();
  if (m_callBack) m_callBack(index);
  copyLabel(button, "unselected/label", BrelmUITools::GetTrans(button, "selected/label"));
  Choose(button);
}

void BrelmDropDown::SelectDrop(int curIndex) {
  Unmark();
  const Ptr<Transform> button = btnList.valueOr(curIndex, nullptr);
  if (!button) return;
  Choose(button);
  if (m_callBack) m_callBack(curIndex);
}

void BrelmDropDown::Unmark() const {
  showAlone(lastSelect, false);
  showAlone(lastUnSelect, true);
}

void BrelmDropDown::Choose(const Ptr<Transform>& button) {
  lastSelect = BrelmUITools::GetTrans(button, "selected");
  lastUnSelect = BrelmUITools::GetTrans(button, "unselected");
  if (lastSelect) copyLabel(lastSelect, "label", selectlabel);
  showAlone(lastSelect, true);
  SetActiveButton(false);
}

}  // namespace brelm

#include "ui/widgets/tabs/TabBtnGroup.h"

#include "engine/ui/tweens/TweenPosition.h"
#include "ui/BrelmUITools.h"
#include "ui/events/WindowEventLister.h"

namespace brelm {

TabBtnGroup TabBtnGroup::Of(const Ptr<Transform>& button, NameRule rule) {
  TabBtnGroup found;
  found.m_button = button;
  for (const auto& child : button->children()) {
    const Mark mark = rule(child->object()->name());
    if (mark != Mark::None) (mark == Mark::Selected ? found.m_selectTrans : found.m_unselectTrans) = child;
  }
  return found;
}

void TabBtnGroup::Show(bool isChosen, bool switchesUnselected) const {
  BrelmUITools::SetActive(m_selectTrans, isChosen);
  if (switchesUnselected) BrelmUITools::SetActive(m_unselectTrans, !isChosen);
}

void TabBtnGroup::RegisterClicks(const Click& click) const {
  for (const auto& trigger : m_button->object()->componentsInChildren<UIBrEventTigger>(true))
    WindowEventLister::Instance()->RegisterOnClick(trigger->object(), click);
}

void SelectBox::Tame(TweenPosition& tween) {
  tween.setEnabled(false);
  tween.style = Tween::Style::Once;
  tween.useType = Tween::Normal;
  tween.playsAutomatically = false;
}

void SelectBox::Aim(TweenPosition& tween, const Ptr<Transform>& button) {
  tween.transform()->setParent(button);
  tween.from = tween.transform()->localPosition();
  tween.to = {};
  tween.onFinished->clear();
}

void SelectBox::Slide(TweenPosition& tween, const Delegate<void()>& onArrival) {
  tween.onFinished->set(onArrival);
  tween.play();
  tween.reset();
}

}  // namespace brelm

#include "ui/widgets/tabs/BrelmBtnTab.h"

#include "core/tools/BrelmTools/Scene.h"
#include "engine/scene/Clock.h"
#include "engine/ui/tweens/TweenPosition.h"
#include "lua/calls/BridgeCalls.h"
#include "ui/BrelmUITools.h"
#include "ui/events/UIEventData.h"

namespace brelm {

namespace {

TabBtnGroup::Mark markOfNumberedTab(const std::string& childName) {
  const std::string name = lowerText(childName);
  if (name.find("unselected") != std::string::npos) return TabBtnGroup::Mark::Unselected;
  return name == "selected" ? TabBtnGroup::Mark::Selected : TabBtnGroup::Mark::None;
}

}  // namespace

void BrelmBtnTab::InitBtnTab(const Ptr<Transform>& parentNode, const Ptr<Object>& clickCB, const Ptr<Object>& InitCB,
                             float interval, bool needHide) {
  m_tabBtnLs.clear();
  m_callBack = CSCallLua::CSCallLuaBridgeBrelmBtnTabClick(clickCB);
  m_interval = interval;
  m_needHide = needHide;
  AddTabBtn(parentNode, InitCB);
  InitSelectedTab();
}

void BrelmBtnTab::SetCheckClickItem(const Ptr<Object>& check) {
  m_checkClickItem = CSCallLua::CSCallLuaBridgeBrelmBtnCheckClick(check);
}

void BrelmBtnTab::onDestroy() {
  m_callBack = nullptr;
  m_checkClickItem = nullptr;
}

void BrelmBtnTab::AddTabBtn(const Ptr<Transform>& root, const Ptr<Object>& InitCB) {
  if (!root) return Log::error("[RootTrans is Null]");
  const auto onInit = InitCB ? CSCallLua::CSCallLuaBridgeOnClickItemCall(InitCB) : nullptr;
  int place = 0;
  for (const auto& child : root->children()) {
    ++place;
    if (!child) continue;
    if (!m_selectedTween && lowerText(child->object()->name()).find("selected") != std::string::npos) {
      BrelmUITools::SetActive(child, true);
      m_selectedTween = BrelmTools::GetOrAddComponent<TweenPosition>(child->object());
      SelectBox::Tame(*m_selectedTween);
      continue;
    }
    TabBtnGroup button = TabBtnGroup::Of(child, &markOfNumberedTab);
    if (!button.HasBothMarks()) continue;
    button.index = GetIndexByName(child->object()->name());
    button.RegisterClicks(weakly(this, &BrelmBtnTab::ClickIsNull));
    m_tabBtnLs.add(button);
    if (onInit) onInit(child, place, nullptr);
  }
}

void BrelmBtnTab::InitSelectedTab() {
  for (int i = 0; i < m_tabBtnLs.count(); ++i) {
    BrelmUITools::SetActive(m_tabBtnLs[i].m_selectTrans, i == 0);
    BrelmUITools::SetActive(m_tabBtnLs[i].m_unselectTrans, i != 0 || !m_needHide);
  }
  if (m_selectedTween && !m_tabBtnLs.empty())
    BrelmTools::SetParentKeepLocalState(m_selectedTween->transform(), m_tabBtnLs[0].m_button);
}

int BrelmBtnTab::GetIndexByName(std::string_view name) {
  int32_t number = 0;
  parseNumber(name.substr(name.find_last_not_of("0123456789") + 1), number);
  return number;
}

void BrelmBtnTab::ClickIsNull(const Ptr<SceneObject>& clicked, const Ptr<UIEventData>&) {
  if (!clicked || Clock::realTime() - m_lastClickTime < m_interval) return;
  m_lastClickTime = Clock::realTime();
  int number = GetIndexByName(clicked->name());
  if (const auto& parent = clicked->transform()->parent(); number < 1 && parent)
    number = GetIndexByName(parent->object()->name());
  if (number >= 1) SetSelORUnSel(number, false);
}

void BrelmBtnTab::SetSelORUnSel(int curIndex, bool isImmediately) {
  if ((m_checkClickItem && !m_checkClickItem(curIndex)) || !m_bRefreshView) return;
  int chosen = 0;
  for (int i = 0; i < m_tabBtnLs.count(); ++i) {
    const TabBtnGroup button = m_tabBtnLs[i];
    const bool isChosen = button.index == curIndex;
    if (isChosen) chosen = i + 1;
    const Delegate<void()> show = [button, isChosen, hides = m_needHide] { button.Show(isChosen, hides); };
    const bool slides = isChosen && m_selectedTween;
    if (slides) {
      SelectBox::Aim(*m_selectedTween, button.m_button);
      SelectBox::Slide(*m_selectedTween, isImmediately ? nullptr : show);
    }
    if (!slides || isImmediately) show();
  }
  if (chosen > 0 && m_callBack) m_callBack(chosen);
}

}  // namespace brelm

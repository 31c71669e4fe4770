/*
 * Sorts a window's tweens into lists by the occasion on which they play, plays those lists and
 * tells how long that takes, and shifts the depths of the window's panels. AddTweeners fills the
 * lists through ListsOf, and PlayUITweenByType reads them back through GetTweenerLists, so both
 * must agree on where a use type goes. Depths are a separate matter: SetPanelDepth does nothing
 * until CacheUIPanelDepth has run.
 */
#include "ui/windows/BrelmUIAttr.h"

#include "engine/scene/SceneObject.h"
#include "engine/ui/tweens/Tween.h"
#include "engine/ui/widgets/UiPanel.h"
#include "ui/BrelmUITools.h"

namespace brelm {
namespace {

/// A template's panels leave this much room below the next window's.
constexpr int kAdvisedPanelDepth = 100;

bool playsWithWindow(const Ptr<Tween>& tween) {
  return tween && tween->playsAutomatically && tween->style == Tween::Style::Once;
}

}  // namespace

List<BrelmUIAttr::Tweens*> BrelmUIAttr::ListsOf(int useType) {
  // Built anew on each call, because it points at the lists of this very object. OutSight names
  // two lists, so such a tween plays both on closing and on pausing; InSight and InOrOutSight work
  // alike.
  const std::pair<int, List<Tweens*>> kLists[] = {
      {Tween::Open, {&openTweenerList}},
      {Tween::Close, {&closeTweenerList}},
      {Tween::OpenClose, {&openCloseTweenerList}},
      {Tween::Normal, {&normalTweenerList}},
      {Tween::Pause, {&pauseTweenerList}},
      {Tween::OutSight, {&closeTweenerList, &pauseTweenerList}},
      {Tween::Resume, {&resumeTweenerList}},
      {Tween::InSight, {&openTweenerList, &resumeTweenerList}},
      {Tween::PauseResume, {&pauseResumeTweenerList}},
      {Tween::InOrOutSight, {&openCloseTweenerList, &pauseResumeTweenerList}},
  };
  for (const auto& [type, lists] : kLists) {
    if (type == useType) return lists;
  }
  return {};
}

void BrelmUIAttr::AddTweeners(const Tweens& tweens) {
  for (const Ptr<Tween>& tween : tweens) {
    if (!playsWithWindow(tween)) continue;
    for (Tweens* list : ListsOf(tween->useType)) {
      list->add(tween);
      // The two-way tweens run backward on closing and so count too: 0.3 seconds after a delay of
      // 0.2 raise the timer to 0.5.
      if (list == &closeTweenerList || list == &openCloseTweenerList) CalcCloseTweenerDuration(tween);
      if (list == &normalTweenerList) AddNormalTweenerHashInfo(tween->object(), tween);
    }
  }
}

void BrelmUIAttr::CalcCloseTweenerDuration(const Ptr<Tween>& tween) {
  if (tween) closeTweenerTimer = std::max(closeTweenerTimer, tween->duration + tween->delay);
}

void BrelmUIAttr::AddNormalTweenerHashInfo(const Ptr<SceneObject>& gb, const Ptr<Tween>& tween) {
  if (gb && tween) normalTweenerContainer[gb->instanceId()].add(tween);
}

void BrelmUIAttr::ClearTweens(int useType) {
  // OutSight shares its lists with Close and Pause, so clearing it drops their tweens as well.
  for (Tweens* list : ListsOf(useType)) list->clear();
}

bool BrelmUIAttr::GetTweenerLists(int useType, Tweens& oneWay, Tweens& twoWay) const {
  const bool opensOrCloses = useType == Tween::Open || useType == Tween::Close;
  if (!opensOrCloses && useType != Tween::Pause && useType != Tween::Resume) {
    oneWay = twoWay = {};
    return false;
  }
  if (opensOrCloses) {
    oneWay = IsWayIn(useType) ? openTweenerList : closeTweenerList;
    twoWay = openCloseTweenerList;
  } else {
    oneWay = IsWayIn(useType) ? resumeTweenerList : pauseTweenerList;
    twoWay = pauseResumeTweenerList;
  }
  return true;
}

bool BrelmUIAttr::IsWayIn(int useType) { return useType != Tween::Pause && useType != Tween::Close; }

float BrelmUIAttr::PlayUITweenByType(int useType) {
  Tweens oneWay, twoWay;
  // Other use types leave both lists empty, and the answer is then 0.
  GetTweenerLists(useType, oneWay, twoWay);
  for (const Tweens* list : {&oneWay, &twoWay}) {
    for (const Ptr<Tween>& tween : *list) {
      if (tween && (tween->useType & Tween::Open)) tween->setEnabled(true);
    }
  }
  float longest = 0;
  FilterTweens(oneWay, true, longest);
  // One-way tweens are made for their occasion and go forward even on closing; only the two-way
  // ones turn round.
  FilterTweens(twoWay, IsWayIn(useType), longest);
  return longest;
}

void BrelmUIAttr::FilterTweens(const Tweens& tweens, bool forward, float& longest) {
  for (const Ptr<Tween>& tween : tweens) {
    // The null check inside playsWithWindow has to come before the tween's object is asked for.
    if (!playsWithWindow(tween) || !tween->object()->isActive()) continue;
    longest = std::max(longest, tween->duration + tween->delay);
    PlayUITween(tween, forward);
  }
}

void BrelmUIAttr::PlayUITween(const Ptr<Tween>& tween, bool forward) {
  BrelmUITools::PlayUITween(tween, nullptr, forward, /*bNeedReset=*/true);
}

void BrelmUIAttr::CacheUIPanelDepth() {
  // A second reading after SetPanelDepth would take the raised depths for those of the template.
  if (m_PanelDepthDic) return;
  m_PanelDepthDic.emplace();
  for (const Ptr<UiPanel>& panel : object()->componentsInChildren<UiPanel>(true)) {
    m_PanelDepthDic->add(panel, panel->depth);
    if (panel->depth > kAdvisedPanelDepth)
      Log::warning(panel->object()->name() + "的深度值设置过大，建议修改在100以内");
  }
}

void BrelmUIAttr::SetPanelDepth(int depth) {
  if (!m_PanelDepthDic) return;
  for (const auto& [panel, own] : *m_PanelDepthDic) {
    // Adding to the noted depth keeps repeated calls from piling up: a panel of depth 5 goes to
    // 205 for 200, and then to 305 for 300.
    if (panel) panel->depth = own + depth;
  }
}

}  // namespace brelm

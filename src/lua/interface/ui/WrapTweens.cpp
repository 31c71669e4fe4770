/*
 * Lets scripts play, stop, reset and copy the tweens of a node, and fill and play the lists a
 * window keeps in BrelmUIAttr. Of gathers the tweens and OfGroup narrows them to one group; the
 * playing functions then walk the result. For a tab bar's box InitSelectBoxTween has to come
 * first, as PlaySelectBoxTween relies on a TweenPosition being on the box. Apart from the
 * components themselves nothing is remembered between calls.
 */
#include "core/tools/BrelmTools/Scene.h"
#include "engine/script/ScriptTable.h"
#include "engine/ui/tweens/TweenAlpha.h"
#include "engine/ui/tweens/TweenPosition.h"
#include "lua/interface/Families.h"
#include "lua/interface/ui/ComponentOf.h"
#include "ui/BrelmUITools.h"
#include "ui/lists/STweenerItem.h"
#include "ui/widgets/tabs/TabBtnGroup.h"
#include "ui/windows/BrelmUIAttr.h"

/// Playing, stopping and copying tweens, and the lists that windows keep of them.
namespace brelm {

namespace {

namespace tweens {

List<Ptr<Tween>> Of(const Ptr<Transform>& trans, bool withChildren) {
  return withChildren ? trans->object()->componentsInChildren<Tween>(true) : trans->object()->components<Tween>();
}

List<Ptr<Tween>> OfGroup(const Ptr<Transform>& trans, bool withChildren, int group) {
  List<Ptr<Tween>> found = Of(trans, withChildren);
  found.removeIf([&](const Ptr<Tween>& tween) { return tween->group != group; });
  return found;
}

// ---- Playing

void StopUITweens(const Ptr<Transform>& trans, bool resetToBeginning, bool withChildren) {
  // The group is not asked, so tweens of different groups stop together.
  for (const auto& tween : Of(trans, withChildren)) {
    if (resetToBeginning) tween->reset();
    tween->setEnabled(false);
  }
}

void PlayGroupTweens(const Ptr<Transform>& trans, int group, bool needUseType, int useType, bool withChildren) {
  for (const auto& tween : OfGroup(trans, withChildren, group)) {
    // useType counts just when needUseType is set: with group 3, true and Tween::Close, a tween of
    // group 3 with another use type stays untouched.
    if (!needUseType || tween->useType == useType) tween->play();
  }
}

// The direction first: the beginning of one that last played backwards is its end.
void PlayAnew(Tween& tween) {
  tween.play();
  tween.reset();
}

void PlayTweenFromBeginning(const Ptr<Transform>& trans, int /*useType*/, int group, bool withChildren) {
  if (!trans) return;
  for (const auto& tween : OfGroup(trans, withChildren, group)) PlayAnew(*tween);
}

void ResetGroupTweens(const Ptr<Transform>& trans, int /*useType*/, int group, bool withChildren) {
  if (!trans) return;
  // Without a play first the direction stays as it was, so the tween goes back to the start of its
  // last direction.
  for (const auto& tween : OfGroup(trans, withChildren, group)) tween->reset();
}

// ---- A window's lists

void AddUIAttrTweens(const Ptr<Transform>& trans, List<Ptr<Tween>> tweeners) {
  tweeners.removeIf([](const Ptr<Tween>& tween) { return !tween; });
  if (const auto attr = componentOf<BrelmUIAttr>(trans)) attr->AddTweeners(tweeners);
}

void AddUIAttrTweensByItems(const Ptr<Transform>& trans, const List<Ptr<Transform>>& items) {
  if (!trans) return;
  // The items' tweens go into the attributes on trans, not into the items' own.
  for (const auto& item : items) AddUIAttrTweens(trans, Of(item, true));
}

void PlayUIAttrTweens(const Ptr<Transform>& trans, int type) {
  const auto attr = trans->object()->component<BrelmUIAttr>();
  if (!attr) return;
  const auto play = [](const BrelmUIAttr::Tweens& list, bool forward) {
    for (const auto& tween : walk(list)) BrelmUITools::PlayUITween(tween, nullptr, forward, true);
  };
  // The pairs hold references, so building the table copies no list.
  const std::pair<int, const BrelmUIAttr::Tweens&> lists[] = {
      {Tween::Open, attr->openTweenerList},     {Tween::Close, attr->closeTweenerList},
      {Tween::Normal, attr->normalTweenerList}, {Tween::Pause, attr->pauseTweenerList},
      {Tween::Resume, attr->resumeTweenerList},
  };
  for (const auto& [occasion, list] : lists) {
    if (occasion == type) play(list, true);
  }
  // One list serves both occasions: on Open it plays forwards, on Close backwards. That is in
  // addition to closeTweenerList, which itself plays forwards.
  if (type == Tween::Open || type == Tween::Close) play(attr->openCloseTweenerList, type == Tween::Open);
}

// ---- Moving and copying

void InitDynamicTweenPosition(const Ptr<ValueCollection>& transList) {
  for (const auto& trans : Convert<List<Ptr<Transform>>>::from(Ptr<Object>(&*transList))) {
    for (const auto& tween : trans->object()->components<TweenPosition>()) STweenerItem::Rebase(*tween);
  }
}

template <class Kind>
void CopyAll(const Ptr<Transform>& from, const Ptr<Transform>& dst) {
  for (const auto& source : from->object()->components<Kind>()) {
    // Tweens already on dst are kept, so copying twice leaves two sets.
    const auto copy = dst->object()->addComponent<Kind>();
    copy->from = source->from;
    copy->to = source->to;
    // Here a method stands for the curve while that has no keys.
    copy->curve = source->curve;
    copy->method = source->method;
    copy->delay = source->delay;
    copy->duration = source->duration;
    copy->useType = source->useType;
    copy->ignoresTimeScale = source->ignoresTimeScale;
    copy->onFinished = source->onFinished;
    copy->setEnabled(source->enabled());
  }
}

void CopyTween(const std::string& type, const Ptr<Transform>& from, const Ptr<Transform>& dst) {
  if (!from || !dst) return;
  if (type == "TweenPosition") CopyAll<TweenPosition>(from, dst);
  if (type == "TweenAlpha") CopyAll<TweenAlpha>(from, dst);
}

void CopyScrollViewTweens(const Ptr<Transform>& scrollView) {
  const Ptr<Transform> items = BrelmUITools::GetTrans(scrollView, "useItems");
  if (!items) return;
  CopyAll<TweenPosition>(scrollView, items);
  CopyAll<TweenAlpha>(scrollView, items);
  // componentOf gives the first position tween, so where there are several the others keep their
  // ends. A from of (0, -300, 5) becomes (0, -300, 0).
  if (const auto tween = componentOf<TweenPosition>(items)) {
    tween->from.z = 0;
    tween->to = {};
  }
}

// ---- The box of a script's own tab bar

Ptr<TweenPosition> InitSelectBoxTween(const Ptr<Transform>& trans) {
  BrelmTools::SetActive(trans, true);
  Ptr<TweenPosition> slide;
  for (const auto& tween : trans->object()->components<TweenPosition>()) {
    // With several Normal tweens the last one found wins.
    if (tween->useType == Tween::Normal) slide = tween;
  }
  if (slide) return slide;
  slide = trans->object()->addComponent<TweenPosition>();
  // A tween that was already there has been returned above with its own settings; just a new one
  // gets Tame and the common duration.
  SelectBox::Tame(*slide);
  slide->duration = SelectBox::kDuration;
  return slide;
}

void PlaySelectBoxTween(const Ptr<Transform>& selectBox, const Ptr<Transform>& /*rootTrans*/,
                        const Ptr<Transform>& targetTrans, const Ptr<ScriptTable>& callbackTable, bool isImmediately) {
  const auto onBoxFinish = callbackTable->get<Delegate<void()>>("OnSelectBoxFinish");
  const auto onUnselectedFinish = callbackTable->get<Delegate<void()>>("OnUnSelectedFinish");
  const auto slide = selectBox->object()->component<TweenPosition>();

  List<Ptr<Tween>> ofTab = Of(targetTrans, true);
  // The box may lie inside the tab, and its own slide must not be played as one of the tab's
  // tweens.
  ofTab.removeIf([&](const Ptr<Tween>& one) { return one->useType != Tween::Normal || one->transform() == selectBox; });
  if (!ofTab.empty()) {
    // One tween alone is given the callback, so three tweens do not report three times; the report
    // comes when the first in the list finishes, even if others run on. Without tweens there is
    // nothing to wait for, and the callback runs at once.
    ofTab[0]->onFinished->set(onUnselectedFinish);
  } else if (onUnselectedFinish) {
    onUnselectedFinish();
  }
  // Playing starts once the callback is in place, so a very short tween cannot finish unheard.
  for (const auto& tween : ofTab) PlayAnew(*tween);

  SelectBox::Aim(*slide, targetTrans);
  BrelmUITools::SetActive(selectBox, false);
  BrelmUITools::SetActive(selectBox, true);
  if (isImmediately && onBoxFinish) onBoxFinish();
  // An immediate call has already run onBoxFinish above, so Slide gets none and the end is not
  // reported twice.
  SelectBox::Slide(*slide, isImmediately ? nullptr : onBoxFinish);
}

}  // namespace tweens

}  // namespace

void registerWrapTweens(WrapBuilder& wrapSys) {
  // Fixes the last two arguments, so a script gives no more than the node and the direction.
  const auto playAll = +[](const Ptr<Transform>& trans, bool isForward) {
    BrelmUITools::PlayTweens(trans, isForward, /*playOrNot=*/true, /*includeChidren=*/true);
  };
  // By these values PlayGroupTweens includes children and does not filter by use type: needUseType
  // is false, so Tween::Open has no effect until a script sets it to true.
  wrapSys.function("PlayTweensInclueChild", &BrelmUITools::PlayTweens, true, true, true, nullptr)
      .function("PlayUITweens", playAll, true)
      .function("StopUITweens", &tweens::StopUITweens, true)
      .function("PlayGroupTweens", &tweens::PlayGroupTweens, false, Tween::Open, true)
      .function("PlayTweenFromBeginning", &tweens::PlayTweenFromBeginning)
      .function("ResetGroupTweens", &tweens::ResetGroupTweens);

  wrapSys.function("AddUIAttrTweens", &tweens::AddUIAttrTweens)
      .function("AddUIAttrTweensByItems", &tweens::AddUIAttrTweensByItems)
      .function("PlayUIAttrTweens", &tweens::PlayUIAttrTweens)
      .function("InitDynamicTweenPosition", &tweens::InitDynamicTweenPosition)
      .function("CopyTween", &tweens::CopyTween)
      .function("CopyScrollViewTweens", &tweens::CopyScrollViewTweens)
      .function("UICommonTab_InitSelectBoxTween", &tweens::InitSelectBoxTween)
      .function("UICommonTab_PlaySelectBoxTween", &tweens::PlaySelectBoxTween);
}

}  // namespace brelm

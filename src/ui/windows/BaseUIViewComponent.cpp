/*
 * Carries the common life of a window's view, along with its sounds, tweens, node lookups and grey
 * state. CreateLogic runs before InitLogic, which starts the music or sounds of an opening.
 * DisableSelf normally leads through CloseSelfWindow and Close to RealCloseWindow and DisableView,
 * where the view stops being visible and the scene gets its music back. Lookups by name share one
 * cache of nodes. Greying saves the old colors, in m_grayWidgetDic and in the labels themselves,
 * for the way back.
 */
#include "ui/windows/BaseUIViewComponent.h"

#include "core/events/EventSys.h"
#include "core/start/GameRoot.h"
#include "engine/ui/text/UiLabel.h"
#include "engine/ui/tweens/Tween.h"
#include "ui/BrelmUITools.h"
#include "ui/windows/BrWindow.h"
#include "ui/windows/BrelmUIAttr.h"
#include "ui/windows/BrelmViewData.h"
#include "view/audio/AudioSys.h"
#include "view/audio/PlayAudio.h"

namespace brelm {
namespace {

// The effect color is also the mark by which GrayTree and RestoreTree know a grey label, so no
// label should have it by itself.
constexpr Color kGrayEffect = Color::fromBytes(24, 24, 24), kGrayText = Color::fromBytes(161, 161, 161);

}  // namespace

BaseUIViewComponent::Node BaseUIViewComponent::m_currentTrans() const {
  if (object()) return transform();
  Log::plain("gameObject is null");
  return nullptr;
}

// ---- Its life

void BaseUIViewComponent::CreateLogic(const Ptr<BrelmViewData>& viewData) {
  // A second call changes nothing, even with other view data.
  if (m_beCreated) return;
  // Comes first, so that the steps after it find the view data, the name and uiAttrs in place.
  BasePrepareCreate(viewData);
  InitCurWindow();
  PrepareCreate();
  OnCreate();
  m_beCreated = true;
}

void BaseUIViewComponent::BasePrepareCreate(const Ptr<BrelmViewData>& viewData) {
  m_visible = false;
  m_viewData = viewData;
  m_viewOptEnum = viewData->viewOption;
  m_curWindowName = viewData->viewName;
  object()->setName(viewData->viewName);
  // May be null; the tween functions check for that.
  uiAttrs = object()->component<BrelmUIAttr>();
}

void BaseUIViewComponent::InitLogic(const BrWindow& curWin, const Ptr<Object>& parameters) {
  // Copied before InitView, which can then rely on it.
  m_state = curWin.m_state;
  InitView(parameters);
  // One that has closed itself meanwhile would never give the scene its music back.
  if (m_visible) InitUIViewBgm();
}

void BaseUIViewComponent::InitView(const Ptr<Object>&) {
  EventSys::AddEventNow(EEventType::WindowInitView, box(m_curWindowName));
}

void BaseUIViewComponent::DisableSelf(bool bImmediate, const ViewCallback& callBack) {
  // A view marked as destroyed skips the closing steps and only hides its window. For one that is
  // merely invisible nothing happens, and the callback is not called.
  if (isDestroy) {
    m_visible = false;
    DisableSelfHideWindow();
  } else if (m_visible) {
    CloseSelfWindow(bImmediate, callBack);
  }
}

void BaseUIViewComponent::CloseSelfWindow(bool bImmediate, const ViewCallback& callBack) {
  // A second request during closing is dropped together with its callback. RealCloseWindow lowers
  // the flag again.
  if (std::exchange(isClosing, true)) return;
  // Keeps this object alive until Close returns, since closing may let go of the last other
  // reference.
  const Ptr<BaseUIViewComponent> held(this);
  Close(bImmediate, callBack);
}

// Closes at once, without a tween to wait for, so both arguments go unused.
void BaseUIViewComponent::Close(bool, const ViewCallback&) { RealCloseWindow(); }

void BaseUIViewComponent::RealCloseWindow() {
  // InitItemTweens appends, so the lists must be empty before the items are registered for another
  // opening.
  itemTweenerList.clear();
  isClosing = false;
  DisableView();
}

void BaseUIViewComponent::DisableView() {
  // The exchange lets the rest run once for each opening, however often this is called.
  if (!std::exchange(m_visible, false)) return;
  // Stands before the check of isDestroy, so that the music returns in that case too.
  ResetUIViewBgm();
  if (!isDestroy) OnDisableView();
}

void BaseUIViewComponent::PlayOpenTweens(const Delegate<void()>& callback, bool) {
  // There is nothing to play here, so whoever waits for the end goes on at once.
  if (callback) callback();
}

void BaseUIViewComponent::onDestroy() {
  m_curWindow = nullptr;
  m_need_nodes_trans_hash.clear();
}

// ---- Widgets

void BaseUIViewComponent::BaseHandleWidgetClick(const Ptr<SceneObject>& gb, const Ptr<UIEventData>& data) {
  // Clicks are swallowed while the window refuses them, and after onDestroy has let go of the
  // window.
  if (m_curWindow && m_curWindow->CanButtonClick()) HandleWidgetClick(gb, data);
}

void BaseUIViewComponent::HandleWidgetClick(const Ptr<SceneObject>& gb, const Ptr<UIEventData>&) {
  if (gb->name() == "btn_close") DisableSelf();
}

// ---- Sounds

void BaseUIViewComponent::UIClickPlayAudio(const Ptr<SceneObject>& obj) {
  if (const ClickAudioFunc& play = Shared().m_audioClickAudioEffectFunc) play(obj);
}

void BaseUIViewComponent::InitUIViewBgm() {
  const Ptr<PlayAudio> playAudio = object()->component<PlayAudio>();
  if (!playAudio) return;
  // UIView music takes the place of the scene's and is noted in PlaySceneBgm for the way back. The
  // sounds of UIViewAudio play over it and need no return.
  if (playAudio->ClickType == PlayAudio::AudioType::UIView) {
    for (const auto& audio : playAudio->Audios) AudioSys::Instance()->PlayMusic(audio.AudioName, /*viewBgm=*/true);
    PlaySceneBgm = true;
  } else if (playAudio->ClickType == PlayAudio::AudioType::UIViewAudio) {
    for (const auto& audio : playAudio->Audios) {
      if (audio.DelayTime == 0) {
        AudioSys::Instance()->PlayUIAudio(audio.AudioName);
      } else {
        GameRoot::StartMonoCoroutine(PlayAudioDelay(audio.AudioName, audio.DelayTime));
      }
    }
  }
}

// The name is taken by value, because the coroutine goes on after its caller's arguments are gone.
Routine BaseUIViewComponent::PlayAudioDelay(std::string audioName, int milliseconds) {
  // The delay is given in milliseconds: 1500 waits 1.5 seconds.
  co_yield seconds(milliseconds * 0.001);
  AudioSys::Instance()->PlayUIAudio(audioName);
}

void BaseUIViewComponent::ResetUIViewBgm() {
  // Resumes only if this view had put its own music on, and only once.
  if (std::exchange(PlaySceneBgm, false)) AudioSys::Instance()->ResumeBgm();
}

// ---- Tweens

void BaseUIViewComponent::PlayNormalTweenByGameObject(const Node& trans, bool bPlayForward, bool bNeedReset) {
  if (trans) PlayNormalTweenByGameObject(trans->object(), bPlayForward, bNeedReset, nullptr);
}

void BaseUIViewComponent::PlayNormalTweenByGameObject(const Ptr<SceneObject>& obj, bool bPlayForward, bool,
                                                      const ViewCallback& callBack) {
  // Without uiAttrs there is no container, which counts as an object without tweens.
  PlayTweensOf(uiAttrs ? &uiAttrs->normalTweenerContainer : nullptr, obj, bPlayForward, callBack);
}

void BaseUIViewComponent::PlayItemTweenByGameObject(const Ptr<SceneObject>& itemObj, bool bPlayForward, bool,
                                                    const ViewCallback& callBack) {
  PlayTweensOf(&itemTweenerList, itemObj, bPlayForward, callBack);
}

void BaseUIViewComponent::PlayTweensOf(const TweensByObject* tweens, const Ptr<SceneObject>& obj, bool bPlayForward,
                                       const ViewCallback& callBack) {
  // A missing container, object or entry all come out as an empty list.
  const List<Ptr<Tween>> found = tweens && obj ? tweens->valueOr(obj->instanceId(), {}) : List<Ptr<Tween>>();
  // With nothing to play the callback comes at once, so that the caller is not left waiting.
  if (found.empty() && callBack) callBack(this);
  for (const Ptr<Tween>& tween : found) {
    if (!callBack) {
      BrelmUITools::PlayUITween(tween, nullptr, /*isForward=*/true, /*bNeedReset=*/true);
      continue;
    }
    // The tween may end after the view is gone or inactive, and then the callback is skipped. It
    // hangs on each tween, so three tweens can call it three times.
    const auto finished = weakly(this, [this, callBack](const Ptr<Object>&) {
      if (isActive()) callBack(this);
    });
    BrelmUITools::PlayUITween(tween, finished, bPlayForward, /*bNeedReset=*/true, /*notPlay=*/true);
  }
}

void BaseUIViewComponent::InitItemTweens(const Ptr<SceneObject>& itemObj) {
  if (!itemObj) return;
  // The entry is made even when no tween is found, and a second call for the same item adds its
  // tweens again.
  List<Ptr<Tween>>& tweens = itemTweenerList[itemObj->instanceId()];
  for (const Ptr<Tween>& tween : itemObj->componentsInChildren<Tween>()) {
    if (tween->useType == Tween::Normal) tweens.add(tween);
  }
}

void BaseUIViewComponent::AddDynamicTweens(const List<Ptr<Tween>>& tweeners) {
  if (uiAttrs) uiAttrs->AddTweeners(tweeners);
}

// ---- Nodes

BaseUIViewComponent::Node BaseUIViewComponent::GetTrans(const std::string& name, bool forceInit) {
  if (name.empty()) return nullptr;
  // A failed search is kept as null too, so a node that is added later is found only with
  // forceInit, which searches anew and replaces the entry.
  if (const Node* known = m_need_nodes_trans_hash.get(name); known && !forceInit) return *known;
  const Node found = BrelmUITools::GetTrans(transform(), name);
  if (!found) Log::plain("Exception [Can not find transform]" + name);
  return m_need_nodes_trans_hash[name] = found;
}

BaseUIViewComponent::Node BaseUIViewComponent::GetTrans(const std::string& parentStr, const std::string& childStr) {
  // The parent goes through the cache, while the child is searched below it each time.
  return GetTrans(GetTrans(parentStr), childStr);
}

BaseUIViewComponent::Node BaseUIViewComponent::GetTrans(const Node& trans, const std::string& name) {
  return BrelmUITools::GetTrans(trans, name);
}

BaseUIViewComponent::Node BaseUIViewComponent::GetTransByDepth(const std::string& name, int depth) {
  // The cache goes by name alone and is shared with GetTrans, so a name already looked up keeps
  // its node whatever the depth.
  if (const Node* known = m_need_nodes_trans_hash.get(name)) return *known;
  return m_need_nodes_trans_hash[name] = BrelmUITools::GetTransByDepth(transform(), name, depth);
}

void BaseUIViewComponent::SetActive(const std::string& transName, bool isActive, bool includeChild) {
  SetActive(GetTrans(transName), isActive, includeChild);
}

void BaseUIViewComponent::Show(const std::string& transName, bool isActive, bool includeChild) {
  Show(GetTrans(transName), isActive, includeChild);
}

void BaseUIViewComponent::SetLabel(const std::string& transName, const std::string& text) {
  SetLabel(GetTrans(transName), text);
}

// ---- Grey

void BaseUIViewComponent::SetGray(const std::string& transName, bool gray, bool Untouched, float colorSet) {
  SetGray(GetTrans(transName), gray, Untouched, colorSet);
}

void BaseUIViewComponent::SetGray(const Node& trans, bool gray, bool Untouched, float colorSet) {
  SetTransGray(trans, gray, Untouched, colorSet);
}

void BaseUIViewComponent::SetTransGray(const Node& trans, bool gray, bool Untouched, float colorSet) {
  if (!trans) return;
  // The node's own widgets come first; when the tree reaches them again, isGray makes that second
  // visit do nothing.
  for (const Ptr<UiWidget>& widget : trans->object()->components<UiWidget>()) GrayWidget(widget, gray, colorSet);
  gray ? GrayTree(trans, Untouched, colorSet) : RestoreTree(trans);
  // Touch is taken away only when both flags are set; any other combination gives it back.
  gray&& Untouched ? SetUntouchable(trans, false) : Settouched(trans, false);
}

void BaseUIViewComponent::GrayTree(const Node& trans, bool untouchable, float colorSet) {
  const Ptr<UiLabel> first = trans->object()->componentInChildren<UiLabel>();
  // A label that is already grey must not be saved again, or the grey would replace its real
  // effect color.
  if (first && first->effectColor() != kGrayEffect) {
    first->savedEffectColor = first->effectColor();
    first->savedHasGradient = first->hasGradient();
    first->setEffectColor(kGrayEffect);
    first->setHasGradient(false);
  }
  for (const Ptr<UiWidget>& widget : trans->object()->componentsInChildren<UiWidget>(true)) {
    // Only the object's own switch counts: an active widget below a hidden parent is still greyed.
    if (!widget->object()->activeSelf()) continue;
    // Every other label is the first of its own tree.
    const bool hasOwnTurn = as<UiLabel>(widget) && widget != first && widget->transform() != trans &&
                            widget->object()->name() != "_colorText";
    // A label on trans itself never takes the recursive way, which would start over on the same
    // node without end.
    hasOwnTurn ? SetTransGray(widget->transform(), true, untouchable, colorSet) : GrayWidget(widget, true, colorSet);
  }
}

void BaseUIViewComponent::RestoreTree(const Node& trans) {
  // One pass is enough here, as each label carries its own saved values; hidden ones are included.
  for (const Ptr<UiLabel>& label : trans->object()->componentsInChildren<UiLabel>(true)) {
    // One that was never grey has saved nothing.
    if (label->effectColor() != kGrayEffect) continue;
    label->setEffectColor(label->savedEffectColor);
    label->setHasGradient(label->savedHasGradient);
  }
  for (const Ptr<UiWidget>& widget : trans->object()->componentsInChildren<UiWidget>(true))
    GrayWidget(widget, false, 0);
}

void BaseUIViewComponent::GrayWidget(const Ptr<UiWidget>& widget, bool gray, float colorSet) {
  // Without this a second greying would store the grey as the original color.
  if (widget->isGray == gray) return;
  // Such a name keeps a widget out of the greying, but one that is already in the dictionary
  // passes, so that it can still be restored.
  if (!m_grayWidgetDic.contains(widget) && widget->object()->name().find("NOGRAY") != std::string::npos) return;
  widget->isGray = gray;
  if (!gray) {
    // White stands in when no color was saved, as for a widget whose isGray was set elsewhere.
    widget->setColor(m_grayWidgetDic.valueOr(widget, Color::white));
    m_grayWidgetDic.remove(widget);
    return;
  }
  m_grayWidgetDic.add(widget, widget->color());
  const Ptr<UiLabel> label = as<UiLabel>(widget);
  if (label && label->bitmapFont()) label->symbolStyle = UiLabel::SymbolStyle::Colored;
  // colorSet runs from 0 to 255: 51 gives a level of 0.2.
  const float level = colorSet / 255;
  // Labels without a bitmap font get the fixed text grey whatever colorSet says; the others are
  // tinted like sprites.
  widget->setColor(label && !label->bitmapFont() ? kGrayText : Color(level, level, level));
}

}  // namespace brelm

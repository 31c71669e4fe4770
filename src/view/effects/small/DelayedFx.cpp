/*
 * Switches parts of an effect on or off by a clock that restarts with each enabling. onEnable
 * resets the state, and onFrame calls Advance, which adds scaled time to passTime. In list mode
 * Advance shows the due parts itself and returns false; in first-child mode it returns true when
 * the time has come, and the derived class acts.
 */
#include "view/effects/small/DelayedFx.h"

#include <algorithm>

#include "core/tools/BrelmTools/Scene.h"
#include "engine/scene/Clock.h"
#include "engine/scene/Transform.h"

namespace brelm {

Ptr<Transform> DelayedFx::FirstChild() const { return transform()->childCount() > 0 ? transform()->child(0) : nullptr; }

void DelayedFx::SetListActive(bool active) const {
  for (const DelayFxStruct& part : walk(delayFxList)) BrelmTools::SetActive(part.trans, active);
}

void DelayedFx::ShowWhatIsDue() {
  for (const DelayFxStruct& part : walk(delayFxList)) {
    // In BrelmDelayDeathFx the due time is divided by a speed that passTime already contains: at
    // speed 2, a delay of 4 is due at 2, after one second.
    if (DueTime(part) <= passTime) BrelmTools::SetActive(part.trans, true);
    // A filled list takes over from the first child even if isNew was false.
    isNew = true;
  }
}

void DelayedFx::TakeIgnoreDelayTime() {
  if (!isNew) {
    ignoreDelayTime = delayShowTime;
  } else {
    ignoreDelayTime = delayFxList.empty() ? 0 : std::ranges::min(delayFxList, {}, &DelayFxStruct::delayTime).delayTime;
  }
}

void DelayedFx::SetIgnoreDelayTime() {
  // With delays of 2, 3 and 5 the clock jumps by 2: the first part shows now, the others 1 and 3
  // seconds later. The exchange leaves zero, so a second call skips nothing.
  passTime += std::exchange(ignoreDelayTime, 0);
  ShowWhatIsDue();
}

bool DelayedFx::Advance() {
  if (!isDelayShow || isPause) return false;
  passTime += Clock::delta() * m_speed;
  if (!isNew) return passTime >= delayShowTime;
  ShowWhatIsDue();
  return false;
}

// ---- Parts that come

void BrelmDelayShowFx::onWake() {
  if (isNew) {
    SetListActive(false);
    isDelayShow = false;
  } else {
    trans = FirstChild();
    SetActive(trans, false);
  }
  m_speed = 1;
}

void BrelmDelayShowFx::onEnable() {
  // Hides the parts that the last use left showing and resets the speed to 1.
  onWake();
  passTime = 0;
  isDelayShow = isNew || trans;
  TakeIgnoreDelayTime();
  // Parts without a delay appear now rather than a frame later.
  ShowWhatIsDue();
}

void BrelmDelayShowFx::onFrame() {
  if (!Advance()) return;
  SetActive(trans, true);
  isDelayShow = false;
}

void BrelmDelayShowFx::SetActive(const Ptr<Transform>& child, bool active) const {
  BrelmTools::SetActive(child, active);
}

void BrelmDelayShowFx::AddDelayTrans(const Ptr<Transform>& child, float delay) {
  if (!child || std::ranges::any_of(delayFxList, [&](const DelayFxStruct& part) { return part.trans == child; }))
    return;
  delayFxList.add({child, std::max(delay, 0.0f)});
  isNew = true;
}

// ---- Parts that go

void BrelmDelayDeathFx::Prepare() {
  if (isNew) {
    SetListActive(false);
    isDelayShow = false;
  } else {
    trans = FirstChild();
  }
}

void BrelmDelayDeathFx::onWake() {
  Prepare();
  m_speed = 1;
}

void BrelmDelayDeathFx::onEnable() {
  Prepare();
  startRoutine(WaitForFxInit());
  TakeIgnoreDelayTime();
}

Routine BrelmDelayDeathFx::WaitForFxInit() {
  passTime = 0;
  co_yield nextFrame;
  // Repeated after the wait, so that the first child is the one present now.
  Prepare();
  if (isNew || trans) isDelayShow = true;
}

void BrelmDelayDeathFx::onFrame() {
  if (!Advance() || !trans) return;
  BrelmTools::SetActive(trans, false);
  isDelayShow = false;
  m_speed = 1;
}

void BrelmDelayDeathFx::SetFxActive(bool active) {
  isDelayShow = false;
  SetListActive(active);
  // A pending WaitForFxInit would otherwise switch the timing on again.
  stopAllRoutines();
}

}  // namespace brelm

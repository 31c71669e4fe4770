/*
 * Remembers a tween's duration and delay at construction, so that a list can change them for one
 * run and put them back afterwards. It can also move a position tween's path to where its object
 * stands now.
 */
#include "ui/lists/STweenerItem.h"

#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/tweens/TweenPosition.h"

namespace brelm {

STweenerItem::STweenerItem(const Ptr<Tween>& tween)
    : tweener(tween), m_duration(tween->duration), m_delay(tween->delay) {}

void STweenerItem::RestoreTiming() const {
  tweener->duration = m_duration;
  tweener->delay = m_delay;
}

void STweenerItem::Reset() const {
  if (!tweener) return;
  RestoreTiming();
  tweener->setEnabled(false);
  if (as<TweenPosition>(tweener)) return;
  tweener->reset();
  tweener->setFactor(0);
  tweener->sample(0, true);
}

void STweenerItem::Finish() const {
  if (!tweener) return;
  // One that is still enabled would otherwise go on from its start in the next frame.
  tweener->setFactor(1);
  tweener->sample(1, true);
}

// A tween from 0 to 100 whose object stands at 250 becomes one from 150 to 250. Length and
// direction stay, so repeating it without a move changes nothing.
void STweenerItem::Rebase(TweenPosition& tween) {
  const Vector3 way = tween.to - tween.from;
  tween.to = tween.transform()->localPosition();
  tween.from = tween.to - way;
}

void STweenerItem::Rebase(const Transform& item) {
  if (const auto tween = item.object()->component<TweenPosition>()) Rebase(*tween);
}

}  // namespace brelm

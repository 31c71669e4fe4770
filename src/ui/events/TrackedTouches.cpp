/*
 * Follows up to two touches by id and turns their movement in the current frame into pairs of
 * world points. OnPress adds and removes them, Strokes also drops those that ended unnoticed, and
 * PinchRatio compares two of the resulting strokes.
 */
#include "ui/events/TrackedTouches.h"

#include <algorithm>
#include <limits>

#include "engine/device/Input.h"
#include "engine/render/Camera.h"
#include "engine/ui/touch/UiCamera.h"
#include "engine/ui/touch/UiTouch.h"

namespace brelm {

namespace {

bool isStillDown(int touchId) {
  // Negative ids are mouse buttons, counted down from the left one: -1 gives MouseLeft itself and
  // -2 the key after it.
  if (touchId < 0) return Input::isHeld(static_cast<Key>(static_cast<int>(Key::MouseLeft) - touchId - 1));
  return std::ranges::any_of(Input::touches(), [&](const Touch& touch) {
    return touch.finger == touchId && touch.phase != TouchPhase::Ended && touch.phase != TouchPhase::Canceled;
  });
}

}  // namespace

void TrackedTouches::OnPress(bool pressed) {
  const Ptr<UiTouch>& touch = UiCamera::currentTouch();
  if (!touch) return;
  if (!pressed) {
    m_trackingTouches.remove(touch->id);
  } else if (m_trackingTouches.count() < 2) {
    m_trackingTouches[touch->id] = touch;
  }
}

List<TrackedTouches::Stroke> TrackedTouches::Strokes() {
  List<Stroke> strokes;
  for (const auto& [id, touch] : m_trackingTouches) {
    // Nobody hears of a finger that is lifted from a widget that has gone.
    if (!isStillDown(id) || !touch->camera) {
      m_trackingTouches.remove(id);
      continue;
    }
    // Until the touch counts as a drag its delta is left out, so the stroke has no length.
    const Vector2 before = touch->isDragging ? touch->position - touch->delta : touch->position;
    strokes.add(
        {touch->camera->screenToWorld(Vector3(before)), touch->camera->screenToWorld(Vector3(touch->position))});
  }
  return strokes;
}

std::optional<float> TrackedTouches::PinchRatio(const Stroke& a, const Stroke& b) {
  const float now = Vector3::distance(a.now, b.now), before = Vector3::distance(a.before, b.before);
  // Fingers that were 2 apart and are now 3 apart give 1.5.
  if (before > 0) return now / before;
  return now > 0 ? std::optional(std::numeric_limits<float>::max()) : std::nullopt;
}

}  // namespace brelm

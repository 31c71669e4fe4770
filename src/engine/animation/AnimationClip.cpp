#include "engine/animation/AnimationClip.h"

#include "engine/assets/AssetText.h"

namespace engine {

void AnimationClip::setEvents(const List<AnimationEvent>& events) {
  events_ = events;
  events_.sort([](const AnimationEvent& a, const AnimationEvent& b) { return a.time < b.time; });
}

void AnimationClip::addEvent(const AnimationEvent& event) {
  List<AnimationEvent> events = events_;
  events.add(event);
  setEvents(events);
}

float AnimationClip::secondsAt(double rounds, bool looping) const {
  const double part = looping ? rounds - std::floor(rounds) : std::clamp(rounds, 0.0, 1.0);
  return static_cast<float>(part) * length;
}

Vector3 AnimationClip::movedAt(double rounds, bool looping) const {
  if (move.keyCount() == 0) return {};
  const Vector3 part = move.keyCount() == 1 ? move.at(0) * static_cast<float>(looping ? rounds : clamp01(rounds))
                                            : move.at(secondsAt(rounds, looping)) - move.at(0);
  if (!looping || move.keyCount() == 1) return part;
  return part + (move.at(length) - move.at(0)) * static_cast<float>(std::floor(rounds));
}

void AnimationClip::readText(const TextNode& text) {
  setName(text.get("clip", name()));
  AssetText::fill(*this, text, {"clip"});
  if (length < 0) text.fail("a clip cannot be shorter than nothing");
}

}  // namespace engine

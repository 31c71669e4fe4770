/*
 * Builds a timeline's tracks and clips from text, and works out how long it lasts and how strongly
 * a clip counts at a moment. readText fills the timeline's own fields first, then appends a track
 * for each list item; readTrack does the same one level down with clips. Track and clip classes
 * are found by name, so they must be registered before a timeline is read.
 */
#include "engine/animation/Timeline.h"

#include "engine/assets/AssetText.h"
#include "engine/base/TypeRegistry.h"
#include "engine/math/Scalars.h"

namespace engine {
namespace {

/// The one member of a group names a registered class, its content the fields.
template <class T>
Ptr<T> readNamed(const TextNode& text, std::initializer_list<std::string_view> except) {
  // A bare name will do for a class that keeps its defaults.
  const bool isAlone = text.isScalar();
  if (!isAlone && text.members.size() != 1) text.fail("a class with its members is wanted here");
  const std::string& name = isAlone ? text.text : text.members[0].name;
  const TypeInfo* type = TypeRegistry::find(name);
  const Ptr<T> made = type && type->canCreate() ? as<T>(type->create()) : nullptr;
  if (!made) text.fail(concat("there is no ", readableName(typeid(T).name()), " \"", name, "\""));
  if (!isAlone) AssetText::fill(*made, text.members[0].node, except);
  return made;
}

Ptr<TimelineTrack> readTrack(const TextNode& text) {
  const auto track = readNamed<TimelineTrack>(text, {"clips"});
  const TextNode* clips = text.isMap() ? text.members[0].node.find("clips") : nullptr;
  if (!clips) return track;
  for (const TextNode& clip : clips->items) {
    AssetText::attempt(clip, [&] { track->clips.add(readNamed<TimelineClip>(clip, {})); });
  }
  return track;
}

}  // namespace

void TimelineBehaviour::onMix(std::span<const Input>, const Ptr<Object>&) {}

Ptr<TimelineBehaviour> TimelineClip::createBehaviour(const Ptr<SceneObject>&) { return nullptr; }

float TimelineClip::weightAt(double time) const {
  if (!covers(time)) return 0;
  const auto in = static_cast<float>(time - static_cast<double>(start)), left = static_cast<float>(end() - time);
  // The lower ramp wins. With start 1, length 4 and blendIn 0.5, time 1.25 gives 0.25 / 0.5 = 0.5.
  // A blend of 0 counts as 1 and avoids the division.
  return std::min(blendIn > 0 ? clamp01(in / blendIn) : 1, blendOut > 0 ? clamp01(left / blendOut) : 1);
}

double Timeline::duration() const {
  // A set duration wins even when clips end later; 0 means the latest clip end.
  if (duration_ > 0) return duration_;
  double last = 0;
  for (const Ptr<TimelineTrack>& track : tracks) {
    for (const Ptr<TimelineClip>& clip : track->clips) last = std::max(last, clip->end());
  }
  return last;
}

void Timeline::readText(const TextNode& text) {
  setName(text.get("timeline", name()));
  AssetText::fill(*this, text, {"timeline", "tracks"});
  const TextNode* list = text.find("tracks");
  if (!list) return;
  for (const TextNode& track : list->items) {
    AssetText::attempt(track, [&] { tracks.add(readTrack(track)); });
  }
}

}  // namespace engine

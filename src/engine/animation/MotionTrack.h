#pragma once
#include <algorithm>
#include <vector>

#include "engine/math/Rotation.h"

namespace engine {

/// A place, turn or size led through keys. Before the first key and after the last one it stands still.
template <class T>
class MotionTrack {
 public:
  MotionTrack() = default;
  explicit MotionTrack(const T& value) { add(0, value); }

  /// A key at the time of another one takes its place.
  void add(float time, const T& value) {
    const auto place = static_cast<size_t>(std::lower_bound(times_.begin(), times_.end(), time) - times_.begin());
    if (place < times_.size() && times_[place] == time) {
      values_[place] = value;
      return;
    }
    times_.insert(times_.begin() + static_cast<std::ptrdiff_t>(place), time);
    values_.insert(values_.begin() + static_cast<std::ptrdiff_t>(place), value);
  }
  size_t keyCount() const noexcept { return times_.size(); }

  /// There must be a key.
  T at(float time) const {
    const auto later = std::upper_bound(times_.begin(), times_.end(), time);
    if (later == times_.begin()) return values_.front();
    if (later == times_.end()) return values_.back();
    const auto next = static_cast<size_t>(later - times_.begin());
    const float from = times_[next - 1];
    return between(values_[next - 1], values_[next], (time - from) / (*later - from));
  }

 private:
  static Vector3 between(const Vector3& from, const Vector3& to, float part) { return Vector3::lerp(from, to, part); }
  // Between close keys nobody sees whether the speed is even, and most keys are close.
  static Rotation between(const Rotation& from, const Rotation& to, float part) {
    const bool close = std::abs(Rotation::dot(from, to)) > 0.98f;
    return close ? Rotation::lerp(from, to, part) : Rotation::slerp(from, to, part);
  }

  std::vector<float> times_;
  std::vector<T> values_;
};

/// In asset text a track is one value, or a group with a value for each time: {0: [0, 0, 0], 0.4: [0, 90, 0]}.
template <class T>
struct Convert<MotionTrack<T>> {
  static Fit fit(const Value& value) {
    if (holds<MotionTrack<T>>(value.objectOrNull())) return Fit::Exact;
    return Convert<T>::fit(value) != Fit::No || dynamic_cast<const ValueMap*>(value.objectOrNull()) ? Fit::Converted
                                                                                                    : Fit::No;
  }
  static MotionTrack<T> from(const Value& value) {
    if (holds<MotionTrack<T>>(value.objectOrNull())) return unbox<MotionTrack<T>>(value.object());
    const auto* keys = dynamic_cast<const ValueMap*>(value.objectOrNull());
    if (!keys) return MotionTrack<T>(Convert<T>::from(value));
    MotionTrack<T> track;
    for (const auto& [key, content] : keys->entries) track.add(timeOf(key), Convert<T>::from(content));
    return track;
  }
  static Value to(const MotionTrack<T>& value) { return box(value); }

 private:
  static float timeOf(const Value& key) {
    if (key.isNumber()) return static_cast<float>(key.number());
    float time = 0;
    if (!parseNumber(key.text(), time)) throw FormatError(concat("\"", key.text(), "\" is no time"));
    return time;
  }
};

}  // namespace engine

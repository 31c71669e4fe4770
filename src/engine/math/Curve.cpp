/*
 * Keeps keys sorted by time, no two at the same time, and reads smooth values between them. `add`
 * guards that order, and `evaluate` relies on it for its search and its divisions. Asset lists
 * pass through `add` as well, so they may come in any order.
 */
#include "engine/math/Curve.h"

namespace engine {
namespace {

float slopeBetween(const Curve::Key& a, const Curve::Key& b) { return (b.value - a.value) / (b.time - a.time); }

float valueBetween(const Curve::Key& a, const Curve::Key& b, float time) {
  // An infinite tangent makes a step: the earlier value holds until the next key.
  if (std::isinf(a.outTangent) || std::isinf(b.inTangent)) return a.value;
  // A cubic Hermite curve. Tangents are slopes per unit of time, so `length` scales them to t:
  // halfway over a length of 2, an outgoing slope of 1 adds 0.125 * 2 = 0.25.
  const float length = b.time - a.time, t = (time - a.time) / length, rest = 1 - t;
  return (1 + 2 * t) * rest * rest * a.value + t * rest * rest * length * a.outTangent + t * t * (3 - 2 * t) * b.value -
         t * t * rest * length * b.inTangent;
}

}  // namespace

Curve::Curve(const List<Key>& keys) {
  for (const Key& key : keys) add(key);
}

Curve Curve::linear(float startTime, float startValue, float endTime, float endValue) {
  const Key start{startTime, startValue}, end{endTime, endValue};
  const float slope = slopeBetween(start, end);
  return Curve({{startTime, startValue, slope, slope}, {endTime, endValue, slope, slope}});
}

int Curve::add(const Key& key) {
  const auto place = std::lower_bound(keys_.begin(), keys_.end(), key.time,
                                      [](const Key& one, float time) { return one.time < time; });
  // The search gives the first key that is not earlier, so only this one can have the same time.
  if (place != keys_.end() && place->time == key.time) return -1;
  const auto index = static_cast<int>(place - keys_.begin());
  keys_.insert(place, key);
  return index;
}

int Curve::add(float time, float value) {
  const int place = add(Key{time, value});
  if (place >= 0) smooth(place);
  return place;
}

void Curve::smooth(int index) {
  Key& key = keys_[index];
  // The slope runs from neighbour to neighbour; between (0, 0) and (2, 4) it is 2. At either end
  // the key itself replaces the missing neighbour, and a lone key lies flat.
  const int before = std::max(index - 1, 0), after = std::min(index + 1, keys_.count() - 1);
  key.inTangent = key.outTangent = before == after ? 0 : slopeBetween(keys_[before], keys_[after]);
}

int Curve::replace(int index, const Key& key) {
  const Key old = keys_[index];
  keys_.removeAt(index);
  const int place = add(key);
  // The new time belongs to another key; the old key returns to its place and the curve is as
  // before.
  if (place < 0) keys_.insertAt(index, old);
  return place;
}

float Curve::evaluate(float time) const {
  if (keys_.empty()) return 0;
  // Finds the first key after `time`. A time right on a key thus starts the stretch behind it, and
  // times outside the keys get the value of the nearest end.
  const auto next =
      std::upper_bound(keys_.begin(), keys_.end(), time, [](float when, const Key& one) { return when < one.time; });
  if (next == keys_.begin()) return next->value;
  return next == keys_.end() ? keys_.back().value : valueBetween(*(next - 1), *next, time);
}

Fit Convert<Curve>::fit(const Value& value) {
  if (value.kind() != Value::Kind::Object) return Fit::No;
  if (holds<Curve>(value.object())) return Fit::Exact;
  const auto* list = dynamic_cast<ValueList*>(value.object().raw());
  if (!list) return Fit::No;
  // Also true for an empty list, which becomes a curve without keys that is 0 everywhere.
  const bool areKeys =
      std::all_of(list->items.begin(), list->items.end(), [](const Value& item) { return isNumberList(item, 2, 4); });
  return areKeys ? Fit::Converted : Fit::No;
}

Curve Convert<Curve>::from(const Value& value) {
  if (holds<Curve>(value.object())) return unbox<Curve>(value.object());
  Curve curve;
  List<float> smoothKeys;
  for (const Value& item : Convert<Ptr<ValueList>>::from(value)->items) {
    float n[4] = {};
    // Keys of two numbers bring no tangents. They are smoothed once all keys are in, because the
    // slope needs the final neighbours; their times are noted since later keys can shift the
    // indices.
    if (readNumberList(item, n, 2) == 2) smoothKeys.add(n[0]);
    if (curve.add({n[0], n[1], n[2], n[3]}) < 0) throw InvalidArgument(concat("two keys of a curve at ", n[0]));
  }
  for (int i = 0; i < curve.keys().count(); ++i) {
    if (smoothKeys.contains(curve.keys()[i].time)) curve.smooth(i);
  }
  return curve;
}

}  // namespace engine

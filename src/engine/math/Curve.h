#pragma once
#include "engine/math/NumberList.h"
#include "engine/math/Scalars.h"

namespace engine {

/// A value over time, led through keys. Before the first key and after the last one it stands still.
class Curve {
 public:
  struct Key {
    float time = 0, value = 0;
    /// Slopes on arriving at the key and on leaving it. An infinite slope holds the earlier key's value.
    float inTangent = 0, outTangent = 0;
  };

  Curve() = default;
  explicit Curve(const List<Key>& keys);
  /// A straight line.
  static Curve linear(float startTime, float startValue, float endTime, float endValue);

  const List<Key>& keys() const { return keys_; }
  /// Returns the key's place, or -1 when there is a key at this time already.
  int add(const Key& key);
  /// The same with a smooth key.
  int add(float time, float value);
  /// Gives the key the slope between its neighbours.
  void smooth(int index);
  /// The key may move to another place, which is returned; -1 when another key has its time, and nothing changes.
  int replace(int index, const Key& key);
  void remove(int index) { keys_.removeAt(index); }

  /// 0 when there are no keys.
  float evaluate(float time) const;

 private:
  List<Key> keys_;
};

/// In asset text a curve is a list of keys, each a list of time and value, with or without the two tangents.
template <>
struct Convert<Curve> {
  static Fit fit(const Value& value);
  static Curve from(const Value& value);
  static Value to(const Curve& value) { return box(value); }
};

}  // namespace engine

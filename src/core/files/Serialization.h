#pragma once
#include "core/containers/SlotMap.h"

namespace brelm {

/// Lets a map travel through a serializer that knows lists only.
template <class TKey, class TValue>
class Serialization {
 public:
  using Map = SlotMap<TKey, TValue>;

  explicit Serialization(Ptr<Map> map) : target(std::move(map)) {}

  const Ptr<Map>& ToDictionary() const { return target; }
  void OnBeforeSerialize() {
    keys.clear();
    values.clear();
    for (const auto& [key, value] : *target) {
      keys.add(key);
      values.add(value);
    }
  }
  /// What one list has more than the other is left out. A key that occurs twice throws InvalidArgument.
  void OnAfterDeserialize() {
    target = make<Map>();
    for (int i = 0; i < std::min(keys.count(), values.count()); ++i) target->Add(keys[i], values[i]);
  }

  List<TKey> keys;
  List<TValue> values;

 private:
  Ptr<Map> target;
};

}  // namespace brelm

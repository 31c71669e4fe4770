#pragma once
#include <array>
#include <span>
#include <utility>

#include "engine/base/Value.h"

namespace engine {

/// Whether the value is a list whose items are `least` to `most` numbers.
bool isNumberList(const Value& value, int least, int most);
/// The numbers of a list, written to the front of `numbers`; returns how many there are. Throws InvalidCast when the
/// value is no list or something in it no number, InvalidArgument when there are fewer than `least` or too many.
int readNumberList(const Value& value, std::span<float> numbers, int least);

/// In asset text a vector is a list of its numbers, everywhere else it travels in a box.
template <class T, int kCount>
struct ConvertNumbers {
  static Fit fit(const Value& value) {
    if (value.kind() != Value::Kind::Object) return Fit::No;
    if (holds<T>(value.object())) return Fit::Exact;
    return isNumberList(value, kCount, kCount) ? Fit::Converted : Fit::No;
  }
  static T from(const Value& value) {
    if (holds<T>(value.object())) return unbox<T>(value.object());
    std::array<float, kCount> numbers{};
    readNumberList(value, numbers, kCount);
    return std::apply([](auto... components) { return T(components...); }, numbers);
  }
  static Value to(const T& value) { return box(value); }
};

}  // namespace engine

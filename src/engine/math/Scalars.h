#pragma once
#include <algorithm>
#include <cmath>
#include <cstdint>
#include <limits>

/// Arithmetic on single numbers. Angles are degrees.
namespace engine {

inline constexpr float kPi = 3.14159274f;
inline constexpr float kDegreesToRadians = kPi / 180;
inline constexpr float kRadiansToDegrees = 180 / kPi;

/// Cuts the fraction off. What lies beyond the type's limits gives the nearer limit, +infinity the smallest value and
/// NaN 0: the same on every machine, unlike a cast.
template <class Integer>
constexpr Integer truncateTo(double value) {
  using Limits = std::numeric_limits<Integer>;
  // The largest value of a wide type is no double; the power of two above it is.
  constexpr Integer kHalfOfEnd = Limits::max() / 2 + 1;
  constexpr double kEnd = static_cast<double>(kHalfOfEnd) * 2;
  if (value > static_cast<double>(Limits::min()) - 1 && value < kEnd) [[likely]]
    return static_cast<Integer>(value);
  if (value != value) return 0;
  return value < 0 || value > std::numeric_limits<double>::max() ? Limits::min() : Limits::max();
}

constexpr float clamp01(float value) { return value < 0 ? 0 : value > 1 ? 1 : value; }

/// Equal but for the last digits.
inline bool approximately(float a, float b) {
  return std::abs(b - a) < std::max(1e-6f * std::max(std::abs(a), std::abs(b)), 1.1e-44f);
}

/// The factor is held to 0..1.
constexpr float lerp(float from, float to, float factor) { return from + (to - from) * clamp01(factor); }

/// Never goes past the target.
inline float moveTowards(float current, float target, float step) {
  if (std::abs(target - current) <= step) return target;
  return current + (target < current ? -step : step);
}

/// The value wrapped into 0 to length.
inline float repeat(float value, float length) {
  return std::clamp(value - std::floor(value / length) * length, 0.0f, length);
}

/// The shorter way from one angle to the other, -180 to 180.
inline float deltaAngle(float from, float to) {
  const float delta = repeat(to - from, 360);
  return delta > 180 ? delta - 360 : delta;
}
/// Along the shorter way; the factor is held to 0..1.
inline float lerpAngle(float from, float to, float factor) { return from + deltaAngle(from, to) * clamp01(factor); }
/// Along the shorter way, never past the target.
inline float moveTowardsAngle(float current, float target, float step) {
  const float delta = deltaAngle(current, target);
  return -step < delta && delta < step ? target : moveTowards(current, current + delta, step);
}

/// Follows the target like a critically damped spring: it arrives without swinging, about `time` seconds late.
/// `velocity` belongs to the caller, who keeps it between calls. For numbers and vectors.
template <class T>
T smoothDamp(const T& current, const T& target, T& velocity, float time, float elapsed) {
  const float stiffness = 2 / std::max(time, 0.0001f);
  const float decay = std::exp(-stiffness * elapsed);
  const T distance = current - target;
  const T drift = (velocity + distance * stiffness) * elapsed;
  velocity = (velocity - drift * stiffness) * decay;
  return target + (distance + drift) * decay;
}

}  // namespace engine

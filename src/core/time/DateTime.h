#pragma once
#include <compare>
#include <cstdint>

#include "Ground.h"

namespace brelm {

/// A calendar date and time of day without a zone, counted in ticks of 100 ns since the beginning of the year 1.
class DateTime {
 public:
  static constexpr int64_t kTicksPerMillisecond = 10'000;
  static constexpr int64_t kTicksPerSecond = 1'000 * kTicksPerMillisecond;
  static constexpr int64_t kTicksPerDay = 86'400 * kTicksPerSecond;

  constexpr DateTime() = default;
  constexpr explicit DateTime(int64_t ticks) : m_ticks(ticks) {}
  /// By the device's clock, UTC.
  static DateTime Now();
  /// The beginning of 1970.
  static constexpr DateTime Epoch() { return DateTime(621'355'968'000'000'000); }
  /// Seconds since the beginning of 1970.
  static constexpr DateTime FromUnixTime(int64_t seconds) { return Epoch().AddSeconds(seconds); }

  constexpr int64_t Ticks() const { return m_ticks; }
  constexpr DateTime AddSeconds(int64_t seconds) const { return DateTime(m_ticks + seconds * kTicksPerSecond); }
  /// Whole seconds since the other time.
  constexpr int64_t SecondsSince(DateTime other) const { return (m_ticks - other.m_ticks) / kTicksPerSecond; }

  int Year() const;
  /// 1 to 12, 1 to 31.
  int Month() const;
  int Day() const;
  /// Sunday is 0.
  int DayOfWeek() const;
  /// From 1.
  int DayOfYear() const;
  int SecondOfDay() const { return static_cast<int>(m_ticks % kTicksPerDay / kTicksPerSecond); }
  int Hour() const { return SecondOfDay() / 3600; }
  int Minute() const { return SecondOfDay() / 60 % 60; }
  int Second() const { return SecondOfDay() % 60; }
  int Millisecond() const { return static_cast<int>(m_ticks / kTicksPerMillisecond % 1'000); }

  friend constexpr auto operator<=>(DateTime, DateTime) = default;

 private:
  int64_t m_ticks = 0;
};

}  // namespace brelm

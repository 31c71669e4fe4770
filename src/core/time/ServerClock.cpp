/*
 * Keeps the server's time as milliseconds since 1970 and derives times of day and waiting times
 * from it. Readers see a stored value, which moves only when UpdateCurrentDataTime or FollowDevice
 * writes it. The first also notes the distance to the device's clock, and the second adds that
 * distance to the device's time.
 */
#include "core/time/ServerClock.h"

#include <cmath>

#include "engine/math/Scalars.h"
#include "engine/scene/Clock.h"

namespace brelm {

using engine::Clock;
using engine::truncateTo;

constexpr int32_t kDay = 86400;

// Until the server has spoken, the device's time stands in, with an offset of 0.
ServerClock::ServerClock() : m_currentDateTime(GetLocalMilliseconds()) {}

double ServerClock::GetLocalMilliseconds() {
  return static_cast<double>(Clock::utcTicks() - DateTime::Epoch().Ticks()) / DateTime::kTicksPerMillisecond;
}

int32_t ServerClock::GetCurrentDateTime() const { return truncateTo<int32_t>(GetCurrentDoubleTime()); }
int64_t ServerClock::GetCurrentDateTimeLong() const { return truncateTo<int64_t>(GetCurrentDoubleTime()); }
int64_t ServerClock::GetCurrentDateMTimes() const { return truncateTo<int64_t>(m_currentDateTime); }

void ServerClock::UpdateCurrentDataTime(int64_t dateTime) {
  m_currentDateTime = static_cast<double>(dateTime);
  // With the server at 5000 and the device at 3000 the offset is 2000; when the device reaches
  // 4000, FollowDevice yields 6000.
  m_currentDateTimeOffset = m_currentDateTime - GetLocalMilliseconds();
}

void ServerClock::FollowDevice() { m_currentDateTime = GetLocalMilliseconds() + m_currentDateTimeOffset; }

double ServerClock::GetLeftSecondsByFive() const {
  const int32_t now = GetCurrentHMSTime(), five = 5 * 3600;
  // At 06:00 this is 18000 + 86400 - 21600 = 82800, or 23 hours.
  return now > five ? five + kDay - now : five - now;
}

int32_t ServerClock::GetSecondsToDailyTime(int32_t hour, int32_t minute, int32_t second) const {
  const int32_t left = hour * 3600 + minute * 60 + second - GetCurrentHMSTime();
  return left > 0 ? left : left + kDay;
}

int32_t ServerClock::GetUtcTime(bool forceToday, int32_t hour, int32_t minute, int32_t sec) const {
  const double now = GetCurrentDoubleTime();
  const int32_t target = hour * 3600 + minute * 60 + sec;
  const auto secondOfDay = static_cast<int32_t>(std::fmod(now + UtcNeedSeconds(), kDay));
  const bool isToday = forceToday || target >= secondOfDay;
  // At 10:00 with 09:00 as the target, the result lies 82800 seconds ahead, or 3600 back if today
  // is forced.
  return truncateTo<int32_t>(now + (isToday ? 0 : kDay) + target - secondOfDay);
}

DateTime ServerClock::DeviceDateIn(int32_t second) const {
  const DateTime utc = DateTime::FromUnixTime(GetCurrentDateTimeLong() + second);
  return utc.AddSeconds(Clock::zoneOffset(utc.Ticks()));
}

int32_t ServerClock::GetOpenServerDays() const {
  // Counts full spans of 24 hours, not changes of date: a server opened at 20:00 gets to 1 at
  // 20:00 the next day.
  return static_cast<int32_t>(GetCurrentDate().SecondsSince(GetOpenSrvDate()) / kDay);
}

}  // namespace brelm

#pragma once
#include "core/time/DateTime.h"

namespace brelm {

/// The game server's clock and calendar as the client knows them. Between two corrections it runs on the device's
/// clock. "Date" means the server's wall clock: its time in its own time zone.
class ServerClock {
 public:
  ServerClock();

  // ---- The device's clock, UTC

  static double GetLocalMilliseconds();
  static double GetLocalTime() { return GetLocalMilliseconds() / 1000; }

  // ---- Server time since 1970, UTC

  /// In seconds.
  double GetCurrentDoubleTime() const { return m_currentDateTime / 1000; }
  int32_t GetCurrentDateTime() const;
  int64_t GetCurrentDateTimeLong() const;
  /// In milliseconds.
  int64_t GetCurrentDateMTimes() const;
  double GetCurrenLocaltDateTime() const { return m_currentDateTime; }

  /// The server says what time it is, in milliseconds.
  void UpdateCurrentDataTime(int64_t dateTime);

  // ---- The server's zone, in whole hours east of UTC

  int32_t UTCZone() const { return m_utc; }
  void SetUTCZone(int32_t hours) { m_utc = hours; }
  int32_t UtcNeedSeconds() const { return m_utc * 3600; }
  DateTime GetaServerUtcStart() const { return DateTime::FromUnixTime(UtcNeedSeconds()); }

  // ---- The server's calendar

  DateTime GetCurrentDate() const { return GetDateByUtcTime(GetCurrentDateTime()); }
  DateTime GetDateByUtcTime(int64_t seconds) const { return GetaServerUtcStart().AddSeconds(seconds); }
  /// Seconds since 1970 on the server's wall clock.
  int64_t GetCurDateTimeLocalLong() const { return GetCurrentDate().SecondsSince(DateTime::Epoch()); }
  int32_t GetCurrentHMSTime() const { return GetDateTimeHMSTime(GetCurrentDate()); }
  int32_t GetCurrentSecondsOfDay() const { return GetCurrentHMSTime(); }
  static int32_t GetDateTimeHMSTime(DateTime dateTime) { return dateTime.SecondOfDay(); }
  int32_t GetCurrentYear() const { return GetCurrentDate().Year(); }
  int32_t GetCurrentMonth() const { return GetCurrentDate().Month(); }
  int32_t GetCurrentDay() const { return GetCurrentDate().Day(); }
  /// Sunday is 0.
  int32_t GetCurrentWeekOfDay() const { return GetCurrentDate().DayOfWeek(); }
  int32_t GetCurrentDayOfYear() const { return GetCurrentDate().DayOfYear(); }

  /// Seconds until the next 05:00:00, when the game's day begins; 0 at that very second.
  double GetLeftSecondsByFive() const;
  /// Seconds until that time of day comes next; a whole day at that very second.
  int32_t GetSecondsToDailyTime(int32_t hour, int32_t minute, int32_t second) const;
  /// Server time of that time of day: the next one, or today's even if it is over.
  int32_t GetUtcTime(bool forceToday, int32_t hour, int32_t minute, int32_t sec) const;

  /// Month and day that it will be in so many seconds, in the device's own zone.
  int32_t GetMonthAddSecends(int32_t second) const { return DeviceDateIn(second).Month(); }
  int32_t GetDayAddSecends(int32_t second) const { return DeviceDateIn(second).Day(); }

  // ---- The opening of the server

  /// Seconds since 1970.
  void SetOpenServerTime(uint32_t time) { openSrvTime = time; }
  DateTime GetOpenSrvDate() const { return GetDateByUtcTime(openSrvTime); }
  /// Whole days since then.
  int32_t GetOpenServerDays() const;

 protected:
  /// Lets the server's clock follow the device's.
  void FollowDevice();

 private:
  DateTime DeviceDateIn(int32_t second) const;

  int32_t m_utc = 8;
  /// Milliseconds.
  double m_currentDateTime;
  double m_currentDateTimeOffset = 0;
  uint32_t openSrvTime = 0;
};

}  // namespace brelm

#pragma once
#include <string>

#include "core/time/DateTime.h"

namespace brelm {

/// Durations and dates in the forms of the user interface. Times are seconds, dates seconds since 1970. Units come from
/// the text table.
class TimeString {
 public:
  // ---- Clock faces; "00" stands for two digits, "0" for as many as it takes

  /// 00:00, minutes and seconds.
  static std::string ToMinSecondString(int32_t second);
  /// 00:00:00; from a day on the hours run past 24.
  static std::string ToHourMinSecString(double second);
  static std::string SecTo_xx_xx_xx(int64_t time);
  /// "00" for anything below 1.
  static std::string GetNormalStr(int32_t time);
  /// 00:00 within the hour, with the hours in front if asked for.
  static std::string GetSecToStr(int32_t time, bool withHour);
  static std::string GetSecToShortStr(int32_t time) { return GetSecToStr(time, false); }
  /// 00:00; the minutes run past 60.
  static std::string GetTimeStringBySecond(int32_t secondTotal) { return GetTimeStrMinSec(secondTotal); }
  static std::string GetTimeStrMinSec(int64_t time);
  /// 0:00:00.
  static std::string GetTimeStrHourMinSec(int64_t time);
  /// 0:00 within the day. Without `zero` midnight reads 24:00.
  static std::string GetTimeStrHourMin(int64_t time, bool zero = true);

  // ---- Since and until

  static int64_t GetNowUnixTime();
  /// Seconds since then; 0 for 0.
  static int64_t GetTimeInterval(int64_t time);
  /// How long ago that was, in words. Nothing from a year on.
  static std::string GetTimeStr(int64_t time) { return GetTimeStrHour(GetTimeInterval(time)); }
  static std::string GetTimeStrHour(int64_t time);

  // What is left, with a heading if asked for; nothing below one second.
  /// All units from the largest one down to seconds.
  static std::string GetLeftTimeStr(int32_t time, bool isNeedHead);
  /// The largest unit only.
  static std::string GetLeftTimeStrSplitByADay(int64_t time, bool isNeedHead);
  /// The two largest units, never seconds.
  static std::string GetLeftTimeStrByTimeScale(int32_t time, bool isNeedHead);

  // ---- Dates

  /// In the device's zone.
  static DateTime ConvertIntDateTime(int64_t d);
  static std::string GetTimeStrYear(int64_t time);
  static std::string GetTimeStrMonthDay(int64_t time);
  /// In the server's zone.
  static std::string GetYearMonthDayByUtcTime(int32_t seconds);
};

}  // namespace brelm

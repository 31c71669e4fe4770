#pragma once
#include <string>

#include "core/time/ServerClock.h"

namespace brelm {

/// Dates and times of the server's clock as players and scripts read them. Words come from the text table.
class ServerDateText : public ServerClock {
 public:
  /// Two digits; "00" outside 1 to 60.
  static std::string GetTimeStr(int32_t time);
  /// "hour:minute:second" and its parts.
  std::string GetCurrentTimeStr() const;
  std::string GetCurrentTimeStrHM() const;
  std::string GetCurrentTimeStrHour() const { return GetTimeStr(GetCurrentDate().Hour()); }
  std::string GetCurrentTimeStrMin() const { return GetTimeStr(GetCurrentDate().Minute()); }
  /// "minutes:seconds".
  static std::string ChangeSecondToMS(int32_t second);

  /// The word for 0 to 9, with `includeTen` also that for ten; nothing for other numbers.
  static std::string GetUnitChineseTimeStr(int32_t num, bool includeTen = false);
  /// Today in words.
  std::string GetCurrentChineseStrYear() const;
  std::string GetCurrentChineseStrMonth() const;
  std::string GetCurrentChineseStrDay() const;

  // ---- A moment since 1970, in milliseconds if it has 13 digits and in seconds otherwise. Always read in UTC+8.

  static std::string GetTimeCH_YMD(int64_t detalTime);
  static std::string GetTimeCH_YM(int64_t detalTime);
  static std::string GetTimeCH_MD(int64_t detalTime);
  /// "month.day".
  static std::string GetTimeNum_MD(int64_t detalTime);
  std::string GetChineseStr() const { return GetTimeCH_YMD(GetCurrentDateTimeLong()); }

  /// The device's local date and time to the millisecond.
  static std::string GetCurrentDateTimeDouble();
};

}  // namespace brelm

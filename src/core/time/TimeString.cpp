#include "core/time/TimeString.h"

#include <cmath>

#include "core/text/FormatText.h"
#include "core/text/TextData.h"
#include "core/time/TimerSys.h"
#include "engine/math/Scalars.h"
#include "engine/scene/Clock.h"

namespace brelm {
namespace {

constexpr int64_t kMinute = 60, kHour = 3600, kSecondsOfADay = 86400, kMonth = 30 * kSecondsOfADay,
                  kYear = 365 * kSecondsOfADay;

constexpr int32_t kTimeLeftText = 100953, kShortTimeLeftText = 188075, kDaysLeftText = 2615011,
                  kHoursLeftText = 2615012;
constexpr int32_t kMomentAgoText = 1008038, kMinutesAgoText = 1008039, kHoursAgoText = 1008040, kDaysAgoText = 1008041,
                  kMonthsAgoText = 1008042;

/// A unit of time with the text that stands behind its number.
struct Unit {
  int64_t seconds;
  /// How many of them make the next larger unit.
  int64_t wrap;
  int32_t text;
  const char* format;

  std::string TextOf(int64_t time) const { return FormatText(format, time / seconds % wrap) + TextData::GetText(text); }
};
constexpr Unit kUnits[] = {{kSecondsOfADay, INT64_MAX, 7760, "{0:D}"},
                           {kHour, 24, 7761, "{0:D2}"},
                           {kMinute, 60, 7762, "{0:D2}"},
                           {1, 60, 7763, "{0:D2}"}};

/// `count` units from the largest one that the time has, none smaller than `smallest` seconds.
std::string unitsOf(int64_t time, int count, int64_t smallest) {
  std::string text;
  for (const Unit& unit : kUnits) {
    if (time < unit.seconds || unit.seconds < smallest || count == 0) continue;
    text += unit.TextOf(time);
    --count;
  }
  return text;
}

std::string leftPrefix(int64_t time, bool isNeedHead) {
  return TextData::GetText(time >= kSecondsOfADay ? kDaysLeftText : kHoursLeftText) +
         (isNeedHead ? TextData::GetText(kShortTimeLeftText) : "");
}

}  // namespace

std::string TimeString::ToMinSecondString(int32_t second) { return GetTimeStrMinSec(second); }
std::string TimeString::ToHourMinSecString(double second) {
  const double exact = second < kSecondsOfADay ? std::round(second * 1000) / 1000 : second;
  return SecTo_xx_xx_xx(engine::truncateTo<int64_t>(exact));
}
std::string TimeString::SecTo_xx_xx_xx(int64_t time) {
  return FormatText("{0:D2}:{1:D2}:{2:D2}", time / kHour, time % kHour / kMinute, time % kMinute);
}
std::string TimeString::GetNormalStr(int32_t time) { return paddedText(std::max(time, 0), 2); }
std::string TimeString::GetSecToStr(int32_t time, bool withHour) {
  return concat(withHour ? GetNormalStr(time / 3600) + ":" : "", GetNormalStr(time % 3600 / 60), ":",
                GetNormalStr(time % 60));
}
std::string TimeString::GetTimeStrMinSec(int64_t time) {
  return FormatText("{0:D2}:{1:D2}", time / kMinute, time % kMinute);
}
std::string TimeString::GetTimeStrHourMinSec(int64_t time) {
  return FormatText("{0}:{1:D2}:{2:D2}", time / kHour, time % kHour / kMinute, time % kMinute);
}
std::string TimeString::GetTimeStrHourMin(int64_t time, bool zero) {
  const int64_t hour = time % kSecondsOfADay / kHour;
  return FormatText("{0}:{1:D2}", hour == 0 && !zero ? 24 : hour, time % kHour / kMinute);
}

int64_t TimeString::GetNowUnixTime() { return DateTime::Now().SecondsSince(DateTime::Epoch()); }
int64_t TimeString::GetTimeInterval(int64_t time) { return time == 0 ? 0 : GetNowUnixTime() - time; }

std::string TimeString::GetTimeStrHour(int64_t time) {
  if (time < 5 * kMinute) return TextData::GetText(kMomentAgoText);
  static constexpr struct {
    int64_t below, unit;
    int32_t text;
  } kSteps[] = {{kHour, kMinute, kMinutesAgoText},
                {kSecondsOfADay, kHour, kHoursAgoText},
                {kMonth, kSecondsOfADay, kDaysAgoText},
                {kYear, kMonth, kMonthsAgoText}};
  for (const auto& step : kSteps) {
    if (time < step.below) return TextData::GetText(step.text, static_cast<int32_t>(time / step.unit));
  }
  return {};
}

std::string TimeString::GetLeftTimeStr(int32_t time, bool isNeedHead) {
  if (time < 1) return {};
  return concat(isNeedHead ? TextData::GetText(kTimeLeftText) + ":" : "", unitsOf(time, 4, 1));
}
std::string TimeString::GetLeftTimeStrSplitByADay(int64_t time, bool isNeedHead) {
  return time < 1 ? "" : leftPrefix(time, isNeedHead) + unitsOf(time, 1, 1);
}
std::string TimeString::GetLeftTimeStrByTimeScale(int32_t time, bool isNeedHead) {
  return time < 1 ? "" : leftPrefix(time, isNeedHead) + unitsOf(time, 2, kMinute);
}

DateTime TimeString::ConvertIntDateTime(int64_t d) {
  return DateTime::FromUnixTime(d + engine::Clock::zoneOffset(DateTime::FromUnixTime(d).Ticks()));
}
std::string TimeString::GetTimeStrYear(int64_t time) {
  const DateTime date = ConvertIntDateTime(time);
  return concat(date.Year(), "/", date.Month(), "/", date.Day());
}
std::string TimeString::GetTimeStrMonthDay(int64_t time) {
  const DateTime date = ConvertIntDateTime(time);
  return concat(date.Month(), TextData::GetText(7781), date.Day(), TextData::GetText(7782));
}
std::string TimeString::GetYearMonthDayByUtcTime(int32_t seconds) {
  const DateTime date = TimerSys::Instance()->GetDateByUtcTime(seconds);
  return FormatText("{0:d4}/{1:d2}/{2:d2}", date.Year(), date.Month(), date.Day());
}

}  // namespace brelm

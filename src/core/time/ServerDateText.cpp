/*
 * Writes dates and times as digits or as words of the text table. The texts about the current time
 * start from the stored server time in the server's zone. Those for a given moment go through
 * chinaDate, which uses a fixed zone and ignores the one set in ServerClock.
 * GetCurrentDateTimeDouble uses neither and asks the device.
 */
#include "core/time/ServerDateText.h"

#include "core/text/FormatText.h"
#include "core/text/TextData.h"
#include "engine/scene/Clock.h"

namespace brelm {
namespace {

/// Ids of the text table. The words for 0 to 10 follow one another.
enum DateWord { Zero = 1035515, Ten = 1035525, Year = 1035526, Month = 1035527, Day = 1035528 };

std::string word(int32_t id) { return TextData::GetText(id); }
// Relies on the ids being in a row: 1035515 + 10 is the id of Ten.
std::string digitWord(int32_t digit) { return word(Zero + digit); }

/// Months and days: up to ten a word of their own, then ten and a digit, from twenty on two digits.
std::string numberWords(int32_t number) {
  // 10 is the word for ten, 15 is ten and five, 20 is two and zero, 31 is three and one.
  if (number <= 10) return digitWord(number);
  return (number < 20 ? word(Ten) : digitWord(number / 10)) + digitWord(number % 10);
}

DateTime chinaDate(int64_t detalTime) {
  const bool isMilliseconds = numberText(detalTime).size() == 13;
  // The eight hours are added to the moment itself, so that the fields of the zoneless DateTime
  // read as UTC+8.
  return DateTime::FromUnixTime(8 * 3600 + (isMilliseconds ? detalTime / 1000 : detalTime));
}

}  // namespace

// 0 needs no case of its own, as it falls under "00" like everything else out of range.
std::string ServerDateText::GetTimeStr(int32_t time) { return time >= 1 && time <= 60 ? paddedText(time, 2) : "00"; }

std::string ServerDateText::GetCurrentTimeStr() const {
  return concat(GetCurrentTimeStrHM(), ":", GetTimeStr(GetCurrentDate().Second()));
}
std::string ServerDateText::GetCurrentTimeStrHM() const {
  return concat(GetCurrentTimeStrHour(), ":", GetCurrentTimeStrMin());
}

std::string ServerDateText::ChangeSecondToMS(int32_t second) {
  // Minutes don't roll over into hours: 3661 seconds become "61:01".
  return FormatText("{0:D2}:{1:D2}", second / 60, second % 60);
}

std::string ServerDateText::GetUnitChineseTimeStr(int32_t num, bool includeTen) {
  return num >= 0 && num < (includeTen ? 11 : 10) ? digitWord(num) : "";
}

std::string ServerDateText::GetCurrentChineseStrYear() const {
  const int32_t year = GetCurrentYear();
  // Takes the year apart digit by digit, so 2024 is read as two, zero, two, four. It expects four
  // digits.
  return concat(digitWord(year / 1000), digitWord(year / 100 % 10), digitWord(year / 10 % 10), digitWord(year % 10),
                word(Year));
}
std::string ServerDateText::GetCurrentChineseStrMonth() const { return numberWords(GetCurrentMonth()) + word(Month); }
std::string ServerDateText::GetCurrentChineseStrDay() const { return numberWords(GetCurrentDay()) + word(Day); }

std::string ServerDateText::GetTimeCH_YMD(int64_t detalTime) {
  // GetTimeCH_MD gets the raw moment, not the date, and works out the same day from it again.
  return concat(chinaDate(detalTime).Year(), word(Year), GetTimeCH_MD(detalTime));
}
std::string ServerDateText::GetTimeCH_YM(int64_t detalTime) {
  const DateTime date = chinaDate(detalTime);
  return concat(date.Year(), word(Year), date.Month(), word(Month));
}
std::string ServerDateText::GetTimeCH_MD(int64_t detalTime) {
  const DateTime date = chinaDate(detalTime);
  return concat(date.Month(), word(Month), date.Day(), word(Day));
}
std::string ServerDateText::GetTimeNum_MD(int64_t detalTime) {
  const DateTime date = chinaDate(detalTime);
  return concat(date.Month(), ".", date.Day());
}

std::string ServerDateText::GetCurrentDateTimeDouble() {
  const DateTime now(engine::Clock::localTicks());
  // Only hour, minute and second are padded; 7 milliseconds appear as "7".
  return FormatText("{0}/{1}/{2} {3:D2}:{4:D2}:{5:D2} {6}", now.Year(), now.Month(), now.Day(), now.Hour(),
                    now.Minute(), now.Second(), now.Millisecond());
}

}  // namespace brelm

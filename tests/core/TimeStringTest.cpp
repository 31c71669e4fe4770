/*
 * Compares the texts made from seconds with what players should read: clock faces, time left, time
 * since, and dates of the server. The functions differ in small ways, such as which units they
 * drop, so the tables put one value through several of them. No text table is written, so labels
 * appear as their numbers and the expected strings show which ones were asked for.
 */
#include "core/time/TimeString.h"

#include <gtest/gtest.h>

#include "core/time/ServerDateText.h"
#include "engine/testing/TestStage.h"

using namespace brelm;

namespace {

TEST(TimeString, ShowsClockFaces) {
  TestStage stage;
  // 3725 seconds are 1 hour, 2 minutes and 5 seconds; the short form drops the hour. Fractions are
  // cut, not rounded, and hours may pass 24, as 90061 shows with 25.
  const std::pair<std::string, const char*> kCases[] = {
      {TimeString::ToMinSecondString(125), "02:05"},
      {TimeString::ToHourMinSecString(59), "00:00:59"},
      {TimeString::ToHourMinSecString(61.9994), "00:01:01"},
      {TimeString::ToHourMinSecString(90061), "25:01:01"},
      {TimeString::GetNormalStr(-5), "00"},
      {TimeString::GetNormalStr(12), "12"},
      {TimeString::GetSecToShortStr(3725), "02:05"},
      {TimeString::GetSecToStr(3725, true), "01:02:05"},
      {TimeString::GetTimeStringBySecond(6005), "100:05"},
      {TimeString::GetTimeStrHourMinSec(3725), "1:02:05"},
      {TimeString::GetTimeStrHourMin(3 * 86400), "0:00"},
      {TimeString::GetTimeStrHourMin(3 * 86400, false), "24:00"},
      {ServerDateText::GetTimeStr(60) + ServerDateText::GetTimeStr(61) + ServerDateText::GetTimeStr(7), "600007"},
  };
  for (const auto& [text, expected] : kCases) EXPECT_EQ(text, expected);
}

TEST(TimeString, SaysWhatIsLeftAndHowLongAgo) {
  TestStage stage;
  const auto label = [](int id) { return concat("[NO LABEL]", id); };
  // 90061 is one day, hour, minute and second, so a unit that is left out shows at once.
  // GetLeftTimeStrByTimeScale gives the two largest units and below a minute its opening label
  // alone. GetTimeStrHour changes its label at 300 seconds and is empty for 365 days.
  const std::pair<std::string, std::string> kCases[] = {
      {TimeString::GetLeftTimeStr(0, true), ""},
      {TimeString::GetLeftTimeStr(90061, false),
       concat(1, label(7760), "01", label(7761), "01", label(7762), "01", label(7763))},
      {TimeString::GetLeftTimeStr(59, true), concat(label(100953), ":59", label(7763))},
      {TimeString::GetLeftTimeStr(3600, false), concat("01", label(7761), "00", label(7762), "00", label(7763))},
      {TimeString::GetLeftTimeStrSplitByADay(7200, true), concat(label(2615012), label(188075), "02", label(7761))},
      {TimeString::GetLeftTimeStrByTimeScale(90061, false), concat(label(2615011), 1, label(7760), "01", label(7761))},
      {TimeString::GetLeftTimeStrByTimeScale(3661, false),
       concat(label(2615012), "01", label(7761), "01", label(7762))},
      {TimeString::GetLeftTimeStrByTimeScale(59, false), label(2615012)},
      {TimeString::GetTimeStrHour(299), label(1008038)},
      {TimeString::GetTimeStrHour(300), label(1008039)},
      {TimeString::GetTimeStrHour(365 * 86400), ""},
  };
  for (const auto& [text, expected] : kCases) EXPECT_EQ(text, expected);
}

TEST(ServerDateText, ReadsSecondsAndMillisecondsAlike) {
  TestStage stage;
  // The moment is 16:00 on 5 January in UTC. The expected 6 January shows that dates are counted
  // in a zone ahead of it, not in UTC.
  EXPECT_EQ(ServerDateText::GetTimeNum_MD(1704470400), "1.6");
  EXPECT_EQ(ServerDateText::GetTimeCH_YMD(1704470400000), ServerDateText::GetTimeCH_YMD(1704470400));
  // Ten seconds give no text unless the second argument asks for one.
  EXPECT_EQ(ServerDateText::GetUnitChineseTimeStr(10), "");
  EXPECT_EQ(ServerDateText::GetUnitChineseTimeStr(10, true), "[NO LABEL]1035525");
}

}  // namespace

/*
 * Feeds the text helpers with small inputs and compares the results, with the weight on malformed
 * and borderline cases. Bad format strings throw, while the other helpers answer bad input with an
 * empty, unchanged or default result.
 */
#include <gmock/gmock.h>

#include "core/text/StringTool.h"

using namespace brelm;

namespace {

TEST(FormatText, FillsPlaceholders) {
  // As a float 1.005 lies just below its decimal value, so two places give 1.00. Doubled braces
  // stand for single ones.
  EXPECT_EQ(FormatText("{0}-{1:D2}:{2:D03} {3:F2} {{{4}}}", 7, 5, 42, 1.005f, "é"), "7-05:042 1.00 {é}");
  EXPECT_EQ(FormatText("{1}{0}{1}", box(2.5), Ptr<Object>()), "2.5");
  for (const char* bad : {"{1}", "{a}", "{0", "0}", "{0:D2}", "{0:X}"}) {
    EXPECT_THROW(FormatText(bad, "text"), FormatError) << bad;
  }
}

TEST(BrelmString, JoinsAnythingAndLendsBuilders) {
  EXPECT_EQ(BrelmString::LinkString(1, "a", 2.5, Ptr<Object>(), box("b")), "1a2.5b");
  EXPECT_EQ(BrelmString::Alloc(false), 0);
  EXPECT_EQ(BrelmString::Alloc(false), 1);
  BrelmString::Append(0, true, "old");
  BrelmString::Free(0);
  EXPECT_EQ(BrelmString::Alloc(false), 0);
  // Slot 0 kept its text through Free and Alloc(false), so the new part lands behind "old".
  EXPECT_EQ(BrelmString::Append(0, false, "er"), "older");
  EXPECT_EQ(BrelmString::Append(7, true, "x") + BrelmString::GetString(7), "");
  EXPECT_EQ(CommonStringBuilder::BuildString("a", std::string("b")), "ab");
  // Slot numbers are shared by the process; without the reset a later test would not start at 0.
  resetProcessState();
}

TEST(StringTool, RemovesOnlyAColourThatIsThere) {
  const std::pair<const char*, const char*> kCases[] = {
      {"<color=#ff0000>刘备</color>", "刘备"},
      {"A text of more than 24 characters, untagged", "A text of more than 24 characters, untagged"},
      {"<color=#ff0000></color>", "<color=#ff0000></color>"},
      {"<color=#ff0000>half a tag and more", "<color=#ff0000>half a tag and more"},
  };
  for (const auto& [text, plain] : kCases) EXPECT_EQ(StringTool::GetNoColorStr(text), plain);
  EXPECT_EQ(StringTool::GetTextMeshNameColor("#ff0000", "x"), "<color=ff0000>x</color>");
}

TEST(StringTool, CutsAndReads) {
  // The numbers work as first and last position, both included: 6 lies behind the last position 5,
  // and 3 to 2 runs backwards, so both give an empty text.
  EXPECT_EQ(StringTool::BrSubString("abcdef", 1, 6), "");
  EXPECT_EQ(StringTool::BrSubString("赤b壁d", 1, 3), "b壁d");
  EXPECT_EQ(StringTool::BrSubString("abcdef", 3, 2), "");
  const std::tuple<const char*, bool, int> kNumbers[] = {
      {"42", true, 42}, {"", false, -1}, {"4x", false, 0}, {" -7 ", true, -7}};
  for (const auto& [text, isNumber, expected] : kNumbers) {
    // Starts at a value that no case expects, so a result left unwritten would be noticed.
    int number = 5;
    EXPECT_EQ(StringTool::IsNumString(text, number), isNumber) << text;
    EXPECT_EQ(number, expected) << text;
  }
}

}  // namespace

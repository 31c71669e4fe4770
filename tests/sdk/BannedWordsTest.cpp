/*
 * Checks which characters banned words mask, one star per character, by pairing words, in the
 * order they are added, with a text and its masked form.
 */
#include <gtest/gtest.h>

#include "sdk/text/BannedWordChecker.h"

namespace brelm {
namespace {

TEST(BannedWordsTest, MasksByTheRuleOfEachWord) {
  struct Case {
    bool isChinese;
    List<std::string> words;
    std::string text, masked;
  };
  // The order of adding counts: with ab before abc the text abc is masked whole, with abc before
  // ab its c stays.
  const Case cases[] = {
      {true, {"ab", "abc"}, "xabcab", "x**c**"},
      {true, {"AB", "外挂"}, "zAbab用外挂", "z****用**"},
      {false, {"ab", "abc"}, "abc abd abC", "*** **d **C"},
      {false, {"abc", "ab"}, "abc", "**c"},
      {false, {"ab", "abcd", "abcdef"}, "abcdeX", "**cdeX"},
      {false, {"abc", "abcdx", "cd"}, "abcde", "****e"},
      {false, {"*abc"}, "ABCD xabc,abc", "**** xabc,***"},
      {false, {"*abc", "*abcxy"}, "abcx yy", "**** yy"},
      {false, {"abc*"}, "xabcd xabc abc", "xabcd **** ***"},
      {false, {"ab*", "abc*"}, "abc", "***"},
      {false, {"", "*"}, "a * b", "a * b"},
  };
  for (const auto& [isChinese, words, text, masked] : cases) {
    BannedWordChecker::ClearHandler();
    for (const std::string& word : words) BannedWordChecker::AddBannedWord(word, isChinese);
    EXPECT_EQ(BannedWordChecker::ReplaceBannedWord(text, u'*'), masked);
    // HasBannedWord is expected to answer for words added as Chinese alone, although other words
    // are masked too.
    EXPECT_EQ(BannedWordChecker::HasBannedWord(text), isChinese) << text;
  }
}

}  // namespace

}  // namespace brelm

/*
 * Writes numbers, times, amounts and addresses as text and rounds numbers to decimals. Ceiling,
 * Floor and SeeDownUp move the decimal point in the written digits, so that binary errors do not
 * push a value over a step, and put the sign back last. GetNumFormatVaule takes the sign off
 * before it picks the four-digit or eight-digit form; both share smallAmountText below 1000. Words
 * for units are looked up in TextData by number.
 */
#include "core/tools/BrelmTools/Format.h"

#include <charconv>
#include <cmath>

#include "core/text/TextData.h"
#include "engine/device/HttpClient.h"
#include "engine/math/Vector2.h"
#include "engine/math/Vector3.h"
#include "math/Integers.h"

namespace brelm::BrelmTools {
namespace {

constexpr int kWanText = 11050200, kYiText = 11050201;
constexpr int kSecondText = 11050202, kMinuteText = 11050203, kHourText = 11050204, kDayText = 11050205;

// An exponent of 0 or less gives 1. The int has room for powers up to 10^9.
int powerOfTen(int exponent) {
  int power = 1;
  for (; exponent > 0; --exponent) power *= 10;
  return power;
}

/// Moves the decimal point of the number as it is written: 2.3 becomes 230, not 229.99999999999997.
double shifted(double v, int places) {
  // Infinity and NaN are written without an exponent, so there would be no 'e' to find below.
  if (!std::isfinite(v)) return std::abs(v);
  char digits[64];
  char* end = std::to_chars(digits, std::end(digits), std::abs(v), std::chars_format::scientific).ptr;
  char* exponent = std::find(digits, end, 'e') + 1;
  // 2.3 is written "2.3e+00". With 2 places the old exponent 0 becomes 2 and is written over the
  // old one, and end moves up behind it, so that "2.3e2" is read back without the leftover zeros.
  const int old = std::atoi(std::string(exponent, end).c_str());
  end = std::to_chars(exponent, std::end(digits), old + places).ptr;
  double result = 0;
  std::from_chars(digits, end, result);
  return result;
}

double withSign(double magnitude, double v) { return v < 0 ? -magnitude : magnitude; }

// Halves go away from zero, unlike in Round: 0.125 with 2 decimals becomes 12.5, then 13, then
// 0.13.
double awayFromZero(double v, int decimals) {
  const int power = powerOfTen(decimals);
  return std::round(v * power) / power;
}

// Judged by the written number. A minus sign or an exponent in the text makes the answer false, so
// decimals are trimmed only for plain digits with a point.
bool hasFraction(double num) {
  const std::string text = numberText(num);
  return text.find('.') != std::string::npos && text.find_first_not_of("0123456789.") == std::string::npos;
}

/// How an amount below a limit is written.
struct AmountStep {
  // The limit itself belongs to the next step.
  double below;
  double unit;
  int decimals;
  /// Decimals are shown even when they are 0.
  bool padded;
  // A function and not a text, so that the word is looked up when an amount is written and the
  // table can be constant. Null stands for no unit.
  std::string (*name)();
};
// The limits must rise, because the first row above the number wins. 25000 passes the first row
// and takes the second: 25000 / 1e4 is 2.5, padded to "2.50" before the unit.
constexpr AmountStep kFourDigits[] = {
    {1e4, 1, 1, false, nullptr},         {1e6, 1e4, 2, true, wanStr},    {1e7, 1e4, 1, true, wanStr},
    {1e8, 1e4, 0, false, wanStr},        {1e10, 1e8, 2, true, yiStr},    {1e11, 1e8, 1, false, yiStr},
    {1e12, 1e8, 0, false, yiStr},        {1e13, 1e12, 2, true, zhaoStr}, {1e15, 1e12, 1, false, zhaoStr},
    {INFINITY, 1e12, 0, false, zhaoStr},
};

std::string amountText(double num, const AmountStep& step) {
  const double value = awayFromZero(num / step.unit, step.decimals);
  return (step.padded ? fixedText(value, step.decimals) : numberText(value)) + (step.name ? step.name() : "");
}

/// Eight digits in two groups.
std::string groupedText(double num) { return replaceText(fixedText(std::round(num) / 1e4, 4), ".", ","); }

/// What both forms do with small amounts; empty for others.
std::string smallAmountText(double num) {
  // Whole numbers stay as they are. With a fraction, 99.5 becomes "99.50", while 250.25 keeps one
  // decimal and becomes 250.3.
  if (num < 100 && hasFraction(num)) return fixedText(awayFromZero(num, 2), 2);
  if (num < 1000) return numberText(hasFraction(num) ? awayFromZero(num, 1) : num);
  return "";
}

// A shorter list fills the coordinates from x on and leaves the others at zero: {4, 5} gives (4,
// 5, 0).
template <class T>
Vector3 vectorOf(const List<T>& list) {
  Vector3 result;
  if (list.count() > 3) return result;
  float* const parts[] = {&result.x, &result.y, &result.z};
  for (int i = 0; i < list.count(); ++i) *parts[i] = static_cast<float>(list[i]);
  return result;
}

}  // namespace

// nearbyint follows the rounding mode in force, by default halves to even: 0.125 with 2 decimals
// becomes 12.5, then 12, then about 0.12. Working on the magnitude makes both signs round alike.
double Round(double v, int x) {
  const auto whole = static_cast<float>(std::nearbyint(std::abs(v) * powerOfTen(x)));
  return withSign(whole / static_cast<float>(powerOfTen(x)), v);
}
// Rounds the magnitude, hence away from zero: -2.31 with 1 decimal becomes 23.1, then 24, then
// -2.4. A negative x counts as 0 in both the shift and the division.
double Ceiling(double v, int x) { return withSign(std::ceil(shifted(v, std::max(x, 0))) / powerOfTen(x), v); }
double Floor(double v, int x) { return withSign(std::floor(shifted(v, std::max(x, 0))) / powerOfTen(x), v); }
double SeeDownUp(double v, int x) {
  // One place more than asked brings the first dropped digit to the units. For 2 decimals, 1.2304
  // gives 1230 and digit 0, so it falls to 1.23; 1.204 gives digit 4 and rises to 1.21.
  const double nextDigit = std::fmod(std::floor(shifted(v, std::max(x, 0) + 1)), 10);
  return nextDigit == 0 ? Floor(v, x) : Ceiling(v, x);
}

std::string wanStr() { return TextData::GetText(kWanText); }
std::string yiStr() { return TextData::GetText(kYiText); }
// There is no text for this unit: it is ten thousand times the one before.
std::string zhaoStr() { return wanStr() + yiStr(); }

// Both forms compare with positive limits and would take a large negative number for a small
// amount, so they get the magnitude and the minus goes in front afterwards.
std::string GetNumFormatVaule(double num, int digit) {
  const double magnitude = std::abs(num);
  const std::string text = digit == 8   ? SetEightDigitNumValue(magnitude)
                           : digit == 4 ? SetFourDigitNumValue(magnitude)
                                        : numberText(magnitude);
  return num < 0 ? "-" + text : text;
}

std::string SetFourDigitNumValue(double num) {
  if (num < 1000) return smallAmountText(num);
  // The search stops before the last row, so a number that no earlier row takes still lands on a
  // valid one.
  return amountText(num, *std::find_if(std::begin(kFourDigits), std::end(kFourDigits) - 1,
                                       [=](const AmountStep& step) { return num < step.below; }));
}

std::string SetEightDigitNumValue(double num) {
  if (num < 1000) return smallAmountText(num);
  if (num < 1e4) return numberText(std::round(num));
  // The comma parts groups of four digits: 12345678 becomes "1234,5678".
  if (num < 1e8) return groupedText(num);
  // The last four digits are rounded away and replaced by the unit: 123456789 becomes 12345.6789,
  // then 12346, and reads "1,2346" before it.
  return num < 1e12 ? groupedText(num / 1e4) + wanStr() : groupedText(num / 1e8) + yiStr();
}

std::string GetChineseNumeric(int num) {
  // The number is added to the first text's id, so the ids from ET_0 to the text for 10 must
  // follow one another.
  return num < 0 || num > 10 ? "" : TextData::GetText(static_cast<int>(EnumText::ET_0) + num);
}

std::string GetTimeFormatStr(int second, bool isChinese) {
  const auto unit = [=](int text, const char* letter) { return isChinese ? TextData::GetText(text) : letter; };
  if (second < 60) return concat(second, unit(kSecondText, "s"));
  // 360000 seconds are 100 hours. From there on the rest of the division is dropped: 360000 and
  // 400000 both give 4 days.
  if (second >= 360000) return concat(second / 86400, unit(kDayText, "d"));
  const std::string minutes = concat(second % 3600 / 60, unit(kMinuteText, "m"), second % 60, unit(kSecondText, "s"));
  return second < 3600 ? minutes : concat(second / 3600, unit(kHourText, "h"), minutes);
}

std::string GetTimeHHMMSSStr(int second) {
  // Hours do not wrap at a day: 90000 seconds give "25:00:00".
  return concat(AddZeroToNum(second / 3600), ":", AddZeroToNum(second % 3600 / 60), ":", AddZeroToNum(second % 60));
}

std::string AddZeroToNum(int num) { return concat(num > 9 ? "" : "0", num); }

int GetCharacterCount(std::string_view str) {
  int count = 0;
  // Counts UTF-16 units, so a character that needs a surrogate pair, such as an emoji, counts 4.
  for (const char16_t unit : toUtf16(str)) count += unit > 127 ? 2 : 1;
  return count;
}

bool IsContainChinese(std::string_view str) {
  // One byte beyond ASCII is enough, so an accented letter answers true as well.
  return std::any_of(str.begin(), str.end(), [](char byte) { return static_cast<unsigned char>(byte) > 127; });
}

std::string GetHyperlinkText(const std::string& url, const std::string& text) {
  if (url.empty() || text.empty()) return text;
  return replaceText(concat("[url=", url, "][u]", text, "[/u][/url]"), "%%", "%%%%");
}

std::string UrlEncode(std::string_view str) {
  constexpr char kDigits[] = "0123456789abcdef";
  std::string result;
  // Letters and digits are escaped too, with lower-case hex digits: "A/" becomes "%41%2f".
  for (const unsigned char byte : str) result += {'%', kDigits[byte >> 4], kDigits[byte & 15]};
  return result;
}

std::string UrlEncode_New(std::string_view str, bool needToUpper) {
  const std::string escaped = HttpClient::escape(str);
  return needToUpper ? upperText(escaped) : escaped;
}

std::string GetFieldName(std::string_view path) {
  // The extension goes first, then the directories. A dot or slash at the very start is not a cut,
  // so ".bytes" stays whole.
  if (const size_t dot = path.rfind('.'); dot != std::string_view::npos && dot > 0) path = path.substr(0, dot);
  if (const size_t slash = path.rfind('/'); slash != std::string_view::npos && slash > 0) path.remove_prefix(slash + 1);
  return std::string(path);
}

bool IsLinearTex(std::string_view texName) {
  return texName.find("_N.") != std::string_view::npos || texName.find("_n.") != std::string_view::npos;
}

Vector2 ListToVect2(const List<int>& list) {
  // A short list is filled up with zeros here: {7} gives (7, 0). The float version answers the
  // same list with zero and a warning.
  if (list.count() > 2) return {};
  const Vector3 vector = vectorOf(list);
  return {vector.x, vector.y};
}

Vector2 ListToVect2(const List<float>& list) {
  if (list.count() == 2) return {list[0], list[1]};
  Log::warning("[Con not convert to vector2]");
  return {};
}

Vector3 ListToVector3(const List<int>& list) { return vectorOf(list); }
Vector3 ListToVector3(const List<float>& list) { return vectorOf(list); }

}  // namespace brelm::BrelmTools

#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

/// Text tools. Text is UTF-8; whatever counts or cuts does so in UTF-16 units, as the game's rules and its server do.
namespace engine {

/// Shortest text that reads back as the same number; "." as separator.
std::string numberText(double value);
std::string numberText(float value);
std::string numberText(int64_t value);
std::string numberText(uint64_t value);
/// At most so many significant digits, without zeros at the end.
std::string roundedText(double value, int digits);
/// A fixed number of decimals, halves rounded to even.
std::string fixedText(double value, int decimals);
/// The number with zeros in front up to the width.
std::string paddedText(int64_t value, int width);

namespace detail {
inline void appendPiece(std::string& out, std::string_view piece) { out += piece; }
template <class T, class = std::enable_if_t<std::is_arithmetic_v<T> || std::is_enum_v<T>>>
void appendPiece(std::string& out, T value) {
  if constexpr (std::is_same_v<T, bool>) {
    out += value ? "True" : "False";
  } else if constexpr (std::is_same_v<T, char>) {
    out += value;
  } else if constexpr (std::is_floating_point_v<T>) {
    out += numberText(value);
  } else if constexpr (std::is_same_v<T, uint64_t>) {
    out += numberText(value);
  } else {
    out += numberText(static_cast<int64_t>(value));
  }
}
template <class T>
  requires requires(const T& value) { value.ToString(); }
void appendPiece(std::string& out, const T& value) {
  out += value.ToString();
}
}  // namespace detail

/// Texts, numbers and whatever has a `ToString`, one behind the other.
template <class... Pieces>
std::string concat(const Pieces&... pieces) {
  std::string out;
  (detail::appendPiece(out, pieces), ...);
  return out;
}

/// Reads the character at a byte of the text and moves the position behind it. Broken UTF-8 gives U+FFFD.
char32_t nextCharacter(std::string_view text, size_t& position);
/// Broken UTF-8 becomes U+FFFD.
std::u16string toUtf16(std::string_view text);
/// A lone half of a pair becomes U+FFFD.
std::string toUtf8(std::u16string_view text);
/// Number of UTF-16 units.
int textLength(std::string_view text);
/// `count` units from unit `start` on, less at the end of the text. A start outside the text throws IndexOutOfRange.
std::string textPart(std::string_view text, int start, int count = INT32_MAX);
/// The unit at which the part begins, or -1.
int textFind(std::string_view text, std::string_view part, int start = 0);

/// The two-letter general category of a character: "Lu", "Nd", "So".
const char* characterCategory(char32_t character);

std::vector<std::string> splitText(std::string_view text, std::string_view separator, bool keepEmpty = true);
std::string joinText(const std::vector<std::string>& pieces, std::string_view separator);
std::string replaceText(std::string text, std::string_view what, std::string_view with);
std::string trimText(std::string_view text);
/// ASCII letters only.
std::string lowerText(std::string text);
std::string upperText(std::string text);

/// The whole text must be a number of the type, blanks around it allowed; otherwise the result is false and the
/// value is left as it was.
bool parseNumber(std::string_view text, int32_t& value);
bool parseNumber(std::string_view text, int64_t& value);
bool parseNumber(std::string_view text, float& value);
bool parseNumber(std::string_view text, double& value);

}  // namespace engine

/*
 * Turns numbers into text and back, converts between UTF-8 and UTF-16, and cuts, searches and
 * rewrites strings. Numbers are written through charsOf and read through parseWhole; both rest on
 * charconv, so the locale has no say. What decodes UTF-8 steps through nextCharacter, and textFind
 * and textPart count in UTF-16 units, so a position found by one can be handed to the other.
 * Splitting, replacing and trimming work on bytes.
 */
#include "engine/base/Text.h"

#include <utf8proc.h>

#include <algorithm>
#include <charconv>
#include <cmath>

#include "engine/base/Containers.h"

namespace engine {
namespace {

constexpr char32_t kReplacement = 0xFFFD;

template <class Number, class... Format>
std::string charsOf(Number value, Format... format) {
  // The largest double in fixed form has 309 digits before the point, so sign, point and decimals
  // must share the other 91 characters.
  char buffer[400];
  const auto result = std::to_chars(buffer, buffer + sizeof buffer, value, format...);
  return std::string(buffer, result.ptr);
}

template <class Number>
std::string floatingText(Number value) {
  if (std::isnan(value)) return "NaN";
  if (std::isinf(value)) return value > 0 ? "Infinity" : "-Infinity";
  // Left to itself the library writes whichever form is shorter: 1e+05.
  const bool isOrdinary = value == 0 || (std::abs(value) >= 1e-7 && std::abs(value) < 1e15);
  // Fixed form serves 0 and sizes from 1e-7 up to, but without, 1e15: 100000 stays 100000, while
  // 1e20 becomes 1e+20.
  return isOrdinary ? charsOf(value, std::chars_format::fixed) : charsOf(value);
}

void appendUtf8(std::string& out, char32_t character) {
  utf8proc_uint8_t bytes[4];
  const auto count = utf8proc_encode_char(static_cast<utf8proc_int32_t>(character), bytes);
  out.append(reinterpret_cast<const char*>(bytes), static_cast<size_t>(count));
}

bool isBlank(char c) { return c == ' ' || (c >= '\t' && c <= '\r'); }

template <class Number>
bool parseWhole(std::string_view text, Number& value) {
  while (!text.empty() && isBlank(text.front())) text.remove_prefix(1);
  while (!text.empty() && isBlank(text.back())) text.remove_suffix(1);
  // from_chars takes no leading plus, so one is dropped here. In "+-5" it stays, or the text would
  // pass as -5.
  if (text.size() > 1 && text.front() == '+' && text[1] != '-') text.remove_prefix(1);
  Number parsed{};
  const auto result = std::from_chars(text.data(), text.data() + text.size(), parsed);
  // Comparing the end refuses "12px", where from_chars reads 12 and stops. Overflow shows in `ec`.
  if (text.empty() || result.ec != std::errc() || result.ptr != text.data() + text.size()) return false;
  value = parsed;
  return true;
}

}  // namespace

std::string numberText(double value) { return floatingText(value); }
std::string numberText(float value) { return floatingText(value); }
std::string numberText(int64_t value) { return charsOf(value); }
std::string numberText(uint64_t value) { return charsOf(value); }
std::string roundedText(double value, int digits) {
  // The general form may switch to an exponent: 1234.5 with 3 digits gives 1.23e+03.
  return std::isfinite(value) ? charsOf(value, std::chars_format::general, digits) : floatingText(value);
}
std::string fixedText(double value, int decimals) {
  return std::isfinite(value) ? charsOf(value, std::chars_format::fixed, decimals) : floatingText(value);
}
std::string paddedText(int64_t value, int width) {
  // Negating in uint64_t gives the right size even for the lowest int64_t, which has no positive
  // counterpart. The minus does not count towards the width: -5 with width 3 gives -005.
  std::string digits = charsOf(value < 0 ? 0 - static_cast<uint64_t>(value) : static_cast<uint64_t>(value));
  if (static_cast<int>(digits.size()) < width) digits.insert(0, static_cast<size_t>(width) - digits.size(), '0');
  return value < 0 ? "-" + digits : digits;
}

char32_t nextCharacter(std::string_view text, size_t& position) {
  utf8proc_int32_t character = 0;
  const auto used = utf8proc_iterate(reinterpret_cast<const utf8proc_uint8_t*>(text.data()) + position,
                                     static_cast<utf8proc_ssize_t>(text.size() - position), &character);
  // A broken sequence costs one byte, so loops over a text always get on. The position must not
  // lie behind the end, as the size left is found by subtraction.
  position += used > 0 ? static_cast<size_t>(used) : 1;
  return used > 0 ? static_cast<char32_t>(character) : kReplacement;
}

std::u16string toUtf16(std::string_view text) {
  std::u16string units;
  units.reserve(text.size());
  for (size_t position = 0; position < text.size();) {
    const char32_t character = nextCharacter(text, position);
    if (character < 0x10000) {
      units += static_cast<char16_t>(character);
    } else {
      // 0xD7C0 is 0xD800 less 0x10000 >> 10, which saves subtracting 0x10000 first. U+1F600 gives
      // 0xD7C0 + 0x7D = 0xD83D, then 0xDC00 + 0x200 = 0xDE00.
      units += static_cast<char16_t>(0xD7C0 + (character >> 10));
      units += static_cast<char16_t>(0xDC00 + (character & 0x3FF));
    }
  }
  return units;
}

std::string toUtf8(std::u16string_view text) {
  std::string out;
  out.reserve(text.size());
  for (size_t i = 0; i < text.size(); ++i) {
    char32_t character = text[i];
    if (character >= 0xD800 && character < 0xE000) {
      const bool isPair = character < 0xDC00 && i + 1 < text.size() && (text[i + 1] & 0xFC00) == 0xDC00;
      // Undoes the split of toUtf16: 0xD83D and 0xDE00 give 0x1F400 + 0x200 = 0x1F600. The ++i
      // consumes the second half, so it may happen only for a real pair.
      character = isPair ? ((character - 0xD7C0) << 10) + (text[++i] - 0xDC00) : kReplacement;
    }
    appendUtf8(out, character);
  }
  return out;
}

int textLength(std::string_view text) {
  int length = 0;
  // Has to agree with the size of toUtf16 for the same text, without building it.
  for (size_t position = 0; position < text.size();) length += nextCharacter(text, position) < 0x10000 ? 1 : 2;
  return length;
}

std::string textPart(std::string_view text, int start, int count) {
  const std::u16string units = toUtf16(text);
  // A start right at the end is allowed and gives an empty text. A cut through the middle of a
  // pair leaves U+FFFD at that edge.
  if (start < 0 || static_cast<size_t>(start) > units.size()) throwIndexOutOfRange(start, units.size());
  return toUtf8(std::u16string_view(units).substr(static_cast<size_t>(start), static_cast<size_t>(std::max(count, 0))));
}

int textFind(std::string_view text, std::string_view part, int start) {
  const size_t found = toUtf16(text).find(toUtf16(part), static_cast<size_t>(std::max(start, 0)));
  return found == std::u16string::npos ? -1 : static_cast<int>(found);
}

const char* characterCategory(char32_t character) {
  return utf8proc_category_string(static_cast<utf8proc_int32_t>(character));
}

std::vector<std::string> splitText(std::string_view text, std::string_view separator, bool keepEmpty) {
  std::vector<std::string> pieces;
  // Running up to and including the size yields the empty piece behind a final separator: "a,"
  // gives "a" and "". An empty text gives one empty piece, or none without keepEmpty.
  for (size_t start = 0; start <= text.size();) {
    const size_t end = separator.empty() ? text.size() : std::min(text.find(separator, start), text.size());
    if (keepEmpty || end > start) pieces.emplace_back(text.substr(start, end - start));
    // The step of at least 1 ends the loop for an empty separator, which gives the whole text as
    // one piece.
    start = end + std::max<size_t>(separator.size(), 1);
  }
  return pieces;
}

std::string joinText(const std::vector<std::string>& pieces, std::string_view separator) {
  std::string out;
  for (size_t i = 0; i < pieces.size(); ++i) {
    if (i > 0) out += separator;
    out += pieces[i];
  }
  return out;
}

std::string replaceText(std::string text, std::string_view what, std::string_view with) {
  if (what.empty()) return text;
  // The search goes on behind the inserted text, so "a" can become "aa" without end trouble, and
  // "aaa" with "aa" replaced by "a" gives "aa".
  for (size_t at = text.find(what); at != std::string::npos; at = text.find(what, at + with.size())) {
    text.replace(at, what.size(), with);
  }
  return text;
}

std::string trimText(std::string_view text) {
  while (!text.empty() && isBlank(text.front())) text.remove_prefix(1);
  while (!text.empty() && isBlank(text.back())) text.remove_suffix(1);
  return std::string(text);
}

std::string lowerText(std::string text) {
  // Bytes of characters beyond ASCII lie outside A to Z, so UTF-8 stays intact.
  for (char& c : text) c = c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c;
  return text;
}
std::string upperText(std::string text) {
  for (char& c : text) c = c >= 'a' && c <= 'z' ? static_cast<char>(c - 32) : c;
  return text;
}

bool parseNumber(std::string_view text, int32_t& value) { return parseWhole(text, value); }
bool parseNumber(std::string_view text, int64_t& value) { return parseWhole(text, value); }
bool parseNumber(std::string_view text, float& value) { return parseWhole(text, value); }
bool parseNumber(std::string_view text, double& value) { return parseWhole(text, value); }

}  // namespace engine

/*
 * Fills numbered placeholders in a format text. `FormatList` scans the format once, copies plain
 * characters and passes what stands between two braces to `placeholderText`, which picks the
 * argument by index. The argument then renders itself from its ready text or, when a format is
 * given, from its stored number.
 */
#include "core/text/FormatText.h"

namespace brelm {
namespace {

/// One placeholder without its braces: its number, a colon, its format.
std::string placeholderText(std::string_view placeholder, std::span<const FormatArgument> arguments) {
  // Without a colon this is the whole length, so the format comes out empty. For "0:D2" it is 1,
  // which gives index 0 and format "D2".
  const size_t colon = std::min(placeholder.find(':'), placeholder.size());
  int32_t index = -1;
  if (!parseNumber(placeholder.substr(0, colon), index) || index < 0 ||
      static_cast<size_t>(index) >= arguments.size()) {
    throw FormatError(concat("No argument for the placeholder {", placeholder, "}"));
  }
  return arguments[index].Text(placeholder.substr(std::min(colon + 1, placeholder.size())));
}

}  // namespace

FormatArgument::FormatArgument(const Ptr<Object>& object) : m_text(toText(object)) {
  const auto* value = dynamic_cast<const Box*>(object.raw());
  // The value stays unset here, so such an argument accepts only an empty format.
  if (!value || !value->isNumber()) return;
  if (value->type() == typeid(double) || value->type() == typeid(float)) {
    m_value = value->toDouble();
  } else {
    m_value = value->toInt64();
  }
}

std::string FormatArgument::Text(std::string_view format) const {
  if (format.empty()) return m_text;
  int32_t digits = 0;
  const bool hasDigits = format.size() == 1 || parseNumber(format.substr(1), digits);
  // Clearing this bit turns a lower-case ASCII letter into upper case, so "d2" works like "D2".
  const char kind = format[0] & ~0x20;
  const auto* integer = std::get_if<int64_t>(&m_value);
  const auto* number = std::get_if<double>(&m_value);
  if (hasDigits && digits >= 0 && digits < 100) {
    if (kind == 'D' && integer) return paddedText(*integer, digits);
    // A bare "F" means two decimals, while a bare "D" pads to zero digits and so adds nothing.
    const int decimals = format.size() == 1 ? 2 : digits;
    if (kind == 'F' && number) return fixedText(*number, decimals);
    if (kind == 'F' && integer) return fixedText(static_cast<double>(*integer), decimals);
  }
  throw FormatError(concat("The format ", format, " does not suit \"", m_text, "\""));
}

std::string FormatList(std::string_view format, std::span<const FormatArgument> arguments) {
  std::string text;
  for (size_t i = 0; i < format.size(); ++i) {
    const char c = format[i];
    // Tested before a placeholder is opened, so "{{0}}" yields "{0}" and reads no argument.
    const bool isDoubled = i + 1 < format.size() && format[i + 1] == c;
    if (c != '{' && c != '}') {
      text += c;
    } else if (isDoubled) {
      text += c;
      ++i;
    } else {
      const size_t end = format.find('}', i);
      if (c == '}' || end == std::string_view::npos) throw FormatError(concat("A lone brace in ", format));
      text += placeholderText(format.substr(i + 1, end - i - 1), arguments);
      // Stops on the closing brace; the loop's own step moves past it.
      i = end;
    }
  }
  return text;
}

}  // namespace brelm

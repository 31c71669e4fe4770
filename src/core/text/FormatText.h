#pragma once
#include <initializer_list>
#include <span>
#include <variant>

#include "Ground.h"

namespace brelm {

/// A text or number that a format places.
class FormatArgument {
 public:
  template <class T, std::enable_if_t<std::is_arithmetic_v<T> || std::is_enum_v<T>, int> = 0>
  FormatArgument(T value) {
    if constexpr (std::is_floating_point_v<T>) {
      m_value = static_cast<double>(value);
      m_text = numberText(value);
    } else {
      if constexpr (!std::is_same_v<T, bool> && !std::is_same_v<T, char>) m_value = static_cast<int64_t>(value);
      m_text = concat(value);
    }
  }
  FormatArgument(std::string_view text) : m_text(text) {}
  FormatArgument(const std::string& text) : m_text(text) {}
  FormatArgument(const MaybeText& text) : m_text(text.str()) {}
  FormatArgument(const char* text) : m_text(text) {}
  template <class T>
    requires requires(const T& value) { value.ToString(); }
  FormatArgument(const T& value) : m_text(value.ToString()) {}
  /// The text or number in a box; none leaves its place empty.
  FormatArgument(const Ptr<Object>& object);

  /// As the part behind the colon of a placeholder asks. Throws FormatError when it does not suit the value.
  std::string Text(std::string_view format) const;

 private:
  std::variant<std::monostate, int64_t, double> m_value;
  std::string m_text;
};

/// The format with its placeholders filled: {0} is the first argument as it is, {0:D2} an integer with at least two
/// digits, {0:F2} a number with two decimals; {{ and }} stand for the braces themselves. A broken placeholder or one
/// without an argument throws FormatError.
std::string FormatList(std::string_view format, std::span<const FormatArgument> arguments);
inline std::string FormatText(std::string_view format, std::initializer_list<FormatArgument> arguments) {
  return FormatList(format, arguments);
}
template <class... Arguments>
std::string FormatText(std::string_view format, const Arguments&... arguments) {
  return FormatText(format, std::initializer_list<FormatArgument>{FormatArgument(arguments)...});
}

}  // namespace brelm

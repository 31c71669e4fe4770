#pragma once
#include "core/FormatText.h"

namespace brelm {

/// One shared text that is built piece by piece, for code on the main thread. The next user overwrites it.
class CommonStringBuilder {
 public:
  static void Clear() { Builder().clear(); }
  static const std::string& GetString() { return Builder(); }

  /// Numbers, texts and single characters.
  template <class T>
  static void Append(const T& value, bool needClear = false) {
    if (needClear) Clear();
    detail::appendPiece(Builder(), value);
  }
  template <class... Arguments>
  static void AppendFormat(std::string_view format, const Arguments&... arguments) {
    Builder() += FormatText(format, arguments...);
  }
  /// Starts anew and joins the texts.
  template <class... Texts>
  static std::string BuildString(const Texts&... texts) {
    Clear();
    (Append(std::string_view(texts)), ...);
    return GetString();
  }

 private:
  static std::string& Builder();
};

}  // namespace brelm

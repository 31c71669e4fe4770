#pragma once
#include "core/text/BrelmString.h"

namespace brelm {

/// Rich text and small text tests. Square brackets are the tags of interface labels, angle brackets those of texts in
/// the scene.
class StringTool {
 public:
  static constexpr const char* htmlColorStr1 = "<color=";
  static constexpr const char* htmlColorStr2 = ">";
  static constexpr const char* htmlColorStr3 = "</color>";
  static constexpr const char* htmlBStr = "[b]";
  static constexpr const char* htmlUStr1 = "[u]";
  static constexpr const char* htmlUStr2 = "[/u]";

  /// The text without the colour tag around it, if there is one with a colour of seven characters.
  static std::string GetNoColorStr(const std::string& str);
  /// The name in the colour, which is written "#RRGGBB".
  static std::string GetTextMeshNameColor(std::string_view color, std::string_view name);
  /// `right` characters from `left` on; nothing unless `left` is below `right` and all of them are there.
  static std::string BrSubString(std::string_view str, int left, int right);
  /// The number is -1 for an empty text and 0 for one that is no number.
  static bool IsNumString(std::string_view name, int& num);
  /// Bold from here on: the tag is never closed.
  static std::string GetBoldString(std::string_view str) { return concat(htmlBStr, str); }
  static std::string GetBoldString(int num) { return concat(htmlBStr, num); }
  static std::string AddUnderlineToStr(std::string_view srcStr) { return concat(htmlUStr1, srcStr, htmlUStr2); }
  template <class... Pieces>
  static std::string LinkStr(const Pieces&... ob) {
    return BrelmString::LinkString(ob...);
  }
};

}  // namespace brelm

/*
 * Cuts and builds texts with colour tags, and tells numbers from other texts, on top of the
 * helpers in BrelmString.
 */
#include "core/text/StringTool.h"

namespace brelm {

std::string StringTool::GetNoColorStr(const std::string& str) {
  // "<color=" is 7 characters, the colour 7 and ">" 1, which makes 15; "</color>" is 8.
  constexpr size_t kTag = 15, kEndTag = 8;
  const bool isColored = str.size() > kTag + kEndTag && str.starts_with(htmlColorStr1) && str[kTag - 1] == '>' &&
                         str.ends_with(htmlColorStr3);
  return isColored ? str.substr(kTag, str.size() - kTag - kEndTag) : str;
}

std::string StringTool::GetTextMeshNameColor(std::string_view color, std::string_view name) {
  return BrelmString::LinkString(htmlColorStr1, BrSubString(color, 1, 6), htmlColorStr2, name, htmlColorStr3);
}

std::string StringTool::BrSubString(std::string_view str, int left, int right) {
  const bool isInside = 0 <= left && left < right && right <= textLength(str) - left;
  return isInside ? textPart(str, left, right) : "";
}

bool StringTool::IsNumString(std::string_view name, int& num) {
  // Set before parsing, so that a text that doesn't parse leaves -1 or 0 behind.
  num = name.empty() ? -1 : 0;
  return parseNumber(name, num);
}

}  // namespace brelm

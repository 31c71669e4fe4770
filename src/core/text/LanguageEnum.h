#pragma once
#include <cstdint>
#include <iterator>
#include <string_view>

namespace brelm {

/// Languages of display, by their Chinese names. Which text table is read is a matter of `LANGUAGE`, not of these.
enum class LanguageEnum : int32_t { 简体中文, 繁体中文, 韩文, 英文, 越南语, 泰国语, 阿拉伯语, 波斯语 };

/// Empty for a number that is no language.
constexpr std::string_view LanguageCode(LanguageEnum language) {
  constexpr std::string_view kCodes[] = {"zh-CN", "zh-TW", "kr", "en", "vn", "th", "ar", "ir"};
  const auto index = static_cast<size_t>(language);
  return index < std::size(kCodes) ? kCodes[index] : std::string_view();
}

}  // namespace brelm

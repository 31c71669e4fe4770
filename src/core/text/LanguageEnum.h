#pragma once
#include "core/text/EnumHelp.h"

namespace brelm {

/// Languages of display, by their Chinese names. Which text table is read is a matter of `LANGUAGE`, not of these.
enum class LanguageEnum : int32_t { 简体中文, 繁体中文, 韩文, 英文, 越南语, 泰国语, 阿拉伯语, 波斯语 };

/// The code of a language: `EnumHelp::GetAttributeOfType<LanguageAttribute>(language)`.
struct LanguageAttribute {
  std::string Name;
};

template <>
inline const OrderedMap<LanguageEnum, LanguageAttribute>& attributesOf<LanguageEnum, LanguageAttribute>() {
  using L = LanguageEnum;
  static const OrderedMap<L, LanguageAttribute> kCodes = {
      {L::简体中文, {"zh-CN"}}, {L::繁体中文, {"zh-TW"}}, {L::韩文, {"kr"}},     {L::英文, {"en"}},
      {L::越南语, {"vn"}},      {L::泰国语, {"th"}},      {L::阿拉伯语, {"ar"}}, {L::波斯语, {"ir"}}};
  return kCodes;
}

}  // namespace brelm
